/*
 * Tests the physics manager through a whole match side instead of a bare world: dashes, shots, ids
 * of bodies and walking along walls. The fixture enters the field first, then the tests put
 * objects there and call the manager on their bodies. Failures the manager reports are checked
 * through the side's log as well as through the resulting positions.
 */
#include <cmath>
#include <gtest/gtest.h>
#include <limits>

#include "Side.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "rules/physics/TestWorld.h"

namespace zandrel {
namespace {

struct PhysicsManagerTest : testing::Test, Side {
    PhysicsManagerTest() { EnterField(); }

    KessamarManager& Physics() { return *shared.kessamarManager; }

    /// What a shot of player 1 hits within two seconds, if anything; it spares the shooter.
    KessBody* HitOf(KessVec2 from, KessVec2 to, int shooter = 1) {
        KessBody& bullet = *Put(ObjectType::BULLET_FIRE, from, 1).body;
        bullet.SetLinearVelocity((to - from) * 10);
        for (int step = 0; step < 40; ++step) {
            if (KessBody* hit = Physics().StepBulletDual(bullet, shooter)) return hit;
        }
        return nullptr;
    }
};

TEST_F(PhysicsManagerTest, ADashEndsAtTheFirstObstacle) {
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
    KessBody& dasher = *Fighter(1, {}).body;
    for (const auto& [name, obstacle, to, end] : cases) {
        SideObject& thing = Put(obstacle, {3, 0});
        // The check expects the dasher to be at the end of the dash already. If something blocks
        // the way, it returns true and moves the body back.
        dasher.Set(to, 0);
        EXPECT_EQ(Physics().DashCollisionCheck(dasher, {}, to), !(end == to)) << name;
        // The wall leaves the dasher at 2.2, which is 0.8 from its centre and closer than the 0.89
        // that the test with the row of walls demands after walking.
        ExpectNear(dasher.Position(), end, name);
        Remove(thing);
    }
}

TEST_F(PhysicsManagerTest, AShotFliesPastItsShooterAndHitsTheNext) {
    const SideObject& shooter = Fighter(1, {0, 0});
    const SideObject& victim = Fighter(2, {4, 0});
    EXPECT_EQ(HitOf({-1, 0}, {5, 0}), victim.GetKessBody());
    EXPECT_EQ(HitOf({-1, 0}, {5, 0}, 99), shooter.GetKessBody()) << "without a shooter it spares nobody";
}

TEST_F(PhysicsManagerTest, AnObjectWhoseIdIsTakenGetsNoBody) {
    const SideObject& first = Put(ObjectType::RAT, {3, 0});
    SideObject second(shared, {.serverObjectID = first.creation.serverObjectID, .objectType = ObjectType::RAT});
    EXPECT_FALSE(second.body);
    EXPECT_TRUE(log.Contains("AddDynamicCircleToWorld trying to add circle with ID"));

    // The refused object gets a body by a direct call, under the id it shares with the first.
    // Removing the first one's body must not take the second out of the lookup.
    second.body = Physics().AddStaticSquareToWorld({5, 0}, 0, second);
    Physics().RemoveBody(first.GetKessBody());
    EXPECT_EQ(Physics().GetBodyByServerID(first.GetServerID()), second.GetKessBody()) << "each removes its own";
}

TEST_F(PhysicsManagerTest, WallsInARowNeverShakeWhoeverWalksOrStandsThere) {
    const struct {
        const char* name;
        KessVec2 start;
        KessVec2 velocity;
        bool slides = false;
    } cases[] = {
        {"walks against the seam", {0.5F, 1.5F}, {0, -1.9F}}, {"runs against the seam", {0.5F, 1.5F}, {0, -7.5F}},
        {"slides along the row", {-2, 1.2F}, {1, -1}, true},  {"stands in a wall that has just risen", {0.1F, 0}, {}},
        {"walks on in it", {0.1F, 0}, {1.9F, 0}, true},       {"stands between two of them", {0.5F, 0.1F}, {}},
    };
    // Together they cover x from -1.5 to 2.5, with seams at -0.5, 0.5 and 1.5.
    for (const float x : {-1.0F, 0.0F, 1.0F, 2.0F})
        Put(ObjectType::WALL, {x, 0});
    KessBody& walker = *Fighter(1, {}).body;
    for (const auto& [name, start, velocity, slides] : cases) {
        walker.Set(start, 0);
        // The first twelve steps let the walker settle, for instance out of a wall it starts in.
        // Only then must it hold still, or slide evenly. Walking on from 0.1 at 0.095 a step, it
        // is at about 2.38 after all 24, still beside the row.
        for (int step = 0; step < 12; ++step)
            Physics().StepPhysicsUsingVelocity(walker, velocity, true);
        for (int step = 0; step < 12; ++step) {
            const KessVec2 before = walker.Position();
            const KessVec2 after = Physics().StepPhysicsUsingVelocity(walker, velocity, true);
            // Either side of the row will do, hence the absolute value.
            EXPECT_GE(std::abs(after.y), 0.89F) << name << ": is beside the wall";
            EXPECT_NEAR(after.y, before.y, 0.01F) << name;
            EXPECT_NEAR(after.x, before.x + (slides ? velocity.x * KessWorld::DELTA_TIME : 0), 0.01F) << name;
        }
    }
}

TEST_F(PhysicsManagerTest, ASpeedThatIsNoNumberMovesNothing) {
    KessBody& walker = *Fighter(1, {2, 3}).body;
    const KessVec2 speed{std::numeric_limits<float>::quiet_NaN(), 1};
    // The returned position must be the old one in both coordinates, although the y part of the
    // speed is a valid number.
    EXPECT_EQ(Physics().StepPhysicsUsingVelocity(walker, speed, true), (KessVec2{2, 3}));
    EXPECT_TRUE(log.Contains("KessamarManager StepPhysicsUsingVelocity ot: Wizard"));
}

}  // namespace
}  // namespace zandrel
