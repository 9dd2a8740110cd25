#pragma once

#include <memory>
#include <vector>

#include "engine/draw/Cell.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Tile.h"
#include "engine/scene/Scene.h"

namespace zandrel {

/// A grid of tiles, one world unit for each cell. It keeps what every tile answered for its cell, and asks again only
/// when it is told to.
class TileMap final : public Drawable {
public:
    /// Cells in a row and rows at most; a cell beyond throws.
    static constexpr int LARGEST = 1024;

    /// Asks the new tile, or the old one when the cell is cleared, to refresh what looks different now.
    void SetTile(Cell cell, Tile* tile);
    Tile* TileAt(Cell cell) const;
    /// Takes everything out.
    void Clear();

    /// Asks the tile of this cell how it looks.
    void RefreshCell(Cell cell);
    void RefreshAll();

    // What a cell shows. Cells that are empty or locked ignore a change.

    SpritePtr SpriteAt(Cell cell) const;
    Color ColorAt(Cell cell) const;
    void SetColor(Cell cell, const Color& newColor);
    Placement TransformAt(Cell cell) const;
    void SetTransform(Cell cell, const Placement& transform);
    int FlagsAt(Cell cell) const;
    void SetFlags(Cell cell, int flags);

    /// All cells that had a tile since the map was last cleared.
    const CellArea& Used() const { return used; }

    Cell CellOf(Vector2 world) const;
    /// The middle of the cell in the world.
    Vector2 CentreOf(Cell cell) const;

    /// Tints the whole map.
    Color color = WHITE;
    /// Where in its cell the pivot of a picture lies; a share of the cell.
    Vector2 anchor{0.5F, 0.5F};
    /// Of moving tiles; 0 freezes them.
    float animationSpeed = 1;

    void OnAnimate() override { animationTime += static_cast<double>(scene.time.delta) * animationSpeed; }
    Rectangle Bounds() const override;
    void Draw(QuadList& quads) const override;

private:
    struct Content {
        Tile* tile = nullptr;
        SpritePtr sprite;
        std::unique_ptr<const TileAnimation> animation;
        Placement transform;
        Color color;
        int flags = TILE_UNLOCKED;
        const Template* model = nullptr;
        Ref<SceneObject> object;
    };

    const Content* Find(Cell cell) const;
    Content* Find(Cell cell) { return const_cast<Content*>(std::as_const(*this).Find(cell)); }
    Content& Reach(Cell cell);
    void Store(Cell cell);
    void StandObject(Cell cell, const Template* model);
    void DrawCell(QuadList& quads, Cell cell, const Content& content) const;

    CellArea used;
    CellArea stored;                // contains the used cells
    std::vector<Content> contents;  // of the stored cells, row by row
    double animationTime = 0;
};

}  // namespace zandrel
