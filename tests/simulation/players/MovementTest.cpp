/*
 * Sends movement commands to the server as a client would and checks how far they carry a player.
 * Each command is worth one step of 0.05 seconds, and the server limits its speed, the number per
 * update and the total time the commands may claim against its own clock. Later tests build on the
 * same steps for pushes, for a rogue's dash attack and for diggers, who pass under walls. Run
 * moves the server's clock, while Walk hands in commands, so the balance between the two decides
 * what is accepted.
 */
#include <cmath>
#include <gtest/gtest.h>
#include <limits>

#include "protocol/events/ApplyVelocityEvent.h"
#include "protocol/events/PlayerCommandEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/PhysicsMaskBits.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Duel.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

// Stands for a velocity that is not a number, which a client may send.
constexpr float NOTHING = std::numeric_limits<float>::quiet_NaN();

// At 3 units a second one command moves 0.15 and ten move 1.5. Commands beyond the tenth in an
// update are not walked but are reported by a flag. A speed of 30 is cut to 3.6, so two steps give
// 0.36, and with the dash energy at -20 to 1, which gives 0.1.
TEST(MovementTest, EachCommandIsOneStep) {
    struct Case {
        const char* name;
        KessVec2 velocity;
        int commands;
        float x;  // afterwards
        MovementLimitedFlags limits = MovementLimitedFlags::None;
        float dashEnergy = 0;
        float late = 0;  // seconds
    };
    for (const Case& expected : std::initializer_list<Case>{
             {"one", {3, 0}, 1, 0.15F},
             {"as many as an update may hold", {3, 0}, 10, 1.5F},
             {"more than that", {3, 0}, 13, 1.5F, MovementLimitedFlags::MaxPlayerCommandsPerUpdateExceeded},
             {"into a wall", {3.5F, 0}, 10, 1.1F},
             {"faster than one can", {30, 0}, 2, 0.36F},
             {"faster than one can, and tired", {30, 0}, 2, 0.1F, MovementLimitedFlags::None, -20},
             {"nowhere", {NOTHING, 1}, 3, 0},
             {"at another time", {3, 0}, 3, 0, MovementLimitedFlags::None, 0, 5},
         }) {
        SCOPED_TRACE(expected.name);
        Duel arena;
        ZandrelObject& walker = arena.Fighter(1, {0, 0});
        // The speed of 3.5 marks the case with the wall. Ten free steps would lead to 1.75, but
        // the wall at 2 stops the walker at 1.1.
        if (expected.velocity.x == 3.5F) arena.Put(ObjectType::WALL, {2, 0});
        arena.Run(6);
        Duel::NumbersOf(walker).SetStatisticValue(StatisticType::DASH_TIME, expected.dashEnergy);
        // Keeps the old time for the commands and sets the server back by the given delay. With 5
        // the commands seem to come from five seconds ahead and move nobody; with 0 both times
        // agree.
        const float now = std::exchange(arena.match->serverTime, arena.match->serverTime - expected.late);
        std::vector<UpdateEvent> commands;
        for (int number = 1; number <= expected.commands; ++number) {
            PlayerCommandEvent command;
            command.index = static_cast<std::uint32_t>(number);
            command.simulationTime = now;
            command.xDirection = expected.velocity.x;
            command.yDirection = expected.velocity.y;
            commands.emplace_back(command);
        }
        arena.Send(1, std::move(commands));
        EXPECT_NEAR(Duel::PlaceOf(walker).x, expected.x, 0.01);
        // A direction that is not a number must not get into the rotation either, where it would
        // stay.
        EXPECT_TRUE(std::isfinite(walker.transform.rotation));
        // Refused commands count as consumed too, so the index reaches the last one in every case.
        EXPECT_EQ(walker.player->lastConsumedCommandIndex, static_cast<std::uint32_t>(expected.commands));
        EXPECT_EQ(walker.player->GetAndResetMovementLimitedFlags(), expected.limits);
        // Reading the flags clears them, hence the second read finds none.
        EXPECT_EQ(walker.player->GetAndResetMovementLimitedFlags(), MovementLimitedFlags::None);
    }
}

