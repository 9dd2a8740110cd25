/*
 * Fetches the game's configuration from the backend once the player is signed in, and decides
 * whether the game can start, must be updated or has to restart. Signing in, returning to the
 * lobby and a new day each lead to GetConfigDataIfNecessary, which limits how often it asks; the
 * reply goes through InLobby to SetConfig. The start is finished when both the configuration and
 * the player's data are there, in either order. Steps that arrive at a bad moment wait in a shared
 * queue until the lobby is back.
 */
#include "client/startup/ClientConfigManager.h"

#include <utility>

#include "Configuration.pb.h"
#include "ServerResponses.pb.h"

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "accounts/FirebaseManager.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/TimeManager.h"
#include "client/startup/ConfigurationDownloadManager.h"
#include "client/startup/StartupManager.h"
#include "client/ui/DialogManager.h"
#include "core/LoggerBase.h"
#include "core/Names.h"
#include "engine/platform/Application.h"
#include "engine/scene/Scene.h"
#include "protocol/GameVersion.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

bool IsSignedIn(GameConnectionState state) {
    return state == GameConnectionState::DEVICEAUTH_AUTHENTICATED || state == GameConnectionState::AUTHENTICATED;
}

}  // namespace

// The time of the last retrieval starts one interval before zero, so the first request passes the
// limit even at time 0.
ClientConfigManager::ClientConfigManager(GameManager& hub) : ClientManager(hub), lastRetrieval(-RETRIEVAL_INTERVAL) {
    subscriptions.push_back(hub.backendService->onConnectionStateChanged.Subscribe([this](GameConnectionState state) {
        if (!IsSignedIn(state)) return;
        Log().Info("StartupManager OnFirebaseDoneInitialization, setting restarting flag to false");
        gameManager.firebaseManager->restartingBlockFirebase = false;
        GetConfigDataIfNecessary();
    }));
    subscriptions.push_back(
        hub.backendService->UserDataLoaded.Subscribe([this](const DataWrapper&) { FinishStart(); }));
    subscriptions.push_back(hub.GameStateChangedEvent.Subscribe([this](GameState state) {
        if (state != GameState::LOBBY) return;
        // The queue is emptied before its steps run, so a step that has to wait again lands in a
        // fresh queue and does not disturb this loop.
        for (const auto& step : std::exchange(waiting, {}))
            step();
        GetConfigDataIfNecessary();
    }));
    // Which season the rankings are for, and whether there is a feast.
    subscriptions.push_back(hub.timeManager->DayChanged.Subscribe([this] {
        // Set back as in the constructor: a new day may ask at once, however recent the last
        // request was.
        lastRetrieval = -RETRIEVAL_INTERVAL;
        GetConfigDataIfNecessary();
    }));
    subscriptions.push_back(hub.serverResponseHandler->ConfigurationChanged.Subscribe(
        [this](int version, std::uint32_t hash) { InLobby([=, this] { ShowRestart(version, hash); }); }));
}

// Runs the step at once in the lobby or after a failed connection, and otherwise keeps it. Waiting
// steps run in the order they came, on the next change to LOBBY.
void ClientConfigManager::InLobby(std::function<void()> step) {
    const GameState state = gameManager.gameState;
    if (state == GameState::LOBBY || state == GameState::FAILED_TO_CONNECT) return step();
    waiting.push_back(std::move(step));
}

void ClientConfigManager::GetConfigDataIfNecessary() {
    const double now = gameManager.scene.time.realNow;
    if (!IsSignedIn(gameManager.backendService->ConnectionState()) || now - lastRetrieval < RETRIEVAL_INTERVAL) return;
    // Marked when asking and not when the answer comes, so that a second trigger meanwhile sends
    // nothing. A request that fails uses up the interval too.
    lastRetrieval = now;
    gameManager.backendService->GetConfigData([this](const DrovanGameConfig& config, const DataWrapper& reply) {
        // Both are captured by copy, because the step may run long after this callback has
        // returned.
        InLobby([=, this] { SetConfig(config, reply); });
    });
}

