/*
 * Pins down what a single hit does, from the arithmetic of damage and healing to who may be hit,
 * how explosions fade and who is credited with a kill. Most tests are tables: a row describes the
 * situation, and a new match is built for it so that no health, effect or score carries over. A
 * Hit goes through Strike, whose result tells whether the victim was a valid target, and the
 * effect is then read from health, match results or received events. Explosions go to the damage
 * manager directly, with several victims in one match.
 */
#include <functional>
#include <gtest/gtest.h>

#include "protocol/events/PlayerKilledEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Duel.h"
#include "simulation/combat/ServerDamageManager.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

// Ten ticks are left so that the effect is still there when the strike follows at once.
StatusEffectInformation Effect(StatusEffectType type, float amount = 1) {
    return {.effectType = type, .amountPerTick = amount, .ticksLeft = 10};
}

// Level, room, attacker's bonuses and armour multiply, and the shield is subtracted last. Each
// level above the first adds 4 percent in these rows, so level 3 makes 108 of 100. For
// "everything" that gives 108 * 2 * 1.5 * 0.75 = 243, which leaves 757 of 1000.
TEST(DamageTest, LevelsBonusesAndArmourCountTogether) {
    struct Case {
        const char* name;
        float change;
        float health;  // afterwards, of 1000
        int level = 1;
        // Zero stands for a room without a special rule, not for a room without damage: the plain
        // hit still takes its full 100.
        float roomMultiplier = 0;
        float berserk = 0;
        float bonus = 0;
        float reduction = 0;
        float shield = 0;
    };
    // Berserk and bonus are added before they multiply: 1 + 0.5 + 0.3 makes 180, where one after
    // the other would make 195. The order of armour and shield shows as well: 100 * 0.75 - 30 = 45
    // leaves 955, while the shield first would leave 947.5.
    for (const Case& expected : std::initializer_list<Case>{
             {"a plain hit", -100, 900},
             {"a strong attacker", -100, 892, 3},
             {"a room with double damage", -100, 800, 1, 2},
             {"a berserk", -100, 850, 1, 0, 0.5F},
             {"a bonus", -100, 870, 1, 0, 0, 0.3F},
             {"berserk and bonus add up", -100, 820, 1, 0, 0.5F, 0.3F},
             {"armour", -100, 925, 1, 0, 0, 0, 0.25F},
             {"everything", -100, 757, 3, 2, 0.5F, 0, 0.25F},
             {"a shield that breaks", -100, 930, 1, 0, 0, 0, 0, 30},
             {"a shield that holds", -100, 1000, 1, 0, 0, 0, 0, 150},
             {"armour before the shield", -100, 955, 1, 0, 0, 0, 0.25F, 30},
             {"more than there is", -5000, 0},
         }) {
        SCOPED_TRACE(expected.name);
        Duel arena;
        ZandrelObject& attacker = arena.Fighter(1, {0, 0});
        ZandrelObject& victim = arena.Fighter(2, {1, 0});
        arena.match->sharedGameManager->roomProperties.damageMultiplier = expected.roomMultiplier;
        // The size of the berserk bonus is taken from the game data. The effect on the attacker
        // merely switches it on, and its own amount of 1 plays no part.
        arena.match->sharedGameManager->gameData->berserkDamageBonus = expected.berserk;
        if (expected.berserk > 0) Duel::NumbersOf(attacker).AddStatusEffect(Effect(StatusEffectType::BERSERK));
        Duel::NumbersOf(attacker).SetStatisticValue(StatisticType::DAMAGE_BONUS, expected.bonus);
        // Added in every row; with an amount of 0 it takes nothing off.
        Duel::NumbersOf(victim).AddStatusEffect(Effect(StatusEffectType::DAMAGE_REDUCTION, expected.reduction));
        Duel::NumbersOf(victim).SetStatisticValue(StatisticType::SHIELD, expected.shield);
        // True as well when the shield swallows the whole hit: the result speaks of a valid
        // target, not of lost health.
        EXPECT_TRUE(arena.Strike(victim, {.attacker = attacker.physics->body,
                                          .ownerID = 1,
                                          .changeInHealth = expected.change,
                                          .metaLevel = expected.level}));
        EXPECT_NEAR(Duel::HealthOf(victim), expected.health, 0.01);
    }
}

