/*
 * Holds the tuning values and lookup tables of a match in one object and declares the questions
 * other code asks about them. Callers store patch texts, call ResetState and then read; tables and
 * values are public and can also be changed directly. Several table entries are computed from
 * tuning values during a reset, so changing the source afterwards leaves the table as it was. The
 * private part keeps what a rebuild or a lookup needs, such as the patch texts, state durations
 * and pointers to mode data. Pointers and references into the tables should not be kept across a
 * reset.
 */
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/OrderedMap.h"
#include "protocol/events/StatisticValue.h"
#include "rules/configuration/DefenseStage.h"
#include "rules/configuration/TerrainType.h"
#include "rules/math/KessVec2.h"
#include "schema/Messages.h"
#include "schema/Types.h"

namespace zandrel {

// Declared only, since this header uses these classes just by reference.
class ConfigurationManager;
class SharedGameManager;
class SimpleRNG;

/// One ability of the catalogue for the lists of abilities.
struct AbilityInfo {
    // ReadAbility fills the four fields by position, so their order is part of the contract; the
    // two flags at the end could be swapped without a compile error.
    AbilityType abilityType = AbilityType::UNINITIALIZED;
    RarityType rarity = RarityType::UNINITIALIZED;
    // False for an ability that is disabled in the configuration, whatever its own listing says.
    bool listedInAbilities = true;
    // In defense mode a few abilities get a fixed value here, regardless of the configuration.
    bool dropsInGame = true;
};

/// One royale map.
struct MapAndSettings {
    // SetShrinkSettings fills this struct by position, so fields must not be reordered without
    // changing it as well.
    std::string templateFileName;
    // Up to this many players the map gets its minimum time.
    int targetPlayers = 0;
    // From this many players on the map gets its maximum time. It is also the capacity tested when
    // a map is chosen, and the first sort key of shrinkMapSettings.
    int maxPlayers = 0;
    float maximumTimeForMap = 0;
    float minimumTimeForMap = 0;
    float spawnDuration = 0;

    std::string ToString() const;
};

/// One playable character.
struct CharacterData {
    ObjectType objectType = ObjectType::UNINITIALIZED;
    // The first ability in the character's configured list; a character without abilities is
    // rejected while reading.
    AbilityType attackAbility = AbilityType::UNINITIALIZED;
    // Tells whether the configuration enables the character. Disabled ones stay in the table with
    // false here.
    bool visible = false;
};

/// The tuning values of a match, the tables derived from the configuration, and the answers about kinds of objects
/// and abilities. A reset rebuilds the tables and applies the current mode's text patch; a tuning value that no reset
/// sets keeps what a patch wrote. Hot questions are answered from flat tables and cost one look.
class GameData {
public:
    using Statistics = OrderedMap<StatisticType, float>;

    // Keeps a reference to the owner, which therefore has to outlive this object.
    explicit GameData(SharedGameManager& owner);
    // Declared here and defined elsewhere, because destroying the vector of Kind needs the
    // complete type, which this header does not give.
    ~GameData();

    void ResetState();

    // --- Patches ---------------------------------------------------------------------------------------------------

    void SetModePatchData(NetworkGameMode mode, std::string text) { gameModePatches[mode] = std::move(text); }
    // Runs near the end of ResetState, after the tables are built, so that a patch can override
    // defaults. A value that is only read while tables are built has already been used by then.
    void ApplyGameModePatches();
    /// One line of a patch; true also for an empty or comment line.
    bool ApplyPatchToSession(std::string_view line);

    // --- Durations and stages --------------------------------------------------------------------------------------

    /// Back to what the modes say.
    void PrepareAllStateDurationTimes();
    /// Without modes: for all that have no time of their own.
    void SetStateDuration(NetworkGameState state, float seconds, const std::vector<NetworkGameMode>& modes = {});
    // Falls back to the time for all modes when this one has none of its own. An unknown state, or
    // a missing fallback, gives 0 and a warning.
    float GetStateDuration(NetworkGameState state, NetworkGameMode mode) const;
    /// Throws when the id is already there.
    void AddDefenseStage(DefenseStage stage);
    /// None for an unknown id; "easy" is the first stage.
    const DefenseStage* GetDefenseConfig(const std::string& id) const;

    // --- Kinds of objects ------------------------------------------------------------------------------------------

