/*
 * Checks the numbers that GameData derives from a configuration: health, cooldowns, reach, speed,
 * item pools, maps, state durations, rewards and levels. A test first changes a copy of the small
 * configuration, then builds a Tuning from it, which sets up a whole Side and exposes its game
 * data. Some values are worked out at each question, others only when the state is reset or the
 * game mode is set, so the order of calls matters. The recorded log serves as a second result,
 * since several lookups answer a fallback and write a warning.
 */
#include <gtest/gtest.h>
#include <set>
#include <stdexcept>

#include "Side.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

/// The game data of a match that has not begun.
struct Tuning : Side {
    explicit Tuning(const ::Configuration::Configuration& configuration = SmallConfiguration())
        : Side(configuration), data(*shared.gameData) {
        // Drops what the set-up logged, so that a test can demand an empty log for its own calls.
        log.Clear();
    }

    // Refers to the game data inside the base Side, so both have the same lifetime and changes to
    // shared are seen through it.
    GameData& data;
};

TEST(GameDataTest, KnowsKindsByTheirDefinitions) {
    const Tuning tuning;
    const GameData& data = tuning.data;
    EXPECT_TRUE(data.IsPlayerType(ObjectType::WIZARD));
    EXPECT_TRUE(data.IsBulletType(ObjectType::BULLET_FIRE));
    EXPECT_TRUE(data.IsPathObstacleType(ObjectType::TREE));
    EXPECT_FALSE(data.IsPlayerType(ObjectType::WALL));
    // From the network come numbers that name nothing.
    for (const int number : {-1, 0, 5000, 1 << 30}) {
        const auto type = static_cast<ObjectType>(number);
        EXPECT_FALSE(data.IsPlayerType(type) || data.IsAIObjectType(type) || data.UsesStatistics(type)) << number;
        EXPECT_EQ(data.GetFilterBits(type), 0) << number;
    }
}

TEST(GameDataTest, HealthAndCooldownsFollowTheLevel) {
    ::Configuration::Configuration configuration = SmallConfiguration();
    // All changes to the configuration have to come before the Tuning, which reads it while it is
    // built.
    AddAbility(configuration, R"({"abilityType": "PHASE", "stats": [{"type": "COOLDOWN", "value": 7}]})");
    DefinitionOf(configuration, ObjectType::ROGUE).add_abilities(AbilityType::DASH);
    auto& dashCooldown = *DefinitionOf(configuration, ObjectType::ROGUE).add_stats();
    dashCooldown.set_type(StatisticType::DASH_COOLDOWN);
    dashCooldown.set_value(4);
    Tuning tuning(configuration);
    GameData& data = tuning.data;

    EXPECT_FLOAT_EQ(data.GetStartHealthForObjectType(ObjectType::WIZARD, 1), 1000);
    // Five levels above the first add 200 to 1000, which is 4 percent of the base for each level.
    EXPECT_FLOAT_EQ(data.GetStartHealthForObjectType(ObjectType::WIZARD, 6), 1200);
    // Works without a reset, as the room's multiplier is applied when the health is asked for.
    tuning.shared.roomProperties.healthMultiplier = 0.5F;
    EXPECT_FLOAT_EQ(data.GetStartHealthForObjectType(ObjectType::WIZARD, 1), 500);

    // Doubles the 7 seconds of PHASE to 14. At level 11 they shrink to 10, which is 14 divided by
    // 1.4, or ten levels of 4 percent. The basic attack is exempt from the multiplier.
    data.globalCooldownMultiplier = 2;
    const struct {
        AbilityType ability;
        // The owner matters for DASH: the rogue's own DASH_COOLDOWN of 4 replaces the 5 seconds
        // that the wizard gets, and the multiplier does not touch it.
        ObjectType owner;
        int level;
        float seconds;
    } cases[] = {
        {AbilityType::PHASE, ObjectType::WIZARD, 1, 14},
        {AbilityType::PHASE, ObjectType::WIZARD, 11, 10},
        {AbilityType::TURRET, ObjectType::WIZARD, 11, 2},
        {AbilityType::BULLET_FIRE, ObjectType::WIZARD, 1, 0.6F},  // basic attacks keep their pace
        {AbilityType::DASH, ObjectType::WIZARD, 1, 5},
        {AbilityType::DASH, ObjectType::ROGUE, 1, 4},
        {AbilityType::BULLET_HOOK, ObjectType::HOOKSHOT, 1, 0},
    };
    for (const auto& [ability, owner, level, seconds] : cases) {
        EXPECT_FLOAT_EQ(data.GetCooldownForAbilityTypeIncludingMetaLevel(ability, owner, level), seconds)
            << ability << " of " << owner;
    }
    // An undefined ability throws here, whereas the damage lookup in the next test answers 0 for
    // the same one.
    EXPECT_THROW(data.GetAbilityCooldown(AbilityType::CHAIN_LIGHTNING, ObjectType::WIZARD), std::out_of_range);
}

