/*
 * Runs made-up ability effects and checks what they do to four players in two teams. Do turns JSON
 * into an ability definition and hands it straight to the effect manager as player 1's deed,
 * without a request from a client. Changes to statistics can be read as soon as it returns,
 * whereas messages to clients are looked for only after a further Run. Since effects leave lasting
 * marks, each case of a table gets a Laboratory of its own.
 */
#include <algorithm>
#include <functional>
#include <google/protobuf/util/json_util.h>
#include <gtest/gtest.h>

#include "AbilityData.pb.h"

#include "protocol/events/ApplyVelocityEvent.h"
#include "protocol/events/CreateObjectEvent.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/PhysicsMaskBits.h"
#include "rules/math/KessMath.h"
#include "rules/physics/KessBody.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Duel.h"
#include "simulation/combat/AbilityOverTimeComponent.h"
#include "simulation/combat/ServerAbilityEffectManager.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

/// Player 1 uses abilities that the test makes up. Its friend 2 stands behind it, its opponents 3 and 4 before it.
struct Laboratory : Duel {
    // The teams aren't named here, but the tests rely on 1 and 2 being together against 3 and 4.
    // All stand on one line, so distances are differences of x: opponent 3 is 1 cell from player
    // 1, opponent 4 is 3 cells away.
    Laboratory() : Duel(SmallConfiguration(), 2) {
        Fighter(1, {0, 0});
        Fighter(2, {-1, 0});
        Fighter(3, {1, 0});
        Fighter(4, {3, 0});
        Run(0.1);
    }

    SharedAbilityHandler& Numbers(int id) const { return NumbersOf(Player(id)); }
    // Counts from the 1000 health that each player starts with. Healing above that gives a
    // negative number: 1200 health is a damage of -200.
    float DamageOf(int id) const { return 1000 - HealthOf(Player(id)); }

    /// At that level, aimed at that place. The effects are the inside of a JSON list.
    UseAbilityEvent Do(const std::string& effects, KessVec2 aim = {1, 0}, int level = 1,
                       const std::string& target = R"({"targetType": "SELF"})",
                       AbilityType ability = AbilityType::WARRIOR_MELEE) {
        ::AbilityData::AbilityData definition;
        // The pieces are pasted into one JSON object, so the target must be a complete object,
        // while several effects are parted by commas.
        const auto status = google::protobuf::util::JsonStringToMessage(
            R"({"target": )" + target + R"(, "useEffects": [)" + effects + "]}", &definition);
        // An ASSERT would not compile here, as it returns without a value. After a failure the
        // rest still runs with whatever was parsed.
        EXPECT_TRUE(status.ok()) << status.message();
        const KessVec2 from = PlaceOf(Player(1));
        // The event carries the ability's type apart from the made-up definition, and both reach
        // the effect manager. That is how a test gets behaviour that its JSON doesn't mention,
        // such as the push of a THUNDERCLAP.
        UseAbilityEvent event{.serverObjectID = 1,
                              .abilityType = ability,
                              .xStartPosition = from.x,
                              .yStartPosition = from.y,
                              .xDestination = aim.x,
                              .yDestination = aim.y,
                              .metaLevel = static_cast<std::uint8_t>(level)};
        match->abilityEffectManager->ExecuteAbilityEffects(event, definition);
        return event;
    }
};

