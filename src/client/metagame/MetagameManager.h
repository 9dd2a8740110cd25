#pragma once

#include <cstdint>
#include <string>

#include "client/app/ClientManager.h"
#include "core/OrderedMap.h"
#include "protocol/events/SharedPlayerDataEvent.h"

namespace zandrel {

/// Who takes part in the current match: names, looks and teams by server ids.
class MetagameManager final : public ClientManager {
public:
    using ClientManager::ClientManager;

    void SetSharedPlayerData(int serverID, const SharedPlayerDataEvent& data);
    /// Who has left counts no more, but is still known by name.
    void RemoveSharedPlayerDataByServerObjectID(int serverID);
    void ClearSharedPlayerData();

    /// None for somebody of whom the server has not told yet.
    const SharedPlayerDataEvent* FindPlayer(int serverID) const;
    /// That of its kind for whatever is no player, "?" for somebody unknown.
    std::string GetPlayerNameFromServerObjectID(int serverID) const;
    /// `UNINITIALIZED` for somebody unknown.
    ObjectType GetObjectTypeForPlayer(int serverID) const;
    int GetSkinIDForPlayer(int serverID) const;
    std::uint16_t GetTeamIDForPlayer(int serverID) const;

    int GetNumberOfPlayers() const { return static_cast<int>(namesOfPlayersInMatch.Size()); }
    struct Members {
        int humans = 0;
        int bots = 0;
    };
    Members GetNumberOfPlayersInTeam(std::uint16_t teamID) const;
    int GetNumberOfHumanPlayers(bool smartAIsAreBots) const;

    OrderedMap<int, std::string> namesOfPlayersInMatch;

private:
    OrderedMap<int, SharedPlayerDataEvent> players;
};

}  // namespace zandrel
