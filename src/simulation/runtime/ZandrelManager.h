#pragma once

#include <cstdint>
#include <functional>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/OrderedMap.h"
#include "core/Random.h"
#include "core/Routine.h"
#include "core/Signal.h"
#include "protocol/RoomProperties.h"
#include "rules/match/IGameManager.h"
#include "rules/math/KessVec2.h"
#include "schema/Messages.h"
#include "schema/Types.h"
#include "simulation/runtime/CoroutineManager.h"
#include "simulation/runtime/IOScene.h"

namespace zandrel {

class Airdrops;
class DefenseModeManager;
class IRoomMode;
class ITeamChooser;
class KessBody;
class MatchReports;
class MatchRoom;
class NetworkManager;
class ObjectNetworkHandler;
class PhysicsComponent;
class PlayerComponent;
class RedVersusBlue;
class ServerAIAttackManager;
class ServerAIPlayerManager;
class ServerAbilityEffectManager;
class ServerAdminCommandManager;
class ServerDamageManager;
class ServerDebugManager;
class ServerObjectManager;
class ServerObjectPoolManager;
class ServerSpawnManager;
class ServerTeamManagerV2;
class SharedGameManager;
class WinConditions;
class ZandrelObject;
class ZandrelServerHostInterface;
struct ChatEvent;
struct ObjectState;
struct SetGameModeAndGameStateEvent;
class UpdateEvent;

struct ZandrelManagerSettings {
    std::string managerID;
    /// The match runs inside the client of its only human player.
    bool offlineMode = false;
    /// Called between the parts of long steps. It may return much later, as long as nobody else touches the match.
    std::function<void()> pause;
};

/// The server side of one match: its scene, players, managers and clock. The host calls `StartGame` once per match;
/// from then on the host's timer drives everything. Each concern has a source file of its own.
class ZandrelManager : public IGameManager {
public:
    ZandrelManager(ZandrelServerHostInterface& host, ZandrelManagerSettings settings);
    ~ZandrelManager() override;
    ZandrelManager(const ZandrelManager&) = delete;
    ZandrelManager& operator=(const ZandrelManager&) = delete;

    static constexpr float PHYSICS_FIXED_UPDATE_TIME = 0.05F;

    // --- Hosting -------------------------------------------------------------------------------------------------

    void Initialize(const std::string& photonGameID, std::int64_t unixStartTime);
    void StartGame(const RoomProperties& properties);
    /// The host's timer callback: at most one fixed step.
    void GameManagerUpdate();
    void EndGame();
    void CleanUp();
    /// The actor that opened a private room, and alone may start it; 0 when nobody may.
    void SetPrivateRoomCreator(int actorNumber) { privateRoomCreatorActor = actorNumber; }
    bool IsPrivateRoomCreator(int actorNumber) const {
        return privateRoomCreatorActor != 0 && actorNumber == privateRoomCreatorActor;
    }

    std::uint16_t GetNewServerObjectID();
    std::uint16_t GetNewAIPlayerServerObjectID(bool isSmartAI);
    std::uint16_t GetNewGameModeServerObjectID();

    std::uint16_t GetFixedTimeSteps() const { return static_cast<std::uint16_t>(fixedTimeSteps); }
    int MillisecondsSinceLevelLoad() const;

    void ForceCastleTemplate(const std::string& filename);
    /// The map as it stands, as a template that can be saved.
    CastleTemplate SaveCastleTemplate() const;

    LoggerBase& Log() const override;
    const char* GetName() const override { return "Server"; }
    float GetServerTime() const override { return serverTime; }
    float GetLocalTime() const override { return serverTime; }
    const Clock& GetClock() const override;
    IPlatformObjectManager& GetObjectManager() override;
    bool IsObjectOpaque(std::uint16_t serverObjectID) const override;
    void LoadingProgressUpdate(int /*tilesProcessed*/, int /*total*/) override { MayPause(); }
    void MayPause() const {
        if (settings.pause) settings.pause();
    }
    void SendMeasureTimeEvent(const MeasureTimeEvent& event, std::uint16_t actorNumber) override;
    std::unique_ptr<CastleTemplate> LoadCastleTemplate(const std::string& name) override;
    std::optional<std::string> LoadResourceTextFile(const std::string& assetPath) override;
    std::optional<std::string> LoadResourceBytesFile(const std::string& assetPath) override;
    std::optional<std::string> GetConfigurationBytes() override;

    // --- Questions about objects and players -----------------------------------------------------------------------

    ZandrelObject* GetServerObject(std::uint16_t serverObjectID) const;
    PlayerComponent* GetPlayerComponent(int actorNumber) const;
    /// None for id 0, an unknown id, or an object that is not replicated.
    ObjectNetworkHandler* GetObjectNetworkHandlerForObjectID(std::uint16_t serverObjectID) const;
    /// How far a player's commands have come; 0 for an unknown one.
    float GetLastSimulationTimeForObject(int actorNumber) const;
    /// Seen from everywhere: they have no place in the physics world.
    const std::vector<ZandrelObject*>& GetNonBodiedObjectsInView(KessVec2 /*center*/, KessVec2 /*extents*/) const {
        return nonBodiedObjects;
    }
    float FindChargeTimeForAbility(AbilityType ability, std::uint16_t casterID) const;
    void AddToDeletedMapObjects(std::uint16_t serverObjectID) { deletedMapObjects.push_back(serverObjectID); }

