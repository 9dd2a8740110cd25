/*
 * Checks chance and numbering in a match: seeded draws, id counters, bot ids, shuffles, chest
 * contents and bot names. The first two tests build their generators directly; the rest go through
 * the SharedGameManager inside a Side, whose clock feeds the seeds. Exact values are expected
 * where a seed or a bag fixes the outcome, and a tolerance where outcomes are merely counted.
 */
#include <gtest/gtest.h>
#include <map>
#include <set>

#include "Side.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

TEST(SimpleRNGTest, DrawsTheNumbersThatEveryClientDraws) {
    SimpleRNG generator;
    // A new generator starts from a fixed seed, so its first number is known in advance. A change
    // to the algorithm or the default seed shows up here.
    EXPECT_DOUBLE_EQ(generator.GetUniform(), 0.1911204835906995);
    SimpleRNG other;
    // The first generator has already drawn once, so this also shows that SetSeed discards the
    // earlier state.
    for (SimpleRNG* one : {&generator, &other})
        one->SetSeed(77, 77);
    // A range with a single number still uses up a draw. The Boolean drawn from the other
    // generator makes up for it; without it the two sequences would be one step apart in the loop.
    EXPECT_EQ(generator.GetIntFromInclusiveRange(5, 5), 5);
    other.GetBoolean();  // every draw is one step
    for (int draw = 0; draw < 1000; ++draw) {
        const int drawn = generator.GetIntFromInclusiveRange(-3, 3);
        ASSERT_EQ(drawn, other.GetIntFromInclusiveRange(-3, 3));
        ASSERT_TRUE(drawn >= -3 && drawn <= 3);
    }
    // A range whose end lies before its start yields 0.
    EXPECT_EQ(generator.GetIntFromInclusiveRange(0, -1), 0);
}

TEST(IDGeneratorTest, CountsThroughItsRangeAndStartsAgain) {
    IDGenerator generator(10, 12);
    std::vector<int> ids;
    for (int draw = 0; draw < 5; ++draw)
        ids.push_back(generator.Generate());
    // The counter moves on before it hands out an id, so the lower bound 10 appears only after 12
    // has been passed.
    EXPECT_EQ(ids, (std::vector{11, 12, 10, 11, 12}));
    generator.Reset();
    EXPECT_EQ(generator.Generate(), 11);
    EXPECT_THROW(IDGenerator(2, 1), std::invalid_argument);

    // With all 16 bits in use, 65535 draws hand out 1 to 65535, and the next must wrap to 0.
    IDGenerator widest(0, 65535);
    for (int draw = 0; draw < 65535; ++draw)
        widest.Generate();
    EXPECT_EQ(widest.Generate(), 0);
}

class SharedChanceTest : public testing::Test {
protected:
    Side side;
    SharedGameManager& shared = side.shared;
};

TEST_F(SharedChanceTest, AnIdTellsABotFromAPerson) {
    // The first expected value belongs to the flag false, the second to true. The id 9500 counts
    // as a bot only with the flag set, 10000 with neither.
    const std::pair<int, std::pair<bool, bool>> cases[] = {{8999, {false, false}},
                                                           {9000, {true, true}},
                                                           {9499, {true, true}},
                                                           {9500, {false, true}},
                                                           {10000, {false, false}}};
    for (const auto& [id, expected] : cases) {
        EXPECT_EQ(shared.IsAIPlayerId(id, false), expected.first) << id;
        EXPECT_EQ(shared.IsAIPlayerId(id, true), expected.second) << id;
    }
    EXPECT_TRUE(shared.IsAIPlayerId(shared.GetNewAIPlayerServerObjectID(false), false));
    EXPECT_FALSE(shared.IsAIPlayerId(shared.GetNewAIPlayerServerObjectID(true), false));
}

TEST_F(SharedChanceTest, MatchesOfOneEveningBeginDifferently) {
    constexpr int MATCHES = 90;
    std::map<int, int> firstDraws;  // which choose the map
    for (int match = 0; match < MATCHES; ++match) {
        // The seed comes from the clock, so the clock has to move before each new seed.
        side.clock.Advance(60);
        shared.InitializeSeedForModeChange();
        ++firstDraws[shared.simpleRNG.GetIntFromInclusiveRange(0, 2)];
    }
    // An even spread is 30 per number, so 18 to 42 passes.
    for (const auto& [draw, count] : firstDraws)
        EXPECT_NEAR(count, MATCHES / 3, 12) << draw;
    // A number that was never drawn has no entry, and the loop above would not miss it.
    EXPECT_EQ(firstDraws.size(), 3U);
}

