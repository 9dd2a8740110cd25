/*
 * Keeps the state that client and server have to agree on, split by how long it lives. SharedMatch
 * holds plain values that return to their defaults with a new match; SharedGameManager derives
 * from it and adds managers, room settings and the random generator, which outlast a match. A room
 * is prepared with InitializeWorldStateIfNecessary and moved on with ChangeGameModeAndGameState,
 * and the questions about rules then concern the mode and state set there. The managers are each
 * handed this object, so they can reach its public fields and, through them, one another.
 */
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/OrderedMap.h"
#include "protocol/RoomProperties.h"
#include "protocol/events/PlatformType.h"
#include "rules/math/Bag.h"
#include "rules/math/IDGenerator.h"
#include "rules/math/KessAABB.h"
#include "rules/math/KessVec2.h"
#include "rules/math/SimpleRNG.h"
#include "rules/math/Vector2i.h"
#include "schema/Messages.h"
#include "schema/Types.h"

namespace zandrel {

// Names are enough here, as the managers are held by pointer and the rest appear as pointers,
// references or types of declared functions. A source file that looks inside one of them has to
// include its header itself.
class ConfigurationManager;
class GameData;
class GridManager;
class IGameManager;
class IKessamarPhysicsComponent;
class KessBody;
class KessamarManager;
class LoggerBase;
class MapPoisonManager;
class PathManager;
class SharedAbilityHandler;
class SharedLeaderboardManager;
class SharedMeasureTimeManager;
class SharedPlayerComponent;
struct BuildVersion;
struct CastleTemplate;
struct ChangePlayerStateEvent;
struct ClientUpdate;
struct CreateObjectEvent;
struct MapAndSettings;
struct MovementStepResult;
struct Stride;
struct MovingPlayer;
struct PlayerCommandEvent;
struct StatisticValue;
struct TeamLeaderBoardEvent;

enum class DecoyPriority : int { NEUTRAL = 0, FAVOR = 1, AVOID = 2 };

/// What client and server both know of one match alone. Each match begins with a new one, so a field that is added here
/// needs no reset of its own.
struct SharedMatch {
    NetworkRoomMode currentRoomMode = NetworkRoomMode::UNINITIALIZED;
    // Unlike the room mode and the state, this does not start as UNINITIALIZED, so the mode alone
    // does not tell whether a match has been set up.
    NetworkGameMode currentGameMode = NetworkGameMode::ROYALE_MODE;
    NetworkGameState currentGameState = NetworkGameState::UNINITIALIZED;
    /// The configured rules of the current state; none when the state has no entry, and the mode's tables decide.
    const ::GameStateData::GameStateData* currentGameStateData = nullptr;
    // Filled from the configured object of the room mode, one entry for each state. The shared
    // pointers keep alive the data that currentGameStateData points into, so whoever empties the
    // map has to null that pointer too.
    std::map<NetworkGameState, std::shared_ptr<const ::ObjectData::ObjectData>> gameStateToObjectData;
    // Both times are in seconds of GetServerTime(), not of the local clock.
    float modeStartTime = 0;
    float modeEndTime = 0;  // 0 or less: no end is planned
    int teamSize = 0;
    std::string stageId;

    // Borrowed pointers by actor number. Whoever owns a player has to call RemovePlayer before
    // destroying it, or the counts of teams would read a dead object.
    OrderedMap<std::uint16_t, SharedPlayerComponent*> players;
    // Ask through ObjectTypeForServerID, which answers UNINITIALIZED for an unknown id; the index
    // operator would add an entry instead.
    std::unordered_map<std::uint16_t, ObjectType> serverIDsToObjectTypes;
    std::map<std::uint16_t, std::uint16_t> teamStartingGoalCount;
    std::map<std::uint16_t, std::uint32_t> teamStartingGoalHP;
    OrderedMap<std::uint16_t, std::uint16_t> teamGoalObjects;

    // 0 until a seed is set. NewSeedFromClock does not return 0, so a seed from there can be told
    // from none.
    std::uint32_t seedForModeChange = 0;
    std::uint32_t templateAndServerIDCRC = 0;
    std::string loadedTemplateFileName;

