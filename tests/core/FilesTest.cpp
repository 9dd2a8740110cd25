/*
 * Writes and reads real files in a temporary folder, and checks both the bytes and what happens to
 * the file itself: its age, its being a link, and what is left beside it. Failing calls go through
 * one helper that turns the exception into its message, so that a test can compare the text.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "TemporaryFolder.h"
#include "core/Files.h"

namespace zandrel {
namespace {

using testing::HasSubstr;

class FilesTest : public testing::Test {
protected:
    // Returns an empty string when nothing was thrown, which no HasSubstr check here accepts. An
    // exception that is not a runtime_error passes through and fails the test.
    static std::string Failure(const std::function<void()>& use) {
        try {
            use();
            return {};
        } catch (const std::runtime_error& error) {
            return error.what();
        }
    }

    const TemporaryFolder temporary;
    // Must stay below the temporary folder, since members are initialised in the order of their
    // declaration and this one asks it for its path.
    const std::filesystem::path folder = temporary.Path();
};

TEST_F(FilesTest, KeepWhatWasWritten) {
    const std::filesystem::path file = folder / "new" / "deep" / "file";
    // The length 5 keeps the null byte inside the second text. The empty text comes last, so it
    // has to replace a longer one.
    for (const std::string& bytes : {std::string("one"), std::string("two\0\n", 5), std::string()}) {
        WriteFile(file, bytes);
        EXPECT_EQ(ReadFile(file), bytes);
    }
    EXPECT_THAT(FilesBelow(folder, ""), testing::ElementsAre(file));  // nothing unfinished is left
}

TEST_F(FilesTest, SameBytesLeaveTheFileAsOldAsItWas) {
    WriteFile(folder / "file", "same");
    const std::filesystem::file_time_type then{};
    // Sets the age to the clock's epoch, a time that a real write would not give, so any rewrite
    // shows.
    std::filesystem::last_write_time(folder / "file", then);
    WriteFile(folder / "file", "same");
    EXPECT_EQ(std::filesystem::last_write_time(folder / "file"), then);
    WriteFile(folder / "file", "some");
    EXPECT_NE(std::filesystem::last_write_time(folder / "file"), then);
}

TEST_F(FilesTest, LinksAndDevicesStayWhatTheyAre) {
    // The target does not exist yet, so the write has to create it through the link.
    std::filesystem::create_symlink(folder / "target", folder / "link");
    WriteFile(folder / "link", "through");
    EXPECT_EQ(ReadFile(folder / "target"), "through");
    EXPECT_TRUE(std::filesystem::is_symlink(folder / "link"));
    EXPECT_THAT(Failure([] { WriteFile("/dev/full", "much"); }), HasSubstr("/dev/full: No space left on device"));
}

TEST_F(FilesTest, FailuresNameTheFileAndTheReason) {
    EXPECT_THAT(Failure([&] { ReadFile(folder / "none"); }), HasSubstr("/none: No such file or directory"));
    EXPECT_THAT(Failure([&] { ReadFile(folder); }), HasSubstr(": Is a directory"));
    EXPECT_THAT(Failure([&] { WriteFile(folder, "x"); }), HasSubstr(": Is a directory"));
    WriteFile(folder / "file", "x");
    EXPECT_THAT(Failure([&] { WriteFile(folder / "file" / "below", "x"); }), HasSubstr("/below: Not a directory"));
}

}  // namespace
}  // namespace zandrel
