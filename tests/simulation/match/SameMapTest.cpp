#include <gtest/gtest.h>

#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "simulation/replication/NetworkedArena.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {
namespace {

/// Chests, and areas that chance chooses and turns.
void MakeMaps(Arena& arena) {
    CastleTemplate field = Arena::Field();
    for (const int x : {-12, 0, 12}) {
        for (const int y : {-12, 12}) {
            field.castleObjects.push_back(Arena::MapEntry(x, y, ObjectType::TEMPLATE_PLACEMENT));
            field.castleObjects.push_back(Arena::MapEntry(x, y / 2, ObjectType::INGAME_CHEST_COMMON));
        }
    }
    arena.maps["Small"] = arena.maps["Waiting"] = field;
    int distance = 1;
    for (const std::string& area : arena.match->sharedGameManager->gameData->mineAreaTemplateFileNames) {
        arena.maps[area].castleObjects = {Arena::MapEntry(distance++ % 4, 4, ObjectType::ROCK),
                                          Arena::MapEntry(1, 0, ObjectType::WALL)};
    }
}

TEST(SameMapTest, ClientsPlaceTheMapOfTheServer) {
    for (const NetworkRoomMode mode :
         {NetworkRoomMode::ROYALE_MODE, NetworkRoomMode::HOLD_THE_GOLD, NetworkRoomMode::RVB}) {
        SCOPED_TRACE(static_cast<int>(mode));
        NetworkedArena arena;
        MakeMaps(arena);
        RoomProperties room;
        room.mode = mode;
        arena.Start(room);
        const TestClient& client = arena.Connect(1);
        arena.Play(65);
        ASSERT_EQ(arena.CurrentState(), NetworkGameState::PLAYING);
        EXPECT_EQ(client.numMaps, 2U);
        EXPECT_TRUE(client.faults.empty()) << client.faults.front();
        EXPECT_EQ(client.shared->loadedTemplateFileName, arena.match->sharedGameManager->loadedTemplateFileName);
    }
}

}  // namespace
}  // namespace zandrel