TEST(GameDataTest, ReadsReachAndDamageFromWhatAnAbilityDoes) {
    ::Configuration::Configuration configuration = SmallConfiguration();
    // BERSERK has no damage of its own. It adds a component that repeats WARRIOR_MELEE, so the
    // lookup has to follow that reference to find the 120.
    AddAbility(configuration, R"({"abilityType": "BERSERK",
        "chargeEffects": [{"addComponent": {"abilityOverTimeComponent": {"abilityType": "WARRIOR_MELEE"}}}]})");
    // PHASE and DISGUISE refer to each other. A lookup that followed the references without limit
    // would not end.
    for (const char* ability : {"PHASE", "DISGUISE"}) {
        const std::string other = ability[0] == 'P' ? "DISGUISE" : "PHASE";
        AddAbility(configuration, (R"({"abilityType": ")" + std::string(ability) + R"(", "chargeEffects":
            [{"addComponent": {"abilityOverTimeComponent": {"abilityType": ")" +
                                   other + R"("}}}]})")
                                      .c_str());
    }
    // Four effects in a fixed order, of which the first cannot answer any of the questions below.
    // The later ones carry different numbers, so that each result shows which effect it came from.
    AddAbility(configuration, R"({"abilityType": "RAM_CHARGE", "useEffects": [
        {"phase": {}},
        {"dashAttack": {"damage": 70, "range": 1, "angle": 2, "aoeRadius": 3}},
        {"companionAttack": {"companionType": "BIRD_FALCON", "range": 8}},
        {"meleeAttack": {"damage": 4, "range": 5, "angle": 90}}]})");
    const Tuning tuning(configuration);
    const GameData& data = tuning.data;
    EXPECT_FLOAT_EQ(data.GetRangeLimitForAbility(AbilityType::BULLET_FIRE), 6);
    EXPECT_FLOAT_EQ(data.GetBaseDamageForAbility(AbilityType::BULLET_FIRE), 100);
    EXPECT_EQ(data.GetSpawnedObjectTypeFromAbility(AbilityType::BULLET_FIRE), ObjectType::BULLET_FIRE);
    EXPECT_FLOAT_EQ(data.GetRangeLimitForAbility(AbilityType::WARRIOR_MELEE), 1.5F);
    EXPECT_FLOAT_EQ(data.GetAngleForAbility(AbilityType::WARRIOR_MELEE), 1.5707963F);
    // The first effect that has an answer gives it.
    EXPECT_FLOAT_EQ(data.GetBaseDamageForAbility(AbilityType::RAM_CHARGE), 70);
    EXPECT_FLOAT_EQ(data.GetAOERadiusForAbility(AbilityType::RAM_CHARGE), 3);
    // The range of 1 in the dash attack is passed over, and the companion's 8 is the first that
    // counts. Likewise the angle comes from the melee attack, 90 degrees turned into radians, and
    // not from the dash's 2.
    EXPECT_FLOAT_EQ(data.GetRangeLimitForAbility(AbilityType::RAM_CHARGE), 8);
    EXPECT_EQ(data.GetSpawnedObjectTypeFromAbility(AbilityType::RAM_CHARGE), ObjectType::BIRD_FALCON);
    EXPECT_FLOAT_EQ(data.GetAngleForAbility(AbilityType::RAM_CHARGE), 1.5707963F);
    EXPECT_FLOAT_EQ(data.GetBaseDamageForAbility(AbilityType::BERSERK), 120);
    EXPECT_FLOAT_EQ(data.GetBaseDamageForAbility(AbilityType::PHASE), 0);  // the two repeat each other
    EXPECT_FLOAT_EQ(data.GetRangeLimitForAbility(AbilityType::INTERACT), 1);
    EXPECT_FLOAT_EQ(data.GetBaseDamageForAbility(AbilityType::CHAIN_LIGHTNING), 0);
}

