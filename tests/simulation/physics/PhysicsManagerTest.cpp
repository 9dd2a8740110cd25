/*
 * Drives the physics manager through a small duel and checks dashes, shots, the lookup of bodies
 * by server ID and the refusal of a speed that is not a number. The tests place fighters or
 * obstacles, call the manager directly on their bodies, and read back a position, a returned body
 * or a line in the log.
 */
#include <gtest/gtest.h>
#include <limits>

#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "rules/physics/TestWorld.h"
#include "simulation/Duel.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

struct PhysicsManagerTest : testing::Test, Duel {
    using Duel::Run;

    KessamarManager& Physics() { return *match->sharedGameManager->kessamarManager; }

    /// What a shot of player 1 hits within two seconds, if anything; it spares the shooter.
    KessBody* HitOf(KessVec2 from, KessVec2 to, int shooter = 1) {
        // Forty steps fill the two seconds, so one step stands for 50 ms.
        const ZandrelObject& bullet = Shoot(ObjectType::BULLET_FIRE, 1, from, to);
        for (int step = 0; step < 40; ++step) {
            if (KessBody* hit = Physics().StepBulletDual(*bullet.physics->body, shooter)) return hit;
        }
        return nullptr;
    }
};

TEST_F(PhysicsManagerTest, ADashEndsAtTheFirstObstacle) {
    // The obstacle stands at x = 3, so a dash that ends at 2.2 stops 0.8 short of its centre.
    const struct {
        const char* name;
        ObjectType obstacle;
        KessVec2 to;
        KessVec2 end;
    } cases[] = {
        {"into a wall, a little", ObjectType::WALL, {5, 0}, {2.2F, 0}},
        {"past a wall", ObjectType::WALL, {0, 5}, {0, 5}},
        {"through a turret", ObjectType::TURRET, {5, 0}, {5, 0}},
    };
    KessBody& dasher = *Fighter(1, {}).physics->body;
    for (const auto& [name, obstacle, to, end] : cases) {
        ZandrelObject& thing = Put(obstacle, {3, 0});
        // The dasher already stands at its goal when the check runs, so a blocked dash has to pull
        // it back.
        dasher.Set(to, 0);
        EXPECT_EQ(Physics().DashCollisionCheck(dasher, {}, to), !(end == to)) << name;
        ExpectNear(dasher.Position(), end, name);
        // Without this the next case would meet two obstacles in one place.
        Remove(thing);
    }
}

TEST_F(PhysicsManagerTest, AShotFliesPastItsShooterAndHitsTheNext) {
    const ZandrelObject& shooter = Fighter(1, {0, 0});
    const ZandrelObject& victim = Fighter(2, {4, 0});
    EXPECT_EQ(HitOf({-1, 0}, {5, 0}), victim.physics->body);
    // No fighter has the ID 99, so the shot from x = -1 stops at the first body on its way, at x =
    // 0.
    EXPECT_EQ(HitOf({-1, 0}, {5, 0}, 99), shooter.physics->body) << "without a shooter it spares nobody";
    EXPECT_EQ(HitOf({1, 0}, {1, 0}), victim.physics->body) << "without a direction it flies to the right";
}

TEST_F(PhysicsManagerTest, AnObjectWhoseIdIsTakenGetsNoBody) {
    ZandrelObject& first = Put(ObjectType::RAT, {3, 0});
    ZandrelObject& second = Put(ObjectType::RAT, {5, 0});
    // The body goes before the ID changes; from here on the shared ID stands for the first rat's
    // body alone.
    second.physics->RemoveBody();
    second.serverObjectID = first.serverObjectID;
    const std::size_t count = Physics().Count();
    second.physics->AddRoundBody({5, 0}, 0, 0.5F, -1, 0);
    EXPECT_EQ(second.physics->body, nullptr);
    EXPECT_EQ(Physics().Count(), count);
    EXPECT_TRUE(log.Contains("AddDynamicCircleToWorld trying to add circle with ID"));

    second.physics->AddSquareBody({5, 0}, 0);
    // Removal by ID alone could take the other rat's entry.
    first.physics->RemoveBody();
    EXPECT_EQ(Physics().GetBodyByServerID(second.serverObjectID), second.physics->body) << "each removes its own";
}

TEST_F(PhysicsManagerTest, ASpeedThatIsNoNumberMovesNothing) {
    KessBody& walker = *Fighter(1, {2, 3}).physics->body;
    // NaN fails ordinary limit comparisons. One bad component voids the whole step: y stays 3
    // although its speed of 1 is valid.
    const KessVec2 speed{std::numeric_limits<float>::quiet_NaN(), 1};
    EXPECT_EQ(Physics().StepPhysicsUsingVelocity(walker, speed, true), (KessVec2{2, 3}));
    EXPECT_TRUE(log.Contains("KessamarManager StepPhysicsUsingVelocity ot: Wizard"));
}

}  // namespace
}  // namespace zandrel