TEST(AbilityEffectTest, EachKindDoesWhatItSays) {
    const struct {
        const char* name;
        const char* effect;
        std::function<void(Laboratory&)> check;
        KessVec2 aim = {1, 0};
        // Amounts per level count from the first level on, so level 3 adds them twice: 5 + 2 * 2 =
        // 9 gold, and -4 - 1 * 2 = -6 mana.
        int level = 1;
        AbilityType ability = AbilityType::WARRIOR_MELEE;
    } cases[] = {
        {"creates objects in a fan", R"({"createObject": {"objectType": "BULLET_FIRE", "amount": 3, "spread": 60}})",
         [](Laboratory& arena) {
             std::vector<float> degrees;
             for (const ZandrelObject* bullet : arena.All(ObjectType::BULLET_FIRE)) {
                 const CreateObjectEvent& event = *bullet->networkHandler->creationEvent;
                 EXPECT_EQ(event.ownerID, 1);
                 EXPECT_EQ(event.metaLevel, 1);
                 // Player 1 stands at the origin, so the destination by itself gives the
                 // direction.
                 degrees.push_back(std::atan2(event.yDestination, event.xDestination) * 180 / 3.14159265F);
             }
             // Makes the check independent of the order in which the bullets are listed. A spread
             // of 60 degrees over three bullets leaves 30 between neighbours, with the middle one
             // on the aim.
             std::sort(degrees.begin(), degrees.end());
             ASSERT_EQ(degrees.size(), 3U);
             EXPECT_NEAR(degrees[0], -30, 0.01);
             EXPECT_NEAR(degrees[1], 0, 0.01);
             EXPECT_NEAR(degrees[2], 30, 0.01);
         }},
        {"sets a statistic",
         R"({"setStatistic": {"statisticType": "GOLD", "value": 5, "valuePerLevel": 2}})",
         [](Laboratory& arena) { EXPECT_EQ(arena.Numbers(1).GetStatisticValue(StatisticType::GOLD), 9); },
         {1, 0},
         3},
        {"changes a statistic",
         R"({"changeStatistic": {"statisticType": "MANA", "change": -4, "changePerLevel": -1}})",
         [](Laboratory& arena) { EXPECT_NEAR(arena.Numbers(1).GetStatisticValue(StatisticType::MANA), 24, 0.01); },
         {1, 0},
         3},
        {"gives a status effect",
         R"({"applyStatusEffect": {"statusEffectType": "HEALING", "amount": 5, "amountPerLevel": 1, "time": 1.25}})",
         [](Laboratory& arena) {
             const auto& effects = arena.Numbers(1).currentStatusEffects;
             ASSERT_EQ(effects.size(), 1U);
             EXPECT_EQ(effects[0].effectType, StatusEffectType::HEALING);
             // At level 2 the amount is 5 + 1 = 6.
             EXPECT_EQ(effects[0].amountPerTick, 6);
             // A tick lasts half a second, so 1.25 s hold two whole ticks and the rest is dropped.
             EXPECT_EQ(effects[0].ticksLeft, 2);
             EXPECT_EQ(effects[0].sourceId, 1);
         },
         {1, 0},
         2},
        {"adds a component", R"({"addComponent": {"abilityOverTimeComponent": {"abilityType": "WARRIOR_MELEE"}}})",
         [](Laboratory& arena) { EXPECT_TRUE(arena.Player(1).GetComponent<AbilityOverTimeComponent>()); }},
        {"strikes before it",
         R"({"meleeAttack": {"damage": 100, "range": 1, "rangePerLevel": 0.5, "angle": 45}})",
         [](Laboratory& arena) {
             // Level 3 turns 100 into 108, though the effect names no damage per level. Its range
             // is 1 + 0.5 * 2 = 2, which takes in player 3 at 1 cell but not player 4 at 3.
             EXPECT_FLOAT_EQ(arena.DamageOf(3), 108);
             EXPECT_EQ(arena.DamageOf(4), 0) << "out of reach";
             EXPECT_EQ(arena.DamageOf(2), 0) << "behind it, and its friend";
         },
         {1, 0},
         3},
        {"misses what is beside it",
         R"({"meleeAttack": {"damage": 100, "range": 2, "angle": 30}})",
         [](Laboratory& arena) { EXPECT_EQ(arena.DamageOf(3), 0); },
         {0, 1}},
        {"sends its companion", R"({"companionAttack": {"companionType": "RAT", "range": 2}})",
         [](Laboratory& arena) {
             const auto companions = arena.All(ObjectType::RAT);
             ASSERT_EQ(companions.size(), 1U);
             // The rat must belong to whoever sent it.
             EXPECT_EQ(companions[0]->networkHandler->ownerID, 1);
         }},
        {"hurts itself but spares its life", R"({"dealDamage": {"damage": 5000, "nonLethal": true}})",
         [](Laboratory& arena) { EXPECT_EQ(Duel::HealthOf(arena.Player(1)), 1); }},
        {"lets lightning jump",
         R"({"chainLightning": {"damage": 100, "damageReductionPerTarget": 0.5, "maxTargets": 2,
                                "maxDistanceToClosestTarget": 2, "maxDistanceToAnyTarget": 4}})",
         [](Laboratory& arena) {
             // The first jump hits player 3 in full, the second goes 2 cells on to player 4 with
             // half of that. Friend 2 is as near as player 3 and is still left out.
             EXPECT_EQ(arena.DamageOf(3), 100);
             EXPECT_EQ(arena.DamageOf(4), 50);
             EXPECT_EQ(arena.DamageOf(2), 0);
         }},
        {"phases",
         R"({"phase": {}})",
         [](Laboratory& arena) {
             EXPECT_EQ(Duel::PlaceOf(arena.Player(1)), (KessVec2{0, 2})) << "two cells, however far it is asked to";
         },
         {0, 9}},
        {"starts a dash attack",
         R"({"dashAttack": {}})",
         [](Laboratory& arena) {
             // The effect is empty, so the four commands don't come from the JSON; the case passes
             // ROGUE_DASH_ATTACK as its ability.
             EXPECT_EQ(arena.Player(1).player->sharedPlayerComponent->numDashPlayerCommandsRemainingThisAttack, 4);
         },
         {1, 0},
         1,
         AbilityType::ROGUE_DASH_ATTACK},
        {"does more when it hits",
         R"({"triggerOnHit": {"abilityType": "HEALTH_POTION", "meleeAttack": {"damage": 10, "range": 1, "angle": 45}}})",
         [](Laboratory& arena) {
             EXPECT_EQ(arena.DamageOf(3), 10);
             // The potion named in the trigger works on player 1, who ends up with 1200 health.
             EXPECT_EQ(arena.DamageOf(1), -200);
             // The opponent's client hears of the triggered ability only once the match has moved
             // on.
             arena.Run(0.1);
             const auto told = arena.Received<UseAbilityEvent>(3);
             ASSERT_EQ(told.size(), 1U);
             EXPECT_EQ(told[0].abilityType, AbilityType::HEALTH_POTION);
         }},
        {"does no more when it misses",
         R"({"triggerOnHit": {"abilityType": "HEALTH_POTION", "meleeAttack": {"damage": 10, "range": 1, "angle": 20}}})",
         [](Laboratory& arena) { EXPECT_EQ(arena.DamageOf(1), 0); },
         {0, 1}},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Laboratory arena;
        arena.Do(expected.effect, expected.aim, expected.level, R"({"targetType": "SELF"})", expected.ability);
        // Called while the arena of this case is alive; the checks capture nothing and get all
        // they need through the argument.
        expected.check(arena);
    }
}

