/*
 * Checks doors, portals, chests and nests by letting one warrior walk into them or break them. The
 * fixture puts the warrior west of the middle, and most things stand at (0, 0), so walking east
 * leads through them. After each step the tests read the statistics, positions or number of
 * objects, including what happens once a partner, an owner's nest or the visitor is gone.
 */
#include <gtest/gtest.h>

#include "GameContent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Duel.h"
#include "simulation/combat/ServerDamageManager.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

using enum ::ObjectType::ObjectType;

struct House : Duel {
    House() : Duel(GameConfiguration()) { guest = &Fighter(1, {-3, 0}, WARRIOR); }
    // Takes more health than the things here have, in the name of player 1.
    void Break(ZandrelObject& object) {
        Strike(object, {.attacker = guest->physics->body, .ownerID = 1, .changeInHealth = -9999});
    }
    // Walking goes by single commands, so one is sent for every 0.05 seconds; 1.5 seconds take
    // about thirty.
    void WalkEast(double seconds) {
        for (double walked = 0; walked < seconds; walked += 0.05) {
            Walk(1, {2, 0});
            Run(0.05);
        }
    }
    ZandrelObject* guest;
};

TEST(FurnitureTest, DoorsOpenForWhoComesAndCloseBehind) {
    House arena;
    ZandrelObject& door = arena.Put(DOOR_BLOCKER, {0, 0});
    const auto isOpen = [&] {
        // A door that does not have the statistic yet counts as closed.
        return arena.NumbersOf(door).GetStatisticValueIfExists(StatisticType::DOOR_IS_OPEN, 0) > 0;
    };
    EXPECT_FALSE(isOpen());
    arena.WalkEast(1.5);
    EXPECT_TRUE(isOpen());
    arena.WalkEast(2.5);
    EXPECT_GT(arena.PlaceOf(*arena.guest).x, 3) << "it went through";
    EXPECT_FALSE(isOpen());

    // Back to the west side, to be killed while the door is open.
    arena.guest->physics->SetTransform({-1.5F, 0}, 0);
    arena.WalkEast(0.7);
    ASSERT_TRUE(isOpen());
    arena.Fighter(2, {9, 9});
    arena.Strike(*arena.guest, {.ownerID = 2, .changeInHealth = -9999});
    EXPECT_FALSE(isOpen()) << "the dead do not hold it";
}

TEST(FurnitureTest, PortalsLeadToEachOtherUntilOneIsGone) {
    House arena;
    arena.Put(PORTAL, {0, 0}, 1);
    // Both portals have the same owner, which is what links them.
    ZandrelObject& exit = arena.Put(PORTAL, {8, 5}, 1);
    arena.WalkEast(1.5);
    EXPECT_LT(KessVec2::Distance(arena.PlaceOf(*arena.guest), {8, 5}), 1);
    arena.Run(2);
    EXPECT_LT(KessVec2::Distance(arena.PlaceOf(*arena.guest), {8, 5}), 1) << "who has arrived is not sent back";

    arena.Remove(exit);
    arena.guest->physics->SetTransform({-1.5F, 0}, 0);
    arena.WalkEast(1);
    // Without its partner the portal does nothing: the walker is still near the middle and not at
    // (8, 5).
    EXPECT_LT(arena.PlaceOf(*arena.guest).x, 2);
}

TEST(FurnitureTest, AChestSpillsOnceAndFillsUpAgain) {
    House arena;
    // Set before the chest is put down, so that the 6 seconds below are enough for it to return.
    arena.match->sharedGameManager->gameData->regenerateChestSeconds = 5;
    ZandrelObject& chest = arena.Put(INGAME_CHEST_RARE, {0, 0});
    const auto numItems = [&] { return arena.All(DROPPED_ITEM).size(); };
    // Without content the first blow spills nothing. After the refill the chest has new items.
    chest.creationEvent->subItems = {};
    arena.Break(chest);
    EXPECT_EQ(numItems(), 0U) << "it was empty";
    arena.Run(6);
    EXPECT_GT(arena.HealthOf(chest), 0);
    arena.Break(chest);
    const std::size_t spilt = numItems();
    EXPECT_GT(spilt, 0U);
    // No time has passed since the last blow, so a broken chest must not spill again.
    arena.Break(chest);
    EXPECT_EQ(numItems(), spilt);
}

TEST(FurnitureTest, CreaturesMoveToTheNextNestOfTheirOwner) {
    House arena;
    ZandrelObject& nest = arena.Put(RATS_NEST, {0, 0}, 1);
    // Long enough for the nest to reach its cap.
    arena.Run(25);
    const std::size_t most = static_cast<std::size_t>(
        arena.match->sharedGameManager->gameData->GetStartStatisticForObjectType(RATS_NEST, StatisticType::SPAWN_CAP));
    EXPECT_EQ(arena.All(RAT).size(), most) << "no more than it can feed";
    arena.Remove(nest);
    arena.Put(RATS_NEST, {5, 5}, 1);
    arena.Run(12);
    // The count stays exactly at the cap: the old rats neither vanish nor come on top of a new
    // brood.
    EXPECT_EQ(arena.All(RAT).size(), most) << "the new nest has taken them in";
}

}  // namespace
}  // namespace zandrel
