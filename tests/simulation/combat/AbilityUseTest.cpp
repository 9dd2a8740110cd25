#include <functional>
#include <gtest/gtest.h>

#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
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

constexpr AbilityType ATTACK = BULLET_FIRE;

/// A wizard with 30 mana. A wall costs it 3, a catapult takes a second to cast and then costs 10.
struct Wizard : Duel {
    Wizard() : Duel(WithCast()), player(*Fighter(1, {0, 0}).player), numbers(NumbersOf(*player.gameObject)) {}

    static ::Configuration::Configuration WithCast() {
        auto configuration = SmallConfiguration();
        AddAbility(configuration, R"({"abilityType": "CATAPULT", "castingTime": 1, "target": {"targetType": "SELF"},
            "costs": [{"type": "MANA", "value": 10}], "stats": [{"type": "COOLDOWN", "value": 4}],
            "useEffects": [{"changeStatistic": {"statisticType": "XP", "change": 1}}],
            "endEffects": [{"changeStatistic": {"statisticType": "XP", "change": 10}}]})");
        return configuration;
    }
    float Mana() const { return numbers.GetStatisticValue(StatisticType::MANA); }

    PlayerComponent& player;
    SharedAbilityHandler& numbers;
};

TEST(AbilityUseTest, WhatHindersAnAbility) {
    const auto suffer = [](StatusEffectType type) {
        return [=](Wizard& arena) {
            arena.numbers.AddStatusEffect({.effectType = type, .amountPerTick = 1, .ticksLeft = 4});
        };
    };
    const auto be = [](PlayerState state) {
        return [=](Wizard& arena) { arena.player.sharedPlayerComponent->playerState = state; };
    };
    const auto have = [](StatisticType statistic, float value) {
        return [=](Wizard& arena) { arena.numbers.SetStatisticValue(statistic, value); };
    };
    const auto simplify = [](Wizard& arena) {
        arena.match->sharedGameManager->useSimplifiedControls = true;
        arena.numbers.SetStatisticValue(StatisticType::ATTACK_CHARGE, 0);
    };
    const struct {
        const char* name;
        std::function<void(Wizard&)> prepare;
        AbilityType ability;
        Result result;
    } cases[] = {
        {"nothing", [](Wizard&) {}, WALL, Result::SUCCESS},
        {"too little mana", have(StatisticType::MANA, 2.9F), WALL, Result::NOTENOUGH},
        {"just enough mana", have(StatisticType::MANA, 3), WALL, Result::SUCCESS},
        {"no charge", have(StatisticType::ATTACK_CHARGE, 0.9F), ATTACK, Result::NOTENOUGH},
        {"no charge, where standing still charges", simplify, ATTACK, Result::SUCCESS},
        {"a cooldown", [](Wizard& arena) { arena.numbers.SetCurrentCooldownForAbility(WALL); }, WALL, Result::COOLDOWN},
        {"a stun", suffer(StatusEffectType::STUN), ATTACK, Result::FAILURE},
        {"silence", suffer(StatusEffectType::SILENCE), WALL, Result::FAILURE},
        {"silence does not stop attacks", suffer(StatusEffectType::SILENCE), ATTACK, Result::SUCCESS},
        {"nor dashes", suffer(StatusEffectType::SILENCE), DASH, Result::SUCCESS},
        {"who has just landed", be(PlayerState::SPAWNING), WALL, Result::COOLDOWN},
        {"may attack", be(PlayerState::SPAWNING), ATTACK, Result::SUCCESS},
        {"an ability that nobody defined", [](Wizard&) {}, BULLET_ROCK, Result::FAILURE},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Wizard arena;
        expected.prepare(arena);
        const float mana = arena.Mana();
        EXPECT_EQ(arena.numbers.CanUseAbility(expected.ability), expected.result);
        EXPECT_EQ(arena.Mana(), mana) << "asking is free";
        EXPECT_EQ(arena.numbers.UseAbilityIfPossible(expected.ability, true, false), expected.result);
        if (expected.result == Result::SUCCESS) {
            EXPECT_NE(arena.numbers.CanUseAbility(expected.ability), Result::SUCCESS) << "not twice at once";
        } else {
            EXPECT_EQ(arena.Mana(), mana);
        }
    }
}

