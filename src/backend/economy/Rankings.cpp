#include "backend/economy/Rankings.h"

#include <algorithm>
#include <cstdint>
#include <vector>

#include "Configuration.pb.h"

#include "backend/Office.h"
#include "backend/economy/RewardInbox.h"
#include "backend/economy/Seasons.h"
#include "core/Clock.h"
#include "rules/configuration/ConfigurationManager.h"
#include "schema/DateText.h"

namespace zandrel {

namespace {

constexpr const char* PERIOD = "rankingPeriod";  // among the notes: for which season the medals were won

/// The number of the season that runs, counted from the first one; 0 without any.
int PeriodAt(const GameRules& rules, std::int64_t now) {
    const auto* season = RunningSeason(rules, now);
    if (!season) return 0;
    const auto& events = rules.Configuration().Configuration().eventdatas();
    return 1 + static_cast<int>(std::ranges::count_if(events, [&](const auto& event) {
               return event.has_battlepassdisplay() && event.startdate() < season->startdate();
           }));
}

/// Those who have medals and a name, the best first.
std::vector<std::string> Competitors(Office& office) {
    std::vector<std::string> uids;
    for (const Store::Row& row :
         office.store.Run("SELECT uid FROM accounts WHERE nameKey IS NOT NULL AND document ->> 'totalMedals' > 0 "
                          "ORDER BY document ->> 'totalMedals' DESC, nameKey"))
        uids.push_back(row.Text(0));
    return uids;
}

/// Nobody wins against themselves: a place only pays when at least twice as many compete for it.
Json PrizesFor(const GameRules& rules, std::size_t numCompetitors) {
    Json prizes = Json::array();
    for (const Json& band : rules.Numbers().at("ranking").at("prizeTable")) {
        if (band.at("maxRank").get<std::size_t>() * 2 <= numCompetitors) prizes.push_back(band);
    }
    return prizes;
}

void PayPrize(Account& account, int rank, const Json& prizes, std::int64_t now) {
    const auto band =
        std::ranges::find_if(prizes, [rank](const Json& prize) { return rank <= prize.at("maxRank").get<int>(); });
    if (band == prizes.end()) return;
    Json reward{{"rewardID", "reward_ranking"}, {"messageLocID", "Rewards/RankingMessage"}, {"rank", rank}};
    reward.update(band->at("reward"));
    PutIntoInbox(account, std::move(reward), now);
}

/// What a guardian has above the threshold is halved.
void DrawCloser(Account& account, int threshold) {
    int lost = 0;
    for (Json& guardian : account.document["unlockedCharacters"]) {
        const int medals = guardian.at("medals");
        const int kept = medals > threshold ? threshold + (medals - threshold) / 2 : medals;
        guardian["medals"] = kept;
        lost += medals - kept;
    }
    Json& total = account.document["totalMedals"];
    total = std::max(0, total.get<int>() - lost);
}

}  // namespace

Json DescribeRanking(Office& office) {
    const std::int64_t now = office.clock.UtcMilliseconds();
    const auto* season = RunningSeason(office.rules, now);
    constexpr std::int64_t DAY = 24LL * 3600 * 1000;
    const auto end = season ? FromDateText(season->enddate()) : std::nullopt;
    return {{"currentPeriod", std::to_string(PeriodAt(office.rules, now))},
            {"medalThreshold", office.rules.Numbers().at("ranking").at("medalThreshold")},
            {"prizeTable", PrizesFor(office.rules, Competitors(office).size())},
            {"endTime", end.value_or((now / DAY + 1) * DAY)}};
}

void EndRankings(Office& office) {
    const std::int64_t now = office.clock.UtcMilliseconds();
    const int period = PeriodAt(office.rules, now);
    if (period == 0) return;
    const auto behind = office.store.Run(
        "SELECT uid, notes ->> 'rankingPeriod' FROM accounts WHERE coalesce(notes ->> 'rankingPeriod', 0) < ?1",
        period);
    if (behind.empty()) return;
    const std::vector<std::string> competitors = Competitors(office);
    const Json prizes = PrizesFor(office.rules, competitors.size());
    const int threshold = office.rules.Numbers().at("ranking").at("medalThreshold");
    for (const Store::Row& row : behind) {
        Account account = office.accounts.Load(row.Text(0));
        if (row.Number(1) > 0) {  // new accounts have nothing behind them
            const auto place = std::ranges::find(competitors, account.uid);
            if (place != competitors.end()) {
                PayPrize(account, static_cast<int>(place - competitors.begin()) + 1, prizes, now);
            }
            DrawCloser(account, threshold);
        }
        account.notes[PERIOD] = period;
        office.accounts.Save(account);
    }
}

}  // namespace zandrel
