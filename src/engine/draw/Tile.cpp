/*
 * Gives tiles their defaults: a change refreshes only the cell itself, nothing moves, and a new
 * object is left as it is. `PlainTile` answers every cell with its own fields.
 */
#include "engine/draw/Tile.h"

#include "engine/draw/TileMap.h"

namespace zandrel {

void Tile::Refresh(Cell cell, TileMap& map) {
    map.RefreshCell(cell);
}

std::optional<TileAnimation> Tile::QueryAnimation(Cell, const TileMap&) {
    return std::nullopt;
}

void Tile::StartObject(Cell, const TileMap&, SceneObject&) {}

void PlainTile::Query(Cell, const TileMap&, TileData& data) {
    data.sprite = sprite;
    data.color = color;
    data.transform = transform;
    data.flags = flags;
}

}  // namespace zandrel
