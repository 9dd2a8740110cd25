/*
 * Reads single facts out of a player's match result for whoever hands out rewards. IsInUpperHalf
 * asks IsWon in a defense, and IsWon asks WavesWonIn there. AddDeeds alone changes a result: it
 * sums counts and leaves rank and rounds as they are.
 */
#include "backend/matches/MatchOutcome.h"

#include "rules/configuration/DefenseStage.h"

namespace zandrel {

// The end round counts only when complete: from 2 to 5 at 0.4 gives waves 2 to 4, at 1 gives 2 to
// 5.
WonWaves WavesWonIn(const PlayerMatchResult& result) {
    return {.first = result.startRound, .end = result.endRound + (result.endRoundCompletion >= 1 ? 1 : 0)};
}

void AddDeeds(PlayerMatchResult& result, const PlayerMatchResult& earlier) {
    result.numKills += earlier.numKills;
    result.numDeaths += earlier.numDeaths;
    result.damageDone += earlier.damageDone;
    result.healAmount += earlier.healAmount;
    result.numItemsBuilt += earlier.numItemsBuilt;
    result.numCreepKills += earlier.numCreepKills;
    result.numCratesOpened += earlier.numCratesOpened;
    result.numGoldCollected += earlier.numGoldCollected;
    for (const auto& [ability, use] : earlier.abilitiesUsed) {
        // An ability that only the earlier stretch used gets a new entry here, so its type has to
        // be set as well.
        AbilityUseDropData& sum = result.abilitiesUsed[ability];
        sum.abilityType = ability;
        sum.numUses += use.numUses;
        sum.numDrops += use.numDrops;
        sum.damageDone += use.damageDone;
        sum.healAmount += use.healAmount;
        sum.numKills += use.numKills;
        sum.numCreepKills += use.numCreepKills;
    }
}

bool IsWon(const PlayerMatchResult& result) {
    if (HasLeftEarly(result)) return false;
    // A side wins with all of its players, who have ranks of their own.
    if (result.modeID == NetworkGameMode::RED_VS_BLUE_MODE) return result.displayRank == 1;
    if (result.modeID != NetworkGameMode::DEFENSE) return result.rank == 1;
    for (const DefenseStage& stage : BuiltInDefenseStages()) {
        // Waves count from 0, so of ten waves it is wave 9 that decides.
        if (stage.id == result.stageID) return WavesWonIn(result).Contains(static_cast<int>(stage.waves.size()) - 1);
    }
    return false;
}

bool IsInUpperHalf(const PlayerMatchResult& result) {
    if (HasLeftEarly(result)) return false;
    if (result.modeID == NetworkGameMode::DEFENSE) return IsWon(result);
    // The middle place counts as upper: 5 teams give a limit of 3, 4 give 2. A rank below 1 is no
    // place.
    return result.rank >= 1 && result.rank <= static_cast<float>((result.numPlayers + 1) / 2);
}

}  // namespace zandrel
