/*
 * Checks when a fighter may use an ability, what the use costs, and how time, levels and status
 * effects change its numbers. The tests place a fighter in a small arena, set statistics or states
 * directly, and then ask its SharedAbilityHandler. CanUseAbility only asks, while
 * UseAbilityIfPossible also pays. Time passes only when a test says so: UpdateStatistics moves the
 * timers named in its flags, and HalfSecondUpdate counts one tick of the status effects.
 */
#include <functional>
#include <gtest/gtest.h>

#include "GameContent.h"
#include "Side.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {
namespace {

using Result = SharedAbilityHandler::UseAbilityReturnType;
using enum AbilityType;

// The attack is paid for with charges, unlike the wall, which costs mana. Tests that compare the
// two need both kinds of price.
constexpr AbilityType ATTACK = BULLET_FIRE;

/// A wizard with 30 mana. A wall costs it 3.
struct Wizard : Side {
    // The fighter can be placed because the base Side is complete by now. The player must stay
    // declared before numbers, since numbers is bound through it.
    Wizard() : player(Fighter(1, {0, 0})), numbers(*player.numbers) {}

    float Mana() const { return numbers.GetStatisticValue(StatisticType::MANA); }
    float Health() const { return numbers.GetStatisticValue(StatisticType::HEALTH); }

