/*
 * Plays offline matches and checks what the local player gets to see: fog behind walls, strangers,
 * traps, disguises and the poison. The fixture starts a royale match and puts extra objects beside
 * the player, each with a new ID, so that later calls can change or delete the latest one by that
 * ID. Changes to statistics and objects mostly show only after the client has run for some frames,
 * which is why nearly each step is followed by a short run.
 */
#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/arena/ClientLightingManager.h"
#include "client/arena/ClientMapPoisonManager.h"
#include "client/arena/PoisonZone.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/Disguise.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/KessExtensions.h"
#include "client/objects/NewObject.h"
#include "client/player/PlayerHandler.h"
#include "engine/draw/SpriteRenderer.h"
#include "protocol/events/DeleteObjectEvent.h"
#include "protocol/events/StatisticsEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/map/GridManager.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/map/SharedLightingManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"

namespace zandrel {
namespace {

struct SightTest : testing::Test {
    // The match is reached in two steps: Play starts it, and the wait lasts until the offline game
    // is really being played. The tests read the local player and the light, so they need both.
    void SetUp() override {
        ASSERT_TRUE(client.Play(NetworkRoomMode::ROYALE_MODE));
        ASSERT_TRUE(client.RunUntil([&] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120));
        client.Run(2);
    }
    // The match can be running before the player is alive. Tests that depend on what the player
    // sees wait for this first.
    bool WaitUntilAlive() {
        const SharedPlayerComponent& own = *client.hub->localPlayer->sharedPlayerComponent;
        return client.RunUntil([&] { return own.playerState == PlayerState::ALIVE; });
    }
    /// Beside the player, built so many seconds ago by them or by somebody else.
    GraphicsHandler& Put(ObjectType type, bool isOwn, float age) {
        const PlayerHandler& own = *client.hub->localPlayer;
        // Anything that is not the player's own is given to owner 2.
        const int owner = isOwn ? own.ServerObjectID() : 2;
        // The ID is raised before it is used, so the first object gets 60001 and lastID keeps
        // naming the newest one. An age of 20 sets the start time 20 seconds before the present
        // server time.
        return AddObject(*client.hub, own.Position() + Vector2{1, 0},
                         {.serverObjectID = ++lastID,
                          .objectType = type,
                          .startSimulationTime = client.hub->GetServerTime() - age,
                          .teamID = SharedGameManager::NO_TEAM_ID,
                          .ownerID = static_cast<std::uint16_t>(owner)})
            .Get<GraphicsHandler>();
    }
    // Reaches only the object of the latest Put, so the order of the Put calls decides whose
    // statistic changes.
    void Tell(StatisticType statistic, float value) {
        client.hub->UpdateStatisticsFromEvent({lastID, {{statistic, value}}});
    }

