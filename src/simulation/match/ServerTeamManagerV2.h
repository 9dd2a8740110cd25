#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/OrderedMap.h"

namespace zandrel {

class PlayerComponent;
class ZandrelManager;

/// What everybody may know of a team.
class IReadOnlyServerTeamData {
public:
    virtual ~IReadOnlyServerTeamData() = default;

    virtual std::uint16_t TeamID() const = 0;
    virtual const std::string& TeamName() const = 0;
    virtual const std::string& Password() const = 0;
    virtual const std::vector<PlayerComponent*>& PlayerComponents() const = 0;
};

/// One team; its members stand in the order in which they came.
class ServerTeamData : public IReadOnlyServerTeamData {
public:
    ServerTeamData(std::uint16_t teamID, std::string teamName, std::string teamPassword, bool removedOnEmpty)
        : id(teamID), name(std::move(teamName)), password(std::move(teamPassword)), removeOnEmpty(removedOnEmpty) {}

    std::uint16_t TeamID() const override { return id; }
    const std::string& TeamName() const override { return name; }
    const std::string& Password() const override { return password; }
    const std::vector<PlayerComponent*>& PlayerComponents() const override { return players; }
    bool RemoveOnEmpty() const { return removeOnEmpty; }

    void AddPlayer(PlayerComponent& player);
    void RemovePlayer(PlayerComponent& player);

private:
    std::uint16_t id;
    std::string name;
    std::string password;
    bool removeOnEmpty;
    std::vector<PlayerComponent*> players;
};

/// The teams of a match. Ids that nobody configured count up from 20000.
class ServerTeamManagerV2 {
public:
    explicit ServerTeamManagerV2(ZandrelManager& manager) : zandrelManager(manager) {}

    void StartGame(std::uint16_t newTeamSize) { teamSize = newTeamSize; }
    void Clear();
    std::uint16_t TeamSize() const { return teamSize; }
    const OrderedMap<std::uint16_t, std::unique_ptr<ServerTeamData>>& TeamIDToServerTeamDatas() const { return teams; }

    /// An id of 0 asks for a new one. None when the id or the name is taken.
    const IReadOnlyServerTeamData* CreateTeam(const std::string& teamName, const std::string& password,
                                              bool removeOnEmpty, std::uint16_t teamID);
    const IReadOnlyServerTeamData* GetTeam(std::uint16_t teamID) const;
    /// Names are compared without regard to case.
    const IReadOnlyServerTeamData* GetTeam(const std::string& teamName) const;

    void AddPlayerToTeam(PlayerComponent& player, bool sendTeamResponseEvent);
    void ReplacePlayerOnTeam(PlayerComponent& existingPlayer, PlayerComponent& newPlayer, bool sendTeamResponseEvent);
    void RemovePlayerFromTeam(PlayerComponent& player, bool sendTeamResponseEvent);
    void RemovePlayerFromTeam(PlayerComponent& player, bool shouldRemoveTeamOnEmpty, bool sendTeamResponseEvent);
    void UpdateTeamInformationAndInformPlayers(const std::string& teamName, std::uint16_t teamID,
                                               PlayerComponent& player);
    /// To all that tells friend from foe by it: the player's replicated and counted state, and what the player owns.
    void SpreadTeamID(PlayerComponent& player, std::uint16_t teamID);

    /// 65535 for an unknown object or one without a team.
    std::uint16_t GetTeamID(std::uint16_t serverObjectID) const;
    /// None with a warning for an unknown team.
    const std::vector<PlayerComponent*>* GetPlayersOnTeam(std::uint16_t teamID) const;
    std::string GetNameForTeam(std::uint16_t teamID) const;
    bool IsMember(const PlayerComponent& player) const;
    int CountPlayersAliveInTeam(const PlayerComponent& player) const;
    PlayerComponent* GetNearestAliveTeammate(const PlayerComponent& caller) const;
    int CountOfLiveHumanTeammates(const PlayerComponent& player) const;

private:
    static constexpr std::uint16_t TEAM_ID_POINTER_LOWER_BOUND = 20000;

    std::uint16_t GetNewTeamID();
    ServerTeamData* GetModifiableTeam(std::uint16_t teamID);

    ZandrelManager& zandrelManager;
    OrderedMap<std::uint16_t, std::unique_ptr<ServerTeamData>> teams;
    std::unordered_map<std::string, ServerTeamData*> teamsByFoldedName;
    std::uint16_t teamSize = 0;
    std::uint16_t teamIDPointer = TEAM_ID_POINTER_LOWER_BOUND;
};

}  // namespace zandrel
