#include <gtest/gtest.h>

#include "accounts/DataWrapper.h"
#include "client/TestClient.h"
#include "client/connection/LocalServerManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/player/PlayerHandler.h"
#include "client/player/PlayerNews.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

TEST(OfflineMatchTest, APlayerWhoPressesPlayIsInAMatchAmongBots) {
    TestClient client;
    ASSERT_TRUE(client.Play(NetworkRoomMode::ROYALE_MODE));
    EXPECT_TRUE(client.RunUntil([&] { return client.hub->allPlayersObjectIds.Size() > 5; }));
    EXPECT_TRUE(client.RunUntil([&] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120));
    EXPECT_FALSE(client.logger.Contains("ERROR")) << client.logger.Text();
}

TEST(OfflineMatchTest, AnAbilityHasTheLevelThatItsPlayerBroughtItTo) {
    TestClient client;
    GameManager& hub = *client.hub;
    hub.desiredAbilityType = AbilityType::THROWABLE_BOMB;
    const auto points = [&](auto item, int level) -> DataWrapper::Json {
        return {{"metaID", hub.sharedGameManager->configurationManager->GetMetaID(item)},
                {"unspent", 0},
                {"spent", hub.sharedGameManager->gameData->GetTotalNumberRequiredUpgradePointsForLevel(level)}};
    };
    hub.metagameManager->ParseMetaGameInventory(DataWrapper(DataWrapper::Json{
        {"upgradePoints",
         {points(hub.desiredAbilityType, 4), points(ObjectType::ARCHER, 1), points(ObjectType::WIZARD, 1)}}}));
    ASSERT_TRUE(client.Play(NetworkRoomMode::ROYALE_MODE));
    ASSERT_TRUE(client.RunUntil([&] { return hub.gameState == GameState::OFFLINE_PLAYING; }, 120));
    EXPECT_TRUE(client.RunUntil(
        [&] { return hub.localPlayer->Abilities().GetMetaLevelForAbility(hub.desiredAbilityType) == 4; }, 10));
}

TEST(OfflineMatchTest, PlayersAreToldOnceWhatAMatchIsAbout) {
    for (const auto& [mode, expected] : {std::pair{NetworkRoomMode::ROYALE_MODE, "Generic/Fight"},
                                         {NetworkRoomMode::HOLD_THE_GOLD, "InGame/Instructions/CollectGold"},
                                         {NetworkRoomMode::RVB, "InGame/Instructions/DestroyTeamGoalTitle"}}) {
        TestClient client;
        std::string told;
        client.hub->playerNews->InstructionShown.Add(
            [&](const char* title, const char* /*subtitle*/, bool /*isShort*/) { told += title; });
        ASSERT_TRUE(client.Play(mode));
        ASSERT_TRUE(client.RunUntil([&] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120));
        client.Run(20);
        EXPECT_EQ(told, expected);
    }
}

TEST(OfflineMatchTest, NothingIsLeftOfAMatchThatWasLeft) {
    TestClient client;
    for (int match = 0; match < 3; ++match) {
        ASSERT_TRUE(client.Play());
        client.Run(1);
        client.hub->LeaveGame();
        EXPECT_EQ(client.hub->gameState, GameState::LOBBY);
        EXPECT_FALSE(client.hub->localPlayer);
        EXPECT_TRUE(client.hub->allGameObjects.Empty());
        EXPECT_TRUE(client.hub->clientPhysicsComponents.Empty());
        client.Run(0.5);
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
    EXPECT_EQ(hub.desiredRoomMode, NetworkRoomMode::GOLD_TRAINING);
    ASSERT_TRUE(client.RunUntil([&] { return hub.gameState == GameState::OFFLINE_WAITING_FOR_PLAYERS; }));
    hub.LeaveGame();
    EXPECT_FALSE(hub.offlineMode);
    EXPECT_EQ(hub.desiredRoomMode, NetworkRoomMode::HOLD_THE_GOLD);
    EXPECT_EQ(hub.teamSize, 3);
}

TEST(OfflineMatchTest, AMatchThatSaysNothingIsGivenUp) {
    TestClient client;
    client.hub->localServerManager->line.loss = 1;
    client.hub->ConnectForPlay();
    EXPECT_TRUE(client.RunUntil([&] { return client.hub->gameState == GameState::FAILED_TO_CONNECT; }, 15));
}

TEST(OfflineMatchTest, WhoIsAwayForLongFindsTheLobby) {
    TestClient client;
    ASSERT_TRUE(client.Play());
    client.Frames(1, 59);
    EXPECT_EQ(client.hub->gameState, GameState::OFFLINE_WAITING_FOR_PLAYERS);
    client.Frames(1, 61);
    EXPECT_EQ(client.hub->gameState, GameState::LOBBY);
}

}  // namespace
}  // namespace zandrel
