#include <benchmark/benchmark.h>

#include "backend/TestOffice.h"
#include "backend/economy/Rankings.h"

namespace zandrel {
namespace {

/// As many players as stood in the rankings of a large server, all like the first one but for their medals.
void Fill(TestOffice& backend) {
    constexpr double FIRST_DAY = 20'500.0 * 24 * 3600;  // 2026-02-16
    backend.clock.Advance(FIRST_DAY - static_cast<double>(backend.clock.UtcMilliseconds()) / 1000);
    const std::string token = backend.NewUser();
    backend.Call("SaveUserData", {{"userName", "First"}}, token);
    backend.office.EndSeason();
    backend.office.Do([&] {
        backend.office.store.Run(
            "WITH RECURSIVE numbers (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < 100000) "
            "INSERT INTO accounts (uid, nameKey, document, state, notes) "
            "SELECT 'player' || n, 'player' || n, json_set(document, '$.userName', 'Player' || n, '$.totalMedals', "
            "1 + n * 7919 % 20000, '$.unlockedCharacters[0].medals', 1 + n * 7919 % 3000), state, notes "
            "FROM numbers, accounts WHERE uid NOT LIKE 'player%'");
    });
}

/// Everybody else waits meanwhile, matches included.
void LookAtRankings(benchmark::State& state) {
    TestOffice backend;
    Fill(backend);
    std::size_t shown = 0;
    for (auto _ : state) {
        backend.office.Do([&] {
            const Json standings = DescribeStandings(backend.office, 0, "player4711");
            shown = standings.at("topPlayersData").at("scores").size();
        });
    }
    state.counters["shown"] = static_cast<double>(shown);
}
BENCHMARK(LookAtRankings)->Unit(benchmark::kMillisecond);

/// The longest of the moments in which a new season begins for all.
void BeginSeason(benchmark::State& state) {
    constexpr double DAY = 24 * 3600;
    TestOffice backend;
    Fill(backend);
    for (auto _ : state) {
        backend.clock.Advance(60 * DAY);
        double longest = 0;
        for (int portion = 0; portion < 100; ++portion) {
            const SystemClock clock;
            const double start = clock.Seconds();
            backend.office.EndSeason();
            longest = std::max(longest, clock.Seconds() - start);
        }
        state.SetIterationTime(longest);
    }
}
BENCHMARK(BeginSeason)->Iterations(3)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace zandrel
