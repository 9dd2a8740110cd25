/*
 * Plays whole matches on the local server and checks what the client shows and keeps of them. Each
 * test builds its own TestClient, sets wishes on the hub, starts a match and then lets time pass
 * until a condition holds or a limit is reached. The hub's game state is the thread through it
 * all: from the lobby to waiting for players, to playing, to the ending screen, and back to the
 * lobby by LeaveGame. Wishes have to be set before the start. Many tests end by looking for errors
 * in the log, which covers everything the client did until then.
 */
#include <gtest/gtest.h>

#include "TemporaryFolder.h"
#include "accounts/DataWrapper.h"
#include "accounts/DrovanBackendService.h"
#include "client/TestClient.h"
#include "client/connection/LocalServerDebugTools.h"
#include "client/connection/LocalServerManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/lobby/SingleMatches.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/FirstPassSpawnManager.h"
#include "client/objects/Scaveno.h"
#include "client/player/PlayerHandler.h"
#include "client/player/PlayerNews.h"
#include "client/ui/ButtonsDialogContent.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "core/Format.h"
#include "engine/ui/Button.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {
namespace {

bool IsAlive(const PlayerHandler& player) {
    return player.sharedPlayerComponent->playerState == PlayerState::ALIVE;
}

TEST(OfflineMatchTest, APlayerWhoPressesPlayIsInAMatchAmongBots) {
    TestClient client;
    ASSERT_TRUE(client.Play(NetworkRoomMode::ROYALE_MODE));
    EXPECT_TRUE(client.RunUntil([&] { return client.hub->allPlayersObjectIds.Size() > 5; }));
    EXPECT_TRUE(client.RunUntil([&] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120));
    EXPECT_FALSE(client.logger.Contains("ERROR")) << client.logger.Text();
}

TEST(OfflineMatchTest, GuardianAndAbilityHaveTheLevelsThatTheirPlayerBroughtThemTo) {
    TestClient client;
    GameManager& hub = *client.hub;
    hub.desiredAbilityType = AbilityType::THROWABLE_BOMB;
    // Generic because abilities and guardians are of different types. An item's level is not sent
    // but follows from the points spent on it, so each entry gets the total that its level
    // requires.
    const auto points = [&](auto item, int level) -> DataWrapper::Json {
        return {{"metaID", hub.sharedGameManager->configurationManager->GetMetaID(item)},
                {"unspent", 0},
                {"spent", hub.sharedGameManager->gameData->GetTotalNumberRequiredUpgradePointsForLevel(level)}};
    };
    // Has to be known before the match starts, as the levels are taken into it from here.
    hub.metagameManager->ParseMetaGameInventory(DataWrapper(DataWrapper::Json{
        {"upgradePoints",
         {points(hub.desiredAbilityType, 4), points(ObjectType::ARCHER, 1), points(hub.desiredPlayerType, 3)}}}));
    ASSERT_TRUE(client.Play(NetworkRoomMode::ROYALE_MODE));
    ASSERT_TRUE(client.RunUntil([&] { return hub.gameState == GameState::OFFLINE_PLAYING; }, 120));
    // The ability may get its level a little after the fight has begun, hence another wait.
    EXPECT_TRUE(client.RunUntil(
        [&] { return hub.localPlayer->Abilities().GetMetaLevelForAbility(hub.desiredAbilityType) == 4; }, 10));
    EXPECT_EQ(hub.localPlayer->NetworkHandler().GetMetaLevel(), 3);
}

TEST(OfflineMatchTest, TheLoadingScreenGoesThoughTheWaitingTimeChangesMeanwhile) {
    TestClient client;
    GameManager& hub = *client.hub;
    hub.desiredRoomMode = NetworkRoomMode::ROYALE_MODE;
    // Connects without client.Play in order to stop at a certain moment: the change to waiting is
    // finished, but the loading screen still covers everything.
    hub.ConnectForPlay();
    const auto isSetUp = [&hub] {
        return hub.gameState == GameState::OFFLINE_WAITING_FOR_PLAYERS && !hub.runningChangeGameModeAndStateCoroutine;
    };
    // Short frames, so that this moment is not jumped over; 600 of them make 6 s at most.
    for (int frame = 0; frame < 600 && !isSetUp(); ++frame)
        client.Frames(1, 0.01);
    ASSERT_EQ(hub.uiManager->overlayState, OverlayState::LOADING);
    // The same mode and state once more, only with another end time. This second change must not
    // swallow the removal of the loading screen that the first one set going.
    hub.StartModeChange({.networkGameMode = hub.sharedGameManager->currentGameMode,
                         .networkGameState = NetworkGameState::WAITING_FOR_PLAYERS,
                         .endTime = 30});
    client.Run(0.2);
    EXPECT_EQ(hub.uiManager->overlayState, OverlayState::NONE);
}

TEST(OfflineMatchTest, PlayersAreToldOnceWhatAMatchIsAbout) {
    // Only the first entry names its type; the list takes it from there for the others.
    for (const auto& [mode, expected] : {std::pair{NetworkRoomMode::ROYALE_MODE, "Generic/Fight"},
                                         {NetworkRoomMode::HOLD_THE_GOLD, "InGame/Instructions/CollectGold"},
                                         {NetworkRoomMode::RVB, "InGame/Instructions/DestroyTeamGoalTitle"}}) {
        TestClient client;
        std::string told;
        // Titles are appended rather than replaced, so an instruction shown twice would read
        // Generic/FightGeneric/Fight and fail.
        client.hub->playerNews->InstructionShown.Add(
            [&](const char* title, const char* /*subtitle*/, bool /*isShort*/) { told += title; });
        ASSERT_TRUE(client.Play(mode));
        ASSERT_TRUE(client.RunUntil([&] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120));
        // Long enough for a late repetition to show up.
        client.Run(20);
        EXPECT_EQ(told, expected);
    }
}

TEST(OfflineMatchTest, NothingIsLeftOfAMatchThatWasLeft) {
    TestClient client;
    // One client plays all three matches, so whatever the first leaves behind would meet the
    // second.
    for (int match = 0; match < 3; ++match) {
        ASSERT_TRUE(client.Play());
        client.Run(1);
        client.hub->LeaveGame();
        // No frame has run since LeaveGame: the state, the player, the objects and their physics
        // must be gone when it returns.
        EXPECT_EQ(client.hub->gameState, GameState::LOBBY);
        EXPECT_FALSE(client.hub->localPlayer);
        EXPECT_TRUE(client.hub->allGameObjects.Empty());
        EXPECT_TRUE(client.hub->clientPhysicsComponents.Empty());
        client.Run(0.5);
        // Half a second later the clock of the match still stands at zero, so nothing has set it
        // going again.
        EXPECT_EQ(client.hub->smoothLocalServerTime, 0);
    }
    EXPECT_FALSE(client.logger.Contains("ERROR")) << client.logger.Text();
}

TEST(OfflineMatchTest, PracticeIsForOneMatchOnly) {
    TestClient client;
    GameManager& hub = *client.hub;
    hub.offlineMode = false;  // somebody who likes to play with others
    hub.desiredRoomMode = NetworkRoomMode::HOLD_THE_GOLD;
    hub.teamSize = 3;
    hub.TrainingMatch();
    // The first call has already changed mode and offline flag. If the second one stored these as
    // the player's choice, LeaveGame would bring back GOLD_TRAINING instead of HOLD_THE_GOLD.
    hub.TrainingMatch();  // once more, without a look into the lobby
    EXPECT_EQ(hub.desiredRoomMode, NetworkRoomMode::GOLD_TRAINING);
    ASSERT_TRUE(client.RunUntil([&] { return hub.gameState == GameState::OFFLINE_WAITING_FOR_PLAYERS; }));
    hub.LeaveGame();
    EXPECT_FALSE(hub.offlineMode);
    EXPECT_EQ(hub.desiredRoomMode, NetworkRoomMode::HOLD_THE_GOLD);
    EXPECT_EQ(hub.teamSize, 3);
}

TEST(OfflineMatchTest, ADefenseIsPractisedOnItsOwnStage) {
    TestClient client;
    GameManager& hub = *client.hub;
    hub.offlineMode = false;
    // The stage is part of the chosen mode, and practice has to take it over.
    hub.lobbyUIManager->SetDesiredMode({NetworkRoomMode::DEFENSE, ModeInformation::EVERYBODY, "valley"});
    hub.TrainingMatch();
    ASSERT_TRUE(client.RunUntil([&] { return hub.gameState == GameState::OFFLINE_PLAYING; }, 60));
    EXPECT_EQ(hub.GetMapID(), "valley");
    // Practice earns nothing, even in a mode chosen for playing with others.
    EXPECT_FALSE(hub.localServerManager->AreOfflineRewardsEnabled());
    EXPECT_FALSE(client.logger.Contains("ERROR")) << client.logger.Text();
    hub.LeaveGame();
    EXPECT_FALSE(hub.offlineMode);
}

TEST(OfflineMatchTest, AMatchOfSomethingElseLeavesTheChoiceAsItWas) {
    TestClient client;
    GameManager& hub = *client.hub;
    auto& matches = *hub.singleMatches;
    const ModeInformation chosen{NetworkRoomMode::ROYALE_MODE, 3, ""};
    hub.lobbyUIManager->SetDesiredMode(chosen);
    // All are played in turn on one client. Each must start its own game mode, and after leaving,
    // the mode chosen above must be found unchanged, whatever was played before.
    const std::pair<std::function<void()>, NetworkGameMode> cases[] = {
        {[&] { matches.HoldTheGoldMatch(); }, NetworkGameMode::HOLD_THE_GOLD},
        {[&] { matches.RvBMatch(); }, NetworkGameMode::RED_VS_BLUE_MODE},
        {[&] { matches.DefenseMatch("easy"); }, NetworkGameMode::DEFENSE},
        {[&] { matches.LoadTutorialMap("TileMap_Tutorial"); }, NetworkGameMode::TUTORIAL}};
    for (const auto& [play, mode] : cases) {
        play();
        ASSERT_TRUE(client.RunUntil([&] { return hub.gameState == GameState::OFFLINE_PLAYING; }, 120));
        EXPECT_EQ(hub.sharedGameManager->currentGameMode, mode);
        hub.LeaveGame();
        EXPECT_EQ(hub.lobbyUIManager->DesiredMode(), chosen);
    }
    EXPECT_FALSE(client.logger.Contains("ERROR")) << client.logger.Text();
}

TEST(OfflineMatchTest, TheFirstMatchFindsItsThingsReady) {
    TestClient client;
    GameManager& hub = *client.hub;
    // After 1.5 s in the lobby the preparation is still under way, so the start of a match has
    // something to break off.
    client.Run(1.5);
    EXPECT_TRUE(hub.object.FindBelow<FirstPassSpawnManager>()->IsRunning());
    ASSERT_TRUE(client.Play());
    EXPECT_FALSE(hub.object.FindBelow<FirstPassSpawnManager>()->IsRunning()) << "a match has no time for that";

    // The second client stays in the lobby, where the preparation comes to its end by itself and
    // leaves more than 50 objects waiting.
    TestClient patient;
    patient.Run(6);
    EXPECT_FALSE(patient.hub->object.FindBelow<FirstPassSpawnManager>()->IsRunning());
    EXPECT_GT(patient.hub->scaveno->NumWaiting(), 50U);
    EXPECT_FALSE(patient.logger.Contains("ERROR")) << patient.logger.Text();
}

TEST(OfflineMatchTest, ASecondPersonPlaysAlong) {
    for (const NetworkRoomMode mode :
         {NetworkRoomMode::RVB, NetworkRoomMode::ROYALE_TRAINING, NetworkRoomMode::GOLD_TRAINING}) {
        TestClient client;
        GameManager& hub = *client.hub;
        // Player 2 is the dummy, as the local player comes first.
        hub.numOfflineModeDummyPlayers = 1;
        ASSERT_TRUE(client.Play(mode));
        const auto isThere = [&] {
            // May be null until the dummy has joined. Being alive is not enough: it must also be
            // shown at a place within the arena.
            const PlayerHandler* dummy = hub.GetPlayer(2);
            return dummy && IsAlive(*dummy) &&
                   !ClientNetworkPositionHandler::IsOffscreen(dummy->PositionHandler().ShownPosition());
        };
        // In training everybody chooses a start first.
        EXPECT_TRUE(client.RunUntil(isThere, 25)) << static_cast<int>(mode) << client.logger.Text();
    }
}

TEST(OfflineMatchTest, WhoMayNotPlayWithOthersIsToldOnceUntilWhen) {
    TestClient client;
    GameManager& hub = *client.hub;
    // Plays one message about a ban through: stores the state, announces the account details,
    // notes whether a dialog came up and clicks all dialogs away. The answer is taken before the
    // clicking, so each call starts with an empty screen.
    const auto ban = [&](std::int64_t secondsFromNow, bool isToBeTold) {
        const std::int64_t end = client.clock.GetUnixTime() + secondsFromNow;
        // Doubled braces stand for single ones in the format.
        hub.userStateManager->UpdateUserState(
            "banState", Format(R"({{"playByYourselfExpirationSeconds": {0}, "playByYourselfNotify": {1}}})", end,
                               isToBeTold ? "true" : "false"));
        hub.backendService->onAccountDetailsReceived.Raise(DataWrapper());
        const bool isTold = hub.dialogManager->IsDialogShowing();
        while (hub.dialogManager->CloseablesCount() > 0) {
            auto& question = *hub.dialogManager->object.FindBelow<ButtonsDialogContent>();
            question.object.FindBelow<Button>()->Clicked.Raise();
            client.Run(0.5);
        }
        return isTold;
    };
    // The ban ends at this very second, which already counts as over.
    EXPECT_FALSE(ban(0, true)) << "over this second";
    EXPECT_FALSE(ban(1000, false));
    EXPECT_TRUE(ban(1000, true));
    EXPECT_FALSE(ban(1000, true)) << "has read it";
    EXPECT_EQ(hub.GetMatchmakingTier(), 0U);
    // An ended ban lets the client forget that the player was told. Without it the next call would
    // be silent like the one before, although its end lies later.
    EXPECT_FALSE(ban(0, true));
    EXPECT_TRUE(ban(1000, true)) << "another ban";
}

TEST(OfflineMatchTest, DevelopersSeeIntoTheMatch) {
    TestClient client;
    GameManager& hub = *client.hub;
    ASSERT_TRUE(client.Play(NetworkRoomMode::ROYALE_MODE));
    ASSERT_TRUE(client.RunUntil([&] { return hub.allPlayersObjectIds.Size() > 3; }));
    auto& tools = hub.object.Child("Tools").Add<LocalServerDebugTools>();
    // The tools write into this child object, so its number of children tells how many texts are
    // on show.
    const SceneObject& texts = *tools.object.FindChild("DebugTexts");
    tools.ShowBots(true);
    EXPECT_TRUE(client.RunUntil([&] { return texts.NumChildren() > 2; }, 20));
    tools.ShowBots(false);
    client.Run(0.1);
    EXPECT_EQ(texts.NumChildren(), 0U);

    ASSERT_TRUE(client.RunUntil([&] { return hub.gameState == GameState::OFFLINE_PLAYING; }, 120));
    tools.ShowLastPlayerSpawnValues();
    // The second call must replace the texts of the first: one for each cell of the terrain, not
    // two.
    tools.ShowLastPlayerSpawnValues();
    client.Run(0.1);
    const GameGrid& terrain = hub.sharedGameManager->gridManager->terrainGrid;
    EXPECT_EQ(texts.NumChildren(), static_cast<std::size_t>(terrain.Width() * terrain.Height()));

    const TemporaryFolder folder;
    hub.localServerManager->SaveCastleTemplate(folder / "Saved.bytes");
    EXPECT_GT(std::filesystem::file_size(folder / "Saved.bytes"), 1000U);

    // The fight may begin before the player is alive, and only a living player can be the one who
    // is left.
    ASSERT_TRUE(client.RunUntil([&] { return IsAlive(*hub.localPlayer); }, 60));
    hub.localServerManager->KillEveryoneElse();
    EXPECT_TRUE(client.RunUntil([&] { return hub.gameState == GameState::ENDING_SCREEN; }, 60));
    EXPECT_TRUE(IsAlive(*hub.localPlayer));
    client.Run(0.1);
    EXPECT_EQ(texts.NumChildren(), 0U) << "it was written on an arena that is gone";
    client.Run(1);
    // Bots and things have to be cleared away by now, while the player stays for the ending
    // screen.
    EXPECT_EQ(hub.allGameObjects.Size(), 1U) << "only the player is left";
    EXPECT_TRUE(hub.localPlayer);
}

TEST(OfflineMatchTest, WhoLacksTheMapIsToldThatTheMatchCannotBegin) {
    TestClient client;
    GameManager& hub = *client.hub;
    // No map has this name, so loading must fail with a dialog and without leaving the lobby for
    // good.
    hub.sharedGameManager->ForceCastleTemplate("Nowhere");
    hub.ConnectForPlay();
    EXPECT_TRUE(client.RunUntil([&] { return hub.dialogManager->IsDialogShowing(); }));
    EXPECT_EQ(hub.gameState, GameState::LOBBY);
}

TEST(OfflineMatchTest, AMatchThatSaysNothingIsGivenUp) {
    TestClient client;
    // Set before connecting, so that not a single message gets through and the client has to give
    // up by itself within the limit.
    client.hub->localServerManager->line.loss = 1;
    client.hub->ConnectForPlay();
    EXPECT_TRUE(client.RunUntil([&] { return client.hub->gameState == GameState::FAILED_TO_CONNECT; }, 15));
}

TEST(OfflineMatchTest, WhoIsAwayForLongFindsTheLobby) {
    TestClient client;
    ASSERT_TRUE(client.Play());
    // One single frame of 59 s, as after a pause of the program. The match survives it, but not
    // the next one of 61 s, so the limit is on one absence and not on their sum.
    client.Frames(1, 59);
    EXPECT_EQ(client.hub->gameState, GameState::OFFLINE_WAITING_FOR_PLAYERS);
    client.Frames(1, 61);
    EXPECT_EQ(client.hub->gameState, GameState::LOBBY);
}

}  // namespace
}  // namespace zandrel