// Twelve updates of ten commands claim six seconds, while the clock has moved 0.1. That exceeds
// the five that may be taken in advance, so the next step is refused until three more seconds have
// passed.
TEST(MovementTest, NobodyLivesFasterThanTheClock) {
    Duel arena;
    ZandrelObject& walker = arena.Fighter(1, {0, 0});
    arena.Run(0.1);
    // Five seconds may be taken in advance.
    for (int update = 0; update < 12; ++update)
        arena.Walk(1, {0, 0.1F}, 10);
    EXPECT_EQ(walker.player->GetAndResetMovementLimitedFlags(),
              MovementLimitedFlags::MaxPlayerCommandTimeDifferenceExceeded);
    const KessVec2 place = Duel::PlaceOf(walker);
    arena.Walk(1, {1, 0});
    EXPECT_EQ(Duel::PlaceOf(walker), place);
    arena.Run(3);
    arena.Walk(1, {1, 0});
    EXPECT_GT(Duel::PlaceOf(walker).x, place.x) << "the clock has caught up";
}

// After a minute of silence the walker sends 600 commands, worth 30 seconds. Nine saved seconds
// and the three that follow leave 18 uncovered, more than the five allowed in advance, so the
// walker still stands.
TEST(MovementTest, SilenceSavesUpNineSecondsAtMost) {
    Duel arena;
    ZandrelObject& walker = arena.Fighter(1, {0, 0});
    arena.Run(60);
    for (int update = 0; update < 60; ++update)
        arena.Walk(1, {0, update % 2 == 0 ? 1.F : -1.F}, 10);
    const int numTaken = static_cast<int>(walker.player->lastConsumedCommandIndex);
    EXPECT_EQ(numTaken, 600) << "all are counted";
    EXPECT_EQ(walker.player->GetAndResetMovementLimitedFlags(),
              MovementLimitedFlags::MaxPlayerCommandTimeDifferenceExceeded);
    arena.Run(3);
    const KessVec2 place = Duel::PlaceOf(walker);
    arena.Walk(1, {1, 0});
    EXPECT_EQ(Duel::PlaceOf(walker), place) << "what was refused is paid for, too";
}

// A client adds a push to its next commands, once it has heard of it.
TEST(MovementTest, WhoIsPushedDoesNotDash) {
    struct Case {
        const char* name;
        KessVec2 push;
        float seconds;
        KessVec2 wish;
        int numCommands;  // which carry the push
        KessVec2 way;     // afterwards
        float energy;
    };
    for (const Case& expected : std::initializer_list<Case>{
             {"standing", {10, 0}, 0.2F, {}, 4, {2, 0}, 50},
             {"walking along", {10, 0}, 0.2F, {3, 0}, 4, {2.6F, 0}, 50},
             {"walking across", {0, 10}, 0.1F, {3, 0}, 2, {0.3F, 1}, 50},
             {"dashing meanwhile", {0, 10}, 0.1F, {4.5F, 0}, 2, {0.36F, 1}, 46},
             {"longer than it lasts", {10, 0}, 0.1F, {}, 10, {2.76F, 0}, 36},
         }) {
        SCOPED_TRACE(expected.name);
        Duel arena;
        ZandrelObject& victim = arena.Fighter(1, {0, 0});
        arena.match->sharedGameManager->gameData->isDashPrototypeEnabled = false;  // whoever is fast dashes
        Duel::NumbersOf(victim).SetStatisticValue(StatisticType::DASH_TIME, 50);
        arena.Run(0.2);
        // The server only announces the push and leaves the victim where it is; the movement comes
        // with the client's commands.
        victim.player->HandlePushOverTime(expected.push, expected.seconds);
        arena.Run(0.2);
        EXPECT_EQ(Duel::PlaceOf(victim), KessVec2{}) << "its client has the say";
        ASSERT_EQ(arena.Received<ApplyVelocityEvent>(1).size(), 1U);
        // Plays the client's part by adding the push to the wished velocity.
        arena.Walk(1, expected.wish + expected.push, expected.numCommands);
        EXPECT_NEAR(Duel::PlaceOf(victim).x, expected.way.x, 0.01);
        EXPECT_NEAR(Duel::PlaceOf(victim).y, expected.way.y, 0.01);
        EXPECT_NEAR(Duel::NumbersOf(victim).GetStatisticValue(StatisticType::DASH_TIME), expected.energy, 0.5);
    }
}