    bool IsAIObjectType(ObjectType type) const;
    bool IsAIOpponentType(ObjectType type) const;
    bool IsPlayerType(ObjectType type) const;
    bool IsGameModeType(ObjectType type) const;
    bool IsBuiltObjectType(ObjectType type) const;
    /// Players build it, and nobody can damage it.
    bool IsTrap(ObjectType type) const;
    bool IsBulletType(ObjectType type) const;
    bool IsFlyingBullet(ObjectType type) const;
    bool IsChargeableBullet(ObjectType type) const;
    bool IsSensorType(ObjectType type) const;
    bool IsRepairableObjectType(ObjectType type) const;
    bool IsGeneratorType(ObjectType type) const;
    bool IsSpawnerType(ObjectType type) const;
    bool IsObscuredByLightingType(ObjectType type) const;
    bool IsPathObstacleType(ObjectType type) const;
    bool IsBulletObstacleType(ObjectType type) const;
    bool IsBulletPassThroughType(ObjectType type) const;
    bool IsCountedObjectType(ObjectType type) const;
    bool IsObjectTileMapType(ObjectType type) const;
    bool IsTerrainTileMapType(ObjectType type) const;
    bool IsTerrainObjectType(ObjectType type) const;
    bool IsTerrainTileType(ObjectType type) const;
    bool IsMechanicalObjectType(ObjectType type) const;
    bool IsGameGridObjectType(ObjectType type) const;
    bool IsObjectTypeOpaque(ObjectType type) const;
    bool IsDroppedItem(ObjectType type) const;
    bool IsInGameChest(ObjectType type) const;
    bool IsFlier(ObjectType type) const;
    bool IsDamageableObjectType(ObjectType type) const;
    bool IsMeleeDamageableObjectType(ObjectType type) const;
    bool IsTeamless(ObjectType type) const;
    bool IsDecoy(ObjectType type) const;
    bool ShouldUpdateStatistics(ObjectType type) const;
    bool HasAbilities(ObjectType type) const;
    bool IsResourceType(ObjectType type) const;
    bool Is2x2GridObjectType(ObjectType type) const;
    bool IsMovingObjectType(ObjectType type) const;
    bool UsesStatuses(ObjectType type) const;
    bool RequiresStatisticsUpdate(ObjectType type) const;
    bool UsesAbilities(ObjectType type) const;
    bool UsesStatistics(ObjectType type) const;
    bool IsLifestealCandidate(ObjectType type) const;
    bool IsUpgradeable(ObjectType type) const;
    bool IsDroppedItemCommon(ObjectType type) const;
    bool IsDroppedItemRare(ObjectType type) const;
    bool IsDroppedItemLegendary(ObjectType type) const;
    /// The body's category bits (`PhysicsMaskBits`) that follow from the kind.
    std::uint16_t GetFilterBits(ObjectType type) const;

    bool CanGoldMinesBeDamaged() const;
    bool CanCollectResources() const;
    float PlayerInitialGold() const;

    // --- Kinds of abilities ----------------------------------------------------------------------------------------

    bool IsBulletAbility(AbilityType ability) const;
    bool IsMeleeAbility(AbilityType ability) const;
    bool IsSingleClickAbility(AbilityType ability) const;
    bool IsChargeAbility(AbilityType ability) const;
    bool IsBlockAbility(AbilityType ability) const;
    bool HasCastingTime(AbilityType ability) const;
    bool IsConsumableAbility(AbilityType ability) const;
    bool IsDashAttackAbility(AbilityType ability) const;
    bool IsDashVariantAbilityType(AbilityType ability) const;
    bool HasInitialCooldown(AbilityType ability) const;
    bool isSpecialAttack(AbilityType ability) const;
    bool DoesAbilityRequirePreciseAim(AbilityType ability) const;
    /// Its levels shorten the wait; those of other abilities make what they do stronger.
    bool RechargesFasterWithLevel(AbilityType ability) const;
    bool isBasicAttack(AbilityType ability, ObjectType ownerType) const;

    // --- Statistics and costs --------------------------------------------------------------------------------------

