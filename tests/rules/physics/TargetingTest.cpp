/*
 * Tests how attackers choose targets: by range, tall grass, decoy priority and the order of chain
 * lightning, and how wide a target appears. The fixture extends the small configuration with a
 * decoy, barracks and a wraith, then enters the field. Tests put objects there and ask the shared
 * game manager, mostly through Nearest, which fixes the opponent filter and leaves range and decoy
 * priority open.
 */
#include <gtest/gtest.h>

#include "ObjectData.pb.h"

#include "Side.h"
#include "rules/configuration/TerrainType.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/KessMath.h"
#include "rules/physics/KessamarManager.h"

namespace zandrel {
namespace {

::Configuration::Configuration WithDecoysAndBarracks() {
    ::Configuration::Configuration configuration = SmallConfiguration();
    // Each object needs a physics component, since the tests work with bodies. The wraith's
    // maxSpeed of -1 means it has no limit.
    for (const char* object : {
             R"({"objectType": "DECOY", "isDecoy": true, "isAIOpponent": true, "isDamageable": true, "components": [
                 {"physicsComponent": {"squareBody": {}}}, {"objectNetworkComponent": {}}]})",
             R"({"objectType": "BARRACKS", "isGenerator": true, "isAIOpponent": true, "components": [
                 {"physicsComponent": {"squareBody": {}}}, {"objectNetworkComponent": {}}]})",
             R"({"objectType": "WRAITH", "isAI": true, "components": [
                 {"physicsComponent": {"roundBody": {"radius": 0.3, "maxSpeed": -1}}},
                 {"objectNetworkComponent": {}}]})",
         }) {
        AddObject(configuration, object);
    }
    return configuration;
}

struct TargetingTest : testing::Test, Side {
    // The configuration goes to the base class, so the added types are known before the field is
    // entered.
    TargetingTest() : Side(WithDecoysAndBarracks()) { EnterField(); }

    const KessBody* Nearest(const SideObject& attacker, float range, DecoyPriority priority = DecoyPriority::NEUTRAL) {
        return shared.FindNearestOpponentToPositionInRange(attacker, range, &KessamarManager::OpponentBodyFilterDual,
                                                           std::nullopt, priority);
    }
};

TEST_F(TargetingTest, TheNearestOpponentMustBeCloserThanTheRange) {
    const SideObject& attacker = Fighter(1, {0, 0});
    Put(ObjectType::BARRACKS, {1, 0});  // nobody's
    Put(ObjectType::RAT, {0, 8});
    const KessBody* opponent = Fighter(2, {5, 0}).GetKessBody();
    // The opponent is exactly 5 away, centre to centre, and a range of 5 does not reach it. The
    // barracks are nearer, but without an owner they are no target even though they are marked as
    // an AI opponent.
    EXPECT_EQ(Nearest(attacker, 5), nullptr);
    EXPECT_EQ(Nearest(attacker, 5.1F), opponent);
}

TEST_F(TargetingTest, TallGrassHidesFromAfar) {
    const SideObject& attacker = Fighter(1, {0, 0});
    const SideObject& wraith = Put(ObjectType::WRAITH, {0, 0}, 1);
    const SideObject& hidden = Fighter(2, {4, 0});
    // Grass covers both places where the hidden fighter will stand, so the last check cannot
    // succeed just because he has left it.
    for (int x = 3; x <= 4; ++x)
        shared.gridManager->terrainGrid.Set({static_cast<float>(x), 0},
                                            static_cast<std::uint16_t>(TerrainType::TALL_GRASS));
    const auto setSeen = [&](float seconds) {
        hidden.numbers->SetStatisticValue(StatisticType::VISIBLE_RECENTLY_TIMER, seconds);
    };
    setSeen(0);
    EXPECT_EQ(Nearest(attacker, 9), nullptr);
    // The wraith stands where the attacker stands and also belongs to player 1, yet the grass does
    // not hide the fighter from it.
    EXPECT_EQ(Nearest(wraith, 9), hidden.GetKessBody());
    setSeen(0.5F);
    EXPECT_EQ(Nearest(attacker, 9), hidden.GetKessBody());
    // The timer must be back at 0 before the move. Otherwise it would reveal the fighter by
    // itself, and the check would say nothing about the distance of 3.
    setSeen(0);
    hidden.body->Set({3, 0}, 0);
    EXPECT_EQ(Nearest(attacker, 9), hidden.GetKessBody());
}

