/*
 * Keeps the teams of a match and the players on each. The id map owns a team and a second index
 * finds it by folded name, so both entries must come and go together. Membership is held twice, in
 * the team's list and as the id on the player's game object. Joining starts from that id: it has
 * to be set before AddPlayerToTeam looks up the team and enters the player in its list. When a
 * response event is asked for, the change also spreads to the player's team name, replicated ids
 * and owned objects.
 */
#include "simulation/match/ServerTeamManagerV2.h"

#include <algorithm>
#include <limits>

#include "core/LoggerBase.h"
#include "core/Text.h"
#include "protocol/events/TeamResponseEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

constexpr std::uint16_t NO_TEAM = SharedGameManager::NO_TEAM_ID;

// Both live counts and the search for the nearest teammate share this test, so they agree on who
// is still in play.
bool IsLive(const PlayerComponent& player) {
    return player.sharedPlayerComponent->IsAliveOrSpawningOrChoosingSpawnOrRespawning();
}

}  // namespace

// The list holds bare pointers and owns nobody, so a player must leave the team before being
// destroyed. Duplicates are not checked here; AddPlayerToTeam does that.
void ServerTeamData::AddPlayer(PlayerComponent& player) {
    player.gameObject->teamID = id;
    players.push_back(&player);
}

// Resets only the id on the game object. The player's team name and replicated ids keep their old
// values until UpdateTeamInformationAndInformPlayers runs.
void ServerTeamData::RemovePlayer(PlayerComponent& player) {
    player.gameObject->teamID = NO_TEAM;
    std::erase(players, &player);
}

// Clearing the teams destroys them, which also ends every pointer that GetTeam or CreateTeam
// handed out. The id counter is not reset, so new ids go on from where it stood.
void ServerTeamManagerV2::Clear() {
    teamsByFoldedName.clear();
    teams.Clear();
}

// --- Teams ---------------------------------------------------------------------------------------------------------

const IReadOnlyServerTeamData* ServerTeamManagerV2::CreateTeam(const std::string& teamName, const std::string& password,
                                                               bool removeOnEmpty, std::uint16_t teamID) {
    // Both 0 and 65535 ask for a generated id, so neither can ever be the id of a team.
    if (teamID == 0 || teamID == NO_TEAM) teamID = GetNewTeamID();
    const std::string folded = FoldCase(teamName);
    // Id and name are both checked before anything is stored, so a refused call leaves the two
    // maps as they were. Names that differ only in case collide.
    if (teams.Contains(teamID) || teamsByFoldedName.contains(folded)) {
        zandrelManager.Log().Error("ServerTeamManager CreateTeam: team {0} or name {1} exists", teamID, teamName);
        return nullptr;
    }
    auto& team = teams.Set(teamID, std::make_unique<ServerTeamData>(teamID, teamName, password, removeOnEmpty));
    // The index points at the team object itself, which stays in place until its entry in the id
    // map is erased.
    teamsByFoldedName[folded] = team.get();
    return team.get();
}

// Steps past taken ids and leaves the counter on the one it returns. With 20000 and 20001 taken it
// gives 20002, and the next call moves on only if 20002 has been used by then. After 65534 it
// wraps to 20000, so the value for no team is never given out.
std::uint16_t ServerTeamManagerV2::GetNewTeamID() {
    while (teams.Contains(teamIDPointer)) {
        teamIDPointer =
            teamIDPointer == NO_TEAM - 1 ? TEAM_ID_POINTER_LOWER_BOUND : static_cast<std::uint16_t>(teamIDPointer + 1);
    }
    return teamIDPointer;
}

ServerTeamData* ServerTeamManagerV2::GetModifiableTeam(std::uint16_t teamID) {
    const auto* team = teams.Find(teamID);
    return team ? team->get() : nullptr;
}

const IReadOnlyServerTeamData* ServerTeamManagerV2::GetTeam(std::uint16_t teamID) const {
    const auto* team = teams.Find(teamID);
    return team ? team->get() : nullptr;
}

const IReadOnlyServerTeamData* ServerTeamManagerV2::GetTeam(const std::string& teamName) const {
    const auto team = teamsByFoldedName.find(FoldCase(teamName));
    return team == teamsByFoldedName.end() ? nullptr : team->second;
}

