#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <utility>

#include "client/startup/LoadingScreenManager.h"
#include "core/Routine.h"
#include "core/Signal.h"

namespace zandrel {

class CustomMetricsManager;
class FacebookManager;
class GameManager;
class Scene;
struct ClientServices;

/// Brings the client to life, and to a new life when its rules or its language have changed:
/// `hub.startupManager`. It outlives every client, with the services that must.
class StartupManager {
public:
    explicit StartupManager(Scene& owner);
    ~StartupManager();

    /// Over several frames: shows the first screen, finds the backend, fetches the rules and makes the client. Whatever
    /// fails is tried again, and the player can always go on alone.
    void Start(ClientServices& clientServices);
    /// At once, with the rules that are there.
    GameManager& StartNow(ClientServices& clientServices);

    /// In a later frame. A second call adds at most the download.
    void Restart(bool shouldDownloadConfig);
    /// Once for each version of the rules: what is announced again is not to be had. False when nothing happens. A host
    /// that never comes to an end with new ones is given up.
    bool RestartForConfiguration(int version, std::uint32_t hash);
    bool HasRestartedFor(int version, std::uint32_t hash) const { return announced.contains({version, hash}); }
    /// While the old client still stands: it ends what others wait for.
    Signal<> BeforeRestartEvent;

    /// Tells this run of the game from others of the same player.
    const std::string clientInstanceId;

    /// The client has what it needs.
    void OnReady();
    /// It cannot go on with this backend; the id of the text says why.
    void OnFailure(const char* locID);
    /// With the backend of this machine from now on.
    void PlayOffline();
    /// Finds that one, with an account of its own there, and changes the services accordingly. None: there is none.
    std::function<void()> useLocalBackend;

    LoadingScreenManager loadingScreenManager;
    CustomMetricsManager& Metrics() const { return *metrics; }

private:
    void Open(ClientServices& clientServices);
    bool CanChooseLanguage() const;
    void OpenMetrics();
    void Begin(bool fetchesRules);
    Routine MakeClient();
    GameManager& RestartNow();
    void ShowProblem(const std::string& locID);

    Scene& scene;
    ClientServices* services = nullptr;
    std::unique_ptr<FacebookManager> facebookManager;
    std::unique_ptr<CustomMetricsManager> metrics;
    std::array<Subscription, 4> interruptions;
    double startTime = 0;
    bool isEngineReported = false;
    RoutineHandle making;
    bool fetchesRules = false;
    bool isRetryWanted = false;
    std::set<std::pair<int, std::uint32_t>> announced;
    int numRestartsWithoutLobby = 0;
};

}  // namespace zandrel
