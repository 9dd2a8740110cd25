/*
 * Checks digests and Base64 against fixed pairs, and GUIDs by their shape alone, because their
 * value cannot be known beforehand.
 */
#include <cctype>
#include <gtest/gtest.h>
#include <string>

#include "system/Secure.h"

namespace zandrel {
namespace {

TEST(SecureTest, DigestsAndCodesAreTheStandardOnes) {
    EXPECT_EQ(ToHex(Sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    const struct {
        std::string bytes;
        const char* text;
    } cases[] = {{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {std::string("\0\xFF\x10", 3), "AP8Q"}};
    // The last case has an explicit length, since its first byte is zero and would otherwise end
    // the string.
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(ToBase64(bytes), text);
        EXPECT_EQ(FromBase64(text), bytes);
    }
    for (const char* broken : {"Zg", "Zg=", "Z===", "Z=g=", "Zm9v!A==", "===="})
        EXPECT_FALSE(FromBase64(broken)) << broken;
}

TEST(SecureTest, GuidsHaveTheirFormAndDiffer) {
    const std::string guid = NewGuid();
    ASSERT_EQ(guid.size(), 36U);
    for (std::size_t place = 0; place < guid.size(); ++place) {
        // Groups of 8, 4, 4, 4 and 12 digits put the hyphens at 8, 13, 18 and 23.
        const bool hyphen = place == 8 || place == 13 || place == 18 || place == 23;
        EXPECT_TRUE(hyphen ? guid[place] == '-' : std::isxdigit(guid[place])) << guid;
    }
    EXPECT_NE(guid, NewGuid());
}

}  // namespace
}  // namespace zandrel
