/*
 * Checks abilities that go on working after their use: orbs that circle their owner, and a storm
 * that strikes again and again during a charge. Magic() builds both out of small configured
 * pieces, and Ritual gives them to player 1 of a match with teams of two. Charging CATAPULT sets
 * CHARGING and attaches the component that strikes with SPIKE_TRAP; using it afterwards clears
 * CHARGING. The storm's effect is turned into XP, so the tests can count strikes by reading one
 * statistic.
 */
#include <cmath>
#include <gtest/gtest.h>

#include "protocol/events/DeleteObjectEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Duel.h"
#include "simulation/combat/AbilityOverTimeComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

/// Three orbs for two seconds, and a storm that strikes as long as somebody charges.
::Configuration::Configuration Magic() {
    // The numbers here return in the orb test: 1.5 is the radius of the circle, 40 the damage of a
    // touch, and 2 the seconds until the orbs vanish.
    auto configuration = SmallConfiguration();
    AddObject(configuration, R"({"objectType": "ORB_DAMAGE", "shouldFixedUpdate": true, "isBullet": false,
        "stats": [{"type": "DAMAGE", "value": 40}, {"type": "RANGE", "value": 1.5}, {"type": "SPEED", "value": 3},
                  {"type": "RADIUS", "value": 0.6}, {"type": "LIFETIME", "value": 2}],
        "components": [{"physicsComponent": {"bulletBody": {"radius": 0.2, "maxSpeed": 1}}},
                       {"objectNetworkComponent": {}}, {"orbComponent": {}}]})");
    AddAbility(configuration, R"({"abilityType": "THUNDERCLAP", "target": {"targetType": "SELF"},
        "useEffects": [{"createObject": {"objectType": "ORB_DAMAGE", "amount": 3}}]})");
    AddAbility(configuration, R"({"abilityType": "CATAPULT", "target": {"targetType": "SELF"}, "isChargeAbility": true,
        "useEffects": [{"setStatistic": {"statisticType": "CHARGING", "value": 0}}],
        "chargeEffects": [{"setStatistic": {"statisticType": "CHARGING", "value": 1}},
                          {"addComponent": {"abilityOverTimeComponent": {"abilityType": "SPIKE_TRAP"}}}]})");
    // A reference into the configuration, so the edits below reach what is returned. Clearing the
    // stats leaves the mana cost in place, which is what ends the storm in the tests. The first
    // use effect must already exist to be changed.
    auto& storm = DefinitionOf(configuration, AbilityType::SPIKE_TRAP);  // costs 4 mana
    storm.mutable_stats()->Clear();
    storm.mutable_useeffects(0)->mutable_changestatistic()->set_statistictype(StatisticType::XP);
    storm.mutable_useeffects(0)->mutable_changestatistic()->set_change(1);
    return configuration;
}

struct Ritual : Duel {
    Ritual() : Duel(Magic(), 2), mage(Fighter(1, {0, 0})) {
        Run(0.1);
        for (const AbilityType ability : {AbilityType::THUNDERCLAP, AbilityType::CATAPULT})
            NumbersOf(mage).AddAbilityToCurrentAbilities(ability, 1, 0);
    }
    ZandrelObject& mage;
};

TEST(OrbTest, CircleTheirOwnerAndHurtItsOpponents) {
    Ritual arena;
    // Friend and opponent stand on the circle itself, 1.5 to either side of its centre at {0,
    // 0.5}, so orbs pass over both and only the team makes the difference.
    const ZandrelObject& friendly = arena.Fighter(2, {1.5F, 0.5F});
    const ZandrelObject& opponent = arena.Fighter(3, {-1.5F, 0.5F});
    arena.Use(1, AbilityType::THUNDERCLAP, {1, 0});
    arena.Run(0.5);
    const auto orbs = arena.All(ObjectType::ORB_DAMAGE);
    // Stops here if the number is wrong, as the loop takes its neighbours modulo 3.
    ASSERT_EQ(orbs.size(), 3U);
    for (std::size_t i = 0; i < orbs.size(); ++i) {
        EXPECT_NEAR(KessVec2::Distance(Duel::PlaceOf(*orbs[i]), {0, 0.5F}), 1.5, 0.01);
        const KessVec2 next = Duel::PlaceOf(*orbs[(i + 1) % 3]);
        // Three points evenly spread on a circle of radius 1.5 are 1.5 * sqrt(3), about 2.6,
        // apart. That holds for each pair, so the order of the orbs in the list doesn't matter.
        EXPECT_NEAR(KessVec2::Distance(Duel::PlaceOf(*orbs[i]), next), 1.5 * std::sqrt(3.0), 0.01) << "evenly spaced";
    }
    // Now 1.9 seconds after the use, just short of the lifetime of 2. The later step of 0.3 goes
    // past it, to 2.2.
    arena.Run(1.4);
    EXPECT_EQ(arena.All(ObjectType::ORB_DAMAGE).size(), 3U);
    EXPECT_LE(Duel::HealthOf(opponent), 1000 - 40);
    EXPECT_EQ(Duel::HealthOf(friendly), 1000);
    EXPECT_EQ(Duel::HealthOf(arena.mage), 1000);
    arena.Run(0.3);
    EXPECT_TRUE(arena.All(ObjectType::ORB_DAMAGE).empty());
    EXPECT_EQ(arena.Received<DeleteObjectEvent>(1).size(), 3U);
}

