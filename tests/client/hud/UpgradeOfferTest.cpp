/*
 * Starts a defense match, waits until the player is alive, puts a turret of the player's own
 * beside them, and touches the offer above it in three ways: repairing directly, the aimed action,
 * and a click on the words. Whether the bar's action is visible tells how far the offer has come:
 * it is shown after a first touch and gone once a second one is accepted.
 */
#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/hud/HealthBar.h"
#include "client/hud/OverheadPanels.h"
#include "client/objects/BuildableBehavior.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/NewObject.h"
#include "client/player/PlayerHandler.h"
#include "engine/scene/RectTransform.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {
namespace {

TEST(UpgradeOfferTest, AFirstTouchTellsTheCostAndOnlyTheSecondPaysIt) {
    TestClient client;
    client.hub->desiredStageId = "valley";
    ASSERT_TRUE(client.Play(NetworkRoomMode::DEFENSE));
    PlayerHandler* player = client.hub->localPlayer;
    // The pointer is read anew on each poll, since it may be null while the match starts.
    ASSERT_TRUE(client.RunUntil([&] {
        player = client.hub->localPlayer;
        return client.hub->gameState == GameState::OFFLINE_PLAYING && player &&
               player->sharedPlayerComponent->playerState == PlayerState::ALIVE;
    }));
    SceneObject& turret = AddObject(*client.hub, player->Position() + Vector2{1, 0},
                                    {.serverObjectID = 60000,
                                     .objectType = ObjectType::TURRET,
                                     .teamID = static_cast<std::uint16_t>(player->NetworkHandler().teamID),
                                     .ownerID = static_cast<std::uint16_t>(player->ServerObjectID())});
    HealthBar& bar = *client.hub->overheadPanels->GetBar(*turret.Find<BuildableBehavior>());

    auto& body = *turret.Find<ClientPhysicsComponent>();
    EXPECT_FALSE(player->RepairObject(body)) << "The server was not asked";
    EXPECT_TRUE(bar.IsActionVisible());
    EXPECT_FALSE(player->RepairObject(body)) << "The same press must not pay";
    EXPECT_TRUE(bar.IsActionVisible());
    // Some time has to pass here, since a call at the same moment still counts as the first press.
    client.Run(2);
    player->RepairObject(body);
    EXPECT_FALSE(bar.IsActionVisible());

    client.Run(2);
    const float nextAttack = player->nextAttackTime;
    player->AutoAimAction(true);
    EXPECT_TRUE(bar.IsActionVisible());
    EXPECT_EQ(player->nextAttackTime, nextAttack) << "whoever asks for the cost strikes nobody";
    client.Run(2);
    // The centre is in the action's own coordinates, whereas the click takes a place in the world.
    const Vector2 offer = bar.action->transform.ToWorld(bar.action->Rect().Area().Centre());
    EXPECT_FALSE(player->OnTouchOrClickAtLocation(offer)) << "whoever clicks on the words shoots at nobody";
    EXPECT_FALSE(bar.IsActionVisible());
}

}  // namespace
}  // namespace zandrel
