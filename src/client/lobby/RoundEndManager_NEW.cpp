#include "client/lobby/RoundEndManager_NEW.h"

#include <cmath>
#include <utility>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/hud/ScoreList.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "client/objects/PictureName.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/ModePictures.h"
#include "client/ui/UIManager.h"
#include "core/Format.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"

namespace zandrel {

void RoundEndManager_NEW::OnCreated() {
    Build();
    interfaceStates = gameManager.uiManager->UIStateChangedEvent.Subscribe([this](UIState before, UIState now) {
        if (now != UIState::ENDING_SCREEN) {
            Hide();
        } else if (before != now) {
            Show();
        }
    });
    results = gameManager.playerMatchResultManager->PMRReceivedEvent.Subscribe([this](const PlayerMatchResult&) {
        if (object.IsActive()) Refresh();
    });
    Hide();
}

void RoundEndManager_NEW::Show() {
    object.SetActive(true);
    scenery->SetActive(true);
    announcedRank = 0;
    Refresh();
    AnimateResults();
}

void RoundEndManager_NEW::Hide() {
    object.SetActive(false);
    scenery->SetActive(false);
}

void RoundEndManager_NEW::Refresh() {
    auto& texts = scene.System<LumoLocalization>();
    modeText->SetText(texts.GetTranslationText(
        gameManager.localizationManager->MakeModeNameLocId(gameManager.desiredRoomMode, gameManager.teamSize)));
    modeIcon->sprite = scene.sprites.Find(PictureOfMode(gameManager.desiredRoomMode));
    guardian->SetDrawing(GuardianPicture(gameManager.desiredPlayerType));
    playerName->SetText(gameManager.GetPlayerNameForConnection());

    const SharedLeaderboardManager& board = *Shared().sharedLeaderBoardManager;
    const PlayerHandler* player = gameManager.localPlayer;
    const auto& result = gameManager.playerMatchResultManager->rewardsPMRForLastMatch;
    int rank = player ? board.GetDisplayRankForPlayerID(static_cast<std::uint16_t>(player->ServerObjectID())) : -1;
    if (result) rank = result->displayRank;
    SetTitleTextAndPlayAudio(rank, result ? result->numPlayers : gameManager.numPlayersAtStartOfPlayingState);
    ShowOwnStatistics();
    // Where the last one alive wins, nobody is told of the others' scores.
    const bool hasLeaderboard = Shared().ShouldLeaderboardBeVisible();
    statistics->SetActive(!hasLeaderboard);
    leaderboardPanel->SetActive(hasLeaderboard);
    if (!hasLeaderboard) return;
    scoreIcon->sprite = scene.sprites.Find(Shared().ShouldScoresBeKills() ? "icons/skull" : "icons/gold");
    leaderboard->Show(0);
}

// --- Titles ----------------------------------------------------------------------------------------------------------

void RoundEndManager_NEW::SetTitleTextAndPlayAudio(int rank, int numPlayersAtStart) {
    const SharedLeaderboardManager& board = *Shared().sharedLeaderBoardManager;
    const bool areCamps = Shared().HasRedAndBlueTeams();
    const bool isRanked = rank > 0 && !areCamps;
    playerRankTitle->object.SetActive(isRanked);
    playerRankText->object.SetActive(isRanked);
    SoundType sound = SoundType::NONE;
    if (areCamps) {
        const PlayerHandler* player = gameManager.localPlayer;
        const bool hasWon = player && gameManager.metagameManager->GetTeamIDForPlayer(player->ServerObjectID()) ==
                                          board.GetWinningTeamId();
        SetTitle(hasWon ? "RoundEnd/Victory" : "RoundEnd/Defeat", hasWon);
        sound = hasWon ? SoundType::ROUND_END : SoundType::ROUND_LOSS;
    } else {
        SetTitle(rank == 1 ? "Generic/Victory" : "RoundEnd/MatchOver", rank == 1);
        if (rank == 1) {
            sound = SoundType::ROUND_WIN;
        } else if (rank > 0) {
            sound = rank > numPlayersAtStart / 2 ? SoundType::ROUND_END : SoundType::ROUND_LOSS;
        }
    }
    auto& texts = scene.System<LumoLocalization>();
    playerRankTitle->SetText(
        texts.GetTranslationText(gameManager.teamSize > 1 ? "RoundEnd/YourTeamRanked" : "RoundEnd/YouRanked"));
    playerRankText->SetText(Format("{0}/{1}", rank, numPlayersAtStart));
    if (std::exchange(announcedRank, rank) != rank && sound != SoundType::NONE) {
        gameManager.audioManager->PlaySound(sound);
    }
}

void RoundEndManager_NEW::SetTitle(const char* text, bool hasWon) {
    isWin = hasWon;
    titleText->SetTranslation(text);
    ribbon->sprite = scene.sprites.Find(isWin ? "interface/ribbon" : "interface/ribbon-grey");
    guardianMoves->Play(isWin ? "Win" : "Idle");
}

void RoundEndManager_NEW::ShowOwnStatistics() {
    const auto& result = gameManager.playerMatchResultManager->rewardsPMRForLastMatch;
    const PlayerHandler* player = gameManager.localPlayer;
    const int seconds = result ? static_cast<int>(std::lround(result->timeSurvived)) : 0;
    eliminationsText->SetText(std::to_string(result ? result->numKills : player ? player->numKills : 0));
    itemsBuiltText->SetText(std::to_string(result ? result->numItemsBuilt : player ? player->numItemsBuilt : 0));
    timeAliveText->SetText(result ? Format("{0:02}:{1:02}", seconds / 60 % 60, seconds % 60) : "–");
}

// --- What comes now --------------------------------------------------------------------------------------------------

void RoundEndManager_NEW::AnimateResults() {
    constexpr float PAUSE = 0.5F;
    constexpr float SECONDS = 1;
    constexpr float OVERSHOOT = 0.5F;
    constexpr float WAY = 400;
    CompleteTweens(*table);
    const float place = table->Rect().AnchoredPosition().y;
    table->Rect().SetAnchoredPosition({table->Rect().AnchoredPosition().x, place + 2 * WAY});
    MoveAnchoredYTo(*table, place, SECONDS).SetDelay(PAUSE).SetEase(Ease::OUT_BACK, OVERSHOOT);
    if (!isWin) return;
    CompleteTweens(guardian->object);
    ScaleTo(guardian->object, 1.1F, 0.4F).SetDelay(PAUSE).SetLoops(2, Loop::BACK_AND_FORTH);
}

void RoundEndManager_NEW::OnPlayAgainButtonHit() {
    gameManager.LeaveGame();
    gameManager.lobbyUIManager->OnPlayReadyButtonHit();
}

void RoundEndManager_NEW::OnLobbyButtonHit() {
    gameManager.LeaveGame();
}

}  // namespace zandrel
