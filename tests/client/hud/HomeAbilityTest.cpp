#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/player/PlayerHandler.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {
namespace {

/// Where players come back to life, the server lets the ability from home recharge first. It must not look ready
/// meanwhile.
TEST(HomeAbilityTest, RechargesAfterLandingAsOnTheServer) {
    TestClient client;
    client.hub->teamSize = 3;
    ASSERT_TRUE(client.Play(NetworkRoomMode::ROYALE_MODE));
    ASSERT_TRUE(client.RunUntil([&] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120));
    const PlayerHandler& player = *client.hub->localPlayer;
    ASSERT_TRUE(client.RunUntil([&] { return player.sharedPlayerComponent->playerState == PlayerState::ALIVE; }, 30));
    const float cooldown = player.Abilities().GetCurrentCooldownForAbility(client.hub->desiredAbilityType);
    EXPECT_GT(cooldown, 1);
    client.Run(cooldown + 0.2F);
    EXPECT_EQ(player.Abilities().GetCurrentCooldownForAbility(client.hub->desiredAbilityType), 0);
}

}  // namespace
}  // namespace zandrel