    /// `closerThan` is the square of the largest distance.
    KessBody* FindNearestBodyWithObjectType(KessVec2 origin, float closerThan, ObjectType type,
                                            std::uint16_t notInTeam) const;
    KessBody* FindNearestMapCrystal(KessVec2 origin, float closerThan, std::uint16_t notInTeam) const;
    KessBody* FindNearestMainTower(KessVec2 origin, float closerThan, std::uint16_t notInTeam) const;
    KessBody* FindMainTowerWithLowestHealth(ObjectType type, std::uint16_t notInTeam) const;
    bool IsThereMainTowerNearHitEnemy(const PlayerComponent& attacker, KessVec2 positionOfHit) const;

    std::vector<ObjectNetworkHandler*> FindAllLiveDemoAndFollowPlayersWithinViewOfPosition(
        KessVec2 position, bool includeDemoOrFollowMode) const;
    std::vector<ObjectNetworkHandler*> FindAllEnemyProjectilesInRange(PhysicsComponent& owner, float range,
                                                                      KessVec2 centerOffset);
    std::vector<ObjectNetworkHandler*> FindAllObjectNetworkHandlersInRange(PhysicsComponent& owner,
                                                                           std::uint16_t ownerID, std::uint16_t teamID,
                                                                           float range, bool opponentsOnly,
                                                                           bool isPlayerMelee);
    std::vector<ObjectNetworkHandler*> FindAllObjectNetworkHandlersInRangeOfPosition(
        KessVec2 position, std::uint16_t ownerID, std::uint16_t teamID, float range, PhysicsComponent* owner,
        bool opponentsOnly, bool isPlayerMelee);

    // For the players whose view is computed here, which on a server is nobody.
    void SetLightingOpacityForAllPlayersAtPosition(KessVec2 worldPosition, bool opaque);
    void SetShowFogForAllPlayersAtPosition(KessVec2 worldPosition, bool showFog);
    /// Only clients make objects of what they are told.
    void CreateObjectFromObjectState(const ObjectState& /*state*/, float /*time*/) {}

    void EmitAndLogChatEvent(const ChatEvent& event);
    void RefreshPlayersTeamLeaderboard();

    // --- The course of the match -----------------------------------------------------------------------------------

    void ChangeGameModeAndGameStateImmediately(NetworkGameMode mode, NetworkGameState state,
                                               int numPlayersForStateChange, bool useGameModeComponent);
    /// Queued for the start of the next fixed step; a later call replaces an earlier one.
    void ChangeModeAndStateLater(NetworkGameMode mode, NetworkGameState state, int numPlayersForStateChange);
    SetGameModeAndGameStateEvent GetCurrentChangeGameStateEvent() const;
    bool GameModeIsOver() const;
    float GetModeElapsedTime() const;
    void CheckForPlayersSpawning();
    /// Moves the end of the current state, for its countdown and for the condition that ends it alike.
    void SetModeEndTime(float endTime);
    /// Not in the last seconds of a match, while its results are counted.
    bool CanPickupLoot() const;

    void KillPlayer(PlayerComponent& player, ObjectNetworkHandler* killer, bool updateLeaderBoard,
                    AbilityType killAbility);
    std::uint16_t FindCandidateToFollow();
    std::uint16_t FindRandomAlivePlayer();
    std::vector<int> GetIdsOfAliveOrSpawningOrChoosingSpawnOrRespawningPlayers() const;
    int GetCountOfHumanPlayers() const;
    int GetCountOfAIPlayers() const;
    int GetCountOfAliveHumanAndAIPlayers() const;
    int GetCountOfAIPlayersAtStart() const { return progress.numAIPlayersAtStartOfPlaying; }
    bool IsAnyPlayerStillSpawning() const;
    float GetPercentOfPlayersRemaining() const;
    void EnsurePlayerIsInTeamIfNecessary(NetworkGameMode mode, NetworkGameState state, bool shouldResetTeam,
                                         PlayerComponent& player);

    // --- State -----------------------------------------------------------------------------------------------------

    ZandrelServerHostInterface& host;
    const ZandrelManagerSettings settings;
    /// Choices that no client repeats.
    Random unsyncedRNG;
    CoroutineManager coroutineManager;

    IOScene worldScene;
    /// Every root object in the scene, in the order of arrival.
    OrderedMap<std::uint16_t, ZandrelObject*> serverObjects;
    /// By actor number, which is the id of the player's object.
    OrderedMap<int, PlayerComponent*> playerComponents;
    /// Players would be told of these wherever they are. Nothing puts an object here: all that have no body are known
    /// by other ways.
    std::vector<ZandrelObject*> nonBodiedObjects;
    /// Map-template objects destroyed in this mode; late joiners are told.
    std::vector<std::uint16_t> deletedMapObjects;

