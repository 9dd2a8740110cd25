/*
 * Ranks players by medals and closes each season for them. DescribeRanking and DescribeStandings
 * only read. EndRankings does its work over many calls: the first one in a new period writes the
 * winners to openPrizes, the following ones pay them, and only when fewer prizes are left than a
 * call can handle do accounts enter the period and lose medals. Each account notes the period it
 * is in, and that note tells which ones still have to move on, or back after a wrong clock.
 */
#include "backend/economy/Rankings.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "Configuration.pb.h"

#include "backend/Office.h"
#include "backend/economy/RewardInbox.h"
#include "backend/economy/Seasons.h"
#include "core/Clock.h"
#include "rules/configuration/ConfigurationManager.h"
#include "schema/DateText.h"

namespace zandrel {

namespace {

// Among the notes: for which season the medals were won, and what the end of the one before has changed.
constexpr const char* PERIOD = "rankingPeriod";
// The queries in EndRankings spell out both names, so a change here has to be made there as well.
constexpr const char* LAST_END = "lastRankingEnd";

/// The number of the season that runs, counted from the first one; 0 without any.
int PeriodAt(const GameRules& rules, std::int64_t now) {
    const auto* season = RunningSeason(rules, now);
    if (!season) return 0;
    const auto& events = rules.Configuration().Configuration().eventdatas();
    // Start dates are compared as text, so they must be written in a form that sorts by time. With
    // three earlier seasons the number is 4. Past seasons have to stay in the configuration:
    // without one of them the number would fall, and accounts would seem to be ahead of it.
    return 1 + static_cast<int>(std::ranges::count_if(events, [&](const auto& event) {
               return event.has_battlepassdisplay() && event.startdate() < season->startdate();
           }));
}

/// Of those who have medals and a name.
std::size_t NumCompetitors(Office& office) {
    const auto counts = office.store.Run("SELECT sum(players) FROM medalCounts WHERE guardian = 0");
    return static_cast<std::size_t>(counts.at(0).Number(0));
}

/// Nobody wins against themselves: a place only pays when at least twice as many compete for it.
Json PrizesFor(const GameRules& rules, std::size_t numCompetitors) {
    Json prizes = Json::array();
    for (const Json& band : rules.Numbers().at("ranking").at("prizeTable")) {
        // With 150 competitors a band that ends at rank 50 stays, since 100 <= 150, while one that
        // ends at rank 100 would need 200.
        if (band.at("maxRank").get<std::size_t>() * 2 <= numCompetitors) prizes.push_back(band);
    }
    return prizes;
}

// The first band that reaches down to the rank wins, so the table must be sorted by maxRank: with
// bands to 1, 10 and 100, rank 7 gets the second. The whole table is used here because NoteWinners
// has already left out the ranks that do not pay.
void PayPrize(Account& account, int rank, std::int64_t now, const GameRules& rules) {
    const Json& prizes = rules.Numbers().at("ranking").at("prizeTable");
    const auto band =
        std::ranges::find_if(prizes, [rank](const Json& prize) { return rank <= prize.at("maxRank").get<int>(); });
    if (band == prizes.end()) return;
    Json reward{{"rewardID", "reward_ranking"}, {"messageLocID", "Rewards/RankingMessage"}, {"rank", rank}};
    reward.update(band->at("reward"));
    PutIntoInbox(account, std::move(reward), now);
}

// Takes a negative number for a loss. The total moves along with the guardian and is held at 0 or
// above.
void AddMedals(Account& account, Json& guardian, int medals) {
    guardian["medals"] = guardian.at("medals").get<int>() + medals;
    Json& total = account.document["totalMedals"];
    total = std::max(0, total.get<int>() + medals);
}

/// What a guardian has above the threshold is halved. Returns what each has lost.
Json DrawCloser(Account& account, int threshold) {
    Json lost = Json::object();
    for (Json& guardian : account.document["unlockedCharacters"]) {
        const int surplus = guardian.at("medals").get<int>() - threshold;
        if (surplus <= 0) continue;
        // The odd medal is lost: with a threshold of 500, a guardian with 507 has a surplus of 7,
        // keeps 3 of it and loses 4. The key is the id as text, and ReturnToPeriod must build it
        // in the same way.
        lost[guardian.at("metaID").dump()] = surplus - surplus / 2;
        AddMedals(account, guardian, surplus / 2 - surplus);
    }
    return lost;
}

}  // namespace

Json DescribeRanking(Office& office) {
    const std::int64_t now = office.clock.UtcMilliseconds();
    const auto* season = RunningSeason(office.rules, now);
    constexpr std::int64_t DAY = 24LL * 3600 * 1000;
    // Without a season, or with an end date that cannot be read, the next midnight in UTC is given
    // as the end.
    const auto end = season ? FromDateText(season->enddate()) : std::nullopt;
    return {{"currentPeriod", std::to_string(PeriodAt(office.rules, now))},
            {"medalThreshold", office.rules.Numbers().at("ranking").at("medalThreshold")},
            {"prizeTable", PrizesFor(office.rules, NumCompetitors(office))},
            {"endTime", end.value_or((now / DAY + 1) * DAY)}};
}

Json DescribeStandings(Office& office, std::int64_t guardian, const std::string& uid) {
    Json scores = Json::array();
    for (const Store::Row& row :
         office.store.Run("SELECT uid, name, medals FROM medals WHERE guardian = ?1 ORDER BY medals DESC, nameKey "
                          "LIMIT 100",
                          guardian))
        scores.push_back({{"userID", row.Text(0)}, {"userName", row.Text(1)}, {"medals", row.Number(2)}});
    Json standings{{"topPlayersData", {{"scores", std::move(scores)}}}};
    // The plus sign keeps SQLite from using an index on the guardian, so that the row is looked up
    // by the player. Without such a row the answer holds the top list alone.
    const auto own =
        office.store.Run("SELECT name, medals FROM medals WHERE uid = ?1 AND +guardian = ?2", uid, guardian);
    if (own.empty()) return standings;
    const std::int64_t medals = own[0].Number(1);
    // The percentile is the share of players with fewer medals: 60 of 80 gives 100 * 60 / 80 = 75.
    // Players with equally many are not counted as beaten. The sums come from counts for each
    // number of medals, which saves going through all players.
    const auto counts = office.store.Run(
        "SELECT sum(players), sum(players) FILTER (WHERE medals < ?2) FROM medalCounts WHERE guardian = ?1", guardian,
        medals);
    standings["rankingsData"] = {{"userId", uid},
                                 {"userName", own[0].Text(0)},
                                 {"medals", medals},
                                 {"rankPercentile", 100 * counts.at(0).Number(1) / counts.at(0).Number(0)}};
    return standings;
}

// --- The end of a season ---------------------------------------------------------------------------------------------

namespace {

/// New accounts have nothing behind them.
void EnterPeriod(Office& office, Account& account, int period) {
    // An account without a period only gets the number, and its medals stay. For others the loss
    // is noted, replacing the note of the end before, so one step back is possible and no more.
    if (const int before = account.notes.value(PERIOD, 0); before > 0) {
        const Json lost = DrawCloser(account, office.rules.Numbers().at("ranking").at("medalThreshold"));
        account.notes[LAST_END] = {{"period", before}, {"lost", lost}};
    }
    account.notes[PERIOD] = period;
    office.accounts.Save(account);
}

/// The clock was ahead, and the season goes on. Its prizes stay with those who have them: none is paid twice.
void ReturnToPeriod(Office& office, Account& account) {
    // The note is taken out as it is used, so the same medals cannot be given back twice. What was
    // won in the meantime stays on top, and a guardian that lost nothing gets 0.
    const Json end = std::exchange(account.notes[LAST_END], nullptr);
    account.notes.erase(LAST_END);
    for (Json& guardian : account.document["unlockedCharacters"])
        AddMedals(account, guardian, end.at("lost").value(guardian.at("metaID").dump(), 0));
    account.notes[PERIOD] = end.at("period");
    office.accounts.Save(account);
}

/// Whoever stands high enough for one, while nobody has lost any medals yet.
void NoteWinners(Office& office, int period) {
    // The bands are settled by the number of competitors at this moment. Equal medals are ordered
    // by nameKey, as in the standings, so each rank goes to one player.
    const Json prizes = PrizesFor(office.rules, NumCompetitors(office));
    if (prizes.empty()) return;
    const std::int64_t lastRank = prizes.back().at("maxRank");
    std::int64_t rank = 0;
    for (const Store::Row& row :
         office.store.Run("SELECT uid FROM medals WHERE guardian = 0 ORDER BY medals DESC, nameKey LIMIT ?1", lastRank))
        office.store.Run("INSERT INTO openPrizes VALUES (?1, ?2, ?3)", period, ++rank, row.Text(0));
}

/// So many, or fewer where no more are left.
std::int64_t PayPrizes(Office& office, std::int64_t most) {
    const auto winners =
        office.store.Run("SELECT period, rank, uid FROM openPrizes ORDER BY period, rank LIMIT ?1", most);
    for (const Store::Row& winner : winners) {
        // The entry goes first, whether or not it leads to a payment. A deleted account or one
        // that is passed over would otherwise come up again in each call.
        office.store.Run("DELETE FROM openPrizes WHERE period = ?1 AND rank = ?2", winner.Number(0), winner.Number(1));
        if (!office.accounts.Exists(winner.Text(2))) continue;
        Account account = office.accounts.Load(winner.Text(2));
        const int before = account.notes.value(PERIOD, 0);
        // Accounts without a period have not played in an earlier season, and those already in
        // this period or a later one are past its prizes. This is why winners must be paid before
        // EnterPeriod touches them.
        if (before == 0 || before >= winner.Number(0)) continue;
        PayPrize(account, static_cast<int>(winner.Number(1)), office.clock.UtcMilliseconds(), office.rules);
        office.accounts.Save(account);
    }
    return static_cast<std::int64_t>(winners.size());
}

}  // namespace

bool EndRankings(Office& office) {
    constexpr std::int64_t AT_ONCE = 5;
    const int period = PeriodAt(office.rules, office.clock.UtcMilliseconds());
    if (period == 0) return false;
    // The row is new only the first time a period is seen, so winners are noted once, even if the
    // clock goes back and the period begins again. NumChanged must be asked before any other
    // statement runs.
    office.store.Run("INSERT OR IGNORE INTO paidPeriods VALUES (?1)", period);
    if (office.store.NumChanged() > 0) NoteWinners(office, period);
    // Prizes, accounts that move on and accounts that return share one allowance. Five prizes
    // leave 0, so no account moves in that call. It cannot fall below 0, which matters because
    // SQLite reads a negative LIMIT as no limit.
    std::int64_t left = AT_ONCE - PayPrizes(office, AT_ONCE);
    for (const Store::Row& row : office.store.Run(
             "SELECT uid FROM accounts WHERE coalesce(notes ->> 'rankingPeriod', 0) < ?1 LIMIT ?2", period, left)) {
        Account account = office.accounts.Load(row.Text(0));
        EnterPeriod(office, account, period);
        --left;
    }
    for (const Store::Row& row :
         office.store.Run("SELECT uid FROM accounts WHERE coalesce(notes ->> 'rankingPeriod', 0) > ?1 "
                          "AND notes ->> 'lastRankingEnd' IS NOT NULL LIMIT ?2",
                          period, left)) {
        Account account = office.accounts.Load(row.Text(0));
        ReturnToPeriod(office, account);
        --left;
    }
    // Two prizes and one account leave 2, which is less than 5: something was done, and there may
    // be more to do.
    return left < AT_ONCE;
}

}  // namespace zandrel
