/*
 * Draws the poison around the safe area, a pulsing outline of the next area and a line to safety.
 * `DrawOn` makes sure that the poison manager exists and the poison is active; both helpers use
 * that manager unchecked, so they depend on being called from there. Nothing is stored between
 * drawings.
 */
#include "client/map/ZoneOnMap.h"

#include <cmath>

#include "client/app/GameManager.h"
#include "client/arena/ClientMapPoisonManager.h"
#include "client/arena/PoisonZone.h"
#include "client/objects/KessExtensions.h"
#include "client/player/PlayerHandler.h"
#include "engine/scene/Scene.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr Color POISON = Color::Hex(0x7A1FD0, 0.5F);
constexpr Color ZONE_EDGE = Color::Hex(0xD98BFF);
constexpr Color WAY = Color::Hex(0xFFE27A);

Rectangle AreaOf(const MapPoisonManager::Bounds& bounds) {
    return Rectangle::Around(ToEngine(bounds.center), ToEngine(bounds.halfSize) * 2);
}

}  // namespace

void ZoneOnMap::DrawOn(const MapPen& map) const {
    if (!Shared().mapPoisonManager || !Shared().ShouldMapPoisonBeActive()) return;
    const PoisonZone& zone = gameManager.clientMapPoisonManager->Zone();
    if (zone.strength > 0) {
        // Strength scales the opacity: at 0.5 the fill has 0.25 and the edge 0.5.
        map.FillAround(zone.safeArea, POISON.WithAlpha(POISON.a * zone.strength));
        map.Frame(zone.safeArea, 3, ZONE_EDGE.WithAlpha(zone.strength));
    }
    DrawNextArea(map);
    DrawWayToSafety(map);
}

void ZoneOnMap::DrawNextArea(const MapPen& map) const {
    constexpr double PULSE_SECONDS = 0.8;
    constexpr float BRIGHT = 0.8F;
    constexpr float FAINT = 0.4F;
    const MapPoisonManager& poison = *Shared().mapPoisonManager;
    float secondsLeft = 0;
    // Relies on the order of the states: `WARNING` and those after it count.
    const bool isComing = poison.GetCurrentStateInfo(secondsLeft) >= MapPoisonManager::WARNING;
    if (!isComing || !poison.GetNextSafeBounds()) return;
    const double turn = std::fmod(gameManager.scene.time.now / PULSE_SECONDS, 2);
    // Rises to 1 and falls again within 1.6 seconds. At 1.2 seconds the turn is 1.5, the share 0.5
    // and the opacity 0.6.
    const auto share = static_cast<float>(turn < 1 ? turn : 2 - turn);
    map.DashedFrame(AreaOf(*poison.GetNextSafeBounds()), 2.5F, WHITE.WithAlpha(BRIGHT + (FAINT - BRIGHT) * share));
}

void ZoneOnMap::DrawWayToSafety(const MapPen& map) const {
    const PlayerHandler* watched = gameManager.GetPlayerBeingWatched();
    if (!watched) return;
    const MapPoisonManager& poison = *Shared().mapPoisonManager;
    const Vector2 place = watched->object.transform.Position().Flat();
    const auto& next = poison.GetNextSafeBounds();
    // Once the next area is known it alone counts, so a player in the present one may still be
    // shown the way.
    const bool isSafe = next ? next->Contains(ToKess(place)) : !poison.IsInPoisonArea(ToKess(place));
    if (!isSafe) map.Line(place, ToEngine(poison.GetSafestBoundsKnown().center), 2, WAY);
}

}  // namespace zandrel
