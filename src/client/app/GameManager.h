#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "client/app/FrameOrder.h"
#include "client/app/GameState.h"
#include "client/metagame/ModeInformation.h"
#include "core/OrderedMap.h"
#include "core/Ref.h"
#include "core/Signal.h"
#include "engine/scene/Component.h"
#include "protocol/NetworkRoomMode.h"
#include "protocol/events/ApplyVelocityEvent.h"
#include "rules/match/IGameManager.h"
#include "schema/Types.h"

namespace zandrel {

enum class ParentTransformType;
class ABConfigManager;
class AbilityButtonUIManager;
class AbilityPreviewManager;
class ActiveMapManager;
class AssetBundleManager;
class AssetLoader;
class AudioManager;
class BanNotificationManager;
class BuildableBehavior;
class ClientCameraManager;
class ClientConfigManager;
class ClientDebugManager;
class ClientLightingManager;
class ClientMapPoisonManager;
class ClientNetworkManager;
class ClientNetworkPositionHandler;
class ClientObjectManager;
class ClientPhysicsComponent;
class ClientPrefabManager;
class ConfigurationDownloadManager;
class CustomMetricsManager;
class DecalManager;
class DialogManager;
class DrovanBackendService;
class ExitGamePanelManager;
class FPSCalculator;
class FirebaseManager;
class GameServerManager;
class GoogleAccount;
class InputManager;
class LobbyUIManager;
class LocalServerManager;
class LocalizationManager;
class LumoLocalization;
class MatchMetrics;
class MetagameManager;
class MinimapManager;
class ModeRotationManager;
class NewTagsManager;
class OverheadPanels;
class PerformanceManager;
class PlayerHandler;
class PlayerMatchResultManager;
class PlayerPrefsManager;
class PolishManager;
class Scaveno;
class SceneObject;
class ScreenManager;
class ServerResponseHandler;
class SharedGameManager;
class SingleMatches;
class SingularManager;
class StartupManager;
class StringFormatManager;
class TerrainManager;
class TileMapManager;
class TimeManager;
class TutorialManager;
class UIManager;
class UserStateManager;
class VisualEffectManager;
struct Adverts;
struct ClientServices;
struct DeveloperMode;
struct Lobby;
struct People;
struct PlayerLoadout;
struct PlayerNews;
struct PlayerProperties;
struct ProgramNews;
struct Questions;
struct Rewards;
struct ServerUpdate;
struct SetGameModeAndGameStateEvent;
struct StatisticsEvent;
struct Trade;
struct TutorialOffer;
struct UnlockOverrides;
struct WebPages;

/// What the client knows of one match alone. Each match begins with a new one, so a field that is added here needs no
/// reset of its own.
struct ClientMatch {
    // Its objects by their server ids, in the order in which they came.
    OrderedMap<int, Ref<SceneObject>> allGameObjects;
    OrderedMap<int, ObjectType> allGameObjectTypes;
    OrderedMap<int, ClientNetworkPositionHandler*> clientNetworkPositionHandlers;
    OrderedMap<int, ClientPhysicsComponent*> clientPhysicsComponents;
    OrderedMap<int, PlayerHandler*> allPlayersObjectIds;
    std::unordered_map<std::string, PlayerHandler*> allPlayersUserIds;
    /// Pushes that the player's own movement has still to carry.
    std::vector<ApplyVelocityEvent> unappliedVelocityEvents;
    /// The looks that a disguised player may take, in the order in which they were seen.
    OrderedMap<std::uint16_t, bool> decorationStatsThatCanBeUsedAsDisguise;

    /// Who plays here; none while there is nobody.
    PlayerHandler* localPlayer = nullptr;
    /// Whom the camera follows instead; none: the local player.
    PlayerHandler* playerBeingFollowed = nullptr;
    /// Who leads, as the last update says; 0 for nobody.
    std::uint16_t leaderID = 0;
    int numPlayersAtStartOfPlayingState = 0;
    bool isWinningCampAnnounced = false;

    std::uint32_t lastAcknowledgedServerToClientIndex = 0;

