/*
 * Drives ability use through a running match: a test sets up a fighter, sends a use as player 1,
 * lets time pass, and then reads statistics, objects or received events. XP serves as a counter of
 * effects, since the test configurations let abilities add to it. A cast has two halves, with use
 * effects at its start, and payment, cooldown and end effects at its completion. Tests that step a
 * cast by hand must move the timers on before they ask for the completion check. The last test
 * follows a deadly status effect from a creature to the player beside it.
 */
#include <gtest/gtest.h>

#include "protocol/events/UseAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "simulation/Duel.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

using Result = SharedAbilityHandler::UseAbilityReturnType;
using enum AbilityType;

/// A wizard with 30 mana. A catapult takes a second to cast and then costs 10.
struct Wizard : Duel {
    Wizard() : Duel(WithCast()), player(*Fighter(1, {0, 0}).player), numbers(NumbersOf(*player.gameObject)) {}

    // Static because its result goes into the base constructor, before there is a Wizard to call
    // it on. The two effects add different amounts of XP, so the sum tells which have run: 1 after
    // the start, 1 + 10 = 11 after the end as well.
    static ::Configuration::Configuration WithCast() {
        auto configuration = SmallConfiguration();
        AddAbility(configuration,
                   R"({"abilityType": "CATAPULT", "castingTime": 1, "numUses": 3, "target": {"targetType": "SELF"},
            "costs": [{"type": "MANA", "value": 10}], "stats": [{"type": "COOLDOWN", "value": 4}],
            "useEffects": [{"changeStatistic": {"statisticType": "XP", "change": 1}}],
            "endEffects": [{"changeStatistic": {"statisticType": "XP", "change": 10}}]})");
        return configuration;
    }
    float Mana() const { return numbers.GetStatisticValue(StatisticType::MANA); }

    // Must stay declared before numbers: members are initialised in this order, and numbers is
    // reached through player.
    PlayerComponent& player;
    SharedAbilityHandler& numbers;
};

TEST(AbilityUseTest, ACastIsPaidWhenItIsComplete) {
    for (const bool dashes : {false, true}) {
        SCOPED_TRACE(dashes ? "cancelled" : "complete");
        Wizard arena;
        arena.numbers.AddAbilityToCurrentAbilities(CATAPULT, 1, 0);
        arena.Use(1, CATAPULT, {1, 0});
        EXPECT_EQ(arena.numbers.GetCastingAbility(), CATAPULT);
        EXPECT_EQ(arena.Mana(), 30);
        // Cancelling keeps the 1 XP of the start, but forgoes the payment, the cooldown and the 10
        // XP of the end.
        if (dashes) arena.numbers.CancelCastingAbility();
        // Takes the one-second cast to its end without running the match. The check that follows
        // would find an unfinished cast if it came first.
        arena.numbers.UpdateStatistics(1, {.statusTimers = true});
        arena.player.objectNetworkHandler->CheckForCastingAbilityCompletion();
        EXPECT_EQ(arena.Mana(), dashes ? 30 : 20);
        EXPECT_EQ(arena.numbers.GetStatisticValueIfExists(StatisticType::XP, 0), dashes ? 1 : 11);
        EXPECT_EQ(arena.numbers.CanUseAbility(CATAPULT), dashes ? Result::SUCCESS : Result::COOLDOWN);
        EXPECT_EQ(arena.numbers.GetCastingAbility(), AbilityType::UNINITIALIZED);
    }
}

TEST(AbilityUseTest, TheLastOfSeveralIsAsGoodAsTheFirst) {
    Wizard arena;
    // Level 4, with a single use. Completing the cast takes that use and the ability with it, yet
    // the event that reaches the player still has to carry level 4.
    arena.numbers.AddAbilityToCurrentAbilities(CATAPULT, 4, 1);
    arena.Run(0.1);
    arena.Use(1, CATAPULT, {1, 0});
    arena.numbers.UpdateStatistics(1, {.statusTimers = true});
    arena.player.objectNetworkHandler->CheckForCastingAbilityCompletion();
    EXPECT_FALSE(arena.numbers.DoesHaveAbility(CATAPULT, 0));
    arena.Run(0.1);
    EXPECT_EQ(arena.Received<UseAbilityEvent>(1).back().metaLevel, 4);
}

