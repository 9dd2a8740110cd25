/*
 * Builds a game configuration in memory, small enough to read, and lets a test alter it.
 * SmallConfiguration parses the frame from JSON, then appends objects, abilities and modes;
 * objects and abilities pass through AddEntry, which gives each a catalogue entry. Definitions
 * refer to one another by enum value alone, so a type used in one step may be defined in a later
 * one. DefinitionOf and SetStartStatistic find what is there and change it in place. Names that
 * the schema does not know throw, so a slip shows when the configuration is built.
 */
#include "SmallConfiguration.h"

#include <google/protobuf/util/json_util.h>
#include <initializer_list>
#include <sstream>
#include <stdexcept>
#include <string>
#include <utility>

namespace zandrel {

namespace {

using Values = std::initializer_list<std::pair<StatisticType, float>>;

template <class Record>
Record FromJson(const std::string& json) {
    Record record;
    // With the default options an unknown field is an error, so a misspelled name in the JSON
    // throws instead of being dropped. The JSON goes into the message, as many small pieces are
    // parsed here.
    const auto status = google::protobuf::util::JsonStringToMessage(json, &record);
    if (!status.ok()) throw std::runtime_error(std::string(status.message()) + " in " + json);
    return record;
}

::ConfigData::ConfigData& AddEntry(::Configuration::Configuration& configuration, const std::string& name) {
    ::ConfigData::ConfigData& entry = *configuration.add_configdatas();
    MetaID id = MetaID::UNINITIALIZED;
    // The name must be a value of the catalogue's enum, letter for letter. An object or ability
    // type without such a value can't be added.
    if (!::MetaID::MetaID_Parse(name, &id)) throw std::runtime_error("no catalogue id " + name);
    entry.set_metaid(id);
    // Every entry made here is enabled, whatever it holds.
    entry.mutable_enabledata()->set_mode(::EnableMode::EnableMode::ALWAYS);
    return entry;
}

::ObjectData::ObjectData& Add(::Configuration::Configuration& configuration, ::ObjectData::ObjectData definition) {
    const std::string name = ::ObjectType::ObjectType_Name(definition.objecttype());
    // WALL becomes OBJECT_WALL, while GAME_MODE_ROYALE keeps its name. MODE_DEFENSE does not begin
    // with GAME_MODE and becomes OBJECT_MODE_DEFENSE.
    const std::string id = name.starts_with("GAME_MODE") ? name : "OBJECT_" + name;
    auto& entry = AddEntry(configuration, id);
    *entry.mutable_objectdata() = std::move(definition);
    // Refers to the definition inside the configuration, so callers can go on filling it. The
    // repeated field holds its messages by pointer, and later entries don't move it.
    return *entry.mutable_objectdata();
}

/// Flags are field names with spaces between; components are the inside of a JSON list.
::ObjectData::ObjectData& Add(::Configuration::Configuration& configuration, ObjectType type, const std::string& flags,
                              const std::string& components, Values statistics) {
    // The components are parsed first, as a definition that has nothing else; type, flags and
    // statistics are then set on it. An empty text gives an empty list.
    auto definition = FromJson<::ObjectData::ObjectData>("{\"components\": [" + components + "]}");
    definition.set_objecttype(type);
    // Splits at whitespace. Flag texts written as several adjacent literals need a space at each
    // seam, or two names run together and are not found.
    std::istringstream names(flags);
    for (std::string name; names >> name;) {
        // Looks for the name as the schema spells it, not for its JSON form. SetBool below works
        // only on single bool fields, so a flag has to name one of those.
        const auto* field = definition.GetDescriptor()->FindFieldByName(name);
        if (!field) throw std::runtime_error("no flag " + name);
        definition.GetReflection()->SetBool(&definition, field, true);
    }
    // Appends without looking for duplicates; a statistic given twice would stand twice, and
    // SetStartStatistic would change the first.
    for (const auto& [statistic, value] : statistics) {
        auto& added = *definition.add_stats();
        added.set_type(statistic);
        added.set_value(value);
    }
    return Add(configuration, std::move(definition));
}

// SideObject has no case for a squareBody and makes it a static square, unless the rules want a
// passthrough body for the type.
constexpr const char* SOLID_TILE = R"({"physicsComponent": {"squareBody": {}}})";
constexpr const char* NETWORK = R"({"objectNetworkComponent": {}})";

// Puts commas between the parts but no brackets around them, which Add does: two parts {a} and {b}
// give "{a}, {b}".
std::string Components(std::initializer_list<const char*> parts) {
    std::string list;
    for (const char* part : parts)
        list += (list.empty() ? "" : ", ") + std::string(part);
    return list;
}

// Guardians differ only in type, attack and health; a change here reaches all twelve. Statistics
// that start at 0 are listed as well, because SetStartStatistic changes only entries that exist.
void AddGuardian(::Configuration::Configuration& configuration, ObjectType type, AbilityType attack, float health) {
    using enum ::Statistics::StatisticType;
    auto& guardian = Add(configuration, type,
                         "shouldUpdate shouldFixedUpdate shouldHalfSecondUpdate isPlayer isAIOpponent isDamageable "
                         "isMeleeDamageable shouldUpdateStatistics isObscuredByLighting",
                         Components({R"({"physicsComponent": {"roundBody": {"radius": 0.4, "maxSpeed": -1}}})", NETWORK,
                                     R"({"playerComponent": {}})"}),
                         {{HEALTH, health},
                          {HEALTH_REGEN, 10},
                          {HEAL_COOLDOWN, 0},
                          {MANA, 30},
                          {MANA_REGEN, 1},
                          {SPEED, 3.5F},
                          {MAX_SPEED, 3.5F},
                          {DASH_TIME, 0},
                          {ATTACK_CHARGE, 3},
                          {ATTACK_CHARGE_REGEN, 1},
                          {GOLD, 0},
                          {WOOD, 10},
                          {STONE, 10},
                          {SLOW_TIME_REMAINING, 0},
                          {POISON_TIME_REMAINING, 0},
                          {DISGUISE_TIME_REMAINING, 0},
                          {SENSING_RANGE, 8}});
    // The attack comes first in the list and INTERACT second. Both are only references;
    // AddAbilities supplies what they mean.
    guardian.add_abilities(attack);
    guardian.add_abilities(AbilityType::INTERACT);
}

void AddCreature(::Configuration::Configuration& configuration, ObjectType type) {
    using enum ::Statistics::StatisticType;
    // Add returns the stored definition, so the ability chained to the end lands in the
    // configuration and not in a copy.
    Add(configuration, type,
        "shouldUpdate shouldFixedUpdate shouldHalfSecondUpdate isAI isAIOpponent isDamageable isMeleeDamageable "
        "shouldUpdateStatistics isCountedObject",
        Components({R"({"physicsComponent": {"roundBody": {"radius": 0.3, "maxSpeed": -1}}})", NETWORK,
                    R"({"aiComponent": {}})"}),
        {{HEALTH, 200},
         {HEALTH_REGEN, 0},
         {HEAL_COOLDOWN, 0},
         {MANA, 10},
         {MANA_REGEN, 1},
         {SPEED, 2},
         {MAX_SPEED, 2},
         {SLOW_TIME_REMAINING, 0},
         {POISON_TIME_REMAINING, 0},
         {DISGUISE_TIME_REMAINING, 0},
         {SENSING_RANGE, 6},
         {RANGE, 1},
         {DAMAGE, 20}})
        .add_abilities(AbilityType::WARRIOR_MELEE);
}

// Object types are named bare here, statistics through S and abilities in full. This keeps apart
// names that exist twice, such as BULLET_FIRE, which is both an object and the ability that
// creates it.
void AddObjects(::Configuration::Configuration& configuration) {
    using enum ::ObjectType::ObjectType;
    using S = ::Statistics::StatisticType;
    AddGuardian(configuration, WIZARD, AbilityType::BULLET_FIRE, 1000);
    AddGuardian(configuration, WARRIOR, AbilityType::WARRIOR_MELEE, 1500);
    AddGuardian(configuration, ROGUE, AbilityType::ROGUE_DASH_ATTACK, 900);
    // These nine have the wizard's attack and health, and so equal him in all but their type.
    for (const ObjectType other : {ARCHER, ICE_PRINCESS, NINJA, AZTEC, MECHANIC, SHAMAN, FALCONER, ALCHEMIST, REAPER})
        AddGuardian(configuration, other, AbilityType::BULLET_FIRE, 1000);

    // Radius and speed stand here twice with the same values, 0.2 and 10: SideObject gives the
    // body those from the JSON, while the statistics are numbers of their own. Changing the
    // statistic SPEED leaves the body's maxSpeed as it was.
    Add(configuration, BULLET_FIRE, "shouldFixedUpdate isBullet",
        Components({R"({"physicsComponent": {"bulletBody": {"radius": 0.2, "maxSpeed": 10}}})", NETWORK,
                    R"({"bulletComponent": {}})"}),
        {{S::DAMAGE, 100}, {S::RANGE, 6}, {S::SPEED, 10}, {S::RADIUS, 0.2F}});
    for (const ObjectType creature : {FIRE_ELEMENTAL, PIKEMAN, RAT})
        AddCreature(configuration, creature);

    // The wall blocks paths, bullets and sight. The turret after it is a solid tile too, but
    // carries none of these three flags.
    Add(configuration, WALL,
        "isBuilt isRepairable isPathObstacle isBulletObstacle isOnGameGrid isDamageable isMeleeDamageable isOpaque "
        "shouldUpdateStatistics isCountedObject",
        Components({SOLID_TILE, NETWORK, R"({"wallComponent": {}})"}), {{S::HEALTH, 300}});
    Add(configuration, TURRET,
        "shouldHalfSecondUpdate isBuilt isRepairable isMechanical isOnGameGrid isAIOpponent isDamageable "
        "isMeleeDamageable shouldUpdateStatistics isCountedObject",
        Components({SOLID_TILE, NETWORK, R"({"turretComponent": {}})"}),
        {{S::HEALTH, 400}, {S::RANGE, 5}, {S::DAMAGE, 30}, {S::SENSING_RANGE, 5}})
        .add_abilities(AbilityType::WARRIOR_MELEE);
    // The chained add_abilities returns nothing, so the turret is reached again as the last entry.
    // This has to stay directly behind its Add; after another one it would limit the wrong object.
    configuration.mutable_configdatas()->rbegin()->mutable_objectdata()->set_ownedlimit(2);
    Add(configuration, TREE, "isPathObstacle isBulletObstacle isOnGameGrid isOpaque shouldUpdateStatistics",
        Components({SOLID_TILE, NETWORK, R"({"resourceComponent": {}})"}), {{S::HEALTH, 500}, {S::WOOD, 50}});
    // Differs from the tree in two ways: it isn't opaque, and it holds stone instead of wood.
    Add(configuration, ROCK, "isPathObstacle isBulletObstacle isOnGameGrid shouldUpdateStatistics",
        Components({SOLID_TILE, NETWORK, R"({"resourceComponent": {}})"}), {{S::HEALTH, 500}, {S::STONE, 50}});
    // The trigger shape gives it a body of the trigger kind instead of a solid square. Its three
    // radii are separate statistics (1.5, 2 and 0.7), and none of them sets the size of the body.
    Add(configuration, SPIKE_TRAP,
        "isSensor shouldHalfSecondUpdate isBuilt isOnGameGrid isCountedObject shouldUpdateStatistics",
        Components({R"({"physicsComponent": {"dynamicSquareTrigger": {}}})", NETWORK, R"({"sensorComponent": {}})",
                    R"({"spikeTrapComponent": {}})"}),
        {{S::HEALTH, 1},
         {S::DAMAGE, 150},
         {S::AOE_RADIUS, 1.5F},
         {S::TRAP_VISIBLE, 0},
         {S::TRAP_ACTIVE, 0},
         {S::TRAP_HITS_REMAINING, 3},
         {S::TRAP_VISIBLE_RADIUS, 2},
         {S::TRAP_ACTIVE_RADIUS, 0.7F}});
    // Of the terrain only water has a physics component and is a path obstacle. The other five get
    // no body in SideObject, whose GetPosition then gives a default place, so ask the creation
    // event where they lie.
    for (const ObjectType terrain : {WATER, CASTLE_FLOOR, TALL_GRASS, REGULAR_GRASS, NO_BUILD_BLUE, NO_BUILD_RED}) {
        Add(configuration, terrain,
            terrain == WATER ? "isTerrain isTerrainTile isPathObstacle" : "isTerrain isTerrainTile",
            terrain == WATER ? Components({SOLID_TILE, R"({"terrainComponent": {}})"})
                             : Components({R"({"terrainComponent": {}})"}),
            {});
    }
    // Has no start statistics at all, so SetStartStatistic throws for it, as it does for the
    // dropped items.
    Add(configuration, LOOT, "isSensor shouldHalfSecondUpdate shouldUpdateStatistics",
        Components({R"({"physicsComponent": {"dynamicSquareTrigger": {}}})", NETWORK, R"({"sensorComponent": {}})",
                    R"({"lootComponent": {}})"}),
        {});
    // The four kinds are alike here but for their type.
    for (const ObjectType item : {DROPPED_ITEM, DROPPED_ITEM_COMMON, DROPPED_ITEM_RARE, DROPPED_ITEM_LEGENDARY}) {
        Add(configuration, item, "isSensor shouldHalfSecondUpdate isDropped shouldUpdateStatistics",
            Components({R"({"physicsComponent": {"dynamicSquareTrigger": {}}})", NETWORK, R"({"sensorComponent": {}})",
                        R"({"droppedItemComponent": {}})"}),
            {});
    }
    // Both chests hold the same: 100 health and 5 gold. A test that needs them to differ sets the
    // statistic on one of them.
    for (const ObjectType chest : {INGAME_CHEST_COMMON, INGAME_CHEST_AIRDROP}) {
        Add(configuration, chest,
            "shouldHalfSecondUpdate isInGameChest isOnGameGrid isDamageable isMeleeDamageable shouldUpdateStatistics",
            Components({SOLID_TILE, NETWORK, R"({"inGameChestComponent": {}})"}), {{S::HEALTH, 100}, {S::GOLD, 5}});
    }
    // The rectangle of 2 by 2 is part of the definition only; SideObject gives the tower a static
    // square like that of any tile.
    Add(configuration, MAIN_TOWER,
        "shouldHalfSecondUpdate isOnGameGrid isPathObstacle isAIOpponent isDamageable isMeleeDamageable "
        "shouldUpdateStatistics alwaysInformPlayers",
        Components({R"({"physicsComponent": {"rectangleBody": {"width": 2, "height": 2}}})", NETWORK,
                    R"({"mainTowerComponent": {}})"}),
        {{S::HEALTH, 1000},
         {S::RANGE, 3},
         {S::SENSING_RANGE, 3},
         {S::AOE_RADIUS, 2},
         {S::DAMAGE, 10},
         {S::COUNTING_DOWN, 0}})
        .add_abilities(AbilityType::WARRIOR_MELEE);
    Add(configuration, DEFENSE_CRYSTAL,
        "shouldHalfSecondUpdate isOnGameGrid isPathObstacle isAIOpponent isDamageable isMeleeDamageable "
        "shouldUpdateStatistics alwaysInformPlayers",
        Components({SOLID_TILE, NETWORK, R"({"defenseCrystalComponent": {}})"}), {{S::HEALTH, 1000}});
    // Unlike the tower and the crystal it is a trigger that lets bullets pass, it is no path
    // obstacle, and it can't be damaged by its flags.
    Add(configuration, DEFENSE_SPAWNER,
        "shouldHalfSecondUpdate isOnGameGrid isBulletPassThrough shouldUpdateStatistics alwaysInformPlayers",
        Components(
            {R"({"physicsComponent": {"dynamicSquareTrigger": {}}})", NETWORK, R"({"defenseSpawnerComponent": {}})"}),
        {{S::HEALTH, 1}});
    // Has neither a network component nor statistics: it is there to stand in the way.
    Add(configuration, DECORATION_TILE_BLOCKER, "isPathObstacle isOnGameGrid",
        Components({SOLID_TILE, R"({"decorationComponent": {}})"}), {});
    // Without a physics component a mark gets no body. Its owner can still be asked for, as that
    // question goes to the owner's body.
    Add(configuration, MARK, "alwaysInformPlayers shouldUpdateStatistics",
        Components({NETWORK, R"({"markComponent": {}})"}), {{S::MARK_ID, 0}});
}

/// The royale runs by its configured phases, the other modes by the game's own tables.
void AddModes(::Configuration::Configuration& configuration) {
    // MergeFrom appends to repeated fields, so the entries made so far stay. The states go to
    // objectDatas and get no catalogue entry, hence DefinitionOf does not find them. Waiting leads
    // to PLAYING by a timer of 60 seconds or by the player set condition with its 5, PLAYING leads
    // to ENDING_SCREEN, and that to SHUTDOWN after 30 seconds.
    configuration.MergeFrom(FromJson<::Configuration::Configuration>(R"({
        "objectDatas": [
            {"objectType": "GAME_STATE_ROYALE_WAITING_FOR_PLAYERS", "isGameMode": true,
             "components": [{"timerEndConditionComponent": {"seconds": 60, "nextGameState": "PLAYING",
                                                            "disableOnPrivateGame": true}},
                            {"playerSetEndConditionComponent": {"seconds": 5, "nextGameState": "PLAYING"}},
                            {"spawnPlayersComponent": {}}],
             "gameStateData": {"isWaitingGame": true, "shouldPlayersBeKilled": true, "shouldScoresBeKills": true,
                               "serverSideControlledRespawn": true}},
            {"objectType": "GAME_STATE_ROYALE_PLAYING", "isGameMode": true,
             "components": [{"royaleEndConditionComponent": {"nextGameState": "ENDING_SCREEN"}},
                            {"spawnPlayersComponent": {}}, {"poisonCloudManagerComponent": {}}],
             "gameStateData": {"shouldPlayersBeKilled": true, "shouldScoresBePlayerRankOnDeath": true,
                               "shouldSendPlayerMatchResult": true, "delayPlayerMatchResultForTeamDeath": true}},
            {"objectType": "GAME_STATE_ROYALE_END_SCREEN", "isGameMode": true,
             "components": [{"timerEndConditionComponent": {"seconds": 30, "nextGameState": "SHUTDOWN"}}],
             "gameStateData": {"shouldScoresBePlayerRankOnDeath": true, "shouldSendPlayerMatchResult": true}},
            {"objectType": "GAME_STATE_SHUTDOWN", "isGameMode": true, "components": [{"shutdownComponent": {}}]}]})"));

    // The states above name their successor by game state only. The list here pairs each state
    // with its object type, so a state that is added needs an entry in both places.
    AddObject(configuration, R"({"objectType": "GAME_MODE_ROYALE", "isGameMode": true, "components": [
        {"dynamicTeamChooserComponent": {}},
        {"gameModeComponent": {"gameMode": "ROYALE_MODE", "gameModeStates": [
            {"gameState": "WAITING_FOR_PLAYERS", "objectType": "GAME_STATE_ROYALE_WAITING_FOR_PLAYERS"},
            {"gameState": "PLAYING", "objectType": "GAME_STATE_ROYALE_PLAYING"},
            {"gameState": "ENDING_SCREEN", "objectType": "GAME_STATE_ROYALE_END_SCREEN"},
            {"gameState": "SHUTDOWN", "objectType": "GAME_STATE_SHUTDOWN"}]}}]})");
    // Belongs to the royale entry that the call above has just appended, and so must come before
    // the next AddObject.
    configuration.mutable_configdatas()->rbegin()->mutable_gamemodedata()->set_gamemode(NetworkGameMode::ROYALE_MODE);
    AddObject(configuration, R"({"objectType": "MODE_SMALL_TEAMS", "isGameMode": true,
        "components": [{"dynamicTeamChooserComponent": {}}]})");
    // The teams are fixed, with the IDs 20003 and 20004, whereas a dynamic chooser is given none.
    // The defense below has only the first of the two.
    AddObject(configuration, R"({"objectType": "MODE_RED_VERSUS_BLUE", "isGameMode": true,
        "components": [{"staticTeamChooserComponent": {"teams": [{"teamName": "LUMA", "teamID": 20003},
                                                                 {"teamName": "SOLA", "teamID": 20004}]}}]})");
    AddObject(configuration, R"({"objectType": "MODE_DEFENSE", "isGameMode": true,
        "components": [{"staticTeamChooserComponent": {"teams": [{"teamName": "LUMA", "teamID": 20003}]}}]})");
}

