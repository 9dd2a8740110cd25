/*
 * Starts a match in each of three modes, connects one client and plays 65 seconds, then checks
 * that the client loaded the same map template as the server and reported no faults.
 */
#include <gtest/gtest.h>

#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "simulation/replication/NetworkedArena.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {
namespace {

TEST(SameMapTest, ClientsPlaceTheMapOfTheServer) {
    for (const NetworkRoomMode mode :
         {NetworkRoomMode::ROYALE_MODE, NetworkRoomMode::HOLD_THE_GOLD, NetworkRoomMode::RVB}) {
        SCOPED_TRACE(static_cast<int>(mode));
        NetworkedArena arena;
        // Comes before the start, which is when the arena needs its choice of maps.
        arena.LeaveMapsToChance(arena.match->sharedGameManager->gameData->mineAreaTemplateFileNames);
        RoomProperties room;
        room.mode = mode;
        arena.Start(room);
        const TestClient& client = arena.Connect(1);
        arena.Play(65);
        ASSERT_EQ(arena.CurrentState(), NetworkGameState::PLAYING);
        EXPECT_EQ(client.numMaps, 2U);
        // The message is built when the check fails, so front() is not called on an empty list.
        EXPECT_TRUE(client.faults.empty()) << client.faults.front();
        EXPECT_EQ(client.shared->loadedTemplateFileName, arena.match->sharedGameManager->loadedTemplateFileName);
    }
}

}  // namespace
}  // namespace zandrel
