/*
 * Draws small halls as text, lets SharedLightingManager light them and checks which cells the
 * player sees and how dense the fog is. The fixture is also the platform side of the lighting: the
 * manager reports fog through its overrides, which store the last values per cell. Build lays the
 * terrain, sets the walls and then adds the light, and Seen turns the result back into text for
 * comparison. Further tests cover x-ray vision, moving the light, handing walls to a second
 * manager and tall grass.
 */
#include <gtest/gtest.h>
#include <map>
#include <string>
#include <vector>

#include "Side.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/map/IPlatformLightingManager.h"
#include "rules/map/SharedLightingManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

// Odd, so that a middle cell exists: cell 4 is world position 0, where the light stands.
constexpr int SIZE = 9;
constexpr SharedColor LIGHT{1, 0.5F, 0, 1};

struct LightingTest : testing::Test, Side, IPlatformLightingManager {
    /// A hall with these walls; the light stands in its middle.
    void Build(const std::vector<std::string>& picture, int range = 6) {
        grids.ResetWorldStateWithSize(SIZE, SIZE);
        for (int cell = 0; cell < SIZE * SIZE; ++cell) {
            grids.terrainGrid.Set(WorldOf(cell % SIZE, cell / SIZE),
                                  static_cast<std::uint16_t>(TerrainType::CASTLE_FLOOR));
        }
        view.ResetState(true);
        // Walls have to be known before the light is added below, as that call works out the
        // shadows.
        for (int x = 0; x < SIZE; ++x) {
            for (int y = 0; y < SIZE; ++y) {
                // Text starts with the top row while y grows upwards, hence the flip: row 2,
                // column 4 is cell (4, 6), or world position {0, 2}.
                const char symbol = picture[static_cast<std::size_t>(SIZE - 1 - y)][static_cast<std::size_t>(x)];
                view.SetOpacityAtWorldPosition(WorldOf(x, y), symbol == '#');
            }
        }
        view.AddShadowLight({}, range, LIGHT);
    }
    static KessVec2 WorldOf(int x, int y) {
        return {static_cast<float>(x - SIZE / 2), static_cast<float>(y - SIZE / 2)};
    }
    /// '.' for what the player sees, ' ' for the rest.
    std::vector<std::string> Seen() { return Seen(view); }
    // Takes the manager as a parameter so that a second one can be drawn the same way.
    static std::vector<std::string> Seen(SharedLightingManager& view) {
        std::vector<std::string> seen(SIZE, std::string(SIZE, ' '));
        for (int x = 0; x < SIZE; ++x) {
            for (int y = 0; y < SIZE; ++y) {
                char& symbol = seen[static_cast<std::size_t>(SIZE - 1 - y)][static_cast<std::size_t>(x)];
                bool hiddenByGrass = false;
                // Tested first, so a wall is drawn as '#' whether or not the player sees it.
                if (view.Fetch(x, y)->opaque) {
                    symbol = '#';
                } else if (view.IsPositionVisibleToPlayer(WorldOf(x, y), {}, false, hiddenByGrass)) {
                    symbol = '.';
                }
            }
        }
        return seen;
    }

    void SetFogEnabled(int x, int y, bool enabled) override { fogEnabled[{x, y}] = enabled; }
    // Keeps only alpha, the density of the fog: 0 is clear and 1 is fully dark. Keys are cells
    // counted from 0, not world positions.
    void SetFogColor(int x, int y, const SharedColor& color) override { fog[{x, y}] = color.a; }
    void InitializeLightingGrid(int, int) override {}

    std::map<std::pair<int, int>, bool> fogEnabled;
    std::map<std::pair<int, int>, float> fog;
    GridManager& grids = *shared.gridManager;
    // Declared last because it gets this object as its platform: the maps that the overrides write
    // to exist before it is built and outlive it.
    SharedLightingManager view{shared, grids, this};
};

TEST_F(LightingTest, WallsCastShadows) {
    Build({
        ".........",
        ".........",
        "....#....",
        ".........",
        "......#..",
        ".........",
        "..##.....",
        ".........",
        ".........",
    });
    // Shadows widen away from the light: the wall above the middle hides one cell in the next row
    // and three in the row behind that.
    EXPECT_EQ(Seen(), (std::vector<std::string>{
                          "...   ...",
                          ".... ....",
                          "....#....",
                          "........ ",
                          "......#  ",
                          "........ ",
                          ". ##.....",
                          "    .....",
                          "    .....",
                      }));

    // Fog from distance is the squared distance over the squared range of 6, so one cell away
    // gives 1/36 and two give 4/36. At (7, 3) distance alone would give 10/36, about 0.28; the
    // partial shadow raises it to 0.6037. A wall does not shade itself.
    const struct {
        const char* name;
        int x;
        int y;
        float fog;
    } cases[] = {
        {"at the light", 4, 4, 0},
        {"dimmed by distance", 5, 4, 1.0F / 36},
        {"a wall, by distance alone", 6, 4, 4.0F / 36},
        {"partly in the shadow", 7, 3, 0.6037F},
        {"in the shadow", 7, 4, 1},
    };
    for (const auto& [name, x, y, expected] : cases)
        EXPECT_NEAR((fog[{x, y}]), expected, 0.0001F) << name;
    EXPECT_FALSE((fogEnabled[{6, 4}]));
    EXPECT_TRUE((fogEnabled[{7, 4}]));
}

