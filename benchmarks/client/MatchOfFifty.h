#pragma once

#include "client/TestClient.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/player/PlayerHandler.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"

namespace zandrel {

/// From the waiting area on, with everybody whom a match has room for.
inline void BeginMatchOfFifty(const TestClient& client) {
    client.hub->localPlayer->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(
        SetGameModeAndGameStateEvent{.networkGameState = NetworkGameState::PLAYING, .numPlayers = 49});
}

}  // namespace zandrel
