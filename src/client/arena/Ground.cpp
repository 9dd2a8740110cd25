/*
 * Paints the ground in layers, each over the ones before: water, land, patches of other skins,
 * details, floor, roads and tall grass, zones, shadows of walls, and last the forest around the
 * map. The pictures are looked up once in the constructor, while the cells in view are read anew
 * from the grids in each frame. Several layers go by corners: ForEachCorner finds out which of the
 * four cells around a corner match a condition, and CornerPictures draws the piece for that
 * pattern. Land and patches share the choice of skin through LandAt and IsIn.
 */
#include "client/arena/Ground.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "client/app/GameManager.h"
#include "client/app/PerformanceManager.h"
#include "client/arena/TerrainManager.h"
#include "client/arena/TerrainPictures.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/player/PlayerHandler.h"
#include "engine/draw/QuadList.h"
#include "engine/draw/SpriteDrawing.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr float FOREST_WIDTH = 40;
constexpr Color FRIENDLY_ZONE = Color::Hex(0x3FA4F0, 0.22F);
constexpr Color ENEMY_ZONE = Color::Hex(0xF0494F, 0.22F);
constexpr Color WALL_SHADOW = BLACK.WithAlpha(0.22F);

bool IsNoBuildZone(TerrainType type) {
    return type == TerrainType::NO_BUILD_BLUE || type == TerrainType::NO_BUILD_RED;
}

bool IsOpenGround(TerrainType type) {
    return type == TerrainType::REGULAR_GRASS || type == TerrainType::UNINITIALIZED;
}

// In the order of the bits of CellsAround, anticlockwise from the upper right. The whole values
// serve as steps to the neighbours, the halves as corners of the cell.
constexpr std::array<Vector2, 4> CORNERS{{{1, 1}, {-1, 1}, {-1, -1}, {1, -1}}};

Rectangle CellAt(int x, int y) {
    return Rectangle::Around({static_cast<float>(x), static_cast<float>(y)}, {1, 1});
}

// What is drawn of a quarter: nothing, all of it, the part inside a circle around the middle of
// the cell, or the part outside that circle.
enum class Corner { NONE, SQUARE, ROUND, BESIDE_ROUND };

/// The quarters of a cell, some of which follow a circle or fill what it leaves.
void DrawQuarters(QuadList& quads, Vector2 middle, const Sprite& sprite, const std::array<Corner, 4>& corners) {
    // Has to be even, because each quad below uses up two steps of the rim.
    constexpr int STEPS = 4;
    if (!sprite.texture) return;
    quads.Use(sprite.texture.get());
    const auto corner = [&](Vector2 way) {
        // The way from the middle runs from -0.5 to 0.5, and half a cell is added to get a share
        // of the picture. Quarters therefore join without a break in the pattern.
        return Vertex{middle + way, sprite.part.Min() + (way + Vector2{0.5F, 0.5F}) * sprite.part.Size(), WHITE, {}};
    };
    for (std::size_t quarter = 0; quarter < corners.size(); ++quarter) {
        if (corners[quarter] == Corner::NONE) continue;
        const Vector2 side = CORNERS[quarter] / 2;
        if (corners[quarter] == Corner::SQUARE) {
            quads.Add(Quad{corner({}), corner({side.x, 0}), corner(side), corner({0, side.y})});
            continue;
        }
        const auto rim = [&](int step) {
            const float angle = static_cast<float>(step) / STEPS * std::numbers::pi_v<float> / 2;
            // With a side of 0.5 the rim goes from (0.5, 0) over about (0.35, 0.35) at step 2 to
            // (0, 0.5).
            return corner({side.x * std::cos(angle), side.y * std::sin(angle)});
        };
        // The tip of a fan whose other points lie on the rim. From the middle it fills the inside
        // of the circle, from the outer corner the rest of the quarter, so the two shapes complete
        // each other.
        const Vertex end = corner(corners[quarter] == Corner::ROUND ? Vector2{} : side);
        for (int step = 0; step < STEPS; step += 2)
            quads.Add(Quad{end, rim(step), rim(step + 1), rim(step + 2)});
    }
}

/// Scattered, and the same in every frame.
unsigned ChanceAt(int x, int y) {
    // Unsigned arithmetic wraps around, so negative cells are as good as others.
    unsigned chance = static_cast<unsigned>(x) * 73856093U ^ static_cast<unsigned>(y) * 19349663U;
    chance ^= chance >> 13U;
    // The product is taken before the shift, which leaves 24 bits. DrawDetails takes the kind from
    // the lowest five, the shift from bits 12 to 15 and the mirroring from bit 16, so that these
    // choices use different bits.
    return chance * 0x5BD1E995U >> 8U;
}

