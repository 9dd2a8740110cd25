#pragma once

#include <map>
#include <string>
#include <vector>

#include "schema/Types.h"

namespace zandrel {

struct SimulatedMatchResult;

/// How the characters fared over many matches.
class BalanceTable {
public:
    void Add(const SimulatedMatchResult& result);
    std::string ToString();

private:
    struct Row {
        int played = 0;
        int won = 0;
        int kills = 0;
        int built = 0;
    };
    std::map<ObjectType, Row> rows;
    std::vector<float> fightSeconds;
    double sumAliveAtFirstShrink = 0;
    int numShrinks = 0;
    int numMatches = 0;
    int numEndedByClock = 0;
    int sumWaves = 0;
    int numDefended = 0;
    int longestStandstill = 0;
};

}  // namespace zandrel
