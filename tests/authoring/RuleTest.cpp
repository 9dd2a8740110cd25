/*
 * Runs the reader of the game's content over good and spoiled content and checks its complaints.
 * The real content and the example have to pass without a word. After that, each case of a table
 * changes one spot in a fresh copy of the example and looks for a line that begins with the
 * expected file, place and reason. No two cases share a copy, so a mistake cannot spill over into
 * the next case, and the order of the cases does not matter.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "ExampleContent.h"
#include "core/Format.h"

namespace zandrel {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

TEST(RuleTest, TheContentOfTheGameKeepsThem) {
    Problems problems;
    // Reads the real content with the version that the copies use too, so both are held to the
    // same requiredVersion limits.
    ContentSources::Read(SOURCE_FOLDER "/content", ExampleContent::GAME_VERSION, problems);
    EXPECT_THAT(problems.Lines(), IsEmpty());
}

// The tables below rest on this: if the unchanged example had complaints of its own, a case could
// find its line without its change having caused it.
TEST(RuleTest, TheExampleKeepsThem) {
    EXPECT_THAT(ExampleContent().Problems(), IsEmpty());
}

TEST(RuleTest, AByteOrderMarkIsNoMistake) {
    const ExampleContent content;
    // The three bytes are U+FEFF in UTF-8, which some editors put at the start of a file. Names,
    // texts and configuration are written in different formats, so one file of each is tried, all
    // in the same copy.
    for (const char* file : {"botnames.txt", "texts/English/all.txt", "configuration/1-patterns.textproto"})
        WriteFile(content.folder / file, "\xEF\xBB\xBF" + content.Text(file));
    EXPECT_THAT(content.Problems(), IsEmpty());
}

TEST(RuleTest, TheBackendFindsAllThatItGoesBy) {
    const std::string name = "backend/rules.json";
    // The rules come from the real content, not from the example. Whoever changes a number there,
    // such as the 200 coins, has to change it in this table too, or Replace no longer finds its
    // text.
    const std::string rules = ReadFile(SOURCE_FOLDER "/content/" + name);
    // An empty problem means that the content must still pass. The first case changes nothing and
    // shows that the rules are accepted as they are; the last one shows that
    // initial_num_bot_matches_mobile may be called something else. Places in a list count from 0,
    // so prizeTable/1 is the second prize. The complaint can name another place than the one
    // changed: renaming CHEST_EPIC is noticed at chestForOwned/guardian.
    const struct {
        std::string from;
        std::string to;
        std::string problem;
    } cases[] = {
        {"", "", ""},
        {"\"coins\": 200", "\"coin\": 200", "newAccount/coins is missing"},
        {"\"gems\": 20,", "\"gems\": 20, \"pearls\": 1,", "newAccount/pearls means nothing to the backend"},
        {"\"coins\": 200", "\"coins\": \"200\"", "newAccount/coins is a number of 0 or more"},
        {"\"medalsLost\": 10", "\"medalsLost\": -10", "matchRewards/medalsLost is a number of 0 or more"},
        {"\"hours\": 2", "\"hours\": 0", "timedKeys/Chest/hours is a whole number above 0"},
        {"MARK_DECOY_SWORD", "MARK_DECOY_SWORDS", "newAccount/items is a list of items"},
        {"\"points\": [4, 8]", "\"points\": [8, 4]", "chests/CHEST_FREE/points is a least and a largest number"},
        {"\"CHEST_RARE\": {", "\"CHEST_RAR\": {", "chests/CHEST_RAR is no item"},
        {"\"CHEST_EPIC\": {", "\"CHEST_MYTHIC\": {", "chestForOwned/guardian is one of the chests, and there is none"},
        {"\"chest\": \"CHEST_RARE\"", "\"chest\": \"COINS\"", "chestForKeys/VICTORY_KEYS/chest is one of the chests"},
        {"\"maxRank\": 3", "\"maxrank\": 3", "ranking/prizeTable/1/maxRank is missing"},
        {"{\"gems\": 60, \"regularKeys\": 100}", "60", "ranking/prizeTable/0/reward holds names with their values"},
        {"\"initial_num_bot_matches_mobile\": \"1\"", "\"anything\": \"1\"", ""}};
    for (const auto& [from, to, problem] : cases) {
        // Names the case in each failure below, including one that is raised within Replace.
        SCOPED_TRACE(to);
        const ExampleContent content;
        // The rules are written first, because Replace works on the file in the copy.
        WriteFile(content.folder / name, rules);
        // An ASSERT that fails within Replace leaves only Replace. The test then goes on with
        // unchanged rules, so a second failure may follow that has the same cause.
        content.Replace(name, from, to);
        if (problem.empty()) {
            EXPECT_THAT(content.Problems(), IsEmpty());
        } else {
            // Other complaints may stand beside the expected one, since one change can break
            // several rules at once.
            EXPECT_THAT(content.Problems(), Contains(StartsWith(name + ": " + problem)));
        }
    }
}

// The expected line numbers count in the changed copy of the example. Whoever adds or removes a
// line in one of its files has to adjust the cases that name a later line of it.
TEST(RuleTest, ABreachIsReportedWithItsFileAndLine) {
    const std::string patterns = "configuration/1-patterns.textproto";
    // The case with \\377 puts a backslash and three digits into the file, which itself remains
    // good UTF-8. Only the value read from it holds the byte 0xFF, which never occurs in UTF-8,
    // and so the complaint has a file but no line.
    const std::string rogue = "configuration/2-rogue.textproto";
    // Several cases give something a name that is already taken, such as OBJECT_ROGUE or
    // SPIKE_TRAP. Those complaints cover the files together, as the other definition can stand in
    // a different one.
    const std::string world = "configuration/3-world.textproto";
    // The seconds stand in JSON within a quoted text, so the file has \" where JSON has a
    // quotation mark, and the C++ text needs \\\" for that.
    const std::string training = "configuration/4-training.textproto";
    // All configuration files make up one configuration. A version put into 3-world therefore
    // clashes with the one here, and the complaint falls on this file, the later one by number.
    const std::string settings = "configuration/5-settings.textproto";
    const std::string seasons = "configuration/6-seasons.textproto";
    const std::string yard = "maps/Yard.map";
    // The cases for this file break one part of a patch each: the '=' between its two terms, the
    // address, and the name of a stat.
    const std::string values = "modes/royale_training.txt";
    const struct {
        // The file to change, which need not be the one complained about: renaming the game mode
        // in 4-training is noticed in 5-settings, where a room needs it.
        std::string file;
        // Plain text of which the first occurrence counts, so it has to be long enough to hit the
        // intended spot. An entry that no longer occurs in the example fails in Replace.
        std::string from;
        // Where a limit is tried, the new text lies clearly beyond it: a row of 2000 cells where
        // 1023 are allowed, 5000 more signs in a text of at most 4000 bytes, or 500 objects where
        // an ability creates at most 100.
        std::string to;
        // Only the beginning of the expected line. Some stop after "that is at ", where the place
        // of the other definition follows, and some after the line number, where the wording of
        // the reason does not matter to the case.
        std::string problem;
    } cases[] = {
        // Definitions
        {rogue, "isDamageable", "isDamagable", rogue + ":6: "},
        {world, "metaID: OBJECT_SPIKE_TRAP", "metaID: OBJECT_ROGUE", world + ":1: OBJECT_ROGUE is defined once only"},
        {world, "objectType: TREE", "objectType: ROGUE",
         world + ":22: the object ROGUE is defined once only, and that is at "},
        {world, "abilityType: INTERACT", "abilityType: SPIKE_TRAP", world + ":19: the ability SPIKE_TRAP is defined"},
        {world, "abilityType: INTERACT", "abilityType: WALL", "configuration: the ability INTERACT is not defined"},
        {world, "objectDatas {", "eventDatas { id: \"pass\" }\neventDatas { id: \"pass\" }\nobjectDatas {",
         world + ":22: the event pass is defined once only"},
        {world, "tombstoneData {}", "", "configuration: TOMBSTONE_UNINITIALIZED_0 has tombstoneData"},
        {world, "isOnGameGrid: true }", "ownedLimit: 2 }", world + ":21: MAIN_TOWER has statistics, abilities or"},
        // Offers
        {rogue, "enableData { mode: ALWAYS requiredVersion: 130 }", "", rogue + ":22: SKIN_ROGUE_1 is never offered"},
        {rogue, "Skin/Rogue1", "Skin/Rogue\\377", rogue + ": an escaped character is not written in UTF-8"},
        {rogue, "requiredVersion: 130", "requiredVersion: 131", rogue + ":24: requiredGameVersion is at least"},
        {rogue, "metaData { nameLocID: \"Skin/Rogue1\" largeIconAddress: \"{item}/Icon\" }", "",
         rogue + ":22: a skin or chest has metaData"},
        {rogue, "Skin/Rogue1", "Skin/Rogue2", rogue + ":26: English has no text Skin/Rogue2"},
        {world, "tombstoneData {}", "tombstoneData {} enableData { mode: ALWAYS }",
         world + ":20: English has no text Generic/Tombstone"},
        {settings, "requiredGameVersion: 130", "requiredGameVersion: 135", settings + ":2: the game itself has"},
        // Objects
        {patterns, "stats { type: DASH_TIME }", "", rogue + ":4: ROGUE has no DASH_TIME"},
        {rogue, "abilities: ROGUE_DASH_ATTACK", "", rogue + ":4: ROGUE has no abilities"},
        {rogue, "abilities: ROGUE_DASH_ATTACK", "abilities: [ROGUE_DASH_ATTACK, DASH]",
         rogue + ":7: the ability DASH is not defined"},
        {world, "components { sensorComponent {} }", "", world + ":9: SPIKE_TRAP needs a physicsComponent, then a"},
        {world, " isSensor: true", "", world + ":3: SPIKE_TRAP notices nobody without isSensor"},
        {world, "sensorComponent {}", "sensorComponent { allowUntrigger: true }", world + ":9: the sensor of a trap"},
        {world, "spikeTrapComponent {}", "aiGeneratorComponent {}", world + ":3: SPIKE_TRAP brings forth no creature"},
        {world, "dynamicSquareTrigger {}", "", world + ":7: a physicsComponent has a body"},
        {world, "dynamicSquareTrigger {}", "bulletBody {}", world + ":7: the radius of a bulletBody is above 0"},
        {world, "isOnGameGrid: true }", "isPlayer: true }", world + ":21: MAIN_TOWER has no physicsComponent"},
        // Abilities
        {rogue, "useEffects { dashAttack",
         "useEffects { createObject { objectType: SPIKE_TRAP } }\n    useEffects { dashAttack",
         world + ":16: only one ability creates SPIKE_TRAP, and that is at "},
        {rogue, "useEffects { dashAttack", "useEffects {}\n    useEffects { dashAttack",
         rogue + ":14: the first of the useEffects of ROGUE_DASH_ATTACK is a dashAttack"},
        {rogue, "CHARGING value: 1", "CHARGING value: 0.5", rogue + ":14: the chargeEffects of ROGUE_DASH_ATTACK set"},
        {rogue, "CHARGING value: 0", "BLOCKING value: 0", rogue + ":14: the useEffects of ROGUE_DASH_ATTACK end by"},
        {world, "createObject { objectType: SPIKE_TRAP }", "createObject { objectType: TREE }",
         world + ":16: SPIKE_TRAP creates TREE, which no catalogue entry defines"},
        {world, "shouldUpdateStatistics: true", "", world + ":3: SPIKE_TRAP appears during play"},
        // Numbers
        {rogue, "HEALTH value: 80", "HEALTH value: -5", rogue + ":9: a statistic does not start below 0"},
        {rogue, "damage: 30", "damage: inf", rogue + ":18: damage is a number of at most"},
        {rogue, "radius: 0.3", "radius: nan", rogue + ":8: radius is a number of at most"},
        {world, "objectType: SPIKE_TRAP } }", "objectType: SPIKE_TRAP amount: 500 } }",
         world + ":16: an ability creates at most 100 objects"},
        // Game modes
        {training, "{\\\"seconds\\\": 5}", "{\\\"seconds\\\": 6}",
         training + ":11: WAITING_FOR_PLAYERS (GAME_STATE_ROYALE_WAITING_FOR_PLAYERS) lasts 5 seconds"},
        {training, "poisonCloudManagerComponent", "shutdownComponent",
         training + ":16: PLAYING (GAME_STATE_ROYALE_PLAYING) has a poisonCloudManagerComponent"},
        {training, "gameState: SHUTDOWN", "gameState: PLAYING", training + ":9: the mode lacks the state SHUTDOWN"},
        {training, "components { dynamicTeamChooserComponent {} }", "", training + ":4: a game mode has one team"},
        {training, "metaID: GAME_MODE_ROYALE_TRAINING", "metaID: GAME_MODE_ROYALE",
         settings + ":3: a room of ROYALE_TRAINING needs the item GAME_MODE_ROYALE_TRAINING"},
        // Settings
        {settings, "version: 7", "version: 7\nversion: 8", settings + ":2: "},
        {world, "objectDatas {", "version: 8\nobjectDatas {", settings + ":1: version is already given at "},
        {settings, "ENABLE_CHAT", "ENABLE_CHATS", settings + ":23: the game asks for no flag ENABLE_CHATS"},
        {settings, "ROYALE_TRAINING", "ROYALE", settings + ":3: there is no room mode 'ROYALE'"},
        {settings, "filename: \"Yard\"", "filename: \"Field\"", settings + ":7: there is no map 'Field'"},
        {settings, "targetPlayers: 4", "targetPlayers: 9", settings + ":10: the players and the time of a map set"},
        {settings, "maxPlayers: 8", "maxPlayers: 8 maximumTimeForMap: 1200", settings + ":10: the zone closes before"},
        {settings, "ROYALE_MODE, ", "", settings + ":5: a royale match needs a map set"},
        // Events, quests and offers
        {seasons, "startDate: \"2026-03-01 00:00:00\"\n", "startDate: \"2026-3-1\"\n", seasons + ":3: a date is"},
        {seasons, "battlePassDisplay", "medalRoadDisplay",
         seasons + ":1: the event medalRoad has the medalRoadDisplay"},
        {seasons, "TOTAL_KEYS", "TOTAL_MEDALS", seasons + ":1: the event counts with COUNTER_TYPE_MAX_TOTAL_KEYS"},
        {seasons, "counterMinimum: 20", "counterMinimum: 9", seasons + ":8: a node needs no less than the one before"},
        {seasons, "id: \"last\"", "id: \"first\"", seasons + ":8: there is already a node first"},
        {seasons, "freeCredit", "paidCredit", seasons + ":1: the last node of an event gives something to everybody"},
        {seasons, "paidCredit { metaID: COINS count: 100 }", "",
         seasons + ":7: each node but the last gives something to those who paid"},
        {seasons, "freeCredit { metaID: COINS", "freeCredit { metaID: SKIN_ROGUE_1",
         seasons + ":8: who gets SKIN_ROGUE_1 may lack its guardian"},
        {seasons, "battlePassDisplay {}", "endDate: \"2026-02-01 00:00:00\" battlePassDisplay {}",
         seasons + ":1: the season spring ends before it starts"},
        {seasons, "questGroups {",
         "eventDatas { id: \"may\" startDate: \"2026-05-01 00:00:00\" battlePassDisplay {} progressionEventData {\n"
         "counterType: COUNTER_TYPE_MAX_TOTAL_KEYS nodes { id: \"all\" freeCredit { metaID: COINS count: 1 } } } }\n"
         "questGroups {",
         seasons + ":12: the season may runs at the same time as spring"},
        {seasons, "eventDatas {", "repeat { days: 9 times: 101 }\neventDatas {",
         seasons + ":1: seasons are repeated at"},
        {seasons, "battlePassDisplay {}", "battlePassDisplay { titleLocID: \"Bee\" }",
         seasons + ":4: English has no text Bee"},
        {seasons, "paidCredit { metaID: COINS", "paidCredit { metaID: ABILITY_INTERACT",
         seasons + ":7: ABILITY_INTERACT has no rarityData"},
        {seasons, "creditTradeItems { metaID: COINS count: 9 }", "", seasons + ":23: a shop item gives something"},
        {seasons, "debitTradeItems { metaID: GEMS count: 1 }", "", seasons + ":24: the shop item 'Coins' has no price"},
        {seasons, "shopItemPickerDatas { all",
         "shopItemPickerDatas { endGroupShopItemPicker {} } shopItemPickerDatas { unownedShopItemPicker {} } "
         "shopItemPickerDatas { all",
         seasons + ":24: this stage comes before the end of a group"},
        {seasons, "eventID: \"spring\"", "eventID: \"autumn\"", seasons + ":12: there is no battle pass 'autumn'"},
        {seasons, "refreshRate: 7", "", seasons + ":12: the quests of a season change after a day or more"},
        {seasons, "targetCount: 500", "", seasons + ":15: a quest has a goal with a targetCount"},
        {seasons, "OBJECT_ROGUE", "SKIN_ROGUE_1", seasons + ":18: SKIN_ROGUE_1 is no guardian"},
        {seasons, "\"ROYALE_MODE\"", "\"ROYAL\"", seasons + ":19: there is no game mode 'ROYAL'"},
        {seasons, "id: \"Coins\"", "id: \"Coin\"", seasons + ":23: a shop item has its key as id"},
        {seasons, "shopItemIDs: \"Coins\"", "shopItemIDs: \"Gems\"", seasons + ":24: there is no shop item 'Gems'"},
        // Maps
        {yard, ".M...", ".M..", yard + ":10: the row has 4 cells where 5 belong"},
        {yard, "T.r.d\n.....\n.M...\n.....", "T.r.\n....\n.M..\n....", yard + ": the map has 4 x 7 cells; both"},
        {yard, "T.r.d", "T.x.d", yard + ":8: the legend does not know 'x'"},
        {yard, "+ TREE", "+ ROCK", yard + ":8: ROCK has no definition"},
        {yard, "+ TREE", "+ INGAME_CHEST_EPIC", yard + ":8: INGAME_CHEST_EPIC is always empty"},
        {yard, "+ TREE", "+ TREES", yard + ":5: there is no kind of object called 'TREES'"},
        {yard, "+ TREE", "+ ROGUE", yard + ":8: ROGUE stands on no map"},
        {yard, "+ TREE", "+ GAME_MODE_ROYALE_TRAINING", yard + ":8: GAME_MODE_ROYALE_TRAINING stands on no map"},
        {yard, "T.r.d", std::string(2000, '.'), yard + ": a map has at most 1023 cells a side"},
        {yard, "look=3", "look=64", yard + ":5: 'look=64' says nothing about a look"},
        {yard, ".M...", ".MT..", yard + ":10: TREE stands on MAIN_TOWER in cell 0, 1"},
        {yard, "T.r.d\n.....", "T...d\n..r..", yard + ":9: a team spawns on a free cell"},
        {yard, "T.r.d\n.....", ".Tr.d\nT....", yard + ": no way leads out of cell -2, 3"},
        {yard, ".M...", ".....", yard + ": a map for two teams has a MAIN_TOWER on each side"},
        {yard, "symmetry top-bottom", "symmetry round", yard + ":1: a map begins with 'symmetry'"},
        // Texts, names and values
        {"texts/German/all.txt", "{count}", "{number}",
         "texts/German/all.txt:1: Lobby/Keys has {number}, but English has {count}"},
        {"texts/German/all.txt", "Skin/Rogue1 = Die andere Diebin", "",
         "texts/English/all.txt:7: German has no text Skin/Rogue1"},
        {"texts/German/all.txt", "Lobby/Keys", "Lobby/Doors", "texts/German/all.txt:1: English has no text"},
        {"texts/English/all.txt", "{count}", "{count", "texts/English/all.txt:8: the braces of Lobby/Keys do not pair"},
        {"texts/English/all.txt", "{count}", "{count}" + std::string(5000, '!'),
         "texts/English/all.txt:8: a text has at most 4000 bytes"},
        {"botnames.txt", "Bo", "Bo" + std::string(2'000'000, 'o'), "botnames.txt: a source file has at most"},
        {"botnames.txt", "Bo", "B\xF6", "botnames.txt: the file is not written in UTF-8"},
        {"botnames.txt", "Bo", "Ada", "botnames.txt:2: the name Ada is there already"},
        {values, "= 5 ;", "5 ;", values + ":1: Patch data should contain two terms split by '='"},
        {values, "Spawn = 5", "Spawns = 5", values + ":1: Error applying patch to data: address part"},
        {values, "Wood:5", "Wool:5", values + ":2: ApplyAbilityCostChange couldn't parse stat type enum"},
    };
    for (const auto& [file, from, to, problem] : cases) {
        // Made anew for each case, because Replace writes to the disk and its change would
        // otherwise still be there for the next one.
        const ExampleContent content;
        content.Replace(file, from, to);
        // One fitting line is enough. The changed spot often has further consequences, and these
        // are not listed in the table.
        EXPECT_THAT(content.Problems(), Contains(StartsWith(problem)));
    }
}

TEST(RuleTest, AChainOfTemplatesIsShort) {
    // One length clearly within the limit and one far beyond it. The limit itself is not fixed
    // here, so it can be moved between the two without changing the test.
    for (const int length : {10, 5000}) {
        const ExampleContent content;
        // The template 0 is like nothing else and ends the chain. With length 10, the entry made
        // last is like 9, which is like 8, and so on down to 0.
        std::string chain = "configDatas { template: \"0\" }\n";
        for (int i = 1; i <= length; ++i) {
            // The last link is a real item instead of a template, so the chain belongs to
            // something that the game has.
            const std::string name = i == length ? "metaID: EMOTE_DEFAULT_HAPPY" : Format("template: \"{0}\"", i);
            // Doubled braces stand for single ones in the output. For i = 1 this gives configDatas
            // { template: "1" like: "0" }.
            chain += Format("configDatas {{ {0} like: \"{1}\" }}\n", name, i - 1);
        }
        WriteFile(content.folder / "configuration/7-chain.textproto", chain);
        const auto isTooLong = Contains(HasSubstr("too many templates are like one another"));
        if (length == 10) {
            // The short chain may bring other complaints, so the test does not ask for an empty
            // list, only for the absence of this one.
            EXPECT_THAT(content.Problems(), Not(isTooLong));
        } else {
            EXPECT_THAT(content.Problems(), isTooLong);
        }
    }
}

}  // namespace
}  // namespace zandrel
