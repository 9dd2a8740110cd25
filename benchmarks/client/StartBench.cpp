/*
 * Times the way from an empty machine to the lobby, and then single frames of a lobby that is
 * already there. A start has its own folder, backend and client in each iteration, so nothing is
 * left over from the one before. Its clock begins after the window is open and stops once a game
 * manager exists and the loading screen is gone.
 */
#include <benchmark/benchmark.h>
#include <optional>
#include <unistd.h>

#include "MeasureFrames.h"
#include "TemporaryFolder.h"
#include "backend/LocalBackend.h"
#include "client/TestClient.h"
#include "client/startup/StartupManager.h"
#include "engine/draw/Window.h"

namespace zandrel {
namespace {

constexpr const char* RESOURCES = BUILD_FOLDER "/data/Resources";

/// Everything that the program does between its start and the lobby, but for opening the window: a backend of its own,
/// the rules, an account. Drawn, or without a window.
void StartToLobby(benchmark::State& state) {
    for (auto _ : state) {
        const SystemClock clock;
        const TemporaryFolder folder;
        TestClient machine;
        // The client comes with a game manager, which has to go first: the loop below takes
        // finding one as a sign that the startup has made its own.
        machine.hub->object.DestroyNow();
        std::optional<Window> window;
        if (state.range(0) != 0) window.emplace(machine.scene, "Benchmark", Window::Place::OFF_SCREEN);
        const double begin = clock.Seconds();
        machine.scene.sprites.Load(std::string(RESOURCES) + "/Art");
        // Declared after the folder and the client, so it is destroyed before them: it was given
        // the path of the one and the logger of the other.
        const BackendThread backend(
            {.folder = folder.Path(), .resources = RESOURCES, .port = 0, .takesFreePorts = true}, machine.logger);
        auto& startup = machine.scene.System<StartupManager>();
        startup.Start(machine.services);
        double last = clock.Seconds();
        while (!GameManager::Find(machine.scene) || startup.loadingScreenManager.IsShown()) {
            const std::string address = backend.Address();
            // Port 0 leaves the choice of a port open, so the address is asked for in each round
            // and passed on once it is not empty.
            if (!address.empty())
                machine.services.addresses = ServiceAddresses::OnOneServer(address, "zandrel-staging");
            const double now = clock.Seconds();
            // The game advances by the real time since the last round: with `last` at 2.000 and
            // `now` at 2.016 the step is 0.016 seconds, and `last` becomes 2.016.
            machine.Frames(1, now - std::exchange(last, now));
            if (window) window->Present();
            usleep(1000);
        }
        state.SetIterationTime(clock.Seconds() - begin);
        machine.hub = GameManager::Find(machine.scene);
    }
}
BENCHMARK(StartToLobby)
    ->ArgName("drawn")
    ->Arg(0)
    ->Arg(1)
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(10);

/// As far as the list of quads.
void LobbyFrame(benchmark::State& state) {
    TestClient client(TestClient::Art::LOADED);
    MeasureFrames(state, 120, [&] {
        client.Frames(1, 1.0 / 60);
        benchmark::DoNotOptimize(client.scene.Paint());
    });
}
BENCHMARK(LobbyFrame)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace zandrel
