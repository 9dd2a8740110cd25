/*
 * Steers a room around its match: when newcomers are shut out, how long people wait, who may
 * start, and when the room has to end. OneSecondUpdate and GameDurationUpdate make the recurring
 * checks, while requests from clients come in through a handler that sorts them by the sender's
 * rights. All of this compares against the server's time, and progress keeps what must last
 * between calls, such as the closed flag, the last activity and a pending clean-up. Whoever moves
 * the end time tells the players afterwards.
 */
#include "simulation/match/MatchRoom.h"

#include <algorithm>

#include "core/LoggerBase.h"
#include "protocol/events/DisconnectPlayerEvent.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/match/ModeRules.h"
#include "rules/match/RoomModes.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/ZandrelServerHostInterface.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/bots/ServerAIPlayerManager.h"
#include "simulation/match/MatchReports.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

// --- Who may come in -----------------------------------------------------------------------------------------------

void MatchRoom::OneSecondUpdate() {
    constexpr float SECONDS_BETWEEN_BOT_CHECKS = 5;
    // Ends the checks for a closed room, so it is closed only once from here and gets no more bots
    // from this update.
    if (IsClosed()) return;
    if (ShouldClose()) return SetClosed(true);
    // The time is kept by the bot manager, not here. With a last check at 100 the next one comes
    // when the server's time has passed 105.
    const float lastBotCheck = zandrelManager.aiPlayerManager->lastEnsureCorrectNumberOfAIPlayersTime;
    if (Shared().currentGameState == NetworkGameState::WAITING_FOR_PLAYERS &&
        zandrelManager.networkRoomMode == NetworkRoomMode::ROYALE_MODE &&
        zandrelManager.serverTime - lastBotCheck > SECONDS_BETWEEN_BOT_CHECKS) {
        EnsureBotsAndTellPlayers();
    }
}

// The ending screen closes the room in any case, a running match only if nobody may drop in. A
// waiting room closes shortly before its end time, provided that one is set and the coming match
// will not take latecomers.
bool MatchRoom::ShouldClose() const {
    const SharedGameManager& shared = Shared();
    if (shared.currentGameState == NetworkGameState::ENDING_SCREEN) return true;
    if (shared.currentGameState == NetworkGameState::PLAYING) return !shared.CanPlayersDropIn();
    return shared.currentGameState == NetworkGameState::WAITING_FOR_PLAYERS && shared.IsModeEndTimeSet() &&
           !shared.CanPlayersDropIn(NetworkGameState::PLAYING) &&
           zandrelManager.serverTime > shared.modeEndTime - GetCloseRoomTime();
}

float MatchRoom::GetCloseRoomTime() const {
    // With an end time of 60, a room without teams closes after 55 and one with teams after 45.
    return Shared().teamSize < 2 ? 5 : 15;
}

void MatchRoom::SetClosed(bool closed) {
    const SharedGameManager& shared = Shared();
    progress.isClosed = closed;
    // Closing hides the room but does not lock it, since open stays true. A private room is hidden
    // in both cases.
    zandrelManager.host.SetRoomProperties({.mode = zandrelManager.networkRoomMode,
                                           .teamSize = shared.teamSize,
                                           .visible = !closed && !shared.isPrivateRoom,
                                           .open = true,
                                           .maxPlayers = Capacity(),
                                           .stageID = shared.stageId,
                                           .isPrivate = shared.isPrivateRoom});
    zandrelManager.matchReports->LogGameEvent("room_event", "room_close");
}

int MatchRoom::Capacity() const {
    // A private room also counts places for spectators, others only those of players.
    return Shared().isPrivateRoom ? SharedGameManager::MAX_PLAYERS_PER_ROOM_WITH_SPECTATORS : NumPlaces();
}

// The waiting game before the match may have room for more.
int MatchRoom::NumPlaces() const {
    const int toPlay = RulesOf(RoomModeOf(zandrelManager.networkRoomMode).gameMode).maxPlayers;
    // The smaller number holds: if the match takes 20 and the waiting game 30, only 20 places are
    // offered.
    return std::min(toPlay, Shared().MaxPlayersInRoom());
}

void MatchRoom::EnsureBotsAndTellPlayers() {
    // When the bot manager returns 0, the scores are not sent again.
    if (zandrelManager.aiPlayerManager->EnsureCorrectNumberOfAIPlayers() == 0) return;
    zandrelManager.networkManager->SendAllLeaderBoardScoresToPlayers();
}

// --- The waiting time ----------------------------------------------------------------------------------------------

