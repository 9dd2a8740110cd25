#include <gtest/gtest.h>

#include "Stage.h"
#include "client/objects/BuildableBehavior.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "schema/Names.h"

namespace zandrel {
namespace {

using enum ::Statistics::StatisticType;

TEST(BuildablesTest, WhatOpensOrBreaksLetsShotsPassUntilItIsWholeAgain) {
    const struct {
        ObjectType type;
        StatisticType statistic;
        float passable;
        float solid;
        bool canBeWholeAgain;
    } cases[] = {
        {ObjectType::DOOR_BLOCKER, DOOR_IS_OPEN, 1, 0, true},
        {ObjectType::INGAME_CHEST_COMMON, HEALTH, 0, 200, true},
        {ObjectType::DECORATION_BREAKABLE, HEALTH, 0, 1, false},
        {ObjectType::RETRACTABLE_TURRET, TRAP_VISIBLE, 0, 1, true},
    };
    Stage stage;
    for (const auto& each : cases) {
        SCOPED_TRACE(NameOf(each.type));
        const auto& physics = stage.Put(each.type).Get<ClientPhysicsComponent>();
        stage.Tell(each.statistic, each.solid);
        EXPECT_FALSE(physics.IsBulletPassThroughType());
        stage.Tell(each.statistic, each.passable);
        EXPECT_TRUE(physics.IsBulletPassThroughType());
        stage.Tell(each.statistic, each.solid);
        EXPECT_EQ(physics.IsBulletPassThroughType(), !each.canBeWholeAgain);
        stage.Delete();
    }
}

TEST(BuildablesTest, OnlyWhatCountedDownBlowsUpAndIsInNobodysWayMeanwhile) {
    for (const ObjectType type : {ObjectType::EXPLODING_BARREL, ObjectType::HIDDEN_MINE, ObjectType::MAIN_TOWER}) {
        SCOPED_TRACE(NameOf(type));
        Stage stage;
        int explosions = 0;
        const Subscription listening =
            stage.hub->objectManager->Exploded.Subscribe([&](Vector2, ObjectType, float) { ++explosions; });
        stage.Put(type);
        stage.Delete();
        EXPECT_FALSE(stage.IsThere());
        EXPECT_EQ(explosions, 0);

        const auto& physics = stage.Put(type).Get<ClientPhysicsComponent>();
        stage.Tell(COUNTING_DOWN, 1);
        stage.Delete();
        EXPECT_EQ(explosions, 1);
        EXPECT_FALSE(physics.body);
        stage.Run(0.6);
        EXPECT_FALSE(stage.IsThere());
    }
}

}  // namespace
}  // namespace zandrel
