/*
 * Builds the rule tables of a match from the loaded configuration and answers questions about
 * state durations, defense stages and royale maps. ResetState drives it: fixed defaults first,
 * then durations, map names and map lists, then the catalogue of objects and abilities, and the
 * text patch of the mode after all of them. Mode, team size and room properties are read from the
 * shared game manager during these steps, so they must be set before the reset. Tables are cleared
 * before they are filled, which lets a reset be repeated. Some tables point into the configuration
 * messages instead of copying them.
 */
#include "rules/configuration/GameData.h"

#include <algorithm>
#include <stdexcept>

#include "Configuration.pb.h"

#include "core/Format.h"
#include "core/LoggerBase.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/ModeRules.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

// Dereferences the pointer without a test, so configurationManager has to be set before the first
// reset.
const ConfigurationManager& GameData::Configuration() const {
    return *sharedGameManager.configurationManager;
}

// The patch follows the defaults because SetManualDefaults would otherwise overwrite what it
// wrote. The tables are therefore built from the tuning values as they stood before this patch.
void GameData::ResetState() {
    SetManualDefaults();
    ApplyGameModePatches();
    // SetManualDefaults does not touch these lists. Ids kept from an earlier match might no longer
    // occur in the rebuilt possibleItemsPerDroppedItemType.
    shuffledItemsPerDroppedItemType.clear();
}

namespace {

constexpr float PLAYER_WOOD_AND_STONE_LIMIT = 15;

std::string MapFile(const ConfigurationManager& configuration, const char* mapSetID) {
    // A null answer turns into an empty name, so a map missing from the configuration does not
    // stop the reset.
    const std::string* name = configuration.GetMapFilenameByID(mapSetID);
    return name ? *name : std::string();
}

}  // namespace

// The order matters: the mana maximum is set before it is copied into the resource limits, and the
// mode data is looked up after ReadDataFromConfig has filled gameModeDatas. An exception from one
// of the steps leaves the tables partly rebuilt.
void GameData::SetManualDefaults() {
    playerTimeUntilSpawn = 8;
    const bool isRoyaleInThrees =
        sharedGameManager.currentGameMode == NetworkGameMode::ROYALE_MODE && sharedGameManager.teamSize == 3;
    // Royale in teams of three gets 2 seconds, everything else 5. A room override other than 0
    // then replaces either value; 0 means that the room sets none.
    playerTimeSpawning = isRoyaleInThrees ? 2 : 5;
    if (sharedGameManager.roomProperties.playerSpawningTimeOverride != 0) {
        playerTimeSpawning = sharedGameManager.roomProperties.playerSpawningTimeOverride;
    }
    // Repeats the initial values of the class, since a patch for an earlier match may have changed
    // these fields.
    regenerateChestSeconds = 0;
    globalCooldownMultiplier = 1;
    globalPlayerManaRegenMultiplier = 1;
    basePlayerManaMax = 30;
    basePlayerManaRegen = 3;
    basePlayerManaFill = 1;
    baseEnemyManaDrop = 0;

    PrepareAllStateDurationTimes();
    SetMapFileNames();
    SetShrinkSettings();
    PrepareMapsForModes();

    ownedObjectGroups.Clear();
    // The key is the member and the value is the kind that stands for its group. TURRET and
    // RATS_NEST have no entry of their own.
    ownedObjectGroups.Set(ObjectType::CATAPULT, ObjectType::TURRET);
    ownedObjectGroups.Set(ObjectType::RETRACTABLE_TURRET, ObjectType::TURRET);
    ownedObjectGroups.Set(ObjectType::SPIDER_WEB, ObjectType::RATS_NEST);
    ownedObjectGroups.Set(ObjectType::BARRACKS, ObjectType::RATS_NEST);
    playerMaxResourceStats.Clear();
    playerMaxResourceStats.Set(StatisticType::WOOD, PLAYER_WOOD_AND_STONE_LIMIT);
    playerMaxResourceStats.Set(StatisticType::STONE, PLAYER_WOOD_AND_STONE_LIMIT);
    // Copies the number as it is now; a later change of basePlayerManaMax alone does not move this
    // limit.
    playerMaxResourceStats.Set(StatisticType::MANA, basePlayerManaMax);

    ReadDataFromConfig();
    PrepareDefenseConfig();
    const auto modeData = gameModeDatas.find(sharedGameManager.currentGameMode);
    const bool isConfigured = modeData != gameModeDatas.end();
    // The fallback of 2 applies only when the mode has no entry at all. An entry that says 0 is
    // taken as 0.
    minimumRespawnWait = isConfigured ? modeData->second->minimumrespawnwait() : 2;
    respawnTimeIncreasePerDeath = isConfigured ? modeData->second->respawntimeincreaseperdeath() : 2;
}

