/*
 * Puts one bot of a chosen character into a duel, lets the match run for some seconds and judges
 * the bot by what has changed: health, distance, abilities used or things picked up. The other
 * fighter is never given a command, so it neither walks nor strikes by itself, and a change can be
 * put down to the bot. Health doesn't regenerate in a Duel, which is why a wound or a mended wall
 * can be read from a plain comparison before and after.
 */
#include <gtest/gtest.h>

#include "GameContent.h"
#include "protocol/events/SetMapPoisonExtentsEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/map/GridManager.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Duel.h"
#include "simulation/bots/ServerPlayerAIComponent.h"
#include "simulation/combat/ServerDamageManager.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

using enum ::ObjectType::ObjectType;
using Character = ServerAIType;
using State = ServerPlayerAIComponent::AIState;

struct BotArena : Duel {
    explicit BotArena(int teamSize = 1) : Duel(GameConfiguration(), teamSize) {}

    // The default number also serves as the owner of the wall in the test about mending, so the
    // two must stay the same.
    ZandrelObject& Bot(KessVec2 position, ServerAIType character, ObjectType guardian = WARRIOR, int id = 9000) {
        return Enter({.actorNumber = id, .isServerAIPlayer = true, .serverAIType = character}, position, guardian);
    }
    // The share is taken of the present health, not of the maximum: calling it twice with 0.5
    // leaves a quarter. The tests call it once, on a fresh object.
    static void SetHealth(ZandrelObject& object, float share) {
        NumbersOf(object).SetStatisticValue(StatisticType::HEALTH, HealthOf(object) * share);
    }
    static float Gap(const ZandrelObject& a, const ZandrelObject& b) {
        return KessVec2::Distance(PlaceOf(a), PlaceOf(b));
    }
};

TEST(BotTest, EveryGuardianFindsAndHurtsItsEnemy) {
    for (const ObjectType guardian :
         {WIZARD,    ARCHER, WARRIOR, ICE_PRINCESS, NINJA,         ROGUE, AZTEC,  MECHANIC, SHAMAN, FALCONER,
          ALCHEMIST, REAPER, DIGGER,  ROCK_THROWER, SHIELD_MAIDEN, DURGA, RAMMER, HOOKSHOT, SMITER, SPINNER}) {
        SCOPED_TRACE(static_cast<int>(guardian));
        BotArena arena;
        arena.Bot({0, 0}, Character::DUMB_BOT, guardian);
        // Five walls in a column at x = 3 cut the straight line from the bot at 0 to its enemy at
        // 6, so walking or shooting straight ahead isn't enough.
        for (int y = -2; y <= 2; ++y)
            arena.Put(STRONG_WALL, {3, static_cast<float>(y)});
        const ZandrelObject& enemy = arena.Fighter(1, {6, 0}, WARRIOR);
        const float before = arena.HealthOf(enemy);
        arena.Run(15);
        EXPECT_LT(arena.HealthOf(enemy), before);
    }
}

TEST(BotTest, HoldsAnAttackThatGrowsUntilItIsWorthLettingGo) {
    using enum ::AbilityType::AbilityType;
    // Each guardian comes with its attack and the statistic that grows while the attack is held.
    const std::tuple<ObjectType, AbilityType, StatisticType> cases[] = {
        {RAMMER, RAM_CHARGE, StatisticType::CHARGING},
        {HOOKSHOT, BULLET_HOOK, StatisticType::CHARGING},
        {ROCK_THROWER, BULLET_ROCK, StatisticType::CHARGING},
        {SPINNER, SPINNER_MELEE, StatisticType::CHARGING},
        {SHIELD_MAIDEN, SHIELD_MELEE, StatisticType::BLOCKING}};
    for (const auto& [guardian, attack, stopwatch] : cases) {
        SCOPED_TRACE(static_cast<int>(guardian));
        BotArena arena;
        const ZandrelObject& bot = arena.Bot({0, 0}, Character::KAMIKAZE, guardian);
        arena.Fighter(1, {7, 0}, WARRIOR);
        float longest = 0;
        // Looks in every tenth of a second for 10 s, because the statistic drops back once the
        // attack is let go. Only the highest value is kept.
        for (int tenth = 0; tenth < 100; ++tenth) {
            arena.Run(0.1);
            longest = std::max(longest, arena.NumbersOf(bot).GetStatisticValueIfExists(stopwatch, 0));
        }
        EXPECT_GT(longest, 1.4F);
        auto& deeds = bot.player->sharedPlayerComponent->sharedPlayerData.playerMatchResult.abilitiesUsed;
        // Holding on forever would pass the check above, so the attack must also have been counted
        // as used.
        EXPECT_GT(deeds[attack].numUses, 0);
    }
}