    /// -1 when the type has no such statistic, with a warning unless quiet.
    float GetStartStatisticForObjectType(ObjectType type, StatisticType statistic, bool quiet = false) const;
    /// None for a type without start statistics.
    const Statistics* FindStartStatistics(ObjectType type) const;
    /// Throws for a type without start statistics.
    std::vector<StatisticValue> GetAllStartStatsForObjectType(ObjectType type) const;
    float GetStatModifierForLevel(int metaLevel) const;
    float GetStartHealthForObjectType(ObjectType type, int metaLevel) const;
    /// 1 for what begins without health.
    float GetOneOverStartingHealth(ObjectType type, int metaLevel) const;
    float GetDamageForObjectType(ObjectType type, int metaLevel) const;
    bool ShouldSendStatisticForObjectType(StatisticType statistic, ObjectType type) const;
    /// 0 means no limit.
    std::uint16_t GetOwnedLimitForType(ObjectType type) const;
    std::vector<StatisticValue> GetUpgradeCostsFor(ObjectType type, int currentLevel) const;
    /// Where mana is the only resource, wood and stone become mana and everything else goes.
    void ConvertResourcesToManaIfRequired(std::vector<StatisticValue>& resources) const;

    // --- Abilities of objects --------------------------------------------------------------------------------------

    const std::vector<AbilityType>& GetStartingAbilitiesPerObjectType(ObjectType type) const;
    AbilityType GetAttackAbilityForOwner(ObjectType ownerType) const;
    bool IsStartingAbilityForAnyPlayerType(AbilityType ability) const;
    /// What a player may bring into a match in addition to what its guardian can do.
    bool IsAbilityToChoose(AbilityType ability) const;
    AbilityType GetDashVariantAbilityTypeForPlayer(ObjectType playerType) const;
    /// Throws for an ability without start statistics.
    float GetAbilityCooldown(AbilityType ability, ObjectType ownerType) const;
    float GetCooldownForAbilityTypeIncludingMetaLevel(AbilityType ability, ObjectType ownerType, int metaLevel) const;
    float GetCastingTimeForAbility(AbilityType ability) const;
    int GetNumUsesForAbility(AbilityType ability) const;
    float GetRangeLimitForAbility(AbilityType ability) const;
    float GetAngleForAbility(AbilityType ability) const;  // radians
    float GetAOERadiusForAbility(AbilityType ability) const;
    float GetBaseDamageForAbility(AbilityType ability) const;
    ObjectType GetSpawnedObjectTypeFromAbility(AbilityType ability) const;
    float AdjustForCharge(float lowValue, float fullValue, float chargeTime) const;
    bool IsAtMaxCharge(float chargeTime) const;

    // --- Items, terrain, maps --------------------------------------------------------------------------------------

    RarityType GetRarityType(MetaID id) const;
    RarityType GetRarityType(ObjectType type) const;
    // ReadAbility files each dropping ability under the kind returned here, so a change also moves
    // items between the lists of possibleItemsPerDroppedItemType. Being static, it needs no
    // configuration.
    static ObjectType GetDroppedItemTypeForRarity(RarityType rarity);
    static ObjectType GetSpawnedObjectTypeFromGenerator(ObjectType generatorType);
    static TerrainType GetTerrainTypeFromObjectType(ObjectType type);
    static bool IsPermanentTerrainTile(TerrainType terrain);
    MetaID GetRandomPossibleItemForDroppedItem(ObjectType droppedItemType);
    MetaID GetRandomPossibleItemAvoidingRepeats(ObjectType droppedItemType);
    std::vector<MetaID> GetRandomContentForInGameChest(ObjectType chestType);
    float EstimateDesireTimeForMap(const MapAndSettings& map, std::uint32_t numPlayers) const;
    /// The list must not be empty.
    const MapAndSettings& ChooseMapAndSettingsFromList(std::uint32_t numPlayers,
                                                       const std::vector<MapAndSettings>& maps,
                                                       SimpleRNG& generator) const;

    // --- Progression -----------------------------------------------------------------------------------------------

    static int GetMetaLevelForXP(std::int64_t metaXP);
    static std::int64_t GetXPRequiredForLevel(int level);
    int GetNumberRequiredUpgradePointsForLevel(int level) const;
    int GetNumberRequiredUpgradeCoinsForLevel(int level) const;
    int GetTotalNumberRequiredUpgradePointsForLevel(int level) const;
    static int GetLevelFromSpentUpgradePoints(int spentPoints);
    // The default of 0 for both parts describes a free upgrade; that there is no upgrade is
    // expressed by the empty optional below.
    struct UpgradeCost {
        int points = 0;
        int coins = 0;
    };
    /// From the level before it; none above the highest level.
    static std::optional<UpgradeCost> GetUpgradeCost(int level);
    /// By rank; the last entry is beyond reach.
    static const std::array<int, 42> numMedalsToRank;
    static int GetRankForMedals(int medals);
    int GetMedalsRequiredForRank(int rank) const;

