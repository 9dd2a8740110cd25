/*
 * Types into the developer console as a person would and checks the text field, the game and the
 * log, then shows that a player's client has none of this. Keyboard turns keys and text into a
 * script and plays it frame by frame, so each press has been handled when the call returns. Some
 * tests skip the typing and raise a line or execute a command directly. The last one uses a client
 * that never became a developer's, and even tries commands built by hand.
 */
#include <gtest/gtest.h>

#include "DeveloperClient.h"
#include "client/app/PerformanceManager.h"
#include "client/developer/ClientDebugManager.h"
#include "client/developer/DebugCommands.h"
#include "client/developer/DeveloperConsole.h"
#include "client/developer/DeveloperOverlay.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/ExitGamePanelManager.h"
#include "engine/input/InputScript.h"
#include "engine/ui/TextField.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {
namespace {

struct Keyboard {
    explicit Keyboard(TestClient& typedInto) : client(typedInto), script(client.scene.input) {}

    void Press(Key key) {
        script.Press(key);
        Play();
    }
    void Type(std::string_view text) {
        script.Type(text);
        Play();
    }
    void Play() {
        // One step of the script for each frame, so the client sees the steps one after the other.
        // The two frames after the loop let it react to the last one.
        while (!script.IsDone()) {
            script.Step();
            client.Frames(1);
        }
        client.Frames(2);
    }

    TestClient& client;
    InputScript script;
};

struct DeveloperConsoleTest : testing::Test {
    std::string Typed() const { return console.object.FindBelow<TextField>(SceneObject::Finding::ALL)->GetText(); }

    TestClient client;
    // Has to stand above the console: it destroys the first hub and starts another, and the
    // console must be found in the new one.
    DeveloperMode& mode = BecomeDeveloper(client);
    DeveloperConsole& console = *client.hub->object.FindBelow<DeveloperConsole>();
    Keyboard keyboard{client};
};

TEST_F(DeveloperConsoleTest, ACommandIsTypedCompletedAndRecalled) {
    keyboard.Press(Key::BACK_QUOTE);
    ASSERT_TRUE(console.IsShown());
    keyboard.Type("setteam");
    // Completion also corrects the case and adds a space, so the 3 typed next is already the
    // argument.
    keyboard.Press(Key::TAB);
    EXPECT_EQ(Typed(), "SetTeamSize ");
    keyboard.Type("3");
    keyboard.Press(Key::RETURN);
    EXPECT_EQ(client.hub->teamSize, 3);
    EXPECT_EQ(Typed(), "");
    keyboard.Press(Key::UP);
    EXPECT_EQ(Typed(), "SetTeamSize 3");
    // Going down past the newest line gives an empty field again.
    keyboard.Press(Key::DOWN);
    EXPECT_EQ(Typed(), "");
}

TEST_F(DeveloperConsoleTest, TheEscapeKeyClosesTheConsoleAndNothingElse) {
    keyboard.Press(Key::BACK_QUOTE);
    keyboard.Press(Key::ESCAPE);
    EXPECT_FALSE(console.IsShown());
    EXPECT_FALSE(client.hub->exitGamePanelManager->IsQuitDialogVisible());
    // The console took the first Escape for itself. With it closed, the same key reaches the game
    // and asks about quitting.
    keyboard.Press(Key::ESCAPE);
    EXPECT_TRUE(client.hub->exitGamePanelManager->IsQuitDialogVisible());
}

TEST_F(DeveloperConsoleTest, WhatFailsIsToldInTheLog) {
    mode.LineTyped.Raise("SetTeamSize many");
    // Case does not matter, but a part of a name is not a command, so the log only suggests the
    // full one.
    mode.LineTyped.Raise("Setteam 3");
    EXPECT_TRUE(client.logger.Contains("WARN DeveloperConsole SetTeamSize: newValue must be a whole number"));
    EXPECT_TRUE(client.logger.Contains("Did you mean SetTeamSize?"));
}

TEST_F(DeveloperConsoleTest, TheMatchOnThisMachineObeysItsDeveloper) {
    ASSERT_TRUE(client.Play());
    console.Execute("ChangeGameState PLAYING ROYALE_MODE 6");
    ASSERT_TRUE(client.RunUntil([&] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 10));
    const auto& state = client.hub->localPlayer->sharedPlayerComponent;
    // The player has to be alive before the others are removed, so that someone is left to win and
    // the match ends.
    ASSERT_TRUE(client.RunUntil([&] { return state->playerState == PlayerState::ALIVE; }));
    console.Execute("KillEveryoneElse");
    EXPECT_TRUE(client.RunUntil([&] { return client.hub->gameState == GameState::ENDING_SCREEN; }));
}

/// Whoever finds a way in here has every right. There is no setting for it, and keys do nothing.
TEST(PlayersClientTest, HasNothingForDevelopers) {
    TestClient client;
    ASSERT_TRUE(client.Play());
    // One character for each feature, from 1 up to but not including END. Comparing the texts
    // before and after the keys shows a change in any of them.
    const auto features = [&] {
        std::string all;
        for (int feature = 1; feature < static_cast<int>(InGameFeature::END); ++feature)
            all +=
                client.hub->performanceManager->IsInGameFeatureEnabled(static_cast<InGameFeature>(feature)) ? '1' : '0';
        return all;
    };
    const std::string before = features();
    Keyboard keyboard(client);
    for (const Key key : {Key::BACK_QUOTE, Key::F9, Key::F10})
        keyboard.Press(key);
    EXPECT_EQ(features(), before);
    // Every root of the scene is searched, not just the hub, so a console or overlay placed
    // elsewhere would be found too.
    for (const auto& root : client.scene.Roots()) {
        EXPECT_FALSE(root->FindBelow<DeveloperConsole>(SceneObject::Finding::ALL));
        EXPECT_FALSE(root->FindBelow<DeveloperOverlay>(SceneObject::Finding::ALL));
    }
    EXPECT_FALSE(client.hub->clientDebugManager->debugCommands);

    // A changed program can say what it likes: the match does not obey.
    CommandTable commands;
    // Built by hand on the player's hub, which has no debug commands of its own, so the requests
    // really are sent.
    const DebugCommands debug(*client.hub, commands);
    debug.SendAdminChatEvent("/SkipGameTime");
    client.hub->clientDebugManager->ChangeGameState(NetworkGameState::PLAYING, NetworkGameMode::HOLD_THE_GOLD, 4);
    client.Run(3);
    // Three seconds give the match time to act on the request. That the mode is still another one
    // shows that it was refused.
    EXPECT_NE(client.hub->sharedGameManager->currentGameMode, NetworkGameMode::HOLD_THE_GOLD);
}

}  // namespace
}  // namespace zandrel
