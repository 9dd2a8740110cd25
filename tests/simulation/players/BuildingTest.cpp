/*
 * Plays through building, removing, repairing and upgrading, and then through the inventory,
 * dropped items and loot. Tests send the events a client would send, or walk a player over
 * something, and then read the match: its objects, the players' abilities and statistics, the log,
 * and the events other players received. The shared yard gives player 1 the building abilities,
 * and the table tests make a new yard for each case so that no building or cost carries over.
 * Where a test reads received events, it runs the match first so that they can arrive.
 */
#include <cmath>
#include <gtest/gtest.h>

#include "protocol/events/DeleteObjectEvent.h"
#include "protocol/events/InteractWithObjectEvent.h"
#include "protocol/events/InteractionCompleteEvent.h"
#include "protocol/events/InventoryUpdateEvent.h"
#include "protocol/events/UpgradeObjectEvent.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Duel.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

using Abilities = std::vector<AbilityType>;

/// Player 1 can build walls, turrets and traps; player 2 is its friend, player 3 is not.
struct Yard : Duel {
    Yard() : Duel(SmallConfiguration(), 2) {
        // The players stand at x = 0, 3 and 6, so places near the origin are in reach of player 1.
        for (int id = 1; id <= 3; ++id)
            Fighter(id, {static_cast<float>(3 * id - 3), 0});
        // With BULLET_FIRE and INTERACT these make five abilities, which is as many as a player
        // can hold; the inventory tests rely on that.
        for (const AbilityType ability : {AbilityType::WALL, AbilityType::TURRET, AbilityType::SPIKE_TRAP})
            Numbers(1).AddAbilityToCurrentAbilities(ability, 1, 0);
        Run(0.1);
    }
    SharedAbilityHandler& Numbers(int id) const { return NumbersOf(Player(id)); }
    /// Buildings stand where the use begins.
    void Build(AbilityType ability, KessVec2 place) {
        Send(1, {UseAbilityEvent{.abilityType = ability,
                                 .xStartPosition = place.x,
                                 .yStartPosition = place.y,
                                 .xDestination = place.x,
                                 .yDestination = place.y}});
        // Lets a test build several times in a row without waiting for a cooldown.
        Numbers(1).ResetCooldowns();
    }
    // Keeps the order of the handler's list, so comparing two results checks the arrangement as
    // well as the contents.
    Abilities Held(int id) const {
        Abilities held;
        for (const AbilityInformation& ability : Numbers(id).currentAbilities)
            held.push_back(ability.abilityType);
        return held;
    }
};

TEST(BuildingTest, OnlyInReachAndOnFreeGround) {
    // Player 1 stands at the origin. A distance of exactly 2 is still in reach, 2.1 is not, and
    // (0.6, 0.4) lands on the cell (1, 0).
    const struct {
        const char* name;
        KessVec2 place;
        bool isBuilt;
    } cases[] = {
        {"beside oneself", {1, 0}, true},     {"two cells away", {0, -2}, true}, {"too far", {0, -2.1F}, false},
        {"where a rock lies", {0, 1}, false}, {"nowhere", {500, 0}, false},      {"between cells", {0.6F, 0.4F}, true},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Yard arena;
        arena.Put(ObjectType::ROCK, {0, 1});
        arena.Build(AbilityType::WALL, expected.place);
        const auto walls = arena.All(ObjectType::WALL);
        // Ends the test here if an expected wall is absent, because walls[0] is read below.
        ASSERT_EQ(walls.size(), expected.isBuilt ? 1U : 0U);
        EXPECT_EQ(arena.Player(1).player->numItemsBuilt, expected.isBuilt ? 1 : 0);
        // A refusal has to leave its line in the log, and a success must not.
        EXPECT_EQ(arena.log.Contains("Invalid build position"), !expected.isBuilt);
        if (!expected.isBuilt) continue;
        // Buildings snap to whole cells, so the place asked for is rounded on both axes: 0.6
        // becomes 1 and 0.4 becomes 0.
        EXPECT_EQ(walls[0]->transform.position, (KessVec2{std::round(expected.place.x), std::round(expected.place.y)}));
        EXPECT_EQ(walls[0]->networkHandler->ownerID, 1);
        EXPECT_EQ(walls[0]->networkHandler->teamID, arena.Player(1).teamID);
    }
}

