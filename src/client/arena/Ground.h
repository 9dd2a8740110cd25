#pragma once

#include <array>

#include "client/arena/CornerPictures.h"
#include "client/arena/TerrainSkin.h"
#include "engine/draw/Drawable.h"
#include "rules/configuration/TerrainType.h"

namespace zandrel {

class GameManager;

/// Draws the ground straight from the grid that the rules read, so that it always shows what is there. Around the map
/// grows a forest that nobody can enter.
class Ground final : public Drawable {
public:
    Ground(const GameManager& hub, TerrainSkin skin);

    Rectangle Bounds() const override;
    void Draw(QuadList& quads) const override;

private:
    struct Area {  // whole numbers, ends included
        int left;
        int right;
        int bottom;
        int top;
    };

    /// Beyond the map, the nearest cell of the map.
    TerrainType TypeAt(int x, int y) const;
    template <class Accepts>
    void DrawCorners(QuadList& quads, const Area& area, const CornerPictures& pictures, Accepts accepts,
                     Pigment tint = WHITE) const;
    void DrawWater(QuadList& quads, const Area& area) const;
    void DrawFloor(QuadList& quads, const Area& area) const;
    void DrawNoBuildZones(QuadList& quads, const Area& area) const;
    void DrawWallShadows(QuadList& quads, const Area& area) const;
    void DrawForest(QuadList& quads, const Area& area) const;

    const GameManager& gameManager;
    CornerPictures land;
    CornerPictures road;
    CornerPictures tallGrass;
    CornerPictures zone;
    CornerPictures forest;
    std::array<SpritePtr, 4> waves;
    SpritePtr floor;
    SpritePtr tree;
};

}  // namespace zandrel