    // The four ranges do not overlap and begin above HIGHEST_ACTOR_NUMBER, so the number alone
    // tells an object, a mode, a bot and a person apart: 9600 can only be a smart bot. The upper
    // end is the largest value that 16 bits hold. A range that is moved has to keep clear of the
    // others and of the constants in SharedGameManager.
    IDGenerator serverObjectIDGenerator{10000, 65535};
    IDGenerator gameModeIDGenerator{8500, 8999};
    IDGenerator serverAIPlayerObjectIDGenerator{9000, 9499};
    IDGenerator smartServerAIPlayerObjectIDGenerator{9500, 9999};
};

/// The half of a match that client and server both hold and compute alike: its mode, state, rules, players, random
/// generator and map. Built over the side it runs on (`IGameManager`). Each concern has a source file of its own.
class SharedGameManager : public SharedMatch {
public:
    // Keeps the reference, so the platform has to outlive this object, and calls it at once for
    // the configuration, so it must be ready to answer. Throws when no configuration can be built.
    explicit SharedGameManager(IGameManager& platform);
    ~SharedGameManager();
    // The managers hold on to the address of the object they were made for, so a copy would share
    // nothing with them. Declaring this also rules out moving.
    SharedGameManager(const SharedGameManager&) = delete;
    SharedGameManager& operator=(const SharedGameManager&) = delete;

    static constexpr int MAX_PLAYERS_PER_ROOM_WITH_SPECTATORS = 70;
    /// Of people; the ids behind it are those of modes and bots.
    static constexpr int HIGHEST_ACTOR_NUMBER = 8499;
    // The last id of the smart bots. People, modes and bots lie at or below it, and created
    // objects start right above.
    static constexpr int HIGHEST_PLAYER_ID = 9999;
    // Not a team that players share: the counts of teams take each player with this value as a
    // team of their own.
    static constexpr std::uint16_t NO_TEAM_ID = 65535;
    // The fixed teams lie within the range of object ids, so 20003 may be a team or an object.
    // Only the field that holds the number tells which, and the two must not be mixed in one
    // lookup.
    static constexpr std::uint16_t ADMIN_TEAM_ID = 20001;
    static constexpr std::uint16_t MODERATOR_TEAM_ID = 20002;
    static constexpr std::uint16_t LUMA_TEAM_ID = 20003;  // the blue side, lower half of the map
    static constexpr std::uint16_t SOLA_TEAM_ID = 20004;  // the red side, upper half of the map
    static constexpr float TIME_TO_CLOSE_HOLDTHEGOLD_BEFORE_END = 30.0F;

    LoggerBase& Log() const;
    float GetServerTime() const;

    // --- Room, mode and state --------------------------------------------------------------------------------------

    void SetRoomProperties(const RoomProperties& properties) { roomProperties = properties; }
    /// A map name is kept only when some mode offers that map.
    void SetPrivateRoom(bool isPrivate, const std::string& code, const std::string& creator,
                        const std::string& mapFilename);
    bool IsPrivateRoomCreator(const std::string& playerName) const;
    bool CanUseFollowNextPlayer(bool isCreator) const;
    void ReadCustomGameParameters();

    // Changes the mode and resets the game data, but leaves state, times, ids and scores as they
    // are. Use ChangeGameModeAndGameState for a full change.
    void SetCurrentGameMode(NetworkGameMode mode);
    // Finds rules only for states listed by the room mode of the last
    // InitializeWorldStateIfNecessary; for others currentGameStateData becomes null.
    void SetCurrentGameState(NetworkGameState state);
    // Start and end are points in server time, not durations. An end of 0 or less plans none. It
    // also starts the object ids over and reloads the game data, so it is more than a setter and
    // belongs at the border between two states.
    void ChangeGameModeAndGameState(NetworkGameMode mode, NetworkGameState state, float startTime, float endTime);
    // Without alsoDoChangeState the mode and state are set but start time, end time and
    // leaderboard stay untouched, which leaves the caller to supply them. Without
    // resetKessamarState the physics world keeps what is in it. Throws when the configuration
    // lists a state twice for the room mode.
    void InitializeWorldStateIfNecessary(NetworkRoomMode roomMode, NetworkGameMode mode, NetworkGameState state,
                                         bool alsoDoChangeState, bool resetKessamarState);
    void ReloadGameData();
    void LoadGameDataFromFolder(const std::string& folder);
    /// Values from before there were files for them, as the patch of the royale.
    void LoadHardCodedData();
    void LoadBuildVersion();
    ObjectType GetObjectTypeForRoomMode(NetworkRoomMode roomMode) const;
    void OneSecondUpdate();
    // Leaves the settings of the private room, the forced template and the data folder in place,
    // since they are not part of SharedMatch.
    void CleanUp();