/// 0 for bare ground, else the number of what lies there.
int DetailByChance(unsigned chance) {
    // Of 32 values, four give detail 1, two give detail 2, one gives detail 3, and 25 leave the
    // ground bare.
    const unsigned share = chance % 32;
    if (share < 4) return 1;
    if (share < 6) return 2;
    return share == 6 ? 3 : 0;
}

}  // namespace

// The terrain manager must exist by now and name at least one skin: the first one provides the
// waves, the land below the patches, and the fallback in LandAt.
Ground::Ground(const GameManager& hub) : gameManager(hub), zone(scene.sprites, "terrain/zone") {
    for (const TerrainSkin skin : hub.terrainManager->SkinsInUse())
        lands.emplace_back(scene.sprites, skin);
    for (std::size_t wave = 0; wave < waves.size(); ++wave) {
        waves[wave] = scene.sprites.Find(TerrainPicture(lands[0].skin, "water-" + std::to_string(wave + 1)));
    }
    SetLayer("Background");
}

// Reaches beyond the map by the width of the forest, or the trees there would be cut off.
Rectangle Ground::Bounds() const {
    const GridManager& grids = *gameManager.sharedGameManager->gridManager;
    const Vector2 size{static_cast<float>(grids.GetGridWidth()), static_cast<float>(grids.GetGridHeight())};
    return Rectangle::Around({}, size).Grown(FOREST_WIDTH);
}

void Ground::Draw(QuadList& quads) const {
    const Rectangle seen = quads.view.Overlap(Bounds());
    // Rounded outwards, so that cells seen only in part are drawn too.
    const Area area{static_cast<int>(std::floor(seen.x)), static_cast<int>(std::ceil(seen.x + seen.width)),
                    static_cast<int>(std::floor(seen.y)), static_cast<int>(std::ceil(seen.y + seen.height))};
    DrawWater(quads, area);
    DrawLand(quads, area);
    // Starts at 1, since DrawLand has already laid the first skin everywhere inland.
    for (std::size_t other = 1; other < lands.size(); ++other)
        DrawPatches(quads, area, lands[other]);
    DrawDetails(quads, area);
    DrawFloor(quads, area);
    for (const LandPictures& land : lands) {
        const auto covers = [&](TerrainType type) {
            return [this, &land, type](int x, int y) { return TypeAt(x, y) == type && IsIn(land, x, y); };
        };
        DrawCorners(quads, area, land.road, covers(TerrainType::ROAD));
        DrawCorners(quads, area, land.tallGrass, covers(TerrainType::TALL_GRASS));
    }
    DrawNoBuildZones(quads, area);
    DrawWallShadows(quads, area);
    DrawForest(quads, area);
}

// A place outside the grid takes the type of the nearest cell at the edge, so shores and roads run
// on below the forest. The inner max keeps the limits of the clamp in order for an empty grid.
// Only the lowest eight bits of a value are the type.
TerrainType Ground::TypeAt(int x, int y) const {
    const GameGrid& grid = gameManager.sharedGameManager->gridManager->terrainGrid;
    const Vector2i place = grid.GetArrayPositionFromXYCoordinate({x, y});
    const int column = std::clamp(place.x, 0, std::max(0, grid.Width() - 1));
    const int row = std::clamp(place.y, 0, std::max(0, grid.Height() - 1));
    return static_cast<TerrainType>(grid.GetValueUsingArrayPosition(column, row) & 0xFFU);
}

// The corner is one of CORNERS. It is round where the neighbours on both of its sides are water,
// or both are road; one of each leaves it square.
bool Ground::IsRoundedAt(int x, int y, Vector2 corner) const {
    const TerrainType beside = TypeAt(x + static_cast<int>(corner.x), y);
    const TerrainType beyond = TypeAt(x, y + static_cast<int>(corner.y));
    return beside == beyond && (beside == TerrainType::WATER || beside == TerrainType::ROAD);
}

bool Ground::IsIn(const LandPictures& land, int x, int y) const {
    // With a single skin all cells belong to it, which saves the lookup for each cell.
    return lands.size() == 1 || gameManager.terrainManager->SkinAt({x, y}) == land.skin;
}

const LandPictures& Ground::LandAt(int x, int y) const {
    if (lands.size() == 1) return lands[0];
    const auto found = std::ranges::find(lands, gameManager.terrainManager->SkinAt({x, y}), &LandPictures::skin);
    return found == lands.end() ? lands[0] : *found;
}