// --- Maps ----------------------------------------------------------------------------------------------------------

void GameData::SetMapFileNames() {
    constexpr int NUM_MINE_AREAS = 12;
    const ConfigurationManager& configuration = Configuration();
    waitingTemplateFileName = MapFile(configuration, "waitingArea");
    goldStealMediumPlayingTemplateFileName = MapFile(configuration, "goldStealMedium");
    goldStealSmallPlayingTemplateFileName = MapFile(configuration, "goldStealSmall");
    goldStealMicroPlayingTemplateFileName = MapFile(configuration, "goldStealMicro");
    rvbMicroPlayingTemplateFileName = MapFile(configuration, "redVsBlueMicro");
    rvbSmallPlayingTemplateFileName = MapFile(configuration, "redVsBlueSmall");
    rvbSmall2PlayingTemplateFileName = MapFile(configuration, "redVsBlueSmall2");
    rvbSmall3PlayingTemplateFileName = MapFile(configuration, "redVsBlueSmall3");
    rvbMediumPlayingTemplateFileName = MapFile(configuration, "redVsBlueMedium");
    royaleMicroPlayingTemplateFileName = MapFile(configuration, "royaleMicro");
    royaleSmallPlayingTemplateFileName = MapFile(configuration, "royaleSmall");
    royaleSmallAlt1PlayingTemplateFileName = MapFile(configuration, "royaleSmallAlt1");
    royaleSmallAlt2PlayingTemplateFileName = MapFile(configuration, "royaleSmallAlt2");
    royaleMediumPlayingTemplateFileName = MapFile(configuration, "royaleMedium");
    royaleMediumAlt1PlayingTemplateFileName = MapFile(configuration, "royaleMediumAlt1");
    royaleLargePlayingTemplateFileName = MapFile(configuration, "royaleLarge");
    royaleLargeAlt1PlayingTemplateFileName = MapFile(configuration, "royaleLargeAlt1");
    royaleXLPlayingTemplateFileName = MapFile(configuration, "royaleXL");
    holdGoldMicroPlayingTemplateFileName = MapFile(configuration, "holdGoldMicro");
    holdGoldSmallPlayingTemplateFileName = MapFile(configuration, "holdGoldSmall");
    // Set with the map names, so each reset takes the flag afresh and drops an earlier value.
    isDashPrototypeEnabled = configuration.IsFlagEnabled(ConfigurationManager::Flag::ENABLE_QUICK_DASH);

    mineAreaTemplateFileNames.clear();
    // The suffix counts from 1 to 12, so index 0 of the list holds the name ending in 1.
    for (int area = 1; area <= NUM_MINE_AREAS; ++area) {
        mineAreaTemplateFileNames.push_back("TileMapGoldMine9x9Template" + std::to_string(area));
    }
}

// Stores addresses of messages inside the configuration. They hold only while that configuration
// stays unchanged and alive; after replacing it, a reset has to run before the table is used. A
// map that names several modes is entered under each of them.
void GameData::PrepareMapsForModes() {
    mapsPerMode.Clear();
    for (const auto& map : Configuration().Configuration().mapsetdatas()) {
        // A map without enable data is left out, just like a disabled one.
        if (!map.has_enabledata() || !Configuration().IsEnabled(&map.enabledata())) continue;
        for (const int mode : map.gamemodes())
            mapsPerMode[static_cast<NetworkGameMode>(mode)].push_back(&map);
    }
}