// The same hit carries damage and healing, and the team decides which applies. A friend gets the
// 30 and none of the 100. Disguise makes it 30 * 1.5 = 45, poison makes it nothing, and full
// health cuts it short.
TEST(DamageTest, HealingStopsAtFullHealthAndAtPoison) {
    struct Case {
        const char* name;
        float health;
        float healed;
        StatusEffectType effect = StatusEffectType::UNINITIALIZED;
        float disguise = 0;
    };
    for (const Case& expected : std::initializer_list<Case>{
             {"a wounded friend", 500, 30},
             {"one who misses little", 990, 10},
             {"a poisoned one", 500, 0, StatusEffectType::POISON},
             {"a disguised one", 500, 45, StatusEffectType::UNINITIALIZED, 5},
         }) {
        SCOPED_TRACE(expected.name);
        Duel arena(SmallConfiguration(), 2);
        ZandrelObject& healer = arena.Fighter(1, {0, 0});
        ZandrelObject& friendly = arena.Fighter(2, {1, 0});
        // Without a shared team the strike would hurt instead of heal, and the rows below would
        // mean nothing.
        ASSERT_EQ(healer.teamID, friendly.teamID);
        SharedAbilityHandler& numbers = Duel::NumbersOf(friendly);
        numbers.SetStatisticValue(StatisticType::HEALTH, expected.health);
        numbers.SetStatisticValue(StatisticType::DISGUISE_TIME_REMAINING, expected.disguise);
        numbers.AddStatusEffect(Effect(expected.effect));
        // A poisoned friend still counts as struck, though no health arrives.
        EXPECT_TRUE(arena.Strike(
            friendly,
            {.attacker = healer.physics->body, .ownerID = 1, .changeInHealth = -100, .healFriendlyAmount = 30}));
        EXPECT_FLOAT_EQ(Duel::HealthOf(friendly), expected.health + expected.healed);
        const PlayerMatchResult& result = healer.player->sharedPlayerComponent->sharedPlayerData.playerMatchResult;
        // The credit is what was really gained: for a friend at 990 it is 10, not the 30 on offer.
        EXPECT_FLOAT_EQ(result.healAmount, expected.healed);
        EXPECT_EQ(result.damageDone, 0);
    }
}

/// Players 1 and 2 are a team; 1 strikes. Everything of theirs stands around.
struct Battlefield : Duel {
    Battlefield() : Duel(WithBarrel(), 2) {
        attacker = &Fighter(1, {0, 0});
        Fighter(2, {2, 0});
        Fighter(3, {4, 0});
    }
    static ::Configuration::Configuration WithBarrel() {
        auto configuration = SmallConfiguration();
        AddObject(configuration, R"({"objectType": "EXPLODING_BARREL", "isBuilt": true, "isOnGameGrid": true,
            "isDamageable": true, "isMeleeDamageable": true, "shouldUpdateStatistics": true,
            "stats": [{"type": "HEALTH", "value": 100}, {"type": "DAMAGE", "value": 10},
                      {"type": "AOE_RADIUS", "value": 1}, {"type": "COUNTING_DOWN", "value": 0}],
            "components": [{"physicsComponent": {"squareBody": {}}}, {"objectNetworkComponent": {}},
                           {"explodingBarrelComponent": {}}]})");
        return configuration;
    }
    // Reads the attacker's body at the time of the call, so the attacker must exist by then. A
    // blow takes 10.
    Hit Blow() const { return {.attacker = attacker->physics->body, .ownerID = 1, .changeInHealth = -10}; }

    ZandrelObject* attacker = nullptr;
};