    std::unique_ptr<NetworkManager> networkManager;
    std::unique_ptr<ServerTeamManagerV2> serverTeamManager;
    std::unique_ptr<SharedGameManager> sharedGameManager;
    std::unique_ptr<ServerSpawnManager> serverSpawnManager;
    std::unique_ptr<DefenseModeManager> defenseModeManager;
    std::unique_ptr<RedVersusBlue> redVersusBlue;
    std::unique_ptr<WinConditions> winConditions;
    std::unique_ptr<MatchReports> matchReports;
    std::unique_ptr<MatchRoom> matchRoom;
    std::unique_ptr<Airdrops> airdrops;
    std::unique_ptr<ServerObjectPoolManager> objectPoolManager;
    std::unique_ptr<ServerObjectManager> objectManager;
    std::unique_ptr<ServerAIPlayerManager> aiPlayerManager;
    std::unique_ptr<ServerAIAttackManager> aiAttackManager;
    std::unique_ptr<ServerDamageManager> damageManager;
    std::unique_ptr<ServerAbilityEffectManager> abilityEffectManager;
    std::unique_ptr<ServerAdminCommandManager> adminCommandManager;
    std::unique_ptr<ServerDebugManager> debugManager;

    float serverTime = 0;
    float timeToCompleteLastFrame = 0;  // seconds from the end of one host call to the end of the next
    std::int64_t fixedTimeSteps = 0;
    std::int64_t frameCount = 0;

    std::string photonGameID;
    std::int64_t unixStartTime = 0;
    /// A change of mode and state, or a clean-up, is under way: no loot, no deletion events.
    bool changingState = false;
    bool isInvincibleModeEnabled = false;
    /// The client books the results of its offline matches itself.
    bool offlineRewardsEnabled = false;
    /// A human plays a whole match against bots.
    bool isBotMatch = false;
    /// Nobody is waited for longer than that before the match begins.
    float longestWait = std::numeric_limits<float>::max();

    NetworkRoomMode networkRoomMode = NetworkRoomMode::UNINITIALIZED;
    bool includeBots = true;

    ITeamChooser* teamChooser = nullptr;
    /// None in rooms whose mode has no configured object; the manager then runs the match by its tables.
    IRoomMode* roomMode = nullptr;

    Signal<> SecondPassed;
    Signal<NetworkGameState> PlayerSetGameState;
    Signal<> PlayerDied;

private:
    struct QueuedChange {
        NetworkGameMode mode = NetworkGameMode::UNINITIALIZED;
        NetworkGameState state = NetworkGameState::UNINITIALIZED;
        int numPlayersForStateChange = 0;
    };
    /// What every match begins anew.
    struct Progress {
        std::optional<QueuedChange> queuedChange;
        std::uint16_t playersForModeChange = 1;  // as many as the map was placed for
        int numAIPlayersAtStartOfPlaying = 0;
        int numHumanAndAIPlayersAtStartOfPlaying = 0;
    };

    void TakeRoomSettings(const RoomProperties& properties);
    void RestartClock();
    NetworkGameMode ChooseWaitingGame(NetworkRoomMode roomMode) const;
    void InitializeWorldState(NetworkRoomMode roomMode, NetworkGameMode gameMode, NetworkGameState gameState);
    void ForgetLastMatch();
    void CreateGameModeObject(NetworkGameMode mode);
    ObjectType GetObjectTypeForGameMode(NetworkGameMode mode) const;
    void RemoveGameModeObject();

    Routine RunEverySecond();
    void DoOncePerSecond();
    void EnterNextState();
    void CheckForAndExecuteChangeModeAndState();
    void ClearSceneFor(NetworkGameState state);
    void ChangeSharedState(NetworkGameMode mode, NetworkGameState state);
    void PrepareMap();
    void LoadTemplateForMode(int numPlayers);
    void TellPlayersOfState(NetworkGameState state);
    void TellPlayer(PlayerComponent& player, NetworkGameState state, const UpdateEvent& change);
    void BeginPlay();
    void UpdateFollowPlayerIDOnDeath(std::uint16_t playerID, std::uint16_t killerID);
    int GetCountOfAliveOrSpawningOrRespawningOrChoosingSpawnAIPlayers() const;

    void RunTick();
    void RunFixedStep();
    float ReadMatchClock() const;
    template <class Generate>
    std::uint16_t FindFreeID(const char* operation, Generate generate);

    NetworkGameMode desiredGameMode = NetworkGameMode::UNINITIALIZED;
    const ::ConfigData::ConfigData* roomModeConfigData = nullptr;
    ZandrelObject* gameModeGameObject = nullptr;
    Progress progress;
    std::optional<int> gameTimer;
    RoutineHandle oneSecondCoroutine;
    double matchClockStart = 0;
    double frameStart = 0;
    float physicsTimeUsed = 0;
    bool currentlyRunningUpdate = false;
    int privateRoomCreatorActor = 0;
};

}  // namespace zandrel
