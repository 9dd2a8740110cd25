/*
 * Gives commands to a client in developer mode through its console and checks what they change in
 * the game, the rules and the log. The fixture restarts the client as a developer's before each
 * test, and Run hands a line straight to the console without any typing. Tests that need a match
 * call BeginRoyale, which returns only when the player is alive or the wait has failed. Many
 * effects need frames to arrive, so the client is run on before they are checked.
 */
#include <gtest/gtest.h>
#include <set>

#include "Configuration.pb.h"

#include "DeveloperClient.h"
#include "TemporaryFolder.h"
#include "accounts/DrovanBackendService.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/developer/ClientDebugManager.h"
#include "client/developer/DeveloperConsole.h"
#include "client/player/PlayerHandler.h"
#include "engine/draw/FrameRate.h"
#include "protocol/CastleTemplate.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {
namespace {

struct CommandsTest : testing::Test {
    CommandsTest() { BecomeDeveloper(client); }

    // Looked up again at each call through the current hub, because becoming a developer replaces
    // the hub. It requires that a console exists.
    DeveloperConsole& Console() const { return *client.hub->object.FindBelow<DeveloperConsole>(); }
    void Run(const std::string& line) const { Console().Execute(line); }
    bool BeginRoyale() {
        if (!client.Play(NetworkRoomMode::ROYALE_MODE)) return false;
        // Play alone is not enough here: this command moves the match on, and the wait below sees
        // it begin.
        Run("PlayRoyale 6");
        return client.RunUntil([&] {
            return client.hub->gameState == GameState::OFFLINE_PLAYING &&
                   client.hub->localPlayer->sharedPlayerComponent->playerState == PlayerState::ALIVE;
        });
    }

