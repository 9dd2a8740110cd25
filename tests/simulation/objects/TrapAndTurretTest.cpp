/*
 * Checks what traps, turrets, barrels, totems and shields do to friends and enemies. The Field
 * fixture has an owner with a mate on one side and two opponents on the other, and the tests put a
 * thing in the middle, move fighters to it and let time pass. Effects are read from health,
 * statistics and the number of objects left. The shield tests use a plain duel, because there the
 * protection comes from a fighter and not from a thing on the ground.
 */
#include <gtest/gtest.h>

#include "GameContent.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/CreateObjectEvent.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/Duel.h"
#include "simulation/combat/ServerDamageManager.h"
#include "simulation/objects/ServerTotemBuildableComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

using enum ::ObjectType::ObjectType;

constexpr int OWNER = 1;

/// Somebody's things in the middle, a friend and an enemy at some distance.
struct Field : Duel {
    // Teams of two fill in the order of arrival, so 1 and 2 belong together and 3 and 4 are their
    // opponents. Number 4 stands far off at (9, 9).
    explicit Field(const ::Configuration::Configuration& configuration = GameConfiguration()) : Duel(configuration, 2) {
        owner = &Fighter(OWNER, {-6, 0}, WARRIOR);
        mate = &Fighter(2, {-6, 2}, WARRIOR);
        enemy = &Fighter(3, {9, 0}, WARRIOR);
        Fighter(4, {9, 9});
    }
    /// Over the middle, one after the other.
    bool IsHurtByWalking(ZandrelObject& walker) {
        const float before = HealthOf(walker);
        walker.physics->SetTransform({0, 1.5F}, 0);
        Walk(walker.serverObjectID, {0, -2}, 15);
        Run(3);
        const bool isSlowed = NumbersOf(walker).GetStatisticValueIfExists(StatisticType::SLOW_TIME_REMAINING, 0) > 0;
        return HealthOf(walker) < before || isSlowed;
    }
    ZandrelObject* owner;
    ZandrelObject* mate;
    ZandrelObject* enemy;
};

TEST(TrapAndTurretTest, EachHarmsEnemiesAndSparesFriends) {
    for (const ObjectType type :
         {SPIKE_TRAP, POISON_TRAP, SLOW_TRAP, PUSH_TRAP, HIDDEN_MINE, POISON_CLOUD, TURRET, RETRACTABLE_TURRET}) {
        SCOPED_TRACE(NameOf(type));
        Field arena;
        arena.Put(type, {0, 0}, OWNER);
        // The cloud must not wait, as it would fade before anybody crosses it.
        if (type != POISON_CLOUD) arena.Run(4);  // a mine has to be armed
        const float ownHealth = arena.HealthOf(*arena.owner);
        EXPECT_FALSE(arena.IsHurtByWalking(*arena.mate));
        if (type == POISON_CLOUD) arena.Put(type, {0, 0}, OWNER);  // the first one is gone with the wind
        EXPECT_TRUE(arena.IsHurtByWalking(*arena.enemy));
        // The owner stands apart all the time and must not lose health to their own thing.
        EXPECT_EQ(arena.HealthOf(*arena.owner), ownHealth);
    }
}

TEST(TrapAndTurretTest, ATrapHidesAgainAndWearsOut) {
    Field arena;
    ZandrelObject& trap = arena.Put(SPIKE_TRAP, {0, 0}, OWNER);
    const auto isVisible = [&] { return arena.NumbersOf(trap).GetStatisticValue(StatisticType::TRAP_VISIBLE) > 0; };
    // Taken from the trap itself, so the test follows the configured number.
    const auto hits = static_cast<int>(arena.NumbersOf(trap).GetStatisticValue(StatisticType::TRAP_HITS_REMAINING));
    ASSERT_GT(hits, 0);
    for (int hit = 1; hit <= hits; ++hit) {
        ASSERT_EQ(arena.All(SPIKE_TRAP).size(), 1U) << "after " << hit - 1 << " of " << hits << " hits";
        EXPECT_FALSE(isVisible());
        // Refilled every round, or the enemy could die before the trap is worn out.
        arena.NumbersOf(*arena.enemy).SetStatisticValue(StatisticType::HEALTH, 1000);
        EXPECT_TRUE(arena.IsHurtByWalking(*arena.enemy));
        // The enemy leaves and the trap gets 4 seconds to hide, which the next round checks before
        // stepping on it again. With 3 hits, the trap must be there before each of the three and
        // gone after the last.
        arena.enemy->physics->SetTransform({9, 0}, 0);
        arena.Run(4);
    }
    EXPECT_TRUE(arena.All(SPIKE_TRAP).empty());
}

