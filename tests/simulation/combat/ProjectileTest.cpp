/*
 * Fires one shot per arena and checks whom it hurts, how much, where it ends and what it leaves
 * behind. Armoury adds near-identical bullets to a small configuration, so most differences the
 * tests see come from the bullet's type and not from its numbers. Range puts the shooter, player
 * 1, at the origin. A test then places its targets as players 2 and up, shoots along the x axis,
 * lets time pass and reads health, timers and events.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "protocol/events/DeleteAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "simulation/Duel.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

using enum ::ObjectType::ObjectType;

/// Every kind of bullet: 100 damage, 6 cells far, 10 cells a second. Explosions reach 1 cell and do not fade.
::Configuration::Configuration Armoury() {
    auto configuration = SmallConfiguration();
    for (const char* bullet :
         {"BULLET_ARROW_STRONG", "BULLET_ARROW_POISON", "BULLET_ARROW_SILENCE", "BULLET_ICE", "BULLET_ICE_PRINCESS",
          "BULLET_CREEP_ICE_PRINCESS", "BULLET_FIREBALL", "BULLET_CATAPULT_BALL", "BULLET_ALCHEMIST", "BULLET_SHAMAN",
          "BULLET_TRIDENT", "BULLET_HOOK", "BULLET_ROCK", "BULLET_NINJA", "THROWABLE_BOMB"}) {
        const bool flies =
            std::string_view(bullet) == "BULLET_CATAPULT_BALL" || std::string_view(bullet) == "THROWABLE_BOMB";
        // The piece ends in a comma because it is spliced in front of the DAMAGE entry; for the
        // other bullets it is empty and the list starts with DAMAGE.
        const char* effect = std::string_view(bullet) == "BULLET_NINJA"
                                 ? R"({"type": "EFFECT_APPLIED", "value": 3}, {"type": "EFFECT_AMOUNT", "value": 1},
                                      {"type": "EFFECT_TIME", "value": 2.3},)"
                                 : "";
        // fmt turns doubled braces into single ones, so just the three bare pairs are filled:
        // type, flying flag and extra stats. Each bullet carries poison and slow numbers, whether
        // or not its type makes use of them. The DAMAGE of 200 in maxStats is the figure a fully
        // charged rock is expected to reach.
        AddObject(configuration, fmt::format(R"({{"objectType": "{}", "isBullet": true, "isFlyingBullet": {},
                "shouldFixedUpdate": true,
                "components": [{{"physicsComponent": {{"bulletBody": {{"radius": 0.2, "maxSpeed": 10}}}}}},
                               {{"objectNetworkComponent": {{}}}}, {{"bulletComponent": {{}}}}],
                "maxStats": [{{"type": "DAMAGE", "value": 200}}],
                "stats": [{} {{"type": "DAMAGE", "value": 100}}, {{"type": "RANGE", "value": 6}},
                          {{"type": "SPEED", "value": 10}}, {{"type": "RADIUS", "value": 0.2}},
                          {{"type": "AOE_RADIUS", "value": 1}}, {{"type": "POISONING_TIME", "value": 4}},
                          {{"type": "POISONING_DAMAGE", "value": 10}}, {{"type": "SLOW_TIME", "value": 3}}]}})",
                                             bullet, flies, effect)
                                     .c_str());
    }
    for (const char* remains : {"POISON_CLOUD", "PICKUP_TRIDENT"}) {
        const bool isCloud = std::string_view(remains) == "POISON_CLOUD";
        AddObject(configuration, fmt::format(R"({{"objectType": "{}", "shouldHalfSecondUpdate": true,
                "stats": [{{"type": "LIFETIME", "value": 2}}, {{"type": "AOE_RADIUS", "value": 1}},
                          {{"type": "POISONING_TIME", "value": 1}}, {{"type": "POISONING_DAMAGE", "value": 1}}],
                "components": [{{"physicsComponent": {{"dynamicSquareTrigger": {{}}}}}},
                               {{"objectNetworkComponent": {{}}}}, {{"sensorComponent": {{}}}}, {{"{}": {{}}}}]}})",
                                             remains, isCloud ? "poisonCloudComponent" : "tridentPickupComponent")
                                     .c_str());
    }
    AddObject(configuration, R"({"objectType": "DURGA", "stats": [{"type": "SPECIAL_ATTACK_CHARGE", "value": 8}]})");
    AddAbility(configuration, R"({"abilityType": "BULLET_ROCK", "isBulletAbility": true, "isChargeAbility": true})");
    auto& charge = *DefinitionOf(configuration, WIZARD).add_stats();
    charge.set_type(StatisticType::SPECIAL_ATTACK_CHARGE);
    charge.set_value(8);
    return configuration;
}

/// Player 1 shoots from the middle along the x axis.
struct Range : Duel {
    // With a teamSize of 2, player 2 is on the side of player 1 and player 3 is the first enemy;
    // with 1, player 2 is an enemy already.
    explicit Range(int teamSize = 1) : Duel(Armoury(), teamSize) { Fighter(1, {0, 0}); }

    // The aim is the x of a point and not a direction: a shot aimed at 3 ends at 3. The call must
    // be qualified, since this method hides the one of Duel.
    ZandrelObject& Shoot(ObjectType type, float aim, AbilityType ability = AbilityType::BULLET_FIRE) {
        return Duel::Shoot(type, 1, {0, 0}, {aim, 0}, ability);
    }
    // Counts down from the 1000 health a fighter starts with, so it does not suit a fighter whose
    // health a test has set.
    float DamageOf(int id) const { return 1000 - HealthOf(Player(id)); }
    float Left(int id, StatisticType timer) const { return NumbersOf(Player(id)).GetStatisticValueIfExists(timer, 0); }
    float TicksOf(int id, StatusEffectType effect) const {
        return NumbersOf(Player(id)).GetMaxStatusEffectTicksLeftFor(effect);
    }
};

TEST(ProjectileTest, EachKindHitsWhatItShould) {
    struct Case {
        const char* name;
        ObjectType bullet;
        float aim;
        float wall;                  // 0: none
        std::vector<float> targets;  // where they stand
        std::vector<float> damage;
        float end;  // where it is gone, roughly
    };
    // Target i becomes player i + 2. In the fireball row with a wall at 2, the ball bursts at the
    // wall's front, x 1.5; the fighter at 2.3 is 0.8 away and is hurt behind the wall, the one at
    // 5 is beyond the reach of 1. The strong arrow gains with its way: 66.7 at 1.5 cells, 83.3 at
    // 2.75, the full 100 at 4.5. The spirit bites hardest up close, 125 at half a cell.
    for (const Case& expected : std::initializer_list<Case>{
             {"a shot hits the first", BULLET_FIRE, 6, 0, {2, 4}, {100, 0}, 2},
             {"a wall stops it", BULLET_FIRE, 6, 2, {4}, {0}, 1.5F},
             {"it ends where it was aimed", BULLET_FIRE, 3, 0, {4.5F}, {0}, 3},
             {"and at its range", BULLET_FIRE, 15, 0, {8}, {0}, 6},
             {"a fireball explodes at the first", BULLET_FIREBALL, 6, 0, {3, 3.4F, 6}, {100, 100, 0}, 3},
             {"and at a wall", BULLET_FIREBALL, 6, 2, {2.3F, 5}, {100, 0}, 1.5F},
             {"a ball flies over walls and people", BULLET_CATAPULT_BALL, 4, 2, {1, 4.3F, 3.7F}, {0, 100, 100}, 4},
             {"a trident pierces all", BULLET_TRIDENT, 6, 0, {2, 3, 4}, {100, 100, 100}, 6},
             {"up to a wall", BULLET_TRIDENT, 6, 3, {1, 5}, {100, 0}, 2},
             {"a spirit bites at once", BULLET_SHAMAN, 6, 0, {0.5F, 4}, {125, 100}, 6},
             {"a strong arrow needs room", BULLET_ARROW_STRONG, 6, 0, {1.5F}, {66.7F}, 1},
             {"half its room", BULLET_ARROW_STRONG, 6, 0, {2.75F}, {83.3F}, 2},
             {"all its room", BULLET_ARROW_STRONG, 6, 0, {4.5F}, {100}, 4},
             {"a hook hits one", BULLET_HOOK, 6, 0, {2, 4}, {100, 0}, 2},
         }) {
        SCOPED_TRACE(expected.name);
        Range arena;
        // A ratio of 1 keeps an explosion at full strength up to its edge; the table relies on
        // that when it expects a flat 100 from targets off the centre.
        arena.match->sharedGameManager->gameData->explosionDamageRatioAtEdge = 1;
        if (expected.wall > 0) arena.Put(WALL, {expected.wall, 0});
        for (std::size_t i = 0; i < expected.targets.size(); ++i)
            arena.Fighter(static_cast<int>(i) + 2, {expected.targets[i], 0});
        const std::uint16_t bullet = arena.Shoot(expected.bullet, expected.aim).serverObjectID;
        // At 10 cells a second this is time for 15 cells, well past the range of 6, so the shot
        // must have ended.
        arena.Run(1.5);
        for (std::size_t i = 0; i < expected.damage.size(); ++i)
            EXPECT_NEAR(arena.DamageOf(static_cast<int>(i) + 2), expected.damage[i], 0.1) << "target " << i;
        EXPECT_EQ(arena.DamageOf(1), 0);
        EXPECT_FALSE(arena.match->GetServerObject(bullet));
        const auto ends = arena.Received<DeleteAbilityEvent>(1);
        ASSERT_FALSE(ends.empty());
        EXPECT_NEAR(ends[0].xEndPosition, expected.end, 0.8);
    }
}

TEST(ProjectileTest, WithoutAnAimAShotFliesToTheRight) {
    // Aim 0 is the very place of the shooter, so the way to the target is a zero vector and gives
    // no direction. The shot must then fall back to +x at full speed.
    Range arena;
    EXPECT_EQ(arena.Shoot(BULLET_FIRE, 0).physics->body->LinearVelocity(), (KessVec2{10, 0}));
}

TEST(ProjectileTest, SomeLeaveMoreThanAWound) {
    // BULLET_CREEP_ICE_PRINCESS carries the same SLOW_TIME of 3 as the other ice bullets and still
    // must not slow, so the type decides and not the stat.
    const struct {
        ObjectType bullet;
        bool poisons, slows, silences;
    } cases[] = {
        {BULLET_FIRE, false, false, false},
        {BULLET_ARROW_POISON, true, false, false},
        {BULLET_ICE, false, true, false},
        {BULLET_ICE_PRINCESS, false, true, false},
        {BULLET_CREEP_ICE_PRINCESS, false, false, false},
        {BULLET_NINJA, false, false, true},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(::ObjectType::ObjectType_Name(expected.bullet));
        Range arena;
        arena.Fighter(2, {2, 0});
        arena.Shoot(expected.bullet, 6);
        // The shot needs about 0.2 seconds for 2 cells, so some 0.3 have run off the timers:
        // poison of 4 is still above 2, and slowness of 3 above 1.
        arena.Run(0.5);
        EXPECT_GT(arena.DamageOf(2), 0);
        EXPECT_EQ(arena.Left(2, StatisticType::POISON_TIME_REMAINING) > 2, expected.poisons);
        EXPECT_EQ(arena.Left(2, StatisticType::SLOW_TIME_REMAINING) > 1, expected.slows);
        EXPECT_EQ(arena.TicksOf(2, StatusEffectType::SILENCE) >= 2, expected.silences);
    }
}

TEST(ProjectileTest, AHookComesBackWithItsCatch) {
    for (const bool catches : {true, false}) {
        SCOPED_TRACE(catches);
        Range arena;
        const ZandrelObject& prey = arena.Fighter(2, {4, catches ? 0.0F : 3.0F});
        Duel::NumbersOf(arena.Player(1)).SetStatisticValue(StatisticType::SPECIAL_ATTACK_CHARGE, 0);
        arena.Shoot(BULLET_HOOK, 6, AbilityType::BULLET_HOOK);
        // The full 6 cells take 0.6 seconds and the way to the prey 0.4, so at this moment the
        // hook is still flying out or has just turned back with its catch.
        arena.Run(0.5);
        EXPECT_EQ(arena.Left(1, StatisticType::SPECIAL_ATTACK_CHARGE), 0) << "it is still on its way";
        arena.Run(0.8);
        // The charge was emptied before the shot and must be back at the configured 8 even after a
        // miss.
        EXPECT_EQ(arena.Left(1, StatisticType::SPECIAL_ATTACK_CHARGE), 8);
        EXPECT_EQ(arena.TicksOf(2, StatusEffectType::STUN) > 0, catches);
        EXPECT_EQ(KessVec2::Distance(Duel::PlaceOf(prey), {0, 0}) < 1.5F, catches);
        EXPECT_TRUE(arena.All(BULLET_HOOK).empty());
    }
}

TEST(ProjectileTest, ASpiritHealsTheFriendsThatItPasses) {
    Range arena(2);
    const ZandrelObject& friendly = arena.Fighter(2, {2, 0});
    arena.Fighter(3, {4, 0});
    // Below full health there is room for healing. The expected 550 means 50 gained, half of the
    // bullet's 100 damage.
    Duel::NumbersOf(friendly).SetStatisticValue(StatisticType::HEALTH, 500);
    arena.Shoot(BULLET_SHAMAN, 6);
    arena.Run(1);
    EXPECT_EQ(Duel::HealthOf(friendly), 550);
    EXPECT_EQ(arena.DamageOf(3), 100);
}

TEST(ProjectileTest, ABombWaitsASecondWhereItFell) {
    Range arena;
    arena.Fighter(2, {4.5F, 0});
    arena.Shoot(THROWABLE_BOMB, 3.5F);
    // The bomb lands after about 0.35 seconds. At 1.2 it has lain there for 0.85 and must be
    // quiet; by 1.6 it has lain for 1.25 and must have burst.
    arena.Run(1.2);
    EXPECT_EQ(arena.DamageOf(2), 0);
    arena.Run(0.4);
    EXPECT_GT(arena.DamageOf(2), 0);
    EXPECT_TRUE(arena.All(THROWABLE_BOMB).empty());
}

TEST(ProjectileTest, PoisonAndTridentsStayWhereTheyFell) {
    for (const auto& [bullet, remains] :
         {std::pair{BULLET_ALCHEMIST, POISON_CLOUD}, {BULLET_TRIDENT, PICKUP_TRIDENT}}) {
        Range arena;
        Duel::NumbersOf(arena.Player(1)).SetStatisticValue(StatisticType::SPECIAL_ATTACK_CHARGE, 0);
        arena.Shoot(bullet, 4);
        // Four cells take 0.4 seconds, so the remains are looked for early in their lifetime of 2
        // seconds.
        arena.Run(0.7);
        const auto found = arena.All(remains);
        ASSERT_EQ(found.size(), 1U);
        EXPECT_NEAR(found[0]->transform.position.x, 4, 0.6);
    }
}

TEST(ProjectileTest, AChargedRockHitsHarderAndAFullOnePierces) {
    // Half a second of charging adds nothing yet, 2 seconds add half the damage, and 3 double it
    // and let the rock fly on through the first target.
    const struct {
        float seconds;
        float first;
        float second;
    } cases[] = {{0.5F, 100, 0}, {2, 150, 0}, {3, 200, 200}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.seconds);
        Range arena;
        arena.match->sharedGameManager->gameData->explosionDamageRatioAtEdge = 1;
        arena.Fighter(2, {2, 0});
        // The targets are 3 cells apart, more than the explosion's reach of 1, so this one is hurt
        // by a piercing rock and not by a burst at the first.
        arena.Fighter(3, {5, 0});
        Duel::NumbersOf(arena.Player(1)).SetStatisticValue(StatisticType::CHARGING, expected.seconds);
        arena.Shoot(BULLET_ROCK, 6, AbilityType::BULLET_ROCK);
        arena.Run(1);
        EXPECT_NEAR(arena.DamageOf(2), expected.first, 0.1);
        EXPECT_NEAR(arena.DamageOf(3), expected.second, 0.1);
    }
}

}  // namespace
}  // namespace zandrel