// Costs fit the guardians' start values: with 3 ATTACK_CHARGE a basic attack at 1 can be paid
// three times, and 30 MANA pay for ten walls at 3 or three turrets at 8 before anything
// regenerates. Objects that an ability creates have their definitions in AddObjects. WARRIOR_MELEE
// is shared by the warrior, the creatures, the turret and the main tower, so a change to it
// reaches them all.
void AddAbilities(::Configuration::Configuration& configuration) {
    // Each text is one complete ability. HEALTH_POTION has 2 uses of 200 health, 400 together;
    // DASH sets DASH_TIME to 1, which guardians start with at 0.
    for (const char* ability : {
             R"({"abilityType": "BULLET_FIRE", "isBulletAbility": true, "isBasicAttack": true, "listed": true,
                 "target": {"targetType": "SELF"}, "costs": [{"type": "ATTACK_CHARGE", "value": 1}],
                 "stats": [{"type": "COOLDOWN", "value": 0.6}, {"type": "RANGE", "value": 6},
                           {"type": "AI_USE_RANGE", "value": 6}, {"type": "AI_USE_WEIGHT", "value": 1}],
                 "useEffects": [{"createObject": {"objectType": "BULLET_FIRE", "amount": 1}}]})",
             R"({"abilityType": "WARRIOR_MELEE", "isMeleeAbility": true, "isBasicAttack": true, "listed": true,
                 "target": {"targetType": "SELF"}, "costs": [{"type": "ATTACK_CHARGE", "value": 1}],
                 "stats": [{"type": "COOLDOWN", "value": 0.6}, {"type": "RANGE", "value": 1.5},
                           {"type": "AI_USE_RANGE", "value": 1.5}, {"type": "AI_USE_WEIGHT", "value": 1}],
                 "useEffects": [{"meleeAttack": {"damage": 120, "range": 1.5, "angle": 90}}]})",
             R"({"abilityType": "ROGUE_DASH_ATTACK", "isMeleeAbility": true, "isBasicAttack": true, "listed": true,
                 "target": {"targetType": "SELF"}, "costs": [{"type": "ATTACK_CHARGE", "value": 1}],
                 "stats": [{"type": "COOLDOWN", "value": 0.6}, {"type": "RANGE", "value": 2},
                           {"type": "AI_USE_RANGE", "value": 2}, {"type": "AI_USE_WEIGHT", "value": 1}],
                 "useEffects": [{"dashAttack": {"damage": 110, "range": 1.5, "angle": 1.5, "dashCommands": 4}}]})",
             R"({"abilityType": "INTERACT", "target": {"targetType": "GRID_OBJECT"},
                 "stats": [{"type": "COOLDOWN", "value": 0.5}, {"type": "RANGE", "value": 2}]})",
             R"({"abilityType": "DASH", "target": {"targetType": "SELF"}, "costs": [{"type": "MANA", "value": 5}],
                 "stats": [{"type": "COOLDOWN", "value": 5}],
                 "useEffects": [{"setStatistic": {"statisticType": "DASH_TIME", "value": 1}}]})",
             R"({"abilityType": "WALL", "listed": true, "dropped": true, "target": {"targetType": "SELF"},
                 "costs": [{"type": "MANA", "value": 3}],
                 "stats": [{"type": "COOLDOWN", "value": 0.2}, {"type": "RANGE", "value": 2}],
                 "useEffects": [{"createObject": {"objectType": "WALL"}}]})",
             R"({"abilityType": "TURRET", "listed": true, "dropped": true, "target": {"targetType": "SELF"},
                 "costs": [{"type": "MANA", "value": 8}],
                 "stats": [{"type": "COOLDOWN", "value": 1}, {"type": "RANGE", "value": 2}],
                 "useEffects": [{"createObject": {"objectType": "TURRET"}}]})",
             R"({"abilityType": "SPIKE_TRAP", "listed": true, "dropped": true, "target": {"targetType": "SELF"},
                 "costs": [{"type": "MANA", "value": 4}],
                 "stats": [{"type": "COOLDOWN", "value": 1}, {"type": "RANGE", "value": 2}],
                 "useEffects": [{"createObject": {"objectType": "SPIKE_TRAP"}}]})",
             R"({"abilityType": "HEALTH_POTION", "listed": true, "dropped": true, "numUses": 2,
                 "target": {"targetType": "SELF"}, "stats": [{"type": "COOLDOWN", "value": 1}],
                 "useEffects": [{"changeStatistic": {"statisticType": "HEALTH", "change": 200}}]})",
             R"({"abilityType": "MARK", "target": {"targetType": "SELF"}, "stats": [{"type": "COOLDOWN", "value": 1}],
                 "useEffects": [{"createObject": {"objectType": "MARK"}}]})",
         }) {
        AddAbility(configuration, ability);
    }
}

}  // namespace

