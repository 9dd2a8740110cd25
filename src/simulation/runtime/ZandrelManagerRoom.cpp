// The life of the room around the match: who may come in, who may start it, and how long it may last.

#include <algorithm>

#include "core/LoggerBase.h"
#include "protocol/events/DisconnectPlayerEvent.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/ZandrelServerHostInterface.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/bots/ServerAIPlayerManager.h"
#include "simulation/match/MatchReports.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

namespace {

// How long the room lingers after the disconnect event. GameDurationUpdate cuts this short once no
// human is left.
constexpr float SECONDS_UNTIL_CLEAN_UP = 5;

}  // namespace

// Seconds, by team size: 5 when teamSize is below 2, otherwise 15.
float ZandrelManager::GetCloseRoomTime() const {
    return sharedGameManager->teamSize < 2 ? 5 : 15;
}

// Sends the host a full set of room properties. Closing takes the room out of sight but leaves it
// open, and passing false makes a public room visible again. A private room is never visible,
// whatever is passed.
void ZandrelManager::CloseRoom(bool closed) {
    const SharedGameManager& shared = *sharedGameManager;
    // Remembered so that ChangeForAdministrator can tell whether the room already is in the wanted
    // state.
    closedRoomBeforePlaying = closed;
    host.SetRoomProperties({.mode = networkRoomMode,
                            .teamSize = shared.teamSize,
                            .visible = !closed && !shared.isPrivateRoom,
                            .open = true,
                            .maxPlayers = shared.isPrivateRoom ? SharedGameManager::MAX_PLAYERS_PER_ROOM_WITH_SPECTATORS
                                                               : shared.MaxPlayersInRoom(),
                            .stageID = shared.stageId,
                            .isPrivate = shared.isPrivateRoom});
    matchReports->LogGameEvent("room_event", "room_close");
}

// --- The waiting time ----------------------------------------------------------------------------------------------

void ZandrelManager::AdjustWaitingAreaTimeIfNecesary() {
    // Shortens the wait when enough humans have come. The counter puts the cuts in order: the
    // first needs it at 0, the second at 1, and each cut raises it, so neither is repeated while
    // the counter stands.
    const SharedGameManager& shared = *sharedGameManager;
    if (shared.currentGameState != NetworkGameState::WAITING_FOR_PLAYERS || !shared.IsModeEndTimeSet()) return;
    const float remaining = shared.modeEndTime - serverTime;
    const int numHumans = GetCountOfHumanPlayers();
    const int firstThreshold = shared.currentGameMode == NetworkGameMode::WAITING_RVB ? 6 : 5;
    constexpr int SECOND_THRESHOLD = 10;
    // Takes the given seconds off the remaining time, but leaves at least that many. With 70
    // seconds left, cut(30) leaves 40; with 45 left it leaves 30, not 15. Players are told after
    // the new end time is set.
    const auto cut = [&](float seconds) {
        ++numWaitTimeAdjustments;
        SetModeEndTime(serverTime + std::max(remaining - seconds, seconds));
        AdjustWaitingTimeForAllPlayers();
    };
    if (remaining >= 30 && numHumans >= firstThreshold && numWaitTimeAdjustments == 0) cut(30);
    if (remaining >= 15 && numHumans >= SECOND_THRESHOLD && numWaitTimeAdjustments == 1) cut(15);
}

// Sends the current state again, so it has to be called after the end time has been changed, not
// before.
void ZandrelManager::AdjustWaitingTimeForAllPlayers() {
    networkManager->SendEventToAllPlayers(GetCurrentChangeGameStateEvent());
}

// --- Requests to start ---------------------------------------------------------------------------------------------

void ZandrelManager::ProcessClientAdminSetGameModeAndGameStateEvent(const SetGameModeAndGameStateEvent& event,
                                                                    PlayerComponent& sender) {
    const SharedGameManager& shared = *sharedGameManager;
    // Worked out once, before any of the branches below can change the game state that it depends
    // on.
    const bool wantsToStart = event.networkGameState == NetworkGameState::PLAYING &&
                              shared.currentGameState == NetworkGameState::WAITING_FOR_PLAYERS;
    const bool isAlone = settings.offlineMode || GetCountOfHumanPlayers() == 1;
    // In this request numPlayers is used as the number of bots. There is no return here, so the
    // checks below still run.
    if (wantsToStart && sender.actorNumber == 1 && isAlone) StartForOnlyPlayer(event.numPlayers);
    // The creator of a private room needs no administrator rights to start it. The return keeps
    // the administrator's change from being applied on top.
    if (wantsToStart && shared.isPrivateRoom && IsPrivateRoomCreator(sender.actorNumber)) {
        return StartForCreator();
    }
    if (sender.sharedPlayerComponent->sharedPlayerData.isAdmin) ChangeForAdministrator(event);
}

// Bots may fill the places that humans leave free: with room for 20 and 18 humans, a request for 5
// gives 2. The lower bound of 0 on the free places matters, because std::clamp requires that its
// upper limit is not below its lower one.
void ZandrelManager::SetNumberOfBots(int numBots) {
    const int room = std::max(sharedGameManager->MaxPlayersInRoom() - GetCountOfHumanPlayers(), 0);
    sharedGameManager->roomProperties.numBots = static_cast<std::uint16_t>(std::clamp(numBots, 0, room));
}

