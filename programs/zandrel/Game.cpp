/*
 * Puts the game together, runs it frame by frame and stores the shape of its window at the end.
 * The constructor chooses a backend, fills the scene, takes in what the options ask for, opens the
 * window, and starts either the client or the page of functions. A backend on this machine runs in
 * its own thread and reports its address later, so FollowBackend asks for it in every round of the
 * loop. Links reach the game through its options or through a pipe in the profile's folder, and
 * both ways end in OpenLink.
 */
#include "Game.h"

#include <cstdint>

#include "accounts/CustomMetricsManager.h"
#include "client/account/ProgramNews.h"
#include "client/app/ExceptionLogger.h"
#include "client/arena/NeededPictures.h"
#include "client/developer/DeveloperMode.h"
#include "client/developer/TestAppManager.h"
#include "client/startup/StartupManager.h"
#include "client/tutorial/TutorialManager.h"
#include "engine/audio/Sound.h"
#include "engine/audio/SoundMixer.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/ui/Canvas.h"
#include "system/Folders.h"

namespace zandrel {

namespace {

constexpr const char* PROJECT = "zandrel-staging";

/// A pipe in the player's folder.
constexpr const char* LINKS = "links";

// Of the settings.
constexpr const char* FULL_SCREEN = "isFullScreen";
constexpr const char* WIDTH = "windowWidth";
constexpr const char* HEIGHT = "windowHeight";
constexpr const char* MAXIMISED = "isWindowMaximised";
// Written when an option names the backend, and read when a start brings a link but no backend.
constexpr const char* PLAYED_LAST = "lastBackend";

// Without a name, the profile is the data folder itself. A folder that already exists is left as
// it is, so this can be called repeatedly for the same profile.
std::filesystem::path MakeProfile(const std::string& name) {
    const std::filesystem::path folder = name.empty() ? DataFolder() : DataFolder() / "profiles" / name;
    std::filesystem::create_directories(folder);
    return folder;
}

}  // namespace

Game::Game(const GameOptions& chosenOptions)
    : options(chosenOptions),
      profile(MakeProfile(options.profile)),
      platform(logger, profile, CacheFolder() / "content",
               [this] { return std::uint64_t{chance()} << 32U | chance(); }),
      scene(logger, clock, platform.arrivals) {
    platform.services.application = &platform.application;
    ChooseBackend();
    scene.random = Random(platform.services.matchSeed());
    scene.sprites.Load(platform.resourcePath / "Art");
    NeededPictures::NeedThoseOfHome(scene.sprites);
    scene.System<TutorialOffer>().isOn = true;
    ListenToDevelopers();
    // Can open a link while there is no window yet, which is why OpenLink checks for one.
    TellWhatWasAsked();
    OpenWindow();
    NeededPictures::NeedThoseAroundHome(scene.sprites);
    scene.System<Sound>().SetOutput(std::make_unique<SoundMixer>(logger));
    options.showsFunctions ? ShowFunctions() : StartClient();
}

Game::~Game() = default;

// The backend is followed before the frame, so that the frame already works with its current
// address. Quitting is noticed only between rounds, so a round that has begun is completed, and
// the window still exists when its shape is stored.
void Game::RunUntilQuit() {
    while (!platform.application.HasQuit()) {
        window->TakeEvents(platform.application);
        FollowBackend();
        scene.Frame();
        window->Present();
    }
    KeepWindow();
}

// --- The window, which comes back as the player has left it ----------------------------------------------------------

void Game::OpenWindow() {
    const Settings& settings = platform.settings;
    scene.screen.fullScreen = settings.GetInt(FULL_SCREEN) != 0;
    scene.screen.covered = options.covered;
    const WindowShape shape{settings.GetInt(WIDTH), settings.GetInt(HEIGHT), settings.GetInt(MAXIMISED, 1) != 0};
    window = std::make_unique<Window>(scene, "Zandrel", Window::Place::ON_SCREEN, shape);
}

// The counterpart of OpenWindow: both must use the same four keys, or part of the shape is lost
// between two starts.
void Game::KeepWindow() {
    Settings& settings = platform.settings;
    settings.SetInt(FULL_SCREEN, scene.screen.fullScreen);
    settings.SetInt(WIDTH, window->Shape().width);
    settings.SetInt(HEIGHT, window->Shape().height);
    settings.SetInt(MAXIMISED, window->Shape().isMaximised);
}

// --- The backend -----------------------------------------------------------------------------------------------------

void Game::ChooseBackend() {
    // An option goes before the setting "backend", and the backend played last counts only if both
    // are empty and there is a link. Started with the option "local", the game remembers "local";
    // a later start with nothing but a link then reads it and plays locally again. With no name at
    // all, it is local too.
    Settings& settings = platform.settings;
    std::string server = options.backend.empty() ? settings.GetText("backend") : options.backend;
    if (!options.backend.empty()) {
        settings.SetText(PLAYED_LAST, options.backend);
    } else if (server.empty() && !options.link.empty()) {
        server = settings.GetText(PLAYED_LAST);  // a link names the room alone
    }
    if (server.empty() || server == "local") return UseLocalBackend();
    ClientServices& services = platform.services;
    services.isBackendRemote = true;
    services.addresses = ServiceAddresses::OnOneServer(server, PROJECT);
    services.contentHost = services.addresses.content;
}

// Leaves the addresses empty, because the thread's address is not known yet; FollowBackend fills
// them in. StartClient also hands this method to the startup, so it can run after the constructor
// has chosen a remote server.
void Game::UseLocalBackend() {
    ClientServices& services = platform.services;
    services.isBackendRemote = false;
    services.addresses = {};
    services.contentHost.clear();
    backend = std::make_unique<BackendThread>(BackendSettings{.folder = DataFolder() / "backend",
                                                              .resources = platform.resourcePath,
                                                              .takesFreePorts = true,
                                                              .isForDevelopers = options.isForDevelopers},
                                              logger);
}

/// That of this machine can come back elsewhere.
void Game::FollowBackend() {
    // A remote server has no thread here, and its addresses stay as ChooseBackend set them.
    if (!backend) return;
    const std::string address = backend->Address();
    ServiceAddresses& addresses = platform.services.addresses;
    // An empty address means there is nothing to connect to yet. Comparing with the address in use
    // avoids building them all anew in each frame.
    if (!address.empty() && address != addresses.functions) {
        addresses = ServiceAddresses::OnOneServer(address, PROJECT);
        // Has to follow the assignment above, which replaces the whole structure and the key with
        // it.
        addresses.ownerKey = backend->OwnerKey();
    }
    auto& news = scene.System<ProgramNews>();
    news.isProgressKept = backend->IsKept();
    news.wasProgressDamaged = backend->WasDamaged();
}

// --- What the options ask for ----------------------------------------------------------------------------------------

void Game::ListenToDevelopers() {
    auto& developer = scene.System<DeveloperMode>();
    developer.isOn = options.isForDevelopers;
    // Set whether or not the mode is on; only the terminal below is kept for developers.
    developer.hearLog = [this](ProgramLog::Listener listener) { return logger.Listen(std::move(listener)); };
    if (!developer.isOn) return;
    terminal.emplace(platform.arrivals, [&developer](const std::string& line) { developer.LineTyped.Raise(line); });
}

void Game::TellWhatWasAsked() {
    auto& news = scene.System<ProgramNews>();
    if (options.useWebSocket) news.transport = GameTransport::WEB_SOCKET;
    if (!options.link.empty()) OpenLink(options.link);
    // Listens on the path that HandOverLink computes, so that a link given to a second start with
    // the same profile arrives here.
    links.emplace(
        platform.arrivals, [this](const std::string& link) { OpenLink(link); }, profile / LINKS);
}

// Without a link it answers false before any folder is made. The path depends on the profile, so
// games with different profiles do not take each other's links.
bool Game::HandOverLink(const GameOptions& options) {
    return !options.link.empty() && HandedLines::HandOver(MakeProfile(options.profile) / LINKS, options.link);
}

void Game::OpenLink(const std::string& link) {
    if (!scene.System<ProgramNews>().links.OnDeepLinkActivated(link)) {
        logger.Warn("GameManager.OnDeepLinkActivated: Could not create uri for absoluteURL: {0}", link);
    }
    // The window comes forward even if the link was not understood.
    if (window) window->Raise();
}

/// Instead of the game.
void Game::ShowFunctions() {
    scene.Create("Camera").Add<Camera>();
    scene.Create("Screen").Add<Canvas>().object.Child("Functions").Add<TestAppManager>(platform.services);
}

void Game::StartClient() {
    auto& startup = scene.System<StartupManager>();
    // Set before Start, so that the startup can already call it while it runs.
    startup.useLocalBackend = [this] { UseLocalBackend(); };
    startup.Start(platform.services);
    errors =
        std::make_unique<ExceptionLogger>(logger, [this, &startup](std::string_view condition, std::string_view stack) {
            // The report is queued and runs later, when the two views may no longer point to valid
            // text; so they are copied into strings first.
            scene.arrivals.Add([&startup, message = std::string(condition), trace = std::string(stack)] {
                startup.Metrics().ReportError(message, trace);
            });
        });
}

}  // namespace zandrel