// A corner is named by the cell to its upper right. Each cell is asked once for a row of corners: the two right ones
// are the left ones of the next corner.
template <class Accepts, class DrawCorner>
void Ground::ForEachCorner(const Area& area, Accepts accepts, DrawCorner draw) {
    // One row and one column more than there are cells, because the last cells also have corners
    // at their upper and right ends.
    for (int y = area.bottom; y <= area.top + 1; ++y) {
        bool upperLeft = accepts(area.left - 1, y);
        bool lowerLeft = accepts(area.left - 1, y - 1);
        for (int x = area.left; x <= area.right + 1; ++x) {
            const bool upperRight = accepts(x, y);
            const bool lowerRight = accepts(x, y - 1);
            // If only the lower left cell matches, this is 0b0100, the pattern of the corner
            // drawing before any turn.
            const CellsAround cells =
                (upperRight ? 1U : 0U) | (upperLeft ? 2U : 0U) | (lowerLeft ? 4U : 0U) | (lowerRight ? 8U : 0U);
            if (cells != 0) draw(x, y, cells);
            upperLeft = upperRight;
            lowerLeft = lowerRight;
        }
    }
}

template <class Accepts>
void Ground::DrawCorners(QuadList& quads, const Area& area, const CornerPictures& pictures, Accepts accepts,
                         Pigment tint) {
    ForEachCorner(area, accepts, [&](int x, int y, CellsAround cells) {
        // The cell x, y has its middle at x, y, so its lower left corner lies half a cell back.
        pictures.Draw(quads, {static_cast<float>(x) - 0.5F, static_cast<float>(y) - 0.5F}, cells, tint);
    });
}

// It reaches below the shore, and the land covers the rest.
void Ground::DrawWater(QuadList& quads, const Area& area) const {
    constexpr double WAVES_PER_SECOND = 3;
    const bool moves = gameManager.performanceManager->IsInGameFeatureEnabled(InGameFeature::ENVIRONMENT_ANIMATIONS);
    // At 1.5 seconds this is 4.5, cut to 4, and the remainder picks the picture. Without
    // animations the first picture stays.
    const auto wave = moves ? static_cast<std::size_t>(scene.time.now * WAVES_PER_SECOND) % waves.size() : 0;
    // Diagonal neighbours count too: a shore picture covers parts of all four cells around its
    // corner, and water must lie below its soft border.
    const auto isNearWater = [this](int x, int y) {
        for (int side = -1; side <= 1; ++side) {
            for (int up = -1; up <= 1; ++up) {
                if (TypeAt(x + side, y + up) == TerrainType::WATER) return true;
            }
        }
        return false;
    };
    for (int y = area.bottom; y <= area.top; ++y) {
        for (int x = area.left; x <= area.right; ++x) {
            if (isNearWater(x, y)) DrawSprite(quads, {}, CellAt(x, y), *waves[wave], WHITE);
        }
    }
}

// Each shore is that of the land behind it.
void Ground::DrawLand(QuadList& quads, const Area& area) const {
    const auto isDry = [this](int x, int y) { return TypeAt(x, y) != TerrainType::WATER; };
    ForEachCorner(area, isDry, [&](int x, int y, CellsAround cells) {
        // Finds a dry cell at this corner, the right ones first and the upper before the lower.
        // For 0b0100 the column is x - 1 and the row y - 1, which is the lower left cell.
        const int column = (cells & 0b1001U) != 0 ? x : x - 1;
        const int row = (cells & (column == x ? 0b0001U : 0b0010U)) != 0 ? y : y - 1;
        // Inland the first skin is laid even where another one belongs, since DrawPatches covers
        // it afterwards.
        const LandPictures& land = cells == ALL_AROUND ? lands[0] : LandAt(column, row);
        land.shore.Draw(quads, {static_cast<float>(x) - 0.5F, static_cast<float>(y) - 0.5F}, cells);
    });
}

void Ground::DrawPatches(QuadList& quads, const Area& area, const LandPictures& land) const {
    const auto isPart = [&](int x, int y) { return IsIn(land, x, y); };
    const auto isWet = [this](int x, int y) { return TypeAt(x, y) == TerrainType::WATER; };
    ForEachCorner(area, isPart, [&](int x, int y, CellsAround cells) {
        // Corners that touch water already have the shore of their own skin, and a patch would
        // spread over the water.
        if (isWet(x, y) || isWet(x - 1, y) || isWet(x, y - 1) || isWet(x - 1, y - 1)) return;
        land.patch.Draw(quads, {static_cast<float>(x) - 0.5F, static_cast<float>(y) - 0.5F}, cells);
    });
}

