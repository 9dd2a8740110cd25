#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <ctime>
#include <utility>

#include "client/TestClient.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/player/PlayerHandler.h"
#include "engine/draw/Window.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"

namespace zandrel {
namespace {

/// From the waiting area on, with everybody whom a match has room for.
void Begin(TestClient& client) {
    client.hub->localPlayer->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(
        SetGameModeAndGameStateEvent{.networkGameState = NetworkGameState::PLAYING, .numPlayers = 49});
}

void BeginMatchOfFifty(TestClient& client) {
    client.Play(NetworkRoomMode::ROYALE_MODE);
    Begin(client);
}

/// Frames of a match among bots on this machine, its server included; drawn on 1280 × 720 pixels, or only played.
void PlayMatch(benchmark::State& state) {
    constexpr double FRAME = 1.0 / 60;
    constexpr int FRAMES_TO_READ_PICTURES = 60;
    const bool isDrawn = state.range(0) != 0;
    TestClient client(TestClient::Art::LOADED);
    BeginMatchOfFifty(client);
    client.RunUntil([&client] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120);
    client.Run(20);
    Window window(client.scene, "Benchmark", Window::Place::OFF_SCREEN);
    if (!isDrawn) client.scene.renderer = nullptr;
    const auto frame = [&] {
        client.Frames(1, FRAME);
        if (!isDrawn) return;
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
    const double seconds = static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC;
    state.counters["best_ms"] = best * MILLISECONDS;
    // Of all cores together, which tells more than the time when others work as well.
    state.counters["work_ms"] = seconds * MILLISECONDS / static_cast<double>(state.iterations());
    if (!isDrawn) return;
    state.counters["calls"] = window.NumDrawCalls();
    constexpr double MEGABYTE = 1024 * 1024;
    state.counters["textures_mb"] = static_cast<double>(window.TextureMemory()) / MEGABYTE;
}
/// The longest frame on the way from the waiting area into a match with 50 players: that in which most of the map is
/// placed. In the first match of a client, and in later ones.
void EnterMatch(benchmark::State& state) {
    constexpr double FRAME = 1.0 / 60;
    constexpr double SECONDS_AT_HOME = 3;
    using Clock = std::chrono::steady_clock;
    for (auto _ : state) {
        TestClient client(TestClient::Art::LOADED);
        client.Run(SECONDS_AT_HOME);
        double longest = 0;
        for (int match = 0; match < state.range(0); ++match) {
            if (match > 0) client.hub->LeaveGame();
            BeginMatchOfFifty(client);
            longest = 0;
            for (int framesInMatch = 0; framesInMatch < 200;) {
                const auto start = Clock::now();
                client.Frames(1, FRAME);
                longest = std::max(longest, std::chrono::duration<double>(Clock::now() - start).count());
                if (client.hub->gameState == GameState::OFFLINE_PLAYING) ++framesInMatch;
            }
        }
        state.SetIterationTime(longest);
        state.counters["objects"] = static_cast<double>(client.hub->allGameObjects.Size());
    }
}
BENCHMARK(EnterMatch)->ArgName("match")->Arg(1)->Arg(2)->Iterations(5)->Unit(benchmark::kMillisecond)->UseManualTime();

/// The longest frames of a game that was just opened, drawn: at home, and on the way into its first match, with 50
/// players. Only the main thread's own work counts, whatever else the machine does.
void BeginCold(benchmark::State& state) {
    constexpr double FRAME = 1.0 / 60;
    constexpr double SECONDS_TO_LOOK_AROUND = 4;  // at home, and where players wait
    constexpr int FRAMES_IN_MATCH = 300;
    const auto ownTime = [] {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
    };
    for (auto _ : state) {
        TestClient client(TestClient::Art::LOADED);
        Window window(client.scene, "Benchmark", Window::Place::OFF_SCREEN);
        double longest = 0;
        const auto frame = [&] {
            const double start = ownTime();
            client.Frames(1, FRAME);
            window.Present();
            longest = std::max(longest, ownTime() - start);
        };
        const SystemClock clock;
        const auto lookAround = [&] {
            for (const double end = clock.Seconds() + SECONDS_TO_LOOK_AROUND; clock.Seconds() < end;)
                frame();
        };
        frame();
        state.counters["first_ms"] = std::exchange(longest, 0);
        lookAround();
        state.counters["home_ms"] = std::exchange(longest, 0);
        client.hub->desiredRoomMode = NetworkRoomMode::ROYALE_MODE;
        client.hub->ConnectForPlay();
        while (client.hub->gameState != GameState::OFFLINE_WAITING_FOR_PLAYERS || !client.hub->localPlayer)
            frame();
        lookAround();
        state.counters["waiting_ms"] = std::exchange(longest, 0);
        Begin(client);
        for (int inMatch = 0; inMatch < FRAMES_IN_MATCH;) {
            frame();
            if (client.hub->gameState == GameState::OFFLINE_PLAYING) ++inMatch;
        }
        state.counters["match_ms"] = longest;
    }
}
BENCHMARK(BeginCold)->Iterations(1)->Unit(benchmark::kMillisecond);

BENCHMARK(PlayMatch)->ArgName("drawn")->Arg(0)->Arg(1)->Iterations(600)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace zandrel
