/*
 * Creates the configured teams in the team manager and picks one of them for each player who asks.
 * Choosing only reads the member lists; PlaceOnTeam does the entering. Several choices made before
 * any placement therefore see the same counts. The teams belong to the manager, and this class
 * keeps only pointers to them.
 */
#include "simulation/match/StaticTeamChooserComponent.h"

#include <algorithm>
#include <limits>
#include <stdexcept>

#include "ComponentData.pb.h"

#include "core/Format.h"
#include "core/LoggerBase.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

void StaticTeamChooserComponent::UseComponentData(const ::ComponentData::ComponentData& data) {
    serverTeamDatas.clear();
    playerTeamsToServerTeam.clear();
    for (const auto& team : data.staticteamchoosercomponent().teams()) {
        if (team.teamid() > std::numeric_limits<std::uint16_t>::max()) {
            Log().Error("StaticTeamChooser had invalid (too large) teamID: {0} teamName: {1}", team.teamid(),
                        team.teamname());
        }
        const auto id = static_cast<std::uint16_t>(team.teamid());
        // Passing false keeps a team when its last member leaves, so the pointers stored here
        // outlast an empty team.
        const auto* created = Zandrel().serverTeamManager->CreateTeam(team.teamname(), "", false, id);
        if (!created) {
            throw std::runtime_error(Format("StaticTeamChooser: two teams are called {0} or have the id {1}",
                                            team.teamname(), team.teamid()));
        }
        serverTeamDatas.push_back(created);
    }
}

const IReadOnlyServerTeamData* StaticTeamChooserComponent::ChooseTeam(std::uint16_t /*serverObjectID*/,
                                                                      bool isServerAIPlayer,
                                                                      const std::string& teamName) {
    // A remembered choice comes first, then a configured team of exactly that name, with case
    // counting here. Neither path looks at how full the team is.
    if (!teamName.empty()) {
        const auto remembered = playerTeamsToServerTeam.find(teamName);
        if (remembered != playerTeamsToServerTeam.end()) return remembered->second;
        for (const IReadOnlyServerTeamData* team : serverTeamDatas) {
            if (team->TeamName() == teamName) return team;
        }
    }
    // A human is weighed against humans only, an AI player against everybody. If one team has 1
    // human and 3 AI players and another has 2 humans, a human goes to the first (1 against 2) and
    // an AI player to the second (4 against 2).
    const auto count = [&](const IReadOnlyServerTeamData& team) {
        const auto& members = team.PlayerComponents();
        return std::count_if(members.begin(), members.end(), [&](const PlayerComponent* member) {
            return isServerAIPlayer || !member->isServerAIPlayer;
        });
    };
    std::vector<const IReadOnlyServerTeamData*> smallest;
    for (const IReadOnlyServerTeamData* team : serverTeamDatas) {
        if (!smallest.empty() && count(*team) > count(*smallest.front())) continue;
        // A smaller team discards the ties gathered so far, so the list ends up with all teams
        // that share the lowest count.
        if (!smallest.empty() && count(*team) < count(*smallest.front())) smallest.clear();
        smallest.push_back(team);
    }
    if (smallest.empty()) return nullptr;
    const IReadOnlyServerTeamData* chosen = Zandrel().unsyncedRNG.Pick(smallest);
    if (!teamName.empty()) playerTeamsToServerTeam[teamName] = chosen;
    return chosen;
}

void StaticTeamChooserComponent::PlaceOnTeam(PlayerComponent& player) {
    // Works from the id on the player's game object, which must be set by now. Without a response
    // event, the name and replicated ids are not spread from here.
    Zandrel().serverTeamManager->AddPlayerToTeam(player, false);
}

bool StaticTeamChooserComponent::IsTeamValid(const PlayerComponent& player) const {
    return Zandrel().serverTeamManager->IsMember(player);
}

}  // namespace zandrel
