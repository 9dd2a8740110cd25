#pragma once

#include "simulation/runtime/ServerManager.h"

namespace zandrel {

class PlayerComponent;
struct SetGameModeAndGameStateEvent;

/// The room in which a match is played: until when people are let in, who may start it, and how long it may last.
class MatchRoom : public ServerManager {
public:
    using ServerManager::ServerManager;

    void ResetState() { progress = {}; }
    void OneSecondUpdate();

    /// Nobody finds a closed room.
    void SetClosed(bool closed);
    bool IsClosed() const { return progress.isClosed; }
    /// How many people there is room for, those who only watch included.
    int Capacity() const;
    /// How many can play the mode of this room.
    int NumPlaces() const;
    /// How many seconds before play begins.
    float GetCloseRoomTime() const;

    /// Many people wait less.
    void AdjustWaitingTimeIfNecessary();
    void ProcessClientAdminSetGameModeAndGameStateEvent(const SetGameModeAndGameStateEvent& event,
                                                        PlayerComponent& sender);

    void SetLastPlayerActiveTime();
    /// True when the room is ending and the tick does nothing more.
    bool GameDurationUpdate();

private:
    struct Progress {
        bool isClosed = false;
        int numWaitTimeAdjustments = 0;
        float lastPlayerActiveTime = 0;
        float delayedCleanUpTime = 0;  // above 0 while a clean-up is pending
    };

    bool ShouldClose() const;
    void EnsureBotsAndTellPlayers();
    void TellPlayersOfEndTime();
    void StartForOnlyPlayer(int numBots);
    bool MayStart(int actorNumber) const;
    void StartForCreator();
    void ChangeForAdministrator(const SetGameModeAndGameStateEvent& event);
    float GetLongestWait() const;
    void EndRoomAtLimit(bool isPrivateWaiting, float elapsed, float limit);

    Progress progress;
};

}  // namespace zandrel