// Whatever a packet says, a shot leaves its player, and no wall is in its way.
TEST(AbilityUseTest, AShotBeginsWhereItsPlayerStands) {
    // A start that is refused falls back to the player's own place at {0, 0}. So 2.5 ahead is
    // accepted as sent, while 15 ahead becomes {0, 0}.
    const struct {
        const char* name;
        KessVec2 sent;
        KessVec2 start;
    } cases[] = {{"at arm's length", {0.5F, 0}, {0.5F, 0}},
                 {"a little ahead", {0, 2.5F}, {0, 2.5F}},
                 {"at the other end", {0, 15}, {0, 0}},
                 {"behind a wall", {2.9F, 0}, {0, 0}}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Wizard arena;
        // Stands there in every case, so the accepted starts also show that a wall elsewhere does
        // no harm.
        arena.Put(ObjectType::WALL, {2, 0});
        arena.Send(1, {UseAbilityEvent{.abilityType = BULLET_FIRE,
                                       .xStartPosition = expected.sent.x,
                                       .yStartPosition = expected.sent.y,
                                       .xDestination = -4,
                                       .yDestination = 4}});
        const auto shots = arena.All(ObjectType::BULLET_FIRE);
        ASSERT_EQ(shots.size(), 1U);
        // The extra parentheses keep the comma between the braces from splitting the macro's
        // arguments.
        EXPECT_EQ((KessVec2{shots[0]->creationEvent->xStartPosition, shots[0]->creationEvent->yStartPosition}),
                  expected.start);
    }
}

TEST(AbilityUseTest, ABlowThatEndsAChargeNeedsOne) {
    auto configuration = SmallConfiguration();
    AddAbility(configuration, R"({"abilityType": "RAMMER_MELEE", "target": {"targetType": "SELF"},
        "useEffects": [{"changeStatistic": {"statisticType": "XP", "change": 1}}]})");
    Duel arena(configuration);
    SharedAbilityHandler& numbers = Duel::NumbersOf(arena.Fighter(1, {0, 0}));
    numbers.AddAbilityToCurrentAbilities(RAMMER_MELEE, 1, 0);
    arena.Run(0.1);
    // Nothing in the configured ability mentions a charge. That it has no effect while CHARGING is
    // unset comes from how this ability type is handled.
    arena.Use(1, RAMMER_MELEE, {1, 0});
    EXPECT_EQ(numbers.GetStatisticValueIfExists(StatisticType::XP, 0), 0);
    numbers.SetStatisticValue(StatisticType::CHARGING, 1);
    arena.Use(1, RAMMER_MELEE, {1, 0});
    EXPECT_EQ(numbers.GetStatisticValueIfExists(StatisticType::XP, 0), 1);
}

TEST(StatusEffectTest, TheDoomedTakeTheirNeighboursAlong) {
    Wizard arena;
    ZandrelObject& rat = arena.Put(ObjectType::RAT, {0.3F, 0.2F});
    arena.Run(3);
    const float before = Duel::HealthOf(*arena.player.gameObject);
    rat.networkHandler->sharedAbilityHandler->AddStatusEffect(
        {.effectType = StatusEffectType::DOOM, .amountPerTick = 300, .ticksLeft = 2});
    // Copied now, because the rat is gone by the time its ID is looked up and the reference must
    // not be used then.
    const std::uint16_t id = rat.serverObjectID;
    // Sets the distance to 0.3 just before the effect runs out, wherever the rat has gone in the
    // meantime.
    rat.physics->SetTransform(Duel::PlaceOf(*arena.player.gameObject) + KessVec2{0.3F, 0}, 0);
    arena.Run(1.2);
    EXPECT_FALSE(arena.match->GetServerObject(id));
    // Allows for 10 less than the 300 of the effect, and for further losses: from 1000 health, 710
    // or below passes.
    EXPECT_LE(Duel::HealthOf(*arena.player.gameObject), before - 290);
}

}  // namespace
}  // namespace zandrel
