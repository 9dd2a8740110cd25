#include "client/arena/ClientMapPoisonManager.h"

#include <algorithm>

#include "client/arena/PoisonZone.h"
#include "client/objects/KessExtensions.h"
#include "engine/scene/Scene.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

ClientMapPoisonManager::ClientMapPoisonManager() : zone(object.Child("Zone").Add<PoisonZone>()) {}

void ClientMapPoisonManager::Initialize(int width, int height) {
    Cleanup();
    if (Shared().mapPoisonManager) Shared().mapPoisonManager->ResetGrid(width, height);
}

void ClientMapPoisonManager::Cleanup() {
    isAnnounced = isStopped = false;
    zone.strength = 0;
}

void ClientMapPoisonManager::OnFrame() {
    constexpr float FADE_IN_SECONDS = 1;
    const MapPoisonManager* poison = Shared().mapPoisonManager.get();
    if (!poison || isStopped || !Shared().ShouldMapPoisonBeActive()) return;
    isAnnounced = isAnnounced || poison->GetNextSafeBounds().has_value();
    if (!isAnnounced) return;
    zone.strength = std::min(1.0F, zone.strength + scene.time.delta / FADE_IN_SECONDS);
    const MapPoisonManager::Bounds safe = poison->GetSafeBoundsNow();
    zone.safeArea = Rectangle::Around(ToEngine(safe.center), ToEngine(safe.halfSize) * 2);
}

}  // namespace zandrel
