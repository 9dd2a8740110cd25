/*
 * Tells a player who is out of the match who did it, how far they came and where to go now.
 * Network signals note the killer even while the panel is hidden; OnEnabled then fills it from
 * what is known and starts the delayed fade-in. OnFrame holds the lobby button back until the
 * match result, an error or the time limit comes. Continue sets watches, which keeps the panel
 * away until the interface leaves the DEATH state.
 */
#include "client/hud/DeathUIManager.h"

#include <algorithm>
#include <utility>

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/connection/GameServerManager.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/hud/InstructionPanelManager.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "client/objects/PictureName.h"
#include "client/people/ChatRights.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "client/ui/ExitGamePanelManager.h"
#include "client/ui/ItemPictures.h"
#include "client/ui/UIManager.h"
#include "core/LoggerBase.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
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

/// Bots can't be reported.
bool DeathUIManager::HasMetSomebody() const {
    const std::string own = gameManager.backendService->GetPlayerID();
    // The player's own entry in the list does not count.
    return std::ranges::any_of(gameManager.metagameManager->GetRecentlyMetPlayerNameList(),
                               [&own](const auto& met) { return met.id != own; });
}

void DeathUIManager::OnCreated() {
    Build();
    ClientNetworkManager& network = *gameManager.networkManager;
    // Deaths of others are passed over. The kill may come before or after the panel shows, since
    // OnEnabled reads the noted killer again.
    kills = network.PlayerKilledEvent.Subscribe([this](std::uint16_t victim, std::uint16_t killer, AbilityType weapon) {
        if (gameManager.IsLocalPlayerID(victim)) SetKiller(killer, weapon);
    });
    playerStates = network.LocalPlayerStateChangedEvent.Subscribe([this](PlayerState) { Refresh(); });
    interfaceStates = gameManager.uiManager->UIStateChangedEvent.Subscribe([this](UIState, UIState now) {
        // The next death must show the panel again, so watching ends together with the DEATH
        // state.
        if (now != UIState::DEATH) watches = false;
    });
    leaderboards = network.LeaderboardUpdatedEvent.Subscribe([this](int) {
        // A hidden panel can skip this, because OnEnabled reads the leaderboard itself.
        if (object.IsActive()) UpdatePlayerRankAndStats();
    });
    results = gameManager.playerMatchResultManager->PMRReceivedEvent.Subscribe(
        [this](const PlayerMatchResult&) { UpdatePlayerRankAndStats(); });
}

void DeathUIManager::OnEnabled() {
    shownFor = 0;
    hasReportedWait = false;
    // The click handler toggles, so it is called only if the panel was left small. The way back
    // takes 0.2 seconds, while the panel is still transparent.
    if (!isMaximized) OnMinMaxButtonClicked();
    gameManager.uiManager->inGameUIController->instructionPanel->Hide();
    gameManager.exitGamePanelManager->HideQuitDialogIfPossible();
    reportButton->SetActive(!IsChatDisabled(gameManager) && HasMetSomebody());
    UpdateKillerName();
    UpdatePlayerRankAndStats();
    // Appear waits before its first change, so without this the panel would stand there with its
    // former alpha for 1.1 seconds.
    visibility->alpha = 0;
    visibility->catchesPointer = false;
    Start(Appear());
}

Routine DeathUIManager::Appear() {
    constexpr float SECONDS_TO_SEE = 1.1F;
    constexpr float SECONDS = 0.25F;
    constexpr float SMALL = 0.9F;
    co_await Seconds(SECONDS_TO_SEE);
    object.transform.SetLocalScale(SMALL);
    ScaleTo(object, 1, SECONDS).SetEase(Ease::OUT_QUAD);
    Change(object, 0, 1, SECONDS, [this](float alpha) { visibility->alpha = alpha; });
    // Clicks count from 1.1 + 0.25 + 0.5 = 1.85 seconds after the routine starts.
    co_await Seconds(SECONDS + 0.5F);
    visibility->catchesPointer = true;  // later than seen: a thumb that still dashes away does not leave the match
}

void DeathUIManager::OnFrame() {
    // Set anew in each frame, so the shift follows both the running tween and a screen that
    // changes its height.
    object.Rect().SetShift({0, sunk * MinimizedOffsetY()});
    // Real time, so a slowed or halted scene does not lengthen the wait.
    shownFor += scene.time.realDelta;
    const PlayerMatchResultManager& results = *gameManager.playerMatchResultManager;
    const bool isSettled = results.rewardsPMRForLastMatch || !results.pmrErrorForLastMatch.empty();
    const bool isTooLate = shownFor >= LONGEST_WAIT_FOR_RESULT;
    lobbyButton->object.SetActive(isSettled || isTooLate);
    // The exchange is reached only when the wait is over without a result or an error, so the
    // warning and the metric go out once per showing. OnEnabled arms them again.
    if (isSettled || !isTooLate || std::exchange(hasReportedWait, true)) return;
    Log().Warn("PMR was not received in {0} seconds", LONGEST_WAIT_FOR_RESULT);
    gameManager.customMetricsManager->LogEvent(
        "player_match_result/pmr_timeout",
        EventParameters().Add("wait_time", std::int64_t{static_cast<int>(LONGEST_WAIT_FOR_RESULT)}));
}

// --- What has happened -----------------------------------------------------------------------------------------------

void DeathUIManager::SetKiller(std::uint16_t newKillerID, AbilityType abilityType) {
    killerID = newKillerID;
    killerAbilityType = abilityType;
    killerName = gameManager.GetPlayerNameFromID(killerID);
    if (object.IsActive()) UpdateKillerName();
}

