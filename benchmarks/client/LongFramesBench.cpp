#include <algorithm>
#include <benchmark/benchmark.h>
#include <iostream>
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
            if (match > 0) client.hub->LeaveGame();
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
    double TakeLongest() { return std::exchange(longest, 0); }

    Window window{scene, "Benchmark", Window::Place::OFF_SCREEN};
    LongFrames frames;
    double longest = 0;
};

/// The longest frames of a game that was just opened, drawn: at home, and on the way into its first match, with 50
/// players.
void BeginCold(benchmark::State& state) {
    // At home, and where players wait. Pictures are read meanwhile, and a busy machine draws fewer frames.
    constexpr double SECONDS_TO_LOOK_AROUND = 4;
    constexpr int FRAMES_TO_LOOK_AROUND = 240;
    constexpr int FRAMES_OF_LOADING = 20;
    constexpr int FRAMES_IN_MATCH = 300;
    constexpr int FRAMES_TO_KEEP = 10;
    for (auto _ : state) {
        DrawnClient client(FRAMES_TO_KEEP);
        const SystemClock clock;
        const auto lookAround = [&](const std::string& moment) {
            const double end = clock.Seconds() + SECONDS_TO_LOOK_AROUND;
            for (int frame = 0; frame < FRAMES_TO_LOOK_AROUND || clock.Seconds() < end; ++frame)
                client.DrawFrame(moment);
        };
        LoadingScreenManager& loadingScreen = client.scene.System<StartupManager>().loadingScreenManager;
        loadingScreen.ShowLoadingScreen();
        for (int frame = 0; frame < FRAMES_OF_LOADING; ++frame)
            client.DrawFrame("while loading");
        loadingScreen.HideLoadingScreen();
        state.counters["loading_ms"] = client.TakeLongest();
        lookAround("at home");
        state.counters["home_ms"] = client.TakeLongest();
        client.hub->desiredRoomMode = NetworkRoomMode::ROYALE_MODE;
        client.hub->ConnectForPlay();
        while (client.hub->gameState != GameState::OFFLINE_WAITING_FOR_PLAYERS || !client.hub->localPlayer)
            client.DrawFrame("into the waiting area");
        lookAround("in the waiting area");
        state.counters["waiting_ms"] = client.TakeLongest();
        BeginMatchOfFifty(client);
        for (int inMatch = 0; inMatch < FRAMES_IN_MATCH;) {
            const bool isPlaying = client.hub->gameState == GameState::OFFLINE_PLAYING;
            client.DrawFrame(isPlaying ? Format("{0} frames into the match", inMatch) : "into the match");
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
        Random chance(7);
        RestlessPlayer player(client.scene, chance);
        const RoutineHandle hands = client.scene.Start(player.Fight());
        int numLong = 0;
        double total = 0;
        for (int played = 0, match = 1; played < FRAMES_TO_PLAY; ++match) {
            client.Play(NetworkRoomMode::ROYALE_MODE);
            BeginMatchOfFifty(client);
            const auto isOn = [&client] {
                const GameState now = client.hub->gameState;
                return now == GameState::OFFLINE_PLAYING || now == GameState::DEATH;
            };
            client.RunUntil([&] { return isOn() && client.hub->uiManager->overlayState != OverlayState::LOADING; });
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