TEST(GameDataTest, SpeedIsCountedFromTheConfigurationAtEachReset) {
    ::Configuration::Configuration configuration = SmallConfiguration();
    configuration.mutable_globaldata()->set_characterspeedmultiplier(2);
    Tuning tuning(configuration);
    const auto speedOf = [&](ObjectType type) {
        return tuning.data.GetStartStatisticForObjectType(type, StatisticType::SPEED);
    };
    // Several resets in a row must not multiply the speed again: 3.5 * 2 stays 7 and does not grow
    // to 28.
    for (int reset = 0; reset < 3; ++reset)
        tuning.data.ResetState();
    EXPECT_FLOAT_EQ(speedOf(ObjectType::WIZARD), 7);
    EXPECT_FLOAT_EQ(speedOf(ObjectType::FIRE_ELEMENTAL), 2);
    tuning.shared.useSimplifiedControls = true;
    tuning.shared.attackMode = AttackMode::STOP_TO_SHOOT;
    tuning.data.ResetState();
    // The simplified controls with STOP_TO_SHOOT bring a factor of 1.25, which takes the place of
    // the configured 2. It shows only after the reset.
    EXPECT_FLOAT_EQ(speedOf(ObjectType::WIZARD), 3.5F * 1.25F);
}

TEST(GameDataTest, ItemsComeOnceBeforeAnyRepeats) {
    ::Configuration::Configuration configuration = SmallConfiguration();
    for (auto& entry : *configuration.mutable_configdatas()) {
        // Takes the turret out of the pool, because an item in debug mode is not handed out.
        if (entry.metaid() == MetaID::ABILITY_TURRET) entry.mutable_enabledata()->set_mode(::EnableMode::DEBUG);
    }
    Tuning tuning(configuration);
    const std::set<MetaID> pool{MetaID::ABILITY_WALL, MetaID::ABILITY_SPIKE_TRAP, MetaID::ABILITY_HEALTH_POTION};
    for (int round = 0; round < 5; ++round) {
        std::set<MetaID> drawn;
        // Draws as many items as the pool holds. The set equals the pool only if no item came
        // twice, and five rounds show that the pool is refilled each time it runs empty.
        for (std::size_t i = 0; i < pool.size(); ++i)
            drawn.insert(tuning.data.GetRandomPossibleItemAvoidingRepeats(ObjectType::DROPPED_ITEM_COMMON));
        EXPECT_EQ(drawn, pool);
    }
    EXPECT_EQ(tuning.log.Text(), "");

    // A chest whose pool is empty still yields one entry, UNINITIALIZED, along with a warning. A
    // type that is no chest yields an empty list.
    EXPECT_EQ(tuning.data.GetRandomContentForInGameChest(ObjectType::INGAME_CHEST_EPIC),
              std::vector{MetaID::UNINITIALIZED});
    EXPECT_TRUE(tuning.log.Contains("does not have any items for DroppedItemEpic"));
    EXPECT_TRUE(tuning.data.GetRandomContentForInGameChest(ObjectType::WALL).empty());
}

