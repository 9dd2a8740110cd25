/*
 * Copies the safe bounds that the rules work out into the drawn zone and its edges, once per
 * frame. Between frames it remembers whether a shrink was announced, whether the zone is frozen,
 * and whether it was shrinking last time. Cleanup puts all three back, and Initialize goes through
 * it before it resets the grid of the rules.
 */
#include "client/arena/ClientMapPoisonManager.h"

#include <algorithm>
#include <utility>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/PerformanceManager.h"
#include "client/app/SoundType.h"
#include "client/arena/ClientCameraManager.h"
#include "client/arena/PoisonEdges.h"
#include "client/arena/PoisonZone.h"
#include "client/objects/KessExtensions.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Scene.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

ClientMapPoisonManager::ClientMapPoisonManager()
    : zone(object.Child("Zone").Add<PoisonZone>()), edges(object.Child("Edges").Add<PoisonEdges>()) {}

void ClientMapPoisonManager::Initialize(int width, int height) {
    Cleanup();
    if (Shared().mapPoisonManager) Shared().mapPoisonManager->ResetGrid(width, height);
}

void ClientMapPoisonManager::Cleanup() {
    isAnnounced = isStopped = isShrinking = false;
    zone.strength = 0;
    edges.Close();
}

Vector2 ClientMapPoisonManager::GetMapPoisonCenter() const {
    constexpr Vector2 FAR_AWAY{10000, 10000};
    const MapPoisonManager* poison = Shared().mapPoisonManager.get();
    return poison && poison->GetNextSafeBounds() ? ToEngine(poison->GetNextSafeBounds()->center) : FAR_AWAY;
}

void ClientMapPoisonManager::OnFrame() {
    constexpr float FADE_IN_SECONDS = 1;
    const MapPoisonManager* poison = Shared().mapPoisonManager.get();
    // Nothing is written past this point while frozen or inactive, so the zone keeps its last area
    // and strength.
    if (!poison || isStopped || !Shared().ShouldMapPoisonBeActive()) return;
    // Once true it stays so until Cleanup, even if the rules name no next bounds later.
    isAnnounced = isAnnounced || poison->GetNextSafeBounds().has_value();
    if (!isAnnounced) return;
    zone.strength = std::min(1.0F, zone.strength + scene.time.delta / FADE_IN_SECONDS);
    const MapPoisonManager::Bounds safe = poison->GetSafeBoundsNow();
    // The rules give half sizes and Around takes whole ones, hence the doubling.
    zone.safeArea = Rectangle::Around(ToEngine(safe.center), ToEngine(safe.halfSize) * 2);
    float secondsLeft = 0;
    const bool shrinks = poison->GetCurrentStateInfo(secondsLeft) == MapPoisonManager::SHRINKING;
    // The exchange stores the new state and returns the old one, so the sound plays only in the
    // frame where shrinking begins.
    if (!std::exchange(isShrinking, shrinks) && shrinks) gameManager.audioManager->PlaySound(SoundType::ZONE_SHRINKS);
    LetEdgesSmoke(shrinks);
}

void ClientMapPoisonManager::LetEdgesSmoke(bool burns) {
    if (gameManager.performanceManager->IsInGameFeatureEnabled(InGameFeature::POISON_FOG_PARTICLES)) {
        edges.Follow(zone.safeArea, gameManager.cameraManager->mainCamera->WorldArea(), burns);
    } else {
        edges.Close();
    }
}

}  // namespace zandrel