    // Clocks, in seconds of the server's time; 0 while they stand.
    float lastReceivedServerTime = 0;
    /// What the server's clock shows, for the objects that it moves.
    float smoothLocalServerTime = 0;
    float smoothLocalServerTimeDifference = 0;
    /// Half a round trip ahead, for what the player does.
    float smoothPredictionTime = 0;
    float smoothPredictionTimeDifference = 0;
    float serverToClientRTT = 0;  // smoothed; the clocks go by what the server said last
    float countdownTimerEnd = 0;  // of a win that is near; 0 for none

    bool isNextShotModeActive = false;
    bool isBuildModeActive = false;
};

/// The client's hub: its managers find each other through it, it knows what the current match consists of, and it is
/// the side of that match that the shared rules ask. There is one for each scene. Each `Compose…` function of `app/`
/// makes the managers of one room; a manager whose room is missing is none.
class GameManager final : public Component, public IGameManager, public ClientMatch {
public:
    static constexpr int PRIORITY = frame_order::HUB;

    explicit GameManager(ClientServices& clientServices);
    ~GameManager() override;

    /// The hub of a scene; throws when it has none.
    static GameManager& Of(Scene& scene);
    static GameManager* Find(Scene& scene);

    ClientServices& services;
    std::unique_ptr<SharedGameManager> sharedGameManager;

    // --- Systems of the scene ---------------------------------------------------------------------------------------
    // The program has each of them once, for one client after the other.

    AssetLoader& assetLoader;
    ConfigurationDownloadManager& configurationDownloadManager;
    DeveloperMode& developerMode;
    LumoLocalization& lumoLocalization;
    ProgramNews& programNews;
    StartupManager& startupManager;
    TutorialOffer& tutorialOffer;
    WebPages& webPages;

    // --- Managers ---------------------------------------------------------------------------------------------------

    ABConfigManager* abConfigManager = nullptr;
    AbilityButtonUIManager* abilityButtonUIManager = nullptr;
    AbilityPreviewManager* abilityPreviewManager = nullptr;
    ActiveMapManager* activeMapManager = nullptr;
    AssetBundleManager* assetBundleManager = nullptr;
    AudioManager* audioManager = nullptr;
    DrovanBackendService* backendService = nullptr;
    BanNotificationManager* banNotificationManager = nullptr;
    ClientCameraManager* cameraManager = nullptr;
    ClientDebugManager* clientDebugManager = nullptr;
    ClientLightingManager* clientLightingManager = nullptr;
    ClientMapPoisonManager* clientMapPoisonManager = nullptr;
    ClientConfigManager* configManager = nullptr;
    CustomMetricsManager* customMetricsManager = nullptr;
    DecalManager* decalManager = nullptr;
    DialogManager* dialogManager = nullptr;
    ExitGamePanelManager* exitGamePanelManager = nullptr;
    FirebaseManager* firebaseManager = nullptr;
    FPSCalculator* fpsCalculator = nullptr;
    GameServerManager* gameServerManager = nullptr;
    GoogleAccount* googleAccount = nullptr;
    InputManager* inputManager = nullptr;
    LobbyUIManager* lobbyUIManager = nullptr;
    LocalizationManager* localizationManager = nullptr;
    LocalServerManager* localServerManager = nullptr;
    MatchMetrics* matchMetrics = nullptr;
    MetagameManager* metagameManager = nullptr;
    MinimapManager* minimapManager = nullptr;
    ModeRotationManager* modeRotationManager = nullptr;
    ClientNetworkManager* networkManager = nullptr;
    NewTagsManager* newTagsManager = nullptr;
    ClientObjectManager* objectManager = nullptr;
    OverheadPanels* overheadPanels = nullptr;
    PerformanceManager* performanceManager = nullptr;
    PlayerMatchResultManager* playerMatchResultManager = nullptr;
    PlayerNews* playerNews = nullptr;
    PlayerPrefsManager* playerPrefsManager = nullptr;
    PolishManager* polishManager = nullptr;
    ClientPrefabManager* prefabManager = nullptr;
    Scaveno* scaveno = nullptr;
    ScreenManager* screenManager = nullptr;
    ServerResponseHandler* serverResponseHandler = nullptr;
    SingleMatches* singleMatches = nullptr;
    SingularManager* singularManager = nullptr;
    StringFormatManager* stringFormatManager = nullptr;
    TerrainManager* terrainManager = nullptr;
    TileMapManager* tileMapManager = nullptr;
    TimeManager* timeManager = nullptr;
    TutorialManager* tutorialManager = nullptr;
    UIManager* uiManager = nullptr;
    UnlockOverrides* unlockOverrides = nullptr;
    UserStateManager* userStateManager = nullptr;
    VisualEffectManager* visualEffectManager = nullptr;

