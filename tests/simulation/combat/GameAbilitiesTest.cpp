/*
 * Tries the abilities of the real game content instead of small made-up ones. The main test
 * gathers pairs of player type and ability from the configuration, builds a Stage for each pair,
 * and compares text snapshots from Describe() before and after the use. An ability passes if the
 * snapshot changes, or if it gives a damage bonus, and if the log stays empty. The other two tests
 * look closely at a bonus that is held and at the credit for healing.
 */
#include <gtest/gtest.h>
#include <set>

#include "GameContent.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/Duel.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

/// The user among a friend, an opponent and a wall of its own, all of them damaged.
struct Stage : Duel {
    // Health is lowered after the short run so that healing and repair have something to restore.
    // The log is cleared last, so that messages from the setup aren't blamed on an ability.
    explicit Stage(const ::Configuration::Configuration& configuration, ObjectType guardian)
        : Duel(configuration, 2), user(Fighter(1, {0, 0}, guardian)) {
        Fighter(2, {0, 1}, ObjectType::WIZARD);
        Fighter(3, {1, 0}, ObjectType::WIZARD);
        wall = &Put(ObjectType::WALL, {1, -1}, 1);
        Run(0.1);
        NumbersOf(*wall).SetStatisticValue(StatisticType::HEALTH, 100);
        for (const int id : {1, 2, 3})
            NumbersOf(Player(id)).SetStatisticValue(StatisticType::HEALTH, 500);
        log.Clear();
    }
    /// Whatever an ability can change, but for what its use costs.
    std::string Describe() const {
        std::string text = std::to_string(match->serverObjects.Size()) + " " +
                           std::to_string(NumbersOf(*wall).currentMetaLevel) + std::to_string(HealthOf(*wall));
        for (const int id : {1, 2, 3}) {
            const SharedAbilityHandler& numbers = NumbersOf(Player(id));
            text += " " + PlaceOf(Player(id)).ToString() + std::to_string(numbers.currentStatusEffects.size()) +
                    std::to_string(Player(id).player->sharedPlayerComponent->numDashPlayerCommandsRemainingThisAttack);
            for (const StatisticType statistic :
                 {StatisticType::HEALTH, StatisticType::SHIELD, StatisticType::CHARGING, StatisticType::BLOCKING,
                  StatisticType::DISGUISE_TIME_REMAINING, StatisticType::SLOW_TIME_REMAINING,
                  StatisticType::POISON_TIME_REMAINING, StatisticType::DASH_TIME}) {
                // A statistic that a player type lacks is written as 0, so types with different
                // statistics can share one list.
                text += " " + std::to_string(numbers.GetStatisticValueIfExists(statistic, 0));
            }
        }
        return text;
    }

    /// A client sends a command in every step, also of one who stands still.
    void Step() {
        Walk(1, {0, 0});
        Run(0.05);
    }

    ZandrelObject& user;
    ZandrelObject* wall = nullptr;
};

/// These are done by the client's other events.
bool IsNoUse(const GameData& data, AbilityType ability) {
    return ability == AbilityType::INTERACT || ability == AbilityType::UNBUILD ||
           data.IsDashVariantAbilityType(ability);
}

