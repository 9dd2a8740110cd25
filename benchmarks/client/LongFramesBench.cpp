#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <iostream>
#include <thread>
#include <utility>

#include "LongFrames.h"
#include "MatchOfFifty.h"
#include "client/developer/RestlessPlayer.h"
#include "client/startup/StartupManager.h"
#include "client/ui/UIManager.h"
#include "core/Format.h"
#include "core/Random.h"
#include "engine/draw/Window.h"

namespace zandrel {
namespace {

constexpr double FRAME = 1.0 / 60;

/// The longest frame on the way from the waiting area into a match with 50 players, without drawing. In the first match
/// of a client, and in later ones.
void EnterMatch(benchmark::State& state) {
    constexpr double SECONDS_AT_HOME = 3;
    for (auto _ : state) {
        TestClient client(TestClient::Art::LOADED);
        client.Run(SECONDS_AT_HOME);
        double longest = 0;
        for (int match = 0; match < state.range(0); ++match) {
            if (match > 0) {
                const double start = LongFrames::OwnMilliseconds();
                client.hub->LeaveGame();
                state.counters["home_ms"] = LongFrames::OwnMilliseconds() - start;
            }
            client.Play(NetworkRoomMode::ROYALE_MODE);
            BeginMatchOfFifty(client);
            longest = 0;
            for (int framesInMatch = 0; framesInMatch < 200;) {
                const double start = LongFrames::OwnMilliseconds();
                client.Frames(1, FRAME);
                longest = std::max(longest, LongFrames::OwnMilliseconds() - start);
                if (client.hub->gameState == GameState::OFFLINE_PLAYING) ++framesInMatch;
            }
        }
        state.SetIterationTime(longest / 1e3);
        state.counters["objects"] = static_cast<double>(client.hub->allGameObjects.Size());
    }
}
BENCHMARK(EnterMatch)->ArgName("match")->Arg(1)->Arg(2)->Iterations(5)->Unit(benchmark::kMillisecond)->UseManualTime();

/// A client that is drawn, and what its longest frames were busy with.
struct DrawnClient : TestClient {
    explicit DrawnClient(std::size_t numFramesKept) : TestClient(Art::LOADED), frames(numFramesKept) {}

    void DrawFrame(const std::string& moment) {
        frames.Begin();
        Frames(1, FRAME);
        window.Present();
        longest = std::max(longest, frames.End(moment));
        window.Finish();  // as a display does: otherwise a later frame waits for all that were drawn before
    }
    /// As often as a display shows one. Meanwhile other threads read pictures.
    void ShowFrame(const std::string& moment) {
        const auto start = std::chrono::steady_clock::now();
        DrawFrame(moment);
        std::this_thread::sleep_until(start + std::chrono::duration<double>(FRAME));
    }
    /// As the game begins.
    void ShowLoadingScreen() {
        constexpr int FRAMES_OF_LOADING = 20;
        LoadingScreenManager& loadingScreen = scene.System<StartupManager>().loadingScreenManager;
        loadingScreen.ShowLoadingScreen();
        for (int frame = 0; frame < FRAMES_OF_LOADING; ++frame)
            ShowFrame("while loading");
        loadingScreen.HideLoadingScreen();
    }
    void LookAround(const std::string& moment) {
        constexpr int FRAMES_TO_LOOK_AROUND = 240;  // a match begins by itself after ten seconds
        for (int frame = 0; frame < FRAMES_TO_LOOK_AROUND; ++frame)
            ShowFrame(moment);
    }
    double TakeLongest() { return std::exchange(longest, 0); }
    /// Frames that are not measured.
    template <class Condition>
    void ShowUntil(Condition condition) {
        while (!condition()) {
            Frames(1, FRAME);
            window.Present();
            window.Finish();
        }
    }
    bool IsWaitingForMatch() const {
        return hub->gameState == GameState::OFFLINE_WAITING_FOR_PLAYERS && hub->localPlayer;
    }

    Window window{scene, "Benchmark", Window::Place::OFF_SCREEN};
    LongFrames frames;
    double longest = 0;
};

/// The longest frames of a game that was just opened, drawn: at home, and on the way into its first match, with 50
/// players.
void BeginCold(benchmark::State& state) {
    constexpr int FRAMES_IN_MATCH = 300;
    constexpr int FRAMES_TO_KEEP = 10;
    for (auto _ : state) {
        DrawnClient client(FRAMES_TO_KEEP);
        client.ShowLoadingScreen();
        state.counters["loading_ms"] = client.TakeLongest();
        client.LookAround("at home");
        state.counters["home_ms"] = client.TakeLongest();
        client.hub->desiredRoomMode = NetworkRoomMode::ROYALE_MODE;
        client.hub->ConnectForPlay();
        while (!client.IsWaitingForMatch())
            client.ShowFrame("into the waiting area");
        client.LookAround("in the waiting area");
        state.counters["waiting_ms"] = client.TakeLongest();
        BeginMatchOfFifty(client);
        for (int inMatch = 0; inMatch < FRAMES_IN_MATCH;) {
            const bool isPlaying = client.hub->gameState == GameState::OFFLINE_PLAYING;
            client.ShowFrame(isPlaying ? Format("{0} frames into the match", inMatch) : "into the match");
            if (isPlaying) ++inMatch;
        }
        state.counters["match_ms"] = client.TakeLongest();
        client.frames.Print(std::cout);
    }
}
BENCHMARK(BeginCold)->Iterations(1)->Unit(benchmark::kMillisecond);

/// Five minutes of matches with 50 players, drawn, from the moment in which the map lies there: the ten longest frames,
/// and how many were longer than the frames of a display.
void PlayFiveMinutes(benchmark::State& state) {
    constexpr int FRAMES_TO_PLAY = 5 * 60 * 60;
    constexpr int FRAMES_TO_KEEP = 10;
    constexpr double LIMIT = 8;
    for (auto _ : state) {
        DrawnClient client(FRAMES_TO_KEEP);
        client.ShowLoadingScreen();
        client.LookAround("at home");
        client.frames.Forget();
        client.TakeLongest();
        Random chance(7);
        RestlessPlayer player(client.scene, chance);
        const RoutineHandle hands = client.scene.Start(player.Fight());
        int numLong = 0;
        double total = 0;
        for (int played = 0, match = 1; played < FRAMES_TO_PLAY; ++match) {
            client.hub->desiredRoomMode = NetworkRoomMode::ROYALE_MODE;
            client.hub->ConnectForPlay();
            client.ShowUntil([&client] { return client.IsWaitingForMatch(); });
            BeginMatchOfFifty(client);
            const auto isOn = [&client] {
                const GameState now = client.hub->gameState;
                return now == GameState::OFFLINE_PLAYING || now == GameState::DEATH;
            };
            client.ShowUntil([&] { return isOn() && client.hub->uiManager->overlayState != OverlayState::LOADING; });
            for (int frame = 0; isOn() && played < FRAMES_TO_PLAY; ++frame, ++played) {
                client.DrawFrame(Format("in match {0} after {1} s", match, frame / 60));
                const double milliseconds = client.TakeLongest();
                total += milliseconds;
                if (milliseconds > LIMIT) ++numLong;
            }
            client.hub->LeaveGame();
        }
        state.counters["average_ms"] = total / FRAMES_TO_PLAY;
        state.counters["longer_than_8_ms"] = numLong;
        client.frames.Print(std::cout);
    }
}
BENCHMARK(PlayFiveMinutes)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace zandrel