// Zero bots means no wish, and leaves the number set earlier as it is. Moving the end of the
// waiting time to now is what makes the wait run out.
void ZandrelManager::StartForOnlyPlayer(int numBots) {
    if (numBots != 0) SetNumberOfBots(numBots);
    SetModeEndTime(serverTime);
    EnsureBotsAndTellPlayers();
}

// In room mode the start is handed to whoever listens to PlayerSetGameState. Otherwise the waiting
// time is set to end after the grace period for results plus 5 seconds, so a grace period of 3
// would give 8. Either way the room is then hidden and the players get the current state last,
// after the end time has moved.
void ZandrelManager::StartForCreator() {
    if (roomMode) {
        PlayerSetGameState.Raise(NetworkGameState::PLAYING);
    } else {
        const float delay = sharedGameManager->gameData->endGameGracePeriodForMatchResult + 5;
        Log().Warn(
            "ZandrelManager.ProcessClientAdminSetGameModeAndGameStateEvent room creator has started the private game, "
            "closing in {0} seconds",
            delay);
        SetModeEndTime(serverTime + delay);
    }
    CloseRoom(true);
    AdjustWaitingTimeForAllPlayers();
}

// Changes mode and state at once, without the waiting time. The room is touched only if play
// begins, and then just when its visibility has to change: it stays open to newcomers if the mode
// lets players drop in.
void ZandrelManager::ChangeForAdministrator(const SetGameModeAndGameStateEvent& event) {
    const bool isSameWaiting = event.networkGameState == NetworkGameState::WAITING_FOR_PLAYERS &&
                               sharedGameManager->currentGameState == NetworkGameState::WAITING_FOR_PLAYERS;
    if (isSameWaiting) return;  // clients would keep the old map
    ChangeGameModeAndGameStateImmediately(event.networkGameMode, event.networkGameState, event.numPlayers, true);
    if (event.networkGameState != NetworkGameState::PLAYING) return;
    const bool shouldBeClosed = !sharedGameManager->CanPlayersDropIn();
    if (shouldBeClosed != closedRoomBeforePlaying) CloseRoom(shouldBeClosed);
}

// --- Limits --------------------------------------------------------------------------------------------------------

bool ZandrelManager::GameDurationUpdate() {
    // Returns true when the room has reached its limit, and also while it waits for the clean-up
    // that follows. False means that the match may go on.
    const SharedGameManager& shared = *sharedGameManager;
    // A positive time doubles as the mark that the end has been announced, so EndRoomAtLimit is
    // not run again during the wait.
    if (delayedCleanUpTime > 0) {
        if (GetCountOfHumanPlayers() == 0 || serverTime > delayedCleanUpTime) {
            // Reset before CleanUp, so that this timer does not fire a second time.
            delayedCleanUpTime = 0;
            CleanUp();
        }
        return true;
    }
    if (shared.IsTutorialMode()) return false;
    const bool isPrivateWaiting =
        shared.isPrivateRoom && shared.currentGameState == NetworkGameState::WAITING_FOR_PLAYERS;
    // A private room is measured from the start of its current mode, so its waiting area and its
    // match each get a full allowance. Other rooms are measured by the server time itself.
    const float elapsed = shared.isPrivateRoom ? serverTime - shared.modeStartTime : serverTime;
    float limit = GameData::maximumGameDuration;
    if (isPrivateWaiting) {
        limit = GameData::privateRoomWaitingAreaDurationMin;
        // Past the minimum, a waiting room lives on if somebody was active in this mode. With a
        // minimum of 600, an extension of 300 and a maximum of 1200, activity at second 500 moves
        // the limit to 800, and activity at second 1000 moves it to 1200, not 1300. Without
        // activity the minimum stands.
        if (elapsed > limit && lastPlayerActiveTime > shared.modeStartTime) {
            limit =
                std::min(lastPlayerActiveTime - shared.modeStartTime + GameData::privateRoomWaitingAreaExtensionTime,
                         GameData::privateRoomWaitingAreaDurationMax);
        }
    }
    if (elapsed <= limit) return false;
    EndRoomAtLimit(isPrivateWaiting, elapsed, limit);
    return true;
}

// Tells the players why they have to go, hides the room and arms the clean-up. It does not clean
// up itself: the later calls of GameDurationUpdate do that.
void ZandrelManager::EndRoomAtLimit(bool isPrivateWaiting, float elapsed, float limit) {
    if (isPrivateWaiting) {
        Log().Info(
            "ZandrelManager GameManagerUpdate() maximum private room waiting area duration reached. Ending Game. "
            "timeElapsed: {0} playercount: {1} maximumDuration: {2} timeElapsedSinceLastPlayerActivity: {3}",
            elapsed, playerComponents.Size(), limit, serverTime - lastPlayerActiveTime);
    } else {
        Log().Error(
            "ZandrelManager GameManagerUpdate() maximum Game Duration reached. Ending Game. timeElapsed: {0} "
            "playercount: {1}",
            elapsed, playerComponents.Size());
    }
    networkManager->SendEventToAllPlayers(DisconnectPlayerEvent{
        isPrivateWaiting ? DisconnectReason::PrivateRoomInactivity : DisconnectReason::MaxGameDuration});
    ++fixedTimeSteps;  // so that the event leaves before the room goes
    // Sent by hand, because the event would otherwise wait for the next regular update.
    networkManager->SendUpdatesToPlayers();
    CloseRoom(true);
    // At server time 3600 this gives 3605. This value also switches GameDurationUpdate to its
    // waiting branch.
    delayedCleanUpTime = serverTime + SECONDS_UNTIL_CLEAN_UP;
}

}  // namespace zandrel