TEST(GameDataTest, TrapsDropInTheDefenseModeOnly) {
    ::Configuration::Configuration configuration = SmallConfiguration();
    // With this the trap is left out of the normal drops, so its presence can only come from the
    // game mode.
    DefinitionOf(configuration, AbilityType::SPIKE_TRAP).set_dropped(false);
    Tuning tuning(configuration);
    const auto drops = [&](NetworkGameMode mode) {
        tuning.shared.SetCurrentGameMode(mode);
        // Looked up anew after each change of mode, since setting the mode decides what the pool
        // contains.
        const auto& pool = tuning.data.possibleItemsPerDroppedItemType.At(ObjectType::DROPPED_ITEM_COMMON);
        return std::find(pool.begin(), pool.end(), MetaID::ABILITY_SPIKE_TRAP) != pool.end();
    };
    EXPECT_FALSE(drops(NetworkGameMode::ROYALE_MODE));
    EXPECT_TRUE(drops(NetworkGameMode::DEFENSE));
    // Going back must remove the trap again, so the pool may not simply grow with each mode.
    EXPECT_FALSE(drops(NetworkGameMode::ROYALE_MODE));
}

TEST(GameDataTest, AStateLastsAsItsModeSays) {
    Tuning tuning;
    using enum ::NetworkGameState::NetworkGameState;
    EXPECT_FLOAT_EQ(tuning.data.GetStateDuration(PLAYING, NetworkGameMode::TUTORIAL), -1);
    EXPECT_FLOAT_EQ(tuning.data.GetStateDuration(PLAYING, NetworkGameMode::HOLD_THE_GOLD), 150);
    EXPECT_FLOAT_EQ(tuning.data.GetStateDuration(WAITING_FOR_PLAYERS, NetworkGameMode::DEFENSE), 8);
    EXPECT_EQ(tuning.log.Text(), "");
    // An unknown state lasts 0 seconds and is logged, while the -1 of the tutorial is a regular
    // value that leaves the log empty.
    EXPECT_FLOAT_EQ(tuning.data.GetStateDuration(UNINITIALIZED, NetworkGameMode::DEFENSE), 0);
    EXPECT_TRUE(tuning.log.Contains("WARN GameData GetStateDuration couldn't find state UNINITIALIZED"));

    // Without a list of modes the common duration changes, which HOLD_THE_GOLD follows. DEFENSE
    // keeps its own 9999, and the tutorial changes only because the next call names it.
    tuning.data.SetStateDuration(PLAYING, 200);
    tuning.data.SetStateDuration(PLAYING, 9, {NetworkGameMode::TUTORIAL});
    EXPECT_FLOAT_EQ(tuning.data.GetStateDuration(PLAYING, NetworkGameMode::HOLD_THE_GOLD), 200);
    EXPECT_FLOAT_EQ(tuning.data.GetStateDuration(PLAYING, NetworkGameMode::TUTORIAL), 9);
    EXPECT_FLOAT_EQ(tuning.data.GetStateDuration(PLAYING, NetworkGameMode::DEFENSE), 9999);
}

TEST(GameDataTest, WoodAndStoneBecomeMana) {
    const Tuning tuning;
    const struct {
        std::vector<StatisticValue> resources;
        float mana;
    } cases[] = {{{{StatisticType::WOOD, 4}, {StatisticType::STONE, 3}, {StatisticType::GOLD, 10}}, 30},
                 {{{StatisticType::WOOD, 2}}, 10},
                 {{}, 0}};
    for (const auto& [given, mana] : cases) {
        // The conversion rewrites the list in place, so it works on a copy of the row.
        std::vector<StatisticValue> resources = given;
        tuning.data.ConvertResourcesToManaIfRequired(resources);
        // Whatever went in, a single mana entry remains. Two wood become 10 mana, and even an
        // empty list gains an entry of 0.
        ASSERT_EQ(resources.size(), 1U);
        EXPECT_EQ(resources[0].statisticType, StatisticType::MANA);
        EXPECT_FLOAT_EQ(resources[0].value, mana);
    }
}

