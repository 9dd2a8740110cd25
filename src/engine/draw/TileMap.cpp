/*
 * Keeps a grid of cells, each with its tile and a copy of the tile's last answer, so that drawing
 * need not ask any tile. `SetTile` stores the tile and lets it refresh the cells it affects;
 * `RefreshCell` then queries the tile and updates the copy and the object standing there. `used`
 * spans the cells that were filled, while `stored` is the larger area for which `contents` has
 * room, row by row from its origin.
 */
#include "engine/draw/TileMap.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "core/Rounding.h"
#include "engine/draw/QuadList.h"
#include "engine/draw/SpriteDrawing.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"

namespace zandrel {

const TileMap::Content* TileMap::Find(Cell cell) const {
    if (!stored.Contains(cell)) return nullptr;
    const auto place = static_cast<std::size_t>(cell.y - stored.origin.y) * static_cast<std::size_t>(stored.width) +
                       static_cast<std::size_t>(cell.x - stored.origin.x);
    return &contents[place];
}

TileMap::Content& TileMap::Reach(Cell cell) {
    // A cell far away is a mistake, and must not cost all memory.
    constexpr int FARTHEST = 1 << 24;
    const bool isFar = cell.x < -FARTHEST || cell.x > FARTHEST || cell.y < -FARTHEST || cell.y > FARTHEST;
    // The distance is checked first, so that the area is not computed from extreme numbers. A
    // refused cell leaves the map unchanged.
    const CellArea wider = isFar ? CellArea{} : used.With(cell);
    if (isFar || wider.width > LARGEST || wider.height > LARGEST) {
        throw std::length_error("TileMap: this cell is too far away");
    }
    used = wider;
    if (!stored.Contains(cell)) Store(cell);
    return *Find(cell);
}

// Maps are filled cell by cell, so that it makes room for as many again.
void TileMap::Store(Cell cell) {
    const CellArea before = stored;
    // As many cells again on the side where the new cell lies. With 4 columns from 0, cell 4 makes
    // room up to column 8, and cell -1 down to column -5. An axis that already has room does not
    // grow.
    const Cell beyond{cell.x < before.origin.x ? -before.width : before.width,
                      cell.y < before.origin.y ? -before.height : before.height};
    stored = stored.With(cell);
    if (stored.width > before.width) stored = stored.With({cell.x + beyond.x, cell.y});
    if (stored.height > before.height) stored = stored.With({cell.x, cell.y + beyond.y});
    std::vector<Content> wider(static_cast<std::size_t>(stored.width) * static_cast<std::size_t>(stored.height));
    for (int row = 0; row < before.height; ++row) {
        const auto from = contents.begin() + static_cast<std::ptrdiff_t>(row) * before.width;
        // Rows move by how far the origin went: if it went from 0 to -5, the old first column is
        // now the sixth. Pointers from `Find` are no longer valid after this.
        const auto to = wider.begin() +
                        static_cast<std::ptrdiff_t>(row + before.origin.y - stored.origin.y) * stored.width +
                        (before.origin.x - stored.origin.x);
        std::move(from, from + before.width, to);
    }
    contents = std::move(wider);
}

void TileMap::SetTile(Cell cell, Tile* tile) {
    Tile* const before = TileAt(cell);
    if (tile) {
        Reach(cell).tile = tile;
        tile->Refresh(cell, *this);
    } else if (before) {
        // The object has to go before the cell is emptied, because the cell holds the only way to
        // it here.
        StandObject(cell, nullptr);
        *Find(cell) = {};
        // The cell is empty by now, so neighbours that the old tile refreshes no longer see it
        // there.
        before->Refresh(cell, *this);
    }
}

Tile* TileMap::TileAt(Cell cell) const {
    const Content* content = Find(cell);
    return content ? content->tile : nullptr;
}

void TileMap::Clear() {
    for (Content& content : contents) {
        // It may be gone already, if something else destroyed it.
        if (SceneObject* standing = content.object.Get()) standing->Destroy();
    }
    contents.clear();
    stored = {};
    used = {};
}

void TileMap::RefreshCell(Cell cell) {
    Tile* const tile = TileAt(cell);
    if (!tile) return;
    TileData data;
    tile->Query(cell, *this, data);
    auto animation = tile->QueryAnimation(cell, *this);
    Content& content = *Find(cell);
    content.sprite = std::move(data.sprite);
    content.transform = data.transform;
    content.flags = data.flags;
    // Without a colour from the tile, one given by `SetColor` lasts through the refresh.
    if (data.color) content.color = *data.color;
    const bool moves = animation && !animation->sprites.empty();
    // An animation without pictures counts as none, since `DrawCell` divides by their number.
    content.animation = moves ? std::make_unique<const TileAnimation>(std::move(*animation)) : nullptr;
    // The same model keeps its object, even if another tile asks for it now; `StartObject` is not
    // called again then.
    if (data.object != content.model) StandObject(cell, data.object);
}

void TileMap::StandObject(Cell cell, const Template* model) {
    if (SceneObject* standing = Find(cell)->object.Get()) standing->Destroy();
    // The cell is looked up anew at each step, since a reference would dangle if the map grew
    // while an object is made.
    Find(cell)->model = model;
    if (!model) return;
    SceneObject& made = object.Child(*model);
    made.transform.SetLocalPosition({static_cast<float>(cell.x), static_cast<float>(cell.y)});
    Find(cell)->object = &made;
    TileAt(cell)->StartObject(cell, *this, made);
}

void TileMap::RefreshAll() {
    for (int y = used.origin.y; y < used.origin.y + used.height; ++y) {
        for (int x = used.origin.x; x < used.origin.x + used.width; ++x)
            RefreshCell({x, y});
    }
}

SpritePtr TileMap::SpriteAt(Cell cell) const {
    const Content* content = Find(cell);
    return content ? content->sprite : nullptr;
}

Color TileMap::ColorAt(Cell cell) const {
    const Content* content = Find(cell);
    return content ? content->color : WHITE;
}

void TileMap::SetColor(Cell cell, const Color& newColor) {
    Content* content = Find(cell);
    // Empty cells take no colour. A tile that names a colour of its own replaces this one at the
    // next refresh.
    if (content && content->tile && (content->flags & TILE_LOCKS_COLOR) == 0) content->color = newColor;
}

Placement TileMap::TransformAt(Cell cell) const {
    const Content* content = Find(cell);
    return content ? content->transform : Placement{};
}

void TileMap::SetTransform(Cell cell, const Placement& newTransform) {
    Content* content = Find(cell);
    // Lasts until the next refresh of the cell, which takes the tile's transform again.
    if (content && content->tile && (content->flags & TILE_LOCKS_TRANSFORM) == 0) content->transform = newTransform;
}

int TileMap::FlagsAt(Cell cell) const {
    const Content* content = Find(cell);
    return content ? content->flags : TILE_UNLOCKED;
}

void TileMap::SetFlags(Cell cell, int flags) {
    // Changes what `SetColor` and `SetTransform` may do from now on, until a refresh brings back
    // the tile's flags.
    Content* content = Find(cell);
    if (content && content->tile) content->flags = flags;
}

Cell TileMap::CellOf(Vector2 world) const {
    const Vector2 local = transform.ToLocal(world);
    // Cells have their centres at whole numbers, so it takes rounding to find them: 1.7 lies in
    // cell 2, which reaches from 1.5 to 2.5.
    return {RoundHalfToEven(local.x), RoundHalfToEven(local.y)};
}

Vector2 TileMap::CentreOf(Cell cell) const {
    return transform.ToWorld({static_cast<float>(cell.x), static_cast<float>(cell.y)});
}

Rectangle TileMap::Bounds() const {
    if (color.a <= 0 || used.width == 0) return {};
    // Half a cell lies before the centre of the first one: 4 columns from 0 reach from -0.5 to
    // 3.5.
    const Rectangle cells{static_cast<float>(used.origin.x) - 0.5F, static_cast<float>(used.origin.y) - 0.5F,
                          static_cast<float>(used.width), static_cast<float>(used.height)};
    // Pictures may reach beyond their cell.
    return transform.World().Bounds(cells.Grown(1));
}

void TileMap::Draw(QuadList& quads) const {
    // The view is brought into the map's own space, so that only cells in sight are visited. The
    // extra cell around it catches pictures that reach into view from outside.
    const Rectangle seen = transform.World().Inverse().Bounds(quads.view).Grown(1);
    const auto first = [](float from, int origin) { return std::max(static_cast<int>(std::floor(from)), origin); };
    // `end` is the first cell beyond the used ones. If nothing of the map is in sight, the last
    // cell comes before the first and the loops do not run.
    const auto last = [](float to, int end) { return std::min(static_cast<int>(std::ceil(to)), end - 1); };
    const int right = last(seen.x + seen.width, used.origin.x + used.width);
    const int top = last(seen.y + seen.height, used.origin.y + used.height);
    const int bottom = first(seen.y, used.origin.y);
    // What stands lower covers what stands higher, as with sprites.
    for (int y = top; y >= bottom; --y) {
        for (int x = first(seen.x, used.origin.x); x <= right; ++x) {
            // Each cell visited lies within `used`, which `stored` covers, so there is content to
            // find.
            const Content& content = *Find({x, y});
            if (content.sprite || content.animation) DrawCell(quads, {x, y}, content);
        }
    }
}

void TileMap::DrawCell(QuadList& quads, Cell cell, const Content& content) const {
    const Sprite* sprite = content.sprite.get();
    if (const TileAnimation* animation = content.animation.get()) {
        // The map's one clock serves all cells, so equal animations keep in step. After 1.3
        // seconds at 4 pictures a second the turn is 5, which with 3 pictures shows the one at
        // index 2.
        const auto turn = static_cast<std::size_t>(animationTime * static_cast<double>(animation->speed));
        sprite = animation->sprites[turn % animation->sprites.size()].get();
    }
    const Color shown = color * content.color;
    if (!sprite || shown.a <= 0) return;
    const Vector2 size = sprite->Size();
    // An anchor of (0.5, 0.5) puts the pivot at the centre of the cell, (0, 0) at its lower left
    // corner.
    const Vector2 pivot =
        Vector2{static_cast<float>(cell.x), static_cast<float>(cell.y)} + anchor - Vector2{0.5F, 0.5F};
    Placement placement = content.transform;
    // The cell's position is added after the cell's own turning and mirroring, which therefore
    // happen about the pivot and not about the origin of the map.
    placement.origin += pivot;
    DrawSprite(quads, transform.World() * placement,
               {-sprite->pivot.x * size.x, -sprite->pivot.y * size.y, size.x, size.y}, *sprite, shown);
}

}  // namespace zandrel