    // Stores the address and takes no ownership. Throws when the actor number is taken, so a
    // returning player has to be removed first.
    void AddPlayer(std::uint16_t actorNumber, SharedPlayerComponent& player);
    void RemovePlayer(std::uint16_t actorNumber);
    int GetTotalNumberOfPlayers() const { return static_cast<int>(players.Size()); }
    int GetNumberOfAliveTeams() const;
    int GetNumberOfTeams() const;
    void ConsumeChangePlayerStateEvent(const ChangePlayerStateEvent& event);
    // This and the next one read the update alone, hence static; they need no match to be running.
    static std::uint32_t GetLastCommandIndex(const ClientUpdate& update);
    static float GetLastSimulationTime(const ClientUpdate& update);

    // Writes into the event as well: afterwards it carries the new id and the mark whether it came
    // from a template. Passes on the exception of the platform when the object could not be
    // created.
    std::uint16_t CreateServerBuildableObject(CreateObjectEvent& event, bool fromMapTemplate);
    void AdjustOwnershipIfNecessary(CreateObjectEvent& event) const;
    ObjectType ObjectTypeForServerID(std::uint16_t serverID) const;
    void SetupWorld();
    void InitializeMapPoison();

    // Both values are in world units and describe halves: orthographicSize is half the height
    // shown, queryExtent half the width and height of the area to ask for. The latter includes a
    // margin for movement, so it is larger than the screen.
    struct ScreenInformation {
        float orthographicSize = 0;
        KessVec2 queryExtent;
    };
    static ScreenInformation CalculateScreenInformation(std::uint32_t width, std::uint32_t height,
                                                        float pixelsPerUnitOffset, float maxPlayerSpeed,
                                                        PlatformType platform);

    // --- Rules of the modes ----------------------------------------------------------------------------------------

    bool AutoAimShotsOnly() const;
    bool ShowAutoTargetReticle() const;
    bool UseStopToShoot() const;
    bool UseDash() const;
    bool UseSingleAbility() const;
    bool UsePowerOrbs() const;
    bool ShouldAbilitiesExistInGame() const;
    bool ShouldSquareObjectHavePassthroughBody(ObjectType type) const;
    bool ShouldDuplicateAbilityLevelUpExistingAbility() const;
    bool ShouldIndicateMyOwnColor() const;
    bool ClientSideControlledRespawn() const;
    bool ShouldAIPlayersPickUpAbilities() const;

    bool IsDefenseMode() const;
    bool HasRedAndBlueTeams() const;
    bool IsTutorialMode() const;
    bool IsInTraining() const;
    // Goes by the room mode it is given and not by the current one, so it can be asked before a
    // match is set up.
    static bool IsATrainingMode(NetworkRoomMode roomMode);
    bool IsWaitingGame() const;
    bool IsPlayingOrWaiting() const;
    bool ShouldRegenQuickly() const;
    bool ShouldAbilityUnlockTriggerCooldown() const;
    bool ShouldChooseSpawn() const;
    bool ShouldMapPoisonBeActive() const;
    float TimeForEndOfModeCelebration() const;
    bool IsModeEndTimeSet() const;
    float GameEndTime() const;
    bool IsInCelebration() const;
    bool CanPlayersDropIn(NetworkGameState state = NetworkGameState::UNINITIALIZED) const;
    bool RequiresManualStart(NetworkGameMode mode) const;

    bool GoldIsAvailable() const;
    float GoldRetainedOnRespawn(float goldHeld) const;
    float GoldDroppedWhenDead(float goldHeld) const;
    bool MinesDropGoldOverTime() const;
    bool ShouldSpawnNPCEnemies() const;
    bool ShouldGrantXP() const;
    bool ShouldAbilitiesHaveRarity() const;
    int GetDesiredNumberOfGoldMines(int numPlayers) const;

