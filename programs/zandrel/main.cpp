#include <cctype>
#include <optional>
#include <random>
#include <string>

#include "PlayThrough.h"
#include "accounts/CustomMetricsManager.h"
#include "backend/LocalBackend.h"
#include "client/account/ProgramNews.h"
#include "client/app/ClientServices.h"
#include "client/app/ExceptionLogger.h"
#include "client/developer/DeveloperMode.h"
#include "client/developer/TestAppManager.h"
#include "client/startup/StartupManager.h"
#include "client/tutorial/TutorialManager.h"
#include "core/Arrivals.h"
#include "core/Clock.h"
#include "core/CommandLine.h"
#include "engine/audio/Sound.h"
#include "engine/audio/SoundMixer.h"
#include "engine/content/Content.h"
#include "engine/draw/Camera.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/Window.h"
#include "engine/platform/Application.h"
#include "engine/platform/Device.h"
#include "engine/platform/ProgramLog.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "hosting/ResourceFolder.h"
#include "system/Folders.h"
#include "system/Settings.h"
#include "system/TypedLines.h"
#include "system/net/HttpClient.h"

namespace zandrel {
namespace {

struct Options {
    std::string backend;
    std::string profile;
    std::string link;
    bool useWebSocket = false;
    bool isForDevelopers = false;
    bool showsFunctions = false;
};

constexpr const char* PROJECT = "zandrel-staging";

/// A folder for what one server knows of the player, whose accounts are no others'.
std::filesystem::path FolderFor(const std::string& server) {
    std::string name = "at-";
    for (const char letter : server)
        name += std::isalnum(static_cast<unsigned char>(letter)) ? letter : '-';
    return name;
}

/// The backend of this machine can come back elsewhere.
void FollowBackend(ServiceAddresses& addresses, const std::string& address) {
    if (address.empty() || address == addresses.functions) return;
    addresses = ServiceAddresses::OnOneServer(address, PROJECT);
}

/// Instead of the game.
void ShowFunctions(Scene& scene, ClientServices& services) {
    scene.Create("Camera").Add<Camera>();
    scene.Create("Screen").Add<Canvas>().object.Child("Functions").Add<TestAppManager>(services);
}

/// The game itself. What goes wrong is reported to the backend as long as the result lives.
std::unique_ptr<ExceptionLogger> StartGame(Scene& scene, ClientServices& services, ProgramLog& logger,
                                           const std::function<void()>& useLocalBackend) {
    auto& startup = scene.System<StartupManager>();
    startup.useLocalBackend = useLocalBackend;
    startup.Start(services);
    return std::make_unique<ExceptionLogger>(logger, [&](std::string_view condition, std::string_view stack) {
        scene.arrivals.Add([&startup, message = std::string(condition), trace = std::string(stack)] {
            startup.Metrics().ReportError(message, trace);
        });
    });
}

void Play(const Options& options) {
    ProgramLog logger;
    const SystemClock clock;
    Arrivals arrivals(logger);
    HttpClient http(arrivals);
    const std::filesystem::path data = DataFolder();
    const std::filesystem::path profile = options.profile.empty() ? data : data / "profiles" / options.profile;
    std::filesystem::create_directories(profile);
    Settings settings(logger, profile / "settings");
    Device device;
    Application application;
    const std::filesystem::path resourcePath = ResourceFolder::BesideProgram();
    Content content(arrivals, http, logger, resourcePath, CacheFolder() / "content");
    const ResourceFolder resources(resourcePath);
    std::random_device chance;
    ClientServices services{content, http,      settings,
                            device,  resources, [&chance] {
                                return std::uint64_t{chance()} << 32U | chance(); }};
    services.application = &application;

    std::unique_ptr<BackendThread> backend;
    const auto useLocalBackend = [&] {
        services.isBackendRemote = false;
        services.addresses = {};
        services.contentHost.clear();
        services.profileFolder = profile;
        backend = std::make_unique<BackendThread>(BackendSettings{.folder = data / "backend",
                                                                  .resources = resourcePath,
                                                                  .takesFreePorts = true,
                                                                  .isForDevelopers = options.isForDevelopers},
                                                  logger);
    };
    const std::string server = options.backend.empty() ? settings.GetText("backend") : options.backend;
    if (server.empty() || server == "local") {
        useLocalBackend();
    } else {
        services.isBackendRemote = true;
        services.addresses = ServiceAddresses::OnOneServer(server, PROJECT);
        services.contentHost = services.addresses.content;
        services.profileFolder = profile / FolderFor(server);
        std::filesystem::create_directories(services.profileFolder);
    }

    Scene scene(logger, clock, arrivals);
    scene.random = Random(services.matchSeed());
    scene.sprites.Load(resourcePath / "Art");
    scene.System<TutorialOffer>().isOn = true;
    auto& developer = scene.System<DeveloperMode>();
    developer.isOn = options.isForDevelopers;
    developer.hearLog = [&logger](ProgramLog::Listener listener) { return logger.Listen(std::move(listener)); };
    std::optional<TypedLines> terminal;
    if (developer.isOn) {
        terminal.emplace(arrivals, [&developer](const std::string& line) { developer.LineTyped.Raise(line); });
    }
    auto& news = scene.System<ProgramNews>();
    if (options.useWebSocket) news.transport = GameTransport::WEB_SOCKET;
    if (!options.link.empty() && !news.links.OnDeepLinkActivated(options.link)) {
        logger.Warn("this is no link: {0}", options.link);
    }
    Window window(scene, "Zandrel");
    scene.System<Sound>().SetOutput(std::make_unique<SoundMixer>(logger));
    std::unique_ptr<ExceptionLogger> errors;
    if (options.showsFunctions) {
        ShowFunctions(scene, services);
    } else {
        errors = StartGame(scene, services, logger, useLocalBackend);
    }

    while (!application.HasQuit()) {
        window.TakeEvents(application);
        if (backend) {
            FollowBackend(services.addresses, backend->Address());
            news.isProgressKept = backend->IsKept();
        }
        scene.Frame();
        window.Present();
    }
}

}  // namespace
}  // namespace zandrel

