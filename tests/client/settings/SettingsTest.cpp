/*
 * Drives the settings dialog of a single client: tests press switches, move a slider or feed input
 * events, then ask the managers behind the dialog what has come of it. Input is handled in the
 * frames that Run makes, so an event needs a Run before its effect can be checked.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "../TestClient.h"
#include "client/app/AudioManager.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/controls/InputManager.h"
#include "client/controls/KeyBindings.h"
#include "client/settings/SettingsUI.h"
#include "client/ui/ExitGamePanelManager.h"
#include "client/ui/UIManager.h"
#include "engine/ui/Tabs.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"

namespace zandrel {
namespace {

TEST(SettingsTest, ByTouchBothSwitchesForSoundShowWhatIsHeard) {
    TestClient client;
    // The touch has to be handled before the dialog is opened, so that the dialog is built for
    // somebody who plays by touch.
    client.scene.input.Add({.kind = InputEvent::Kind::FINGER_DOWN});
    client.Run(0.1);
    ShowSettingsDialog(*client.hub);
    std::vector<Toggle*> switches;
    const SceneObject& dialogs = client.hub->uiManager->Layer(ScreenLayer::DIALOGS);
    // Hidden pages are searched too. Tabs are toggles as well, told apart by their group, and one
    // labelled "Sound" must not be counted as a switch.
    dialogs.ForEachBelow<Toggle>(SceneObject::Finding::ALL, [&](Toggle& toggle) {
        const Text* name = toggle.object.FindBelow<Text>(SceneObject::Finding::ALL);
        const bool isTab = toggle.Group();
        if (!isTab && name && name->GetText() == "Sound") switches.push_back(&toggle);
    });
    ASSERT_EQ(switches.size(), 2);
    // One switch is pressed, then the other, and both have to follow each time. What counts is
    // that they agree with the sound, whichever state it began in.
    for (Toggle* pressed : switches) {
        pressed->Press();
        const bool isHeard = !client.hub->audioManager->IsMuted();
        EXPECT_EQ(isHeard, pressed->IsOn());
        EXPECT_EQ(switches[0]->IsOn(), switches[1]->IsOn());
    }
}

TEST(SettingsTest, WhatWasSetIsKeptWhenTheGameIsClosedOverIt) {
    TestClient client;
    ShowSettingsDialog(*client.hub);
    client.hub->audioManager->OnMusicSliderChanged(0.5F);
    // The dialog is still open and no frame has run since the slider moved, so the volume has to
    // be stored without waiting for either.
    client.hub->exitGamePanelManager->OnQuitButtonHit();
    EXPECT_EQ(client.hub->playerPrefsManager->GetPrefFloat(PlayerPrefKey::MUSIC_VOLUME), 0.5F);
}

TEST(SettingsTest, WhatIsTypedOnAnotherPageIsNoKeyForThePageThatWasLeft) {
    TestClient client;
    KeyBindings& bindings = client.hub->inputManager->Bindings();
    ShowSettingsDialog(*client.hub, SettingsUIState::Controls);
    client.Run(0.1);
    bindings.WaitForKey(PlayerPrefKey::INPUT_UP);
    const auto& settings = *client.hub->uiManager->object.FindBelow<SettingsUI>();
    const auto feedback = std::ranges::find(settings.pages, SettingsUIState::Feedback);
    ASSERT_NE(feedback, settings.pages.end());
    // Pages and tabs are in the same order, so the index of a page is that of its tab: a page at
    // begin() + 2 opens tab 2.
    settings.tabs->Open(static_cast<std::size_t>(feedback - settings.pages.begin()));
    client.scene.input.Add({.kind = InputEvent::Kind::KEY_DOWN, .key = Key::H});
    client.Run(0.1);
    // W is the key from before; H would mean that the wait had outlived its page.
    EXPECT_EQ(bindings.PendingKeyFor(PlayerPrefKey::INPUT_UP), Key::W);
}

}  // namespace
}  // namespace zandrel
