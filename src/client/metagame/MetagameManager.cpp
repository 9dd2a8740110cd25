/*
 * Answers who takes part in the current match and what is known of each player.
 * SetSharedPlayerData files an announcement under its server ID in two maps: the full data, which
 * the lookups read, and the display name, which the head counts go through. Leaving erases just
 * the name, so lookups still work for somebody who has left, until ClearSharedPlayerData empties
 * both. The getters share FindPlayer, directly or through its reporting variants, and fall back to
 * a default value for an unknown ID.
 */
#include "client/metagame/MetagameManager.h"

#include <algorithm>

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/player/PlayerHandler.h"
#include "core/LoggerBase.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

void MetagameManager::SetSharedPlayerData(int serverID, const SharedPlayerDataEvent& data) {
    playerIDToSharedPlayerDataEvent.Set(serverID, data);
    namesOfPlayersInMatch.Set(serverID, data.userName.empty() ? data.chosenName : data.userName);
    // Bots and people without an account go into the match maps but not into the list of people
    // met, which needs an account ID to tell them apart.
    if (data.userName.empty() || data.userID.empty() || Shared().IsAIPlayerId(serverID, true)) return;
    // Compared by account ID, so a repeated announcement or a changed name adds no second entry.
    const bool isKnown = std::ranges::count(previousMatchPlayerNames, data.userID, &PlayerNameAndId::id) != 0;
    if (!isKnown) previousMatchPlayerNames.push_back({data.userName, data.userID});
}

void MetagameManager::RemoveSharedPlayerDataByServerObjectID(int serverID) {
    namesOfPlayersInMatch.Erase(serverID);
}

// The list of people met stays, so that they can still be reported after the match.
void MetagameManager::ClearSharedPlayerData() {
    playerIDToSharedPlayerDataEvent.Clear();
    namesOfPlayersInMatch.Clear();
}

std::set<ObjectType> MetagameManager::GetGuardiansInMatch() const {
    std::set<ObjectType> guardians;
    // Goes over the full data rather than the names, so the guardians of players who have left are
    // included.
    for (const auto& [serverID, player] : playerIDToSharedPlayerDataEvent)
        guardians.insert(player.selectedCharacter);
    return guardians;
}

const SharedPlayerDataEvent* MetagameManager::FindPlayer(int serverID) const {
    return playerIDToSharedPlayerDataEvent.Find(serverID);
}

// Tries the signed-in name for the local player, then the announced data, then the translated name
// of the object's type, then the bare type name. An object without a known type gives "?".
std::string MetagameManager::GetPlayerNameFromServerObjectID(int serverID) const {
    const std::string ownName = gameManager.IsLocalPlayerID(serverID) ? gameManager.backendService->GetUserName() : "";
    if (!ownName.empty()) return ownName;
    if (const SharedPlayerDataEvent* player = FindPlayer(serverID)) {
        return player->userName.empty() ? player->chosenName : player->userName;
    }
    const ObjectType* type = gameManager.allGameObjectTypes.Find(serverID);
    if (!type) return "?";
    const std::string name = NameOf(*type);
    auto& texts = gameManager.lumoLocalization;
    return texts.GetTranslation("Entity/" + name) ? texts.GetTranslationText("Entity/" + name) : name;
}

const SharedPlayerDataEvent* MetagameManager::AskForPlayer(int serverID, const char* question) const {
    const SharedPlayerDataEvent* player = FindPlayer(serverID);
    if (!player && serverID != 0) {  // 0 is nobody, such as the poison
        Log().Warn("MetagameManager {0} could not find sharedplayerdataevent for player with id: {1}", question,
                   serverID);
    }
    return player;
}

const SharedPlayerDataEvent* MetagameManager::AskForTeammate(int serverID, const char* question) const {
    return Shared().teamSize > 1 ? AskForPlayer(serverID, question) : FindPlayer(serverID);
}

ObjectType MetagameManager::GetObjectTypeForPlayer(int serverID) const {
    const SharedPlayerDataEvent* player = AskForPlayer(serverID, "GetObjectTypeForPlayer");
    return player ? player->selectedCharacter : ObjectType::UNINITIALIZED;
}

int MetagameManager::GetSkinIDForPlayer(int serverID) const {
    const SharedPlayerDataEvent* player = FindPlayer(serverID);
    // Until the own announcement arrives, the local player's guardian and stored skin choice stand
    // in for it, so localPlayer must exist by then. Any other unknown ID gets skin 0.
    if (!player && !gameManager.IsLocalPlayerID(serverID)) return 0;
    const ObjectType guardian = player ? player->selectedCharacter : gameManager.localPlayer->Type();
    const int skin = player ? player->selectedCharacterSkin : GetSkinSelectedForCharacter(guardian);
    // A skin that the configuration does not accept for this guardian also becomes 0.
    return Shared().configurationManager->IsSkinValid(guardian, skin) ? skin : 0;
}

std::uint16_t MetagameManager::GetTeamIDForPlayer(int serverID) const {
    const SharedPlayerDataEvent* player = AskForTeammate(serverID, "GetTeamIDForPlayer");
    return player ? player->teamID : SharedGameManager::NO_TEAM_ID;
}

std::string MetagameManager::GetUserIdForPlayer(int serverID) const {
    const SharedPlayerDataEvent* player = FindPlayer(serverID);
    return player ? player->userID : "";
}

std::string MetagameManager::GetTeamNameForPlayer(int serverID) const {
    const SharedPlayerDataEvent* player = AskForTeammate(serverID, "GetTeamNameForPlayer");
    return player ? player->teamName : "";
}

MetaID MetagameManager::GetSelectedTombstoneForPlayer(int serverID) const {
    const SharedPlayerDataEvent* player = AskForTeammate(serverID, "GetSelectedTombstoneForPlayer");
    return player ? player->selectedTombstone : MetaID::UNINITIALIZED;
}

MetagameManager::Members MetagameManager::GetNumberOfPlayersInTeam(std::uint16_t teamID) const {
    Members members;
    // Walking the names leaves out players who have left, while the team itself comes from the
    // full data.
    for (const auto& [id, name] : namesOfPlayersInMatch) {
        if (GetTeamIDForPlayer(id) == teamID)
            ++(Shared().IsAIPlayerId(id, true) ? members.aiCount : members.humanCount);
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