TEST(BotTest, InARoyaleItFightsOnceTheZoneMoves) {
    BotArena arena;
    SharedGameManager& shared = *arena.match->sharedGameManager;
    MapPoisonManager& zone = *shared.mapPoisonManager;
    // The room was started in another mode. The mode is therefore changed by hand, and the zone
    // gets a grid as large as the map.
    shared.currentGameMode = NetworkGameMode::ROYALE_MODE;
    zone.ResetGrid(shared.gridManager->GetGridWidth(), shared.gridManager->GetGridHeight());
    arena.Bot({0, 0}, Character::KAMIKAZE);
    const ZandrelObject& enemy = arena.Fighter(1, {5, 0}, WARRIOR);
    const float before = arena.HealthOf(enemy);
    arena.Run(4);
    // Exactly equal: in four seconds, with the enemy five cells away, even a KAMIKAZE has done
    // nothing.
    EXPECT_EQ(arena.HealthOf(enemy), before);
    // The zone begins to change at this moment and takes 60 s, so it is still moving when the 12 s
    // below are over.
    zone.ConsumeServerToClientMapPoisonExtents(
        {.halfSizeX = 15, .halfSizeY = 15, .changeTime = arena.match->serverTime, .changeLength = 60});
    arena.Run(12);
    EXPECT_LT(arena.HealthOf(enemy), before);
}

TEST(BotTest, WhenWoundedSomeFleeAndSomeDont) {
    // The pairs enclose the share of health at which a character turns to flight: between 0.7 and
    // 0.8 for SCAREDY_CAT, between 0.35 and 0.5 for MEDIUM_RUK. The last two stay even with a
    // tenth left.
    const std::tuple<ServerAIType, float, bool> cases[] = {
        {Character::SCAREDY_CAT, 0.7F, true}, {Character::SCAREDY_CAT, 0.8F, false},
        {Character::MEDIUM_RUK, 0.35F, true}, {Character::MEDIUM_RUK, 0.5F, false},
        {Character::KAMIKAZE, 0.1F, false},   {Character::DUMB_BOT, 0.1F, false}};
    for (const auto& [character, health, flees] : cases) {
        SCOPED_TRACE(static_cast<int>(character));
        BotArena arena;
        ZandrelObject& bot = arena.Bot({0, 0}, character);
        // Wounded before the enemy arrives, so the bot never meets it in full health.
        arena.SetHealth(bot, health);
        const ZandrelObject& enemy = arena.Fighter(1, {4, 0}, WARRIOR);
        arena.Run(5);
        // They start 4 cells apart and the enemy stands still, so a gap above 5 means that the bot
        // has moved away.
        EXPECT_EQ(arena.Gap(bot, enemy) > 5, flees) << health << " " << arena.Gap(bot, enemy);
    }
}

TEST(BotTest, WhoCanFleeNoFartherRecoversWhileNobodyIsInReach) {
    BotArena arena;
    ZandrelObject& bot = arena.Bot({-20, 20}, Character::SCAREDY_CAT, SHAMAN);
    arena.Fighter(1, {-13, 20}, WARRIOR);
    arena.SetHealth(bot, 0.3F);
    arena.Run(10);
    // Recovering has begun when the cooldown has run down to 0. The fallback of 1 makes the test
    // fail, not pass, if the bot lacks the statistic.
    EXPECT_EQ(arena.NumbersOf(bot).GetStatisticValueIfExists(StatisticType::HEAL_COOLDOWN, 1), 0);
}