int main(int count, char** words) {
    zandrel::Options options;
    zandrel::CommandLine line("zandrel", "Opens the game.");
    line.Text("--backend", "ADDRESS", options.backend,
              "of the server where friends play, such as http://192.168.1.2:5001");
    line.Text("--profile", "NAME", options.profile, "plays with settings and an account of its own");
    line.Text("--link", "LINK", options.link, "that a friend has sent, such as zandrel://play?room=us004711");
    line.Flag("--websocket", options.useWebSocket, "plays with others where the network lets no datagrams through");
    line.Flag("--developer", options.isForDevelopers, "for who builds the game: a console, and every right");
    line.Flag("--functions", options.showsFunctions, "shows all that can be asked of the backend instead of the game");
    zandrel::PlayThroughOptions playThrough;
    bool isUnseen = false;
    line.OptionalNumber("--play-through", playThrough.times, 1, 100'000, "lets the game play itself so many times");
    line.Flag("--no-window", isUnseen, "plays through without one");
    line.Flag("--whole-matches", playThrough.playsToTheEnd, "plays through matches to their end");
    line.Number("--wander", playThrough.secondsOfWandering, 0, 100'000,
                "seconds of touching whatever there is before each match of a play-through");
    return line.Run(count, words, [&] {
        playThrough.backend = options.backend;
        playThrough.isSeen = !isUnseen;
        if (playThrough.times > 0) return zandrel::PlayThrough(playThrough);
        if (options.profile.find_first_of("/.") != std::string::npos)
            throw zandrel::Misuse("--profile takes a plain name");
        zandrel::Play(options);
    });
}
