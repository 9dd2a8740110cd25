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
    if (first < 0xC2 || first > 0xF4 || at + length > text.size()) return 0;
    for (std::size_t next = 1; next < length; ++next) {
        if (!IsContinuation(text[at + next])) return 0;
    }
    const unsigned second = byte(at + 1);
    const bool overlong = (first == 0xE0 && second < 0xA0) || (first == 0xF0 && second < 0x90);
    const bool surrogate = first == 0xED && second >= 0xA0;
    const bool beyondUnicode = first == 0xF4 && second >= 0x90;
    return overlong || surrogate || beyondUnicode ? 0 : length;
}

}  // namespace

std::string CutText(std::string_view text, std::size_t maxBytes) {
    return std::string(CutView(text, maxBytes));
}

std::string_view CutView(std::string_view text, std::size_t maxBytes) {
    if (text.size() <= maxBytes) return text;
    std::size_t end = maxBytes;
    while (end > 0 && IsContinuation(text[end]))
        --end;
    return text.substr(0, end);
}

std::string RepairText(std::string_view text) {
    std::string repaired;
    std::size_t taken = 0;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t length = CharacterLength(text, at);
        at += std::max<std::size_t>(length, 1);
        if (length > 0) continue;
        repaired.append(text, taken, at - 1 - taken).append("\xEF\xBF\xBD");
        taken = at;
    }
    return taken == 0 ? std::string(text) : repaired.append(text, taken);
}

std::string_view Trim(std::string_view text) {
    constexpr std::string_view SPACE = " \t\r\n\f\v";
    const std::size_t start = text.find_first_not_of(SPACE);
    if (start == std::string_view::npos) return {};
    return text.substr(start, text.find_last_not_of(SPACE) - start + 1);
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    for (;;) {
        const std::size_t end = text.find(separator);
        parts.push_back(text.substr(0, end));
        if (end == std::string_view::npos) return parts;
        text.remove_prefix(end + 1);
    }
}

}  // namespace zandrel
