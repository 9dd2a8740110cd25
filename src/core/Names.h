#pragma once

#include <array>
#include <cstddef>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>

namespace zandrel {

namespace names {

// What the compiler calls `Subject` in the name of a function, without namespaces.
constexpr std::string_view SubjectOf(std::string_view function) {
    const std::string_view mark = "Subject = ";
    std::string_view name = function.substr(function.find(mark) + mark.size());
    name = name.substr(0, name.find_first_of(";]"));
    return name.substr(name.rfind(':') + 1);
}

template <class Subject>
constexpr std::string_view OfClass() {
    return SubjectOf(__PRETTY_FUNCTION__);
}

// A number without an enumerator is written as a cast: "(PlayerState)12".
template <auto Subject>
constexpr std::string_view OfEnumerator() {
    const std::string_view name = SubjectOf(__PRETTY_FUNCTION__);
    return name.find(')') == std::string_view::npos ? name : std::string_view();
}

template <class Enum, std::size_t... Numbers>
constexpr auto OfEnumerators(std::index_sequence<Numbers...>) {
    return std::array{OfEnumerator<static_cast<Enum>(Numbers)>()...};
}

// Grows with the enumeration: the number behind the table has no name.
template <class Enum, std::size_t Size = 64>
constexpr auto MakeTable() {
    if constexpr (OfEnumerator<static_cast<Enum>(Size)>().empty()) {
        return OfEnumerators<Enum>(std::make_index_sequence<Size>());
    } else {
        return MakeTable<Enum, 2 * Size>();
    }
}

template <class Enum>
inline constexpr auto TABLE = MakeTable<Enum>();

}  // namespace names

/// The plain name of a class as it stands in the code.
template <class Class>
inline constexpr std::string_view CLASS_NAME = names::OfClass<Class>();

/// Our own enumerations; their numbers stand close together from 0 on. Those of the schema have their names in
/// schema/Names.h.
template <class Enum>
concept NamedEnum = std::is_enum_v<Enum> && !std::is_convertible_v<Enum, int>;

/// The name of an enumerator as it stands in the code; empty for a number without one.
template <NamedEnum Enum>
constexpr std::string_view NameOf(Enum value) {
    const auto number = static_cast<std::size_t>(value);
    return number < names::TABLE<Enum>.size() ? names::TABLE<Enum>[number] : std::string_view();
}

/// The enumerator of that very name.
template <NamedEnum Enum>
constexpr std::optional<Enum> FromName(std::string_view name) {
    for (std::size_t number = 0; number < names::TABLE<Enum>.size(); ++number) {
        if (!name.empty() && names::TABLE<Enum>[number] == name) return static_cast<Enum>(number);
    }
    return std::nullopt;
}

}  // namespace zandrel