TEST(TrapAndTurretTest, APushTrapPushesAwayFromWhoBuiltIt) {
    const struct {
        KessVec2 side;
        RotationEnum rotation;
    } cases[] = {{{1, 0}, RotationEnum::ZERO}, {{-1, 1}, RotationEnum::PI_3_4}, {{0, -1}, RotationEnum::MINUS_PI_1_2}};
    for (const auto& expected : cases) {
        Field arena;
        // The ability has to be in the owner's hands before the client's event can use it.
        arena.NumbersOf(*arena.owner).AddAbilityToCurrentAbilities(AbilityType::PUSH_TRAP, 1, 0);
        // The owner stands at (-6, 0), so the side (-1, 1) puts the trap at (-7, 1).
        const KessVec2 place = arena.PlaceOf(*arena.owner) + expected.side;
        arena.Send(OWNER, {UseAbilityEvent{.abilityType = AbilityType::PUSH_TRAP,
                                           .xStartPosition = place.x,
                                           .yStartPosition = place.y,
                                           .xDestination = place.x,
                                           .yDestination = place.y}});
        ASSERT_EQ(arena.All(PUSH_TRAP).size(), 1U);
        EXPECT_EQ(arena.All(PUSH_TRAP).front()->creationEvent->rotation, expected.rotation);
    }
}

TEST(TrapAndTurretTest, ARetractedTurretIsOutOfReach) {
    Field arena;
    ZandrelObject& turret = arena.Put(RETRACTABLE_TURRET, {0, 0}, OWNER);
    arena.Run(2);
    const float health = arena.HealthOf(turret);
    EXPECT_FALSE(arena.NumbersOf(turret).GetStatisticValue(StatisticType::TRAP_ACTIVE) > 0);
    // Three units away is near enough to bring the turret out, and only then does the enemy step
    // up and strike.
    arena.enemy->physics->SetTransform({3, 0}, 0);
    arena.Run(1);
    EXPECT_TRUE(arena.NumbersOf(turret).GetStatisticValue(StatisticType::TRAP_ACTIVE) > 0) << "it has come out";
    arena.enemy->physics->SetTransform({1, 0}, 0);
    arena.Use(3, AbilityType::WARRIOR_MELEE, {0, 0});
    arena.Run(0.5);
    EXPECT_LT(arena.HealthOf(turret), health);
}

TEST(TrapAndTurretTest, ACopyUnderAnotherNameFallsAfterAsManyBlows) {
    ::Configuration::Configuration configuration = GameConfiguration();
    // Gives ROGUE_MELEE the data of the turret, so that the object type is all that differs.
    AddLike(configuration, TURRET, ROGUE_MELEE);
    const auto countBlows = [&configuration](ObjectType type) {
        Field arena(configuration);
        ZandrelObject& turret = arena.Put(type, {0, 0}, OWNER);
        int blows = 0;
        // Each call counts in a field of its own. The limit of 100 ends the loop if the turret
        // never falls.
        for (; !arena.All(type).empty() && blows < 100; ++blows) {
            arena.Strike(turret, {.attacker = arena.enemy->physics->body, .ownerID = 3, .changeInHealth = -100});
            arena.Run(0.1);
        }
        return blows;
    };
    // More than one blow is needed to make the comparison below mean something, since a turret
    // with too little health would fall at once under either name.
    EXPECT_GT(countBlows(TURRET), 1);
    EXPECT_EQ(countBlows(ROGUE_MELEE), countBlows(TURRET));
}

