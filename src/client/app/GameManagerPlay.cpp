// What the player wants to play, and how a match begins.

#include "Configuration.pb.h"

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/player/PlayerHandler.h"
#include "protocol/GameVersion.h"
#include "protocol/PlayerProperties.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void GameManager::ConnectForPlay() {
    ChangeClientGameState(offlineMode ? GameState::OFFLINE_CONNECTING : GameState::ONLINE_CONNECTING,
                          sharedGameManager->DesiredGameModeForRoomMode(desiredRoomMode),
                          NetworkGameState::WAITING_FOR_PLAYERS);
}

void GameManager::SkipWaitingTime() const {
    if (!localPlayer) return;
    localPlayer->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(
        SetGameModeAndGameStateEvent{.networkGameMode = sharedGameManager->DesiredGameModeForRoomMode(desiredRoomMode),
                                     .networkGameState = NetworkGameState::PLAYING});
}

std::string GameManager::GetPlayerNameForConnection() {
    const std::string userName = backendService->GetUserName();
    if (!userName.empty()) return userName;
    if (generatedGuestName.empty()) generatedGuestName = sharedGameManager->ChooseRandomPlayerName(desiredPlayerType);
    return generatedGuestName;
}

PlayerProperties GameManager::DescribePlayer() {
    const auto& configuration = sharedGameManager->configurationManager->Configuration();
    PlayerProperties player;
    player.gameVersion = GAME_VERSION;
    player.desiredAbilityType = desiredAbilityType;
    player.desiredPlayerType = desiredPlayerType;
    player.configurationVersion = configuration.version();
    player.configurationHash = configuration.hash32();
    player.teamName = teamName;
    player.userID = backendService->GetPlayerID();
    player.chosenName = GetPlayerNameForConnection();
    return player;
}

void GameManager::OnFullyConnectedToServer() {
    ChangeClientGameState(GameState::ONLINE_WAITING_FOR_PLAYERS, NetworkGameMode::UNINITIALIZED,
                          NetworkGameState::WAITING_FOR_PLAYERS);
}

}  // namespace zandrel
