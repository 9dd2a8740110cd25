/*
 * Checks whom the server lets a player see, judged by the object states in the last update sent to
 * that player. Each test sets up a meadow, places fighters, lets 0.2 seconds or more run so that a
 * fresh update exists, and then asks Sees. Distance, tall grass, recent actions, poison,
 * friendship and death each change the answer.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Duel.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

/// Player 1 stands in the middle; grass grows in the east.
struct Meadow : Duel {
    // The grass covers x from 2 to 8 and y from -3 to 3. The guardian is that of player 1, the
    // watcher, who is placed only after the first second has passed.
    explicit Meadow(ObjectType guardian = ObjectType::WIZARD, int teamSize = 1) : Duel(SmallConfiguration(), teamSize) {
        for (int x = 2; x <= 8; ++x) {
            for (int y = -3; y <= 3; ++y) {
                match->sharedGameManager->gridManager->terrainGrid.Set(
                    {static_cast<float>(x), static_cast<float>(y)},
                    static_cast<std::uint16_t>(TerrainType::TALL_GRASS));
            }
        }
        Run(1.5);  // in its first second a match hides nobody
        Fighter(1, {0, 0}, guardian);
    }

    // Looks only at the newest update, so at least one must have been sent, and a change shows
    // only after some time has run.
    bool Sees(int watcher, int other) const {
        const auto& states = UpdatesOf(watcher).back().objectStates;
        return std::any_of(states.begin(), states.end(),
                           [&](const ObjectState& state) { return state.serverID == other; });
    }
};

TEST(SightTest, GrassHidesWhoKeepsStillAndAway) {
    const struct {
        const char* name;
        KessVec2 place;
        bool isSeen;
    } cases[] = {
        {"in the open", {-5, 0}, true},
        {"near by in the grass", {2.5F, 0}, true},
        {"deep in the grass", {5, 0}, false},
        {"out of view", {-16, 0}, false},
    };
    for (const auto& expected : cases) {
        // A new meadow for each case, because someone seen a moment ago stays visible for a while
        // and would spoil the next case.
        Meadow meadow;
        meadow.Fighter(2, expected.place);
        meadow.Run(0.2);
        EXPECT_EQ(meadow.Sees(1, 2), expected.isSeen) << expected.name;
    }
}

TEST(SightTest, AnActionGivesAwayForASecondAndSoDoesALastGlance) {
    Meadow meadow;
    const ZandrelObject& other = meadow.Fighter(2, {5, 0});
    meadow.Run(0.2);
    // The other must be hidden to begin with, or the later sightings would prove nothing about the
    // action.
    ASSERT_FALSE(meadow.Sees(1, 2));
    // Sets the time of the last revealing action to now, without performing one.
    Duel::NumbersOf(other).timeLastVisibilityEvent = meadow.match->serverTime;
    meadow.Run(0.9);
    EXPECT_TRUE(meadow.Sees(1, 2));
    // The action is now 1.8 seconds old and no longer counts by itself. At 2.3 seconds the glance
    // that followed from it has run out too.
    meadow.Run(0.9);
    EXPECT_TRUE(meadow.Sees(1, 2)) << "it was seen a moment ago";
    meadow.Run(0.5);
    EXPECT_FALSE(meadow.Sees(1, 2));
}

TEST(SightTest, SomeSmellPoison) {
    // Poison can be present as an effect or as a remaining time. Both must reveal the poisoned one
    // in deep grass to an AZTEC, and neither to a WIZARD.
    for (const ObjectType guardian : {ObjectType::AZTEC, ObjectType::WIZARD}) {
        for (const bool isEffect : {true, false}) {
            Meadow meadow(guardian);
            SharedAbilityHandler& numbers = Duel::NumbersOf(meadow.Fighter(2, {5, 0}));
            if (isEffect) {
                numbers.AddStatusEffect({.effectType = StatusEffectType::POISON, .ticksLeft = 4});
            } else {
                numbers.SetStatisticValue(StatisticType::POISON_TIME_REMAINING, 8);
            }
            meadow.Run(0.2);
            EXPECT_EQ(meadow.Sees(1, 2), guardian == ObjectType::AZTEC);
        }
    }
}

TEST(SightTest, FriendsKnowWhereTheyAre) {
    Meadow meadow(ObjectType::WIZARD, 2);
    const ZandrelObject& hidden = meadow.Fighter(2, {5, 0});
    // With teams of two, both must be on the same side, or the rest would test strangers.
    ASSERT_EQ(hidden.teamID, meadow.match->GetServerObject(1)->teamID);
    meadow.Run(0.2);
    EXPECT_TRUE(meadow.Sees(1, 2));
    // This place is almost 20 away from the middle, farther than the 16 at which a stranger was
    // out of view.
    hidden.physics->SetTransform({-17, 10}, 0);
    meadow.Run(0.2);
    EXPECT_TRUE(meadow.Sees(1, 2)) << "at any distance";
    meadow.match->GetPlayerComponent(2)->sharedPlayerComponent->playerState = PlayerState::FOLLOW_PLAYER;
    meadow.Run(0.2);
    EXPECT_FALSE(meadow.Sees(1, 2)) << "the dead are not shown";
}

// Player 2 stands 17 away from the middle, out of view for player 1, so a state of player 2 in
// player 1's update must come from following. Player 3 stands 2 away from player 2.
TEST(SightTest, TheDeadSeeWhatTheirFollowedPlayerSees) {
    Meadow meadow;
    meadow.Fighter(2, {-17, 0});
    meadow.Fighter(3, {-15, 0});
    PlayerComponent& dead = *meadow.match->GetPlayerComponent(1);
    dead.sharedPlayerComponent->playerState = PlayerState::FOLLOW_PLAYER;
    dead.SetFollowPlayerID(2);
    meadow.Run(0.2);
    EXPECT_EQ(meadow.UpdatesOf(1).back().playerIDToFollow, 2);
    EXPECT_TRUE(meadow.Sees(1, 2) && meadow.Sees(1, 3));
    EXPECT_FALSE(meadow.Sees(2, 1));
}

}  // namespace
}  // namespace zandrel