TEST(GameDataTest, ARoyaleMatchGetsASmallMapThatHoldsEverybody) {
    ::Configuration::Configuration configuration = SmallConfiguration();
    configuration.clear_mapsetdatas();
    const auto addMap = [&](const char* file, int target, int most, bool isOffered = true) {
        auto& map = *configuration.add_mapsetdatas();
        map.set_filename(file);
        map.set_targetplayers(target);
        map.set_maxplayers(most);
        map.set_minimumtimeformap(100);
        map.set_maximumtimeformap(200);
        map.add_gamemodes(NetworkGameMode::ROYALE_MODE);
        // A map without enable data is not offered. This keeps Unfinished out, so three of the
        // four maps remain.
        if (isOffered) map.mutable_enabledata()->set_mode(::EnableMode::ALWAYS);
    };
    addMap("Large", 20, 50);
    addMap("SmallB", 4, 10);
    addMap("Unfinished", 1, 10, false);
    addMap("SmallA", 4, 10);
    Tuning tuning(configuration);
    const std::vector<MapAndSettings>& maps = tuning.data.shrinkMapSettings;
    ASSERT_EQ(maps.size(), 3U);
    // The maps are sorted, not kept in the order of the configuration: SmallA was added last and
    // comes first, and Large goes to the end.
    EXPECT_EQ(maps[0].templateFileName, "SmallA");
    EXPECT_EQ(maps[1].templateFileName, "SmallB");

    // Collects the names from 50 draws, enough to show each map that can be chosen for this number
    // of players.
    const auto chosenFor = [&](std::uint32_t numPlayers) {
        std::set<std::string> names;
        for (int draw = 0; draw < 50; ++draw)
            names.insert(
                tuning.data.ChooseMapAndSettingsFromList(numPlayers, maps, tuning.shared.simpleRNG).templateFileName);
        return names;
    };
    EXPECT_EQ(chosenFor(10), (std::set<std::string>{"SmallA", "SmallB"}));
    // One player more than the small maps hold, so only Large remains. For 51 nothing is big
    // enough, and the largest map is taken with a warning.
    EXPECT_EQ(chosenFor(11), std::set<std::string>{"Large"});
    EXPECT_EQ(tuning.log.Text(), "");
    EXPECT_EQ(chosenFor(51), std::set<std::string>{"Large"});
    EXPECT_TRUE(tuning.log.Contains("Wanted a map for 51. Largest was 50"));

    EXPECT_FLOAT_EQ(tuning.data.EstimateDesireTimeForMap(maps[0], 3), 100);
    // The map is meant for 4 players and holds 10, so 7 lie halfway between its times of 100 and
    // 200. With fewer than 4 the minimum holds.
    EXPECT_FLOAT_EQ(tuning.data.EstimateDesireTimeForMap(maps[0], 7), 150);
    tuning.shared.useSimplifiedControls = true;
    // The simplified controls shorten the time for 7 players from 150 to 90, yet a full map still
    // gets its whole 200.
    EXPECT_FLOAT_EQ(tuning.data.EstimateDesireTimeForMap(maps[0], 7), 90);
    EXPECT_FLOAT_EQ(tuning.data.EstimateDesireTimeForMap(maps[0], 10), 200);
}

TEST(GameDataTest, AShotGrowsWithItsChargeUpToItsLimit) {
    const Tuning tuning;
    const struct {
        // The value stays at 10 for the first second, then gains 10 per second and stops at the
        // limit of 30. Full charge is reached at exactly 3 seconds, so 2.9 does not count as full.
        float charge;  // seconds
        float value;
        bool isFull;
    } cases[] = {{0, 10, false}, {1, 10, false}, {2, 20, false}, {2.9F, 29, false}, {3, 30, true}, {60, 30, true}};
    for (const auto& expected : cases) {
        EXPECT_FLOAT_EQ(tuning.data.AdjustForCharge(10, 30, expected.charge), expected.value) << expected.charge;
        EXPECT_EQ(tuning.data.IsAtMaxCharge(expected.charge), expected.isFull) << expected.charge;
    }
}