TEST(GameAbilitiesTest, EachDoesSomethingAndNothingIsMissingForIt) {
    const ::Configuration::Configuration configuration = GameConfiguration();
    // A set, so that an ability that is both listed and among the wizard's own is tried once.
    std::set<std::pair<ObjectType, AbilityType>> uses;
    // An entry without ability or object data yields an empty message when asked for it, so both
    // can be read without checking first. Listed abilities are tried by a wizard, the others by
    // the player type that has them.
    for (const auto& entry : configuration.configdatas()) {
        if (entry.abilitydata().listed()) uses.emplace(ObjectType::WIZARD, entry.abilitydata().abilitytype());
        if (!entry.objectdata().isplayer()) continue;
        for (const int ability : entry.objectdata().abilities())
            uses.emplace(entry.objectdata().objecttype(), static_cast<AbilityType>(ability));
    }
    // With an empty or misread configuration the loop below would pass without trying anything.
    ASSERT_GT(uses.size(), 50U);
    for (const auto& [guardian, ability] : uses) {
        SCOPED_TRACE(NameOf(guardian) + " " + NameOf(ability));
        Stage arena(configuration, guardian);
        const GameData& data = *arena.match->sharedGameManager->gameData;
        if (IsNoUse(data, ability)) continue;
        SharedAbilityHandler& numbers = Duel::NumbersOf(arena.user);
        const std::string before = arena.Describe();
        // One second of idling, 20 steps of 0.05. If the snapshot changed here, a later change
        // couldn't be put down to the ability.
        for (int step = 0; step < 20; ++step)
            arena.Step();
        ASSERT_EQ(arena.Describe(), before) << "nothing happens by itself";
        // A player type may already hold the ability from its own definition, and is then left as
        // it is.
        if (!numbers.DoesHaveAbility(ability, 0)) {
            numbers.AddAbilityToCurrentAbilities(ability, 1, data.GetNumUsesForAbility(ability));
        }
        // Buildings stand where the use begins.
        UseAbilityEvent use{.abilityType = ability, .yStartPosition = -1, .xDestination = 1, .yDestination = -1};
        // Held for 40 steps, or 2 seconds, and the holding alone has to show. The same event is
        // then sent again as the release.
        if (data.IsChargeAbility(ability) || data.IsBlockAbility(ability)) {
            use.action = AbilityAction::CHARGE;
            arena.Send(1, {use});
            for (int step = 0; step < 40; ++step)
                arena.Step();
            EXPECT_NE(arena.Describe(), before);
            use.action = AbilityAction::USE;
        }
        const bool endsShortCharge = ability == AbilityType::RAMMER_MELEE || ability == AbilityType::HOOKSHOT_MELEE;
        if (endsShortCharge) numbers.SetStatisticValue(StatisticType::CHARGING, 1);
        // Taken after CHARGING is set by hand, because Describe() contains it and the test's own
        // change would otherwise pass for an effect.
        const std::string ready = arena.Describe();
        arena.Send(1, {use});
        // The damage bonus is missing from Describe(), so abilities that work by being held are
        // recognised here.
        bool hasChanged = numbers.GetStatisticValueIfExists(StatisticType::DAMAGE_BONUS, 0) > 0;
        // Compares in every step, for up to 3 seconds, because an effect may come late or be over
        // before the end.
        for (int step = 0; step < 60 && !hasChanged; ++step) {
            hasChanged = arena.Describe() != ready;
            arena.Step();
        }
        EXPECT_TRUE(hasChanged);
        // Gives projectiles, buildings and timers time to finish, so that errors they log later
        // are caught too.
        arena.Run(3);
        EXPECT_EQ(arena.log.Text(), "");
    }
}

TEST(GameAbilitiesTest, WhatIsHeldGivesAsMuchAsItsLevelAndTakesItAlong) {
    Duel arena(GameConfiguration(), 1);
    SharedAbilityHandler& numbers = Duel::NumbersOf(arena.Fighter(1, {0, 0}, ObjectType::WIZARD));
    const auto bonus = [&] { return numbers.GetStatisticValueIfExists(StatisticType::DAMAGE_BONUS, 0); };
    numbers.AddAbilityToCurrentAbilities(AbilityType::DAMAGE_BONUS, 1, 0);
    EXPECT_NEAR(bonus(), 0.15, 1e-5);
    // The new level replaces the old bonus: 0.15 + 9 * 0.01 = 0.24. Adding it on top would give
    // 0.39, and the removal below wouldn't come back to 0.
    numbers.SetMetaLevelForAbility(AbilityType::DAMAGE_BONUS, 10);  // the account is read a moment later
    EXPECT_NEAR(bonus(), 0.24, 1e-5);
    numbers.RemoveAbilityFromCurrentAbilities(AbilityType::DAMAGE_BONUS);
    EXPECT_NEAR(bonus(), 0, 1e-5);
}

TEST(GameAbilitiesTest, WhoHealsOthersGetsTheCredit) {
    Duel arena(GameConfiguration(), 2);
    arena.Fighter(1, {0, 0}, ObjectType::SMITER);
    SharedAbilityHandler& mate = Duel::NumbersOf(arena.Fighter(2, {1, 0}, ObjectType::WIZARD));
    mate.SetStatisticValue(StatisticType::HEALTH, 300);
    arena.Run(0.1);
    arena.Use(1, AbilityType::SMITER_HEAL, {1, 0});
    arena.Run(2);
    EXPECT_GT(mate.GetStatisticValue(StatisticType::HEALTH), 300);
    const auto healed = [&](int id) {
        return arena.Player(id).player->sharedPlayerComponent->sharedPlayerData.playerMatchResult.healAmount;
    };
    // Equal only if the healer's ability is the sole source of the gained health and the credit
    // counts what arrived.
    EXPECT_EQ(healed(1), mate.GetStatisticValue(StatisticType::HEALTH) - 300);
    EXPECT_EQ(healed(2), 0);
}

}  // namespace
}  // namespace zandrel