// A killer with the ID 0 or the name "?" counts as nobody. Then the weapon decides: none at all
// while the map's poison is active means poison, anything else means nobody.
void DeathUIManager::UpdateKillerName() {
    const bool isSomebody = killerID != 0 && killerName != "?";
    // Nothing else hurts without anybody and without a weapon.
    const bool isPoison = killerAbilityType == AbilityType::UNINITIALIZED && Shared().ShouldMapPoisonBeActive();
    killedByText->SetTranslation(isSomebody ? "RoundEnd/EliminatedBy"
                                 : isPoison ? "RoundEnd/EliminatedByPoison"
                                            : "RoundEnd/EliminatedByNobody");
    killerNameText->object.SetActive(isSomebody);
    if (isSomebody) killerNameText->SetText(killerName);

    const ObjectType guardian = gameManager.metagameManager->GetObjectTypeForPlayer(killerID);
    const bool hasFace = isSomebody && guardian != ObjectType::UNINITIALIZED;
    guardianGroup->SetActive(hasFace);
    if (hasFace) killedByGuardianImage->SetDrawing(DrawingOfPlayer(gameManager, killerID));
    const std::string ability = AbilityPicture(killerAbilityType);
    const bool isKnown = scene.sprites.Has(ability);
    // At least one of the two pictures stays in view: a face with an unknown weapon stands alone,
    // and without a face the skull stands in for an unknown weapon.
    abilityGroup->SetActive(isKnown || !hasFace);
    killedByAbilityImage->sprite = scene.sprites.Find(isKnown ? ability : "icons/skull");
}

// The booked result goes first, then the leaderboard and the player's own counts. So the panel can
// be filled early and is corrected when PMRReceivedEvent calls this again.
void DeathUIManager::UpdatePlayerRankAndStats() {
    const PlayerHandler* player = gameManager.localPlayer;
    const bool isRanked = player && Shared().ShouldScoresBePlayerRankOnDeath();
    statsGroup->SetActive(isRanked);
    if (!isRanked) return;
    // The leaderboard knows the rank before the result is booked.
    const auto& result = gameManager.playerMatchResultManager->rewardsPMRForLastMatch;
    const LeaderBoardScore* score = Shared().sharedLeaderBoardManager->GetScoreForPlayerID(player->ServerObjectID());
    if (!score) {
        Log().Warn("DeathUIManager UpdatePlayerRankAndStats() leaderboardScore is null for local player with id: {0}",
                   player->ServerObjectID());
    }
    // In these modes the leaderboard's score is itself the rank: a score of 3 with 10 teams at the
    // start reads "3/10", and a rank of 0 gives a dash.
    const int rank = result ? result->displayRank : score ? score->score : 0;
    // In team modes the rank is among teams, so the total must count teams too.
    const int sides = Shared().teamSize > 1 ? Shared().sharedLeaderBoardManager->numTeamsAtStartOfMatch
                                            : gameManager.numPlayersAtStartOfPlayingState;
    const int players = result ? result->numPlayers : sides;
    rankText->SetText(rank > 0 ? std::to_string(rank) + "/" + std::to_string(players) : "–");
    // The player's own numbers begin anew with each life.
    eliminationsText->SetText(std::to_string(result ? result->numKills : player->numKills));
    itemsBuiltText->SetText(std::to_string(result ? result->numItemsBuilt : player->numItemsBuilt));
}

// --- What comes now --------------------------------------------------------------------------------------------------

void DeathUIManager::OnMinMaxButtonClicked() {
    constexpr float SECONDS = 0.2F;
    isMaximized = !isMaximized;
    ShowSize();
    moving.Kill();
    moving = Change(object, sunk, isMaximized ? 0 : 1, SECONDS, [this](float share) { sunk = share; });
}

/// How far it moves when it is made small: until its buttons stand at the lower edge of the screen.
float DeathUIManager::MinimizedOffsetY() const {
    // The centre of the buttons in Build, -196, less half their height of 78; these numbers must
    // change together. On a screen 720 high the shift is -360 + 235 = -125, which brings that edge
    // down to -360.
    constexpr float BUTTONS_BOTTOM = -235;
    return -gameManager.uiManager->inGameUIController->object.FindRect()->Height() / 2 - BUTTONS_BOTTOM;
}

void DeathUIManager::OnContinueButton() {
    // The server may have closed the match meanwhile.
    if (IsOnlineMatch(gameManager.gameState) && !gameManager.gameServerManager->InRoom())
        return gameManager.LeaveGame();
    // Must be set before Refresh, because IsShownIn reads it. Listeners of WatchingStarted find it
    // set as well.
    watches = true;
    Refresh();
    WatchingStarted.Raise();
}

void DeathUIManager::OnLobbyButton() {
    // With a booked result the way leads over the ending screen. After an error or the time limit
    // there is none, so the player gets a message, and leaving the game is handed to the dialog.
    if (gameManager.playerMatchResultManager->rewardsPMRForLastMatch) {
        gameManager.ChangeClientGameState(GameState::ENDING_SCREEN, NetworkGameMode::UNINITIALIZED,
                                          NetworkGameState::ENDING_SCREEN);
        return;
    }
    const auto leave = [this] { gameManager.LeaveGame(); };
    gameManager.dialogManager->Tell("Lobby/Dialog/ErrorGettingMatchResultsTitle",
                                    "Lobby/Dialog/ErrorGettingMatchResultsMessage", {}, leave);
}

// Unlike the way to the lobby, this one is not held back until the result has come.
void DeathUIManager::OnPlayAgainButton() {
    gameManager.lobby->modes->PlayAgain();
}

}  // namespace zandrel
