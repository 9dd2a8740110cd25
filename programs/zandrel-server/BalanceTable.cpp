#include "BalanceTable.h"

#include <algorithm>

#include "core/Format.h"
#include "hosting/SimulatedMatch.h"
#include "schema/Names.h"

namespace zandrel {

void BalanceTable::Add(const SimulatedMatchResult& result) {
    ++numMatches;
    numEndedByClock += result.endedByClock ? 1 : 0;
    sumWaves += result.wavesSurvived;
    numDefended += result.winner == "players" ? 1 : 0;
    if (result.aliveAtFirstShrink >= 0) {
        sumAliveAtFirstShrink += result.aliveAtFirstShrink;
        ++numShrinks;
    }
    fightSeconds.insert(fightSeconds.end(), result.fightSeconds.begin(), result.fightSeconds.end());
    for (const auto& [id, player] : result.players) {
        Row& row = rows[player.character];
        ++row.played;
        row.won += player.won ? 1 : 0;
        row.kills += player.kills;
        row.built += player.built;
        longestStandstill = std::max(longestStandstill, player.secondsStanding);
    }
}

std::string BalanceTable::ToString() {
    std::string text = Format("\n{0:<16}{1:>8}{2:>8}{3:>10}{4:>10}{5:>10}\n", "character", "played", "won", "won in %",
                              "kills", "built");
    for (const auto& [character, row] : rows) {
        const double played = std::max(row.played, 1);
        text += Format("{0:<16}{1:>8}{2:>8}{3:>10.1f}{4:>10.2f}{5:>10.2f}\n", NameOf(character), row.played, row.won,
                       100 * row.won / played, row.kills / played, row.built / played);
    }
    std::sort(fightSeconds.begin(), fightSeconds.end());
    const auto at = [&](double share) {
        if (fightSeconds.empty()) return 0.0F;
        return fightSeconds[static_cast<std::size_t>(share * static_cast<double>(fightSeconds.size() - 1))];
    };
    if (sumWaves > 0) {
        text += Format("\n{0:.0f} % defended, {1:.1f} waves survived on average", 100.0 * numDefended / numMatches,
                       1.0 * sumWaves / numMatches);
    }
    if (numShrinks > 0) {
        text += Format("\n{0:.0f} % lived when the zone first moved", 100 * sumAliveAtFirstShrink / numShrinks);
    }
    return text + Format(
                      "\nfights last {0:.0f} to {1:.0f} s (median {2:.0f}); {3} of {4} matches ended by the clock; "
                      "nobody stood still longer than {5} s\n",
                      at(0.1), at(0.9), at(0.5), numEndedByClock, numMatches, longestStandstill);
}

}  // namespace zandrel
