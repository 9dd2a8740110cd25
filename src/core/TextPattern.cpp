// Compiles regular expressions with PCRE2 and searches or replaces with them in UTF-8 text. Copies
// of a `TextPattern` share the compiled code, and the last one frees it. Texts go through
// `RepairText` before matching, because PCRE2 in UTF mode answers malformed bytes with an error.
// The define has to precede `pcre2.h`, which takes the width of its characters from it.
#define PCRE2_CODE_UNIT_WIDTH 8

#include "core/TextPattern.h"

#include <array>
#include <pcre2.h>
#include <stdexcept>

#include "core/Text.h"

namespace zandrel {

namespace {

// Fails at every place, whereas an empty expression would fit at every place.
constexpr const char* NOTHING = "(?!)";

PCRE2_SPTR Bytes(const std::string& text) {
    return reinterpret_cast<PCRE2_SPTR>(text.data());
}

std::string MessageFor(int error) {
    std::array<PCRE2_UCHAR, 256> message{};
    pcre2_get_error_message(error, message.data(), message.size());
    return reinterpret_cast<const char*>(message.data());
}

struct MatchDeleter {
    void operator()(pcre2_match_data* match) const { pcre2_match_data_free(match); }
};
using Match = std::unique_ptr<pcre2_match_data, MatchDeleter>;

}  // namespace

TextPattern::TextPattern(const std::string& expression) {
    int error = 0;
    PCRE2_SIZE place = 0;
    pcre2_code* made = pcre2_compile(Bytes(expression), expression.size(), PCRE2_UTF | PCRE2_UCP | PCRE2_CASELESS,
                                     &error, &place, nullptr);
    if (!made) {
        throw std::runtime_error("Letter " + std::to_string(place) + " of \"" + expression +
                                 "\": " + MessageFor(error));
    }
    // Where the machine cannot do it, the pattern is only slower.
    pcre2_jit_compile(made, PCRE2_JIT_COMPLETE);
    // The deleter is kept with the pointer, so the header needs only the declared name of the
    // PCRE2 type.
    code = {made, [](pcre2_code* old) { pcre2_code_free(old); }};
}

TextPattern TextPattern::FromLines(std::string_view lines) {
    std::string expression;
    for (const std::string_view line : Split(lines, '\n')) {
        if (const std::string_view entry = Trim(line); !entry.empty()) {
            // The lines "ab", "" and " cd " become "ab|cd". Nothing is put around an entry, so the
            // numbers of groups run on from line to line.
            expression.append(expression.empty() ? "" : "|").append(entry);
        }
    }
    return TextPattern(expression.empty() ? NOTHING : expression);
}

std::string TextPattern::Replace(std::string_view text, const std::string& replacement) const {
    // LITERAL leaves a `$` in the replacement as it is; OVERFLOW_LENGTH reports the room needed
    // when the buffer is too small.
    constexpr std::uint32_t OPTIONS =
        PCRE2_SUBSTITUTE_GLOBAL | PCRE2_SUBSTITUTE_LITERAL | PCRE2_SUBSTITUTE_OVERFLOW_LENGTH;
    const std::string before = RepairText(text);
    // One byte more for the zero that PCRE2 writes at the end.
    std::string after(before.size() + 1, '\0');
    for (;;) {
        PCRE2_SIZE length = after.size();
        const int count =
            pcre2_substitute(code.get(), Bytes(before), before.size(), 0, OPTIONS, nullptr, nullptr, Bytes(replacement),
                             replacement.size(), reinterpret_cast<PCRE2_UCHAR*>(after.data()), &length);
        // The reported length includes that zero, so the second attempt has room. Asking for a
        // larger length keeps the loop from repeating with the same buffer.
        if (count == PCRE2_ERROR_NOMEMORY && length > after.size()) {
            after.resize(length);
            continue;
        }
        if (count < 0) return before;  // too much work for a text of this length: it stays
        after.resize(length);
        return after;
    }
}

bool TextPattern::IsIn(std::string_view text) const {
    const std::string whole = RepairText(text);
    const Match match(pcre2_match_data_create(1, nullptr));
    // With room for one pair only, a match with groups returns 0, which still counts. Errors are
    // negative, as is no match, and both give false.
    return pcre2_match(code.get(), Bytes(whole), whole.size(), 0, 0, match.get(), nullptr) >= 0;
}

std::string WithoutHiddenSigns(std::string_view text) {
    // Three cases: invisible signs other than the joiners and U+FE0F; those three directly after a
    // Latin or Cyrillic letter; and each mark behind three others, so that of five accents three
    // remain.
    static const TextPattern signs(
        "(?![\\x{200C}\\x{200D}\\x{FE0F}])\\p{DI}"
        "|(?<=[\\p{Latin}\\p{Cyrillic}])[\\x{200C}\\x{200D}\\x{FE0F}]"
        "|(?<=\\p{M}{3})\\p{M}");
    return signs.Replace(text, "");
}

}  // namespace zandrel
