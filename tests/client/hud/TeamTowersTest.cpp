/*
 * Checks that the towers shown after a match keep the state they had at its end. The test raises
 * the tracking events of the object manager itself, and the game state at that moment decides what
 * the end of tracking means.
 */
#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/hud/TeamTowers.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"

namespace zandrel {
namespace {

TEST(TeamTowersTest, StandAsTheyDidAtTheEndUntilTheNextMatch) {
    TestClient client;
    // Has to exist before the first tower is built in order to hear of it.
    const TeamTowers towers(*client.hub);
    ClientObjectManager& match = *client.hub->objectManager;
    const auto build = [&]() -> SceneObject& {
        SceneObject& tower = client.scene.Create("Tower");
        tower.Add<ClientObjectNetworkHandler>();
        match.TrackingStarted.Raise(tower, ObjectType::MAIN_TOWER);
        return tower;
    };
    SceneObject& fallen = build();
    SceneObject& standing = build();
    client.hub->gameState = GameState::ONLINE_PLAYING;
    // Lost during play, this tower has fallen and counts 0. The other disappears only on the
    // ending screen and keeps its 1, so the sum is 1.
    match.TrackingStopped.Raise(fallen);
    client.hub->gameState = GameState::ENDING_SCREEN;
    match.TrackingStopped.Raise(standing);
    float health = 0;
    for (const TeamTowers::Tower& tower : towers.All())
        health += tower.health;
    EXPECT_EQ(health, 1);
    EXPECT_EQ(towers.All().size(), 2U);
    // The first tower of a new match clears both old ones away.
    build();
    EXPECT_EQ(towers.All().size(), 1U);
}

}  // namespace
}  // namespace zandrel