// The order matters: a game that is too old is stopped before the server's responses are handled,
// and a restart before the start is finished. Neither way reaches the line that sets
// hasConfiguration.
void ClientConfigManager::SetConfig(const DrovanGameConfig& config, const DataWrapper& reply) {
    auto& startup = gameManager.startupManager;
    if (!DrovanBackendService::IsSuccess(reply)) {
        // While the loading screen is up, the failure belongs to the startup. Later the player is
        // told once: of three failures in a row only the first opens a dialog, and a success makes
        // the next one count as new.
        if (startup.loadingScreenManager.IsShown()) return startup.OnFailure("Loading/BackendFailed");
        // Nobody has asked for anything: one word is enough.
        if (gameManager.services.isBackendRemote && !std::exchange(isSilenceTold, true)) {
            gameManager.dialogManager->Tell("Lobby/Dialog/ServerErrorTitle", "Loading/BackendFailed");
        }
        return;
    }
    isSilenceTold = false;
    startup.loadingScreenManager.SetLoadingText("Loading/SetConfig");
    gameConfig = config;
    holidayManager.SetHoliday(config.currentHoliday);
    // A bad name is logged and kept; WantedTerrainSkin finds no skin for it and returns nothing.
    if (!config.terrainSkin.empty() && !FromName<TerrainSkin>(config.terrainSkin)) {
        Log().Warn("[FirebaseManager] GetConfigData found invalid TerrainSkin name: {0}", config.terrainSkin);
    }
    const auto& configuration = Shared().configurationManager->Configuration();
    Log().Info("LogConfigInfo: Version {0}, Hash32 {1}, RequiredGameVersion {2}, BundlesVersion {3}",
               configuration.version(), configuration.hash32(), configuration.requiredgameversion(),
               configuration.bundlesversion());
    if (RequiresGameUpdate(configuration.requiredgameversion())) {
        return ShowUpdateRequired(configuration.requiredgameversion());
    }
    if (TakeResponses(reply)) return;
    const bool isDownloaded = gameManager.configurationDownloadManager.Source() ==
                              ConfigurationDownloadManager::ConfigurationSource::DOWNLOAD;
    startup.Metrics().LogEvent(
        "loading/config_loaded",
        EventParameters().Add("configuration_source", std::string(isDownloaded ? "download" : "resource")), true);
    // From here on, the arrival of the player's data can finish the start as well, if it is still
    // to come.
    hasConfiguration = true;
    FinishStart();
}

/// The lobby is shown when it can be used: with the rules, and with what the player has.
void ClientConfigManager::FinishStart() {
    // Called after both events, so whichever comes last gets through. Later retrievals come here
    // again, so OnReady has to bear repeated calls.
    if (!hasConfiguration || !gameManager.backendService->IsUserDataLoaded()) return;
    gameManager.startupManager.OnReady();
}

// Tells whether a restart has begun, in which case SetConfig must not go on. The flag is captured
// by reference, so the handler has to run before HandleServerResponse returns.
bool ClientConfigManager::TakeResponses(const DataWrapper& reply) {
    bool restarts = false;
    gameManager.serverResponseHandler->HandleServerResponse(
        reply, [this, &restarts](const ServerResponseHandler::Response& response) {
            gameManager.startupManager.loadingScreenManager.SetLoadingText("Loading/ReceivedServerResponse");
            // False leaves the response unhandled by this function; true marks it as taken.
            if (!response.has_updateconfiguration()) return false;
            const auto& announced = response.updateconfiguration();
            auto& startup = gameManager.startupManager;
            // One restart among several responses is enough, and a later false does not undo it.
            restarts |= startup.RestartForConfiguration(announced.version(), announced.hash());
            return true;
        });
    return restarts;
}

