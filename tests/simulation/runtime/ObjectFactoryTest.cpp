/*
 * Checks what the object manager makes of a request: children and components, owner and team, the
 * limits of the map, dropped items and loot. Each test works on a started arena and reads the
 * finished objects back, by the returned pointer or by listing all of a type. CreateObject answers
 * a refusal with null, whereas the call for buildable objects throws.
 */
#include <gtest/gtest.h>
#include <set>

#include "ObjectData.pb.h"

#include "rules/abilities/SharedAbilityHandler.h"
#include "simulation/Arena.h"
#include "simulation/objects/ServerDroppedItemBuildableComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

// The base class is constructed before the reference is bound, so the match already exists when
// its object manager is taken.
struct Factory : Arena {
    explicit Factory(const ::Configuration::Configuration& configuration = SmallConfiguration())
        : Arena(configuration), objects(*match->objectManager) {
        Start(PrivateRoom());
        log.Clear();
    }
    ServerObjectManager& objects;
};

TEST(ObjectFactoryTest, AnObjectBringsItsChildrenAlong) {
    ::Configuration::Configuration configuration = SmallConfiguration();
    ::ObjectData::ObjectData& wall = DefinitionOf(configuration, ObjectType::WALL);
    // A child type that is listed twice means two children, in contrast to the doubled component
    // below, which must stay single.
    wall.add_childobjecttypes(ObjectType::ROCK);
    wall.add_childobjecttypes(ObjectType::ROCK);
    *wall.add_components() = wall.components(0);
    Factory factory(configuration);
    const ZandrelObject* object = factory.objects.CreateObject(ObjectType::WALL, 0, 20005, {3, 2}, 1);
    ASSERT_TRUE(object);
    ASSERT_EQ(object->GetChildren().size(), 2U);
    // The set drops duplicates, so a size of 3 at the end proves that the parent and both children
    // have different ids.
    std::set<std::uint16_t> ids{object->serverObjectID};
    for (const ZandrelObject* child : object->GetChildren()) {
        ids.insert(child->serverObjectID);
        EXPECT_EQ(child->parent, object);
        EXPECT_EQ(child->teamID, 20005);
        // A child has an id, yet the match does not find it under that id. It is reached through
        // its parent.
        EXPECT_FALSE(factory.match->GetServerObject(child->serverObjectID));
    }
    EXPECT_EQ(ids.size(), 3U);

    int numBodies = 0;
    for (const auto& component : object->GetComponents())
        numBodies += dynamic_cast<const PhysicsComponent*>(component.get()) ? 1 : 0;
    EXPECT_EQ(numBodies, 1) << "a component that is listed twice is one component";
}

TEST(ObjectFactoryTest, NothingIsBuiltOutsideTheMap) {
    Factory factory;
    CreateObjectEvent event;
    event.objectType = ObjectType::WALL;
    event.xStartPosition = 500;
    EXPECT_FALSE(factory.objects.CreateObject(event));
    EXPECT_TRUE(factory.log.Contains("WARN CreateObject, trying to create an object outside the boundary. type:Wall"));
    EXPECT_THROW(factory.objects.CreateServerBuildableObject(event), std::runtime_error);
    // The flag lifts the check of the boundary and nothing else: the portal below is still
    // refused, because there is no pool for its type.
    event.isFromMapTemplate = true;
    EXPECT_TRUE(factory.objects.CreateObject(event)) << "the map itself may";
    event.objectType = ObjectType::PORTAL;
    EXPECT_FALSE(factory.objects.CreateObject(event));
    EXPECT_TRUE(factory.log.Contains("WARN CreateObject objectType: Portal not in allPools"));
}

TEST(ObjectFactoryTest, WhatAPlayerBuildsIsItsOwnAndItsTeams) {
    Factory factory;
    const PlayerComponent& player = factory.JoinAt({0, 0}, 1);
    // The request names owner 1 but passes 0 as the team, so the wall has to take its team from
    // the player.
    const ZandrelObject* wall = factory.objects.CreateObject(ObjectType::WALL, 1, 0, {3, 0}, 4);
    ASSERT_TRUE(wall);
    EXPECT_EQ(wall->networkHandler->ownerID, 1);
    EXPECT_EQ(wall->teamID, player.gameObject->teamID);
    EXPECT_EQ(wall->networkHandler->GetMetaLevel(), 4);
    EXPECT_EQ(player.GetNumberOfOwnedObjectsByType(ObjectType::WALL), 1);
}

TEST(ObjectFactoryTest, DroppedItemsKeepTheUsesThatAreLeft) {
    // A remaining count of 0 means that nothing was used up, so the item starts with the full
    // number of its kind: 2 for the potion, and no limit for the wall. A count of 1 is kept as it
    // is.
    const struct {
        const char* name;
        MetaID item;
        int usesRemaining;
        float uses;  // -1: without limit
    } cases[] = {
        {"used once", MetaID::ABILITY_HEALTH_POTION, 1, 1},
        {"unused", MetaID::ABILITY_HEALTH_POTION, 0, 2},
        {"used for ever", MetaID::ABILITY_WALL, 0, -1},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Factory factory;
        factory.objects.CreateDroppedItem(expected.item, {2, 2}, {1, 0.5F}, 3, expected.usesRemaining, 9);
        const std::vector<ZandrelObject*> items = factory.All(ObjectType::DROPPED_ITEM);
        ASSERT_EQ(items.size(), 1U);
        // The item comes to lie at the sum of the place and the offset: (2, 2) and (1, 0.5) give
        // (3, 2.5).
        EXPECT_EQ(items[0]->transform.position, KessVec2(3, 2.5F));
        EXPECT_FLOAT_EQ(items[0]->networkHandler->sharedAbilityHandler->GetStatisticValueIfExists(
                            StatisticType::USES_REMAINING, -1),
                        expected.uses);
        EXPECT_EQ(items[0]->GetComponent<ServerDroppedItemBuildableComponent>()->lastDroppedBy, 9);
    }
}

TEST(ObjectFactoryTest, LootScattersAndNoneFallsWhileTheStateChanges) {
    Factory factory;
    const std::vector<StatisticValue> gold{{StatisticType::GOLD, 2}};
    factory.objects.CreateCopiesOfLoot(gold, {4, 4}, 3);
    // Three different pairs in the set prove that no two copies lie on the same spot. Each copy
    // carries the full 2 gold, not a share of it.
    std::set<std::pair<float, float>> places;
    for (const ZandrelObject* loot : factory.All(ObjectType::LOOT)) {
        const KessVec2 place = loot->transform.position;
        places.emplace(place.x, place.y);
        EXPECT_LT(KessVec2::Distance(place, {4, 4}), 2);
        EXPECT_FLOAT_EQ(loot->networkHandler->sharedAbilityHandler->GetStatisticValueIfExists(StatisticType::GOLD, 0),
                        2);
    }
    EXPECT_EQ(places.size(), 3U);
    // While this flag is set both calls must create nothing, so the three pieces from before
    // remain the only loot.
    factory.match->changingState = true;
    factory.objects.CreateLoot(gold, {4, 4});
    factory.objects.CreateDroppedItem(MetaID::ABILITY_WALL, {4, 4}, {}, 1, 0);
    factory.match->changingState = false;
    EXPECT_EQ(factory.All(ObjectType::LOOT).size(), 3U);
    EXPECT_TRUE(factory.All(ObjectType::DROPPED_ITEM).empty());
}

}  // namespace
}  // namespace zandrel