    bool ShouldScoresBeKills() const;
    bool ShouldScoresBeGoldCarried() const;
    bool ShouldScoresBePoints() const;
    bool ShouldScoresBeAIKills() const;
    bool ShouldScoresBePlayerRankOnDeath() const;
    int GetNumPlayersForMode() const;
    bool ShouldLeaderboardBeVisible() const;
    bool ShouldIndicateLeaderLocation() const;
    bool ShouldZeroScoreOnDeath() const;
    bool TeamsScoreGoalDamage() const;
    bool TeamsScoreGoldEarned() const;

    bool ShouldPlayersBeKilled() const;
    bool ShouldRemoveOwnedObjectsOnDeath() const;
    bool ShouldKeepAbilitiesOnDeath() const;
    bool ShouldAbilitiesVanish() const;
    bool ShouldLootBeCollectedForTeammates() const;
    bool ShouldObjectsBeUpgradeable() const;
    bool ShouldGroupOwnedObjectCounts() const;
    bool ShouldDropAbilitiesOnDeath() const;
    bool CanPickUpAndDropAbilities() const;
    bool ShouldRespawnWithDesiredAbility() const;
    bool ServerSideControlledRespawn() const;
    bool ShouldRespawnAtSpawnPoint() const;
    bool AlwaysRandomRespawn() const;
    bool CanRespawnWithoutTeam() const;
    bool CanRespawnAtAll() const;

    /// The state's own settings for match results; false without state data.
    bool ShouldSendPlayerMatchResult() const;
    bool DelayPlayerMatchResultForTeamDeath() const;

    int MaxPlayersInRoom() const;
    /// Nobody changes sides while the match is played.
    bool AreTeamsFixed() const;
    ObjectType GetOwnedObjectCountGroupFor(ObjectType type) const;
    NetworkGameMode DesiredGameModeForRoomMode(NetworkRoomMode roomMode) const;
    NetworkRoomMode TrainingModeForRoomMode(NetworkRoomMode roomMode) const;
    // Some rooms, such as HOLD_THE_GOLD, have no item in ROOM_MODES and stand there with
    // UNINITIALIZED. The configured object of a room is looked up through this id.
    static MetaID GetMetaIDForNetworkRoomMode(NetworkRoomMode roomMode);
    NetworkRoomMode GetRoomModeForGameMode(NetworkGameMode mode) const;
    // SetPrivateRoom accepts a map name only if it appears in one of these lists, so they also
    // limit which files the creator of a room can name. An entry added for one mode becomes
    // acceptable there whatever mode the room plays.
    std::vector<std::string> GetAvailableMapsForMode(NetworkGameMode mode) const;
    std::string ChooseMapAndSettingsForShrink(int numPlayers);

    // --- Ids and shared chance -------------------------------------------------------------------------------------

    std::uint16_t GetNewServerObjectID() { return serverObjectIDGenerator.Generate(); }
    std::uint16_t GetNewAIPlayerServerObjectID(bool isSmartAI);
    std::uint16_t GetNewGameModeServerObjectID() { return gameModeIDGenerator.Generate(); }
    bool IsAIPlayerId(int id, bool includeSmartAIs) const;

    // Fills the list from the back, swapping each place with a random one at or before it. Four
    // elements take three draws, from 0 to 3, 0 to 2 and 0 to 1. Client and server get the same
    // order only with equal lists and a generator in the same state, and the draws move that state
    // on for whatever comes next.
    template <class T>
    void ShuffleList(std::vector<T>& list) {
        // The size becomes signed before 1 is taken off, so an empty list starts at -1 and the
        // loop does not run. A list of one takes no draw either.
        for (int last = static_cast<int>(list.size()) - 1; last > 0; --last) {
            // The range includes the last place itself, so an element may stay where it is;
            // without that some orders could never come up.
            const int chosen = simpleRNG.GetIntFromInclusiveRange(0, last);
            std::swap(list[static_cast<std::size_t>(chosen)], list[static_cast<std::size_t>(last)]);
        }
    }
    void InitializeSeedForModeChange();
    std::uint32_t SetSeedForModeChange(std::uint32_t seed);
    /// A fresh seed from the clock, never 0.
    std::uint32_t NewSeedFromClock() const;
    void InitializeItemBags();
    MetaID GetRandomPossibleItemForDroppedItem(ObjectType droppedItemType);
    std::vector<MetaID> GetRandomContentForInGameChest(ObjectType chestType);
    std::string ChooseRandomPlayerName(ObjectType characterType);