// Takes the enabled maps that list royale among their modes, and copies their values, so unlike
// mapsPerMode this list does not depend on the lifetime of the messages.
void GameData::SetShrinkSettings() {
    shrinkMapSettings.clear();
    for (const auto& map : Configuration().Configuration().mapsetdatas()) {
        const auto& modes = map.gamemodes();
        if (!map.has_enabledata() || !Configuration().IsEnabled(&map.enabledata()) ||
            std::find(modes.begin(), modes.end(), NetworkGameMode::ROYALE_MODE) == modes.end()) {
            continue;
        }
        // Filled by position: the maximum time stands before the minimum time, as in the struct.
        // Both are floats, so a swap would compile.
        shrinkMapSettings.push_back({map.filename(), map.targetplayers(), map.maxplayers(), map.maximumtimeformap(),
                                     map.minimumtimeformap(), map.spawnduration()});
    }
    // Ascending by maxPlayers, with the file name deciding ties, so the order does not depend on
    // the configuration. Maps (10, "b"), (20, "c"), (10, "a") end up as a, b, c.
    std::stable_sort(
        shrinkMapSettings.begin(), shrinkMapSettings.end(), [](const MapAndSettings& a, const MapAndSettings& b) {
            return a.maxPlayers != b.maxPlayers ? a.maxPlayers < b.maxPlayers : a.templateFileName < b.templateFileName;
        });
}

std::string MapAndSettings::ToString() const {
    return Format("MapAndSettings(maxPlayers={0}, file={1}, targetP={2})", maxPlayers, templateFileName, targetPlayers);
}

// Grows linearly from the minimum time at targetPlayers to the maximum time at maxPlayers. With a
// target of 10, a maximum of 20 and times of 100 and 200, 15 players give 100 + 100 * 5 / 10 = 150
// under normal controls.
float GameData::EstimateDesireTimeForMap(const MapAndSettings& map, std::uint32_t numPlayers) const {
    constexpr float SHORTER_WITH_SIMPLE_CONTROLS = 0.6F;
    // 64 bits hold every unsigned 32-bit count, so the comparisons with the signed limits cannot
    // wrap.
    const auto count = static_cast<std::int64_t>(numPlayers);
    if (count <= map.targetPlayers) return map.minimumTimeForMap;
    if (count >= map.maxPlayers) return map.maximumTimeForMap;
    const auto aboveTarget = static_cast<float>(count - map.targetPlayers);
    // Never zero here: the count lies strictly between target and maximum, so they differ by at
    // least 2.
    const auto range = static_cast<float>(static_cast<std::int64_t>(map.maxPlayers) - map.targetPlayers);
    const float time = map.minimumTimeForMap + (map.maximumTimeForMap - map.minimumTimeForMap) * aboveTarget / range;
    return sharedGameManager.useSimplifiedControls ? time * SHORTER_WITH_SIMPLE_CONTROLS : time;
}

// The smallest maps that hold everybody, then chance.
const MapAndSettings& GameData::ChooseMapAndSettingsFromList(std::uint32_t numPlayers,
                                                             const std::vector<MapAndSettings>& maps,
                                                             SimpleRNG& generator) const {
    std::vector<const MapAndSettings*> candidates;
    int smallestTarget = std::numeric_limits<int>::max();
    for (const MapAndSettings& map : maps) {
        if (map.maxPlayers < static_cast<std::int64_t>(numPlayers) || map.targetPlayers > smallestTarget) continue;
        candidates.push_back(&map);
        smallestTarget = map.targetPlayers;
    }
    // The result refers to an element of `maps`, so the caller must keep that list alive and
    // unchanged while using it.
    if (!candidates.empty()) return *candidates[generator.GetIndexForList(candidates)];
    if (maps.empty()) throw std::out_of_range("GameData: there is no map to choose from");
    // Too many players for any map is no error; the last entry is used. It is the largest only if
    // the list is sorted by maxPlayers, as shrinkMapSettings is.
    sharedGameManager.Log().Warn("ChooseMapAndSettingsFromList() Wanted a map for {0}. Largest was {1}\n.", numPlayers,
                                 maps.back().maxPlayers);
    return maps.back();
}

// --- The catalogue -------------------------------------------------------------------------------------------------

namespace {

// A template because object and ability definitions both pass their statistics through it; the
// entries only need type() and value().
template <class List>
GameData::Statistics StatsListToDict(const List& list) {
    GameData::Statistics statistics;
    for (const auto& entry : list)
        statistics.Set(entry.type(), entry.value());
    return statistics;
}

}  // namespace