void MatchRoom::AdjustWaitingTimeIfNecessary() {
    const SharedGameManager& shared = Shared();
    // Without an end time there is nothing to shorten.
    if (shared.currentGameState != NetworkGameState::WAITING_FOR_PLAYERS || !shared.IsModeEndTimeSet()) return;
    const float remaining = shared.modeEndTime - zandrelManager.serverTime;
    const int numHumans = zandrelManager.GetCountOfHumanPlayers();
    const int firstThreshold = shared.currentGameMode == NetworkGameMode::WAITING_RVB ? 6 : 5;
    constexpr int SECOND_THRESHOLD = 10;
    // Shortens the wait by the given seconds but leaves at least that many. A cut of 30 turns 70
    // remaining seconds into 40, and 50 into 30, because max(20, 30) is 30.
    const auto cut = [&](float seconds) {
        ++progress.numWaitTimeAdjustments;
        zandrelManager.SetModeEndTime(zandrelManager.serverTime + std::max(remaining - seconds, seconds));
        TellPlayersOfEndTime();
    };
    // The counter lets each cut happen once and the second only after the first. SetModeEndTime
    // alone would not prevent a repetition, as the same people are still there at the next call.
    if (remaining >= 30 && numHumans >= firstThreshold && progress.numWaitTimeAdjustments == 0) cut(30);
    if (remaining >= 15 && numHumans >= SECOND_THRESHOLD && progress.numWaitTimeAdjustments == 1) cut(15);
}

// The event is built from the current state, so a new end time must be set before this is called.
void MatchRoom::TellPlayersOfEndTime() {
    zandrelManager.networkManager->SendEventToAllPlayers(zandrelManager.GetCurrentChangeGameStateEvent());
}

// --- Requests to start ---------------------------------------------------------------------------------------------

void MatchRoom::ProcessClientAdminSetGameModeAndGameStateEvent(const SetGameModeAndGameStateEvent& event,
                                                               PlayerComponent& sender) {
    // The event before this one may have ended it all.
    if (Shared().currentGameState == NetworkGameState::UNINITIALIZED) return;
    const bool wantsToStart = event.networkGameState == NetworkGameState::PLAYING &&
                              Shared().currentGameState == NetworkGameState::WAITING_FOR_PLAYERS;
    // Offline play counts as being alone whatever the number of people.
    const bool isAlone = zandrelManager.settings.offlineMode || zandrelManager.GetCountOfHumanPlayers() == 1;
    if (wantsToStart && sender.actorNumber == 1 && isAlone) StartForOnlyPlayer(event.numPlayers);
    if (wantsToStart && Shared().isPrivateRoom && MayStart(sender.actorNumber)) {
        return StartForCreator();
    }
    // Whatever was not a permitted start of a private room gets here, and without the
    // administrator flag it has no further effect.
    if (sender.sharedPlayerComponent->sharedPlayerData.isAdmin) ChangeForAdministrator(event);
}

void MatchRoom::StartForOnlyPlayer(int numBots) {
    // Zero leaves the number of bots as it is. Another number must be set before
    // EnsureBotsAndTellPlayers, which fills the room by it.
    if (numBots != 0) zandrelManager.aiPlayerManager->SetNumberOfBots(numBots);
    // Ends the wait by moving its end to the present instead of changing the state here.
    zandrelManager.SetModeEndTime(zandrelManager.serverTime);
    EnsureBotsAndTellPlayers();
}

bool MatchRoom::MayStart(int actorNumber) const {
    std::vector<int> people;
    int owner = 0;
    for (const auto& [number, player] : zandrelManager.playerComponents) {
        // Bots and spectators cannot be candidates. If the creator only watches or has left, owner
        // stays 0 and WhoMayStart decides from the remaining people.
        if (player->isServerAIPlayer || player->sharedPlayerComponent->IsSpectator()) continue;
        people.push_back(number);
        if (zandrelManager.IsPrivateRoomCreator(number)) owner = number;
    }
    return WhoMayStart(owner, people) == actorNumber;
}

void MatchRoom::StartForCreator() {
    // In a room with a configured mode the start is only announced, and whoever listens carries it
    // out. Other rooms get a new end time instead.
    if (zandrelManager.roomMode) {
        zandrelManager.PlayerSetGameState.Raise(NetworkGameState::PLAYING);
    } else {
        // Always five seconds longer than the configured grace period: a period of 10 gives a
        // delay of 15.
        const float delay = Data().endGameGracePeriodForMatchResult + 5;
        Log().Warn(
            "ZandrelManager.ProcessClientAdminSetGameModeAndGameStateEvent room creator has started the private game, "
            "closing in {0} seconds",
            delay);
        zandrelManager.SetModeEndTime(zandrelManager.serverTime + delay);
    }
    SetClosed(true);
    // Comes after the end time has been moved, so that clients receive the new one.
    TellPlayersOfEndTime();
}

void MatchRoom::ChangeForAdministrator(const SetGameModeAndGameStateEvent& event) {
    const bool isSameWaiting = event.networkGameState == NetworkGameState::WAITING_FOR_PLAYERS &&
                               Shared().currentGameState == NetworkGameState::WAITING_FOR_PLAYERS;
    if (isSameWaiting) return;  // clients would keep the old map
    zandrelManager.ChangeGameModeAndGameStateImmediately(event.networkGameMode, event.networkGameState,
                                                         event.numPlayers, true);
    // Only a change to PLAYING touches the closed flag; other states keep it.
    if (event.networkGameState != NetworkGameState::PLAYING) return;
    // Asked after the change, because the answer has to be that of the new mode. This can also
    // open a closed room again.
    const bool shouldBeClosed = !Shared().CanPlayersDropIn();
    // SetClosed sends the room's properties and logs an event on each call, so it is skipped when
    // nothing would change.
    if (shouldBeClosed != IsClosed()) SetClosed(shouldBeClosed);
}