void Ground::DrawDetails(QuadList& quads, const Area& area) const {
    constexpr float WANDERING = 0.3F;
    for (int y = area.bottom; y <= area.top; ++y) {
        for (int x = area.left; x <= area.right; ++x) {
            if (!IsOpenGround(TypeAt(x, y))) continue;
            const unsigned chance = ChanceAt(x, y);
            // What the map says about a cell goes before chance. A detail of 0 there still leaves
            // the kind to chance, but the mirroring is then the map's.
            const std::optional<TileBits> told = gameManager.terrainManager->GetExtraBits({x, y});
            const int detail = told && told->detail > 0 ? told->detail : DetailByChance(chance);
            const LandPictures& land = LandAt(x, y);
            // Details count from 1, and a number beyond the pictures of this skin draws nothing.
            if (detail == 0 || detail > static_cast<int>(land.details.size())) continue;
            const Sprite& picture = *land.details[static_cast<std::size_t>(detail) - 1];
            // The four bits give 0 to 15, so the shift lies between -0.15 and 0.15. It is added to
            // x and taken from y, which moves the detail along a diagonal.
            const float shift = (static_cast<float>(chance >> 12U & 15U) / 15 - 0.5F) * WANDERING;
            const bool isMirrored = told ? told->flipX : (chance >> 16U & 1U) != 0;
            const Placement place{
                {isMirrored ? -1.0F : 1.0F, 0}, {0, 1}, {static_cast<float>(x) + shift, static_cast<float>(y) - shift}};
            DrawSprite(quads, place, Rectangle::Around({}, picture.Size()), picture, WHITE);
        }
    }
}

// A single cell of grass, or where one starts, is no hole in the floor. Where the ground below ends in a round corner,
// so does the floor; it fills the corners of roads, tall grass and zones that end at it.
void Ground::DrawFloor(QuadList& quads, const Area& area) const {
    constexpr int SIDES_OF_HOLE = 3;
    const auto isFloor = [this](int x, int y) { return TypeAt(x, y) == TerrainType::CASTLE_FLOOR; };
    const auto isCovered = [&](int x, int y) {
        const TerrainType type = TypeAt(x, y);
        // A zone cell needs floor only to its left and right to be covered as a whole.
        if (IsNoBuildZone(type)) return isFloor(x - 1, y) && isFloor(x + 1, y);
        const int numSides = isFloor(x - 1, y) + isFloor(x + 1, y) + isFloor(x, y - 1) + isFloor(x, y + 1);
        return type == TerrainType::CASTLE_FLOOR || (IsOpenGround(type) && numSides >= SIDES_OF_HOLE);
    };
    for (int y = area.bottom; y <= area.top; ++y) {
        for (int x = area.left; x <= area.right; ++x) {
            const bool isWhole = isCovered(x, y);
            const TerrainType type = TypeAt(x, y);
            // These kinds go on although they are not covered, because single corners of them may
            // still have to be filled.
            if (!isWhole && type != TerrainType::ROAD && type != TerrainType::TALL_GRASS && !IsNoBuildZone(type))
                continue;
            std::array<Corner, 4> corners{};
            for (std::size_t corner = 0; corner < CORNERS.size(); ++corner) {
                const Vector2 side = CORNERS[corner];
                const bool endsAtFloor =
                    isFloor(x + static_cast<int>(side.x), y) && isFloor(x, y + static_cast<int>(side.y));
                if (isWhole || endsAtFloor) corners[corner] = Corner::SQUARE;
                // One sees through the zone, whose own ground is not the floor's.
                if (!isWhole && endsAtFloor && IsNoBuildZone(type)) corners[corner] = Corner::BESIDE_ROUND;
                // Comes last because it replaces the square set above. Only a covered cell gets
                // here, so it never meets the filling of a zone's corner.
                if (isWhole && IsRoundedAt(x, y, side)) corners[corner] = Corner::ROUND;
            }
            const Sprite& bricks = *LandAt(x, y).floor;
            // A whole cell takes one quad instead of four.
            if (std::ranges::count(corners, Corner::SQUARE) == static_cast<std::ptrdiff_t>(corners.size())) {
                DrawSprite(quads, {}, CellAt(x, y), bricks, WHITE);
            } else {
                DrawQuarters(quads, {static_cast<float>(x), static_cast<float>(y)}, bricks, corners);
            }
        }
    }
}