    SideObject& player;
    SharedAbilityHandler& numbers;
};

TEST(AbilityUseTest, WhatHindersAnAbility) {
    // The three makers below return functions that run later, inside the loop. They capture by
    // value because their own parameters are gone by then.
    const auto suffer = [](StatusEffectType type) {
        return [=](Wizard& arena) {
            arena.numbers.AddStatusEffect({.effectType = type, .amountPerTick = 1, .ticksLeft = 4});
        };
    };
    const auto be = [](PlayerState state) {
        return [=](Wizard& arena) { arena.player.sharedPlayer->playerState = state; };
    };
    const auto have = [](StatisticType statistic, float value) {
        return [=](Wizard& arena) { arena.numbers.SetStatisticValue(statistic, value); };
    };
    // Takes all charges away but turns the simplified controls on. The attack must then succeed
    // with a charge of 0, where the row above it fails with 0.9.
    const auto simplify = [](Wizard& arena) {
        arena.shared.useSimplifiedControls = true;
        arena.numbers.SetStatisticValue(StatisticType::ATTACK_CHARGE, 0);
    };
    const struct {
        const char* name;
        // Runs on a fresh Wizard, so a row changes one thing and inherits nothing from the row
        // before it.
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
        // Asked before the use, so that the answer and the actual attempt are compared on the same
        // state.
        EXPECT_EQ(arena.numbers.CanUseAbility(expected.ability), expected.result);
        EXPECT_EQ(arena.Mana(), mana) << "asking is free";
        EXPECT_EQ(arena.numbers.UseAbilityIfPossible(expected.ability, true, false), expected.result);
        if (expected.result == Result::SUCCESS) {
            // A success must leave a trace, be it a cooldown or a spent charge. Otherwise the same
            // ability could be used again within the same moment.
            EXPECT_NE(arena.numbers.CanUseAbility(expected.ability), Result::SUCCESS) << "not twice at once";
        } else {
            // A refused attempt must not cost mana either.
            EXPECT_EQ(arena.Mana(), mana);
        }
    }
}

TEST(AbilityUseTest, OnlyTheLivingActAndAreActedOn) {
    const StatusEffectInformation healing{.effectType = StatusEffectType::HEALING, .amountPerTick = 1, .ticksLeft = 1};
    Wizard arena;
    using enum PlayerState;
    // Both sides of the comparisons below are booleans, so each state but ALIVE has to refuse the
    // wall as well as the healing. CanUseAbility spends nothing, which lets one arena serve all
    // five states.
    for (const PlayerState state : {ALIVE, SPAWNING, WAITING_RESPAWN, FOLLOW_PLAYER, DEAD}) {
        arena.player.sharedPlayer->playerState = state;
        EXPECT_EQ(arena.numbers.CanUseAbility(WALL) == Result::SUCCESS, state == ALIVE) << static_cast<int>(state);
        EXPECT_EQ(arena.numbers.AddStatusEffect(healing), state == ALIVE) << static_cast<int>(state);
    }
    // A creature is not bound by the states of a player, so it passes both checks without being
    // given one.
    SharedAbilityHandler& creature = *arena.Put(ObjectType::RAT, {3, 0}).numbers;
    EXPECT_EQ(creature.CanUseAbility(WALL), Result::SUCCESS) << "has no such states";
    EXPECT_TRUE(creature.AddStatusEffect(healing));
}

TEST(AbilityUseTest, CooldownsAndChargesComeBackInTime) {
    Wizard arena;
    for (int shot = 0; shot < 3; ++shot) {
        ASSERT_EQ(arena.numbers.UseAbilityIfPossible(ATTACK, true, false), Result::SUCCESS);
        // Only the cooldown timer runs here. The charges do not refill meanwhile, and three shots
        // use them up.
        arena.numbers.UpdateStatistics(0.5F, {.cooldown = true});
        // The cooldown ends between 0.5 and 0.61 seconds, so it still runs here. After the third
        // shot both obstacles hold, and NOTENOUGH shows that missing charges are reported ahead of
        // the cooldown.
        EXPECT_EQ(arena.numbers.CanUseAbility(ATTACK), shot < 2 ? Result::COOLDOWN : Result::NOTENOUGH);
        arena.numbers.UpdateStatistics(0.11F, {.cooldown = true});
    }
    // Now only the refill runs. Half a second gives less than a whole charge, and the second half
    // completes it.
    arena.numbers.UpdateStatistics(0.5F, {.manaRegen = true});
    EXPECT_EQ(arena.numbers.CanUseAbility(ATTACK), Result::NOTENOUGH);
    arena.numbers.UpdateStatistics(0.5F, {.manaRegen = true});
    EXPECT_EQ(arena.numbers.CanUseAbility(ATTACK), Result::SUCCESS);
    arena.numbers.UpdateStatistics(60, {.manaRegen = true});
    // A whole minute refills no more than the three charges that the fighter began with.
    EXPECT_EQ(arena.numbers.GetStatisticValue(StatisticType::ATTACK_CHARGE), 3);
}

TEST(AbilityUseTest, APotionIsGoneAfterItsLastUse) {
    Wizard arena;
    // The arguments are the level, 1, and the number of uses, 2.
    arena.numbers.AddAbilityToCurrentAbilities(HEALTH_POTION, 1, 2);
    for (const int left : {1, 0}) {
        EXPECT_EQ(arena.numbers.UseAbilityIfPossible(HEALTH_POTION, true, false), Result::SUCCESS);
        EXPECT_EQ(arena.numbers.GetUsesRemainingForAbility(HEALTH_POTION), left);
        // Without this, the second drink could be refused for its cooldown and not for a lack of
        // uses.
        arena.numbers.ResetCooldowns();
    }
    EXPECT_FALSE(arena.numbers.DoesHaveAbility(HEALTH_POTION, 0));
}

TEST(AbilityUseTest, WhoAsksAgainWhileDrinkingDoesNotBeginAnew) {
    // This test needs a potion that takes time to drink, and the casting time must be longer than
    // the 0.3 seconds that pass below.
    Side arena(GameConfiguration());
    SharedAbilityHandler& numbers = *arena.Fighter(1, {0, 0}).numbers;
    numbers.AddAbilityToCurrentAbilities(HEALTH_POTION, 1, 2);
    const auto left = [&numbers] { return numbers.GetStatisticValue(StatisticType::CASTING_TIME_REMAINING); };
    EXPECT_EQ(numbers.UseAbilityIfPossible(HEALTH_POTION, true, false), Result::SUCCESS);
    const float whole = left();
    numbers.UpdateStatistics(0.3F, {.statusTimers = true});
    // The repeated request is answered with SUCCESS, but the remaining time goes on from where it
    // was. A client that sends its request twice therefore loses nothing.
    EXPECT_EQ(numbers.UseAbilityIfPossible(HEALTH_POTION, true, false), Result::SUCCESS);
    EXPECT_FLOAT_EQ(left(), whole - 0.3F);
    // Only after the cast is cancelled does another use start with the whole time again.
    numbers.CancelCastingAbility();
    numbers.UseAbilityIfPossible(HEALTH_POTION, true, false);
    EXPECT_EQ(left(), whole);
}

TEST(AbilityUseTest, WhatIsFoundTwiceGrowsStronger) {
    struct Case {
        const char* name;
        AbilityType ability;
        int heldLevel;  // 0: not held
        int foundLevel;
        // Counts the held ability too, if there is one. The better one with 3 thus gets two others
        // beside it, and three abilities fill the hands.
        int numOthers;
        bool isTaken;
        // Levels add up: 1 held and 3 found make 4, even with full hands, as no new place is
        // needed. At the maximum of 5 nothing is taken. What is not held answers level 1.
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
        arena.shared.gameData->maxInBattleUpgradeLevel = 5;
        if (expected.heldLevel > 0) {
            arena.numbers.AddAbilityToCurrentAbilities(expected.ability, expected.heldLevel, 0);
        }
        const AbilityType others[]{TURRET, SPIKE_TRAP, MARK};
        // For a held ability and no others the bound is -1, so the loop does not run.
        for (int i = 0; i < expected.numOthers - (expected.heldLevel > 0 ? 1 : 0); ++i)
            arena.numbers.AddAbilityToCurrentAbilities(others[i], 1, 0);
        EXPECT_EQ(arena.numbers.CheckOrAddAbilityToCurrentAbilities(expected.ability, expected.foundLevel, 0, true),
                  expected.isTaken);
        EXPECT_EQ(arena.numbers.GetMetaLevelForAbility(expected.ability), expected.level);
    }
}

TEST(AbilityUseTest, ANewLevelKeepsTheWounds) {
    Wizard arena;
    arena.numbers.SetStatisticValue(StatisticType::HEALTH, 500);
    arena.numbers.ChangeCurrentMetaLevel(3);
    // The rise from level 1 to 3 adds 80 health to the 500 that were left and does not heal the
    // rest. The way back down takes nothing away.
    EXPECT_FLOAT_EQ(arena.Health(), 580);
    EXPECT_EQ(arena.numbers.GetMetaLevelForAbility(ATTACK), 3);
    arena.numbers.ChangeCurrentMetaLevel(1);
    EXPECT_FLOAT_EQ(arena.Health(), 580);

    // Base level, the best effect and the orbs add up.
    arena.numbers.SetStatisticValue(StatisticType::POWER_ORBS, 1);
    arena.numbers.AddStatusEffect({.effectType = StatusEffectType::LEVEL_UP, .amountPerTick = 2, .ticksLeft = 2});
    // Base level 1, one orb and an effect of 2 make 4. The effect lasts two ticks, so after two
    // half seconds only 1 + 1 is left.
    EXPECT_EQ(arena.numbers.GetCurrentMetaLevel(), 4);
    arena.numbers.HalfSecondUpdate();
    arena.numbers.HalfSecondUpdate();
    EXPECT_EQ(arena.numbers.GetCurrentMetaLevel(), 2);
}

// --- Status effects ------------------------------------------------------------------------------------------------

TEST(StatusEffectTest, PoisonAndHealingCountByTheHalfSecond) {
    const StatusEffectInformation poison{
        .effectType = StatusEffectType::POISON, .amountPerTick = 30, .ticksLeft = 2, .sourceType = BULLET_ARROW_POISON};
    // Differs from the first poison only in its source. That is enough for both to count, while
    // the same source twice counts once.
    StatusEffectInformation otherPoison = poison;
    otherPoison.sourceType = POISON_TRAP;
    const StatusEffectInformation healing{
        .effectType = StatusEffectType::HEALING, .amountPerTick = 20, .ticksLeft = 3, .sourceId = 1};
    const struct {
        const char* name;
        // In the last row the first half second counts the poison alone, 500 - 30 = 470. The
        // second counts both, 470 - 30 + 20 = 460, and the third only the healing, 480. The
        // healing tick that passed without effect is not made up for.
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
        // Adding an effect that is already there is accepted too, although it changes nothing in
        // the result.
        for (const StatusEffectInformation& effect : expected.effects)
            EXPECT_TRUE(arena.numbers.AddStatusEffect(effect));
        for (const float health : expected.health) {
            arena.numbers.HalfSecondUpdate();
            EXPECT_FLOAT_EQ(arena.Health(), health);
        }
    }
}

TEST(StatusEffectTest, SlownessDoesNotAddUpButBurdensDo) {
    const struct {
        // Among slowness and poison only the stronger counts: 0.5 and 0.4 give 0.4, not 0.2.
        // Burdens multiply: slowness while charging is 0.5 * 0.85 = 0.425, and blocking in
        // disguise is 0.75 * 0.85 = 0.6375. A stun overrides them all with 0.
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
        // Set below the 0.5 of slowness, so that the row with both can tell which of them wins.
        arena.shared.gameData->poisonSpeedMultiplier = 0.4F;
        for (const StatisticType burden : expected.burdens)
            arena.numbers.SetStatisticValue(burden, 2);
        if (expected.isStunned) arena.numbers.AddStatusEffect({.effectType = StatusEffectType::STUN, .ticksLeft = 1});
        EXPECT_FLOAT_EQ(arena.numbers.GetStatusSpeedMultiplier(), expected.speed);
    }
}

}  // namespace
}  // namespace zandrel