// A holiday's skin goes before the configured one. Both DEFAULT and an unknown name come out as
// nothing, so callers have one case for no special skin.
std::optional<TerrainSkin> ClientConfigManager::WantedTerrainSkin() const {
    if (holidayManager.terrainSkin) return holidayManager.terrainSkin;
    const std::optional<TerrainSkin> wanted = FromName<TerrainSkin>(gameConfig.terrainSkin);
    return wanted == TerrainSkin::DEFAULT ? std::nullopt : wanted;
}

// --- What the player has to know -------------------------------------------------------------------------------------

bool ClientConfigManager::RequiresGameUpdate(int requiredGameVersion) const {
    // The same version is enough: game 41 passes with 41 required, but not with 42.
    if (GAME_VERSION >= requiredGameVersion) return false;
    Log().Warn(
        "ClientConfigManager.SetConfig: new client required, show dialog\nGameVersion from backend is: {0}, got: {1}",
        requiredGameVersion, GAME_VERSION);
    return true;
}

void ClientConfigManager::ShowUpdateRequired(int requiredGameVersion) {
    auto& startup = gameManager.startupManager;
    startup.Metrics().LogEvent("action/show_must_update_dialog");
    // Called directly and not through FinishStart, which would hold back as long as
    // hasConfiguration is not set.
    startup.OnReady();
    // Shows both numbers under the message, such as "41 < 42".
    const char* relation = GAME_VERSION < requiredGameVersion ? " < " : " > ";
    const std::string body = Translate(gameManager.object, "Lobby/Dialog/UpdateRequiredMessage") + "\n<size=70%>" +
                             std::to_string(GAME_VERSION) + relation + std::to_string(requiredGameVersion) + "</size>";
    const auto quit = [this] {
        // Looked at when the button is pressed, as there may be no application to quit.
        if (gameManager.services.application) gameManager.services.application->Quit();
    };
    gameManager.dialogManager->ShowTwoButton(
        Translate(gameManager.object, "Lobby/Dialog/UpdateRequiredTitle"), body,
        Translate(gameManager.object, "Generic/Quit"), quit, Translate(gameManager.object, "Loading/PlayOffline"),
        [&startup] { startup.PlayOffline(); }, {}, false);
}

// Names the wanted configuration in small print and restarts without handing that number on,
// unlike ShowRestart, which passes version and hash.
void ClientConfigManager::ShowConfigurationVersionRestart(std::uint32_t wanted) {
    if (gameManager.configurationDownloadManager.WereRefused()) {  // another start would bring the same
        gameManager.dialogManager->Tell("Lobby/Dialog/UpdateRequiredTitle", "Loading/OtherVersion");
        return;
    }
    const std::string which =
        Translate(gameManager.object, "Lobby/Dialog/WantedConfiguration", {{"configuration", std::to_string(wanted)}});
    gameManager.dialogManager->ShowOneButton(
        Translate(gameManager.object, "Lobby/Dialog/NewConfigurationTitle"),
        Translate(gameManager.object, "Lobby/Dialog/NewConfigurationMessage") + "\n<size=70%>" + which + "</size>",
        Translate(gameManager.object, "Generic/Restart"), [this] { gameManager.startupManager.Restart(true); }, {},
        false);
}

void ClientConfigManager::ShowRestart(int version, std::uint32_t hash) {
    auto& startup = gameManager.startupManager;
    // A restart for this very version and hash has already been made; asking again could go round
    // in a circle.
    if (startup.HasRestartedFor(version, hash)) return;
    startup.Metrics().LogEvent("engineering/configuration_mismatch");
    gameManager.dialogManager->ShowOneButton(
        Translate(gameManager.object, "Lobby/Dialog/NewConfigurationTitle"),
        Translate(gameManager.object, "Lobby/Dialog/NewConfigurationMessage"),
        Translate(gameManager.object, "Generic/Restart"),
        [&startup, version, hash] { startup.RestartForConfiguration(version, hash); }, {}, false);
}

}  // namespace zandrel