// Being a friend protects players, turrets and creatures, but not walls and barrels. An owner of 0
// means that the object belongs to nobody.
TEST(DamageTest, FriendsAreSparedButForWallsAndBarrels) {
    using Make = std::function<ZandrelObject&(Battlefield&)>;
    // Returns a maker instead of an object, because the table is written before there is an arena
    // to put anything in. The inner lambda copies type and owner, which are gone once put has
    // returned. Its return type is spelled out, since a deduced one would drop the reference and
    // copy the object.
    const auto put = [](ObjectType type, int owner) {
        return [=](Battlefield& arena) -> ZandrelObject& { return arena.Put(type, {6, 6}, owner); };
    };
    const struct {
        const char* name;
        Make victim;
        bool isHit;
    } cases[] = {
        {"itself", [](Battlefield& arena) -> ZandrelObject& { return arena.Player(1); }, false},
        {"its teammate", [](Battlefield& arena) -> ZandrelObject& { return arena.Player(2); }, false},
        {"an opponent", [](Battlefield& arena) -> ZandrelObject& { return arena.Player(3); }, true},
        {"a dead opponent",
         [](Battlefield& arena) -> ZandrelObject& {
             arena.Player(3).player->sharedPlayerComponent->playerState = PlayerState::WAITING_RESPAWN;
             return arena.Player(3);
         },
         false},
        {"its own turret", put(ObjectType::TURRET, 1), false},
        {"its teammate's turret", put(ObjectType::TURRET, 2), false},
        {"an opponent's turret", put(ObjectType::TURRET, 3), true},
        {"its teammate's creature", put(ObjectType::RAT, 2), false},
        {"an opponent's creature", put(ObjectType::RAT, 3), true},
        {"a wild creature", put(ObjectType::RAT, 0), true},
        {"its own wall", put(ObjectType::WALL, 1), true},
        {"its teammate's wall", put(ObjectType::WALL, 2), true},
        {"its own barrel", put(ObjectType::EXPLODING_BARREL, 1), true},
        {"a chest", put(ObjectType::INGAME_CHEST_COMMON, 0), true},
        {"a tree", put(ObjectType::TREE, 0), false},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Battlefield arena;
        ZandrelObject& victim = expected.victim(arena);
        arena.Run(3);  // creatures have appeared
        // Read after the wait, so that the difference is the work of the strike alone.
        const float before = Duel::HealthOf(victim);
        EXPECT_EQ(arena.Strike(victim, arena.Blow()), expected.isHit);
        EXPECT_FLOAT_EQ(Duel::HealthOf(victim), expected.isHit ? before - 10 : before);
    }
}

TEST(DamageTest, ExplosionsFadeTowardsTheirEdge) {
    Duel arena;
    ZandrelObject& source = arena.Fighter(1, {0, 0});
    // Damage is whole up to a distance of 1, then falls faster the farther out: 9.375 less at 2,
    // and another 15.625 less at 3. The victim at 4.5 stands outside the radius of 4.
    const struct {
        int id;
        float distance;
        float damage;
    } cases[] = {{2, 0.5F, 100}, {3, 1, 100}, {4, 2, 90.625F}, {5, 3, 75}, {6, 4.5F, 0}};
    for (const auto& expected : cases)
        arena.Fighter(expected.id, {expected.distance, 0});
    arena.match->damageManager->PerformAOEDamageOnObjectsInRange(
        *source.physics, {.radius = 4, .baseDamage = 100, .ownerID = 1, .teamID = source.teamID, .slowEffectTime = 2});
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.distance);
        const ZandrelObject& victim = *arena.match->GetPlayerComponent(expected.id)->gameObject;
        EXPECT_FLOAT_EQ(Duel::HealthOf(victim), 1000 - expected.damage);
        // The slowing doesn't fade as the damage does: whoever is hit drops to half speed, and
        // whoever is out of range keeps full speed.
        EXPECT_EQ(Duel::NumbersOf(victim).GetStatusSpeedMultiplier(), expected.damage > 0 ? 0.5F : 1);
    }
    // The source stands at the very centre and still takes nothing.
    EXPECT_EQ(Duel::HealthOf(source), 1000);
}