// The use of the ability hurts nobody yet; the steps of the dash do. Each victim loses 110 once,
// although several steps pass within reach of it; a second hit would leave 780.
TEST(MovementTest, ARogueStrikesEachOnItsWayOnce) {
    auto configuration = SmallConfiguration();
    DefinitionOf(configuration, AbilityType::ROGUE_DASH_ATTACK)
        .mutable_useeffects(0)
        ->mutable_dashattack()
        ->set_aoeradius(0.8F);
    Duel arena(configuration);
    ZandrelObject& rogue = arena.Fighter(1, {0, 0}, ObjectType::ROGUE);
    const ZandrelObject& onTheWay = arena.Fighter(2, {1, 0.3F});
    const ZandrelObject& atTheEnd = arena.Fighter(3, {3.2F, 0});
    const ZandrelObject& behind = arena.Fighter(4, {-1.5F, 0});
    arena.Run(0.1);
    arena.Use(1, AbilityType::ROGUE_DASH_ATTACK, {1, 0});
    EXPECT_EQ(Duel::HealthOf(onTheWay), 1000);
    arena.Walk(1, {9, 0}, 4);
    EXPECT_GT(Duel::PlaceOf(rogue).x, 1);
    EXPECT_EQ(Duel::HealthOf(onTheWay), 890);
    EXPECT_EQ(Duel::HealthOf(atTheEnd), 890);
    EXPECT_EQ(Duel::HealthOf(behind), 1000);
}

// Dashing takes the digger below, where the wall does not stop it. When it stands still it comes
// up, and is then put beside the wall instead of inside it.
TEST(MovementTest, ADiggerComesUpBesideWhatStandsAbove) {
    auto configuration = SmallConfiguration();
    AddLike(configuration, ObjectType::WIZARD, ObjectType::DIGGER).add_abilities(AbilityType::DASH);
    Duel arena(configuration);
    ZandrelObject& digger = arena.Fighter(1, {0, 0}, ObjectType::DIGGER);
    arena.Put(ObjectType::WALL, {1, 0});
    arena.Run(0.1);
    // Reads 0 if the digger does not have the statistic.
    const auto isDigging = [&] { return Duel::NumbersOf(digger).GetStatisticValueIfExists(StatisticType::DIGGING, 0); };
    Duel::NumbersOf(digger).SetStatisticValue(StatisticType::DASH_TIME, 50);
    arena.Walk(1, {5, 0}, 7);
    EXPECT_EQ(isDigging(), 1);
    EXPECT_NEAR(Duel::PlaceOf(digger).x, 1, 0.3) << "under the wall";
    arena.Walk(1, {0, 0}, 2);
    EXPECT_EQ(isDigging(), 0);
    const KessVec2 place = Duel::PlaceOf(digger);
    // The wall is a square around (1, 0) that reaches 0.5 to each side, so the larger of the two
    // axis distances tells whether the place is outside it.
    EXPECT_GT(std::max(std::abs(place.x - 1), std::abs(place.y)), 0.5F);
}

// Its statistics begin anew with each life and each match, and so must its body.
TEST(MovementTest, ADiggerWhoseLifeEndsBelowIsFlesh) {
    auto configuration = SmallConfiguration();
    AddLike(configuration, ObjectType::WIZARD, ObjectType::DIGGER).add_abilities(AbilityType::DASH);
    Duel arena(configuration);
    ZandrelObject& digger = arena.Fighter(1, {0, 0}, ObjectType::DIGGER);
    arena.Run(0.1);
    digger.player->StartDigging();
    arena.ChangeTo(NetworkGameMode::HOLD_THE_GOLD);
    arena.Land(1, {0, 0});
    EXPECT_TRUE(digger.physics->GetFlag(PhysicsMaskBits::MELEE_DAMAGEABLE));
    EXPECT_FALSE(digger.physics->GetFlag(PhysicsMaskBits::BULLET_PASS_THROUGH));
    arena.Put(ObjectType::WALL, {2, 0});
    arena.Run(0.2);
    // Ten steps would lead to 1.5, so staying below 1.2 shows that the wall at 2 is solid again.
    arena.Walk(1, {3, 0}, 10);
    EXPECT_LT(Duel::PlaceOf(digger).x, 1.2F);
}

}  // namespace
}  // namespace zandrel