TEST(BuildingTest, BeyondTheLimitTheOldestGoes) {
    Yard arena;
    for (const float x : {-1.0F, 0.0F, 1.0F})
        arena.Build(AbilityType::TURRET, {x, 1});
    const auto turrets = arena.All(ObjectType::TURRET);
    ASSERT_EQ(turrets.size(), 2U);
    // The sum tells which pair is left in whatever order the list comes: 0 + 1 gives 1, while
    // keeping the turret at -1 would give 0 or -1.
    EXPECT_EQ(turrets[0]->transform.position.x + turrets[1]->transform.position.x, 1) << "the first is gone";
}

TEST(BuildingTest, OneMayRemoveOnlyOnesOwn) {
    Yard arena;
    const std::uint16_t own = arena.Put(ObjectType::WALL, {0, 1}, 1).serverObjectID;
    const std::uint16_t friendly = arena.Put(ObjectType::WALL, {0, 2}, 2).serverObjectID;
    // The number 3 is the ID of player 3's fighter: a player must not be removable through this
    // event either. Being on the same team is not enough to remove a wall.
    for (const std::uint16_t id : {own, friendly, std::uint16_t{3}})
        arena.Send(1, {DeleteObjectEvent{.serverObjectID = id}});
    arena.Run(0.2);
    EXPECT_FALSE(arena.match->GetServerObject(own));
    EXPECT_TRUE(arena.match->GetServerObject(friendly));
    EXPECT_TRUE(arena.match->GetServerObject(3));
}

// A repair costs the lost share of the building price: half of 300 health is gone, so half of 3
// mana is due. With less mana the repair goes as far as it pays: 0.5 of 3 mana restores 50 health,
// from 150 to 200. Team mates may repair each other's walls, strangers may not, and a refused
// repair costs nothing.
TEST(BuildingTest, RepairsCostTheShareThatWasLost) {
    struct Case {
        const char* name;
        int owner;
        KessVec2 place;
        float mana;
        float health;     // afterwards, of 300
        float manaSpent;  // a new one costs 3
    };
    // The list names its type because a range-based for cannot deduce one from nested braces.
    for (const Case& expected : std::initializer_list<Case>{
             {"one's own", 1, {1, 0}, 30, 300, 1.5F},
             {"a friend's", 2, {1, 0}, 30, 300, 1.5F},
             {"a stranger's", 3, {1, 0}, 30, 150, 0},
             {"out of reach", 1, {0, 2.5F}, 30, 150, 0},
             {"with little mana", 1, {1, 0}, 0.5F, 200, 0.5F},
             {"without mana", 1, {1, 0}, 0, 150, 0},
         }) {
        SCOPED_TRACE(expected.name);
        Yard arena;
        ZandrelObject& wall = arena.Put(ObjectType::WALL, expected.place, expected.owner);
        // The wall was put there without using an ability, so the one whose price the repair is
        // based on has to be set by hand.
        wall.networkHandler->sourceAbility = AbilityType::WALL;
        Duel::NumbersOf(wall).SetStatisticValue(StatisticType::HEALTH, 150);
        arena.Numbers(1).SetStatisticValue(StatisticType::MANA, expected.mana);
        arena.Send(1, {InteractWithObjectEvent{.serverObjectID = wall.serverObjectID}});
        EXPECT_FLOAT_EQ(Duel::HealthOf(wall), expected.health);
        EXPECT_FLOAT_EQ(arena.Numbers(1).GetStatisticValue(StatisticType::MANA), expected.mana - expected.manaSpent);
        arena.Run(0.1);
        // Player 2 is asked, not the one who repairs, because completion is told to others too. A
        // repair that restored nothing is not announced.
        EXPECT_EQ(arena.Received<InteractionCompleteEvent>(2).size(), expected.manaSpent > 0 ? 1U : 0U);
    }
}

TEST(BuildingTest, ResourcesPayUnitByUnit) {
    Yard arena;
    GameData& data = *arena.match->sharedGameManager->gameData;
    // Switches from mana to the materials listed as the price of the ability.
    data.manaResourceOnly = false;
    // Together 14 units, so one unit of either kind is worth 300 / 14, or about 21.4 health.
    data.abilityCosts.Set(AbilityType::WALL, {{StatisticType::WOOD, 10}, {StatisticType::STONE, 4}});
    ZandrelObject& wall = arena.Put(ObjectType::WALL, {1, 0}, 1);
    wall.networkHandler->sourceAbility = AbilityType::WALL;
    Duel::NumbersOf(wall).SetStatisticValue(StatisticType::HEALTH, 100);
    arena.Numbers(1).SetStatisticValue(StatisticType::WOOD, 3);
    arena.Numbers(1).SetStatisticValue(StatisticType::STONE, 0);
    arena.Send(1, {InteractWithObjectEvent{.serverObjectID = wall.serverObjectID}});
    // Three wood restore about 64.3 health, which makes 164.3. The missing stone does not hold
    // back the wood.
    EXPECT_NEAR(Duel::HealthOf(wall), 100 + 300 * 3 / 14.0, 0.01);
    EXPECT_EQ(arena.Numbers(1).GetStatisticValue(StatisticType::WOOD), 0);
}

