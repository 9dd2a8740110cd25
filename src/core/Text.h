#pragma once

#include <charconv>
#include <cmath>
#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>
#include <type_traits>
#include <vector>

namespace zandrel {

/// At most so many bytes of a UTF-8 text, cut between two characters. Texts of players pass here where they enter.
std::string CutText(std::string_view text, std::size_t maxBytes);

/// The same as a view into the text.
std::string_view CutView(std::string_view text, std::size_t maxBytes);

/// The text with every byte sequence that is not UTF-8 replaced by U+FFFD.
std::string RepairText(std::string_view text);

/// The text in small letters, to compare names without regard to case.
std::string FoldCase(std::string_view text);

/// Of a text that begins with a letter of the alphabet, such as the name of a field.
std::string FirstCharacterToLower(std::string text);

/// Without the white space around it.
std::string_view Trim(std::string_view text);

/// The number that the whole text is; none for any other text and for a number that does not fit or is not finite.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    if constexpr (std::is_floating_point_v<Number>) {
        if (!std::isfinite(number)) return std::nullopt;
    }
    return number;
}

/// The parts between the separators, empty ones too. Views into the text.
std::vector<std::string_view> Split(std::string_view text, char separator);

}  // namespace zandrel
