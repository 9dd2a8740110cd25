/*
 * Feeds text lines to GameData::ApplyPatchToSession and reads the changed fields back, then checks
 * the two file-based paths reached through SharedGameManager: patches per game mode and the build
 * version. The fixture owns a Side, whose textFiles map stands in for files and whose log collects
 * messages. Accepted lines must leave that log empty, while refused ones must return false, log an
 * error and leave the old value. Tests therefore clear the log before provoking the message they
 * look for.
 */
#include <gtest/gtest.h>

#include "Side.h"
#include "rules/configuration/BuildVersion.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

class TextPatchTest : public testing::Test {
protected:
    // Runs after the members are built, so whatever their construction logged is gone and a test
    // can compare the log with an empty string.
    void SetUp() override { side.log.Clear(); }

    // Must stay the first member: shared and data are references into it and are bound in
    // declaration order.
    Side side;
    SharedGameManager& shared = side.shared;
    // Bound once per test. EachModeHasItsOwnFile still reads through it after two mode changes, so
    // it relies on the GameData object being changed in place and not replaced.
    GameData& data = *shared.gameData;
};

TEST_F(TextPatchTest, ChangesEveryKindOfValue) {
    // Lines with nothing to apply, blank or comment only, count as success. Text after a
    // semicolon, missing spaces around '=' and a trailing carriage return are tolerated too.
    for (const char* line : {
             "attackDelay = 0.4 ; faster",
             "  ; attackDelay = 9",
             "",
             "pointsPerKill=7\r",
             "manaResourceOnly = FALSE",
             "ramChargeFallbackAbility = warriormelee",
             "waitingTemplateFileName = Hall",
             "royaleXLPlayingTemplateFileName = Plain",
             "playerMaxAbilitySlots = 5",
             "basePlayerManaRegen = 4",
             "playerMaxResourceStats.gold = 50",
             "objectStartStats.Wall.Health = 1200",
             "ownedObjectLimits.Wall = 3",
             "defenseStages.easy.mapName = Moat",
             "abilityCosts.Wall = Wood:20",
             "abilityCosts.Turret = 6",
             "aiAABBViewExtents.x = 5",
         }) {
        EXPECT_TRUE(data.ApplyPatchToSession(line)) << line;
    }
    EXPECT_EQ(side.log.Text(), "");
    EXPECT_FLOAT_EQ(data.attackDelay, 0.4F);
    EXPECT_EQ(data.pointsPerKill, 7);
    EXPECT_FALSE(data.manaResourceOnly);
    EXPECT_EQ(data.ramChargeFallbackAbility, AbilityType::WARRIOR_MELEE);
    EXPECT_EQ(data.waitingTemplateFileName, "Hall");
    EXPECT_FLOAT_EQ(data.playerMaxResourceStats.At(StatisticType::GOLD), 50);
    EXPECT_FLOAT_EQ(data.GetStartStatisticForObjectType(ObjectType::WALL, StatisticType::HEALTH), 1200);
    EXPECT_EQ(data.GetOwnedLimitForType(ObjectType::WALL), 3);
    EXPECT_EQ(data.GetDefenseConfig("easy")->mapName, "Moat");
    ASSERT_EQ(data.abilityCosts.At(AbilityType::WALL).size(), 1U);
    EXPECT_EQ(data.abilityCosts.At(AbilityType::WALL)[0].statisticType, StatisticType::WOOD);
    EXPECT_FLOAT_EQ(data.abilityCosts.At(AbilityType::WALL)[0].value, 20);
    // A cost without a resource name is taken as mana: "6" gives MANA, where "Wood:20" above gives
    // WOOD.
    EXPECT_EQ(data.abilityCosts.At(AbilityType::TURRET)[0].statisticType, StatisticType::MANA);
    EXPECT_FLOAT_EQ(data.aiAABBViewExtents.x, 9);  // a part of a vector changes nothing
}