TEST(GameDataTest, EachDefenseStageGrowsHarderAndEndsWithAVictoryKey) {
    const Tuning tuning;
    EXPECT_FALSE(tuning.data.GetDefenseConfig("") || tuning.data.GetDefenseConfig("EASY"));
    for (const auto& [id, stage] : tuning.data.defenseStages) {
        SCOPED_TRACE(id);
        // The trivial stage has a single wave. It therefore does not reach the victory wave and
        // pays the 3 regular keys of a first wave.
        const bool isTrial = id == "trivial";
        ASSERT_EQ(stage.waves.size(), isTrial ? 1U : 4U);
        int strongest = 0;
        for (std::size_t wave = 0; wave < stage.waves.size(); ++wave) {
            const RewardSet& reward = stage.waves[wave].rewardPerPlayer;
            // The fourth wave pays one victory key and no regular ones. The three before it pay 3,
            // 4 and 5 regular keys.
            const bool isVictory = wave == 3;
            EXPECT_EQ(reward.victoryKeys, isVictory ? 1 : 0);
            EXPECT_EQ(reward.regularKeys, isVictory ? 0 : static_cast<int>(wave) + 3);
            EXPECT_EQ(stage.waves[wave].spawners.size(), 4U);
            int level = 0;
            // A wave has four places for spawners, and some may be empty. An empty place counts as
            // level 0.
            for (const auto& spawner : stage.waves[wave].spawners)
                level = std::max(level, spawner ? spawner->level : 0);
            // Only the strongest spawner of each wave is compared, and it may be equal to the one
            // before but not weaker.
            EXPECT_GE(level, strongest);
            strongest = level;
        }
    }
    EXPECT_EQ(tuning.data.defenseStages.Size(), 5U);
}

TEST(GameDataTest, TeamsOfThreeFallFasterUnlessTheRoomSaysOtherwise) {
    Tuning tuning;
    const struct {
        NetworkGameMode mode;
        int teamSize;
        // 0 means that the room sets no time of its own. Any mode and team size then decide, while
        // the 9 of the last row overrides them.
        float override;
        float seconds;
    } cases[] = {{NetworkGameMode::ROYALE_MODE, 1, 0, 5},
                 {NetworkGameMode::ROYALE_MODE, 3, 0, 2},
                 {NetworkGameMode::DEFENSE, 3, 0, 5},
                 {NetworkGameMode::ROYALE_MODE, 3, 9, 9}};
    for (const auto& expected : cases) {
        tuning.shared.teamSize = expected.teamSize;
        tuning.shared.roomProperties.playerSpawningTimeOverride = expected.override;
        // Comes last because setting the mode works out playerTimeSpawning from the two values
        // above.
        tuning.shared.SetCurrentGameMode(expected.mode);
        EXPECT_FLOAT_EQ(tuning.data.playerTimeSpawning, expected.seconds);
    }
}

TEST(GameDataTest, PlayersRiseAtTheStatedNumbers) {
    const Tuning tuning;
    const GameData& data = tuning.data;
    EXPECT_EQ(GameData::GetMetaLevelForXP(-5), 1);
    EXPECT_EQ(GameData::GetMetaLevelForXP(299), 2);
    EXPECT_EQ(GameData::GetMetaLevelForXP(300), 3);
    EXPECT_EQ(GameData::GetMetaLevelForXP(std::numeric_limits<std::int64_t>::max()), 200);
    // Level L needs 50 * L * (L - 1) points, which gives 300 for level 3. Beyond the highest level
    // the amount stops growing, so 250 is answered like 201.
    EXPECT_EQ(GameData::GetXPRequiredForLevel(250), 50 * 201 * 200);
    const std::pair<int, int> levels[] = {{0, 1}, {9, 1}, {10, 2}, {2729, 9}, {2730, 10}};
    for (const auto& [points, level] : levels)
        EXPECT_EQ(data.GetLevelFromSpentUpgradePoints(points), level) << points;
    // The pairs sit on both sides of a threshold: 19 medals are still rank 1, 20 are rank 2. An
    // amount far beyond the table answers rank 1 and logs nothing.
    const std::pair<int, int> ranks[] = {{0, 1}, {19, 1}, {20, 2}, {4999, 39}, {5000, 40}, {10'000'000, 1}};
    for (const auto& [medals, rank] : ranks)
        EXPECT_EQ(data.GetRankForMedals(medals), rank) << medals;
    EXPECT_EQ(tuning.log.Text(), "");
    // The highest rank is 41, so a question for 42 is answered with 0 and a line in the log.
    EXPECT_EQ(data.GetMedalsRequiredForRank(42), 0);
    EXPECT_TRUE(tuning.log.Contains("asked for medals for rank: 42 max rank is: 41"));
}

}  // namespace
}  // namespace zandrel