    // --- Fixed values ----------------------------------------------------------------------------------------------

    static constexpr float gameRoundDurationInSeconds_RvB = 180.0F;
    static constexpr float gameRoundDurationInSeconds_Gold = 150.0F;
    static constexpr float gameRoundDurationInSeconds_Royale = 1200.0F;
    static constexpr float maximumGameDuration = 600.0F;
    static constexpr float privateRoomWaitingAreaDurationMin = 300.0F;
    static constexpr float privateRoomWaitingAreaDurationMax = 7200.0F;
    static constexpr float privateRoomWaitingAreaExtensionTime = 180.0F;
    static constexpr float quickDashSpeed = 7.5F;
    static constexpr int quickDashPlayerCommands = 6;
    static constexpr float longDashSpeed = 60.0F;
    static constexpr int longDashPlayerCommands = 1;
    static constexpr float visibilityDuration = 1.0F;
    static constexpr float statModifierPerLevel = 0.04F;
    static constexpr int DEFENSE_NUMPLAYERS = 40;
    // An id for GetDefenseConfig, so it has to match a stage in defenseStages exactly.
    static constexpr const char* DEFENSE_FIRST_STAGE = "easy";
    static constexpr int MAX_XP_LEVEL = 200;

    // --- Tables, rebuilt by every reset ----------------------------------------------------------------------------

    OrderedMap<AbilityType, std::vector<StatisticValue>> abilityCosts;
    // Contains only kinds marked as players. Code that offers characters has to test `visible`, as
    // disabled ones are included.
    OrderedMap<ObjectType, CharacterData> characters;
    // Limits for WOOD, STONE and MANA: 15, 15 and basePlayerManaMax at the time of the reset,
    // which is 30.
    Statistics playerMaxResourceStats;
    // SPEED and MAX_SPEED of characters already contain the global speed factor and must not be
    // multiplied by it again.
    OrderedMap<ObjectType, Statistics> objectStartStats;
    // For the attack abilities of characters, COOLDOWN is not the configured number but
    // basicAttackCooldown.
    OrderedMap<AbilityType, Statistics> abilityStartStats;
    // For characters the front entry is the attack. Extra abilities from the mode or from free
    // building follow the configured ones.
    OrderedMap<ObjectType, std::vector<AbilityType>> startingAbilitiesPerObjectType;
    // Keyed by the dropped item kind of a rarity. ReadAbility creates a key only with its first
    // item, so a rarity without dropping abilities may have none.
    OrderedMap<ObjectType, std::vector<MetaID>> possibleItemsPerDroppedItemType;
    // One entry per ability entry of the configuration, in its order and including disabled ones.
    std::vector<AbilityInfo> abilityInfoList;
    // Holds only limits other than 0; a kind that is absent has no limit.
    OrderedMap<ObjectType, std::uint16_t> ownedObjectLimits;
    // Leads from a kind to the one that stands for its group, for example from CATAPULT to TURRET.
    // A kind outside any group, or standing for one, is absent.
    OrderedMap<ObjectType, ObjectType> ownedObjectGroups;
    std::vector<std::string> mineAreaTemplateFileNames;
    // Enabled royale maps in ascending order of maxPlayers. ChooseMapAndSettingsFromList takes the
    // last entry when nobody fits, so additions must keep the order.
    std::vector<MapAndSettings> shrinkMapSettings;
    // Not owned: the messages belong to the configuration and have to outlive their use here. A
    // mode without enabled maps gets no entry while the table is filled.
    OrderedMap<NetworkGameMode, std::vector<const ::MapSetData::MapSetData*>> mapsPerMode;
    // Filled with the built-in stages by each reset; stages added later last until the next one.
    OrderedMap<std::string, DefenseStage> defenseStages;

    // --- Tuning values; seconds and world units unless said otherwise ----------------------------------------------

