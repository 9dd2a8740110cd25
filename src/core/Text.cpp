/*
 * Cuts, repairs, folds and splits UTF-8 text on its bytes, without a locale. `CharacterLength`
 * decides what is a well-formed character: `RepairText` replaces what it refuses, and `FoldCase`
 * steps by it from one character to the next. `CutView`, `Trim` and `Split` return views, so the
 * caller's text must outlive their results.
 */
#include "core/Text.h"

#include <algorithm>

namespace zandrel {

namespace {

bool IsContinuation(char byte) {
    return (static_cast<unsigned char>(byte) & 0xC0U) == 0x80U;
}

// Length of the well-formed character that starts here, 0 when there is none.
std::size_t CharacterLength(std::string_view text, std::size_t at) {
    const auto byte = [&](std::size_t place) { return static_cast<unsigned char>(text[place]); };
    const unsigned first = byte(at);
    if (first < 0x80) return 1;
    const std::size_t length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
    // Bytes from 0x80 to 0xC1 begin no character, and none above 0xF4 does. The size is checked
    // before any following byte is read.
    if (first < 0xC2 || first > 0xF4 || at + length > text.size()) return 0;
    for (std::size_t next = 1; next < length; ++next) {
        if (!IsContinuation(text[at + next])) return 0;
    }
    // The second byte settles what the first leaves open: 0xE0 0x80 would be a longer spelling
    // than needed, 0xED 0xA0 begins a surrogate, and 0xF4 0x90 lies above U+10FFFF.
    const unsigned second = byte(at + 1);
    const bool overlong = (first == 0xE0 && second < 0xA0) || (first == 0xF0 && second < 0x90);
    const bool surrogate = first == 0xED && second >= 0xA0;
    const bool beyondUnicode = first == 0xF4 && second >= 0x90;
    return overlong || surrogate || beyondUnicode ? 0 : length;
}

/// Capital letters of Latin, Greek, Cyrillic and Armenian, as far as UTF-8 writes them in two bytes.
struct Capitals {
    unsigned first;
    unsigned last;
    unsigned distanceToSmall;
    unsigned step;  // 2: each stands beside its small letter
};
// With step 2, 0x100 becomes 0x101, while 0x101 itself is no capital. Small letters must stay
// below 0x800, as `FoldCase` writes them back over the same two bytes.
constexpr Capitals CAPITALS[] = {
    {0xC0, 0xD6, 32, 1},   {0xD8, 0xDE, 32, 1},   {0x100, 0x12E, 1, 2},  {0x132, 0x136, 1, 2},  {0x139, 0x147, 1, 2},
    {0x14A, 0x176, 1, 2},  {0x179, 0x17D, 1, 2},  {0x1F8, 0x21E, 1, 2},  {0x386, 0x386, 38, 1}, {0x388, 0x38A, 37, 1},
    {0x38C, 0x38C, 64, 1}, {0x38E, 0x38F, 63, 1}, {0x391, 0x3AB, 32, 1}, {0x400, 0x40F, 80, 1}, {0x410, 0x42F, 32, 1},
    {0x460, 0x480, 1, 2},  {0x48A, 0x4BE, 1, 2},  {0x4D0, 0x52E, 1, 2},  {0x531, 0x556, 48, 1}};

unsigned FoldTwoByteCharacter(unsigned character) {
    for (const Capitals& capitals : CAPITALS) {
        const bool isCapital = character >= capitals.first && character <= capitals.last &&
                               (character - capitals.first) % capitals.step == 0;
        if (isCapital) return character + capitals.distanceToSmall;
    }
    return character;
}

}  // namespace

std::string CutText(std::string_view text, std::size_t maxBytes) {
    return std::string(CutView(text, maxBytes));
}

std::string_view CutView(std::string_view text, std::size_t maxBytes) {
    if (text.size() <= maxBytes) return text;
    std::size_t end = maxBytes;
    // `text[end]` is the first byte left out. If it continues a character, the whole character
    // goes: 0x61 0xC3 0xA9 cut to 2 bytes gives only 0x61.
    while (end > 0 && IsContinuation(text[end]))
        --end;
    return text.substr(0, end);
}

std::string RepairText(std::string_view text) {
    std::string repaired;
    std::size_t taken = 0;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t length = CharacterLength(text, at);
        // A bad byte is passed alone, so each one gets its own U+FFFD.
        at += std::max<std::size_t>(length, 1);
        if (length > 0) continue;
        // Copies the good stretch before the bad byte, which is at `at - 1`. For 'a', 0xFF, 'b'
        // this takes "a" and sets `taken` to 2; the "b" follows at the end.
        repaired.append(text, taken, at - 1 - taken).append("\xEF\xBF\xBD");
        taken = at;
    }
    // `taken` is at least 1 after any repair, so 0 means that nothing was bad.
    return taken == 0 ? std::string(text) : repaired.append(text, taken);
}

std::string FoldCase(std::string_view text) {
    std::string folded(text);
    // Malformed bytes are stepped over one at a time and stay as they are.
    for (std::size_t at = 0; at < folded.size(); at += std::max<std::size_t>(CharacterLength(folded, at), 1)) {
        char& first = folded[at];
        if (first >= 'A' && first <= 'Z') first = static_cast<char>(first + ('a' - 'A'));
        // Letters of three or four bytes are not folded.
        if (CharacterLength(folded, at) != 2) continue;
        char& second = folded[at + 1];
        // 0xC3 0x89 gives 0xC9, which folds to 0xE9 and is written as 0xC3 0xA9.
        const unsigned character = FoldTwoByteCharacter((static_cast<unsigned>(first) & 0x1FU) << 6U |
                                                        (static_cast<unsigned>(second) & 0x3FU));
        first = static_cast<char>(0xC0U | character >> 6U);
        second = static_cast<char>(0x80U | (character & 0x3FU));
    }
    return folded;
}

std::string FirstCharacterToLower(std::string text) {
    // Throws `std::out_of_range` for an empty text.
    const char first = text.at(0);
    if (first >= 'A' && first <= 'Z') text[0] = static_cast<char>(first - 'A' + 'a');
    return text;
}

std::string_view Trim(std::string_view text) {
    constexpr std::string_view SPACE = " \t\r\n\f\v";
    const std::size_t start = text.find_first_not_of(SPACE);
    // Nothing but white space, or nothing at all, gives an empty view.
    if (start == std::string_view::npos) return {};
    return text.substr(start, text.find_last_not_of(SPACE) - start + 1);
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    for (;;) {
        const std::size_t end = text.find(separator);
        parts.push_back(text.substr(0, end));
        // "a,,b" gives three parts and an empty text gives one empty part. Without this return,
        // `end + 1` would wrap to 0 and the loop would not end.
        if (end == std::string_view::npos) return parts;
        text.remove_prefix(end + 1);
    }
}

}  // namespace zandrel