    // Rooms with several managers of their own: `gameManager.people->allianceManager`.
    Adverts* adverts = nullptr;
    Lobby* lobby = nullptr;
    People* people = nullptr;
    Questions* questions = nullptr;
    Rewards* rewards = nullptr;
    Trade* trade = nullptr;

    /// For `Compose…`: makes a manager that lives as long as the hub, and no longer than those made before it.
    template <class T, class... Args>
    T* Make(Args&&... args) {
        auto made = std::make_shared<T>(std::forward<Args>(args)...);
        T* manager = made.get();
        owned.push_back(std::move(made));
        return manager;
    }

    // --- The match, whose values are those of `ClientMatch` ---------------------------------------------------------

    /// Where the objects of one kind lie in the scene.
    SceneObject& ParentOf(ParentTransformType kind);

    PlayerHandler* GetPlayer(int serverID) const;
    /// False for every id while nobody plays here.
    bool IsLocalPlayerID(int serverID) const;
    /// None when nobody is followed and nobody plays here.
    PlayerHandler* GetPlayerBeingWatched() const;
    ClientPhysicsComponent* GetPhysicsComponentByServerID(int serverID) const;
    void TrackObjectByCPC(int serverID, ClientPhysicsComponent& component);
    /// None stands for the local player. False when nothing changed.
    bool ChangeFollowedPlayer(PlayerHandler* player);
    void UpdateStatisticsFromEvent(const StatisticsEvent& event);
    /// The text is empty for somebody unknown.
    std::string GetPlayerNameFromID(int serverID) const;
    /// Of the map that is played on, as the configuration names it.
    std::string GetMapID() const;

    /// True when the prediction clock had to jump.
    bool SyncTimeIfNecessary(const ServerUpdate& update);

    // --- States -----------------------------------------------------------------------------------------------------

    GameState gameState = GameState::LOBBY;
    /// While registries and clocks are being rebuilt, others let them be.
    bool changingState = false;
    /// While a new mode or map of the server is being set up, over several frames, no news is taken.
    bool runningChangeGameModeAndStateCoroutine = false;

    /// The only way to change `gameState`. A mode of `UNINITIALIZED` keeps the current one.
    void ChangeClientGameState(GameState newState, NetworkGameMode newMode, NetworkGameState newNetworkState);
    /// Sets up what the server has announced.
    void StartModeChange(const SetGameModeAndGameStateEvent& event);
    /// Leaves nothing of a match.
    void ResetState();
    /// Out of a match and back to the lobby.
    void LeaveGame();

    // --- What is to be played ---------------------------------------------------------------------------------------

    NetworkRoomMode desiredRoomMode = NetworkRoomMode::ROYALE_MODE;
    int teamSize = 1;
    std::string desiredStageId;
    ObjectType desiredPlayerType = ObjectType::WIZARD;
    AbilityType desiredAbilityType = AbilityType::UNINITIALIZED;
    /// Tells those who follow the choice.
    void SetDesiredModeInfo(const ModeInformation& mode);
    /// What it is called, in the player's language.
    std::string CurrentModeTitle() const;
    /// Matches are played on this machine. A match that has to be played elsewhere than the player likes changes it
    /// until the next lobby.
    bool offlineMode = true;
    /// For good.
    void SetOfflineMode(bool offline);
    int numOfflineModeDummyPlayers = 0;
    std::string teamName;
    /// Of the private room that the player goes to; empty for none.
    std::string desiredPrivateRoomCode;

    void ConnectForPlay();
    /// Practice for the mode that is chosen, which is chosen again in the next lobby.
    void TrainingMatch();
    /// Nothing is paid and nothing can be lost. A lesson is no practice: nobody wants it once more.
    bool IsPractice() const;
    /// 0 for who still plays matches for beginners, or may not play with others.
    std::uint32_t GetMatchmakingTier() const;
    int GetInitialNumBotMatches() const;
    bool IsMultiplayerBanned() const;
    /// Asks the server to begin, which it does for who plays alone and for whose private room it is.
    void SkipWaitingTime() const;
    std::string GetPlayerNameForConnection();
    /// What the player goes into a match with.
    PlayerLoadout GetLoadout() const;
    /// What a server is told about the player.
    PlayerProperties DescribePlayer();
    void OnFullyConnectedToServer();