TEST(BuildingTest, UpgradesEndAtTheHighestLevel) {
    Yard arena;
    ZandrelObject& turret = arena.Put(ObjectType::TURRET, {1, 0}, 1);
    const auto upgrade = [&] { arena.Send(1, {UpgradeObjectEvent{.serverObjectID = turret.serverObjectID}}); };
    arena.Numbers(1).SetStatisticValue(StatisticType::GOLD, 6);
    arena.match->sharedGameManager->gameData->maxInBattleUpgradeLevel = 2;
    upgrade();
    // The mode at the start allows no upgrades. Had this attempt been paid for, the gold checked
    // below would be 2 instead of 4.
    EXPECT_EQ(turret.networkHandler->GetMetaLevel(), 1) << "not in this mode";
    arena.match->sharedGameManager->currentGameMode = NetworkGameMode::DEFENSE;
    // The first attempt lifts the turret to level 2 for 2 of the 6 gold. The second meets the
    // maximum, so the same level and the same gold are expected again.
    for (int attempt = 0; attempt < 2; ++attempt) {
        upgrade();
        EXPECT_EQ(turret.networkHandler->GetMetaLevel(), 2);
        EXPECT_EQ(arena.Numbers(1).GetStatisticValue(StatisticType::GOLD), 4) << "nobody pays for nothing";
    }
    // The price asked for here is that of going on from level 2, and there is none at the maximum.
    EXPECT_TRUE(arena.match->sharedGameManager->gameData->GetUpgradeCostsFor(ObjectType::TURRET, 2).empty());
}

// --- The inventory -------------------------------------------------------------------------------------------------

TEST(InventoryTest, TheClientArrangesItButAddsNothing) {
    using enum AbilityType;
    // The wish sets the order and decides what is kept. Entries the player does not own, or names
    // a second time, are skipped. What it owns but leaves out is dropped: in "one twice" the
    // second WALL is ignored and the absent SPIKE_TRAP falls to the ground, so one item is
    // expected.
    const struct {
        const char* name;
        Abilities wish;
        Abilities held;
        int numDropped;
    } cases[] = {
        {"another order",
         {WALL, BULLET_FIRE, INTERACT, SPIKE_TRAP, TURRET},
         {WALL, BULLET_FIRE, INTERACT, SPIKE_TRAP, TURRET},
         0},
        {"one less", {BULLET_FIRE, INTERACT, TURRET, SPIKE_TRAP}, {BULLET_FIRE, INTERACT, TURRET, SPIKE_TRAP}, 1},
        {"one that it has not",
         {BULLET_FIRE, INTERACT, WALL, TURRET, HEALTH_POTION},
         {BULLET_FIRE, INTERACT, WALL, TURRET},
         1},
        {"one twice", {BULLET_FIRE, INTERACT, WALL, WALL, TURRET}, {BULLET_FIRE, INTERACT, WALL, TURRET}, 1},
        {"more than there are",
         {BULLET_FIRE, INTERACT, WALL, TURRET, SPIKE_TRAP, SPIKE_TRAP},
         {BULLET_FIRE, INTERACT, WALL, TURRET, SPIKE_TRAP},
         0},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        Yard arena;
        InventoryUpdateEvent wish;
        for (const AbilityType ability : expected.wish)
            wish.inventoryAbilities.push_back({ability, 9, 9});  // levels and uses are not its to say
        arena.Send(1, {wish});
        EXPECT_EQ(arena.Held(1), expected.held);
        for (const AbilityInformation& ability : arena.Numbers(1).currentAbilities) {
            // The wish claimed 9 for both numbers; the server's own values must survive the
            // rearranging.
            EXPECT_EQ(ability.metaLevel, 1);
            EXPECT_EQ(ability.usesRemaining, 0);
        }
        std::size_t dropped = 0;
        // A dropped ability may appear as one of several object types, so the count runs over all
        // four.
        for (const ObjectType item : {ObjectType::DROPPED_ITEM, ObjectType::DROPPED_ITEM_COMMON,
                                      ObjectType::DROPPED_ITEM_RARE, ObjectType::DROPPED_ITEM_LEGENDARY}) {
            dropped += arena.All(item).size();
        }
        EXPECT_EQ(dropped, static_cast<std::size_t>(expected.numDropped));
    }
}

