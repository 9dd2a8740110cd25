#include <benchmark/benchmark.h>
#include <chrono>

#include "hosting/ResourceFolder.h"
#include "hosting/SimulatedMatch.h"
#include "rules/match/SharedGameManager.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {
namespace {

/// The second in which the map of a match with 50 players is placed, and all of them with it.
void PlaceMatch(benchmark::State& state) {
    const ResourceFolder resources(ResourceFolder::BesideProgram());
    for (auto _ : state) {
        SimulatedMatch host(resources, {.numPlayers = 50, .seed = 3});
        host.Start();
        std::chrono::duration<double> last{};
        while (host.Match().sharedGameManager->currentGameState != NetworkGameState::PLAYING) {
            const auto start = std::chrono::steady_clock::now();
            host.PlaySecond();
            last = std::chrono::steady_clock::now() - start;
        }
        state.SetIterationTime(last.count());
    }
}
BENCHMARK(PlaceMatch)->Unit(benchmark::kMillisecond)->UseManualTime();

}  // namespace
}  // namespace zandrel
