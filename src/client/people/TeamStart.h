#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/app/GameState.h"
#include "client/metagame/ModeInformation.h"
#include "client/people/AllianceMemberInformation.h"
#include "core/Signal.h"

namespace zandrel {

struct AllianceDoc;

/// What the play button does at present.
enum class PlayReadyButtonState { UNINITIALIZED = 0, PLAY = 1, NOT_READY = 2, READY = 3 };

/// Lets a team go into its next match together: everybody declares to be ready, the owner finds a room, and the others
/// follow there.
class TeamStart final : public ClientManagerBehaviour {
public:
    void OnCreated() override;
    void OnFrame() override;

    /// Alone it begins a match; in a team it says that the player is ready, or takes that back. Whoever goes ahead does
    /// not wait for the others, who follow.
    void OnPlayReadyButtonHit(bool goesAhead = false);
    void SetPlayReadyState(PlayReadyState newState);
    PlayReadyButtonState GetPlayReadyButtonState() const;
    /// True, and the player is told, while they have said that they are ready: nothing may be changed then.
    bool WarnAboutReadyState();
    /// Where the match that begins is played; empty for one that is still to be found.
    std::string GetRoom() const;
    /// What the team plays is shown at home, unless the player has chosen a private room.
    void FollowOwner();
    /// The name of somebody for whom the team has to wait; empty for none.
    std::string FindFightingTeammate() const;
    /// Of the team, the player among them. Nobody waits for who is away.
    int CountPresent() const;
    /// For the chosen mode. `whenRead` is for who pressed "OK".
    void TellThatTeamIsTooLarge(std::function<void()> whenRead = {}) const;
    /// Most of the team waits for this player.
    bool IsWaitedFor() const;

    PlayReadyState GetPlayReadyState() const { return team.playReadyState; }
    /// Ready or not, alone or in a team.
    Signal<> PlayReadyStateChangedEvent;

private:
    /// Where somebody of the team is without this player, who may have come late or lost the line: a private room, or a
    /// match that lets them in again. Empty for none.
    std::string FindRoomOfTeam() const;
    void GoWhereTheOthersAre();

    /// What holds for one team alone. Each team begins with a new one.
    struct OfOneTeam {
        PlayReadyState playReadyState = PlayReadyState::NOT_READY;
        std::set<std::string> members;  // among whom the player is ready
        ModeInformation readyMode;      // for which they are
        ModeInformation toldMode;       // to the player's team
        ModeInformation ownersMode;     // as it was heard
        std::string room;               // where the others are, while the player goes there
        /// Until when the player waits to hear of the owner's room; 0 while they do not.
        double waitsUntil = 0;
    };

    void OnTeamEnded();
    void OnTeamChanged(const AllianceDoc* doc);
    void OnTeamTooLarge();
    void OnGameStateChanged(GameState state);
    void OnTeammateChanged(const AllianceMemberInformation& information);
    void OnLobbyDataReceived(const DataWrapper& data);
    void OnAllTeammatesReady();
    void TellChoice();
    void SendToldMode() const;
    void ConnectWithTeam(const std::string& room);
    void StopWaiting();

    OfOneTeam team;
    /// What the owner of a team has chosen ends with it, in the next lobby.
    bool hasOwnersMode = false;
    std::vector<Subscription> subscriptions;
};

}  // namespace zandrel