TEST(BotTest, RunsFromWhatIsAboutToExplode) {
    BotArena arena;
    ZandrelObject& bot = arena.Bot({0.5F, 0}, Character::KAMIKAZE);
    arena.Run(2.5);
    // The bot has had 2.5 s to wander, so the barrel is placed by where it is now, one and a half
    // cells to its right.
    ZandrelObject& barrel = arena.Put(EXPLODING_BARREL, arena.PlaceOf(bot) + KessVec2{1.5F, 0});
    const float before = arena.HealthOf(bot);
    arena.Strike(barrel, Hit{.changeInHealth = -10'000});
    arena.Run(6);
    // Without this, an unhurt bot would prove nothing: the barrel might never have gone off.
    EXPECT_TRUE(arena.All(EXPLODING_BARREL).empty());
    EXPECT_EQ(arena.HealthOf(bot), before);
}

TEST(BotTest, LeavesAnOpenChestForWhatLiesBeyond) {
    BotArena arena;
    const ZandrelObject& bot = arena.Bot({0, 0}, Character::DUMB_BOT);
    const ZandrelObject& chest = arena.Put(INGAME_CHEST_COMMON, {3, 0});
    // Lies on the same line as the chest but three times as far, so the bot has to get past the
    // chest to reach it.
    arena.match->objectManager->CreateDroppedItem(MetaID::ABILITY_TURRET, {9, 0}, {0.001F, 0}, 1, 0);
    arena.Run(12);
    // The opened chest is still an object, with no health left; a bot that kept to it would never
    // get the turret.
    EXPECT_EQ(arena.HealthOf(chest), 0);
    EXPECT_TRUE(arena.NumbersOf(bot).DoesHaveAbility(AbilityType::TURRET, 0));
}

TEST(BotTest, SmartBotsMendTheirBuildings) {
    // A KAMIKAZE mends somewhere between 0.7 and 0.8 of the health and below. A DUMB_BOT doesn't,
    // even at half.
    for (const auto& [character, health, mends] :
         {std::tuple{Character::KAMIKAZE, 0.7F, true}, std::tuple{Character::KAMIKAZE, 0.8F, false},
          std::tuple{Character::DUMB_BOT, 0.5F, false}}) {
        BotArena arena;
        for (const float along : {-2.0F, -1.0F, 0.0F, 1.0F, 2.0F}) {  // nobody can walk away
            // The four sides form a closed ring of five by five cells around the bot.
            for (const KessVec2 fence : {KessVec2{along, 2}, {along, -2}, {2, along}, {-2, along}})
                arena.Put(STRONG_WALL, fence);
        }
        arena.Bot({0, 0}, character);
        // Comes after the bot, because Put takes the team from the owner's object, which must
        // exist by then.
        ZandrelObject& wall = arena.Put(WALL, {1, 0}, 9000);
        // Put names no source ability, so the wall is marked by hand as one made with the WALL
        // ability.
        wall.networkHandler->sourceAbility = AbilityType::WALL;
        arena.SetHealth(wall, health);
        const float before = arena.HealthOf(wall);
        arena.Run(15);
        EXPECT_EQ(arena.HealthOf(wall) > before, mends) << health;
    }
}

TEST(BotTest, TheWinnerEnjoysIt) {
    BotArena arena;
    ZandrelObject& bot = arena.Bot({0, 0}, Character::KAMIKAZE);
    arena.Fighter(1, {5, 0}, WARRIOR);
    // The state is forced on it, although an enemy stands within five cells.
    bot.GetComponent<ServerPlayerAIComponent>()->ChangeAIState(State::WIN, {0, 0});
    arena.Run(5);
    // Compared exactly: the winner mustn't take a single step in 5 s.
    EXPECT_EQ(arena.PlaceOf(bot), (KessVec2{0, 0}));
}

}  // namespace
}  // namespace zandrel