TEST(TrapAndTurretTest, BarrelsSetEachOtherOff) {
    Field arena;
    ZandrelObject& first = arena.Put(EXPLODING_BARREL, {0, 0});
    arena.Put(EXPLODING_BARREL, {1, 0});
    arena.Put(EXPLODING_BARREL, {2, 0});
    const float before = arena.HealthOf(*arena.enemy);
    // Next to the third barrel and 2.8 from the first, which is the only one struck.
    arena.enemy->physics->SetTransform({2.8F, 0}, 0);
    arena.Strike(first, {.attacker = arena.enemy->physics->body, .ownerID = 3, .changeInHealth = -9999});
    arena.Run(1);
    // A barrel without health does not vanish at once; all three are still there after a second
    // and gone after six.
    EXPECT_EQ(arena.All(EXPLODING_BARREL).size(), 3U) << "they count down first";
    arena.Run(5);
    EXPECT_TRUE(arena.All(EXPLODING_BARREL).empty());
    EXPECT_LT(arena.HealthOf(*arena.enemy), before);
}

TEST(TrapAndTurretTest, ATotemHealsItsSideAndFades) {
    Field arena;
    const ZandrelObject& totem = arena.Put(HEALING_TOTEM, {0, 0}, OWNER);
    const float fullHealth = arena.HealthOf(totem);
    for (ZandrelObject* one : {arena.mate, arena.enemy}) {
        // Mate and enemy are equally far from the totem, so only their side can make the
        // difference. Both start at 300 to leave room for healing.
        one->physics->SetTransform({one == arena.mate ? -1.0F : 1.0F, 0}, 0);
        arena.NumbersOf(*one).SetStatisticValue(StatisticType::HEALTH, 300);
    }
    arena.Run(3);
    EXPECT_GT(arena.HealthOf(*arena.mate), 300);
    EXPECT_EQ(arena.HealthOf(*arena.enemy), 300);
    const auto healed = [](const ZandrelObject& player) {
        return player.player->sharedPlayerComponent->sharedPlayerData.playerMatchResult.healAmount;
    };
    // What the mate gained is credited to the owner, who stands too far away to be healed as well.
    EXPECT_FLOAT_EQ(healed(*arena.owner), arena.HealthOf(*arena.mate) - 300) << "for the result of who put it there";
    EXPECT_EQ(healed(*arena.mate), 0);
    // Nobody has struck the totem: it loses health by itself until it is gone.
    EXPECT_LT(arena.HealthOf(totem), fullHealth);
    arena.Run(60);
    EXPECT_TRUE(arena.All(HEALING_TOTEM).empty());
}

TEST(TrapAndTurretTest, AShieldProtectsEveryFriendWithoutAPause) {
    Duel arena(GameConfiguration(), 3);
    arena.Fighter(2, {0, 0}, ObjectType::SHIELD_MAIDEN);
    const ZandrelObject* friends[] = {&arena.Fighter(1, {1, 0}), &arena.Fighter(3, {-1, 0})};
    arena.Run(0.1);
    arena.Use(2, AbilityType::SHIELD_MELEE, {1, 0}, AbilityAction::CHARGE);
    for (int step = 0; step < 80; ++step) {
        arena.Walk(2, {0, 0});  // her clock goes with her commands
        arena.Run(0.05);
        // The first 2 seconds are left for the shield to take effect. From then on every step of
        // 0.05 seconds is checked, so protection that runs out briefly before it is renewed fails
        // the test.
        if (step < 40) continue;
        for (const ZandrelObject* one : friends) {
            EXPECT_GT(arena.NumbersOf(*one).GetMaxStatusEffectValueFor(StatusEffectType::DAMAGE_REDUCTION), 0)
                << one->serverObjectID << " after " << step << " steps";
        }
    }
}

TEST(TrapAndTurretTest, AShieldProtectsNobodyAfterTheDeathOfWhoHeldIt) {
    Duel arena(GameConfiguration(), 2);
    ZandrelObject& maiden = arena.Fighter(1, {0, 0}, ObjectType::SHIELD_MAIDEN);
    arena.Fighter(2, {1, 0});
    arena.Run(0.1);
    arena.Use(1, AbilityType::SHIELD_MELEE, {1, 0}, AbilityAction::CHARGE);
    arena.Run(0.6);
    // The shield is a totem component on the maiden herself. It has to be there first, or its
    // absence after her death would prove nothing.
    ASSERT_TRUE(maiden.GetComponent<ServerTotemBuildableComponent>());
    arena.match->KillPlayer(*maiden.player, nullptr, true, AbilityType::UNINITIALIZED);
    arena.Run(0.6);
    EXPECT_FALSE(maiden.GetComponent<ServerTotemBuildableComponent>());
}

}  // namespace
}  // namespace zandrel