    int playerMaxAbilitySlots = 7;
    int playerMaxNonStartingAbilitySlots = 3;
    float startBulletOffset = 0.5F;
    int serverSideLightingRange = 8;
    int clientSideLightingRange = 8;
    KessVec2 defaultPlayerAABBViewExtents{14, 9};
    KessVec2 aiAABBViewExtents{9, 9};
    KessVec2 sensorTriggerExtents{2, 2};
    float healingDamageRatio = 0.5F;
    // Put back to 1 by every reset, like the mana multiplier below, so a patch on it lasts for one
    // match setup only.
    float globalCooldownMultiplier = 1;
    float globalPlayerManaRegenMultiplier = 1;
    float chestGoldPerHalfSecond = 1;
    float resourceCollectionAmount = 0;
    float grassVisibilityDistance = 3;
    float attackDelay = 0.6F;
    // Copied into the attack abilities while the tables are built. A change takes effect in
    // abilityStartStats only if it is made before that step, or with the next reset.
    float basicAttackCooldown = 0.6F;
    float simpleAttackDelay = 0.3F;
    float simpleDamageMultiplier = 0.5F;
    int abilityQueueLength = 1;
    bool useNewAbilityQueue = false;
    float diggingPhaseCooldown = 3;
    float regenerateChestSeconds = 0;
    float powerOrbHpHealing = 400;
    float defaultDashRegen = 8;
    float ninjaDashRegen = 15;
    float celebrationTimeAtWaitingEnd = 5;
    // Follows a configuration flag from the first reset on; the initial value only counts before
    // that.
    bool isDashPrototypeEnabled = false;
    int amountOfGoldToHoldToWin = 50;
    float timeToHoldGoldToWin = 10;
    float continueTimerDuration = 30;
    // A reset replaces this and the next value with those of the current mode, or with 2 for a
    // mode that is not configured.
    float minimumRespawnWait = 2;
    float respawnTimeIncreasePerDeath = 2;
    float waitingGameRespawnWait = 2;
    float waitingMinGold = 10;
    // Two ticks make a second, so an entry with tick 20 belongs to second 10.
    std::vector<std::pair<int, ObjectType>> enemySpawns;  // half-second tick and creature
    // Read when the starting abilities of characters are gathered, so it has to be true before the
    // reset for TALL_GRASS, ROCK, TREE and WATER to be added.
    bool freeBuildingForCastleLayout = false;
    float discountToRepair = 0;
    float poisonSpeedMultiplier = 1;
    float slowSpeedMultiplier = 0.5F;
    float roguePhaseDistance = 2;
    float rogueAttackSpeed = 7.5F;
    float disguisedSpeedMultiplier = 0.85F;
    float chargingShotSpeedMultiplier = 0.85F;
    float blockingSpeedMultiplier = 0.75F;
    float minimumRamChargeTime = 2;
    AbilityType ramChargeFallbackAbility = AbilityType::RAMMER_MELEE;
    bool hookIsAChargedShot = true;
    float minimumHookChargeTime = 1.5F;
    float retractableTurretJumpOutRange = 5;
    float spawnSelectionMovementSpeed = 5;
    float explosionDamageMaxDamageRadius = 1;
    float explosionDamageRatioAtEdge = 0.5F;
    float berserkDamageBonus = 0.4F;
    float shieldMaidenDamageReduction = 0.5F;
    bool basicAttacksAreFree = false;
    bool dropResourcesWhenDead = false;
    bool manaResourceOnly = true;
    float mapPoisonTimeBetweenShrinks = 0;
    float mapPoisonTimeShrinkWarning = 15;
    float mapPoisonTimeForShrinks = 5;
    float mapPoisonShrinkSpeed = 1;
    float mapPoisonTimeBeforeFirstShrink = 15;
    float mapPoisonShrinkSize = 0.6F;  // factor
    float mapPoisonDamagePerTick = 100;
    float maxPoisonDamagePerTick = 13;
    // This and the following file names are looked up again by every reset. A name is empty when
    // the configuration knows no file for its id, so users should be ready for that.
    std::string waitingTemplateFileName;
    std::string goldStealMediumPlayingTemplateFileName;
    std::string goldStealSmallPlayingTemplateFileName;
    std::string goldStealMicroPlayingTemplateFileName;
    std::string rvbMicroPlayingTemplateFileName;
    std::string rvbSmallPlayingTemplateFileName;
    std::string rvbSmall2PlayingTemplateFileName;
    std::string rvbSmall3PlayingTemplateFileName;
    std::string rvbMediumPlayingTemplateFileName;
    std::string royaleMicroPlayingTemplateFileName;
    std::string royaleSmallPlayingTemplateFileName;
    std::string royaleSmallAlt1PlayingTemplateFileName;
    std::string royaleSmallAlt2PlayingTemplateFileName;
    std::string royaleMediumPlayingTemplateFileName;
    std::string royaleMediumAlt1PlayingTemplateFileName;
    std::string royaleLargePlayingTemplateFileName;
    std::string royaleLargeAlt1PlayingTemplateFileName;
    std::string royaleXLPlayingTemplateFileName;
    std::string holdGoldMicroPlayingTemplateFileName;
    std::string holdGoldSmallPlayingTemplateFileName;
    // The number also stands in SetManualDefaults, and that one wins with the first reset; change
    // both together. The same goes for the base mana values below.
    float playerTimeUntilSpawn = 8;
    // After a reset this is 5, or 2 for royale in teams of three, or the override of the room if
    // that is not 0.
    float playerTimeSpawning = 5;
    // Also the source of the MANA entry in playerMaxResourceStats, which receives a copy during
    // the reset.
    float basePlayerManaMax = 30;
    float basePlayerManaRegen = 3;
    float basePlayerManaFill = 1;
    float baseEnemyManaDrop = 0;
    float shieldDecayPerSecond = 15;
    float maxTimeForCharge = 2;
    int maxUpgradeLevel = 10;
    int maxInBattleUpgradeLevel = 20;
    // In squared units: 4 stands for a distance of 2. Compare it with a squared distance, which
    // saves the square root.
    float maxBuildDistanceSquared = 4;
    int pointsPer10DamageTower = 2;
    int pointsPer10Damage = 1;
    float pointsMultiplierForDefending = 2;
    float distanceForDefendingBonus = 7;
    int pointsPerKill = 100;
    int pointsForWinning = 500;
    std::uint16_t rvbBonusHPPerTower = 0;
    float endGameGracePeriodForMatchResult = 3;
    float endGameGracePeriodForMatchResultInTraining = 2;

private:
    // Left incomplete here, so its layout can change without recompiling the users of this header.
    struct Kind;