TEST_F(LightingTest, XrayVisionLightsWhatWallsHideNearby) {
    Build({
        ".........",
        ".........",
        ".........",
        ".........",
        ".....#...",
        ".........",
        ".........",
        ".........",
        ".........",
    });
    const float hidden = fog[{7, 4}];
    view.SetXrayVision(true);
    // The light is added again so that the fog is worked out with x-ray vision switched on.
    view.AddShadowLight({}, 6, LIGHT);
    EXPECT_EQ(hidden, 1);
    // The cell is 3 away, so unhindered light would have strength 1 - 9/36 = 0.75. X-ray vision
    // lets 0.7 of that through the wall, which lowers the fog from 1 to 0.475.
    EXPECT_NEAR((fog[{7, 4}]), 1 - 0.7F * 0.75F, 0.0001F);
    // Straight distance does not decide: {3, 3} is about 4.24 away and active, {4, 0} only 4 away
    // and not.
    EXPECT_TRUE(view.GetXrayActiveAtPosition({3, 3}));
    EXPECT_FALSE(view.GetXrayActiveAtPosition({4, 0}));

    EXPECT_EQ(view.GetOcclusionAtWorldPosition({9, 0}), LightGridData::UNKNOWN_OCCLUSION);
    log.Clear();
    view.SetGridOpacity(Vector2i{-1, 0}, true);
    EXPECT_TRUE(log.Contains("not in lighting grid at position: Vector2i(-1 0)"));
}

TEST_F(LightingTest, TheLightMovesOn) {
    const std::vector<std::string> empty(SIZE, std::string(SIZE, '.'));
    Build(empty, 2);
    bool hiddenByGrass = false;
    EXPECT_TRUE(view.IsPositionVisibleToPlayer({2, 0}, {}, false, hiddenByGrass));
    EXPECT_FALSE(view.IsPositionVisibleToPlayer({3, 0}, {}, false, hiddenByGrass)) << "no light has reached it";
    // Called with the centre and range of the light that is to go; afterwards {2, 0} is dark
    // again.
    view.ClearGrid({}, 2);
    EXPECT_FALSE(view.IsPositionVisibleToPlayer({2, 0}, {}, false, hiddenByGrass));
    view.AddShadowLight({3, 0}, 2, LIGHT);
    EXPECT_TRUE(view.IsPositionVisibleToPlayer({3, 0}, {}, false, hiddenByGrass));
    // Within the new light's range of 2, but the map ends at x = 4.
    EXPECT_FALSE(view.IsPositionVisibleToPlayer({5, 0}, {}, false, hiddenByGrass)) << "outside the map";
}

TEST_F(LightingTest, WhoeverLooksNextSeesTheSameWalls) {
    std::vector<std::string> hall(SIZE, std::string(SIZE, '.'));
    hall[SIZE / 2][SIZE / 2 + 2] = '#';
    Build(hall);
    const std::vector<std::string> seen = Seen();
    SharedLightingManager next(shared, grids, this);
    // Takes over the walls but not the light, so nothing is visible until next gets a light of its
    // own. The same light must then give the same picture.
    next.LearnFrom(view, true);
    bool hiddenByGrass = false;
    EXPECT_FALSE(next.IsPositionVisibleToPlayer({1, 0}, {}, false, hiddenByGrass)) << "no light has reached it";
    next.AddShadowLight({}, 6, LIGHT);
    EXPECT_EQ(Seen(next), seen);
}

TEST_F(LightingTest, TallGrassHidesWhatIsFarOff) {
    grids.ResetWorldStateWithSize(SIZE, SIZE);
    grids.terrainGrid.Set({2, 0}, static_cast<std::uint16_t>(TerrainType::TALL_GRASS));
    // No light is added after this reset with false, and cells can still be visible, unlike in
    // Build, which passes true.
    view.ResetState(false);
    const float distance = shared.gameData->grassVisibilityDistance;
    bool hiddenByGrass = false;
    // The limit is inclusive: from exactly this distance the grass cell is still seen. One cell
    // farther it is not, and the flag names grass as the reason.
    EXPECT_TRUE(view.IsPositionVisibleToPlayer({2, 0}, {2 - distance, 0}, true, hiddenByGrass));
    EXPECT_FALSE(hiddenByGrass);
    EXPECT_FALSE(view.IsPositionVisibleToPlayer({2, 0}, {1 - distance, 0}, true, hiddenByGrass));
    EXPECT_TRUE(hiddenByGrass);
    EXPECT_TRUE(view.IsPositionVisibleToPlayer({3, 0}, {1 - distance, 0}, false, hiddenByGrass)) << "beside it";
}

}  // namespace
}  // namespace zandrel