// --- Limits --------------------------------------------------------------------------------------------------------

void MatchRoom::SetLastPlayerActiveTime() {
    // Lengthens the wait of a private room, as GetLongestWait counts from this time.
    progress.lastPlayerActiveTime = zandrelManager.serverTime;
}

// Returns true once the room is at its end, both when the limit has just been reached and while
// the clean-up is pending. False means that the game goes on.
bool MatchRoom::GameDurationUpdate() {
    const SharedGameManager& shared = Shared();
    const float now = zandrelManager.serverTime;
    // A positive time marks a room that waits for its clean-up. It is cleaned up early if no
    // people are left.
    if (progress.delayedCleanUpTime > 0) {
        if (zandrelManager.GetCountOfHumanPlayers() == 0 || now > progress.delayedCleanUpTime) {
            // Cleared first, so that the clean-up is not started a second time.
            progress.delayedCleanUpTime = 0;
            zandrelManager.CleanUp();
        }
        return true;
    }
    if (shared.IsTutorialMode()) return false;
    const bool isPrivateWaiting =
        shared.isPrivateRoom && shared.currentGameState == NetworkGameState::WAITING_FOR_PLAYERS;
    // A private room is measured from the start of its current mode, others by the server's whole
    // time. At time 900 with a mode begun at 600, that is 300 and 900.
    const float elapsed = shared.isPrivateRoom ? now - shared.modeStartTime : now;
    const float limit = isPrivateWaiting ? GetLongestWait() : GameData::maximumGameDuration;
    if (elapsed <= limit) return false;
    EndRoomAtLimit(isPrivateWaiting, elapsed, limit);
    return true;
}

// A private room waits as long as somebody in it is active, within reason.
float MatchRoom::GetLongestWait() const {
    const float lastActivity = progress.lastPlayerActiveTime - Shared().modeStartTime;
    // Zero or less means that nobody has been active since this mode began, so the shortest wait
    // applies.
    if (lastActivity <= 0) return GameData::privateRoomWaitingAreaDurationMin;
    // Suppose a minimum of 300, an extension of 120 and a maximum of 900. Activity at 400 then
    // allows 520, activity at 100 gives 220 and is raised to 300, and activity at 850 gives 970
    // and is lowered to 900. The minimum must not exceed the maximum, as std::clamp requires.
    return std::clamp(lastActivity + GameData::privateRoomWaitingAreaExtensionTime,
                      GameData::privateRoomWaitingAreaDurationMin, GameData::privateRoomWaitingAreaDurationMax);
}

// Only begins the end: players are told and the room is closed, while the clean-up is left to a
// later GameDurationUpdate.
void MatchRoom::EndRoomAtLimit(bool isPrivateWaiting, float elapsed, float limit) {
    constexpr float SECONDS_UNTIL_CLEAN_UP = 5;
    const std::size_t numPlayers = zandrelManager.playerComponents.Size();
    if (isPrivateWaiting) {
        Log().Info(
            "ZandrelManager GameManagerUpdate() maximum private room waiting area duration reached. Ending Game. "
            "timeElapsed: {0} playercount: {1} maximumDuration: {2} timeElapsedSinceLastPlayerActivity: {3}",
            elapsed, numPlayers, limit, zandrelManager.serverTime - progress.lastPlayerActiveTime);
    } else {
        Log().Error(
            "ZandrelManager GameManagerUpdate() maximum Game Duration reached. Ending Game. timeElapsed: {0} "
            "playercount: {1}",
            elapsed, numPlayers);
    }
    // Before anybody goes: nobody has left early, and who does not answer any more has played, too.
    zandrelManager.matchReports->SendAllPlayerMatchResultsIfNecessary();
    // The reason tells clients whether an idle private room or the general time limit ended the
    // game.
    zandrelManager.networkManager->SendEventToAllPlayers(DisconnectPlayerEvent{
        isPrivateWaiting ? DisconnectReason::PrivateRoomInactivity : DisconnectReason::MaxGameDuration});
    ++zandrelManager.fixedTimeSteps;  // so that the event leaves before the room goes
    zandrelManager.networkManager->SendUpdatesToPlayers();
    SetClosed(true);
    // Leaves a few seconds for the event to arrive. From now on GameDurationUpdate takes its first
    // branch and does not reach the limit check again, so this method runs once.
    progress.delayedCleanUpTime = zandrelManager.serverTime + SECONDS_UNTIL_CLEAN_UP;
}

}  // namespace zandrel
