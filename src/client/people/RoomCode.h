#pragma once

#include <algorithm>
#include <string_view>

namespace zandrel {

/// Whether a text could be the code of a private room: two to four letters and six digits. No other room is called so.
inline bool IsPrivateRoomCode(std::string_view text) {
    constexpr std::size_t DIGITS = 6;
    const auto isLetter = [](char sign) { return (sign >= 'A' && sign <= 'Z') || (sign >= 'a' && sign <= 'z'); };
    const auto isDigit = [](char sign) { return sign >= '0' && sign <= '9'; };
    if (text.size() < DIGITS + 2 || text.size() > DIGITS + 4) return false;
    const std::string_view letters = text.substr(0, text.size() - DIGITS);
    return std::ranges::all_of(letters, isLetter) && std::ranges::all_of(text.substr(letters.size()), isDigit);
}

}  // namespace zandrel