TEST(AbilityUseTest, CooldownsAndChargesComeBackInTime) {
    Wizard arena;
    for (int shot = 0; shot < 3; ++shot) {
        ASSERT_EQ(arena.numbers.UseAbilityIfPossible(ATTACK, true, false), Result::SUCCESS);
        arena.numbers.UpdateStatistics(0.5F, {.cooldown = true});
        EXPECT_EQ(arena.numbers.CanUseAbility(ATTACK), shot < 2 ? Result::COOLDOWN : Result::NOTENOUGH);
        arena.numbers.UpdateStatistics(0.11F, {.cooldown = true});
    }
    arena.numbers.UpdateStatistics(0.5F, {.manaRegen = true});
    EXPECT_EQ(arena.numbers.CanUseAbility(ATTACK), Result::NOTENOUGH);
    arena.numbers.UpdateStatistics(0.5F, {.manaRegen = true});
    EXPECT_EQ(arena.numbers.CanUseAbility(ATTACK), Result::SUCCESS);
    arena.numbers.UpdateStatistics(60, {.manaRegen = true});
    EXPECT_EQ(arena.numbers.GetStatisticValue(StatisticType::ATTACK_CHARGE), 3);
}

TEST(AbilityUseTest, ACastIsPaidWhenItIsComplete) {
    for (const bool dashes : {false, true}) {
        SCOPED_TRACE(dashes ? "cancelled" : "complete");
        Wizard arena;
        arena.numbers.AddAbilityToCurrentAbilities(CATAPULT, 1, 0);
        arena.Use(1, CATAPULT, {1, 0});
        EXPECT_EQ(arena.numbers.GetCastingAbility(), CATAPULT);
        EXPECT_EQ(arena.Mana(), 30);
        if (dashes) arena.numbers.CancelCastingAbility();
        arena.numbers.UpdateStatistics(1, {.statusTimers = true});
        arena.player.objectNetworkHandler->CheckForCastingAbilityCompletion();
        EXPECT_EQ(arena.Mana(), dashes ? 30 : 20);
        EXPECT_EQ(arena.numbers.GetStatisticValueIfExists(StatisticType::XP, 0), dashes ? 1 : 11);
        EXPECT_EQ(arena.numbers.CanUseAbility(CATAPULT), dashes ? Result::SUCCESS : Result::COOLDOWN);
        EXPECT_EQ(arena.numbers.GetCastingAbility(), AbilityType::UNINITIALIZED);
    }
}

TEST(AbilityUseTest, APotionIsGoneAfterItsLastUse) {
    Wizard arena;
    arena.numbers.AddAbilityToCurrentAbilities(HEALTH_POTION, 1, 2);
    for (const int left : {1, 0}) {
        EXPECT_EQ(arena.numbers.UseAbilityIfPossible(HEALTH_POTION, true, false), Result::SUCCESS);
        EXPECT_EQ(arena.numbers.GetUsesRemainingForAbility(HEALTH_POTION), left);
        arena.numbers.ResetCooldowns();
    }
    EXPECT_FALSE(arena.numbers.DoesHaveAbility(HEALTH_POTION, 0));
}

TEST(AbilityUseTest, WhatIsFoundTwiceGrowsStronger) {
    struct Case {
        const char* name;
        AbilityType ability;
        int heldLevel;  // 0: not held
        int foundLevel;
        int numOthers;
        bool isTaken;
        int level;
    };
    for (const Case& expected : std::initializer_list<Case>{
             {"a new one", WALL, 0, 2, 0, true, 2},
             {"a new one with full hands", WALL, 0, 2, 3, false, 1},
             {"a better one", WALL, 1, 3, 3, true, 4},
             {"a weaker one", WALL, 3, 1, 0, true, 4},
             {"at the highest level", WALL, 5, 1, 0, false, 5},
             {"a potion that is held", HEALTH_POTION, 1, 1, 0, false, 1},
         }) {
        SCOPED_TRACE(expected.name);
        Wizard arena;
        arena.match->sharedGameManager->gameData->maxInBattleUpgradeLevel = 5;
        if (expected.heldLevel > 0) {
            arena.numbers.AddAbilityToCurrentAbilities(expected.ability, expected.heldLevel, 0);
        }
        const AbilityType others[]{TURRET, SPIKE_TRAP, CATAPULT};
        for (int i = 0; i < expected.numOthers - (expected.heldLevel > 0 ? 1 : 0); ++i)
            arena.numbers.AddAbilityToCurrentAbilities(others[i], 1, 0);
        EXPECT_EQ(arena.player.AddAbilityIfPossible(expected.ability, expected.foundLevel, 0), expected.isTaken);
        EXPECT_EQ(arena.numbers.GetMetaLevelForAbility(expected.ability), expected.level);
    }
}