// Disabled entries are read too, so their statistics and costs remain available; being disabled
// only affects the visible, listed and dropped flags.
void GameData::ReadDataFromConfig() {
    objectStartStats.Clear();
    abilityCosts.Clear();
    abilityStartStats.Clear();
    characters.Clear();
    gameModeDatas.clear();
    startingAbilitiesPerObjectType.Clear();
    abilityInfoList.clear();
    possibleItemsPerDroppedItemType.Clear();
    ownedObjectLimits.Clear();
    for (const auto& entry : Configuration().Configuration().configdatas()) {
        const bool isEnabled = Configuration().IsEnabled(entry.metaid());
        if (entry.has_objectdata()) ReadObject(entry.objectdata(), isEnabled);
        if (entry.has_abilitydata()) ReadAbility(entry, isEnabled);
        if (!entry.has_gamemodedata()) continue;
        // emplace leaves an existing key alone and reports false, which exposes a second entry for
        // the same mode.
        if (!gameModeDatas.emplace(entry.gamemodedata().gamemode(), &entry.gamemodedata()).second) {
            throw std::invalid_argument("the configuration describes a game mode twice");
        }
    }
    // Has to wait for the end of the loop, because the entry of an attack ability may come after
    // that of the character using it.
    AdjustCharacters();
}

void GameData::ReadObject(const ::ObjectData::ObjectData& definition, bool isEnabled) {
    const ObjectType type = definition.objecttype();
    objectStartStats.Set(type, StatsListToDict(definition.stats()));
    std::vector<AbilityType>& abilities = startingAbilitiesPerObjectType[type];
    for (const int ability : definition.abilities())
        abilities.push_back(static_cast<AbilityType>(ability));
    // A limit of 0 is not stored, so a missing entry means no limit. Larger values must fit into
    // 16 bits.
    if (definition.ownedlimit() != 0) {
        ownedObjectLimits.Set(type, static_cast<std::uint16_t>(definition.ownedlimit()));
    }
    if (!definition.isplayer()) return;
    // Tested before the extra abilities are added; otherwise GOLDMINE could become the first
    // ability and with it the attack.
    if (abilities.empty()) throw std::invalid_argument("the character " + NameOf(type) + " has no ability");
    characters.Set(type, {type, abilities.front(), isEnabled});
    AddExtraPlayerAbilities(type);
}

// Appends only, so the attack ability stays at the front of the list.
void GameData::AddExtraPlayerAbilities(ObjectType characterType) {
    std::vector<AbilityType>& abilities = startingAbilitiesPerObjectType[characterType];
    if (RulesOf(sharedGameManager.currentGameMode).playersOwnMines) abilities.push_back(AbilityType::GOLDMINE);
    if (!freeBuildingForCastleLayout) return;
    abilities.insert(abilities.end(),
                     {AbilityType::TALL_GRASS, AbilityType::ROCK, AbilityType::TREE, AbilityType::WATER});
}

void GameData::ReadAbility(const ::ConfigData::ConfigData& entry, bool isEnabled) {
    const auto& definition = entry.abilitydata();
    const AbilityType type = definition.abilitytype();
    std::vector<StatisticValue>& costs = abilityCosts[type];
    for (const auto& cost : definition.costs())
        costs.push_back({cost.type(), cost.value()});
    abilityStartStats.Set(type, StatsListToDict(definition.stats()));

    AbilityInfo info{type, entry.raritydata().raritytype(), isEnabled && definition.listed(),
                     isEnabled && definition.dropped()};
    // Defense mode overrides come after the flag is computed and before it is used, so they decide
    // both the drop table and the info entry.
    if (sharedGameManager.IsDefenseMode()) {
        if (type == AbilityType::BULLET_ARROW_SILENCE || type == AbilityType::DISGUISE) info.dropsInGame = false;
        if (type == AbilityType::SPIKE_TRAP || type == AbilityType::POISON_TRAP) info.dropsInGame = true;
    }
    if (info.dropsInGame) {
        possibleItemsPerDroppedItemType[GetDroppedItemTypeForRarity(info.rarity)].push_back(entry.metaid());
    }
    abilityInfoList.push_back(info);
}