// Takes a whole definition as JSON, its objectType included, since the catalogue name is made from
// that type.
void AddObject(::Configuration::Configuration& configuration, const char* json) {
    Add(configuration, FromJson<::ObjectData::ObjectData>(json));
}

void AddAbility(::Configuration::Configuration& configuration, const char* json) {
    auto ability = FromJson<::AbilityData::AbilityData>(json);
    // The prefix keeps abilities apart from objects of the same name: ABILITY_WALL beside
    // OBJECT_WALL. The type is read here, before the last line moves the ability away.
    auto& entry = AddEntry(configuration, "ABILITY_" + ::AbilityType::AbilityType_Name(ability.abilitytype()));
    // All abilities get the same rarity; a test that needs another has to change the entry.
    entry.mutable_raritydata()->set_raritytype(RarityType::LEVEL1);
    *entry.mutable_abilitydata() = std::move(ability);
}

::ObjectData::ObjectData& AddLike(::Configuration::Configuration& configuration, ObjectType model, ObjectType type) {
    ::ObjectData::ObjectData definition = DefinitionOf(configuration, model);
    // The definition is a copy, so the model keeps its type. Components, flags, statistics and
    // abilities come along; what lies beside the object data in the model's entry does not. The
    // new type needs a catalogue name as in Add.
    definition.set_objecttype(type);
    return Add(configuration, std::move(definition));
}