TEST(AbilityUseTest, ANewLevelKeepsTheWounds) {
    Wizard arena;
    arena.numbers.SetStatisticValue(StatisticType::HEALTH, 500);
    arena.numbers.ChangeCurrentMetaLevel(3);
    EXPECT_FLOAT_EQ(Duel::HealthOf(*arena.player.gameObject), 580);
    EXPECT_EQ(arena.numbers.GetMetaLevelForAbility(ATTACK), 3);
    arena.numbers.ChangeCurrentMetaLevel(1);
    EXPECT_FLOAT_EQ(Duel::HealthOf(*arena.player.gameObject), 580);

    // Base level, the best effect and the orbs add up.
    arena.numbers.SetStatisticValue(StatisticType::POWER_ORBS, 1);
    arena.numbers.AddStatusEffect({.effectType = StatusEffectType::LEVEL_UP, .amountPerTick = 2, .ticksLeft = 2});
    EXPECT_EQ(arena.numbers.GetCurrentMetaLevel(), 4);
    arena.numbers.HalfSecondUpdate();
    arena.numbers.HalfSecondUpdate();
    EXPECT_EQ(arena.numbers.GetCurrentMetaLevel(), 2);
}

// --- Status effects ------------------------------------------------------------------------------------------------

TEST(StatusEffectTest, PoisonAndHealingCountByTheHalfSecond) {
    const StatusEffectInformation poison{
        .effectType = StatusEffectType::POISON, .amountPerTick = 30, .ticksLeft = 2, .sourceType = BULLET_ARROW_POISON};
    StatusEffectInformation otherPoison = poison;
    otherPoison.sourceType = POISON_TRAP;
    const StatusEffectInformation healing{
        .effectType = StatusEffectType::HEALING, .amountPerTick = 20, .ticksLeft = 3, .sourceId = 1};
    const struct {
        const char* name;
        std::vector<StatusEffectInformation> effects;
        float start;
        std::vector<float> health;  // after each half second
    } cases[] = {
        {"poison", {poison}, 500, {470, 440, 440}},
        {"the same poison again", {poison, poison}, 500, {470, 440, 440}},
        {"two poisons", {poison, otherPoison}, 500, {440, 380, 380}},
        {"poison alone does not kill", {poison}, 40, {10, 1, 1}},
        {"healing", {healing}, 500, {520, 540, 560, 560}},
        {"healing stops at full health", {healing}, 990, {1000, 1000}},
        {"healing waits for the poison", {healing, poison}, 500, {470, 460, 480, 480}},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Wizard arena;
        arena.numbers.SetStatisticValue(StatisticType::HEALTH, expected.start);
        for (const StatusEffectInformation& effect : expected.effects)
            EXPECT_TRUE(arena.numbers.AddStatusEffect(effect));
        for (const float health : expected.health) {
            arena.numbers.HalfSecondUpdate();
            EXPECT_FLOAT_EQ(Duel::HealthOf(*arena.player.gameObject), health);
        }
    }
}

TEST(StatusEffectTest, SlownessDoesNotAddUpButBurdensDo) {
    const struct {
        std::vector<StatisticType> burdens;
        bool isStunned;
        float speed;
    } cases[] = {
        {{}, false, 1},
        {{StatisticType::SLOW_TIME_REMAINING}, false, 0.5F},
        {{StatisticType::SLOW_TIME_REMAINING, StatisticType::POISON_TIME_REMAINING}, false, 0.4F},
        {{StatisticType::SLOW_TIME_REMAINING, StatisticType::CHARGING}, false, 0.425F},
        {{StatisticType::BLOCKING, StatisticType::DISGUISE_TIME_REMAINING}, false, 0.6375F},
        {{StatisticType::BLOCKING}, true, 0},
    };
    for (const auto& expected : cases) {
        Wizard arena;
        arena.match->sharedGameManager->gameData->poisonSpeedMultiplier = 0.4F;
        for (const StatisticType burden : expected.burdens)
            arena.numbers.SetStatisticValue(burden, 2);
        if (expected.isStunned) arena.numbers.AddStatusEffect({.effectType = StatusEffectType::STUN, .ticksLeft = 1});
        EXPECT_FLOAT_EQ(arena.numbers.GetStatusSpeedMultiplier(), expected.speed);
    }
}

TEST(StatusEffectTest, TheDoomedTakeTheirNeighboursAlong) {
    Wizard arena;
    ZandrelObject& rat = arena.Put(ObjectType::RAT, {0.3F, 0.2F});
    arena.Run(3);
    const float before = Duel::HealthOf(*arena.player.gameObject);
    rat.networkHandler->sharedAbilityHandler->AddStatusEffect(
        {.effectType = StatusEffectType::DOOM, .amountPerTick = 300, .ticksLeft = 2});
    const std::uint16_t id = rat.serverObjectID;
    rat.physics->SetTransform(Duel::PlaceOf(*arena.player.gameObject) + KessVec2{0.3F, 0}, 0);
    arena.Run(1.2);
    EXPECT_FALSE(arena.match->GetServerObject(id));
    EXPECT_LE(Duel::HealthOf(*arena.player.gameObject), before - 290);
}

}  // namespace
}  // namespace zandrel