TEST(InventoryTest, WithFullHandsOneLeavesWhatLiesThere) {
    Yard arena;
    const Abilities held = arena.Held(1);
    arena.match->objectManager->CreateDroppedItem(MetaID::ABILITY_HEALTH_POTION, {0, 0}, {0.3F, 0}, 1, 1, 0);
    arena.Walk(1, {0, 1});
    EXPECT_EQ(arena.Held(1), held);
    EXPECT_EQ(arena.All(ObjectType::DROPPED_ITEM).size(), 1U);
    // One free place is enough: the item refused before is still there and is taken on the next
    // walk.
    arena.Numbers(1).RemoveAbilityFromCurrentAbilities(AbilityType::TURRET);
    arena.Walk(1, {0, 1});
    EXPECT_TRUE(arena.Numbers(1).DoesHaveAbility(AbilityType::HEALTH_POTION, 1));
}

TEST(InventoryTest, WhatOneDropsOthersFind) {
    Yard arena;
    arena.Build(AbilityType::TURRET, {0, 1});
    // The raised level has to travel with the dropped item to whoever finds it, which is checked
    // on player 3 below.
    arena.Numbers(1).SetMetaLevelForAbility(AbilityType::TURRET, 4);
    InventoryUpdateEvent wish;
    // Three of the five abilities are left out, so three items fall to the ground.
    wish.inventoryAbilities = {{AbilityType::BULLET_FIRE}, {AbilityType::INTERACT}};
    arena.Send(1, {wish});
    EXPECT_TRUE(arena.All(ObjectType::TURRET).empty()) << "it goes with the ability";
    // Gives player 1, who stands beside the fresh items, time to take them back by mistake.
    arena.Run(0.5);
    EXPECT_EQ(arena.Held(1), (Abilities{AbilityType::BULLET_FIRE, AbilityType::INTERACT})) << "not at once again";
    for (const ObjectType item : {ObjectType::DROPPED_ITEM, ObjectType::DROPPED_ITEM_COMMON}) {
        // The list is made before the pickups, and an item's position is read before player 3
        // takes that item.
        for (const ZandrelObject* dropped : arena.All(item)) {
            arena.Player(3).physics->SetTransform(dropped->transform.position, 0);
            arena.Walk(3, {0, 1});
        }
    }
    // Player 3 began with two abilities and finds three.
    EXPECT_EQ(arena.Held(3).size(), 5U);
    EXPECT_EQ(arena.Numbers(3).GetMetaLevelForAbility(AbilityType::TURRET), 4);
    arena.Run(0.1);
    // Calling back() on an empty list would be undefined, so the test stops here instead.
    ASSERT_FALSE(arena.Received<InventoryUpdateEvent>(3).empty());
    EXPECT_EQ(arena.Received<InventoryUpdateEvent>(3).back().inventoryAbilities.size(), 5U);
}

// The result is the held amount plus 5, capped at 100: 98 becomes 100 and the other 3 units are
// lost, yet the loot is gone. At exactly 100 it stays on the ground for others.
TEST(InventoryTest, LootGoesToTheLivingUpToTheirLimit) {
    struct Case {
        const char* name;
        PlayerState state;
        float held;
        float after;
        bool isTaken;
    };
    for (const Case& expected : std::initializer_list<Case>{
             {"who has room", PlayerState::ALIVE, 10, 15, true},
             {"who has hardly any", PlayerState::ALIVE, 98, 100, true},
             {"who has none", PlayerState::ALIVE, 100, 100, false},
             {"the dead", PlayerState::FOLLOW_PLAYER, 10, 10, false},
         }) {
        SCOPED_TRACE(expected.name);
        Yard arena;
        arena.match->sharedGameManager->gameData->playerMaxResourceStats.Set(StatisticType::WOOD, 100);
        arena.Numbers(3).SetStatisticValue(StatisticType::WOOD, expected.held);
        // Set before the loot appears, so the dead player has no chance to touch it while alive.
        arena.Player(3).player->sharedPlayerComponent->playerState = expected.state;
        arena.match->objectManager->CreateLoot({{StatisticType::WOOD, 5}}, {6, 0});
        arena.Walk(3, {1, 0});
        arena.Run(0.1);
        EXPECT_EQ(arena.Numbers(3).GetStatisticValue(StatisticType::WOOD), expected.after);
        EXPECT_EQ(arena.All(ObjectType::LOOT).empty(), expected.isTaken);
    }
}

}  // namespace
}  // namespace zandrel
