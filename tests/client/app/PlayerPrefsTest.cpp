/*
 * Checks how typed preferences sit on top of plain settings. The manager compares a stored version
 * when it is constructed, so each test writes that number first, or leaves it out, to choose
 * between a reset and an untouched installation. After that, reads fill in defaults, writes
 * announce changes, and misuse ends in a warning with a harmless value. The last test binds a
 * toggle of the interface to a setting and clicks it.
 */
#include <gtest/gtest.h>
#include <vector>

#include "RecordingLogger.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/app/PlayerPrefsUIToggle.h"
#include "engine/ui/InterfaceTest.h"
#include "engine/ui/Toggle.h"

namespace zandrel {

namespace {

using Key = PlayerPrefKey;

struct PlayerPrefsTest : testing::Test {
    RecordingLogger logger;
    Settings settings{logger};
};

TEST_F(PlayerPrefsTest, AnOldInstallationIsResetAndAYoungerOneIsLeftAlone) {
    // Version 0 means that no version is stored. Below 2 the saved volume of 0.9 gives way to the
    // default 0.25; from 2 on it stays.
    const struct {
        int version;
        float volume;
    } cases[] = {{0, 0.25F}, {1, 0.25F}, {2, 0.9F}, {3, 0.9F}};
    for (const auto& [version, volume] : cases) {
        settings.RemoveAll();
        if (version > 0) settings.SetInt("BRENNICK_PLAYER_PREF_VERSION", version);
        settings.SetFloat("musicVolume", 0.9F);
        // A key that the reset must not touch, at whatever version.
        settings.SetInt("player_age", 30);
        PlayerPrefsManager prefs(settings, logger);
        EXPECT_EQ(prefs.GetPrefFloat(Key::MUSIC_VOLUME), volume) << version;
        // Old versions are raised to 2, but a newer one is not lowered: 3 stays 3.
        EXPECT_EQ(prefs.GetPrefInt(Key::PLAYER_PREF_VERSION), std::max(version, 2));
        EXPECT_EQ(settings.GetInt("player_age"), 30);
    }
}

TEST_F(PlayerPrefsTest, ADefaultIsStoredWhenItIsReadAndOnlyChangesAreAnnounced) {
    settings.SetInt("BRENNICK_PLAYER_PREF_VERSION", 2);
    PlayerPrefsManager prefs(settings, logger);
    std::vector<Key> changed;
    prefs.PlayerPrefChangedEvent.Add([&](Key key) { changed.push_back(key); });

    // Has to come before the read, because reading stores the default and so creates the key.
    EXPECT_FALSE(prefs.HasKey(Key::INPUT_DASH));
    EXPECT_EQ(prefs.GetPrefInt(Key::INPUT_DASH), 304);
    EXPECT_EQ(settings.GetInt("dashKey"), 304);
    EXPECT_TRUE(changed.empty());

    prefs.SetPrefString(Key::LANGUAGE, "Japanese");
    EXPECT_EQ(settings.GetText("language"), "Japanese");
    EXPECT_EQ(changed, std::vector{Key::LANGUAGE});
}

TEST_F(PlayerPrefsTest, AskingForWhatIsNoKeyOrForTheWrongTypeIsLogged) {
    settings.SetInt("BRENNICK_PLAYER_PREF_VERSION", 2);
    PlayerPrefsManager prefs(settings, logger);
    EXPECT_EQ(prefs.GetPrefInt(Key::UNINITIALIZED), -1);
    EXPECT_EQ(prefs.GetPrefFloat(Key::UNINITIALIZED), -1);
    EXPECT_EQ(prefs.GetPrefString(Key::UNINITIALIZED), "");
    // The key exists but its default is a float, so reading it as an integer yields 0 and a
    // warning.
    EXPECT_EQ(prefs.GetPrefInt(Key::MUSIC_VOLUME), 0);
    prefs.SetPrefFloat(Key::UNINITIALIZED, 1);
    EXPECT_TRUE(logger.Contains(
        "WARN PlayerPrefsManager GetPrefString() prefKeyDictionary doesn't contain a key for UNINITIALIZED"));
    EXPECT_TRUE(logger.Contains("WARN PlayerPrefsManager GetPrefInt() no default value for MUSIC_VOLUME"));
    EXPECT_TRUE(logger.Contains(
        "WARN PlayerPrefsManager SetPrefFloat() prefKeyDictionary doesn't contain a key for UNINITIALIZED"));
}

TEST_F(InterfaceTest, AToggleShowsAndKeepsItsSetting) {
    Settings settings(logger);
    const PlayerPrefs prefs(settings);
    SceneObject& box = AddBox(root, {0, 0});
    auto& toggle = box.Add<Toggle>();
    // With true as the last argument the toggle shows the opposite of the setting: it is on while
    // "quiet" is unset, and switching it off stores 1.
    box.Add<PlayerPrefsUIToggle>(prefs, "quiet", true);
    EXPECT_TRUE(toggle.IsOn());
    Click(box);
    EXPECT_EQ(settings.GetInt("quiet"), 1);
    Click(box);
    // The fallback of 7 shows that a 0 was really written and the key isn't just absent.
    EXPECT_EQ(settings.GetInt("quiet", 7), 0);
}

}  // namespace

}  // namespace zandrel
