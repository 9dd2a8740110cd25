/*
 * Writes a number into a text whose length stays as it was made, filling the rest with spaces.
 */
#include "client/app/StaticString.h"

#include <algorithm>
#include <charconv>
#include <string_view>

namespace zandrel {

void StaticString::Set(std::int32_t value) {
    // Enough for the longest value, -2147483648 with its 11 characters.
    char digits[16];
    const auto end = std::to_chars(digits, digits + sizeof digits, value).ptr;
    const std::string_view number =
        std::string_view(digits, static_cast<std::size_t>(end - digits)).substr(0, text.size());
    std::fill(text.begin(), text.end(), ' ');
    // With five characters, 42 on the right starts at 5 - 2 = 3.
    const std::size_t start = alignment == CharAlignment::RIGHT ? text.size() - number.size() : 0;
    std::copy(number.begin(), number.end(), text.begin() + static_cast<std::ptrdiff_t>(start));
}

}  // namespace zandrel
