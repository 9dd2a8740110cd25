/*
 * Draws the blades of one half of a map row and makes them fainter near the watched player. Draw
 * visits only the columns in view and asks the grid, the land and the player afresh each time, so
 * changes on the map show without any notice to this object.
 */
#include "client/arena/TallGrassRow.h"

#include <algorithm>
#include <cmath>

#include "client/app/GameManager.h"
#include "client/arena/TerrainManager.h"
#include "client/player/PlayerHandler.h"
#include "engine/draw/QuadList.h"
#include "engine/draw/SpriteDrawing.h"
#include "engine/scene/SceneObject.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

// Cells are centred on whole numbers: for row 7 the back half stands at 7.1 and the front half at
// 6.6.
TallGrassRow::TallGrassRow(const GameManager& hub, const Blades& pictures, int rowOfMap, Half half)
    : gameManager(hub),
      blades(pictures),
      row(rowOfMap),
      isFront(half == Half::FRONT),
      foot(static_cast<float>(rowOfMap) + (isFront ? -0.4F : 0.1F)) {
    SetLayer("Decorations");
}

Rectangle TallGrassRow::Bounds() const {
    const auto width = static_cast<float>(gameManager.sharedGameManager->gridManager->GetGridWidth());
    return {-width / 2, foot, width, 1};
}

void TallGrassRow::Draw(QuadList& quads) const {
    const int end = static_cast<int>(std::ceil(quads.view.x + quads.view.width));
    for (int x = static_cast<int>(std::floor(quads.view.x)); x <= end; ++x) {
        if (!IsGrass(x, row)) continue;
        const auto& ofLand = blades[static_cast<std::size_t>(gameManager.terrainManager->SkinAt({x, row}))];
        // Pictures alternate by column, and the front half is one ahead so that it differs from
        // the back. The unsigned cast keeps the index valid left of the centre, where -1 % 3 would
        // be -1.
        const Sprite* sprite = ofLand[static_cast<unsigned>(x + (isFront ? 1 : 0)) % ofLand.size()].get();
        if (!sprite) continue;
        // The ground below ends in round corners, and nothing grows beyond them.
        constexpr float CORNER = 0.24F;
        // The front half looks at the row below, the back half at the row above. A side is trimmed
        // only if the neighbour there is missing as well; a picture 1 wide is then squeezed to
        // 0.76.
        const bool endsHere = !IsGrass(x, row + (isFront ? -1 : 1));
        const float left = endsHere && !IsGrass(x - 1, row) ? CORNER : 0;
        const float right = endsHere && !IsGrass(x + 1, row) ? CORNER : 0;
        const Vector2 size = sprite->Size();
        DrawSprite(quads, {}, {static_cast<float>(x) - size.x / 2 + left, foot, size.x - left - right, size.y}, *sprite,
                   WHITE.WithAlpha(AlphaAt(x)));
    }
}

bool TallGrassRow::IsGrass(int x, int y) const {
    const GameGrid& grid = gameManager.sharedGameManager->gridManager->terrainGrid;
    // The type of terrain is in the lowest byte; the mask drops whatever else the value carries.
    return static_cast<TerrainType>(grid.GetValueUsingXYCoordinate({x, y}) & 0xFFU) == TerrainType::TALL_GRASS;
}

float TallGrassRow::AlphaAt(int x) const {
    constexpr float NEAR = 0.5F;
    const PlayerHandler* viewer = gameManager.GetPlayerBeingWatched();
    if (!viewer) return 1;
    const Vector2 place{static_cast<float>(x), static_cast<float>(row)};
    const float beyond = Distance(viewer->object.transform.Position().Flat(), place) -
                         gameManager.sharedGameManager->gameData->grassVisibilityDistance;
    // Full alpha from the visibility distance outwards, then falling over one unit inwards: 0.5
    // inside gives 0.75, and 1 or more gives 0.5.
    return std::clamp(1 + beyond * (1 - NEAR), NEAR, 1.0F);
}

}  // namespace zandrel
