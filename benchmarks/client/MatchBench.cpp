#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>

#include "client/TestClient.h"
#include "engine/draw/Window.h"

namespace zandrel {
namespace {

/// A frame of a whole match among bots on this machine, its server included; drawn on 1280 × 720 pixels, or only
/// played.
void PlayMatch(benchmark::State& state) {
    constexpr double FRAME = 1.0 / 60;
    const bool isDrawn = state.range(0) != 0;
    TestClient client(TestClient::Art::LOADED);
    client.Play(NetworkRoomMode::ROYALE_MODE);
    client.RunUntil([&client] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120);
    client.Run(3);
    Window window(client.scene, "Benchmark", Window::Place::OFF_SCREEN);
    Renderer* renderer = client.scene.renderer;
    if (!isDrawn) client.scene.renderer = nullptr;
    double best = 1;
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        client.Frames(1, FRAME);
        if (isDrawn) {
            window.Finish();
            window.Present();
        }
        best = std::min(best, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
    client.scene.renderer = renderer;
    state.counters["best_ms"] = best * 1000;
    state.counters["players"] = static_cast<double>(client.hub->allPlayersObjectIds.Size());
    if (isDrawn) state.counters["calls"] = window.NumDrawCalls();
}
BENCHMARK(PlayMatch)->ArgName("drawn")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace zandrel
