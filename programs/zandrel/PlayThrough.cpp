/*
 * Lets the client play test matches by itself, against a backend made in this process or one at a
 * given address. Each turn of the main loop advances a manual clock by one frame, steps the local
 * backend if there is one, and runs the scene, which is drawn less often than it is computed. A
 * log listener counts faults, which are printed with each match; a failed run or a nonzero count
 * ends in an exception. Logger, clock and profile are made first, since backend, platform and
 * scene use them.
 */
#include "PlayThrough.h"

#include <atomic>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <random>
#include <sstream>
#include <stdexcept>
#include <stdlib.h>
#include <thread>

#include "Platform.h"
#include "backend/Backend.h"
#include "client/app/GameManager.h"
#include "client/developer/DeveloperMode.h"
#include "client/developer/PrimaryGameFunctionalityTest.h"
#include "core/Clock.h"
#include "core/CommandLine.h"
#include "core/Files.h"
#include "core/Format.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/Window.h"
#include "engine/scene/Scene.h"
#include "system/MemoryUse.h"
#include "system/Secure.h"

namespace zandrel {

namespace {

using TestAccount = PrimaryGameFunctionalityTest::TestAccount;

constexpr double FRAME = 1.0 / 60;
/// Matches on this machine go by as fast as their frames can be made. Elsewhere the client waits for replies, which
/// take no less of our time, and gives up when too much of its own has passed.
constexpr std::chrono::microseconds FOR_REPLIES(400);
constexpr const char* ACCOUNTS_VARIABLE = "ZANDREL_TEST_ACCOUNTS";

/// What the run leaves on the disk, for as long as it lasts.
struct Profile {
    // mkdtemp writes the real name over the X's in place, so it needs text that can be changed,
    // and the folder is known only afterwards.
    Profile() {
        std::string pattern = (std::filesystem::temp_directory_path() / "zandrel-play-through-XXXXXX").string();
        if (!mkdtemp(pattern.data())) throw std::runtime_error("Cannot make a folder for the run");
        folder = pattern;
    }
    // With an error_code, a folder that cannot be removed raises no exception here, where another
    // may already be on its way out of PlayThrough.
    ~Profile() {
        std::error_code ignored;
        std::filesystem::remove_all(folder, ignored);
    }
    // A copy would delete the folder while the other one still uses it.
    Profile(const Profile&) = delete;
    Profile& operator=(const Profile&) = delete;

    std::filesystem::path folder;
};

/// Warnings and errors of the game, from any thread.
struct Faults {
    Faults(ProgramLog& log, const PrimaryGameFunctionalityTest& run)
        : listening(log.Listen([this, &run](const ProgramLog::Entry& entry) {
              if (entry.level >= LogLevel::WARN && run.IsFault(entry.message)) ++count;
          })) {}

