/*
 * Starts matches in modes that the player did not pick in the lobby, and brings the picked mode
 * back afterwards. Play stores the desired mode in chosen, replaces it and connects; the
 * subscription made in OnCreated hands it to FollowMode once the state is LOBBY again.
 */
#include "client/lobby/SingleMatches.h"

#include <utility>

#include "client/app/GameManager.h"
#include "client/connection/LocalServerManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "core/LoggerBase.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

void SingleMatches::OnCreated() {
    states = gameManager.GameStateChangedEvent.Subscribe([this](GameState state) {
        if (state != GameState::LOBBY || !chosen) return;
        // The exchange empties chosen before FollowMode runs, so each stored mode is restored only
        // once.
        gameManager.lobbyUIManager->FollowMode(*std::exchange(chosen, {}));
    });
}

// The team is told only of what is chosen.
void SingleMatches::Play(const ModeInformation& mode) {
    // Kept only if nothing is stored yet; a second match started before the lobby returns would
    // otherwise store the first one's mode as the player's choice.
    if (!chosen) chosen = gameManager.lobbyUIManager->DesiredMode();
    gameManager.SetDesiredModeInfo(mode);
    gameManager.ConnectForPlay();
}

void SingleMatches::DefenseMatch(const std::string& stageId) {
    Play({NetworkRoomMode::DEFENSE, ModeInformation::EVERYBODY,
          stageId.empty() ? gameManager.metagameManager->GetNextDefenseStageId() : stageId});
}

void SingleMatches::LoadTutorialMap(const std::string& mapFileName) {
    Shared().ForceCastleTemplate(mapFileName);
    gameManager.localServerManager->ForceCastleTemplate(mapFileName);
    Play({NetworkRoomMode::TUTORIAL, 1, ""});
}

void SingleMatches::OnTutorialFinished() {
    Log().Info("GameManager.OnTutorialFinished currentGameMode {0}, currentGameState {1}, offlineMode {2}",
               NameOf(Shared().currentGameMode), NameOf(Shared().currentGameState), gameManager.offlineMode);
    gameManager.ChangeClientGameState(GameState::LOBBY, NetworkGameMode::UNINITIALIZED, Shared().currentGameState);
}

}  // namespace zandrel