    // --- Switches ---------------------------------------------------------------------------------------------------

    void SetNextShotModeActive(bool active);
    void SetBuildModeActive(bool active);
    /// Things of a map appear bit by bit. Otherwise the largest map takes a quarter of a second when it is first
    /// placed, behind the loading screen.
    bool useActiveMapManager = false;
    bool hookReplacesWall = false;

    // --- News -------------------------------------------------------------------------------------------------------

    Signal<GameState> GameStateChangedEvent;
    Signal<NetworkGameState, int> NetworkGameStateChangedEvent;  // with the number of players
    Signal<> FullyConnectedToServerEvent;                        // in the waiting area of a match with others
    Signal<const ModeInformation&> RoomModeChangedEvent;         // what is to be played
    Signal<> ModesEnabledChangedEvent;                           // what can be chosen
    Signal<> OnOfflineModeChanged;
    Signal<int, std::string, bool> PlayerConnectionEvent;  // who came (true) or went
    Signal<float, float> SyncTimeEvent;                    // the server's time, and the countdown's end
    Signal<> PlayerToFollowChangedEvent;
    Signal<> NextShotModeChangedEvent;
    Signal<> BuildModeChangedEvent;

    void OnPlayerConnection(int serverID, const std::string& name, bool joining);

    // --- The side of the match that the shared rules ask ------------------------------------------------------------

    LoggerBase& Log() const override;
    const char* GetName() const override { return "Client"; }
    float GetServerTime() const override { return smoothPredictionTime; }
    float GetLocalTime() const override;
    const Clock& GetClock() const override;
    IPlatformObjectManager& GetObjectManager() override;
    IPlatformLightingManager* GetLightingManager() override;
    bool IsObjectOpaque(std::uint16_t serverObjectID) const override;
    void SendMeasureTimeEvent(const MeasureTimeEvent& event, std::uint16_t actorNumber) override;
    std::unique_ptr<CastleTemplate> LoadCastleTemplate(const std::string& name) override;
    std::optional<std::string> LoadResourceTextFile(const std::string& assetPath) override;
    std::optional<std::string> LoadResourceBytesFile(const std::string& assetPath) override;
    std::optional<std::string> GetConfigurationBytes() override;
    void SetTerrainTypeAtGridPosition(Vector2i cell, ObjectType type, bool fromMapTemplate,
                                      std::uint16_t extraBits) override;

    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    class Sender;

    void AdvanceClocks(float seconds);
    void WatchAbsence();
    void AnnounceWinningCamp();
    void SendClientUpdates();

    // The work of each client state.
    void PlayOfflineUntilLobby(bool offline);
    void EnterLobby();
    void StartOfflineMatch();
    void StartOnlineMatch();
    void SetModeTimes(NetworkGameMode mode, NetworkGameState state);

    void CleanUp();
    void StopModeChange();
    Routine ChangeMode(SetGameModeAndGameStateEvent event);
    void ApplyModeChange(const SetGameModeAndGameStateEvent& event);
    bool SetUpMap(const SetGameModeAndGameStateEvent& event);
    void SetOnlineStatusActivityFromGameState(GameState state) const;
    void PutPrivateRoomAside();
    Routine GiveUpWithoutNews(double seconds);

    std::array<SceneObject*, 12> parentsOfObjects{};  // by `ParentTransformType`
    RoutineHandle modeChange;
    std::string generatedGuestName;
    std::optional<bool> offlineModeBefore;  // set while a match is played elsewhere than the player likes
    // Of the match that was asked for last.
    bool isForBeginners = false;
    bool hasOfflineRewards = false;
    std::vector<std::shared_ptr<void>> owned;

    RoutineHandle newsWatch;
    std::int64_t lastFrameTime = 0;                 // ms by the clock that nobody can set
    std::optional<ModeInformation> previousChoice;  // during practice
    std::function<void()> restorePrivateRoom;       // after a match that others do not see
};

}  // namespace zandrel
