// Whom a player watches who does not play.

#include <algorithm>
#include <utility>

#include "core/LoggerBase.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/bots/ServerPlayerAIComponent.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

// Decides whom a player watches when it is not playing itself, with followPlayerID as the shared
// state: its own number means it looks at itself, and 0 means nobody. After a death the two Ensure
// methods run in turn, first for the dead player and then for teammates who were watching it. The
// FollowNext methods let a watcher step through a list, and LeavePlay is the common way out of the
// match for spectators and demo mode.
bool IsLive(const PlayerComponent* player) {
    return player && player->sharedPlayerComponent->IsAliveOrSpawningOrChoosingSpawnOrRespawning();
}

}  // namespace

// The live teammate that is followed already, else the last live one; 0 when none lives.
int PlayerComponent::FindLiveTeammateToFollow() const {
    const std::vector<PlayerComponent*>* team =
        Zandrel().serverTeamManager->GetPlayersOnTeam(objectNetworkHandler->teamID);
    int found = 0;
    if (!team) return found;
    for (const PlayerComponent* member : *team) {
        if (!IsLive(member)) continue;
        found = member->actorNumber;
        if (found == followPlayerID) break;
    }
    return found;
}

// Prefers a living teammate; if the team has none, the killer, and if that one is gone too, a
// random living player. A player that watches itself is left alone, so callers that want a new
// choice must clear followPlayerID first.
void PlayerComponent::EnsureFollowLiveTeammateKillerOrValidPlayer() {
    if (followPlayerID == actorNumber) return;
    if (Zandrel().serverTeamManager->CountPlayersAliveInTeam(*this) < 1) {
        followPlayerID =
            IsLive(Zandrel().GetPlayerComponent(lastKillerID)) ? lastKillerID : Zandrel().FindRandomAlivePlayer();
    } else if (objectNetworkHandler->teamID == SharedGameManager::NO_TEAM_ID) {
        followPlayerID = Zandrel().FindRandomAlivePlayer();
    } else {
        followPlayerID = FindLiveTeammateToFollow();
        if (followPlayerID != 0) return;
        // The count above found somebody alive, so an empty result here contradicts it and is
        // logged.
        Log().Error(
            "PlayerComponent EnsureFollowLiveTeammateKillerOrValidPlayer could not find live player when there should "
            "be!");
    }
}

// Moves teammates off this player once it can no longer be watched. The search starts from this
// player's own choice, so the team tends to watch the same person. If nobody lives, they stay
// where they are.
void PlayerComponent::EnsureTeammatesAreFollowingLivePlayer() {
    const std::uint16_t teamID = objectNetworkHandler->teamID;
    if (teamID == SharedGameManager::NO_TEAM_ID) return;
    const std::vector<PlayerComponent*>* team = Zandrel().serverTeamManager->GetPlayersOnTeam(teamID);
    if (!team) return;
    int target = FindLiveTeammateToFollow();
    if (target == 0) target = Zandrel().FindRandomAlivePlayer();
    if (target == 0) return;
    for (PlayerComponent* member : *team) {
        // Members who are still in play, or who chose somebody else, keep their view.
        if (!IsLive(member) && member->followPlayerID == actorNumber) member->followPlayerID = target;
    }
}

void PlayerComponent::FollowNextPlayer(bool forward) {
    if (!Shared().CanUseFollowNextPlayer(Zandrel().IsPrivateRoomCreator(actorNumber))) return;
    std::vector<int> candidates = Zandrel().GetIdsOfAliveOrSpawningOrChoosingSpawnOrRespawningPlayers();
    // As long as its team fights, a player could tell it where the others are.
    if (Zandrel().serverTeamManager->CountPlayersAliveInTeam(*this) > 0) {
        std::erase_if(candidates, [this](int id) {
            return Zandrel().GetPlayerComponent(id)->objectNetworkHandler->teamID != objectNetworkHandler->teamID;
        });
    }
    FollowNextOf(candidates, forward);
}

// Steps through the living bots. With evenAlive, a player still in the match may do it too, and is
// then taken out of play with the chosen bot as its killer.
void PlayerComponent::FollowNextBot(bool forward, bool evenAlive) {
    if (IsLive(this) && !evenAlive) return;
    std::vector<int> bots = Zandrel().GetIdsOfAliveOrSpawningOrChoosingSpawnOrRespawningPlayers();
    std::erase_if(bots, [this](int id) { return !Zandrel().GetPlayerComponent(id)->isServerAIPlayer; });
    if (bots.empty()) return Log().Warn("LocalServerManager.FollowAIPlayer: no valid AI players found");
    // Looks up followPlayerID at each call, so the first call switches off the old bot and the
    // second switches on the new one.
    const auto setReports = [&](bool enabled) {
        const PlayerComponent* followed = Zandrel().GetPlayerComponent(followPlayerID);
        auto* bot = followed ? followed->gameObject->GetComponent<ServerPlayerAIComponent>() : nullptr;
        if (bot && evenAlive) bot->SetDebugState(enabled);  // only developers want to know
    };
    setReports(false);
    FollowNextOf(bots, forward);
    setReports(true);
    if (!sharedPlayerComponent->IsAliveOrSpawnOrRespawn()) return;
    // The player watches itself again before it is killed, so the bot is held only as the killer.
    const PlayerComponent* killer = Zandrel().GetPlayerComponent(std::exchange(followPlayerID, actorNumber));
    if (killer && killer != this) {
        Zandrel().KillPlayer(*this, killer->objectNetworkHandler, false, AbilityType::UNINITIALIZED);
    }
}

// Goes round in a circle: with 2, 4 and 7, forward from 7 leads to 2 and backward from 2 leads to
// 7. If the present one is not in the list, the first is taken in either direction.
void PlayerComponent::FollowNextOf(const std::vector<int>& candidates, bool forward) {
    if (candidates.empty()) {
        Log().Warn("PlayerComponent.FollowNextPlayer: no valid players found");
        return;
    }
    const auto current = std::find(candidates.begin(), candidates.end(), followPlayerID);
    if (current == candidates.end()) {
        followPlayerID = candidates.front();
    } else if (forward) {
        followPlayerID = std::next(current) == candidates.end() ? candidates.front() : *std::next(current);
    } else {
        followPlayerID = current == candidates.begin() ? candidates.back() : *std::prev(current);
    }
}

void PlayerComponent::LeavePlay(PlayerState state) {
    sharedPlayerComponent->playerState = state;
    Shared().sharedLeaderBoardManager->RemovePlayer(static_cast<std::uint16_t>(actorNumber));
    RemoveOwnedObjectsFromScene(false);
}

void PlayerComponent::SetSpectatorMode() {
    LeavePlay(PlayerState::SPECTATING);
    followPlayerID = Zandrel().FindCandidateToFollow();
}

void PlayerComponent::EnterDemoMode() {
    if (!sharedPlayerComponent->IsAliveOrSpawnOrRespawn()) return;
    LeavePlay(PlayerState::DEMO_MODE);
    // Asked after LeavePlay has removed this player from the leaderboard, so it does not end up
    // following itself as the leader.
    followPlayerID = Shared().sharedLeaderBoardManager->GetCurrentLeaderID();
}

}  // namespace zandrel
