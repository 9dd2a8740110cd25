/*
 * Checks that settings outlast the object, and even the process, that wrote them. Each test writes
 * through one Settings object and reads through another on the same file, so values have to come
 * from the disk. One test kills a writing child process again and again to see that no value is
 * torn, and the last one covers a damaged file and a place that can't be written. The recorded log
 * tells whether trouble was reported, or that there was none.
 */
#include <csignal>
#include <gtest/gtest.h>
#include <limits>
#include <string>
#include <sys/wait.h>
#include <unistd.h>

#include "RecordingLogger.h"
#include "TemporaryFolder.h"
#include "system/Settings.h"

namespace zandrel {
namespace {

class SettingsTest : public testing::Test {
protected:
    TemporaryFolder folder;
    RecordingLogger logger;
};

TEST_F(SettingsTest, ValuesLastWithTheirTypesAndReadersHaveTheirOwnDefaults) {
    // The length is given because the text contains a zero byte, at which a plain C string would
    // end: a, zero, b, space, two bytes for é and the line break make 7.
    const std::string text("a\0b \xC3\xA9\n", 7);
    {
        // The folder "new" doesn't exist yet, so opening has to create it.
        Settings settings(logger, folder / "new/settings");
        settings.SetInt("lowest", std::numeric_limits<std::int32_t>::min());
        settings.SetFloat("volume", 0.8F);
        settings.SetFloat("whole", 3);
        // Quotes and SQL in a name must be kept as mere data.
        settings.SetText("name'); DROP TABLE settings;--", text);
        settings.SetInt("gone", 1);
        settings.SetInt("changed", 1);
        settings.SetText("changed", "two");
        settings.Remove("gone");
    }
    Settings settings(logger, folder / "new/settings");
    EXPECT_EQ(settings.GetInt("lowest"), std::numeric_limits<std::int32_t>::min());
    EXPECT_EQ(settings.GetFloat("volume"), 0.8F);
    EXPECT_EQ(settings.GetFloat("whole"), 3);
    EXPECT_EQ(settings.GetText("name'); DROP TABLE settings;--"), text);
    EXPECT_EQ(settings.GetText("changed"), "two");
    EXPECT_EQ(settings.GetInt("changed", 5), 5);  // of another type
    EXPECT_EQ(settings.GetInt("gone", -1), -1);
    EXPECT_FALSE(settings.Has("gone"));
    settings.RemoveAll();
    // Opened while the other object still exists, so the removal must have reached the file
    // already.
    EXPECT_FALSE(Settings(logger, folder / "new/settings").Has("lowest"));
    EXPECT_EQ(logger.Text(), "");
}

// Writes until it is killed, and tells through the pipe which round is complete.
[[noreturn]] void WriteForEver(const std::filesystem::path& file, int report) {
    RecordingLogger logger;
    Settings settings(logger, file);
    for (std::int32_t round = settings.GetInt("round") + 1;; ++round) {
        // Stored before the number of the round. A kill between the two leaves the text one round
        // ahead, never behind.
        settings.SetText("long", std::string(100'000, static_cast<char>('a' + round % 26)));  // many pages of the file
        settings.SetInt("round", round);
        if (write(report, &round, sizeof round) != sizeof round) _exit(1);
    }
}

TEST_F(SettingsTest, AKilledProcessLeavesWholeValuesAndLosesNone) {
    std::int32_t round = 0;
    for (int kill = 0; kill < 12; ++kill) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t writer = fork();
        if (writer == 0) WriteForEver(folder / "settings", ends[1]);
        // Unless the parent gives up its copy of the writing end, the draining loop below would
        // never see the end of the pipe.
        close(ends[1]);
        const std::int32_t before = round;
        while (round < before + 5)
            ASSERT_EQ(read(ends[0], &round, sizeof round), static_cast<ssize_t>(sizeof round));
        usleep(static_cast<useconds_t>(kill) * 137);  // each time at another moment
        ::kill(writer, SIGKILL);
        waitpid(writer, nullptr, 0);
        // Fetches the rounds reported between the last read and the kill. At the end of the pipe,
        // read leaves the number as it was.
        while (read(ends[0], &round, sizeof round) > 0)
            continue;
        close(ends[0]);

        const Settings settings(logger, folder / "settings");
        const std::int32_t kept = settings.GetInt("round");
        // The kill may fall between storing a round and reporting it, so the file can be one ahead
        // of the pipe.
        EXPECT_TRUE(kept == round || kept == round + 1) << kept << " after " << round;
        const std::string text = settings.GetText("long");
        const auto letter = [](std::int32_t number) { return static_cast<char>('a' + number % 26); };
        ASSERT_EQ(text.size(), 100'000U);
        EXPECT_EQ(text.find_first_not_of(text[0]), std::string::npos) << "half of one value and half of the next";
        // If 7 was kept, the text consists of "h", or of "i" when round 8 had stored its text but
        // not yet its number.
        EXPECT_TRUE(text[0] == letter(kept) || text[0] == letter(kept + 1));
        // The next writer continues from the number in the file, which may be higher than the one
        // reported.
        round = kept;
    }
    EXPECT_EQ(logger.Text(), "");
}

TEST_F(SettingsTest, ADamagedFileIsSetAsideAndAnUnusablePlaceLastsForTheRun) {
    // Not a settings file at all. It must be moved aside, not deleted, and a fresh file must take
    // its place and last.
    folder.Write("settings", std::string(5000, 'x'));
    {
        Settings settings(logger, folder / "settings");
        settings.SetInt("a", 1);
    }
    EXPECT_EQ(Settings(logger, folder / "settings").GetInt("a"), 1);
    EXPECT_TRUE(std::filesystem::exists(folder / "settings.broken"));
    EXPECT_TRUE(logger.Contains("Settings are damaged"));

    // No folder can be made below /proc, so the values live in memory only, and the log says so.
    Settings nowhere(logger, "/proc/none/settings");
    nowhere.SetInt("a", 2);
    EXPECT_EQ(nowhere.GetInt("a"), 2);
    EXPECT_TRUE(logger.Contains("Settings cannot be kept, they last for this run only: /proc/none/settings"));
}

}  // namespace
}  // namespace zandrel