// The victim is player 1, and player 3 is the possible killer. The event, the kill count, the
// score and the record of used abilities have to agree on who it was.
TEST(DamageTest, AKillBelongsToThePersonBehindIt) {
    const struct {
        const char* name;
        int striker;        // 0: nobody
        ObjectType weapon;  // of the striker; UNINITIALIZED: bare hands
        int killer;
        int kills;
        int score;
    } cases[] = {
        {"an opponent", 3, ObjectType::UNINITIALIZED, 3, 1, 1},
        {"an opponent's turret", 3, ObjectType::TURRET, 3, 1, 1},
        {"the poison", 0, ObjectType::UNINITIALIZED, 0, 0, 0},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Battlefield arena;
        ZandrelObject& victim = arena.Player(1);
        // Needs opponentsOnly off, as the poison row has no attacker whose team could be compared.
        // The damage is far above the victim's health, so one hit is enough.
        Hit hit{.changeInHealth = -5000, .opponentsOnly = false, .sourceAbility = AbilityType::BULLET_FIRE};
        if (expected.weapon != ObjectType::UNINITIALIZED) {
            const ZandrelObject& weapon = arena.Put(expected.weapon, {6, 6}, expected.striker);
            hit.attacker = weapon.physics->body;
            // The hit names the turret as its owner. The expected killer is still 3, so the owner
            // has to be traced from the turret to its player.
            hit.ownerID = weapon.serverObjectID;
        } else if (expected.striker != 0) {
            hit.attacker = arena.Player(expected.striker).physics->body;
            hit.ownerID = static_cast<std::uint16_t>(expected.striker);
        }
        EXPECT_TRUE(arena.Strike(victim, hit));
        EXPECT_EQ(victim.player->sharedPlayerComponent->playerState, PlayerState::WAITING_RESPAWN);
        // The same hit again must be refused; otherwise the kill and the score below would be
        // counted twice.
        EXPECT_FALSE(arena.Strike(victim, hit)) << "nobody dies twice";
        arena.Run(0.2);
        // Read from the teammate, who is neither victim nor killer, to show that others are told
        // too.
        const auto told = arena.Received<PlayerKilledEvent>(2);
        ASSERT_EQ(told.size(), 1U);
        EXPECT_EQ(told[0].serverObjectID, 1);
        EXPECT_EQ(told[0].killerObjectID, expected.killer);
        EXPECT_EQ(told[0].weaponAbilityType, AbilityType::BULLET_FIRE);
        // Looks at player 3 in the poison row as well, where nothing may be credited.
        PlayerComponent& killer = *arena.match->GetPlayerComponent(3);
        EXPECT_EQ(killer.numKills, expected.kills);
        EXPECT_EQ(arena.match->sharedGameManager->sharedLeaderBoardManager->GetScore(3).score, expected.score);
        const auto& used = killer.sharedPlayerComponent->sharedPlayerData.playerMatchResult.abilitiesUsed;
        EXPECT_EQ(used.contains(AbilityType::BULLET_FIRE), expected.kills > 0);
    }
}

TEST(DamageTest, MercyLeavesOneHealth) {
    Duel arena;
    ZandrelObject& victim = arena.Fighter(1, {0, 0});
    // With shouldKill off the loss stops at 1 health, so the victim stays alive however large the
    // hit.
    EXPECT_TRUE(arena.Strike(victim, {.changeInHealth = -5000, .opponentsOnly = false, .shouldKill = false}));
    EXPECT_EQ(Duel::HealthOf(victim), 1);
    EXPECT_EQ(victim.player->sharedPlayerComponent->playerState, PlayerState::ALIVE);
}

}  // namespace
}  // namespace zandrel
