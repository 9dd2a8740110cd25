/*
 * Turns the cells of a house into a fixed list of pieces and draws them with an alpha that
 * changes. The constructor must sort the cells, close gaps and only then lay pieces, because
 * Covers is a binary search and decides which edges are free. Afterwards UpdateVisibility moves
 * the overall alpha and ShineThrough notes where fighters stand; Draw multiplies both into the
 * colour of each piece.
 */
#include "client/arena/Roof.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/arena/TerrainPictures.h"
#include "client/objects/KessExtensions.h"
#include "client/player/PlayerHandler.h"
#include "engine/draw/QuadList.h"
#include "engine/draw/SpriteDrawing.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "rules/map/SharedLightingManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

namespace {

constexpr float HEIGHT = 1;  // above the floor, so that the front wall shows
constexpr float LINE = 0.065F;
constexpr Color OUTLINE = Color::Hex(0x1B1622);
constexpr Color SHADOW = BLACK.WithAlpha(0.25F);

/// Row by row, from the lower left.
bool IsBefore(Vector2i a, Vector2i b) {
    return std::pair(a.y, a.x) < std::pair(b.y, b.x);
}

// Cells are centred on whole numbers, so the cover of (3, 4) is centred on (3, 5), right over the
// next cell up.
Rectangle CoverOf(Vector2i cell) {
    return Rectangle::Around({static_cast<float>(cell.x), static_cast<float>(cell.y) + HEIGHT}, {1, 1});
}

}  // namespace

Roof::Roof(BuildingGroup house, TerrainSkin skin) : building(std::move(house)) {
    SetLayer("Fog");
    SetOrder(-1);
    covered = building.floorPositions;
    covered.insert(covered.end(), building.objectPositions.begin(), building.objectPositions.end());
    std::ranges::sort(covered, IsBefore);
    CloseGaps();
    Lay(skin);
}

// A single cell of something else, such as a pool, is under the roof as well.
void Roof::CloseGaps() {
    // Gathered apart, since adding to `covered` inside the loop would invalidate the iteration and
    // break the order that Covers needs. Only holes of one cell are found: (4, 2) is filled if (3,
    // 2), (5, 2), (4, 3) and (4, 1) are all covered.
    std::vector<Vector2i> gaps;
    for (const Vector2i cell : covered) {
        const Vector2i next{cell.x + 1, cell.y};
        if (!Covers(next) && Covers({next.x + 1, next.y}) && Covers({next.x, next.y + 1}) &&
            Covers({next.x, next.y - 1})) {
            gaps.push_back(next);
        }
    }
    covered.insert(covered.end(), gaps.begin(), gaps.end());
    std::ranges::sort(covered, IsBefore);
}

// Behind the ridge it slopes away from the viewer.
void Roof::Lay(TerrainSkin skin) {
    constexpr float SHARE_BEHIND_RIDGE = 0.38F;
    const auto picture = [&](const char* name) { return scene.sprites.Find(TerrainPicture(skin, name)); };
    const SpritePtr front = picture("roof");
    const SpritePtr eave = picture("roof-eave");
    const SpritePtr ridge = picture("roof-ridge");
    const SpritePtr back = picture("roof-back");

    // Sorted by row, the first cell has the lowest row and the last the highest, so there must be
    // at least one cell. Five rows from 10 put 1.9, rounded to 2, behind the ridge, which makes
    // ridgeRow 13. A single row rounds to none and gets no ridge.
    const int bottom = covered.front().y;
    const int rows = covered.back().y - bottom + 1;
    const int ridgeRow = bottom + rows - static_cast<int>(std::lround(static_cast<float>(rows) * SHARE_BEHIND_RIDGE));
    for (const Vector2i cell : covered) {
        const Rectangle cover = CoverOf(cell);
        const SpritePtr& frontOrEave = Covers({cell.x, cell.y - 1}) ? front : eave;
        pieces.push_back({cover, cell.y >= ridgeRow ? back : frontOrEave});
        // The row below has been laid already, so the ridge, centred on the edge between the two
        // rows, lies over both.
        if (cell.y == ridgeRow) {
            const Vector2 size = ridge->Size();
            pieces.push_back({{cover.x, cover.y - size.y / 2, size.x, size.y}, ridge});
        }
        // The first cell sets the bounds, or the union would take in the default rectangle too. It
        // is never in the ridge row, so it has added exactly one piece by now.
        bounds = pieces.size() == 1 ? cover : bounds.Union(cover);
    }
    for (const Vector2i cell : covered)
        DrawBorders(cell);
    // Makes room for the outline and the shadow, which reach 0.065 + 0.28 = 0.345 below the covers
    // and were not counted.
    bounds = bounds.Grown(0.5F);
}

