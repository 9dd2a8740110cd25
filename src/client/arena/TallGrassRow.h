#pragma once

#include <array>

#include "client/arena/TerrainSkin.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Sprite.h"

namespace zandrel {

class GameManager;

/// Half a row of cells: who walks through tall grass has blades behind and before them. Near the viewer it is half
/// transparent.
class TallGrassRow final : public Drawable {
public:
    enum class Half { BACK, FRONT };
    static constexpr int NUM_LANDS = static_cast<int>(TerrainSkin::WAITING_AREA) + 1;
    /// By their land. Neighbours differ.
    using Blades = std::array<std::array<SpritePtr, 2>, NUM_LANDS>;

    TallGrassRow(const GameManager& hub, const Blades& pictures, int rowOfMap, Half half);

    Rectangle Bounds() const override;
    void Draw(QuadList& quads) const override;
    float SortHeight() const override { return foot; }

private:
    bool IsGrass(int x, int y) const;
    float AlphaAt(int x) const;

    const GameManager& gameManager;
    Blades blades;
    int row;
    bool isFront;
    float foot;  // where the blades touch the ground
};

}  // namespace zandrel
