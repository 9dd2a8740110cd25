/*
 * Runs the screen after a match, which has two pages: first how the match ended, then what it has
 * brought. Show resets the state of the previous match, and Refresh then derives everything
 * visible from the match result, the waiting state and the current page, so it can run again
 * whenever a result or an error arrives. Until the backend's result is there, figures come from
 * the local player and the leaderboard where possible. Continue turns to the second page and asks
 * for level and rank rewards, and the payout waits a few seconds for them so that they can be
 * shown together.
 */
#include "client/lobby/RoundEndManager_NEW.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <set>
#include <utility>

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/app/StringFormatManager.h"
#include "client/connection/GameServerManager.h"
#include "client/connection/LocalServerManager.h"
#include "client/hud/ClientTeamLeaderboardManager.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/hud/ScoreList.h"
#include "client/hud/TeamScoresPanel.h"
#include "client/lobby/LobbyModes.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/BasicButton.h"
#include "client/ui/Confetti.h"
#include "client/ui/ItemPictures.h"
#include "client/ui/ModePictures.h"
#include "client/ui/UIManager.h"
#include "core/Format.h"
#include "core/LoggerBase.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Sequence.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"

namespace zandrel {

namespace {

// Without a result there is a dash. Otherwise the time is rounded to whole seconds: 125.6 becomes
// 126 and reads "02:06". Minutes start again at 60, so 3725 seconds read "02:05".
std::string TimeAlive(const std::optional<PlayerMatchResult>& result) {
    if (!result) return "–";
    const int seconds = static_cast<int>(std::lround(result->timeSurvived));
    return Format("{0:02}:{1:02}", seconds / 60 % 60, seconds % 60);
}

}  // namespace

void RoundEndManager_NEW::OnCreated() {
    // The widgets have to exist first, since the callbacks below and Hide use them.
    Build();
    PlaceTeammates();
    // Results and errors can arrive while the screen is hidden. They are not drawn then, and Show
    // reads the stored result when its time comes.
    const auto refresh = [this] {
        if (object.IsActive()) Refresh();
    };
    PlayerMatchResultManager& results = *gameManager.playerMatchResultManager;
    subscriptions = {
        gameManager.uiManager->UIStateChangedEvent.Subscribe([this](UIState before, UIState now) {
            // Any other state closes the screen. A repeated report of the ending screen is
            // ignored, as Show would start the page and its animation over.
            if (now != UIState::ENDING_SCREEN) {
                Hide();
            } else if (before != now) {
                Show();
            }
        }),
        results.PMRReceivedEvent.Subscribe([refresh](const PlayerMatchResult&) { refresh(); }),
        results.PMRErrorEvent.Subscribe([refresh](const std::string&) { refresh(); }),
        gameManager.screenManager->ScreenResolutionChangedEvent.Subscribe([this](int, int) {
            PlaceTeammates();
            // A new screen size changes how much of the list fits, so the player's own line has to
            // be found again.
            if (leaderboardPanel->IsActiveInHierarchy()) Start(KeepOwnLineInSight());
        }),
        gameManager.metagameManager->RewardInboxSetEvent.Subscribe([this] {
            // On the first page new rewards are left alone. They are claimed once the player has
            // gone on to the second page.
            if (object.IsActive() && !shouldShowResults) OnRewardInboxSet();
        }),
    };
    // The screen starts hidden and uninitialized, as after a match.
    Hide();
}

void RoundEndManager_NEW::Show() {
    object.SetActive(true);
    scenery->SetActive(true);
    // The match on this machine ends right after this, and then no longer tells.
    needsResult =
        gameManager.offlineMode ? gameManager.localServerManager->AreOfflineRewardsEnabled() : !Shared().IsInTraining();
    shouldShowResults = true;
    areRewardsShown = false;
    // Forgetting the last sound lets two matches with the same outcome both be heard.
    playedSound = SoundType::NONE;
    gifts = {};
    // An answer that still comes for an earlier match no longer finds its entry here, which is how
    // OnRewardInboxSet keeps it out of this match's gifts.
    unanswered.clear();
    rewardsPanel->HideRewards();
    // ShowButtons, which Refresh calls, measures the wait from this moment, so it has to be set
    // first.
    shownSince = scene.time.now;
    Refresh();
    // AnimateResults celebrates when isWin is set, and Refresh has just decided that.
    AnimateResults();
}

void RoundEndManager_NEW::Hide() {
    object.SetActive(false);
    scenery->SetActive(false);
    // Without this, a second match in a row that ends in the same state would look like no change
    // to SetEndScreenState, and the room would not be left.
    currentState = EndScreenState::UNINITIALIZED;
}

void RoundEndManager_NEW::OnFrame() {
    KeepHeadingAboveGuardian();
    // The lobby button appears after some time without any event to announce it, so it is checked
    // on each frame of the wait.
    if (currentState == EndScreenState::WAITING_FOR_RESULT) ShowButtons();
}

/// The scenery fills the whole screen, whatever its shape; the title keeps clear of the edges.
void RoundEndManager_NEW::KeepHeadingAboveGuardian() {
    const Rectangle screen = object.Rect().Area();
    // The left offset of the pages is added to the full width; with a width of 1600 and an offset
    // of -700 there are 900 left for the heading.
    const float room = object.Rect().Width() + pages->Rect().OffsetMin().x;  // beside the table
    const float width = std::min(HEADING_WIDTH, room);
    // Size and position are written only when they differ, since this runs on each frame.
    if (heading->Rect().Width() != width) heading->Rect().SetSize({width, heading->Rect().Height()});
    const float half = width / 2;
    const float right = room - half;
    // The guardian's place is brought into this object's space and counted from its left edge, the
    // same way the heading is placed.
    const float x = object.transform.ToLocal(guardian->transform.Position().Flat()).x - screen.x;
    // The heading follows the guardian but stays inside the room. With a room of 900 and a width
    // of 500 its middle lies between 250 and 650, so a guardian at 100 gives 250 and one at 800
    // gives 650.
    const Vector2 place{std::max(std::min(x, right), half), heading->Rect().AnchoredPosition().y};
    if (heading->Rect().AnchoredPosition() != place) heading->Rect().SetAnchoredPosition(place);
}

// --- The result ------------------------------------------------------------------------------------------------------

RoundEndManager_NEW::EndScreenState RoundEndManager_NEW::StateOfResult() const {
    const PlayerMatchResultManager& results = *gameManager.playerMatchResultManager;
    // An error goes before everything else, even before a match that needs no result.
    if (!results.pmrErrorForLastMatch.empty()) return EndScreenState::ERROR;
    // Matches for which no result is expected count as received at once, so nobody waits for an
    // answer that is not coming.
    const bool isThere = results.rewardsPMRForLastMatch || !needsResult;
    return isThere ? EndScreenState::RESULT_RECEIVED : EndScreenState::WAITING_FOR_RESULT;
}

void RoundEndManager_NEW::SetEndScreenState(EndScreenState newState) {
    // The new state is stored and compared in one step, so what follows runs once per change,
    // however often Refresh is called.
    if (std::exchange(currentState, newState) == newState) return;
    if (newState == EndScreenState::RESULT_RECEIVED) {
        // The connection to an online match is kept until its result is there and is then given
        // up. An offline match has no such room to leave.
        if (!gameManager.offlineMode) gameManager.gameServerManager->LeaveRoomAndDisconnect();
    }
    if (newState == EndScreenState::ERROR) {
        // The error text goes to the player and to the log alike, with the backend's message
        // behind the translated sentence.
        const std::string error = Translate(object, "RoundEnd/Error/CouldNotLoadResults") + " " +
                                  gameManager.playerMatchResultManager->pmrErrorForLastMatch;
        waitingText->SetText(error);
        Log().Warn("{0}", error);
    } else {
        waitingText->SetText(Translate(object, "RoundEnd/WaitingForResult"));
    }
}

void RoundEndManager_NEW::Refresh() {
    // The state comes first, because the panels, the buttons and the title below are chosen by it.
    SetEndScreenState(StateOfResult());
    const bool isThere = currentState == EndScreenState::RESULT_RECEIVED;
    errorWaitingPanel->SetActive(!isThere);
    // One of the three panels is visible at a time: the waiting or error panel without a result,
    // otherwise the page that shouldShowResults selects.
    resultsPanel->SetActive(isThere && shouldShowResults);
    rewardsPanel->object.SetActive(isThere && !shouldShowResults);
    ShowButtons();

    modeText->SetText(gameManager.CurrentModeTitle());
    modeIcon->sprite = scene.sprites.Find(GetIconForRoomMode(gameManager.desiredRoomMode));
    guardian->SetDrawing(DrawingOfOwnGuardian(gameManager));
    playerName->SetText(gameManager.GetPlayerNameForConnection());
    ShowTeammates();
    if (!isThere) {
        // While waiting the title is neutral and silent, so the sound of victory or defeat is
        // still to come when the result arrives.
        SetTitle("RoundEnd/MatchOver", false, SoundType::NONE);
    } else if (shouldShowResults) {
        ShowResults();
    } else {
        ShowRewards();
    }
}

/// Nobody has to wait for long, and nobody leaves by mistake what comes in a moment.
void RoundEndManager_NEW::ShowButtons() {
    constexpr double PATIENCE = 4;
    const bool isThere = currentState == EndScreenState::RESULT_RECEIVED;
    const bool waits = currentState == EndScreenState::WAITING_FOR_RESULT;
    // During the wait this button stays away for four seconds: shown at second 10, it appears at
    // 14. With a result or an error it is there at once.
    lobbyButton->object.SetActive(!waits || scene.time.now >= shownSince + PATIENCE);
    continueButton->object.SetActive(isThere && shouldShowResults);
    playAgainButton->object.SetActive(isThere && !shouldShowResults);
}

int RoundEndManager_NEW::DisplayRank() const {
    // The backend's result decides if there is one. Before that, the rank comes from the
    // leaderboard, and without a local player it is -1, which the titles treat as unranked.
    if (const auto& result = gameManager.playerMatchResultManager->rewardsPMRForLastMatch) return result->displayRank;
    const PlayerHandler* player = gameManager.localPlayer;
    if (!player) return -1;
    const auto id = static_cast<std::uint16_t>(player->ServerObjectID());
    return Shared().sharedLeaderBoardManager->GetDisplayRankForPlayerID(id);
}

int RoundEndManager_NEW::Eliminations() const {
    // As with the rank, the result goes first, then the local player's own count, then zero.
    if (const auto& result = gameManager.playerMatchResultManager->rewardsPMRForLastMatch) return result->numKills;
    return gameManager.localPlayer ? gameManager.localPlayer->numKills : 0;
}

int RoundEndManager_NEW::ItemsBuilt() const {
    if (const auto& result = gameManager.playerMatchResultManager->rewardsPMRForLastMatch) return result->numItemsBuilt;
    return gameManager.localPlayer ? gameManager.localPlayer->numItemsBuilt : 0;
}

std::optional<int> RoundEndManager_NEW::Score() const {
    const auto& result = gameManager.playerMatchResultManager->rewardsPMRForLastMatch;
    // A score exists only for defense matches whose result has arrived. In other cases the places
    // for it are hidden rather than filled with a zero.
    return result && Shared().IsDefenseMode() ? std::optional<int>(result->score) : std::nullopt;
}

// --- First page: how it has ended ------------------------------------------------------------------------------------

void RoundEndManager_NEW::ShowResults() {
    const auto& result = gameManager.playerMatchResultManager->rewardsPMRForLastMatch;
    // The optional lines are all taken away first, and the title methods below bring back those
    // they need. Otherwise a line from an earlier refresh could stay.
    playerRankTitle->object.SetActive(false);
    playerRankText->object.SetActive(false);
    resultsMessage->object.SetActive(false);
    nextStage->object.SetActive(false);
    if (Shared().IsDefenseMode()) {
        SetTitleTextAndPlayAudioForDefenseMode();
    } else if (Shared().HasRedAndBlueTeams()) {
        SetTitleTextAndPlayAudioForCamps();
    } else {
        // Without a result, the number of players counted when play began is used as the total.
        SetTitleTextAndPlayAudio(DisplayRank(),
                                 result ? result->numPlayers : gameManager.numPlayersAtStartOfPlayingState);
    }
    ShowScores();
}

void RoundEndManager_NEW::ShowScores() {
    const bool areCamps = Shared().HasRedAndBlueTeams();
    const bool arePlaces = Shared().ShouldScoresBePlayerRankOnDeath();
    // Three views exclude each other: the two camps, the leaderboard if it knows the places, and
    // otherwise the player's own figures.
    const bool hasLeaderboard = !areCamps && leaderboard->KnowsPlaces();
    // The survival time gets its own spot beside the list only when places depend on who died
    // when.
    timeAlive->SetActive(arePlaces && hasLeaderboard);
    camps->SetActive(areCamps);
    leaderboardPanel->SetActive(hasLeaderboard);
    statistics->SetActive(!areCamps && !hasLeaderboard);
    sheetSize->heightGrowth = areCamps || hasLeaderboard ? 1 : 0;  // lists take all there is
    if (areCamps) {
        gameManager.uiManager->inGameUIController->clientTeamLeaderboardManager->UpdateTeamScoreDisplays(
            *blueTeamScoresPanel->teamScoreUI, *redTeamScoresPanel->teamScoreUI);
        blueTeamScoresPanel->AddScores();
        redTeamScoresPanel->AddScores();
    } else if (hasLeaderboard) {
        // Matches ranked by survival or by kills show the skull. The others show gold.
        const bool areKills = arePlaces || Shared().ShouldScoresBeKills();
        scoreIcon->sprite = scene.sprites.Find(areKills ? "icons/skull" : "icons/gold");
        leaderboard->ShowPlaces(DisplayRank());
        timeAliveBesideRank->SetText(TimeAlive(gameManager.playerMatchResultManager->rewardsPMRForLastMatch));
        Start(KeepOwnLineInSight());
    } else {
        ShowOwnStatistics();
    }
}

/// As soon as the list has its size.
Routine RoundEndManager_NEW::KeepOwnLineInSight() {
    co_await NextUpdate();
    // The view is put to a fixed position before the own line is revealed, so the outcome does not
    // depend on where it was scrolled before.
    leaderboardView->SetVerticalPosition(1);
    // The player's line may not be in the list, and then the view stays where it was just put.
    if (const SceneObject* line = leaderboard->OwnLineShown()) leaderboardView->Reveal(*line);
}

void RoundEndManager_NEW::ShowOwnStatistics() {
    const auto& result = gameManager.playerMatchResultManager->rewardsPMRForLastMatch;
    const std::optional<int> score = Score();
    // The parent is switched, so that whatever stands beside the number disappears with it.
    scoreText->object.Parent()->SetActive(score.has_value());
    if (score) scoreText->SetText(gameManager.stringFormatManager->FormatInt(*score));
    eliminationsText->SetText(std::to_string(Eliminations()));
    itemsBuiltText->SetText(std::to_string(ItemsBuilt()));
    timeAliveText->SetText(TimeAlive(result));
}

void RoundEndManager_NEW::ShowTeammates() {
    // All places are emptied first, so that the early return below leaves none of the last match's
    // teammates behind.
    for (const Teammate& place : teammates)
        place.object->SetActive(false);
    const PlayerHandler* own = gameManager.localPlayer;
    const MetagameManager& roster = *gameManager.metagameManager;
    // Without a local player there is no team to compare with, and the method ends before own is
    // used again.
    const int team = own ? roster.GetTeamIDForPlayer(own->ServerObjectID()) : SharedGameManager::NO_TEAM_ID;
    const bool playsInTeams = Shared().IsDefenseMode() || gameManager.teamSize > 1;
    // In a match between two camps the score panels list the players, so no teammates are shown
    // beside the guardian.
    if (team == SharedGameManager::NO_TEAM_ID || !playsInTeams || Shared().HasRedAndBlueTeams()) return;
    // Ids come from two sources that overlap. The set keeps each once and in rising order.
    std::set<int> players;
    for (const auto& [id, name] : roster.namesOfPlayersInMatch)
        players.insert(id);
    for (const LeaderBoardScore& score : Shared().sharedLeaderBoardManager->GetSortedScores())
        players.insert(score.playerID);  // bots have left by now
    // Who left and came back has been several figures.
    const auto personOf = [&](int id) {
        // The user id identifies a person across several figures. Where there is none, as the name
        // is the next best thing, that is used.
        const std::string userID = roster.GetUserIdForPlayer(id);
        return userID.empty() ? gameManager.GetPlayerNameFromID(id) : userID;
    };
    // The player's own identity is entered first, so neither they nor an earlier figure of theirs
    // shows up as a teammate.
    std::set<std::string> shown{personOf(own->ServerObjectID())};
    std::size_t taken = 0;
    for (const int id : players) {
        // The team is checked first, so people from other teams are not noted as shown. If ids 3
        // and 9 belong to the same teammate, 3 is shown and 9 is skipped.
        if (roster.GetTeamIDForPlayer(id) != team || !shown.insert(personOf(id)).second) continue;
        // The screen has a fixed number of places. Further teammates are left out with a warning.
        if (taken == teammates.size()) {
            return Log().Warn("RoundEndManager_NEW ShowResults() too many teammates! teamIndex={0}", taken);
        }
        const Teammate& place = teammates[taken++];
        place.object->SetActive(true);
        place.name->SetText(gameManager.GetPlayerNameFromID(id));
        place.image->SetDrawing(DrawingOfPlayer(gameManager, id));
    }
}

// --- Titles ----------------------------------------------------------------------------------------------------------

void RoundEndManager_NEW::SetTitle(const char* text, bool hasWon, SoundType sound) {
    // AnimateResults reads this afterwards to decide on confetti and the guardian's leap.
    isWin = hasWon;
    titleText->SetTranslation(text);
    ribbon->sprite = scene.sprites.Find(isWin ? "interface/ribbon" : "interface/ribbon-grey");
    guardianMoves->Play(isWin ? "Win" : "Idle");
    // Refresh may set the same title several times, but a sound is played only if it differs from
    // the last. NONE does not touch that memory.
    if (sound != SoundType::NONE && std::exchange(playedSound, sound) != sound) {
        gameManager.audioManager->PlaySound(sound);
    }
}

void RoundEndManager_NEW::ShowMessage(Text& line, const char* text, const TokenParameters& tokens) const {
    line.object.SetActive(true);
    line.SetText(Translate(object, text, tokens));
}

void RoundEndManager_NEW::SetTitleTextAndPlayAudio(int rank, int numPlayersAtStart) {
    const bool isRanked = rank > 0;
    playerRankTitle->object.SetActive(isRanked);
    playerRankText->object.SetActive(isRanked);
    // Without a rank both rank lines stay hidden, and the title says no more than that the match
    // is over.
    if (!isRanked) return SetTitle("RoundEnd/MatchOver", false, SoundType::NONE);
    playerRankTitle->SetText(
        Translate(object, gameManager.teamSize > 1 ? "RoundEnd/YourTeamRanked" : "RoundEnd/YouRanked"));
    playerRankText->SetText(Format("{0}/{1}", rank, numPlayersAtStart));
    if (rank == 1) return SetTitle("Generic/Victory", true, SoundType::ROUND_WIN);
    SetTitle("RoundEnd/MatchOver", false, rank > numPlayersAtStart / 2 ? SoundType::ROUND_END : SoundType::ROUND_LOSS);
}

void RoundEndManager_NEW::SetTitleTextAndPlayAudioForCamps() {
    const PlayerHandler* player = gameManager.localPlayer;
    // Without a local player there is no team that could have won, so the match is shown as lost.
    const bool hasWon = player && gameManager.metagameManager->GetTeamIDForPlayer(player->ServerObjectID()) ==
                                      Shared().sharedLeaderBoardManager->GetWinningTeamId();
    ShowMessage(*resultsMessage, hasWon ? "RoundEnd/TeamWonMessage" : "RoundEnd/TeamLostMessage");
    SetTitle(hasWon ? "RoundEnd/Victory" : "RoundEnd/Defeat", hasWon,
             hasWon ? SoundType::ROUND_END : SoundType::ROUND_LOSS);
}

void RoundEndManager_NEW::SetTitleTextAndPlayAudioForDefenseMode() {
    const auto& result = gameManager.playerMatchResultManager->rewardsPMRForLastMatch;
    // The stage is looked up only if there is a result. A null stage therefore means either no
    // result or an id that the game data does not have.
    const DefenseStage* stage = result ? Shared().gameData->GetDefenseConfig(result->stageID) : nullptr;
    // A range of rounds that ends before it starts gives no waves to talk about, so the neutral
    // title is used here too.
    if (!stage || result->endRound < result->startRound) {
        constexpr const char* WHERE = "RoundEndManager_NEW SetTitleTextAndPlayAudioForDefenseMode";
        if (!result) Log().Warn("{0} No PMR for results screen.", WHERE);
        if (result && !stage) Log().Error("{0} No gameConfig for stageID: {1}", WHERE, result->stageID);
        return SetTitle("RoundEnd/MatchOver", false, SoundType::NONE);
    }
    // Rounds count from 0, and the last one counts if it was completed. From round 0 to round 2
    // with completion 1, lastWave is 3 and three waves were beaten, told as waves 1 to 3. With
    // completion 0.5 it is 2 and two waves.
    const int lastWave = result->endRound + (result->endRoundCompletion >= 1 ? 1 : 0);
    const int wavesBeaten = lastWave - result->startRound;
    // The text for more than two waves is the default, and the three conditions below replace it
    // for smaller numbers.
    const char* message = "RoundEnd/YouBeatMoreThanTwoWaves";
    if (wavesBeaten <= 0) message = "RoundEnd/BetterLuckNextTime";
    if (wavesBeaten == 1) message = "RoundEnd/YouBeatWave";
    if (wavesBeaten == 2) message = "RoundEnd/YouBeatTwoWaves";
    ShowMessage(*resultsMessage, message,
                {{"firstWave", std::to_string(result->startRound + 1)}, {"lastWave", std::to_string(lastWave)}});
    // In a stage with 10 waves, a lastWave of 9 still means that the crystal fell, and 10 is a
    // victory.
    if (lastWave < static_cast<int>(stage->waves.size())) {
        return SetTitle("RoundEnd/CrystalDestroyed", false, SoundType::ROUND_LOSS);
    }
    SetTitle("Generic/Victory", true, SoundType::ROUND_WIN);
    // No further stage is announced when there is none, or when the next one is the stage just
    // played.
    if (result->nextStageID.empty() || result->nextStageID == result->stageID) return;
    const std::string name = gameManager.localizationManager->MakeStageNameLocId(result->nextStageID);
    ShowMessage(*nextStage, "RoundEnd/NextStage", {{"stageName", Translate(object, name)}});
}

// --- Second page: what it has brought --------------------------------------------------------------------------------

void RoundEndManager_NEW::ShowRewards() {
    const auto& result = gameManager.playerMatchResultManager->rewardsPMRForLastMatch;
    // The figures are renewed on each refresh, while the payout below is started once.
    rewardsPanel->ShowStatistics(DisplayRank(), Eliminations(), ItemsBuilt(), TimeAlive(result), Score());
    // Only the words change. Ribbon, guardian and isWin stay as the first page left them.
    titleText->SetTranslation("RoundEnd/Rewards");
    if (areRewardsShown) return;
    // OfferAnotherMatch makes it visible again.
    playAgain->alpha = 0;  // it comes last
    const char* reason = WhyNothingIsPaid();
    // The flag stays unset on this path, so if a result comes later, the next refresh can still
    // pay it out.
    if (reason) return rewardsPanel->ShowRewardsForOfflineOrTrainingMatch(reason);
    areRewardsShown = true;
    // The result is certain to be there: WhyNothingIsPaid gives a reason whenever it is missing.
    // The routine takes its own copy, as it goes on after this method has returned.
    Start(ShowRewardsWithGifts(*result));
}

/// What came with new levels and ranks is told along with the rest, unless nobody answers. Keys that come later are
/// seen to arrive at home.
Routine RoundEndManager_NEW::ShowRewardsWithGifts(PlayerMatchResult result) {
    constexpr double PATIENCE = 4;
    const double latest = scene.time.now + PATIENCE;
    // The deadline lives in the routine's own frame, which lasts through the wait, so the
    // condition may refer to it.
    const std::function<bool()> areKnown = [this, &latest] { return unanswered.empty() || scene.time.now >= latest; };
    co_await Until(areKnown);
    // The gifts are taken as they are at this moment. What is claimed after the deadline is not
    // added to this display.
    rewardsPanel->ShowRewardsForPMR(result, gifts);
}

/// Whoever clicks twice on what was there before does not begin a match.
void RoundEndManager_NEW::OfferAnotherMatch() {
    constexpr float APPEARING = 0.25F;
    constexpr float MOMENT = 0.5F;
    SceneObject& button = playAgainButton->object;
    // A running animation from an earlier call would otherwise go on scaling the button and could
    // make it clickable too soon.
    KillTweens(button);
    playAgain->alpha = 1;
    playAgain->catchesPointer = false;
    button.transform.SetLocalScale(0.5F);
    // The button grows for 0.25 seconds and rests for another 0.5, so clicks count from 0.75
    // seconds on.
    Sequence(button).Append(ScaleTo(button, 1, APPEARING)).Wait(MOMENT).Call([this] {
        playAgain->catchesPointer = true;
    });
}

/// None when the match has brought something.
const char* RoundEndManager_NEW::WhyNothingIsPaid() const {
    const PlayerMatchResultManager& results = *gameManager.playerMatchResultManager;
    const auto& result = results.rewardsPMRForLastMatch;
    // The first reason that fits is told, so a training match is called that even if the player is
    // not signed in either.
    if (gameManager.IsPractice() || (!needsResult && !result)) return "RoundEnd/TrainingMatchMessage";
    if (result && result->isPrivateRoom != 0) return "RoundEnd/PrivateMatchMessage";
    if (results.IsPaidLater()) return "RoundEnd/PaidLaterMessage";
    // From here on a result exists, which the last line and ShowRewards both rely on.
    if (!result || !gameManager.backendService->IsAuthenticatedForMeta()) return "RoundEnd/NotSignedInMessage";
    // Whoever plays to the end gets experience, wherever the backend believes this machine.
    return result->isOffline && result->metaXPAdded == 0 ? "RoundEnd/OwnMachineMessage" : nullptr;
}

/// Levels and ranks that the match has brought are shown here, and in the lobby to whoever leaves before.
void RoundEndManager_NEW::AskForNewLevels() {
    if (!gameManager.backendService->IsAuthenticatedForMeta()) return;
    constexpr const char* QUESTION = "LoadUserRewardsInbox";
    // The question itself is an entry among the unanswered, so ShowRewardsWithGifts waits even
    // before any single reward is known.
    unanswered.insert(QUESTION);
    const auto answered = [this](const DataWrapper& reply) {
        gameManager.metagameManager->ParseRewardsInbox(reply);
        // The question is struck off after the inbox has been read. Claims that begin during the
        // reading are then already entered, and the set does not run empty in between.
        unanswered.erase(QUESTION);
    };
    gameManager.backendService->CallFunction(QUESTION, {}, WhileOpen(answered));
}

void RoundEndManager_NEW::OnRewardInboxSet() {
    for (RewardInboxItem* reward : gameManager.metagameManager->GetLevelAndRankUpRewards()) {
        // Marked before the request goes out, so the reward carries the mark while its answer is
        // pending.
        reward->claiming = true;
        unanswered.insert(reward->id);
        // The reward is copied into the callback, since the inbox that the pointer leads into may
        // have changed by the time of the answer.
        const auto answered = [this, wanted = *reward](const DataWrapper& reply) {
            const bool isGiven = DrovanBackendService::IsSuccess(reply);
            // A reward that the backend no longer knows is not offered again. One that failed for
            // another reason is.
            const bool isGone = DrovanBackendService::GetErrorMessage(reply) == "Backend/NotFound";
            // In the lobby, or after the next match.
            if (!isGiven && !isGone) gameManager.metagameManager->OfferRewardAgain(wanted.id);
            // The entry is removed whatever the answer was, so a failed claim does not hold up the
            // payout. Finding it also shows that the claim belongs to the match on the screen.
            const bool isOfThisMatch = unanswered.erase(wanted.id) > 0;
            if (isGiven && isOfThisMatch) AddGift(wanted);
        };
        gameManager.backendService->ClaimInboxItem(reward->id, WhileOpen(answered));
    }
}

void RoundEndManager_NEW::AddGift(const RewardInboxItem& reward) {
    for (const auto& [name, amount] : reward.rewards) {
        // Regular keys are counted by where they came from, other rewards by name. Two level
        // rewards with 5 and 10 regular keys make 15 in levelUpKeys, and a name that is new to
        // others starts from zero.
        int& sum = name != "regularKeys" ? gifts.others[name]
                   : reward.IsForRank()  ? gifts.rankUpKeys
                                         : gifts.levelUpKeys;
        sum += amount;
    }
}

// --- What comes now --------------------------------------------------------------------------------------------------

void RoundEndManager_NEW::AnimateResults() {
    constexpr float PAUSE = 0.5F;
    constexpr float SECONDS = 1;
    constexpr float OVERSHOOT = 0.5F;
    constexpr float WAY = 800;
    // A slide that is still running is brought to its end first. Otherwise the position read next
    // would lie somewhere on the way, and the pages would come to rest there.
    CompleteTweens(*pages);
    const Vector2 place = pages->Rect().AnchoredPosition();
    pages->Rect().SetAnchoredPosition({place.x, place.y + WAY});
    // A thumb that still attacks does not skip what nobody has read.
    buttons->catchesPointer = false;
    // With the pause of 0.5 seconds and a slide of 1 second, the buttons react after 1.5 seconds.
    MoveAnchoredYTo(*pages, place.y, SECONDS).SetDelay(PAUSE).SetEase(Ease::OUT_BACK, OVERSHOOT).OnComplete([this] {
        buttons->catchesPointer = true;
    });
    if (!isWin) return;
    Confetti::Throw(gameManager.uiManager->Layer(ScreenLayer::BACKDROP));
    CompleteTweens(guardian->object);
    // The two loops lead up to 1.1 and back again, so the guardian ends at its usual size after
    // the pause and 0.8 seconds.
    ScaleTo(guardian->object, 1.1F, 0.4F).SetDelay(PAUSE).SetLoops(2, Loop::BACK_AND_FORTH);
}

void RoundEndManager_NEW::OnContinueButtonHit() {
    // The order matters. The page has to be turned before the rewards are asked for, as the inbox
    // event is ignored on the first page, and the question has to be pending before Refresh starts
    // the payout, which would otherwise see nothing to wait for.
    shouldShowResults = false;
    AskForNewLevels();
    Refresh();
}

void RoundEndManager_NEW::OnPlayAgainButtonHit() {
    gameManager.lobby->modes->PlayAgain();
}

void RoundEndManager_NEW::OnLobbyButtonHit() {
    const PlayerMatchResultManager& results = *gameManager.playerMatchResultManager;
    // Leaving without a result is logged with the time spent waiting for it. The game is left
    // either way.
    if (!results.rewardsPMRForLastMatch) {
        gameManager.customMetricsManager->LogEvent(
            "games_played/match_result_cancelled",
            EventParameters()
                .Add("wait_time", std::int64_t{results.TimeWaitingForPMR()})
                .Add("private_game", std::int64_t{Shared().isPrivateRoom ? 1 : 0}));
    }
    gameManager.LeaveGame();
}

}  // namespace zandrel
