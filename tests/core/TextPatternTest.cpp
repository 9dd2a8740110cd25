/*
 * Builds patterns from lists of lines, or from an expression, and checks what they find and
 * replace. Each table row gives the list, a text and the text expected afterwards; finding has to
 * agree with replacing.
 */
#include <gtest/gtest.h>
#include <stdexcept>

#include "core/TextPattern.h"

namespace zandrel {
namespace {

TEST(TextPatternTest, ReplacesWhatFitsFirst) {
    // Of two lines that fit, the first listed wins: "ab" before "abc" leaves the 'c' standing.
    // Blank lines and spaces around a line count for nothing, and a broken byte comes out as
    // U+FFFD.
    const struct {
        const char* lines;
        const char* text;
        const char* replaced;
    } cases[] = {
        {"ab\nabc\n", "xabcx", "x***cx"},
        {"  straße \r\n\r\n", "Die STRASSE, die Straße", "Die STRASSE, die ***"},
        {"жук", "ЖУКИ", "***И"},
        {"", "anything", "anything"},
        {"a", "", ""},
        {"a", "a\xFF!", "***\xEF\xBF\xBD!"},
    };
    for (const auto& [lines, text, replaced] : cases) {
        const TextPattern pattern = TextPattern::FromLines(lines);
        EXPECT_EQ(pattern.Replace(text, "***"), replaced) << lines;
        EXPECT_EQ(pattern.IsIn(text), std::string(text) != replaced && *lines != '\0') << lines;
    }
    EXPECT_EQ(TextPattern("a").Replace(std::string(1000, 'a'), "$1").size(), 2000) << "grows, and means no group";
    EXPECT_THROW(TextPattern("(a"), std::runtime_error);
}

}  // namespace
}  // namespace zandrel