TEST_F(TargetingTest, DecoysAreFavouredOrAvoided) {
    const SideObject& attacker = Fighter(1, {0, 0});
    KessBody* decoy = Put(ObjectType::DECOY, {4, 0}).GetKessBody();
    // Avoiding is strict: with nothing but a decoy in range the answer is no target at all.
    EXPECT_EQ(Nearest(attacker, 9, DecoyPriority::AVOID), nullptr);
    const KessBody* opponent = Fighter(2, {0, 3}).GetKessBody();
    EXPECT_EQ(Nearest(attacker, 9), opponent);
    EXPECT_EQ(Nearest(attacker, 9, DecoyPriority::AVOID), opponent);
    for (const float x : {-4.0F, 4.0F}) {
        decoy->Set({x, 0}, 0);
        // The decoy is 4 away and still beats the fighter at 3. Favour does not stretch the range,
        // so at 3.5 the fighter is chosen again.
        EXPECT_EQ(Nearest(attacker, 9, DecoyPriority::FAVOR), decoy);
        EXPECT_EQ(Nearest(attacker, 3.5F, DecoyPriority::FAVOR), opponent) << "the decoy is out of reach";
    }
}

TEST_F(TargetingTest, LightningLeapsToTheLivingFirst) {
    const KessBody* owner = Fighter(1, {0, -9}).GetKessBody();
    const KessBody* rat = Put(ObjectType::RAT, {6, 0}).GetKessBody();
    const KessBody* far = Put(ObjectType::WALL, {4, 0}).GetKessBody();
    const KessBody* near = Put(ObjectType::WALL, {-2, 0}).GetKessBody();
    // The rat comes first although it is 6 away and the walls are 4 and 2 away; the walls follow
    // by distance, and a lower maximum cuts off the end. With closest at 1, nothing lies near
    // enough and a search for three stays empty, while a search for one still returns the rat.
    const struct {
        int maxTargets;
        float closest;
        std::vector<const KessBody*> targets;
    } cases[] = {
        {3, 5, {rat, near, far}},
        {2, 5, {rat, near}},
        {3, 1, {}},
        {1, 1, {rat}},
    };
    for (const auto& [maxTargets, closest, targets] : cases) {
        const std::vector<KessBody*> found = shared.GetChainLightningTargets({}, owner, 1, 0, maxTargets, closest, 8);
        // Copied into a vector of const pointers, because vectors of different element types
        // cannot be compared.
        EXPECT_EQ(std::vector<const KessBody*>(found.begin(), found.end()), targets) << maxTargets << " " << closest;
    }
}

TEST_F(TargetingTest, WhatIsNearLooksWide) {
    const KessBody& wall = *Put(ObjectType::WALL, {3, 0}).GetKessBody();
    // The second argument acts as the way to the target, not as a place to look from: its length
    // counts, and the wall's own position does not enter. The numbers fit a chord of 0.5, which at
    // distance 0.5 spans 2 * asin(0.25 / 0.5) = PI / 3 and at 10 about 0.05. A way of zero length
    // gives exactly 0.
    EXPECT_NEAR(shared.GetOpponentHitRadius(wall, {0.5F, 0}), KessMath::PI / 3, 0.0001F);
    EXPECT_NEAR(shared.GetOpponentHitRadius(wall, {0, 10}), 0.05F, 0.0001F);
    EXPECT_EQ(shared.GetOpponentHitRadius(wall, {}), 0);
}

}  // namespace
}  // namespace zandrel
