#include "client/lobby/SingleMatches.h"

#include "client/app/GameManager.h"
#include "client/connection/LocalServerManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void SingleMatches::OnCreated() {
    states = gameManager.GameStateChangedEvent.Subscribe([this](GameState state) {
        if (state != GameState::LOBBY || !chosen) return;
        TakeMode(*chosen);
        chosen.reset();
        gameManager.lobbyUIManager->ChoiceChanged.Raise();
    });
}

// The team is told only of what is chosen.
void SingleMatches::TakeMode(const ModeInformation& mode) {
    gameManager.desiredRoomMode = mode.roomMode;
    gameManager.teamSize = mode.teamSize;
    gameManager.desiredStageId = mode.stageId;
}

void SingleMatches::Play(const ModeInformation& mode) {
    if (!chosen) chosen = gameManager.lobbyUIManager->DesiredMode();
    TakeMode(mode);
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
    gameManager.ChangeClientGameState(GameState::LOBBY, NetworkGameMode::UNINITIALIZED, Shared().currentGameState);
}

}  // namespace zandrel
