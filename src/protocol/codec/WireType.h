#pragma once

#include <concepts>
#include <limits>
#include <type_traits>
#include <vector>

namespace zandrel {

// How a field travels follows from its type: numbers as they are, enumerations as varints, lists as a varint count and
// their elements, records field by field, events with their type number in front.

template <class Value>
inline constexpr bool IS_LIST = false;
template <class Element>
inline constexpr bool IS_LIST<std::vector<Element>> = true;

template <class Value>
concept WireNumber = std::is_arithmetic_v<Value> && !std::same_as<Value, bool>;
template <class Value>
concept WireEnum = std::is_enum_v<Value>;
template <class Value>
concept WireList = IS_LIST<Value>;
template <class Value>
concept WireRecord = requires {
    &Value::template Describe<int, int>;
};

/// The version for which every field counts, for what does not travel: printing, resetting, JSON.
inline constexpr int ALL_FIELDS = std::numeric_limits<int>::max();

}  // namespace zandrel
