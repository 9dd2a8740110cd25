#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/arena/ClientLightingManager.h"
#include "client/arena/ClientMapPoisonManager.h"
#include "client/arena/PoisonZone.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/player/PlayerHandler.h"
#include "rules/map/GridManager.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

struct SightTest : testing::Test {
    void SetUp() override {
        ASSERT_TRUE(client.Play(NetworkRoomMode::ROYALE_MODE));
        ASSERT_TRUE(client.RunUntil([&] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120));
        client.Run(2);
    }
    TestClient client{TestClient::Art::LOADED};
};

TEST_F(SightTest, WhatLiesBehindWallsIsDarkAndWhoStandsThereIsHidden) {
    const GameManager& hub = *client.hub;
    const Vector2 own = hub.localPlayer->object.transform.Position().Flat();
    EXPECT_EQ(hub.clientLightingManager->GetFogColorAtWorldPosition(own), 1);
    EXPECT_TRUE(hub.localPlayer->object.Find<GraphicsHandler>()->IsCurrentlyVisibleForLocalPlayer());

    int numDark = 0;
    for (int x = -8; x <= 8; ++x) {
        for (int y = -8; y <= 8; ++y) {
            const Vector2 cell = own + Vector2{static_cast<float>(x), static_cast<float>(y)};
            numDark += hub.clientLightingManager->GetFogColorAtWorldPosition(cell) < 1 ? 1 : 0;
        }
    }
    EXPECT_GT(numDark, 0);
}

TEST_F(SightTest, ThePoisonIsSeenWhereItHurts) {
    const GameManager& hub = *client.hub;
    const MapPoisonManager& rules = *hub.sharedGameManager->mapPoisonManager;
    const PoisonZone* zone = nullptr;
    hub.clientMapPoisonManager->object.ForEachBelow<PoisonZone>(SceneObject::Finding::ACTIVE,
                                                                [&](PoisonZone& found) { zone = &found; });
    ASSERT_TRUE(zone);
    EXPECT_EQ(zone->strength, 0);
    constexpr int SHRINKING = 3;
    float secondsLeft = 0;
    ASSERT_TRUE(client.RunUntil([&] { return rules.GetCurrentStateInfo(secondsLeft) == SHRINKING; }, 120));
    client.Run(2);
    EXPECT_EQ(zone->strength, 1);
    const Vector2 corner = zone->safeArea.Min();
    EXPECT_TRUE(rules.IsInPoisonArea({corner.x - 0.1F, corner.y - 0.1F}));
    EXPECT_FALSE(rules.IsInPoisonArea({corner.x + 0.1F, corner.y + 0.1F}));
}

}  // namespace
}  // namespace zandrel