    // Stands above listening, so that it is set before the first entry can come and outlasts the
    // listener that counts in it.
    std::atomic<int> count = 0;
    std::shared_ptr<void> listening;
};

/// A line for each: the address, a blank, the password.
std::vector<TestAccount> ReadAccounts() {
    const char* file = std::getenv(ACCOUNTS_VARIABLE);
    if (!file) throw Misuse(Format("Another backend needs accounts: {0} names a file of them", ACCOUNTS_VARIABLE));
    std::istringstream lines(ReadFile(file));
    std::vector<TestAccount> accounts;
    // Blanks and line ends both divide, so neither part may hold a blank, and a last address
    // without a password is dropped.
    for (TestAccount account; lines >> account.email >> account.password;)
        accounts.push_back(account);
    if (accounts.empty()) throw std::runtime_error(Format("There are no accounts in {0}", file));
    return accounts;
}

std::vector<TestAccount> InventAccounts() {
    std::vector<TestAccount> accounts;
    for (int number = 1; number <= 3; ++number)
        accounts.push_back({Format("tester{0}@example.org", number), NewGuid()});
    return accounts;
}

bool IsFighting(Scene& scene) {
    const GameManager* hub = GameManager::Find(scene);
    return hub && hub->gameState == GameState::OFFLINE_PLAYING;
}

std::size_t NumObjects(const Scene& scene) {
    std::size_t count = 0;
    // A lambda cannot name itself in its own body, so it is handed in as self. A root with two
    // childless children counts as 3.
    const auto visit = [&count](const auto& self, const SceneObject& object) -> void {
        ++count;
        for (const auto& child : object.Children())
            self(self, *child);
    };
    for (const auto& root : scene.Roots())
        visit(visit, *root);
    return count;
}

/// As far ahead of our time as the game.
std::unique_ptr<Backend> StartBackend(const Profile& profile, const Clock& clock, ProgramLog& logger) {
    return std::make_unique<Backend>(BackendSettings{.folder = profile.folder,
                                                     .resources = ResourceFolder::BesideProgram(),
                                                     .port = 0,
                                                     .takesFreePorts = true,
                                                     .isForDevelopers = true,
                                                     .secondsBetweenSigns = 0.02},
                                     clock, logger);
}

}  // namespace

void PlayThrough(const PlayThroughOptions& options) {
    ProgramLog logger(LogLevel::WARN);
    // Starts at the present but moves only when the loop advances it; backend and scene share it,
    // so both see the same time in a frame.
    ManualClock clock(SystemClock().UtcMilliseconds());
    const SystemClock ownTime;
    const Profile profile;
    const std::uint64_t seed = std::random_device()();
    const std::unique_ptr<Backend> backend = options.backend.empty() ? StartBackend(profile, clock, logger) : nullptr;
    // The generator lives inside the lambda and moves on with each call, so successive matches get
    // different numbers from the one seed.
    Platform platform(
        logger, profile.folder, profile.folder / "content", [draws = Random(seed)]() mutable { return draws.Bits(); },
        Content::Loading::AT_ONCE);
    platform.services.isBackendRemote = !backend;
    platform.services.addresses =
        ServiceAddresses::OnOneServer(backend ? backend->Address() : options.backend, "zandrel-staging");

    Scene scene(logger, clock, platform.arrivals);
    scene.random = Random(seed);
    scene.sprites.Load(platform.resourcePath / "Art");
    scene.System<DeveloperMode>().isOn = true;
    auto& run = scene.System<PrimaryGameFunctionalityTest>();
    run.accounts = backend ? InventAccounts() : ReadAccounts();
    run.makesAccounts = backend != nullptr;
    run.playsToTheEnd = options.playsToTheEnd;
    run.secondsOfWandering = options.secondsOfWandering;
    const std::unique_ptr<Window> window = options.isSeen ? std::make_unique<Window>(scene, "Zandrel") : nullptr;
    // Kept aside because the loop sets scene.renderer to null for frames that are not drawn.
    Renderer* const renderer = scene.renderer;

    const Faults faults(logger, run);
    int matches = 0;
    const double start = ownTime.Seconds();
    const Subscription played = run.MatchPlayed.Subscribe([&](const std::string& mode, const std::string& map) {
        Print(Format("match {0} {1} {2}: {3} MB, {4} objects, {5} faults, {6:.0f} s of the game in {7:.0f} s\n",
                     ++matches, mode, map, ResidentKilobytes() / 1024, NumObjects(scene), faults.count.load(),
                     clock.Seconds(), ownTime.Seconds() - start));
    });
    Print(Format("seed {0}\n", seed));
    run.Start(platform.services, options.times);
    // The eye needs only some of the frames.
    double nextPicture = 0;
    while (run.IsRunning() && !platform.application.HasQuit()) {
        clock.Advance(FRAME);
        if (backend) backend->Step();
        // Measured in real time: when a frame takes 1 ms to compute, only about one in 17 is
        // drawn.
        const bool isDrawn = window && ownTime.Seconds() >= nextPicture;
        // Events are taken for undrawn frames too, so that the window goes on responding between
        // pictures.
        if (window) window->TakeEvents(platform.application);
        scene.renderer = isDrawn ? renderer : nullptr;
        scene.Frame();
        // Outside a match, 10 s of the client's time are 600 frames, which with this pause give
        // replies at least 0.24 s of real time.
        if (!IsFighting(scene)) std::this_thread::sleep_for(FOR_REPLIES);
        if (!isDrawn) continue;
        window->Present();
        nextPicture = ownTime.Seconds() + FRAME;
    }
    // The failure of the run is told before the count of faults, as it says more about what went
    // wrong.
    if (run.GetState() == PrimaryGameFunctionalityTest::State::FAILED) throw std::runtime_error(run.Failure());
    if (faults.count > 0) throw std::runtime_error(Format("The game has logged {0} faults", faults.count.load()));
}

}  // namespace zandrel