TEST_F(SharedChanceTest, EveryOrderOfAShuffleIsAsLikely) {
    constexpr int SHUFFLES = 6000;
    std::map<std::vector<int>, int> orders;
    for (int shuffle = 0; shuffle < SHUFFLES; ++shuffle) {
        // Three numbers have 6 orders, so 6000 shuffles should give each about 1000. The list is
        // rebuilt each time to start from the same order.
        std::vector<int> list{1, 2, 3};
        shared.ShuffleList(list);
        ++orders[list];
    }
    EXPECT_EQ(orders.size(), 6U);
    for (const auto& [order, count] : orders)
        EXPECT_NEAR(count, SHUFFLES / 6, 150);
}

TEST_F(SharedChanceTest, DefendersFindTenMachinesInAirdrops) {
    const auto machinesIn = [&](int numAirdrops) {
        std::map<MetaID, int> machines;
        for (int airdrop = 0; airdrop < numAirdrops; ++airdrop) {
            const std::vector<MetaID> items = shared.GetRandomContentForInGameChest(ObjectType::INGAME_CHEST_AIRDROP);
            EXPECT_EQ(items.size(), 4U);
            for (const MetaID item : items) {
                if (item == MetaID::ABILITY_CATAPULT || item == MetaID::ABILITY_RETRACTABLE_TURRET) ++machines[item];
            }
        }
        return machines;
    };
    // The mode has to be set before the bags are filled, because their contents depend on it.
    shared.currentGameMode = NetworkGameMode::DEFENSE;
    shared.InitializeItemBags();
    EXPECT_EQ(machinesIn(10),
              (std::map<MetaID, int>{{MetaID::ABILITY_CATAPULT, 4}, {MetaID::ABILITY_RETRACTABLE_TURRET, 3}}));
    EXPECT_TRUE(machinesIn(10).empty()) << "the bag is filled once for a world";
    shared.currentGameMode = NetworkGameMode::ROYALE_MODE;
    shared.InitializeItemBags();
    EXPECT_TRUE(machinesIn(10).empty());
}

TEST_F(SharedChanceTest, ChestsHoldWhatTheirRarityPromises) {
    EXPECT_EQ(shared.GetRandomContentForInGameChest(ObjectType::INGAME_CHEST_COMMON).size(), 1U);
    // Clearing the log first ties the message below to the mythic chest.
    side.log.Clear();
    EXPECT_EQ(shared.GetRandomContentForInGameChest(ObjectType::INGAME_CHEST_MYTHIC),
              std::vector{MetaID::UNINITIALIZED});
    EXPECT_TRUE(side.log.Contains("does not have any items for DroppedItemMythic"));
}

TEST_F(SharedChanceTest, BotsBearTheNamesOfTheirGuardian) {
    std::set<std::string> names;
    for (int draw = 0; draw < 200; ++draw) {
        const std::string name = shared.ChooseRandomPlayerName(ObjectType::WIZARD);
        // Splits the name where its trailing digits begin: "PyroWizard42" gives 10. The assertion
        // that follows guarantees at least one digit for stoi.
        const std::size_t number = name.find_last_not_of("0123456789") + 1;
        ASSERT_LT(number, name.size());
        EXPECT_LE(std::stoi(name.substr(number)), 1000);
        names.insert(name.substr(0, number));
    }
    EXPECT_EQ(names, (std::set<std::string>{"Part-TimeWiz", "PyroWizard", "WilyWizard", "SneakyWizard"}));
    EXPECT_TRUE(shared.ChooseRandomPlayerName(ObjectType::WALL).starts_with("Wall"));
}

TEST_F(SharedChanceTest, ASeedIsNeverZero) {
    EXPECT_NE(shared.NewSeedFromClock(), 0U);
    const std::uint32_t seed = shared.NewSeedFromClock();
    side.clock.Advance(0.1);
    EXPECT_NE(shared.NewSeedFromClock(), seed);
}

}  // namespace
}  // namespace zandrel