// Outside of the roof, or the lines would show through while it fades.
void Roof::DrawBorders(Vector2i cell) {
    constexpr float SHADOW_DEPTH = 0.28F;
    const Rectangle cover = CoverOf(cell);
    const Vector2 low = cover.Min();
    const Vector2 high = cover.Max();
    const bool endsLeft = !Covers({cell.x - 1, cell.y});
    const bool endsRight = !Covers({cell.x + 1, cell.y});
    // The upright lines are only as tall as the cell, so the level ones are lengthened at free
    // ends to fill the corners without overlapping them.
    const float from = low.x - (endsLeft ? LINE : 0);
    const float width = high.x + (endsRight ? LINE : 0) - from;
    if (endsLeft) pieces.push_back({{low.x - LINE, low.y, LINE, 1}, nullptr, OUTLINE});
    if (endsRight) pieces.push_back({{high.x, low.y, LINE, 1}, nullptr, OUTLINE});
    if (!Covers({cell.x, cell.y + 1})) pieces.push_back({{from, high.y, width, LINE}, nullptr, OUTLINE});
    if (Covers({cell.x, cell.y - 1})) return;
    pieces.push_back({{from, low.y - LINE, width, LINE}, nullptr, OUTLINE});
    pieces.push_back({{from, low.y - LINE - SHADOW_DEPTH, width, SHADOW_DEPTH}, nullptr, SHADOW});
}

// It lies a cell higher than the floor.
bool Roof::Hides(Vector2i cell) const {
    return !isOpen && Covers({cell.x, cell.y - 1});
}

bool Roof::Covers(Vector2i cell) const {
    return std::ranges::binary_search(covered, cell, IsBefore);
}

// isOpen switches at once, and with it Hides, while alpha follows over half a second: a frame of
// 0.1 seconds moves it by 0.2.
void Roof::UpdateVisibility(const PlayerHandler& viewer, float range) {
    constexpr float FADE_SECONDS = 0.5F;
    isOpen = SeesInto(viewer, range);
    const float step = scene.time.delta / FADE_SECONDS;
    alpha = std::clamp(alpha + (isOpen ? -step : step), 0.0F, 1.0F);
}

bool Roof::SeesInto(const PlayerHandler& viewer, float range) const {
    const Vector2 eye = viewer.object.transform.Position().Flat();
    // Spares distant houses the walk over their cells. The bounds lie a cell higher than the
    // floor, hence HEIGHT on top of the range.
    if (!bounds.Grown(range + HEIGHT).Contains(eye)) return false;
    SharedLightingManager& light = *viewer.sharedPlayerComponent->sharedLightingManager;
    return std::ranges::any_of(building.floorPositions, [&](Vector2i cell) {
        const Vector2 place{static_cast<float>(cell.x), static_cast<float>(cell.y)};
        bool isHiddenByGrass = false;
        return std::abs(place.x - eye.x) <= range && std::abs(place.y - eye.y) <= range &&
               light.IsPositionVisibleToPlayer(ToKess(place), ToKess(eye), false, isHiddenByGrass);
    });
}

void Roof::ShineThrough(const std::vector<Rectangle>& fighters) {
    // The list holds for one call only, so a fighter who is not passed again no longer thins the
    // roof.
    hiddenFighters.clear();
    for (const Rectangle& fighter : fighters) {
        if (bounds.Overlaps(fighter)) hiddenFighters.push_back(fighter.Centre());
    }
}

// The nearest fighter decides. At a distance of 0.9 the share is 0.5, within 0.63 it stays at
// 0.35, and from 1.8 on, or with no fighters, it is 1.
float Roof::ShareOfAlphaAt(Vector2 place) const {
    constexpr float FAINTEST = 0.35F;
    constexpr float REACH = 1.8F;
    float share = 1;
    for (const Vector2 fighter : hiddenFighters)
        share = std::min(share, std::max(FAINTEST, Distance(place, fighter) / REACH));
    return share;
}

void Roof::Draw(QuadList& quads) const {
    if (alpha <= 0) return;
    for (const Piece& piece : pieces) {
        const Color tint = piece.color.WithAlpha(piece.color.a * alpha * ShareOfAlphaAt(piece.area.Centre()));
        if (piece.sprite) {
            DrawSprite(quads, {}, piece.area, *piece.sprite, tint);
        } else {
            quads.Use(nullptr);
            quads.Add({}, piece.area, {}, tint);
        }
    }
}

}  // namespace zandrel
