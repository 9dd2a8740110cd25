#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace zandrel {

/// At most so many bytes of a UTF-8 text, cut between two characters. Texts of players pass here where they enter.
std::string CutText(std::string_view text, std::size_t maxBytes);

/// The same as a view into the text.
std::string_view CutView(std::string_view text, std::size_t maxBytes);

/// The text with every byte sequence that is not UTF-8 replaced by U+FFFD.
std::string RepairText(std::string_view text);

/// The parts between the separators, empty ones too. Views into the text.
std::vector<std::string_view> Split(std::string_view text, char separator);

}  // namespace zandrel
