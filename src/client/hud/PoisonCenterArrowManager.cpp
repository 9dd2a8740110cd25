/*
 * Points an arrow with a caption towards the centre of the next safe bounds while the local player
 * needs it. On each frame OnFrame asks IsNeeded, hands the target to EdgeArrows if there is one,
 * and then lets the arrows settle. AddWords is passed to EdgeArrows as a callback that furnishes
 * the arrow's companion object with the caption.
 */
#include "client/hud/PoisonCenterArrowManager.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/arena/ClientCameraManager.h"
#include "client/map/MinimapManager.h"
#include "client/objects/KessExtensions.h"
#include "client/player/PlayerHandler.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Style.h"
#include "engine/ui/Text.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

namespace {

void AddWords(SceneObject& companion) {
    constexpr float UNITS_PER_CELL = 64;
    constexpr float BELOW = -40;
    auto& canvas = companion.Add<Canvas>(Canvas::Place::WORLD);
    canvas.SetLayer("Projectiles");
    canvas.SetOrder(1);
    canvas.catchesPointer = false;
    // Lets sizes be given in units of which 64 make one unit of the companion's parent: text of 20
    // becomes 0.3125, and the offset of -40 lies 0.625 below.
    companion.transform.SetLocalScale(1 / UNITS_PER_CELL);
    Text& words = AddLabel(companion, "", 20);
    words.color = style::MARK;
    words.style.wraps = false;
    words.rect.SetAnchoredPosition({0, BELOW});
    words.object.Add<LumoLocalizedText>("InGame/PoisonFog/SafeZone");
}

}  // namespace

PoisonCenterArrowManager::PoisonCenterArrowManager()
    : arrows(object, *gameManager.cameraManager->mainCamera,
             {.color = style::MARK,
              .distance = EdgeArrows::BETWEEN_THUMBS,
              .addCompanion = AddWords,
              .companionInset = 1,
              .reach = 0.9F,
              .order = 2,
              .glides = false}) {}

// The order matters: the player is checked before its state is read. OnFrame also relies on a true
// result to use `mapPoisonManager` without a check of its own.
bool PoisonCenterArrowManager::IsNeeded() const {
    const PlayerHandler* own = gameManager.localPlayer;
    return own && own->sharedPlayerComponent->playerState == PlayerState::ALIVE && IsMatch(gameManager.gameState) &&
           Shared().mapPoisonManager && Shared().ShouldMapPoisonBeActive() &&
           !gameManager.minimapManager->GetMinimapVisible();
}

void PoisonCenterArrowManager::OnFrame() {
    constexpr int ONLY_ONE = 0;
    if (IsNeeded()) {
        const auto& next = Shared().mapPoisonManager->GetNextSafeBounds();
        // There may be no next bounds, and then nothing is pointed to on this frame. The key stays
        // 0, as there is just one target.
        if (next) arrows.PointTo(ONLY_ONE, ToEngine(next->center));
    }
    // Runs on each frame after any PointTo, also when no arrow was asked for.
    arrows.Settle();
}

}  // namespace zandrel