std::string ServerTeamManagerV2::GetNameForTeam(std::uint16_t teamID) const {
    const IReadOnlyServerTeamData* team = GetTeam(teamID);
    return team ? team->TeamName() : std::string();
}

// --- Members -------------------------------------------------------------------------------------------------------

void ServerTeamManagerV2::AddPlayerToTeam(PlayerComponent& player, bool sendTeamResponseEvent) {
    // The player's object must already carry the id of the wanted team. For an unknown id nothing
    // happens and no answer is sent, even if one was asked for.
    ServerTeamData* team = GetModifiableTeam(player.gameObject->teamID);
    if (!team) return;
    const std::vector<PlayerComponent*>& members = team->PlayerComponents();
    TeamResponse answer = TeamResponse::TEAM_FULL;
    // The team size is 0 until StartGame sets it, and until then no team takes anybody. With a
    // size of 4, a team of three still has room for one.
    if (members.size() < teamSize) {
        answer = members.size() == 1 ? TeamResponse::CREATE_SUCCESSFUL : TeamResponse::JOIN_SUCCESSFUL;
        // A second call for the same player must not enter the player twice, or the counts over
        // the list would be too high.
        const bool isMember = std::find(members.begin(), members.end(), &player) != members.end();
        if (!isMember) team->AddPlayer(player);
    }
    if (!sendTeamResponseEvent) return;
    UpdateTeamInformationAndInformPlayers(team->TeamName(), team->TeamID(), player);
    player.serverNetworkHandler->AddServerToClientUpdateEventToUnacknowledgedList(TeamResponseEvent{answer});
}

void ServerTeamManagerV2::ReplacePlayerOnTeam(PlayerComponent& existingPlayer, PlayerComponent& newPlayer,
                                              bool sendTeamResponseEvent) {
    // Removing first frees the place that the new player takes in a full team. Passing false keeps
    // a team alive that is empty for a moment; otherwise it could be erased and the new player's
    // id would lead nowhere.
    RemovePlayerFromTeam(existingPlayer, false, sendTeamResponseEvent);
    AddPlayerToTeam(newPlayer, sendTeamResponseEvent);
}

void ServerTeamManagerV2::RemovePlayerFromTeam(PlayerComponent& player, bool sendTeamResponseEvent) {
    RemovePlayerFromTeam(player, true, sendTeamResponseEvent);
}

void ServerTeamManagerV2::RemovePlayerFromTeam(PlayerComponent& player, bool shouldRemoveTeamOnEmpty,
                                               bool sendTeamResponseEvent) {
    if (player.gameObject->teamID == NO_TEAM) return;
    if (ServerTeamData* team = GetModifiableTeam(player.gameObject->teamID)) {
        team->RemovePlayer(player);
        if (shouldRemoveTeamOnEmpty && team->RemoveOnEmpty() && team->PlayerComponents().empty()) {
            // The name has to be read before the id map erases the team, since that destroys it.
            // The team pointer must not be used after this block.
            teamsByFoldedName.erase(FoldCase(team->TeamName()));
            teams.Erase(team->TeamID());
        }
    }
    // Also covers an id whose team no longer exists, where RemovePlayer was not called to reset
    // it.
    player.gameObject->teamID = NO_TEAM;
    if (!sendTeamResponseEvent) return;
    UpdateTeamInformationAndInformPlayers("", NO_TEAM, player);
    player.serverNetworkHandler->AddServerToClientUpdateEventToUnacknowledgedList(
        TeamResponseEvent{TeamResponse::LEAVE_SUCCESSFUL});
}

void ServerTeamManagerV2::UpdateTeamInformationAndInformPlayers(const std::string& teamName, std::uint16_t teamID,
                                                                PlayerComponent& player) {
    player.teamName = teamName;
    SpreadTeamID(player, teamID);
    player.objectNetworkHandler->InformPlayerIfNecessary(player.gameObject->serverObjectID, true);
}

