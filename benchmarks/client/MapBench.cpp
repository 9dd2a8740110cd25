#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>

#include "client/arena/TileMapManager.h"
#include "client/map/MinimapManager.h"
#include "client/objects/Stage.h"
#include "protocol/CastleTemplate.h"

namespace zandrel {
namespace {

/// All that is done to show the largest map once its things lie there: ground, tall grass, roofs and the picture for
/// the small map. `worst_frame_ms` is the longest of the frames that follow.
void RefreshLargestMap(benchmark::State& state) {
    Stage stage(TestClient::Art::LOADED);
    SharedGameManager& shared = *stage.hub->sharedGameManager;
    shared.PlacePrimaryCastleTemplate(*shared.LoadCastleTemplate("TileMap_Royale_OldKingdom"), 50);
    using Clock = std::chrono::steady_clock;
    double worst = 0;
    for (auto _ : state) {
        stage.hub->tileMapManager->RefreshAllTiles();
        stage.hub->minimapManager->PrepareBoxMinimap();
        state.PauseTiming();
        for (int frame = 0; frame < 5; ++frame) {
            const auto start = Clock::now();
            stage.Frames(1, 1.0 / 60);
            benchmark::DoNotOptimize(stage.scene.Paint());
            worst = std::max(worst, std::chrono::duration<double, std::milli>(Clock::now() - start).count());
        }
        state.ResumeTiming();
    }
    state.counters["worst_frame_ms"] = worst;
}
BENCHMARK(RefreshLargestMap)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace zandrel
