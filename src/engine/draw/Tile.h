#pragma once

#include <optional>
#include <vector>

#include "engine/draw/Cell.h"
#include "engine/draw/Color.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Placement.h"

namespace zandrel {

class SceneObject;
class Template;
class TileMap;

/// What a cell does not let others change. The numbers can be added.
enum TileFlags : int { TILE_UNLOCKED = 0, TILE_LOCKS_COLOR = 1, TILE_LOCKS_TRANSFORM = 2 };

/// A tile's answer for one cell.
struct TileData {
    SpritePtr sprite;
    Placement transform;  // mirrors and turns the picture about its pivot
    /// Without one the cell keeps the colour it has.
    std::optional<Color> color;
    int flags = TILE_UNLOCKED;
    /// An object that stands in the cell as long as the tile does.
    const Template* object = nullptr;
};

/// Pictures that take turns in one cell.
struct TileAnimation {
    std::vector<SpritePtr> sprites;
    float speed = 1;  // pictures a second
};

/// A kind of ground or wall. One tile serves any number of cells and maps, and asks the map what lies around.
class Tile {
public:
    virtual ~Tile() = default;

    /// The tile was put into this cell, or taken out of it: refresh all cells that look different now.
    virtual void Refresh(Cell cell, TileMap& map);
    /// How the cell looks. `data` holds an empty cell at first.
    virtual void Query(Cell cell, const TileMap& map, TileData& data) = 0;
    /// None: nothing moves.
    virtual std::optional<TileAnimation> QueryAnimation(Cell cell, const TileMap& map);
    /// The object of `TileData` was made.
    virtual void StartObject(Cell cell, const TileMap& map, SceneObject& object);
};

/// Looks the same everywhere.
class PlainTile : public Tile {
public:
    explicit PlainTile(SpritePtr shown = nullptr) : sprite(std::move(shown)) {}
    void Query(Cell cell, const TileMap& map, TileData& data) override;

    SpritePtr sprite;
    Color color = WHITE;
    Placement transform;
    int flags = TILE_LOCKS_COLOR;
};

}  // namespace zandrel
