/*
 * Checks which land single cells of the terrain belong to. The fixture makes the whole map desert,
 * a tile with extra bits then gives one cell its own land, and the tile map manager is asked for
 * the result.
 */
#include <gtest/gtest.h>

#include "client/arena/TerrainManager.h"
#include "client/arena/TileMapManager.h"
#include "client/objects/Stage.h"
#include "rules/configuration/TerrainType.h"

namespace zandrel {
namespace {

struct LandTest : Stage, testing::Test {
    // The shift binds first, so this is 1024 | 3 = 1027.
    static constexpr std::uint16_t SNOW_WITH_A_STONE = 2 << 9 | 3;

    LandTest() { hub->terrainManager->SetTerrainSkin(TerrainSkin::DESERT); }
    void Lay(Vector2 position, TerrainType type, std::uint16_t extraBits) {
        hub->terrainManager->SetTileAtPosition(position, type, 0, false, extraBits);
    }
    TerrainSkin SkinAt(Vector2 position) const { return hub->tileMapManager->FindTerrainSkinAt(position); }
};

TEST_F(LandTest, ACellMayBelongToAnotherLandAndStaysThereWhateverIsLaidOnIt) {
    EXPECT_EQ(SkinAt({2, 3}), TerrainSkin::DESERT);
    Lay({2, 3}, TerrainType::REGULAR_GRASS, SNOW_WITH_A_STONE);
    EXPECT_EQ(SkinAt({2, 3}), TerrainSkin::SNOW);
    EXPECT_EQ(SkinAt({3, 3}), TerrainSkin::DESERT);
    // Extra bits of 0 name no land, so the cell keeps the one it had.
    Lay({2, 3}, TerrainType::ROAD, 0);
    EXPECT_EQ(SkinAt({2, 3}), TerrainSkin::SNOW);
    EXPECT_EQ(hub->terrainManager->SkinsInUse(), (std::vector{TerrainSkin::DESERT, TerrainSkin::SNOW}));

    // A new skin for the map also drops what single cells had of their own.
    hub->terrainManager->SetTerrainSkin(TerrainSkin::LAVA);
    EXPECT_EQ(SkinAt({2, 3}), TerrainSkin::LAVA) << "on the next map";
}

}  // namespace
}  // namespace zandrel
