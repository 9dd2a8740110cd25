/*
 * Holds the switches and counters that developers use during a match. A routine closes the count
 * of server updates once a second, and the other methods change the game's mode, the overlay, the
 * leaderboards or the debug drawings. The overlay, the debug commands and the local server's tools
 * may each be absent, and what needs them then does nothing more.
 */
#include "client/developer/ClientDebugManager.h"

#include <utility>

#include "client/app/GameManager.h"
#include "client/connection/LocalServerDebugTools.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/developer/DebugCommands.h"
#include "client/developer/DebugShapes.h"
#include "client/developer/DeveloperOverlay.h"
#include "client/developer/PlayerDebug.h"
#include "client/developer/RTTDisplay.h"
#include "client/hud/ClientLeaderboardManagerNEW.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/UIManager.h"
#include "engine/scene/Scene.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

ClientDebugManager::ClientDebugManager(GameManager& hub, RTTDisplay& roundTrip)
    : ClientManager(hub), rttDisplay(roundTrip) {}

void ClientDebugManager::StartDebugServerUpdatesRoutine() {
    gameManager.Start(CountSeconds());
}

Routine ClientDebugManager::CountSeconds() {
    while (true) {
        // Reads and clears the counter in one step: after 20 updates the last count is 20 and the
        // new second starts from 0. The first round runs at once, before a full second has been
        // counted.
        lastServerUpdateCount = std::exchange(serverUpdateCountsPerSecond, 0);
        serverTimePassedInASecond = gameManager.lastReceivedServerTime;
        if (IsOnlineMatch(gameManager.gameState)) Shared().OneSecondUpdate();
        co_await Seconds(1);
        // Comes after the wait, so the display is first refreshed a second after the start.
        rttDisplay.UpdateRTT();
    }
}

void ClientDebugManager::ChangeGameState(NetworkGameState newGameState, NetworkGameMode newGameMode,
                                         int numPlayers) const {
    // The event travels through the local player's network handler, so without a player neither
    // the request nor the text of the overlay changes.
    if (!gameManager.localPlayer) return;
    SetDesiredGameModeUIText(newGameMode);
    // Only queues a request to the server; the client's own state is not changed here. The number
    // of players is narrowed to 16 bits and has to lie between 0 and 65535.
    gameManager.localPlayer->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(
        SetGameModeAndGameStateEvent{.networkGameMode = newGameMode,
                                     .networkGameState = newGameState,
                                     .startTime = gameManager.smoothPredictionTime,
                                     .endTime = gameManager.smoothPredictionTime,
                                     .numPlayers = static_cast<std::uint16_t>(numPlayers)});
}

void ClientDebugManager::SkipSpawnTime() const {
    if (debugCommands) debugCommands->SkipSpawnTime();
}

void ClientDebugManager::SetDesiredGameModeUIText(NetworkGameMode mode) const {
    if (overlay) overlay->ShowMode(mode);
}

void ClientDebugManager::PerfToggleFPSCanvas() const {
    if (overlay) overlay->Toggle();
}

void ClientDebugManager::PerfToggleLeaderboardUpdates() {
    leaderBoardUpdatesEnabled = !leaderBoardUpdatesEnabled;
    // Switching on again respects the interface: a board becomes active only if it belongs to the
    // state that is shown now.
    gameManager.uiManager->object.ForEachBelow<ClientLeaderboardManagerNEW>(
        SceneObject::Finding::ALL, [this](ClientLeaderboardManagerNEW& board) {
            board.object.SetActive(leaderBoardUpdatesEnabled && board.IsShownIn(gameManager.uiManager->uiState));
        });
}

template <class Component, class... Args>
void ClientDebugManager::ToggleComponent(Args&&... args) {
    // The component's presence is the switch itself, so no flag can disagree with it. The
    // arguments are used only when one is added.
    auto* component = gameManager.object.Find<Component>();
    component ? component->Destroy()
              : static_cast<void>(gameManager.object.Add<Component>(std::forward<Args>(args)...));
}

void ClientDebugManager::ToggleDebugShapes() {
    ToggleComponent<DebugShapes>(gameManager);
}

void ClientDebugManager::ToggleDebugPlayerNetworkGraphics() {
    ToggleComponent<PlayerMarks>();
}

void ClientDebugManager::ToggleServerShapes() {
    showsServerShapes = !showsServerShapes;
    // The flag flips even without local tools, so it tells what was asked for and not what is
    // drawn.
    if (localServerTools) localServerTools->ShowBots(showsServerShapes);
}

}  // namespace zandrel