    TestClient client;
};

/// Whatever the game is doing, no command may break it.
TEST_F(CommandsTest, EveryCommandCanBeGivenAtHomeAndInAMatch) {
    // They fail on purpose or without a backend, or end what is tested here.
    const std::set<std::string> leftOut{"ThrowException", "ThrowTestException", "GetABConfig", "DeleteCurrentUser",
                                        "TestDeadLetter", "TestSuccess",        "Restart"};
    const auto runAll = [&] {
        // The loop holds a reference into the console's own table while the commands run, so the
        // console has to outlive each of them.
        for (const CommandTable::Command& command : Console().commands.Commands()) {
            if (leftOut.contains(command.name)) continue;
            std::string line = command.name;
            // Each argument gets its last choice, or "2" if it has none, since that reads as a
            // whole number, a fraction or a text. A command with the choices A and B and then a
            // number becomes "Name B 2".
            for (const CommandArgument& argument : command.arguments)
                line += " " + (argument.choices.empty() ? std::string("2") : argument.choices.back());
            // Emptied for each command, so that a failure is blamed on the line that caused it.
            client.logger.Clear();
            Run(line);
            // Some effects come only in later frames, and their errors should still be found under
            // this command.
            client.Run(0.1);
            EXPECT_FALSE(client.logger.Contains("DeveloperConsole")) << line << "\n" << client.logger.Text();
            EXPECT_FALSE(client.logger.Contains("Exception")) << line << "\n" << client.logger.Text();
        }
    };
    // Keeps the loop from passing merely because the table is empty or has lost commands: at least
    // 129 are expected.
    EXPECT_GT(Console().commands.Commands().size(), 128U);
    runAll();
    ASSERT_TRUE(BeginRoyale());
    runAll();
}

TEST_F(CommandsTest, TheServerObeysAdministratorsInTheChat) {
    ASSERT_TRUE(BeginRoyale());
    client.Run(2);
    Run("LoseGame");
    // The command takes effect through the server, so the player is not out at once but within
    // five seconds.
    EXPECT_TRUE(client.RunUntil(
        [&] { return client.hub->localPlayer->sharedPlayerComponent->playerState != PlayerState::ALIVE; }, 5));
}

/// What stood on it when it was kept stands there in the next match.
TEST_F(CommandsTest, AMapCanBeKeptAndPlayedAgain) {
    const TemporaryFolder folder;
    // The folder is still empty, so the first load finds no template and the client stays in the
    // lobby.
    client.services.profileFolder = folder.Path();
    Run("LoadCastleTemplate");
    client.Run(1);
    EXPECT_EQ(client.hub->gameState, GameState::LOBBY);

    ASSERT_TRUE(BeginRoyale());
    Run("SaveCastleTemplate");
    // Read back from the folder, so that the width of the next match can be compared with what was
    // really stored.
    const auto kept = client.hub->LoadCastleTemplate("CastleTemplate");
    ASSERT_TRUE(kept);
    Run("LoadCastleTemplate");
    EXPECT_EQ(client.hub->gameState, GameState::OFFLINE_CONNECTING) << "it need not be given at home";
    ASSERT_TRUE(client.RunUntil([&] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120));
    EXPECT_EQ(client.hub->sharedGameManager->gridManager->terrainGrid.Width(), kept->width);
    Run("LeaveGame");
    EXPECT_EQ(client.hub->desiredRoomMode, NetworkRoomMode::ROYALE_MODE) << "as it was chosen";
}

TEST_F(CommandsTest, TuningAndDisplayGoRoundAndComeBack) {
    // The commands change this object in place, so the reference shows each new value.
    const GameData& data = *client.hub->sharedGameManager->gameData;
    struct Tuning {
        const char* mode;
        float delay;
        int queue;
        bool isNew;
    };
    // The order matters: Normal follows New, so it has to bring back the delay of 0.6, empty the
    // queue and switch the new queue off.
    for (const Tuning& tuning : {Tuning{"NoDelay", 0, 0, false}, Tuning{"Queue2", 0.6F, 2, false},
                                 Tuning{"New", 0, 1, true}, Tuning{"Normal", 0.6F, 0, false}}) {
        Run(std::string("SetAbilityUseMode ") + tuning.mode);
        EXPECT_EQ(data.attackDelay, tuning.delay) << tuning.mode;
        EXPECT_EQ(data.abilityQueueLength, tuning.queue) << tuning.mode;
        EXPECT_EQ(data.useNewAbilityQueue, tuning.isNew) << tuning.mode;
    }
    // The fourth step gives 60 again, which proves that the three targets form a circle.
    for (const int target : {60, 30, FrameRate::UNLIMITED, 60}) {
        Run("ToggleFrameRate");
        EXPECT_EQ(client.scene.System<FrameRate>().target, target);
    }
}

TEST_F(CommandsTest, ALoadedConfigurationCanClaimToBeAnother) {
    const auto& rules = client.hub->sharedGameManager->configurationManager->Configuration();
    const std::uint32_t hash = rules.hash32();
    // A text that is no number is reported in the log and must leave the hash as it was.
    Run("SetConfigurationHash abc");
    EXPECT_EQ(rules.hash32(), hash);
    EXPECT_TRUE(client.logger.Contains("Could not convert: abc to uint."));
    // The largest value of 32 bits without a sign, which would not fit a signed int.
    Run("SetConfigurationHash 4294967295");
    Run("SetConfigurationVersion 99");
    EXPECT_EQ(rules.hash32(), 4294967295U);
    Run("GetConfigurationVersion");
    EXPECT_TRUE(client.logger.Contains("Configuration Version: 99"));
    EXPECT_EQ(client.hub->backendService->AddConfigurationVersion({})["configurationVersion"], 99);
}

TEST_F(CommandsTest, ARunWithoutAPersonPlaysByItself) {
    // Nobody calls Play here: the flag alone has to bring the client from home into a match.
    client.hub->clientDebugManager->autoConnectDebug = true;
    EXPECT_TRUE(client.RunUntil([&] { return client.hub->gameState == GameState::OFFLINE_WAITING_FOR_PLAYERS; }));
}

}  // namespace
}  // namespace zandrel