TEST(AbilityEffectTest, ABlowCanStunSlowDrainAndPush) {
    Laboratory arena;
    // Room for the stolen life to show: 0.4 of the 100 damage makes 40, so 500 becomes 540.
    arena.Numbers(1).SetStatisticValue(StatisticType::HEALTH, 500);
    arena.Do(R"({"meleeAttack": {"damage": 100, "range": 1, "angle": 45, "stunTime": 1, "slowTime": 2,
                                 "lifestealRatio": 0.4}})",
             {1, 0}, 1, R"({"targetType": "SELF"})", AbilityType::THUNDERCLAP);
    // One second of stun is two ticks of half a second.
    EXPECT_EQ(arena.Numbers(3).GetMaxStatusEffectTicksLeftFor(StatusEffectType::STUN), 2);
    EXPECT_EQ(arena.Numbers(3).GetStatisticValue(StatisticType::SLOW_TIME_REMAINING), 2);
    EXPECT_EQ(Duel::HealthOf(arena.Player(1)), 540);
    arena.Run(0.1);
    const auto pushes = arena.Received<ApplyVelocityEvent>(3);
    ASSERT_EQ(pushes.size(), 1U) << "a person's client moves it";
    // Neither speed nor time of the push stands in the effect. They come with the THUNDERCLAP that
    // the event names.
    EXPECT_FLOAT_EQ(pushes[0].xVelocity, 8);
    EXPECT_FLOAT_EQ(pushes[0].pushTime, 0.3F);
}

// Directly behind means 180 degrees from the aim, the very edge of the angle, where a rounding
// error could make the blow miss. Many directions are tried because the error differs from one to
// the next.
TEST(AbilityEffectTest, ABlowAllAroundHitsWhoStandsExactlyBehind) {
    constexpr int DIRECTIONS = 100;
    Laboratory arena;
    for (int direction = 0; direction < DIRECTIONS; ++direction) {
        const KessVec2 behind = KessMath::Polar(static_cast<float>(direction));
        // Opponent 3 is moved by hand to the side opposite to the aim, without letting the match
        // run in between.
        arena.Player(3).physics->SetTransform(behind, 0);
        arena.Do(R"({"meleeAttack": {"damage": 1, "range": 1, "angle": 180}})", -behind);
    }
    // Each blow takes 1, so the sum equals the number of directions only if none has missed. The
    // others don't count here: 2 is a friend and 4 is out of reach.
    EXPECT_EQ(arena.DamageOf(3), DIRECTIONS);
}

