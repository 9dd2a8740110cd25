#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace zandrel {

// Lengths and places within the texts that players see count UTF-16 units.

/// Byte sequences that are not UTF-8 become U+FFFD.
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);

/// As they are written in a country, by a name such as "tr-TR". The length may change.
std::u16string ToCapitals(std::u16string_view text, const std::string& culture);

/// The whole character at this place, which moves on behind it.
char32_t TakeCharacter(std::u16string_view text, std::size_t& place);

/// Ends of lines and signs that steer a text without being a part of it. Those that join or part letters belong to it.
bool IsControl(char32_t character);

}  // namespace zandrel