    const Kind& KindOf(ObjectType type) const;
    // Valid only once the shared game manager has its configuration manager.
    const ConfigurationManager& Configuration() const;
    // First half of a reset. It calls the other steps in a fixed order, since later ones use what
    // earlier ones set.
    void SetManualDefaults();
    // Clears and refills the catalogue tables. Throws when a mode is described twice or a
    // character has no ability, and the tables are then incomplete.
    void ReadDataFromConfig();
    // Not among the steps of SetManualDefaults, so the kinds are not read again there.
    void ReadKinds();
    void ReadObject(const ::ObjectData::ObjectData& definition, bool isEnabled);
    void ReadAbility(const ::ConfigData::ConfigData& entry, bool isEnabled);
    void AddExtraPlayerAbilities(ObjectType characterType);
    // Needs both the characters and their attack abilities to be read already.
    void AdjustCharacters();
    void SetMapFileNames();
    void SetShrinkSettings();
    void PrepareMapsForModes();
    void PrepareDefenseConfig();

    // Not owned. A reference member also rules out assigning one GameData to another.
    SharedGameManager& sharedGameManager;
    std::vector<Kind> kinds;  // by number of the object type
    // Points to entries inside the configuration and is refilled by ReadDataFromConfig; the
    // pointers become invalid when that configuration goes away.
    std::map<NetworkGameMode, const ::ConfigData::GameModeData*> gameModeDatas;
    // Emptied by ResetState after the item table has been rebuilt, so that old ids do not linger.
    std::map<ObjectType, std::vector<MetaID>> shuffledItemsPerDroppedItemType;
    // Kept by ResetState, so the text stored for a mode is there again for the next reset. Storing
    // a new text for the same mode replaces the old one.
    std::map<NetworkGameMode, std::string> gameModePatches;
    /// Seconds; the fallback of a state stands under `UNINITIALIZED`.
    std::map<NetworkGameState, std::map<NetworkGameMode, float>> allStateDurationTimes;
};

}  // namespace zandrel