// Whose zone it is depends on the half of the map that it lies in.
void Ground::DrawNoBuildZones(QuadList& quads, const Area& area) const {
    if (!gameManager.sharedGameManager->HasRedAndBlueTeams()) return;
    const PlayerHandler* player = gameManager.GetPlayerBeingWatched();
    // With nobody to watch, the zones of LUMA_TEAM_ID are shown as friendly.
    const int ownTeam = player ? player->NetworkHandler().teamID : SharedGameManager::LUMA_TEAM_ID;
    // Two passes, as DrawCorners takes one tint for all its cells. Each pass accepts only the
    // zones on its own side, and so the two colours never share a corner picture.
    for (const bool isOwn : {true, false}) {
        const auto accepts = [&](int x, int y) {
            const KessVec2 place{static_cast<float>(x), static_cast<float>(y)};
            return IsNoBuildZone(TypeAt(x, y)) && (SharedGameManager::GetTeamForPosition(place) == ownTeam) == isOwn;
        };
        DrawCorners(quads, area, zone, accepts, isOwn ? FRIENDLY_ZONE : ENEMY_ZONE);
    }
}

// All fall the same way, so that those of neighbours join without a seam.
void Ground::DrawWallShadows(QuadList& quads, const Area& area) const {
    constexpr Vector2 FALL{0.2F, -0.2F};
    const GameGrid& objects = gameManager.sharedGameManager->gridManager->currentGrid;
    quads.Use(nullptr);
    // One row above and one column to the left are included: a wall just out of view there still
    // throws its shadow into it, to the right and downwards.
    for (int y = area.bottom; y <= area.top + 1; ++y) {
        for (int x = area.left - 1; x <= area.right; ++x) {
            const std::uint16_t id = objects.GetValueUsingXYCoordinate({x, y});
            // An id without a known type is passed over like an empty cell.
            const ObjectType* type = id == 0 ? nullptr : gameManager.allGameObjectTypes.Find(id);
            if (!type || (*type != ObjectType::WALL && *type != ObjectType::STRONG_WALL)) continue;
            const Vector2 cell{static_cast<float>(x), static_cast<float>(y)};
            quads.Add({}, Rectangle::Around(cell + FALL, {1, 1}), {}, WALL_SHADOW);
        }
    }
}

// From far to near, and none of them hides much of the map.
void Ground::DrawForest(QuadList& quads, const Area& area) const {
    constexpr int HEIGHT = 2;  // of a tree, rounded up
    constexpr float OVERHANG = 0.3F;
    const GameGrid& grid = gameManager.sharedGameManager->gridManager->terrainGrid;
    for (const LandPictures& land : lands) {
        DrawCorners(quads, area, land.forest, [&](int x, int y) {
            return !grid.IsWithinGrid(Vector2i{x, y}) && IsIn(land, x, y);
        });
    }
    const GridManager& grids = *gameManager.sharedGameManager->gridManager;
    const Rectangle map =
        Rectangle::Around({}, {static_cast<float>(grids.GetGridWidth()), static_cast<float>(grids.GetGridHeight())});
    // Smaller than the map by the overhang on each side, so a tree may reach 0.3 over the edge but
    // no further.
    const Rectangle open = map.Grown(-OVERHANG);
    // Goes from the top down, so that nearer trees cover those behind them. The extra rows at the
    // bottom catch trees that stand below the view and reach up into it.
    for (int y = area.top; y >= area.bottom - HEIGHT; --y) {
        // Every other row is moved the opposite way, so the trees do not stand in columns. Odd
        // negative rows leave a remainder of -1, which also counts as not even.
        const float shift = y % 2 == 0 ? 0.25F : -0.25F;
        for (int x = area.left - 1; x <= area.right + 1; ++x) {
            const SpritePtr& tree = LandAt(x, y).tree;
            if (!tree) continue;
            const Vector2 size = tree->Size();
            const Vector2 foot{static_cast<float>(x) + shift, static_cast<float>(y)};
            // The pivot is a share of the picture's size and is put on the foot: a tree 2 wide
            // with a pivot of 0.5 starts 1 to the left of it.
            const Rectangle place{foot.x - size.x * tree->pivot.x, foot.y - size.y * tree->pivot.y, size.x, size.y};
            if (!place.Overlaps(open)) DrawSprite(quads, {}, place, *tree, WHITE);
        }
    }
}

}  // namespace zandrel
