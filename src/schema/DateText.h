#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace zandrel {

/// Reads a date of the configuration, "yyyy-MM-dd HH:mm:ss" in UTC or a shorter form of it, as milliseconds since 1970.
/// None for any other text.
std::optional<std::int64_t> FromDateText(std::string_view text);

/// Texts in this form can be compared with one another like the dates themselves.
std::string ToDateText(std::int64_t utcMilliseconds);

}  // namespace zandrel