::ObjectData::ObjectData& DefinitionOf(::Configuration::Configuration& configuration, ObjectType type) {
    for (auto& entry : *configuration.mutable_configdatas()) {
        // Entries for abilities have no object data, and asking for it in mutable form would
        // create it; hence the check first. If a type was added twice, the first entry is found.
        if (entry.has_objectdata() && entry.objectdata().objecttype() == type) return *entry.mutable_objectdata();
    }
    // Also thrown for the states of the royale, which AddModes keeps outside the catalogue.
    throw std::out_of_range("no definition of " + ::ObjectType::ObjectType_Name(type));
}

::AbilityData::AbilityData& DefinitionOf(::Configuration::Configuration& configuration, AbilityType type) {
    // The enum chooses between the two searches: ObjectType::WALL finds the thing that stands on
    // the grid, AbilityType::WALL the ability that builds it.
    for (auto& entry : *configuration.mutable_configdatas()) {
        if (entry.has_abilitydata() && entry.abilitydata().abilitytype() == type) return *entry.mutable_abilitydata();
    }
    throw std::out_of_range("no definition of " + ::AbilityType::AbilityType_Name(type));
}

// Replaces a value that the definition already lists and adds none. With HEALTH and 1, a wizard's
// entry of 1000 becomes 1 and the rest stays; for a statistic that isn't listed it throws, so a
// test can't go on with a change that had no effect.
void SetStartStatistic(::ObjectData::ObjectData& definition, StatisticType statistic, float value) {
    for (auto& entry : *definition.mutable_stats()) {
        if (entry.type() == statistic) return entry.set_value(value);
    }
    throw std::out_of_range("no start statistic " + ::Statistics::StatisticType_Name(statistic));
}

