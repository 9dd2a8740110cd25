/*
 * Looks up the leader anew in each frame, keeps the crown over that player's head and hands the
 * leader's place to the edge arrows. Only the crowned ID is remembered between frames, so that the
 * crown can be taken from the one who had it before.
 */
#include "client/hud/CrownLeaderManager.h"

#include <utility>

#include "client/app/GameManager.h"
#include "client/arena/ClientCameraManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/hud/MovingObjectUI.h"
#include "client/hud/OverheadPanels.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/player/PlayerHandler.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

namespace {

void AddCrown(SceneObject& companion) {
    auto& crown = companion.Add<SpriteRenderer>("icons/crown");
    crown.SetLayer("Projectiles");
    crown.SetOrder(1);
}

}  // namespace

// Takes the main camera at once, so the camera manager and its camera must exist before this is
// made.
CrownLeaderManager::CrownLeaderManager()
    : arrows(object, *gameManager.cameraManager->mainCamera,
             {.color = Color::Hex(0xFFCC33),
              .distance = EdgeArrows::BETWEEN_THUMBS,
              .addCompanion = AddCrown,
              .companionInset = 0.8F}) {}

PlayerHandler* CrownLeaderManager::GetLeader() const {
    // The lobby is ruled out first, so Shared() isn't asked there.
    const bool isKnown = gameManager.gameState != GameState::LOBBY && Shared().ShouldIndicateLeaderLocation();
    return isKnown ? gameManager.GetPlayer(gameManager.leaderID) : nullptr;
}

void CrownLeaderManager::Crown(int playerID) {
    const OverheadPanels& panels = *gameManager.overheadPanels;
    if (const int before = std::exchange(crownedID, playerID); before != playerID) {
        if (MovingObjectUI* panel = panels.FindPanel(before)) panel->HideCrown();
    }
    // Repeated even when the ID is unchanged, so a panel that appears only after its player took
    // the lead still gets the crown.
    if (MovingObjectUI* panel = panels.FindPanel(playerID)) panel->ShowCrown();
}

void CrownLeaderManager::OnFrame() {
    const PlayerHandler* leader = GetLeader();
    // 0 stands for nobody, which takes the crown from the last leader.
    Crown(leader ? leader->ServerObjectID() : 0);
    // The player being watched gets a crown but no arrow.
    if (leader && leader != gameManager.GetPlayerBeingWatched() &&
        leader->sharedPlayerComponent->DoesStateAllowMovement()) {
        const Vector2 place = leader->object.transform.Position().Flat();
        if (!ClientNetworkPositionHandler::IsOffscreen(place)) arrows.PointTo(leader->ServerObjectID(), place);
    }
    arrows.Settle();
}

}  // namespace zandrel
