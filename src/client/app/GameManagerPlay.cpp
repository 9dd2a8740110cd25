// What the player wants to play, and how a match begins.

#include "client/app/GameManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/player/PlayerHandler.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void GameManager::ConnectForPlay() {
    ChangeClientGameState(offlineMode ? GameState::OFFLINE_CONNECTING : GameState::ONLINE_CONNECTING,
                          sharedGameManager->DesiredGameModeForRoomMode(desiredRoomMode),
                          NetworkGameState::WAITING_FOR_PLAYERS);
}

void GameManager::SkipWaitingTime() const {
    if (!localPlayer) return;
    localPlayer->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(SetGameModeAndGameStateEvent{
        .networkGameMode = sharedGameManager->DesiredGameModeForRoomMode(desiredRoomMode),
        .networkGameState = NetworkGameState::PLAYING});
}

std::string GameManager::GetPlayerNameForConnection() {
    if (generatedGuestName.empty()) generatedGuestName = sharedGameManager->ChooseRandomPlayerName(desiredPlayerType);
    return generatedGuestName;
}

}  // namespace zandrel
