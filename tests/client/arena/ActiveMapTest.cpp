/*
 * Checks that a map whose objects are created over several frames ends up like one that is created
 * at once. The first test plays a match both ways and compares the objects by id and type. The
 * others place a tiny map while the loader may process nothing, send news or a reset in between,
 * and then let it finish. Two kinds of state matter here: the grid, which knows each object
 * immediately, and the client objects, which come later.
 */
#include <gtest/gtest.h>
#include <map>

#include "client/arena/ActiveMapManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/Stage.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"

namespace zandrel {
namespace {

/// Everything that stands somewhere, a second after the match has begun.
std::map<int, ObjectType> ThingsOfMatch(bool bitByBit) {
    TestClient client;
    // Has to be set before Play, since the map is loaded while the match begins.
    client.hub->useActiveMapManager = bitByBit;
    EXPECT_TRUE(client.Play());
    client.Run(1);
    EXPECT_FALSE(client.hub->activeMapManager->IsLoading());
    EXPECT_FALSE(client.logger.Contains("ERROR")) << client.logger.Text();
    std::map<int, ObjectType> things;
    const GameData& data = *client.hub->sharedGameManager->gameData;
    for (const auto& [id, object] : client.hub->allGameObjects) {
        const ObjectType type = *client.hub->allGameObjectTypes.Find(id);
        // Takes only the types that belong to the grid; other objects are left out of the
        // comparison.
        if (data.IsGameGridObjectType(type)) things[id] = type;
    }
    return things;
}

TEST(ActiveMapTest, AMapThatComesBitByBitHoldsTheSameThings) {
    const auto atOnce = ThingsOfMatch(false);
    // Without this, two empty maps would pass as equal.
    EXPECT_GT(atOnce.size(), 100U);
    EXPECT_EQ(ThingsOfMatch(true), atOnce);
}

struct SlowMapTest : testing::Test {
    /// A rock, a tree and a wall in the corner that comes last.
    SlowMapTest() {
        CastleTemplate map;
        map.width = map.height = 31;
        for (const ObjectType type : {ObjectType::ROCK, ObjectType::TREE, ObjectType::WALL}) {
            SimpleObjectState thing;
            // Uses the size before the object is added, so the three stand at x = -15, -14 and
            // -13. A grid of 31 cells runs from -15 to 15, which puts them in a corner.
            thing.x = -15 + static_cast<int>(map.castleObjects.size());
            thing.y = 15;
            thing.objectType = type;
            map.castleObjects.push_back(thing);
        }
        stage.hub->useActiveMapManager = true;
        // With a budget of 0 the loader creates nothing, so everything stays pending until a test
        // raises it. It must be set before the map is placed.
        loader.maxPointsToProcessPerFrame = 0;
        loader.InitializeMapGridIfNecessary(map.width, map.height);
        stage.hub->sharedGameManager->PlacePrimaryCastleTemplate(map, 1);
        const auto& types = stage.hub->sharedGameManager->serverIDsToObjectTypes;
        // Turns the ids around so that a test can look them up by type; this works because each
        // type occurs once.
        for (const auto& [id, type] : types)
            ids[type] = id;
    }

    Stage stage;
    ActiveMapManager& loader = *stage.hub->activeMapManager;
    std::map<ObjectType, std::uint16_t> ids;
};

TEST_F(SlowMapTest, NewsOfThingsThatAreStillToComeIsKept) {
    GameManager& hub = *stage.hub;
    ASSERT_EQ(ids.size(), 3U);
    stage.Frames(3, 0.05);
    EXPECT_FALSE(hub.allGameObjects.Contains(ids[ObjectType::WALL]));
    const GridManager& grid = *hub.sharedGameManager->gridManager;
    EXPECT_EQ(grid.GetServerIDAtSnappedPosition({-13, 15}), ids[ObjectType::WALL]) << "houses are known at once";
    // The wall has no client object yet, so its health must be kept and applied once it is
    // created.
    hub.UpdateStatisticsFromEvent({ids[ObjectType::WALL], {{StatisticType::HEALTH, 7}}});
    // Deleting takes the tree off the grid immediately and must also cancel the object that is
    // still to come.
    hub.objectManager->DeleteObjectFromEvent({ids[ObjectType::TREE], 0});
    EXPECT_EQ(grid.GetServerIDAtSnappedPosition({-14, 15}), 0);

    // More than the 31 × 31 = 961 cells of the map, so one frame finishes it.
    loader.maxPointsToProcessPerFrame = 10000;
    stage.Frames(1, 0.05);
    EXPECT_FALSE(loader.IsLoading());
    EXPECT_TRUE(hub.allGameObjects.Contains(ids[ObjectType::ROCK]));
    EXPECT_FALSE(hub.allGameObjects.Contains(ids[ObjectType::TREE]));
    const auto* wall = hub.allGameObjects.At(ids[ObjectType::WALL])->Find<ClientObjectNetworkHandler>();
    EXPECT_EQ(wall->GetStatistic(StatisticType::HEALTH), 7);
}

TEST_F(SlowMapTest, WhatWasStillToComeOfOneMapDoesNotComeToTheNext) {
    // The three objects are still pending here, and the reset has to drop them together with the
    // map.
    stage.hub->ResetState();
    EXPECT_FALSE(loader.IsLoading());
    stage.hub->sharedGameManager->currentGameState = NetworkGameState::PLAYING;
    // Gives the loader room to create whatever might be left, so that an empty result means
    // something.
    loader.maxPointsToProcessPerFrame = 10000;
    stage.Frames(2, 0.05);
    EXPECT_EQ(stage.hub->allGameObjects.Size(), 0U);
}

}  // namespace
}  // namespace zandrel
