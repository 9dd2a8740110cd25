#include "client/hud/DeathUIManager.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "client/objects/PictureName.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

bool DeathUIManager::IsShownIn(UIState state) const {
    return state == UIState::DEATH && IsOut() && !watches;
}

/// For good: who comes back only waits.
bool DeathUIManager::IsOut() const {
    const PlayerHandler* player = gameManager.localPlayer;
    return player && player->sharedPlayerComponent->playerState == PlayerState::FOLLOW_PLAYER;
}

void DeathUIManager::OnCreated() {
    Build();
    ClientNetworkManager& network = *gameManager.networkManager;
    kills = network.PlayerKilledEvent.Subscribe([this](std::uint16_t victim, std::uint16_t killer, AbilityType weapon) {
        const PlayerHandler* player = gameManager.localPlayer;
        if (player && player->ServerObjectID() == victim) SetKiller(killer, weapon);
    });
    playerStates = network.LocalPlayerStateChangedEvent.Subscribe([this](PlayerState) { Refresh(); });
    interfaceStates = gameManager.uiManager->UIStateChangedEvent.Subscribe([this](UIState, UIState now) {
        if (now != UIState::DEATH) watches = false;
    });
    results = gameManager.playerMatchResultManager->PMRReceivedEvent.Subscribe(
        [this](const PlayerMatchResult&) { UpdatePlayerRankAndStats(); });
}

void DeathUIManager::OnEnabled() {
    shownFor = 0;
    UpdateKillerName();
    UpdatePlayerRankAndStats();
}

void DeathUIManager::OnFrame() {
    shownFor += scene.time.realDelta;
    const bool hasResult = gameManager.playerMatchResultManager->rewardsPMRForLastMatch.has_value();
    lobbyButton->object.SetActive(hasResult || shownFor >= LONGEST_WAIT_FOR_RESULT);
}

// --- What has happened -----------------------------------------------------------------------------------------------

void DeathUIManager::SetKiller(std::uint16_t newKillerID, AbilityType abilityType) {
    killerID = newKillerID;
    killerAbilityType = abilityType;
    if (object.IsActive()) UpdateKillerName();
}

void DeathUIManager::UpdateKillerName() {
    const ObjectType guardian = gameManager.metagameManager->GetObjectTypeForPlayer(killerID);
    killerGroup->SetActive(killerID != 0);
    killerNameText->SetText(killerID == 0 ? std::string() : gameManager.GetPlayerNameFromID(killerID));
    killedByGuardianImage->object.SetActive(guardian != ObjectType::UNINITIALIZED);
    if (guardian != ObjectType::UNINITIALIZED) killedByGuardianImage->SetDrawing(GuardianPicture(guardian));
    const std::string picture = AbilityPicture(killerAbilityType);
    const bool isKnown = scene.sprites.Has(picture);
    abilityGroup->SetActive(isKnown);
    if (isKnown) killedByAbilityImage->sprite = scene.sprites.Find(picture);
}

void DeathUIManager::UpdatePlayerRankAndStats() {
    const PlayerHandler* player = gameManager.localPlayer;
    const auto& result = gameManager.playerMatchResultManager->rewardsPMRForLastMatch;
    statsGroup->SetActive(player && result && Shared().ShouldScoresBePlayerRankOnDeath());
    if (!player || !result) return;
    rankText->SetText(std::to_string(result->displayRank) + "/" + std::to_string(result->numPlayers));
    eliminationsText->SetText(std::to_string(player->numKills));
    itemsBuiltText->SetText(std::to_string(player->numItemsBuilt));
}

// --- What comes now --------------------------------------------------------------------------------------------------

void DeathUIManager::OnContinueButton() {
    watches = true;
    Refresh();
    WatchingStarted.Raise();
}

void DeathUIManager::OnLobbyButton() {
    if (gameManager.playerMatchResultManager->rewardsPMRForLastMatch) {
        gameManager.ChangeClientGameState(GameState::ENDING_SCREEN, NetworkGameMode::UNINITIALIZED,
                                          NetworkGameState::ENDING_SCREEN);
        return;
    }
    auto& texts = scene.System<LumoLocalization>();
    const auto leave = [this] { gameManager.LeaveGame(); };
    gameManager.dialogManager->ShowOneButton(texts.GetTranslationText("Lobby/Dialog/ErrorGettingMatchResultsTitle"),
                                             texts.GetTranslationText("Lobby/Dialog/ErrorGettingMatchResultsMessage"),
                                             texts.GetTranslationText("Generic/OK"), leave, leave);
}

void DeathUIManager::OnPlayAgainButton() {
    gameManager.LeaveGame();
    gameManager.lobbyUIManager->OnPlayReadyButtonHit();
}

}  // namespace zandrel
