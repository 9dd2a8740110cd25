/*
 * Runs the card shown while a match waits to begin: title, count of players, countdown, practice
 * hint, and the code and start button of a private room. OnCreated builds it and subscribes to
 * changes, OnEnabled resets what it remembers and writes everything afresh, and OnFrame keeps the
 * hint, timer and count current. The timer and the count compare with the last values shown and
 * touch the texts only on a change. FitScreen is called wherever parts may appear or vanish.
 */
#include "client/hud/WaitingAreaUI.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <set>
#include <utility>

#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/app/ScreenManager.h"
#include "client/connection/GameServerManager.h"
#include "client/effects/PolishManager.h"
#include "client/hud/MovingObjectUI.h"
#include "client/hud/OverheadPanels.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/ClientObjectManager.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "client/ui/ModePictures.h"
#include "client/ui/UIUtility.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"

namespace zandrel {

void WaitingAreaUI::OnCreated() {
    Build();
    // With others it is shown before the server has told what is played meanwhile.
    matchStates = gameManager.NetworkGameStateChangedEvent.Subscribe([this](NetworkGameState, int) {
        // While hidden nothing needs to be updated, as OnEnabled does it all when the card comes
        // back.
        if (!object.IsActiveInHierarchy()) return;
        ShowPracticeHint();
        FitScreen();
    });
    spectators = gameManager.objectManager->SpectatorCountUpdatedEvent.Subscribe([this](int) {
        if (!object.IsActiveInHierarchy()) return;
        UpdateTitleText();
        ShowWhoStarts();
    });
    sizes = gameManager.screenManager->ScreenResolutionChangedEvent.Subscribe([this](int, int) { FitScreen(); });
}

void WaitingAreaUI::OnEnabled() {
    // What is remembered must match what is on the screen. NO_TIMER goes with the hidden timer
    // group below, and -1 can equal no real count, so the first frame writes the number of
    // players.
    shownSecond = NO_TIMER;
    shownPlayers = shownHumans = -1;
    timerGroup->SetActive(false);
    isRoomCodeVisible = gameManager.playerPrefsManager->GetPrefInt(PlayerPrefKey::ROOM_CODE_VISIBLE) > 0;
    // Must be cleared before ShowWhoStarts, or the start button would stay hidden after an earlier
    // request.
    hasAskedToStart = false;
    FitScreen();
    ShowWhoStarts();
    ShowPracticeHint();
    UpdateTitleText();
    UpdatePrivateRoomCodeText();
}

float WaitingAreaUI::CardHeight() const {
    return card->Rect().Height();
}

void WaitingAreaUI::ShowPracticeHint() {
    practiceHint->SetTranslation(Shared().ShouldPlayersBeKilled() ? "InGame/Instructions/IfYouDieYouRespawn"
                                                                  : "InGame/Instructions/YouCannotDieWhileWaiting");
    // It stands where others speak.
    constexpr int KNOWS_IT_FROM_LEVEL = 3;
    // At level 2 the hint stays for 6 seconds, from level 3 on for 2.
    hintEnd = scene.time.now + (gameManager.metagameManager->GetMetaLevel() < KNOWS_IT_FROM_LEVEL ? 6 : 2);
    practiceHint->object.Parent()->SetActive(true);
}

void WaitingAreaUI::OnFrame() {
    // This only ever hides the hint. If speech cuts it short, it does not return until
    // ShowPracticeHint runs again.
    if (scene.time.now >= hintEnd || IsPlayerSpeaking()) practiceHint->object.Parent()->SetActive(false);
    UpdateTimer();
    UpdateNumberOfPlayers();
}

/// Their bubble needs the place of the hint.
bool WaitingAreaUI::IsPlayerSpeaking() const {
    // Without a local player, or without a panel over their head, the answer is no.
    const PlayerHandler* own = gameManager.localPlayer;
    const MovingObjectUI* panel = own ? gameManager.overheadPanels->FindPanel(own->ServerObjectID()) : nullptr;
    return panel && panel->speech->object.IsActive();
}

void WaitingAreaUI::UpdateTitleText() {
    modeIcon->sprite = scene.sprites.Find(GetIconForRoomMode(gameManager.desiredRoomMode));
    modeName->SetText(gameManager.CurrentModeTitle());
    if (Shared().isPrivateRoom) {
        const int starter = gameManager.gameServerManager->WhoMayStartPrivateMatch();
        // Names the one who is waited for only while no end time is set and somebody else may
        // start. A starter of 0 counts as nobody, and the title then shows whose room it is.
        const bool isOther =
            !Shared().IsModeEndTimeSet() && starter != 0 && starter != gameManager.gameServerManager->LocalPlayerID();
        title->SetText(
            isOther ? Translate(object, "InGame/PrivateRoom/WaitingForStart",
                                {{"playerName", gameManager.GetPlayerNameFromID(starter)}})
                    : Translate(object, "InGame/PrivateRoom/RoomName", {{"creatorName", Shared().privateRoomCreator}}));
        return;
    }
    // Practice is asked first, so its text wins when the game is offline as well.
    const char* text = gameManager.IsPractice()  ? "InGame/PreparingTraining"
                       : gameManager.offlineMode ? "InGame/WarmingUp"
                                                 : "InGame/LookingForPlayers";
    title->SetText(Translate(object, text) + "...");
}

void WaitingAreaUI::UpdateTimer() {
    const bool hasEnd = Shared().IsModeEndTimeSet();
    const float left = Shared().GameEndTime() - gameManager.lastReceivedServerTime;
    // Floor keeps the seconds below zero apart: 4.7 gives 4 and -0.3 gives -1, where a plain cast
    // would give 0. The count stops at ANNOUNCE_WINNERS_AT, however long the start is delayed.
    // With no end set, or one still far off, it is NO_TIMER.
    const int second = hasEnd && left < SHOW_TIMERS_WHEN_LESS_THAN
                           ? std::max(static_cast<int>(std::floor(left)), ANNOUNCE_WINNERS_AT)
                           : NO_TIMER;
    // Stands before the early return, because an end time can be set while the second shown is
    // still NO_TIMER.
    roomCodeGroup->SetActive(Shared().isPrivateRoom && !hasEnd);
    // From here on the code runs once for each new second: 4.7 and 4.2 both give 4, and the later
    // frame stops here.
    if (std::exchange(shownSecond, second) == second) return;
    timerGroup->SetActive(second != NO_TIMER);
    FitScreen();
    UpdateTitleText();  // nobody is waited for any more
    if (second == NO_TIMER) return;
    // The count does not fall below this value, and the return above stops repeats, so the winners
    // are announced once on reaching it.
    if (second == ANNOUNCE_WINNERS_AT) AnnounceWinners();
    const bool isSoon = second < 0;
    startingIn->SetText(Translate(object, isSoon ? "Generic/StartingSoon" : "InGame/StartingIn"));
    centerTimeLeft->object.SetActive(!isSoon);
    if (isSoon) return;
    if (second <= LAST_SECONDS) {
        UIUtility::ShowCountdownTimer(*centerTimeLeft, second);
    } else {
        UIUtility::UpdateCountDownTimer("", *centerTimeLeft, static_cast<float>(second));
    }
}

void WaitingAreaUI::AnnounceWinners() const {
    const auto scores = Shared().sharedLeaderBoardManager->GetSortedScores();
    // The order matters: front may be called only after the list is known not to be empty. A best
    // score of 0 is no win.
    const bool hasWinner = Shared().ShouldLeaderboardBeVisible() && !scores.empty() && scores.front().score > 0;
    if (hasWinner) gameManager.polishManager->ShowWinnerIfNecessary();
}

void WaitingAreaUI::UpdateNumberOfPlayers() {
    const int all = gameManager.metagameManager->GetNumberOfPlayers();
    const int humans = gameManager.metagameManager->GetNumberOfHumanPlayers(true);
    // Both remembered counts must be replaced on every call. Within a single condition, a change
    // in the first would skip the second and leave it stale.
    const bool areAsMany = std::exchange(shownPlayers, all) == all;
    if (std::exchange(shownHumans, humans) == humans && areAsMany) return;
    // With 6 players of whom 4 are human, the text gets 4 players and 2 bots.
    const TokenParameters counts{{"players", std::to_string(humans)}, {"bots", std::to_string(all - humans)}};
    numPlayers->SetText(all > 0 ? Translate(object, "Generic/Players", counts) : std::string());
    if (!Shared().isPrivateRoom) return;
    // Whoever may start can change when people come or go, and both the title and the button
    // depend on it.
    UpdateTitleText();
    ShowWhoStarts();
}

// --- Private rooms ---------------------------------------------------------------------------------------------------

/// By the same rule as the server's.
void WaitingAreaUI::ShowWhoStarts() {
    const GameServerManager& server = *gameManager.gameServerManager;
    const bool mayStart = Shared().isPrivateRoom && server.WhoMayStartPrivateMatch() == server.LocalPlayerID();
    // Offline the player may always start. Once they have asked, the button stays away until the
    // card is enabled again.
    skipButton->object.SetActive(!hasAskedToStart && (gameManager.offlineMode || mayStart));
    FitScreen();
}

/// Where there are no bots a team needs another one.
bool WaitingAreaUI::HasOpponents() const {
    const bool isOneSide = Shared().IsDefenseMode() || gameManager.desiredRoomMode == NetworkRoomMode::DEFENSE;
    // One side against the game, bots to fill up, or teams of one need no check of the teams.
    if (isOneSide || gameManager.gameServerManager->HasPrivateRoomBots() || Shared().teamSize < 2) return true;
    const MetagameManager& players = *gameManager.metagameManager;
    // Counts distinct teams: players in teams 1, 1 and 1 give one side and no opponents, 1, 1 and
    // 2 give two.
    std::set<std::uint16_t> sides;
    for (const auto& [id, name] : players.namesOfPlayersInMatch)
        sides.insert(players.GetTeamIDForPlayer(id));
    return sides.size() > 1;
}

void WaitingAreaUI::UpdatePrivateRoomCodeText() {
    std::string code = Shared().privateRoomCode;
    // Taken as unsigned char, since toupper is undefined for negative values other than EOF.
    std::ranges::transform(code, code.begin(), [](unsigned char letter) { return std::toupper(letter); });
    roomCode->SetText(isRoomCodeVisible ? code : Translate(object, "Lobby/PrivateGame"));
    roomCodeCopyButton->SetActive(isRoomCodeVisible);
    roomCodeCopiedSign->SetActive(false);
}

/// Somebody may look over the player's shoulder.
void WaitingAreaUI::OnRoomCodeClicked() {
    // The choice is not written to the preferences here, so the next OnEnabled goes back to the
    // stored one.
    isRoomCodeVisible = !isRoomCodeVisible;
    UpdatePrivateRoomCodeText();
}

void WaitingAreaUI::OnPrivateRoomCodeCopyButtonClicked() {
    // Copies what the label shows. That is the code only while it is visible, which is why
    // UpdatePrivateRoomCodeText hides the copy button otherwise.
    gameManager.services.device.SetClipboardText(roomCode->GetText());
    UIUtility::DisplayAndFadeTooltip(*roomCodeCopiedSign);
}

void WaitingAreaUI::OnSkipButtonClicked() {
    // Asked before the opponents, so that a player who is alone is told that people are missing,
    // not that the teams are wrong.
    if (Shared().isPrivateRoom && gameManager.metagameManager->GetNumberOfHumanPlayers(false) <= 1) {
        return gameManager.dialogManager->Tell("InGame/PrivateRoom/NotEnoughPlayers/Title",
                                               "InGame/PrivateRoom/NotEnoughPlayers/Body");
    }
    if (Shared().isPrivateRoom && !HasOpponents()) {
        return gameManager.dialogManager->Tell("InGame/PrivateRoom/NoOpponents/Title",
                                               "InGame/PrivateRoom/NoOpponents/Body");
    }
    gameManager.SkipWaitingTime();
    // Set before ShowWhoStarts, which then hides the button, so the request is not sent twice.
    hasAskedToStart = true;
    ShowWhoStarts();
}

}  // namespace zandrel
