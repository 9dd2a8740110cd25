/*
 * Runs the start of the game and each later restart as one routine. Open prepares the services,
 * texts and metrics; Begin shows the loading screen and replaces a running MakeClient with a new
 * one. MakeClient waits for the old client's results, looks for a backend, downloads and checks
 * the rules, and then has RestartNow swap the GameManager. After that OnReady takes the screen
 * away, or OnFailure offers a retry or play with the local backend. The shared state is the
 * routine handle, the retry flag and the count of restarts that have not reached the lobby.
 */
#include "client/startup/StartupManager.h"

#include <algorithm>
#include <array>

#include "Configuration.pb.h"

#include "accounts/CustomMetricsManager.h"
#include "accounts/FirebaseManager.h"
#include "client/account/FacebookManager.h"
#include "client/account/ProgramNews.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/app/SortingLayers.h"
#include "client/connection/LocalServerManager.h"
#include "client/startup/ConfigurationDownloadManager.h"
#include "core/LoggerBase.h"
#include "core/Names.h"
#include "engine/platform/Application.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "hosting/ResourceFolder.h"
#include "schema/Flags.h"
#include "system/Secure.h"
#include "system/Settings.h"

namespace zandrel {

namespace {

/// The backend of this machine is found, or started, within that time.
constexpr double LONGEST_SEARCH = 6;
// In seconds. A restart goes on after this even if results are still being sent.
constexpr double LONGEST_BOOKING = 3;
constexpr double LONGEST_SIGN_IN = 10;
/// The one on this machine is there at once, or not at all.
constexpr double LONGEST_LOCAL_SIGN_IN = 3;
// Seconds between attempts to get the rules: the first five failures wait 2, 4, 8, 16 and 30, and
// later ones stay at 30.
constexpr std::array<double, 5> PAUSES{2, 4, 8, 16, 30};
constexpr int MOST_RESTARTS_WITHOUT_LOBBY = 2;

}  // namespace

StartupManager::StartupManager(Scene& owner) : clientInstanceId(NewGuid()), loadingScreenManager(owner), scene(owner) {}

// Defined here because the header only declares the types that the unique_ptr members own, and
// destroying them needs the full types.
StartupManager::~StartupManager() = default;

void StartupManager::Open(ClientServices& clientServices) {
    // It would report to metrics that are gone.
    if (GameManager* before = GameManager::Find(scene)) before->object.DestroyNow();
    // Only the address is kept, so the services must outlive this manager's routines and the
    // clients it makes.
    services = &clientServices;
    startTime = scene.time.realNow;
    SetSortingLayers(scene.layers);
    auto& texts = scene.System<LumoLocalization>();
    texts.Open(services->resources, services->device);
    const std::string chosen =
        PlayerPrefsManager(services->settings, scene.logger).GetPrefString(PlayerPrefKey::LANGUAGE);
    if (!chosen.empty() && CanChooseLanguage()) texts.SetCurrentLanguage(chosen);
    // Has to exist before OpenMetrics, whose handler for the end of a pause calls it.
    facebookManager = std::make_unique<FacebookManager>(services->social, scene.logger);
    facebookManager->Initialize();
    OpenMetrics();
}

/// By the rules that are there, before a client knows them.
bool StartupManager::CanChooseLanguage() const {
    const auto& downloaded = scene.System<ConfigurationDownloadManager>().ConfigurationBytes();
    const std::optional<std::string> bytes = downloaded ? downloaded : services->resources.ReadConfiguration();
    ::Configuration::Configuration rules;
    // Without a file the message stays empty, the flag is not found and the answer is no.
    rules.ParseFromString(bytes.value_or(""));
    const auto flag = rules.flagdatas().find(std::string(NameOf(FeatureFlag::ENABLE_LOCALIZATION)));
    return flag != rules.flagdatas().end() && IsOn(flag->second);
}

void StartupManager::OpenMetrics() {
    constexpr const char* HAS_BEEN_OPENED = "hasBeenOpened";  // among the settings
    Application* application = services->application;
    metrics = std::make_unique<CustomMetricsManager>(
        services->http, services->addresses, scene.clock, scene.logger,
        CustomMetricsManager::Device{.model = services->device.Model(),
                                     .operatingSystem = services->device.OperatingSystem(),
                                     .gameVersion = application ? Application::Version() : "",
                                     .isFirstLoad = !services->settings.Has(HAS_BEEN_OPENED)});
    metrics->links = &scene.System<ProgramNews>().links;
    // Written only after isFirstLoad has been read above; the other way round, the first run would
    // not count as the first.
    services->settings.SetInt(HAS_BEEN_OPENED, 1);
    if (!application) return;
    // The game may not come back.
    const auto sendAll = [this](auto...) { metrics->AttemptSendEvents(true); };
    interruptions = {application->PauseChanged.Subscribe(sendAll), application->FocusChanged.Subscribe(sendAll),
                     application->Quitting.Subscribe(sendAll),
                     application->PauseChanged.Subscribe([this](bool isPaused) {
                         if (!isPaused) facebookManager->ActivateFacebookApp();
                     })};
}

void StartupManager::Start(ClientServices& clientServices) {
    Open(clientServices);
    Begin(true);
}

GameManager& StartupManager::StartNow(ClientServices& clientServices) {
    Open(clientServices);
    return RestartNow();
}

void StartupManager::Restart(bool shouldDownloadConfig) {
    scene.logger.Info("StartupManager.Restart(shouldDownloadConfig: {0})", shouldDownloadConfig);
    // A restart stops the running routine. If that one was to fetch rules, the new one takes this
    // over, so a call with false does not cancel a download that somebody asked for.
    const bool fetchesAlready = making.Running() && fetchesRules;
    BeforeRestartEvent.Raise();
    Begin(shouldDownloadConfig || fetchesAlready);
}

bool StartupManager::RestartForConfiguration(int version, std::uint32_t hash) {
    // The set keeps each pair of version and hash for as long as this manager lives, so the same
    // pair restarts the client once and gives false afterwards.
    if (!announced.emplace(version, hash).second) {
        scene.logger.Warn("StartupManager was told again of configuration {0}, which is not to be had", version);
        return false;
    }
    // Counts restarts since the lobby was last reached. Two different announcements in a row
    // restart the client; the third makes the count 3, which shows the problem instead and also
    // keeps OnReady from hiding it.
    if (++numRestartsWithoutLobby > MOST_RESTARTS_WITHOUT_LOBBY) {
        loadingScreenManager.ShowLoadingScreen();
        ShowProblem("Loading/RulesUnusable");
        return true;
    }
    Restart(true);
    return true;
}

// --- Step by step ----------------------------------------------------------------------------------------------------

void StartupManager::Begin(bool fetches) {
    fetchesRules = fetches;
    // Has to be asked before the screen is shown, so that a restart under a visible screen is not
    // logged as a new one.
    if (!loadingScreenManager.IsShown()) metrics->LogEvent("loading/loading_screen_shown", {}, true);
    loadingScreenManager.ShowLoadingScreen();
    loadingScreenManager.SetLoadingText("Generic/LoadingDotDotDot");
    // Only one routine may be making a client, so the old one ends wherever it is waiting.
    making.Stop();
    making = scene.Start(MakeClient());
}

Routine StartupManager::MakeClient() {
    // The caller of Restart may belong to the client that is about to go; this lets it return
    // first.
    co_await NextUpdate();
    if (!std::exchange(isEngineReported, true)) {
        metrics->LogEvent("loading/engine_loaded", {}, true);
        metrics->LogEvent("startup_time", EventParameters().Add("startup_time", scene.time.realNow - startTime), true);
    }
    // What the last match was worth is still on its way.
    double latest = scene.time.realNow + LONGEST_BOOKING;
    // The conditions hold the deadline by reference, so it can be set anew before each wait.
    // Without an old client this one is met at once.
    const std::function<bool()> isBooked = [this, &latest] {
        const GameManager* hub = GameManager::Find(scene);
        return !hub || !hub->localServerManager->results.IsSending() || scene.time.realNow >= latest;
    };
    co_await Until(isBooked);

    latest = scene.time.realNow + LONGEST_SEARCH;
    const std::function<bool()> isSearchOver = [this, &latest] {
        return !services->addresses.functions.empty() || scene.time.realNow >= latest;
    };
    // Ends as soon as an address is known, or at the deadline without one.
    if (fetchesRules) co_await Until(isSearchOver);

    // A press left over from an earlier routine must not skip the first pause. Reading the flag in
    // the condition also clears it, so one press ends one pause.
    isRetryWanted = false;
    const std::function<bool()> isPauseOver = [this, &latest] {
        return std::exchange(isRetryWanted, false) || scene.time.realNow >= latest;
    };
    for (std::size_t attempt = 0; fetchesRules && !services->addresses.content.empty(); ++attempt) {
        const Pending<bool> rules = scene.System<ConfigurationDownloadManager>().Download(*services);
        co_await rules;
        // Only a remote backend is asked again. If the local one fails, the start goes on with the
        // rules that are there.
        if (rules.Succeeded() || !services->isBackendRemote) break;
        ShowProblem(rules.Error());
        latest = scene.time.realNow + PAUSES[std::min(attempt, PAUSES.size() - 1)];
        co_await Until(isPauseOver);
    }
    // Also reached when nothing was downloaded. It looks at the rules again every 30 seconds or on
    // a retry, and does not download by itself.
    while (!scene.System<ConfigurationDownloadManager>().CanPlay(*services)) {
        ShowProblem("Loading/RulesUnusable");
        latest = scene.time.realNow + PAUSES.back();
        co_await Until(isPauseOver);
    }

    RestartNow();
    // Without a backend there is no sign-in to wait for, so the client is ready at once.
    if (services->addresses.functions.empty()) {
        OnReady();
        co_return;
    }
    loadingScreenManager.SetLoadingText("Loading/BackendService");
    const double longest = services->isBackendRemote ? LONGEST_SIGN_IN : LONGEST_LOCAL_SIGN_IN;
    co_await RealSeconds(longest);
    // OnReady stops this routine and so cuts the wait short; getting here with the screen still up
    // means that the sign-in took too long.
    if (loadingScreenManager.IsShown()) OnFailure("Loading/BackendFailed");
}

GameManager& StartupManager::RestartNow() {
    GameManager* old = GameManager::Find(scene);
    if (old) {
        scene.logger.Warn("StartupManager RestartNow(), setting restarting flag to true");
        // Sent before the old client is destroyed and its successor is made.
        metrics->AttemptSendEvents(true);
        old->object.DestroyNow();
    }
    auto& hub = scene.Create("GameManager").Add<GameManager>(*services);
    // True only for a client that replaces another. StartNow has removed an earlier one in Open,
    // so its client gets false.
    hub.firebaseManager->restartingBlockFirebase = old != nullptr;
    if (old) metrics->LogEvent("connection/configuration_restart");
    return hub;
}

// --- How it goes on --------------------------------------------------------------------------------------------------

void StartupManager::OnReady() {
    // A second call finds the screen gone and does nothing. After too many restarts the problem
    // stays up until the player answers it.
    if (!loadingScreenManager.IsShown() || numRestartsWithoutLobby > MOST_RESTARTS_WITHOUT_LOBBY) return;
    numRestartsWithoutLobby = 0;
    making.Stop();
    loadingScreenManager.HideLoadingScreen();
    scene.logger.Info("the lobby is there {0:.2f} s after the start", scene.time.realNow - startTime);
    metrics->LogEvent("loading/lobby_loaded", {}, true);
}

void StartupManager::OnFailure(const char* locID) {
    if (!loadingScreenManager.IsShown()) return;
    // Who plays on this machine needs nothing of the backend to play.
    services->isBackendRemote ? ShowProblem(locID) : OnReady();
}

void StartupManager::ShowProblem(const std::string& locID) {
    const auto retry = [this] {
        isRetryWanted = true;
        numRestartsWithoutLobby = 0;
        // With a client in the scene everything is begun again. Without one, MakeClient is still
        // in a pause, and the flag alone wakes it.
        if (GameManager::Find(scene)) Restart(true);
    };
    loadingScreenManager.ShowProblem(locID, retry, [this] { PlayOffline(); });
}

void StartupManager::PlayOffline() {
    numRestartsWithoutLobby = 0;
    // The downloaded rules go first and the services change next, because the routine that Restart
    // begins reads both.
    scene.System<ConfigurationDownloadManager>().Forget();
    if (useLocalBackend) useLocalBackend();
    Restart(true);
}

}  // namespace zandrel
