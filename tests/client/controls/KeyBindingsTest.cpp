/*
 * Takes key bindings through choosing, saving and resetting, on top of real settings and
 * preferences. A chosen key is only pending until SaveChanges, which makes it count and writes it
 * to the preferences.
 */
#include <gtest/gtest.h>

#include "RecordingLogger.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/controls/KeyBindings.h"
#include "system/Settings.h"

namespace zandrel {
namespace {

using enum PlayerPrefKey;

// The members are built in this order, each from the ones above it.
struct KeyBindingsTest : testing::Test {
    RecordingLogger logger;
    Settings settings{logger};
    PlayerPrefsManager prefs{settings, logger};
    KeyBindings bindings{prefs};

    void Choose(PlayerPrefKey input, Key key) {
        bindings.WaitForKey(input);
        bindings.TakePressedKey(key);
    }
};

TEST_F(KeyBindingsTest, AKeyCountsOnceItIsSavedAndInTheNextGameAsWell) {
    Choose(INPUT_WALL, Key::Q);
    EXPECT_EQ(bindings.KeyFor(INPUT_WALL), Key::R);
    EXPECT_EQ(bindings.PendingKeyFor(INPUT_WALL), Key::Q);

    bindings.SaveChanges();
    EXPECT_EQ(bindings.KeyFor(INPUT_WALL), Key::Q);
    // Another object on the same preferences finds Q, so the saved key lives there and not in the
    // first object.
    EXPECT_EQ(KeyBindings(prefs).KeyFor(INPUT_WALL), Key::Q);

    Choose(INPUT_WALL, Key::T);
    // Beginning anew drops the pending T, so the save that follows leaves Q.
    bindings.BeginChanges();
    bindings.SaveChanges();
    EXPECT_EQ(bindings.KeyFor(INPUT_WALL), Key::Q);
}

TEST_F(KeyBindingsTest, ASecondClickStopsWaitingAndKeysWithoutANameAreNone) {
    bindings.WaitForKey(INPUT_DASH);
    bindings.WaitForKey(INPUT_DASH);
    // The second wait for the same input has ended the waiting, so Q is assigned to nothing.
    bindings.TakePressedKey(Key::Q);
    Choose(INPUT_DASH, Key{5000});
    EXPECT_EQ(bindings.WaitsFor(), INPUT_DASH);
    EXPECT_EQ(bindings.PendingKeyFor(INPUT_DASH), Key::LEFT_SHIFT);
}

TEST_F(KeyBindingsTest, AKeyThatIsUsedTwiceShowsAtBothUntilTheDefaultsComeBack) {
    // A is also the default of INPUT_LEFT, so both inputs now share it.
    Choose(INPUT_UP, Key::A);
    EXPECT_TRUE(bindings.IsPendingTwice(INPUT_UP));
    EXPECT_TRUE(bindings.IsPendingTwice(INPUT_LEFT));
    EXPECT_FALSE(bindings.IsPendingTwice(INPUT_DOWN));
    bindings.ResetKeysToDefault();
    EXPECT_FALSE(bindings.IsPendingTwice(INPUT_LEFT));
}

TEST(KeyLabelTest, ButtonsShowShortNames) {
    const std::pair<Key, const char*> cases[] = {
        {Key::W, "W"}, {Key::LEFT_SHIFT, "Shift"}, {Key::ESCAPE, "Esc"}, {Key{'3'}, "3"}, {Key::NONE, ""}};
    for (const auto& [key, label] : cases)
        EXPECT_EQ(KeyBindings::Label(key), label);
}

}  // namespace
}  // namespace zandrel
