/*
 * Shows short-lived words during a match, each driven in its own way. Network events start the win
 * countdown and admin notices, which OnFrame takes away once their scene time is over. Time syncs
 * drive the large number for the last seconds. OnFrame also looks for a player waiting to respawn
 * and rewrites that line only when the words or the whole seconds change.
 */
#include "client/hud/MatchNotices.h"

#include <cmath>
#include <utility>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/ScreenManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/hud/MatchClock.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/UIManager.h"
#include "client/ui/UIUtility.h"
#include "core/Rounding.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

void MatchNotices::OnCreated() {
    Build();
    ClientNetworkManager& network = *gameManager.networkManager;
    // The number is otherwise updated only by time syncs, so without this an old one could linger
    // in the new state until the next sync.
    gameManager.uiManager->UIStateChangedEvent.Add(
        [this](UIState, UIState) { centerTimeLeftText->object.SetActive(false); });
    gameManager.SyncTimeEvent.Add([this](float now, float end) { ShowLastSeconds(now, end); });
    network.ShowAdminTextEvent.Add([this](const std::string& message) { ShowAdminText(message); });
    // Player 0 means that nobody is about to win any more.
    network.WinConditionTimerUpdatedEvent.Add(
        [this](std::uint16_t playerID) { playerID == 0 ? HideCountdownText() : ShowCountdownText(playerID); });
}

bool MatchNotices::IsShownIn(UIState state) const {
    return state == UIState::PLAYING || state == UIState::DEATH || state == UIState::WAITING_AREA;
}

void MatchNotices::OnFrame() {
    HideWhenOver(countdown);
    HideWhenOver(admin);
    const Absence absence = FindAbsence();
    // Compares the words by pointer, not by letters. That is enough, as each id comes from a
    // single literal in FindAbsence. Build hides the text, which matches the empty absence this
    // starts with.
    if (std::exchange(shownAbsence, absence) == absence) return;
    respawnText->object.SetActive(absence.words != nullptr);
    // Has to come before Translate, which would otherwise be given a null id.
    if (!absence.words) return;
    const std::string words = Translate(object, absence.words) + ": ";
    UIUtility::UpdateCountDownTimer(words, *respawnText, static_cast<float>(absence.secondsLeft));
}

// --- For a few seconds ----------------------------------------------------------------------------------------------

void MatchNotices::Show(Notice& notice, const std::string& message, double seconds) {
    notice.text->SetText(message);
    notice.text->object.SetActive(true);
    // A message that arrives while an older one is shown replaces it and starts the time afresh.
    notice.end = scene.time.now + seconds;
}

void MatchNotices::HideWhenOver(const Notice& notice) const {
    if (notice.text->object.IsActive() && scene.time.now >= notice.end) notice.text->object.SetActive(false);
}

void MatchNotices::ShowCountdownText(int playerID) {
    const std::string name = gameManager.GetPlayerNameFromID(playerID);
    Show(countdown, Translate(object, "InGame/WinCountdown", {{"playerName", name}}), 3);
}

void MatchNotices::HideCountdownText() {
    // The end time may stay as it is, since HideWhenOver looks only at active texts.
    countdown.text->object.SetActive(false);
}

void MatchNotices::ShowAdminText(const std::string& message) {
    Show(admin, message, 5);
}

// --- The last seconds -----------------------------------------------------------------------------------------------

void MatchNotices::ShowLastSeconds(float now, float countdownEnd) {
    constexpr float LAST = 10;
    constexpr float ABOVE_THE_PLAYER = 40;  // on a phone, where the view is low
    constexpr float LARGE = 54;
    const std::optional<float> left = SecondsLeftInMatch(Shared(), now, countdownEnd);
    // A win countdown is shown at full length, the regular end only from 10 seconds on: 10.4 left
    // shows nothing, 9.6 shows 10.
    const bool isCounted = left && (countdownEnd > 0 || *left <= LAST);
    if (!isCounted) {
        centerTimeLeftText->object.SetActive(false);
    } else if (countdownEnd <= 0 || now < countdownEnd) {
        centerTimeLeftText->style.size = gameManager.screenManager->IsScreenSmall() ? ABOVE_THE_PLAYER : LARGE;
        UIUtility::ShowCountdownTimer(*centerTimeLeftText, RoundHalfToEven(*left));
    }
}

// --- Who is back soon -----------------------------------------------------------------------------------------------

MatchNotices::Absence MatchNotices::AbsenceOf(const char* words, float timeWhenBack) const {
    // Rounded up, so 2.2 seconds are announced as 3 and a wait that still runs never reads 0.
    return {words, static_cast<int>(std::ceil(timeWhenBack - gameManager.smoothLocalServerTime))};
}

MatchNotices::Absence MatchNotices::FindAbsence() const {
    constexpr int NO_TEAM = SharedGameManager::NO_TEAM_ID;
    const PlayerHandler* own = gameManager.localPlayer;
    if (!own) return {};
    const SharedPlayerComponent& self = *own->sharedPlayerComponent;
    // The player's own return comes before that of a teammate, and is told in every mode.
    if (self.playerState == PlayerState::WAITING_RESPAWN) return AbsenceOf("InGame/BackIn", self.timeWhenWillSpawn);
    // Teammates are announced only in small teams: not between red and blue, nor for a player
    // without a team.
    if (Shared().HasRedAndBlueTeams() || self.teamID == NO_TEAM) return {};
    for (const auto& [id, player] : gameManager.allPlayersObjectIds) {
        const SharedPlayerComponent& other = *player->sharedPlayerComponent;
        if (player != own && other.playerState == PlayerState::WAITING_RESPAWN && other.teamID == self.teamID) {
            // The first waiting teammate in the order of the map is taken, not the one who is back
            // soonest.
            return AbsenceOf("InGame/TeammateBackIn", other.timeWhenWillSpawn);
        }
    }
    return {};
}

}  // namespace zandrel
