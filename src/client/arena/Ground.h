#pragma once

#include <array>
#include <vector>

#include "client/arena/LandPictures.h"
#include "engine/draw/Drawable.h"
#include "rules/configuration/TerrainType.h"
#include "rules/math/Vector2i.h"

namespace zandrel {

class GameManager;

/// Draws the ground straight from the grid that the rules read, so that it always shows what is there. Around the map
/// grows a forest that nobody can enter.
class Ground final : public Drawable {
public:
    explicit Ground(const GameManager& hub);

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
    /// Whether the ground around a cell ends there in a round corner.
    bool IsRoundedAt(int x, int y, Vector2 corner) const;
    bool IsIn(const LandPictures& land, int x, int y) const;
    const LandPictures& LandAt(int x, int y) const;

    /// Calls `draw` for each corner where some of the cells around it are accepted.
    template <class Accepts, class DrawCorner>
    static void ForEachCorner(const Area& area, Accepts accepts, DrawCorner draw);
    template <class Accepts>
    static void DrawCorners(QuadList& quads, const Area& area, const CornerPictures& pictures, Accepts accepts,
                            Pigment tint = WHITE);
    void DrawWater(QuadList& quads, const Area& area) const;
    void DrawLand(QuadList& quads, const Area& area) const;
    void DrawPatches(QuadList& quads, const Area& area, const LandPictures& land) const;
    void DrawDetails(QuadList& quads, const Area& area) const;
    void DrawFloor(QuadList& quads, const Area& area) const;
    void DrawNoBuildZones(QuadList& quads, const Area& area) const;
    void DrawWallShadows(QuadList& quads, const Area& area) const;
    void DrawForest(QuadList& quads, const Area& area) const;

    const GameManager& gameManager;
    std::vector<LandPictures> lands;  // that of the map first
    CornerPictures zone;
    std::array<SpritePtr, 4> waves;
};

}  // namespace zandrel