void ServerTeamManagerV2::SpreadTeamID(PlayerComponent& player, std::uint16_t teamID) {
    ObjectNetworkHandler& handler = *player.objectNetworkHandler;
    // Skips the work only when both replicated copies agree with the new id; if one of them is
    // stale, everything is spread again.
    if (handler.teamID == teamID && player.sharedPlayerComponent->teamID == teamID) return;
    player.sharedPlayerComponent->SetServerObjectIDAndTeamID(player.gameObject->serverObjectID, teamID);
    player.ModifyTeamIDOfAllOwnedObjects(teamID);
    handler.ModifyTeamIDOfCreationEvent(teamID);
    handler.sharedAbilityHandler->SetStatisticValue(StatisticType::TEAM_ID, teamID);
}

// --- Questions -----------------------------------------------------------------------------------------------------

std::uint16_t ServerTeamManagerV2::GetTeamID(std::uint16_t serverObjectID) const {
    const ZandrelObject* object = zandrelManager.GetServerObject(serverObjectID);
    return object ? object->teamID : NO_TEAM;
}

// Carrying a team's id is not enough, because the id is set before the player is entered in the
// list and a full team takes nobody.
bool ServerTeamManagerV2::IsMember(const PlayerComponent& player) const {
    const IReadOnlyServerTeamData* team = GetTeam(player.gameObject->teamID);
    return team && std::ranges::find(team->PlayerComponents(), &player) != team->PlayerComponents().end();
}

const std::vector<PlayerComponent*>* ServerTeamManagerV2::GetPlayersOnTeam(std::uint16_t teamID) const {
    // This is the team's own list, not a copy: it changes as players come and go and ends with the
    // team.
    if (const IReadOnlyServerTeamData* team = GetTeam(teamID)) return &team->PlayerComponents();
    zandrelManager.Log().Warn(
        "ServerTeamManager GetPlayersOnTeam for teamid: {0} teamIDToPlayerComponents does not contain that key",
        teamID);
    return nullptr;
}

// Goes by the replicated id, which can differ from the one on the game object when a change was
// made without a response event. The player is included in the count.
int ServerTeamManagerV2::CountPlayersAliveInTeam(const PlayerComponent& player) const {
    const std::uint16_t teamID = player.objectNetworkHandler->teamID;
    if (const IReadOnlyServerTeamData* team = GetTeam(teamID)) {
        const std::vector<PlayerComponent*>& members = team->PlayerComponents();
        return static_cast<int>(std::count_if(members.begin(), members.end(),
                                              [](const PlayerComponent* member) { return IsLive(*member); }));
    }
    // Without a team, the player is a side of one. The same holds for a player about to be deleted
    // whose team is already gone, so that case gives no warning.
    if (teamID == NO_TEAM || player.gameObject->markedForDeletion) return IsLive(player) ? 1 : 0;
    zandrelManager.Log().Warn("ServerTeamManager CountPlayersAliveInTeam counting players for unknown teamID: {0}",
                              teamID);
    return 0;
}

// Compares squared distances, which order the same way as real ones and need no root. At equal
// distance the member who joined earlier wins. The result is null when the team is unknown or no
// other member is live.
PlayerComponent* ServerTeamManagerV2::GetNearestAliveTeammate(const PlayerComponent& caller) const {
    const IReadOnlyServerTeamData* team = GetTeam(caller.objectNetworkHandler->teamID);
    if (!team) return nullptr;
    PlayerComponent* nearest = nullptr;
    float nearestSquared = std::numeric_limits<float>::max();
    for (PlayerComponent* member : team->PlayerComponents()) {
        if (member == &caller || !IsLive(*member)) continue;
        const float squared =
            KessVec2::SqrDistance(member->gameObject->transform.position, caller.gameObject->transform.position);
        if (squared >= nearestSquared) continue;
        nearestSquared = squared;
        nearest = member;
    }
    return nearest;
}

int ServerTeamManagerV2::CountOfLiveHumanTeammates(const PlayerComponent& player) const {
    // Having no team is normal here, so it is answered before GetPlayersOnTeam would log a warning
    // about it.
    if (player.gameObject->teamID == NO_TEAM) return 0;
    const std::vector<PlayerComponent*>* members = GetPlayersOnTeam(player.gameObject->teamID);
    if (!members) return 0;
    return static_cast<int>(std::count_if(members->begin(), members->end(), [&](const PlayerComponent* member) {
        return member != &player && !member->isServerAIPlayer && IsLive(*member);
    }));
}

}  // namespace zandrel
