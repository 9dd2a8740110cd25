#pragma once

#include <map>
#include <string>
#include <vector>

#include "schema/Types.h"

namespace zandrel {

struct SimulatedMatchResult;

/// How the characters fared over many matches, what they found, and which side won on which map.
class BalanceTable {
public:
    void Add(const SimulatedMatchResult& result);
    std::string ToString();

private:
    struct Row {
        int played = 0;
        int won = 0;
        /// The shares of the others that each of them was ranked before: half of them for an average player.
        double sumAheadOf = 0;
        int kills = 0;
        int built = 0;
    };
    struct Find {
        int found = 0;
        int used = 0;
    };
    std::string DescribeCharacters() const;
    std::string DescribeFinds() const;
    std::string DescribeSides() const;
    std::string DescribeLeaders() const;
    void AddLeaders(const std::vector<int>& leaders);

    std::map<ObjectType, Row> rows;
    std::map<AbilityType, Find> finds;
    std::map<std::string, std::map<std::string, int>> winsOnMaps;
    std::vector<float> fightSeconds;
    double sumAliveAtFirstShrink = 0;
    int numShrinks = 0;
    int numMatches = 0;
    int numEndedByClock = 0;
    int numWithLeader = 0;  // halfway, and at the end
    int numKeptLead = 0;
    int numNewLeaders = 0;
    int sumWaves = 0;
    int numNewcomers = 0;
    int numNewcomersWon = 0;
    int numDefended = 0;
    int longestStandstill = 0;
    int secondsWithMagic = 0;
    int secondsShortOfMana = 0;
};

}  // namespace zandrel
