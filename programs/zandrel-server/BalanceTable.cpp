/*
 * Gathers the results of many simulated matches and turns them into a report in plain text. Add
 * keeps sums and counts, plus the length of every single fight, since a median can't be had from a
 * sum. ToString works out shares and averages and joins the sections, leaving out most of those
 * for which nothing was counted. It sorts the stored fight lengths in place, so it isn't const,
 * but more results may be added afterwards because each call sorts again.
 */
#include "BalanceTable.h"

#include <algorithm>

#include "core/Format.h"
#include "hosting/SimulatedMatch.h"
#include "schema/Names.h"

namespace zandrel {

void BalanceTable::Add(const SimulatedMatchResult& result) {
    ++numMatches;
    numEndedByClock += result.endedByClock ? 1 : 0;
    if (result.isBetweenSides) ++winsOnMaps[result.mapName][result.winner];
    AddLeaders(result.leaders);
    sumWaves += result.wavesSurvived;
    // Asks whether there is a value at all, not whether it is true: a match whose newcomer lost
    // counts here but not in the next line.
    numNewcomers += result.newcomerWon ? 1 : 0;
    numNewcomersWon += result.newcomerWon.value_or(false) ? 1 : 0;
    numDefended += result.winner == "players" ? 1 : 0;
    // A negative number stands for a match without a first shrink. It must not enter the average,
    // so such matches aren't counted in numShrinks either.
    if (result.aliveAtFirstShrink >= 0) {
        sumAliveAtFirstShrink += result.aliveAtFirstShrink;
        ++numShrinks;
    }
    fightSeconds.insert(fightSeconds.end(), result.fightSeconds.begin(), result.fightSeconds.end());
    // At least 1, so that a match with a single player doesn't divide by zero.
    const double numOthers = std::max(static_cast<double>(result.players.size()) - 1, 1.0);
    for (const auto& [id, player] : result.players) {
        Row& row = rows[player.character];
        ++row.played;
        row.won += player.won ? 1 : 0;
        // The share of the others this player left behind. Among 8 players rank 1 gives 1, rank 3
        // gives 1 - 2 / 7 = 0.71 and rank 8 gives 0. A rank of 0 adds nothing.
        if (player.rank > 0) row.sumAheadOf += 1 - (player.rank - 1) / numOthers;
        row.kills += player.kills;
        row.built += player.built;
        longestStandstill = std::max(longestStandstill, player.secondsStanding);
        secondsWithMagic += player.secondsWithMagic;
        secondsShortOfMana += player.secondsShortOfMana;
        for (const auto& [ability, count] : player.found)
            finds[ability].found += count;
        for (const auto& [ability, count] : player.used)
            finds[ability].used += count;
    }
}

// Goes through the leaders noted during a match, where 0 means that nobody led. For 0, 2, 2, 5, 0,
// 5, 2 it counts two changes, 2 to 5 and 5 to 2. The entry halfway is 5 and the last leader is 2,
// so the lead was not kept.
void BalanceTable::AddLeaders(const std::vector<int>& leaders) {
    int leader = 0;
    for (const int next : leaders) {
        if (next == 0 || next == leader) continue;
        // The first to lead takes the lead from nobody, so that is no change.
        numNewLeaders += leader != 0 ? 1 : 0;
        leader = next;
    }
    const int halfway = leaders.empty() ? 0 : leaders[leaders.size() / 2];
    // Matches without a leader at half time stay out of the share of kept leads, though their
    // changes have been counted by now.
    if (halfway == 0 || leader == 0) return;
    ++numWithLeader;
    numKeptLead += halfway == leader ? 1 : 0;
}

std::string BalanceTable::ToString() {
    std::string text = DescribeCharacters() + DescribeFinds() + DescribeSides() + DescribeLeaders();
    std::sort(fightSeconds.begin(), fightSeconds.end());
    // Needs the sorted list. The position is rounded down: with 10 fights the median is at 0.5 * 9
    // = 4.5, so the fifth shortest is taken, with no mean of the middle two. Without fights it
    // gives 0.
    const auto at = [&](double share) {
        if (fightSeconds.empty()) return 0.0F;
        return fightSeconds[static_cast<std::size_t>(share * static_cast<double>(fightSeconds.size() - 1))];
    };
    // Doubles as the test for matches with waves, and keeps the division from running with no
    // matches.
    if (sumWaves > 0) {
        text += Format("\n{0:.0f} % defended, {1:.1f} waves survived on average", 100.0 * numDefended / numMatches,
                       1.0 * sumWaves / numMatches);
    }
    if (numNewcomers > 0) text += Format("\nthe newcomer won {0:.0f} %", 100.0 * numNewcomersWon / numNewcomers);
    if (numShrinks > 0) {
        text += Format("\n{0:.0f} % lived when the zone first moved", 100 * sumAliveAtFirstShrink / numShrinks);
    }
    return text + Format(
                      "\nfights last {0:.0f} to {1:.0f} s (median {2:.0f}); {3} of {4} matches ended by the clock; "
                      "nobody stood still longer than {5} s\n",
                      at(0.1), at(0.9), at(0.5), numEndedByClock, numMatches, longestStandstill);
}

std::string BalanceTable::DescribeCharacters() const {
    std::string text = Format("\n{0:<16}{1:>8}{2:>8}{3:>10}{4:>12}{5:>10}{6:>10}\n", "character", "played", "won",
                              "won in %", "ahead of %", "kills", "built");
    for (const auto& [character, row] : rows) {
        // A double, so that kills and buildings per match aren't cut to whole numbers, and at
        // least 1 against a division by zero.
        const double played = std::max(row.played, 1);
        text += Format("{0:<16}{1:>8}{2:>8}{3:>10.1f}{4:>12.1f}{5:>10.2f}{6:>10.2f}\n", NameOf(character), row.played,
                       row.won, 100 * row.won / played, 100 * row.sumAheadOf / played, row.kills / played,
                       row.built / played);
    }
    return text;
}

std::string BalanceTable::DescribeFinds() const {
    std::vector<std::pair<AbilityType, Find>> sorted;
    double total = 0;
    for (const auto& [ability, find] : finds) {
        // Abilities that were used but never picked up have an entry too, as Add counts both in
        // the same map. They would be rows of zeros with a use.
        if (find.found == 0) continue;
        sorted.emplace_back(ability, find);
        total += find.found;
    }
    if (sorted.empty()) return {};
    // Most frequent first. Being stable, it leaves equal counts in the order of the map, so equal
    // results give equal reports.
    std::stable_sort(sorted.begin(), sorted.end(),
                     [](const auto& one, const auto& other) { return one.second.found > other.second.found; });
    std::string text = Format("\n{0:<24}{1:>8}{2:>10}{3:>8}\n", "picked up", "times", "in %", "used");
    for (const auto& [ability, find] : sorted)
        text +=
            Format("{0:<24}{1:>8}{2:>10.1f}{3:>8}\n", NameOf(ability), find.found, 100 * find.found / total, find.used);
    // Seconds short of mana are set against those with magic in hand, not against whole fights.
    // The lower bound of 1 covers the case that nobody had any.
    return text + Format("\nin {0:.0f} % of a fight's seconds the mana was short for something in hand\n",
                         100.0 * secondsShortOfMana / std::max(secondsWithMagic, 1));
}

std::string BalanceTable::DescribeLeaders() const {
    // The two numbers below have different bases: kept leads are measured by matches with a leader
    // at half time, changes by all matches.
    if (numWithLeader == 0) return {};
    return Format(
        "\nwho led halfway was first at the end in {0:.0f} % of the matches; the lead changed {1:.1f} times in each\n",
        100.0 * numKeptLead / numWithLeader, 1.0 * numNewLeaders / numMatches);
}

std::string BalanceTable::DescribeSides() const {
    std::string text;
    for (const auto& [map, wins] : winsOnMaps) {
        text += "\n" + map + ":";
        for (const auto& [side, count] : wins)
            text += Format(" {0} {1}", side, count);
    }
    // Stays empty without matches between sides, so that the report gets no stray blank line.
    return text.empty() ? text : text + "\n";
}

}  // namespace zandrel
