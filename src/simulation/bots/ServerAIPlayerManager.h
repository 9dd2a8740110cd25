#pragma once

#include <cstdint>
#include <string>
#include <unordered_set>
#include <vector>

#include "schema/Types.h"
#include "simulation/bots/ServerAIType.h"
#include "simulation/runtime/ServerManager.h"

namespace zandrel {

/// Keeps a match filled with as many bots as its mode wants.
class ServerAIPlayerManager : public ServerManager {
public:
    static constexpr int MAX_NUM_AI_PLAYERS = 8;
    static constexpr int MIN_NUM_AI_PLAYERS_FOR_ROYALE = 6;
    static constexpr int MAX_NUM_AI_PLAYERS_FOR_ROYALE = 12;

    explicit ServerAIPlayerManager(ZandrelManager& manager);

    void ResetState();
    /// As far as there is room for them; 0 leaves it to the mode.
    void SetNumberOfBots(int numBots);
    /// How many bots it created or removed.
    int EnsureCorrectNumberOfAIPlayers();
    /// Bots play every character, each as often as the others, also those that are too hard for them.
    void PlayAllCharacters();
    /// So many bots count as people: the waves of a defense are as strong as for those.
    void StandInForPeople(int numBots) { numStandIns = numBots; }
    /// Those who play, and the bots that count as such.
    int CountPeople() const;
    void CreateServerAIPlayers(int numAIPlayersToCreate, int metaLevel, const std::string& teamName,
                               bool allowSmartBots);

    float lastEnsureCorrectNumberOfAIPlayersTime = 0;

private:
    struct Target {
        int numBots = 0;
        bool allowSmartBots = true;
    };
    int AdjustNumberOfBots();
    Target GetTarget(int numBots, int numHumans) const;
    Target GetTargetForRoyale(int numBots, int numHumans) const;
    int ToWholeTeams(int numBots, int mostBots) const;
    int EnsureCorrectNumberOfAIPlayersForTeam(int numPerSide, std::uint16_t teamID);
    int CreateOrRemove(std::vector<int> botIDs, const Target& target, const std::string& teamName);
    ServerAIType ChooseType(int place, bool allowSmartBots);
    ObjectType GetWeightedRandomAIPlayerType();
    AbilityType SelectRandomAIPlayerAbility();
    std::string GetRandomBotName(ServerAIType type, ObjectType characterType, int fallbackID);

    std::vector<std::string> botNames;
    std::unordered_set<std::string> usedBotNames;
    std::vector<ObjectType> roles;
    std::vector<int> aiPlayerRoleWeightThresholds;
    int randNumAIPlayersForRoyale = 0;
    int numStandIns = 0;
    bool ensureCorrectNumberOfAIPlayersIsRunning = false;
};

}  // namespace zandrel
