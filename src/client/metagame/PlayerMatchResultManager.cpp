#include "client/metagame/PlayerMatchResultManager.h"

#include "client/app/GameManager.h"
#include "client/connection/ClientNetworkManager.h"

namespace zandrel {

PlayerMatchResultManager::PlayerMatchResultManager(GameManager& hub) : ClientManager(hub) {
    serverEvents = hub.networkManager->EventApplied.Subscribe([this](const UpdateEvent& event) {
        if (const auto* result = event.As<PlayerMatchResult>()) OnPMRReceived(*result);
    });
    gameStates = hub.GameStateChangedEvent.Subscribe([this](GameState state) {
        if (IsMatch(state)) rewardsPMRForLastMatch.reset();
    });
}

void PlayerMatchResultManager::OnPMRReceived(const PlayerMatchResult& result) {
    rewardsPMRForLastMatch = result;
    PMRReceivedEvent.Raise(result);
}

}  // namespace zandrel