::Configuration::Configuration SmallConfiguration() {
    // Two maps share out the modes: WAITING_KILLS, which Side::EnterField uses, is played on
    // Waiting, and the four others on Small. A mode in neither list has no map in this
    // configuration.
    auto configuration = FromJson<::Configuration::Configuration>(R"({
        "version": 134, "requiredGameVersion": 134,
        "globalData": {"characterSpeedMultiplier": 1},
        "flagDatas": {"ENABLE_QUICK_DASH": {"mode": "ALWAYS"}, "ENABLE_AIRDROP": {"mode": "ALWAYS"}},
        "mapSetDatas": [
            {"id": "waitingArea", "filename": "Waiting", "targetPlayers": 10, "maxPlayers": 50,
             "enableData": {"mode": "ALWAYS"}, "gameModes": ["WAITING_KILLS"]},
            {"id": "royaleMicro", "filename": "Small", "targetPlayers": 10, "maxPlayers": 50, "minimumTimeForMap": 60,
             "maximumTimeForMap": 120, "enableData": {"mode": "ALWAYS"},
             "gameModes": ["ROYALE_MODE", "ROYALE_TRAINING", "RED_VS_BLUE_MODE", "DEFENSE"]}]})");
    // The three steps only append, and none looks up what another made. Within a step the order
    // does matter where the last entry is changed.
    AddObjects(configuration);
    AddAbilities(configuration);
    AddModes(configuration);
    // Returned by value, built anew at each call: a test may change its own without touching that
    // of another.
    return configuration;
}

}  // namespace zandrel