TEST(AbilityEffectTest, TargetsAreChosenByKindPlaceAndTeam) {
    // The mask goes into the JSON as a number, so it is turned into text once.
    const std::string players = std::to_string(PhysicsMaskBits::PLAYER);
    const struct {
        const char* name;
        std::string target;
        // For GRID_OBJECT it picks the building: 3.2 still finds the turret placed at 3. The cases
        // by AREA aim at player 1's own place, where a radius of 1.5 takes in players 2 and 3 at 1
        // cell and leaves out player 4 and the turrets at 3.
        KessVec2 aim;
        std::vector<int> marked;  // players, or 5 for a turret of player 2 and 6 for one of player 3
    } cases[] = {
        {"itself", R"({"targetType": "SELF"})", {0, 0}, {1}},
        {"nobody", R"({"targetType": "UNINITIALIZED"})", {0, 0}, {}},
        {"all near", R"({"targetType": "AREA", "radius": 1.5})", {0, 0}, {1, 2, 3}},
        {"its friends near",
         R"({"targetType": "AREA", "radius": 9, "sameTeamOnly": true, "excludeSelf": true})",
         {0, 0},
         {2, 5}},
        {"only persons", R"({"targetType": "AREA", "radius": 9, "matchAll": )" + players + "}", {0, 0}, {1, 2, 3, 4}},
        {"no persons", R"({"targetType": "AREA", "radius": 9, "matchNone": )" + players + "}", {0, 0}, {5, 6}},
        {"a building", R"({"targetType": "GRID_OBJECT"})", {0, 3.2F}, {6}},
        {"a building of its friends", R"({"targetType": "GRID_OBJECT", "sameTeamOnly": true})", {0, 3}, {}},
        {"an empty place", R"({"targetType": "GRID_OBJECT"})", {2, 2}, {}},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Laboratory arena;
        // The order matters: a place in this list plus one is the number used in the column of
        // marked ones, so the turrets become 5 and 6.
        const std::vector<ZandrelObject*> all{&arena.Player(1),
                                              &arena.Player(2),
                                              &arena.Player(3),
                                              &arena.Player(4),
                                              &arena.Put(ObjectType::TURRET, {0, -3}, 2),
                                              &arena.Put(ObjectType::TURRET, {0, 3}, 3)};
        // XP serves as a dye. What counts is who has the statistic afterwards, not its value, so
        // nobody may have it beforehand.
        arena.Do(R"({"setStatistic": {"statisticType": "XP", "value": 7}})", expected.aim, 1, expected.target);
        std::vector<int> marked;
        for (std::size_t i = 0; i < all.size(); ++i) {
            if (Duel::NumbersOf(*all[i]).HasStatistic(StatisticType::XP)) marked.push_back(static_cast<int>(i) + 1);
        }
        EXPECT_EQ(marked, expected.marked);
    }
}

TEST(AbilityEffectTest, AShieldSendsShotsBack) {
    Laboratory arena;
    // Flies along y = 1, one cell beside the line on which the players stand.
    arena.Shoot(ObjectType::BULLET_FIRE, 4, {4, 1}, {0, 1});
    arena.Run(0.3);
    const ZandrelObject& before = *arena.All(ObjectType::BULLET_FIRE).at(0);
    // The bullet has to be flying to the left first, or its later direction would say nothing.
    ASSERT_GT(before.physics->body->LinearVelocity().x * -1, 0);
    // A reach of 0.1 and an angle of 1 are far too small to touch the bullet, which stays at least
    // a cell away. What turns it is the SHIELD_MELEE in the event.
    arena.Do(R"({"meleeAttack": {"damage": 1, "range": 0.1, "angle": 1}})", {1, 1}, 1, R"({"targetType": "SELF"})",
             AbilityType::SHIELD_MELEE);
    // Looked up anew instead of using the earlier reference, so the test holds whether the bullet
    // was turned round or replaced. There must still be just one.
    const auto bullets = arena.All(ObjectType::BULLET_FIRE);
    ASSERT_EQ(bullets.size(), 1U);
    // The shot now counts as player 1's, no longer as that of player 4 who fired it.
    EXPECT_EQ(bullets[0]->networkHandler->ownerID, 1);
    EXPECT_GT(bullets[0]->physics->body->LinearVelocity().x, 0);
}

}  // namespace
}  // namespace zandrel