    // --- Teams and costs -------------------------------------------------------------------------------------------

    static std::uint16_t GetTeamForPosition(KessVec2 position);
    /// Empty for teams without a fixed name.
    std::string GetPredefinedTeamName(std::uint16_t teamID) const;
    std::optional<TeamLeaderBoardEvent> TeamPlayerEarnedGold(int goldAmount);
    std::optional<TeamLeaderBoardEvent> ModifyTeamBuildingHealthAndGenerateEventIfNecessary(std::uint32_t blueHealth,
                                                                                            std::uint32_t redHealth,
                                                                                            int blueGoalsLeft,
                                                                                            int redGoalsLeft);
    std::uint16_t GetWinningTeam() const;
    /// Empty when nothing is to be paid.
    std::vector<StatisticValue> GetRepairCost(AbilityType sourceAbility, float remainingHealthFraction) const;

    // --- Targets ---------------------------------------------------------------------------------------------------

    /// `filter` is one of the two-body filters of `KessamarManager`.
    using DualBodyFilter = bool (KessamarManager::*)(const KessBody* own, const KessBody& other) const;
    // With center left empty the search has only the attacker itself to start from.
    KessBody* FindNearestOpponentToPositionInRange(const IKessamarPhysicsComponent& attacker, float range,
                                                   DualBodyFilter filter, std::optional<KessVec2> center = {},
                                                   DecoyPriority decoyPriority = DecoyPriority::NEUTRAL);
    std::vector<KessBody*> FindAllKessBodiesInRangeOfPosition(KessVec2 position, float range, const KessBody* owner,
                                                              bool opponentsOnly, bool isPlayerMelee);
    std::vector<KessBody*> FindSmartAITargetsInViewOfPosition(KessVec2 position, const KessBody* owner);
    static float GetOpponentHitRadius(const KessBody& opponent, KessVec2 directionToOpponent);
    std::vector<KessBody*> GetChainLightningTargets(KessVec2 center, const KessBody* owner, std::uint16_t ownerID,
                                                    std::uint16_t teamID, int maxTargets,
                                                    float maxDistanceToClosestTarget, float maxDistanceToAnyTarget);

    // --- The map ---------------------------------------------------------------------------------------------------

    std::string ChooseCastleTemplateFileName(int numPlayers);
    // The caller owns the template. Choosing alone places nothing on the map.
    std::unique_ptr<CastleTemplate> ChooseCastleTemplate(int numPlayers);
    void ChooseAndPlaceCastleTemplate(int numPlayers);
    void PlacePrimaryCastleTemplate(const CastleTemplate& castleTemplate, int numPlayers);
    // Only remembers the name, without loading or checking it. It outlasts CleanUp and so still
    // holds for later matches.
    void ForceCastleTemplate(const std::string& filename) { forceCastleTemplateFilename = filename; }
    std::unique_ptr<CastleTemplate> LoadCastleTemplate(const std::string& name);
    // Needs an event whose serverObjectID is already filled in, as CreateServerBuildableObject
    // does before it calls this.
    void UpdateTemplateCRC(const CreateObjectEvent& event);
    void CheckForSpecialBuildings(CreateObjectEvent& event, std::uint16_t serverID);
    bool IsValidBuildPosition(KessVec2 position, ObjectType type) const;
    bool IsDoorNextToPosition(KessVec2 position) const;
    bool IsObjectTypeAtPosition(KessVec2 position, ObjectType type) const;
    bool IsGrassAreaAtArrayPosition(int x, int y) const;
    bool IsPositionInGrass(KessVec2 position) const;
    bool IsPositionHiddenByGrassFromPlayer(KessVec2 position, KessVec2 playerPosition) const;
    /// Tells the path-finder of roads and floors.
    void EstablishPreferableWalkingTerrain();
    void NotifyOfObjectCreation(std::uint16_t serverID, KessVec2 position, ObjectType type);
    void NotifyOfObjectDeletion(std::uint16_t serverID, KessVec2 position, ObjectType type);

