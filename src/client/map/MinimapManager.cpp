/*
 * Decides which map is wanted and whether it can be seen now. The wanted size changes through
 * SetSize alone, which raises SizeChanged at once. Visibility also depends on the interface,
 * tutorial and dialogs, so OnFrame works it out anew and raises its own event when it differs. A
 * flag beside the size remembers a small map hidden for lack of room, and a change of resolution
 * brings it back.
 */
#include "client/map/MinimapManager.h"

#include <utility>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PerformanceManager.h"
#include "client/app/ScreenManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/controls/InputManager.h"
#include "client/map/ArenaPicture.h"
#include "client/player/PlayerHandler.h"
#include "client/tutorial/TutorialManager.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "engine/scene/Scene.h"
#include "protocol/events/ChangePlayerStateEvent.h"
#include "protocol/events/PlayerLeaveEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

MinimapManager::MinimapManager()
    : arenaPicture(object.Child("ArenaPicture").Add<ArenaPicture>()),
      zone(gameManager),
      viewer(gameManager),
      objectTracker(gameManager),
      spawnPins(gameManager) {
    toggles = gameManager.inputManager->MapToggled.Subscribe([this] {
        if (gameManager.tutorialManager->IsShown(TutorialUIVisibility::Map)) CycleMinimapMode();
    });
    featureChanges = gameManager.performanceManager->InGameFeatureChangedEvent().Subscribe([this] {
        // Turning the feature on again does not bring the map back by itself.
        if (!gameManager.performanceManager->IsInGameFeatureEnabled(InGameFeature::MINIMAP)) HideMinimap();
    });
    sizes = gameManager.screenManager->ScreenResolutionChangedEvent.Subscribe([this](int, int) {
        const bool hasRoom = !gameManager.screenManager->IsScreenSmall();
        // With room, a waiting small map returns unless the large one is open. Without room, an
        // open small map is hidden by ShowMiniMap and starts to wait. The large map stays in both
        // cases.
        if (hasRoom ? waitsForRoom && size != Size::LARGE : size == Size::SMALL) ShowMiniMap();
    });
    matchEvents = gameManager.networkManager->EventApplied.Subscribe([this](const UpdateEvent& event) {
        // Pins of players who leave are removed in any mode, while new ones are taken in spawn
        // selection only.
        if (const auto* leaving = event.As<PlayerLeaveEvent>()) spawnPins.Remove(leaving->serverObjectID);
        const auto* change = event.As<ChangePlayerStateEvent>();
        if (!change || !IsInSpawnSelectionMode()) return;
        if (change->state == PlayerState::CHOOSING_SPAWN) spawnPins.TrackSpawnPosition(*change);
    });
}

void MinimapManager::PrepareBoxMinimap() {
    arenaPicture.Take();
}

void MinimapManager::ResetState() {
    // This also clears waitsForRoom, so a later change of resolution cannot bring the map back.
    HideMinimap();
    arenaPicture.Forget();
    objectTracker.ResetState();
    spawnPins.Clear();
}

void MinimapManager::ShowMiniMap() {
    const bool hasRoom = !gameManager.screenManager->IsScreenSmall();
    const bool isWanted = gameManager.performanceManager->IsInGameFeatureEnabled(InGameFeature::MINIMAP);
    SetSize(hasRoom && isWanted ? Size::SMALL : Size::HIDDEN);
    // Has to follow SetSize, which clears the flag.
    waitsForRoom = isWanted && !hasRoom;
}

// With room the order is hidden, small, large, hidden; on a small screen it is hidden, large,
// hidden. Spawn selection blocks the change.
void MinimapManager::CycleMinimapMode() {
    if (IsInSpawnSelectionMode()) return;
    const bool hasSmallOne = !gameManager.screenManager->IsScreenSmall();
    if (size == Size::HIDDEN && hasSmallOne) return SetSize(Size::SMALL);
    // Read before SetSize clears it. A small map that waits for room thus still waits after the
    // large one was opened and closed on a small screen.
    const bool stillWaits = waitsForRoom && !hasSmallOne;
    SetSize(size == Size::LARGE ? Size::HIDDEN : Size::LARGE);
    waitsForRoom = stillWaits;
}

void MinimapManager::SetSize(Size newSize) {
    waitsForRoom = false;
    // Listeners hear of real changes only, but the waiting ends even when the size stays the same.
    if (std::exchange(size, newSize) != newSize) SizeChanged.Raise();
}

bool MinimapManager::IsInSpawnSelectionMode() const {
    const UIState state = gameManager.uiManager->uiState;
    if (state == UIState::CHOOSING_SPAWN) return true;
    // Who only watches sees how the others choose.
    const PlayerHandler* own = gameManager.localPlayer;
    const SharedGameManager& shared = Shared();
    // Spectators count until the spawn time is over: with a start at 100 and 15 seconds to choose,
    // up to but not including 115.
    return state == UIState::DEATH && own && own->IsSpectator() && shared.ShouldChooseSpawn() &&
           gameManager.smoothPredictionTime < shared.modeStartTime + shared.gameData->playerTimeUntilSpawn;
}

// A size other than hidden is not enough: loading, an open dialog or a tutorial that holds the map
// back hides it without changing the size, so it returns as it was.
bool MinimapManager::GetMinimapVisible() const {
    const UIManager& interface = *gameManager.uiManager;
    return size != Size::HIDDEN && HasMap(interface.uiState) && interface.overlayState != OverlayState::LOADING &&
           gameManager.tutorialManager->IsShown(TutorialUIVisibility::Map) &&
           !gameManager.dialogManager->IsDialogShowing();
}

void MinimapManager::OnFrame() {
    const bool isVisible = GetMinimapVisible();
    // Raised once for each change, and up to a frame after its cause.
    if (std::exchange(wasVisible, isVisible) != isVisible) MinimapVisibilityChangedEvent.Raise(isVisible);
}

std::string MinimapManager::GetLocalizedMapName(const std::string& fileName) const {
    const std::string* id = Shared().configurationManager->GetMapNameLocIDByFilename(fileName);
    if (id && !id->empty()) return Translate(object, *id);
    std::string name = fileName;
    // Without a translation the file name serves, freed of these prefixes wherever they stand:
    // "Royale_TileMap_Lake" becomes "Lake". Each round shortens the name, so the search ends.
    for (const std::string_view prefix : {"TileMap_", "Royale_"}) {
        for (std::size_t place = name.find(prefix); place != std::string::npos; place = name.find(prefix))
            name.erase(place, prefix.size());
    }
    return name;
}

Vector2 MinimapManager::PlaceOfViewer() const {
    const PlayerHandler* watched = gameManager.GetPlayerBeingWatched();
    // With nobody to watch, the map centres on the arena's origin.
    return watched ? watched->object.transform.Position().Flat() : Vector2{};
}

}  // namespace zandrel
