/*
 * Looks up a player's team by id and by display name, and passes the server's answers about teams
 * on to the panel. The panel enters itself in `teamPanel` when it is created; until then answers
 * are dropped and no field counts as focused. Where teams are predefined, the name lookup builds
 * on the id lookup.
 */
#include "client/people/TeamManager.h"

#include "client/app/GameManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/people/TeamPanel.h"
#include "client/player/PlayerHandler.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/TeamResponseEvent.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/TeamNames.h"

namespace zandrel {

TeamManager::TeamManager(GameManager& hub)
    : ClientManager(hub), events(hub.networkManager->EventApplied.Subscribe([this](const UpdateEvent& event) {
          const auto* answer = event.As<TeamResponseEvent>();
          if (answer && teamPanel) teamPanel->OnTeamResponseEventReceived(*answer);
      })) {}

std::uint16_t TeamManager::GetTeamIDFromPlayerID(int playerID) const {
    const PlayerHandler* player = gameManager.GetPlayer(playerID);
    return player ? static_cast<std::uint16_t>(player->NetworkHandler().teamID) : SharedGameManager::NO_TEAM_ID;
}

std::string TeamManager::GetTeamNameFromPlayerID(int playerID) const {
    if (Shared().ShouldScoresBePlayerRankOnDeath()) return "";
    std::string name;
    if (Shared().HasRedAndBlueTeams()) name = Shared().GetPredefinedTeamName(GetTeamIDFromPlayerID(playerID));
    // Also reached with red and blue teams if the predefined name is empty.
    if (name.empty()) name = gameManager.metagameManager->GetTeamNameForPlayer(playerID);
    // A solo team yields no name at all, whereas a named one merely loses its prefix below.
    if (name.starts_with(SOLO_TEAM)) return "";
    return name.starts_with(NAMED_TEAM) ? name.substr(NAMED_TEAM.size()) : name;
}

bool TeamManager::DoInputFieldsHaveFocus() const {
    return teamPanel && teamPanel->DoInputFieldsHaveFocus();
}

}  // namespace zandrel