    // --- The movement step that server and prediction both run -----------------------------------------------------

    MovementStepResult ConsumePlayerCommand(const PlayerCommandEvent& command, const MovingPlayer& mover,
                                            std::vector<KessBody*>& bodiesTouchedByDash);
    /// Up to here a command is an ordinary walk.
    static float GetWalkingSpeedLimit(const SharedAbilityHandler& abilities);
    static float GetSpeedLimit(const SharedAbilityHandler& abilities);
    static bool HasDashAttack(ObjectType type);
    // The const speaks for the match alone: body and lastSafePosition are changed through their
    // references.
    void TakeStride(const Stride& stride, KessBody& body, KessVec2& lastSafePosition) const;
    bool IsObstacleAboveDigger(const KessBody& body, KessVec2 delta) const;
    bool FindEmergePositionForDigger(const KessBody& body, KessVec2& emergePosition) const;

    // --- State -----------------------------------------------------------------------------------------------------

    IGameManager& platformGameManager;
    // Each draw shifts the ones after it, so code that runs on one side only must not draw from
    // here where both sides are meant to get the same results. It has to stay declared above
    // bagOfRareItems, which is built over it.
    SimpleRNG simpleRNG;

    // Members are destroyed in reverse order, so pathManager goes before the managers above it and
    // the configuration goes last of these. A manager that uses another one in its destructor has
    // to be declared below it.
    std::unique_ptr<ConfigurationManager> configurationManager;
    std::unique_ptr<GameData> gameData;
    std::unique_ptr<KessamarManager> kessamarManager;
    std::unique_ptr<GridManager> gridManager;
    std::unique_ptr<SharedLeaderboardManager> sharedLeaderBoardManager;
    std::unique_ptr<SharedMeasureTimeManager> sharedMeasureTimeManager;
    std::unique_ptr<MapPoisonManager> mapPoisonManager;
    std::unique_ptr<PathManager> pathManager;

    RoomProperties roomProperties;
    SpectateOption spectateOption = SpectateOption::NONE;
    // This and the three names below are written together by SetPrivateRoom and keep their values
    // from match to match until it is called again.
    bool isPrivateRoom = false;
    std::string privateRoomCode;
    std::string privateRoomCreator;
    // Either empty or a name found in the lists of GetAvailableMapsForMode, so it can be used as a
    // file name without another check against them.
    std::string privateRoomMapFilename;
    bool useSimplifiedControls = false;
    // The defaults of this and of useDash hold only where the configuration has no custom game
    // parameters; ReadCustomGameParameters overwrites both.
    AttackMode attackMode = AttackMode::STOP_TO_SHOOT;
    bool useDash = true;
    int matchmakingTier = 0;

    std::unique_ptr<BuildVersion> buildVersion;
    Bag<MetaID> bagOfRareItems{simpleRNG};
    /// Set by the first player who needs it. Servers rarely have one, and place maps of thousands of objects.
    bool hasPlayersWithLighting = false;
    /// Scratch box of the targeting queries, which never nest.
    KessAABB sharedKessAABB;

private:
    // Only named here; its members stay out of this header, so code that includes it does not
    // depend on them.
    struct MovementStep;
    /// Sets how long the match and the choice of a place to land last on that map.
    void UseZoneOfMap(const std::string& templateFileName, int numPlayers);
    void UseZoneOf(const MapAndSettings& map, std::uint32_t numPlayers);
    void StepAsDigger(const Stride& stride, KessVec2 velocity, KessBody& body, KessVec2& lastSafePosition) const;

    void BuildConfigurationManager();
    void SetPathBlocked(KessVec2 position, ObjectType type, bool blocked);

    // Read again by ReloadGameData at each full change of mode and state, so a new path takes
    // effect at the next one at the latest.
    std::string gameDataFolderPath;
    std::string forceCastleTemplateFilename;
};

}  // namespace zandrel