TEST(OrbTest, VanishWithTheirOwnersLife) {
    Ritual arena;
    arena.Use(1, AbilityType::THUNDERCLAP, {1, 0});
    arena.Run(0.2);
    // Sets the state directly instead of striking the mage down. About 0.3 of the orbs' 2 seconds
    // have passed when they are checked, so their lifetime can't be what removes them.
    arena.mage.player->sharedPlayerComponent->playerState = PlayerState::WAITING_RESPAWN;
    arena.Run(0.1);
    EXPECT_TRUE(arena.All(ObjectType::ORB_DAMAGE).empty());
}

TEST(AbilityOverTimeTest, StrikesUntilTheManaOrTheChargeEnds) {
    struct Case {
        const char* name;
        float mana;
        float released;  // after so many seconds
        float uses;
    };
    // A strike costs 4 mana: 13 pays for three and leaves 1, and 1 pays for none. A release after
    // 9 seconds lies beyond the 3 seconds of the loop, so in those rows the lack of mana has to
    // end the charge.
    for (const Case& expected : std::initializer_list<Case>{
             {"mana for three", 13, 9, 3}, {"no mana at all", 1, 9, 0}, {"released in time", 30, 0.8F, 2}}) {
        SCOPED_TRACE(expected.name);
        Ritual arena;
        SharedAbilityHandler& numbers = Duel::NumbersOf(arena.mage);
        numbers.SetStatisticValue(StatisticType::MANA, expected.mana);
        arena.Use(1, AbilityType::CATAPULT, {1, 0}, AbilityAction::CHARGE);
        // Expected even with 1 mana: the charge begins regardless, and the cost is a matter for
        // the strikes.
        EXPECT_TRUE(arena.mage.GetComponent<AbilityOverTimeComponent>());
        for (float seconds = 0; seconds < 3; seconds += 0.1F) {
            // Adding up 0.1F doesn't give exactly 0.8, hence the tolerance. Half a step is narrow
            // enough for the release to be sent once.
            if (std::abs(seconds - expected.released) < 0.05F) arena.Use(1, AbilityType::CATAPULT, {1, 0});
            arena.Run(0.1);
        }
        EXPECT_EQ(numbers.GetStatisticValueIfExists(StatisticType::XP, 0), expected.uses);
        // Both must be undone however the storm ended, also when the player never released the
        // charge.
        EXPECT_EQ(numbers.GetStatisticValue(StatisticType::CHARGING), 0);
        EXPECT_FALSE(arena.mage.GetComponent<AbilityOverTimeComponent>());
    }
}

TEST(AbilityOverTimeTest, GrowsWithItsPlayer) {
    for (const int level : {1, 5}) {
        auto configuration = Magic();
        DefinitionOf(configuration, AbilityType::SPIKE_TRAP)
            .mutable_useeffects(0)
            ->mutable_changestatistic()
            ->set_changeperlevel(10);
        // Ritual always takes Magic() as it is, so the altered configuration needs a Duel of its
        // own.
        Duel arena(configuration);
        ZandrelObject& mage = arena.Fighter(1, {0, 0});
        Duel::NumbersOf(mage).AddAbilityToCurrentAbilities(AbilityType::CATAPULT, 1, 0);
        // The ability stays at level 1 in both runs; the growth comes from the level of the
        // player.
        mage.networkHandler->SetMetaLevel(level);
        arena.Run(0.1);
        arena.Use(1, AbilityType::CATAPULT, {1, 0}, AbilityAction::CHARGE);
        arena.Run(0.2);
        // Just one strike falls into the first 0.2 seconds. At level 1 it gives 1 XP, at level 5
        // it gives 1 + 10 * 4 = 41.
        EXPECT_EQ(Duel::NumbersOf(mage).GetStatisticValueIfExists(StatisticType::XP, 0), 1 + 10 * (level - 1));
    }
}

}  // namespace
}  // namespace zandrel
