/*
 * Runs the screen where the player picks a starting place: shows and hides it, counts down and
 * turns taps into requests. Each frame first checks whether the mode still holds, then lays out
 * anew if the size has changed. A tap gets its ring or cross at once, but no pin is moved here;
 * the choice only goes to the server.
 */
#include "client/map/SpawnSelection.h"

#include <cmath>
#include <utility>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/arena/ClientLightingManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/map/ArenaPicture.h"
#include "client/map/MapView.h"
#include "client/map/MinimapManager.h"
#include "client/objects/KessExtensions.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/UIManager.h"
#include "client/ui/UIUtility.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/ChangePlayerStateEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

void SpawnSelection::OnCreated() {
    Build();
    stateChanges = gameManager.uiManager->UIStateChangedEvent.Subscribe([this](UIState, UIState) { Refresh(); });
    object.SetActive(false);
}

void SpawnSelection::Refresh() {
    const bool isShown = gameManager.minimapManager->IsInSpawnSelectionMode();
    // Called in each frame as well, so only a switch does work; otherwise the pins would be
    // cleared over and over outside the mode.
    if (isShown == object.IsActive()) return;
    if (isShown) {
        Open();
    } else {
        gameManager.minimapManager->spawnPins.Clear();
        gameManager.clientLightingManager->UpdateVisibilityForAllBodies();
    }
    object.SetActive(isShown);
}

void SpawnSelection::OnFrame() {
    Refresh();
    if (!object.IsActive()) return;
    // The exchange stores the new size before `Arrange` reads it from `arrangedFor`.
    if (const Vector2 size = object.Rect().Size(); std::exchange(arrangedFor, size) != size) Arrange();
    ShowTimeLeft();
    prompt->SetActive(gameManager.localPlayer && !gameManager.localPlayer->IsSpectator());
}

void SpawnSelection::ShowTimeLeft() {
    const PlayerHandler* player = gameManager.localPlayer;
    if (!player) return;
    const float start = player->IsSpectator() ? Shared().modeStartTime + Shared().gameData->playerTimeUntilSpawn
                                              : player->sharedPlayerComponent->timeWhenWillSpawn;
    // Rounded up, so 12.6 seconds show as 13 and 0 appears only when the time has come.
    const int seconds = std::max(0, static_cast<int>(std::ceil(start - gameManager.smoothPredictionTime)));
    // The initial -1 never equals a count, which is at least 0, so the first one is always
    // written.
    if (std::exchange(secondsShown, seconds) != seconds) UIUtility::ShowCountdownTimer(*timeLeft, seconds);
}

void SpawnSelection::OnPointerClick(PointerEvent& event) {
    const PlayerHandler* player = gameManager.localPlayer;
    // `Choose` uses the local player unchecked and relies on this test.
    if (view->rect.Contains(event.world) && player && !player->IsSpectator()) Choose(view->ToArena(event.world));
}

void SpawnSelection::Choose(Vector2 place) {
    constexpr int FARTHEST = 5;  // cells
    const GridManager& grids = *Shared().gridManager;
    KessVec2 wanted = grids.SnapPointToGrid(ToKess(place));
    const bool isPossible =
        grids.FindAvailablePositionNear(wanted, FARTHEST, [&](KessVec2 cell) { return grids.CanPlayerSpawnAt(cell); });
    // The mark goes where the tap was, not to the cell found.
    gameManager.minimapManager->spawnPins.ShowTap(place, isPossible);
    gameManager.audioManager->PlaySound(isPossible ? SoundType::SELECT_SPAWN_POSITION : SoundType::ERROR);
    if (!isPossible) return;
    gameManager.localPlayer->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(
        ChangePlayerStateEvent{.xPosition = wanted.x, .yPosition = wanted.y});
}

}  // namespace zandrel
