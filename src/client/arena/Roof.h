#pragma once

#include <vector>

#include "client/arena/BuildingGroup.h"
#include "client/arena/TerrainSkin.h"
#include "engine/draw/Color.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Sprite.h"

namespace zandrel {

class PlayerHandler;

/// Covers a house, and fades while the player sees into it.
class Roof final : public Drawable {
public:
    Roof(BuildingGroup house, TerrainSkin skin);

    /// Each frame.
    void UpdateVisibility(const PlayerHandler& viewer, float range);
    /// It is fainter where somebody stands behind it whom the player may see.
    void ShineThrough(const std::vector<Rectangle>& fighters);
    bool IsOpen() const { return isOpen; }
    /// Whether nobody can see what stands there.
    bool Hides(Vector2i cell) const;

    Rectangle Bounds() const override { return bounds; }
    void Draw(QuadList& quads) const override;

private:
    struct Piece {
        Rectangle area;
        SpritePtr sprite;  // none: the colour alone
        Color color = WHITE;
    };

    void CloseGaps();
    void Lay(TerrainSkin skin);
    void DrawBorders(Vector2i cell);
    bool Covers(Vector2i cell) const;
    float ShareOfAlphaAt(Vector2 place) const;
    bool SeesInto(const PlayerHandler& viewer, float range) const;

    BuildingGroup building;
    std::vector<Vector2i> covered;  // in order
    std::vector<Piece> pieces;
    Rectangle bounds;
    std::vector<Vector2> hiddenFighters;
    float alpha = 1;
    bool isOpen = false;
};

}  // namespace zandrel
