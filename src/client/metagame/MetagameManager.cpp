#include "client/metagame/MetagameManager.h"

#include "client/app/GameManager.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

void MetagameManager::SetSharedPlayerData(int serverID, const SharedPlayerDataEvent& data) {
    players.Set(serverID, data);
    namesOfPlayersInMatch.Set(serverID, data.userName.empty() ? data.chosenName : data.userName);
}

void MetagameManager::RemoveSharedPlayerDataByServerObjectID(int serverID) {
    namesOfPlayersInMatch.Erase(serverID);
}

void MetagameManager::ClearSharedPlayerData() {
    players.Clear();
    namesOfPlayersInMatch.Clear();
}

const SharedPlayerDataEvent* MetagameManager::FindPlayer(int serverID) const {
    return players.Find(serverID);
}

std::string MetagameManager::GetPlayerNameFromServerObjectID(int serverID) const {
    if (const SharedPlayerDataEvent* player = FindPlayer(serverID)) {
        return player->userName.empty() ? player->chosenName : player->userName;
    }
    const ObjectType* type = gameManager.allGameObjectTypes.Find(serverID);
    return type ? std::string(NameOf(*type)) : "?";
}

ObjectType MetagameManager::GetObjectTypeForPlayer(int serverID) const {
    const SharedPlayerDataEvent* player = FindPlayer(serverID);
    return player ? player->selectedCharacter : ObjectType::UNINITIALIZED;
}

int MetagameManager::GetSkinIDForPlayer(int serverID) const {
    const SharedPlayerDataEvent* player = FindPlayer(serverID);
    if (!player) return 0;
    const int skin = player->selectedCharacterSkin;
    return Shared().configurationManager->IsSkinValid(player->selectedCharacter, skin) ? skin : 0;
}

std::uint16_t MetagameManager::GetTeamIDForPlayer(int serverID) const {
    const SharedPlayerDataEvent* player = FindPlayer(serverID);
    return player ? player->teamID : SharedGameManager::NO_TEAM_ID;
}

MetagameManager::Members MetagameManager::GetNumberOfPlayersInTeam(std::uint16_t teamID) const {
    Members members;
    for (const auto& [id, name] : namesOfPlayersInMatch) {
        if (GetTeamIDForPlayer(id) == teamID) ++(Shared().IsAIPlayerId(id, true) ? members.bots : members.humans);
    }
    return members;
}

int MetagameManager::GetNumberOfHumanPlayers(bool smartAIsAreBots) const {
    int count = 0;
    for (const auto& [id, name] : namesOfPlayersInMatch)
        count += Shared().IsAIPlayerId(id, smartAIsAreBots) ? 0 : 1;
    return count;
}

}  // namespace zandrel