// Works on statistics freshly read from the configuration, so the speed factor does not build up
// over repeated resets.
void GameData::AdjustCharacters() {
    constexpr float STOP_TO_SHOOT_SPEED = 1.25F;
    const auto& configuration = Configuration().Configuration();
    float speed = configuration.has_globaldata() ? configuration.globaldata().characterspeedmultiplier() : 1;
    // Replaces the configured factor instead of multiplying it: 1.5 in the configuration still
    // gives 1.25.
    if (sharedGameManager.UseStopToShoot()) speed = STOP_TO_SHOOT_SPEED;
    // Written as a negation so that NaN is caught along with 0 and negative numbers; all of them
    // become 1.
    if (!(speed > 0)) speed = 1;
    for (const auto& [type, character] : characters) {
        // Characters that share an attack ability write the same value again. With a factor of
        // 1.25, a speed of 4 below becomes 5.
        abilityStartStats.At(character.attackAbility).Set(StatisticType::COOLDOWN, basicAttackCooldown);
        Statistics& statistics = objectStartStats.At(type);
        statistics.At(StatisticType::SPEED) *= speed;
        statistics.At(StatisticType::MAX_SPEED) *= speed;
    }
}

// --- Durations and stages ------------------------------------------------------------------------------------------

void GameData::PrepareAllStateDurationTimes() {
    using State = NetworkGameState;
    allStateDurationTimes.clear();
    // The rules of UNINITIALIZED serve as the fallback. Below, a mode gets an entry of its own
    // only where it differs, so a later change of the fallback reaches all the others.
    const ModeRules& usual = RulesOf(NetworkGameMode::UNINITIALIZED);
    SetStateDuration(State::NOT_CONNECTED, 0);
    SetStateDuration(State::WAITING_FOR_PLAYERS, usual.waitingSeconds);
    SetStateDuration(State::PLAYING, usual.playingSeconds);
    SetStateDuration(State::ENDING_SCREEN, 30);
    SetStateDuration(State::SHUTDOWN, 1);
    for (int number = 0; number <= ::NetworkGameMode::NetworkGameMode_MAX; ++number) {
        const auto mode = static_cast<NetworkGameMode>(number);
        const ModeRules& own = RulesOf(mode);
        if (own.waitingSeconds != usual.waitingSeconds) {
            SetStateDuration(State::WAITING_FOR_PLAYERS, own.waitingSeconds, {mode});
        }
        if (own.playingSeconds != usual.playingSeconds) SetStateDuration(State::PLAYING, own.playingSeconds, {mode});
    }
}

void GameData::SetStateDuration(NetworkGameState state, float seconds, const std::vector<NetworkGameMode>& modes) {
    auto& durations = allStateDurationTimes[state];
    // Touches only the fallback. If it is 60 and one mode has its own 20, setting 90 without modes
    // leaves that mode at 20.
    if (modes.empty()) durations[NetworkGameMode::UNINITIALIZED] = seconds;
    for (const NetworkGameMode mode : modes)
        durations[mode] = seconds;
}

float GameData::GetStateDuration(NetworkGameState state, NetworkGameMode mode) const {
    const auto durations = allStateDurationTimes.find(state);
    if (durations == allStateDurationTimes.end()) {
        sharedGameManager.Log().Warn("GameData GetStateDuration couldn't find state {0}", NameOf(state));
        return 0;
    }
    // The mode's own time wins, then the fallback. Lookups use find, so asking does not create
    // entries, and a stored 0 is returned without a warning.
    for (const NetworkGameMode key : {mode, NetworkGameMode::UNINITIALIZED}) {
        const auto duration = durations->second.find(key);
        if (duration != durations->second.end()) return duration->second;
    }
    sharedGameManager.Log().Warn("GameData GetStateDuration couldn't find mode {0} or fallback", NameOf(mode));
    return 0;
}

void GameData::PrepareDefenseConfig() {
    // Without this, a second reset would throw on the first built-in id. It also drops stages
    // added since the last reset.
    defenseStages.Clear();
    for (DefenseStage& stage : BuiltInDefenseStages())
        AddDefenseStage(std::move(stage));
}

void GameData::AddDefenseStage(DefenseStage stage) {
    // Copied first, because moving the stage takes its id along.
    const std::string id = stage.id;
    if (defenseStages.Contains(id)) throw std::invalid_argument("GameData: there is a defense stage " + id);
    defenseStages.Set(id, std::move(stage));
}

// The pointer leads into defenseStages and must not be kept across a reset, which clears that
// table.
const DefenseStage* GameData::GetDefenseConfig(const std::string& id) const {
    return defenseStages.Find(id);
}

}  // namespace zandrel
