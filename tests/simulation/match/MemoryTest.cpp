#include <gtest/gtest.h>
#include <malloc.h>

#include "rules/match/SharedGameManager.h"
#include "simulation/replication/Brawl.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {
namespace {

// The first matches fill the pools with every kind of thing; after that each match lives on what the last one left.
TEST(MemoryTest, AManagerNeedsNoMoreForItsTwentiethMatchThanForItsTenth) {
    constexpr std::size_t ALLOWANCE = 400'000;  // bytes, for kinds that come late
    Brawl arena(0);
    arena.match->ForceCastleTemplate("TileMap_Royale_OldMill");  // else a larger map may come late
    const RoomProperties room = arena.match->sharedGameManager->roomProperties;
    std::size_t inUse[2]{};
    for (std::size_t& after : inUse) {
        for (int match = 0; match < 10; ++match) {
            for (int id = 1; id <= 6; ++id)
                arena.Enter(id);
            arena.Play(40);
            arena.match->EndGame();
            arena.clients.clear();
            arena.results.clear();
            arena.log.Clear();
            arena.match->StartGame(room);
        }
        after = mallinfo2().uordblks;
    }
    EXPECT_LT(inUse[1], inUse[0] + ALLOWANCE);
}

}  // namespace
}  // namespace zandrel