TEST_F(TextPatchTest, SaysWhatStopsALine) {
    // Pairs a line with a fragment of the log it must cause. "attackDelay = soon" stands here
    // twice because one failure writes two messages. Names in the address are case sensitive, as
    // are the ability and resource names in abilityCosts: "wall" and "wood" fail where "Wall" and
    // "Wood" work.
    const std::pair<const char*, const char*> cases[] = {
        {"attackDelay 0.4", "Patch data should contain two terms split by '='. Patch: attackDelay 0.4"},
        {"mapName = a=b", "Patch data should contain two terms split by '='"},
        {"AttackDelay = 1", "address part 'AttackDelay' not found.\nOriginal patch: AttackDelay = 1"},
        {"playermaxresourcestats.Mana = 50", "Couldn't index object by 'playermaxresourcestats'"},
        {"attackDelay = soon", "Err cvrting value:soon (4) type:float in attackDelay = soon Error: "},
        {"attackDelay = soon", "value 'soon' could not be converted.\nOriginal patch: attackDelay = soon"},
        {"attackDelay = nan", "value 'nan' could not be converted"},
        {"rvbBonusHPPerTower = 70000", "value '70000' could not be converted"},
        {"playerMaxResourceStats.Luck = 1", "key 'Luck' could not be converted"},
        {"playerMaxResourceStats = 1", "value '1' could not be converted"},
        {"objectStartStats.Nonexistent.Health = 1", "Err cvrting value:Nonexistent (11) type:ObjectType in "},
        {"objectStartStats.Portal.Health = 1", "null element at key 'Portal'"},
        {"objectStartStats.Wall = 1", "Err cvrting value:1 (1)"},
        {"defenseStages.easy.waves = 1", "address part 'waves' not found"},
        {"abilityCosts.wall = 20", "ApplyAbilityCostChange couldn't parse ability enum from name wall: "},
        {"abilityCosts = 20", "ApplyAbilityCostChange couldn't parse ability enum from name : "},
        {"abilityCosts.Wall = wood:20", "ApplyAbilityCostChange couldn't parse stat type enum from name wood: "},
        {"abilityCosts.Wall = 2.5", "2.5"},
    };
    for (const auto& [line, message] : cases) {
        // Without this a fragment left by an earlier case could satisfy the check, and starts_with
        // would look at the wrong message.
        side.log.Clear();
        EXPECT_FALSE(data.ApplyPatchToSession(line)) << line;
        EXPECT_TRUE(side.log.Contains(message)) << line << "\n" << side.log.Text();
        EXPECT_TRUE(side.log.Text().starts_with("ERROR ")) << line;
    }
    // The refused lines for attackDelay and abilityCosts.Wall must not have left a half-applied or
    // zeroed value.
    EXPECT_FLOAT_EQ(data.attackDelay, 0.6F);
    EXPECT_FLOAT_EQ(data.abilityCosts.At(AbilityType::WALL)[0].value, 3);
}

TEST_F(TextPatchTest, EachModeHasItsOwnFile) {
    side.textFiles["GameData/defense.txt"] =
        "globalCooldownMultiplier = 0.5\nnonsense\nplayerMaxResourceStats.Mana = 50\nattackDelay = x\n";
    using enum ::NetworkGameState::NetworkGameState;
    shared.ChangeGameModeAndGameState(NetworkGameMode::DEFENSE, PLAYING, 0, 0);
    EXPECT_FLOAT_EQ(data.globalCooldownMultiplier, 0.5F);
    EXPECT_FLOAT_EQ(data.playerMaxResourceStats.At(StatisticType::MANA), 50);
    EXPECT_TRUE(side.log.Contains("WARN GameData ApplyGameModePatches Error applying patch in line 2\n"));
    EXPECT_TRUE(side.log.Contains("WARN GameData ApplyGameModePatches Error applying patch in line 4\n"));

    // Leaving the mode must undo its patches: the multiplier returns from 0.5 to 1 and the mana
    // limit from 50 to 30.
    side.log.Clear();
    shared.ChangeGameModeAndGameState(NetworkGameMode::ROYALE_MODE, PLAYING, 0, 0);
    EXPECT_FLOAT_EQ(data.globalCooldownMultiplier, 1);
    EXPECT_FLOAT_EQ(data.playerMaxResourceStats.At(StatisticType::MANA), 30);
    EXPECT_EQ(side.log.Text(), "");
}

TEST_F(TextPatchTest, KnowsItsBuild) {
    const char* path = "GameData/BuildVersion.txt";
    // The surplus "Host" entry is ignored, even though it is a number.
    side.textFiles[path] = R"({"GitHash": "abc", "DateTime": "2021-01-01", "Branch": "main", "Host": 7})";
    shared.LoadBuildVersion();
    EXPECT_EQ(shared.buildVersion->ToString(), "main abc 2021-01-01");
    // Empty text, a wrong top-level type, broken JSON, a missing field and a field of the wrong
    // type all keep the version loaded before, without a log entry. Only the absent file below is
    // reported.
    for (const char* damaged :
         {"", "[]", "{", R"({"GitHash": "x", "DateTime": "y"})", R"({"GitHash": "x", "DateTime": 5, "Branch": "z"})"}) {
        side.textFiles[path] = damaged;
        shared.LoadBuildVersion();
        EXPECT_EQ(shared.buildVersion->ToString(), "main abc 2021-01-01") << damaged;
    }
    EXPECT_EQ(side.log.Text(), "");
    side.textFiles.clear();
    shared.LoadBuildVersion();
    EXPECT_TRUE(side.log.Contains(path));
}

}  // namespace
}  // namespace zandrel