    TestClient client{TestClient::Art::LOADED};
    std::uint16_t lastID = 60000;
};

TEST_F(SightTest, WhatLiesBehindWallsIsDarkAndWhoStandsThereIsHidden) {
    const GameManager& hub = *client.hub;
    const Vector2 own = hub.localPlayer->object.transform.Position().Flat();
    // A fog value of 1 means fully lit; anything lower counts as dark below.
    EXPECT_EQ(hub.clientLightingManager->GetFogColorAtWorldPosition(own), 1);
    EXPECT_TRUE(hub.localPlayer->object.Find<GraphicsHandler>()->IsCurrentlyVisibleForLocalPlayer());

    int numDark = 0;
    // Looks at 17 x 17 = 289 cells around the player. At least one has to be dark, as the exact
    // number depends on where the player starts.
    for (int x = -8; x <= 8; ++x) {
        for (int y = -8; y <= 8; ++y) {
            const Vector2 cell = own + Vector2{static_cast<float>(x), static_cast<float>(y)};
            numDark += hub.clientLightingManager->GetFogColorAtWorldPosition(cell) < 1 ? 1 : 0;
        }
    }
    EXPECT_GT(numDark, 0);
}

TEST_F(SightTest, WhoComesIntoViewIsSeenAlsoWhenTheLastOneDied) {
    ASSERT_TRUE(WaitUntilAlive());
    // The second round puts a new stranger in the same place after the first one died and was
    // deleted, so nothing left over from the first may keep the second hidden.
    for (int time = 0; time < 2; ++time) {
        const GraphicsHandler& stranger = Put(ObjectType::WARRIOR, false, 1);
        client.Run(0.5);
        EXPECT_TRUE(stranger.IsCurrentlyVisibleForLocalPlayer());
        // Marked dead before the deletion, so that the object goes the way of a player who died.
        stranger.object.Get<PlayerHandler>().sharedPlayerComponent->playerState = PlayerState::DEAD;
        client.hub->objectManager->DeleteObjectFromEvent({lastID, 0});
    }
}

TEST_F(SightTest, OthersSeeWhatLiesInWaitOnlyWhileItIsBuilt) {
    ASSERT_TRUE(WaitUntilAlive());
    // Three of the same kind lie side by side and differ only in owner and age, so each difference
    // in sight comes from one of these two.
    for (const ObjectType type : {ObjectType::HIDDEN_MINE, ObjectType::SPIKE_TRAP, ObjectType::POISON_TRAP}) {
        SCOPED_TRACE(NameOf(type));
        const GraphicsHandler& own = Put(type, true, 20);
        const GraphicsHandler& old = Put(type, false, 20);
        // Must be put last, because Tell further down speaks to the latest object.
        const GraphicsHandler& fresh = Put(type, false, 0);
        // Short enough that the fresh one still counts as being built.
        client.Run(0.02);
        EXPECT_TRUE(own.IsCurrentlyVisibleForLocalPlayer());
        EXPECT_FALSE(old.IsCurrentlyVisibleForLocalPlayer());
        // The flag alone would not do: a sprite that starts opaque and fades out would give the
        // old trap away for a moment.
        EXPECT_EQ(old.object.Get<SpriteRenderer>().color.a, 0) << "not even while it fades";
        EXPECT_TRUE(fresh.IsCurrentlyVisibleForLocalPlayer());
        // By now the fresh one is about 1.22 seconds old, and that is past the time in which
        // others may see it.
        client.Run(1.2);
        EXPECT_TRUE(own.IsCurrentlyVisibleForLocalPlayer());
        EXPECT_FALSE(fresh.IsCurrentlyVisibleForLocalPlayer());
        // The mine is left out of the last step, which makes a trap visible through its statistic.
        if (type == ObjectType::HIDDEN_MINE) continue;
        Tell(StatisticType::TRAP_VISIBLE, 1);
        client.Run(0.1);
        EXPECT_TRUE(fresh.IsCurrentlyVisibleForLocalPlayer()) << "to whoever comes near";
    }
}

TEST_F(SightTest, WhatIsBuiltHidesThingsFromWhoeverIsWatched) {
    PlayerHandler* watched = nullptr;
    // Ends with some player other than the local one, or with null if there is none, which the
    // assertion below catches.
    for (const auto& [id, player] : client.hub->allPlayersObjectIds)
        watched = player == client.hub->localPlayer ? watched : player;
    ASSERT_TRUE(watched && client.hub->ChangeFollowedPlayer(watched));
    // Each player has a light map of their own, so the one to look at is that of the watched
    // player, not the local one.
    SharedLightingManager& light = *watched->sharedPlayerComponent->sharedLightingManager;
    // The same spot at which Put places its object, one unit to the right of the local player.
    const Vector2i cell = client.hub->sharedGameManager->gridManager->currentGrid.GetArrayPositionFromWorldPosition(
        ToKess(client.hub->localPlayer->Position() + Vector2{1, 0}));
    // The cell has to be clear at first, or the wall would prove nothing.
    ASSERT_FALSE(light.Fetch(cell.x, cell.y)->opaque);
    Put(ObjectType::WALL, false, 0);
    EXPECT_TRUE(light.Fetch(cell.x, cell.y)->opaque);
    // Deleting the wall must give the cell back its clear view, not only remove the picture.
    client.hub->objectManager->DeleteObjectFromEvent({lastID, 0});
    EXPECT_FALSE(light.Fetch(cell.x, cell.y)->opaque);
}

TEST_F(SightTest, ADisguiseGoesWithWhoWoreIt) {
    ASSERT_TRUE(WaitUntilAlive());
    const GraphicsHandler& warrior = Put(ObjectType::WARRIOR, false, 20);
    // A warrior who is not alive could be hidden for that reason alone, so the state is set by
    // hand.
    warrior.object.Get<PlayerHandler>().sharedPlayerComponent->playerState = PlayerState::ALIVE;
    // Without news of the server it would not stay here.
    warrior.object.Get<ClientNetworkPositionHandler>().SetEnabled(false);
    // Stands on the very spot of the local player, so neither walls nor distance can be what hides
    // them.
    warrior.object.Get<ClientPhysicsComponent>().SetPositionAndRotation(ToKess(client.hub->localPlayer->Position()), 0);
    client.Run(0.1);
    SharedAbilityHandler& numbers = *warrior.object.Get<ClientObjectNetworkHandler>().sharedAbilityHandler;
    numbers.SetStatisticValue(StatisticType::DISGUISE_TIME_REMAINING, 5);
    client.Run(0.1);
    EXPECT_TRUE(Disguise::IsWorn(warrior.object));
    EXPECT_FALSE(warrior.IsCurrentlyVisibleForLocalPlayer()) << "no shot finds its way to what seems a tree";
    const SceneObject& own = client.hub->localPlayer->object;
    // The local player puts on a disguise, too, since the rule that hides a wearer must not apply
    // to their own view.
    own.Get<ClientObjectNetworkHandler>().sharedAbilityHandler->SetStatisticValue(
        StatisticType::DISGUISE_TIME_REMAINING, 5);
    client.Run(0.1);
    EXPECT_TRUE(own.Get<GraphicsHandler>().IsCurrentlyVisibleForLocalPlayer()) << "who wears it still sees themselves";
    // The cloak is set before the disguise ends, with no frame between them. The warrior therefore
    // stays hidden when the disguise comes off, now because of the cloak, and the disguise itself
    // must be gone.
    numbers.SetStatisticValue(StatisticType::CLOAKED, 1);
    numbers.SetStatisticValue(StatisticType::DISGUISE_TIME_REMAINING, 0);
    client.Run(0.1);
    EXPECT_FALSE(warrior.IsCurrentlyVisibleForLocalPlayer());
    EXPECT_FALSE(Disguise::IsWorn(warrior.object));
}

TEST(LightTest, NothingIsDarkWhereACrystalIsDefended) {
    TestClient client;
    client.hub->desiredStageId = "extreme";
    ASSERT_TRUE(client.Play(NetworkRoomMode::DEFENSE));
    ASSERT_TRUE(client.RunUntil([&] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120));
    client.Run(3);
    // Covers 41 x 41 = 1681 cells around the origin. An ASSERT stops at the first dark one instead
    // of reporting hundreds.
    for (int x = -20; x <= 20; ++x) {
        for (int y = -20; y <= 20; ++y) {
            const Vector2 cell{static_cast<float>(x), static_cast<float>(y)};
            ASSERT_EQ(client.hub->clientLightingManager->GetFogColorAtWorldPosition(cell), 1) << x << ", " << y;
        }
    }
}

TEST_F(SightTest, ThePoisonIsSeenWhereItHurts) {
    const GameManager& hub = *client.hub;
    const MapPoisonManager& rules = *hub.sharedGameManager->mapPoisonManager;
    const PoisonZone* zone = nullptr;
    hub.clientMapPoisonManager->object.ForEachBelow<PoisonZone>(SceneObject::Finding::ACTIVE,
                                                                [&](PoisonZone& found) { zone = &found; });
    ASSERT_TRUE(zone);
    // Before the area shrinks the zone is there but has no strength.
    EXPECT_EQ(zone->strength, 0);
    constexpr int SHRINKING = 3;
    float secondsLeft = 0;
    // The call also fills in secondsLeft, which is not read here.
    ASSERT_TRUE(client.RunUntil([&] { return rules.GetCurrentStateInfo(secondsLeft) == SHRINKING; }, 120));
    // Gives the strength time to rise from 0 to its full 1.
    client.Run(2);
    EXPECT_EQ(zone->strength, 1);
    // The drawn area and the rules are compared at the same corner: 0.1 outside it in both
    // directions must hurt, 0.1 inside must not.
    const Vector2 corner = zone->safeArea.Min();
    EXPECT_TRUE(rules.IsInPoisonArea({corner.x - 0.1F, corner.y - 0.1F}));
    EXPECT_FALSE(rules.IsInPoisonArea({corner.x + 0.1F, corner.y + 0.1F}));
}

}  // namespace
}  // namespace zandrel
