/*
 * Starts a match of fifty, lets it run on for twenty seconds and then times single frames of it,
 * played only or drawn as well. The one client serves all iterations, so each goes on in the game
 * where the one before stopped. The same step is used for warming up and for measuring, and both
 * clocks start only after the warm frames.
 */
#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <ctime>

#include "MatchOfFifty.h"
#include "engine/draw/Window.h"

namespace zandrel {
namespace {

/// Frames of a match among bots on this machine, its server included; drawn on 1280 × 720 pixels, or only played.
void PlayMatch(benchmark::State& state) {
    constexpr double FRAME = 1.0 / 60;
    constexpr int FRAMES_TO_READ_PICTURES = 60;
    const bool isDrawn = state.range(0) != 0;
    TestClient client(TestClient::Art::LOADED);
    client.Play(NetworkRoomMode::ROYALE_MODE);
    BeginMatchOfFifty(client);
    client.RunUntil([&client] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120);
    client.Run(20);
    Window window(client.scene, "Benchmark", Window::Place::OFF_SCREEN);
    // The window is opened in both cases; without a renderer the step below returns before it
    // touches the window.
    if (!isDrawn) client.scene.renderer = nullptr;
    const auto frame = [&] {
        client.Frames(1, FRAME);
        if (!isDrawn) return;
        // Finish comes before Present, so what it waits for was handed over in an earlier step,
        // not in this one.
        window.Finish();
        window.Present();
    };
    for (int warm = 0; warm < FRAMES_TO_READ_PICTURES; ++warm)
        frame();

    using Clock = std::chrono::steady_clock;
    double best = 1;
    const std::clock_t before = std::clock();
    for (auto _ : state) {
        const auto start = Clock::now();
        frame();
        best = std::min(best, std::chrono::duration<double>(Clock::now() - start).count());
    }
    constexpr double MILLISECONDS = 1000;
    // If 600 frames took 4.8 seconds of processor time, `work_ms` is 8, whatever the wall clock
    // says.
    const double seconds = static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC;
    state.counters["best_ms"] = best * MILLISECONDS;
    // Of all cores together, which tells more than the time when others work as well.
    state.counters["work_ms"] = seconds * MILLISECONDS / static_cast<double>(state.iterations());
    if (!isDrawn) return;
    state.counters["calls"] = window.NumDrawCalls();
    constexpr double MEGABYTE = 1024 * 1024;
    state.counters["textures_mb"] = static_cast<double>(window.TextureMemory()) / MEGABYTE;
}
BENCHMARK(PlayMatch)->ArgName("drawn")->Arg(0)->Arg(1)->Iterations(600)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace zandrel
