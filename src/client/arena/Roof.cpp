#include "client/arena/Roof.h"

#include <algorithm>
#include <cmath>

#include "client/app/GameManager.h"
#include "client/arena/TerrainPictures.h"
#include "client/objects/KessExtensions.h"
#include "client/player/PlayerHandler.h"
#include "engine/draw/QuadList.h"
#include "engine/draw/SpriteDrawing.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/GameData.h"
#include "rules/map/SharedLightingManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

namespace {

constexpr Vector2 LIFT{0, 1};
constexpr float RIDGE = 0.38F;  // from the top, as a share of the height
constexpr Color LINE = Color::Hex(0x1B1622);
constexpr Color LIGHT = Color::Hex(0xFFFFFF, 0.35F);
constexpr Color FAR_SIDE = BLACK.WithAlpha(0.18F);

Rectangle AreaOf(Vector2i cell) {
    return Rectangle::Around(Vector2{static_cast<float>(cell.x), static_cast<float>(cell.y)} + LIFT, {1, 1});
}

bool ComesFirst(Vector2i a, Vector2i b) {
    return a.y != b.y ? a.y < b.y : a.x < b.x;
}

}  // namespace

Roof::Roof(const Building& covered, TerrainSkin skin)
    : cells(covered.cells), bounds(covered.Bounds()), shingles(scene.sprites.Find(TerrainPicture(skin, "roof"))) {
    bounds.y += LIFT.y;
    std::ranges::sort(cells, ComesFirst);
    SetLayer("Fog");
    SetOrder(-1);
}

bool Roof::Covers(Vector2i cell) const {
    return std::ranges::binary_search(cells, cell, ComesFirst);
}

void Roof::Draw(QuadList& quads) const {
    constexpr float RIDGE_HEIGHT = 0.09F;
    if (alpha <= 0) return;
    const float ridge = bounds.y + bounds.height * (1 - RIDGE);
    for (const Vector2i cell : cells) {
        const Rectangle area = AreaOf(cell);
        if (!area.Overlaps(quads.view)) continue;
        DrawSprite(quads, {}, area, *shingles, WHITE.WithAlpha(alpha));
        quads.Use(nullptr);
        const Rectangle farSide = area.Overlap({area.x, ridge, 1, bounds.height});
        if (!farSide.Empty()) quads.Add({}, farSide, {}, FAR_SIDE.WithAlpha(FAR_SIDE.a * alpha));
        const Rectangle top = area.Overlap({area.x, ridge, 1, RIDGE_HEIGHT});
        if (!top.Empty()) quads.Add({}, top, {}, LIGHT.WithAlpha(LIGHT.a * alpha));
    }
    quads.Use(nullptr);
    for (const Vector2i cell : cells)
        DrawEdges(quads, cell);
}

void Roof::DrawEdges(QuadList& quads, Vector2i cell) const {
    constexpr float WIDTH = 0.06F;
    const Rectangle area = AreaOf(cell);
    const auto add = [&](const Rectangle& line) { quads.Add({}, line.Grown(WIDTH / 2), {}, LINE.WithAlpha(alpha)); };
    if (!Covers({cell.x, cell.y + 1})) add({area.x, area.y + 1, 1, 0});
    if (!Covers({cell.x, cell.y - 1})) add({area.x, area.y, 1, 0});
    if (!Covers({cell.x - 1, cell.y})) add({area.x, area.y, 0, 1});
    if (!Covers({cell.x + 1, cell.y})) add({area.x + 1, area.y, 0, 1});
}

void RoofFader::OnFrame() {
    constexpr float FADE_SECONDS = 0.5F;
    const float goal = IsSeenInto() ? 0 : 1;
    const float step = scene.time.delta / FADE_SECONDS;
    roof->alpha = std::clamp(goal, roof->alpha - step, roof->alpha + step);
}

bool RoofFader::IsSeenInto() const {
    const PlayerHandler* watched = gameManager.GetPlayerBeingWatched();
    if (!watched || !watched->sharedPlayerComponent->sharedLightingManager) return false;
    SharedLightingManager& light = *watched->sharedPlayerComponent->sharedLightingManager;
    const KessVec2 viewer = ToKess(watched->object.transform.Position());
    const auto range = static_cast<float>(Shared().gameData->clientSideLightingRange);
    return std::ranges::any_of(floor, [&](Vector2i cell) {
        const KessVec2 place{static_cast<float>(cell.x), static_cast<float>(cell.y)};
        const bool isNear = std::abs(place.x - viewer.x) <= range && std::abs(place.y - viewer.y) <= range;
        bool isHidden = false;
        return isNear && light.IsPositionVisibleToPlayer(place, viewer, false, isHidden);
    });
}

}  // namespace zandrel
