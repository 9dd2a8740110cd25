/*
 * Lets creatures from the game's own configuration loose among three warriors and checks how they
 * follow, fight, find their way, choose prey and keep apart. Wild sets up the warriors; each test
 * adds its creatures, either with player 1 as owner or wild, and runs the clock. Most checks read
 * places and health afterwards, while the one about chasing asks the collision filter directly,
 * with no time passing.
 */
#include <gtest/gtest.h>

#include "GameContent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessamarManager.h"
#include "schema/Names.h"
#include "simulation/Duel.h"
#include "simulation/creatures/AIComponent.h"
#include "simulation/creatures/IAIGenerator.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

using enum ::ObjectType::ObjectType;

// With teams of 2, owner and mate are on one side and the enemy alone on the other. The enemy
// starts 15 cells away, so that companions first show that they follow.
struct Wild : Duel {
    Wild() : Duel(GameConfiguration(), 2) {
        owner = &Fighter(1, {0, 0}, WARRIOR);
        mate = &Fighter(2, {0, 2}, WARRIOR);
        enemy = &Fighter(3, {15, 0}, WARRIOR);
    }
    ZandrelObject* owner;
    ZandrelObject* mate;
    ZandrelObject* enemy;
};

TEST(CreatureTest, CompanionsFollowTheirOwnerAndFightItsEnemies) {
    for (const ObjectType type :
         {RAT, PIKEMAN, SPIDER, FIRE_ELEMENTAL, WATER_ELEMENTAL, EARTH_ELEMENTAL, AIR_ELEMENTAL, WRAITH}) {
        SCOPED_TRACE(NameOf(type));
        Wild arena;
        const ZandrelObject& companion = arena.Put(type, {-6, 0}, 1);
        arena.Run(6);
        EXPECT_LT(KessVec2::Distance(arena.PlaceOf(companion), arena.PlaceOf(*arena.owner)), 2.5F);
        const float friendly = arena.HealthOf(*arena.owner) + arena.HealthOf(*arena.mate);
        const float before = arena.HealthOf(*arena.enemy);
        // The enemy is brought close after the following has been checked and its health noted, so
        // any loss from here on comes from the fight.
        arena.enemy->physics->SetTransform({4, 0}, 0);
        arena.Run(8);
        EXPECT_LT(arena.HealthOf(*arena.enemy), before);
        EXPECT_EQ(arena.HealthOf(*arena.owner) + arena.HealthOf(*arena.mate), friendly);
    }
}

TEST(CreatureTest, WalkersGoRoundWallsAndFliersOverThem) {
    for (const ObjectType type : {PIKEMAN, WRAITH}) {
        SCOPED_TRACE(NameOf(type));
        Wild arena;
        // The wall stands between companion and owner and reaches from y -3 to 3, so whoever walks
        // round it must at some time be farther than 3 from the axis.
        for (int y = -3; y <= 3; ++y)
            arena.Put(STRONG_WALL, {-3, static_cast<float>(y)});
        const ZandrelObject& companion = arena.Put(type, {-6, 0}, 1);
        float farthestAside = 0;
        // The place is sampled every 0.1 seconds for 8 seconds, because the detour no longer shows
        // once the companion has arrived.
        for (int step = 0; step < 80; ++step) {
            arena.Run(0.1);
            farthestAside = std::max(farthestAside, std::abs(arena.PlaceOf(companion).y));
        }
        EXPECT_LT(KessVec2::Distance(arena.PlaceOf(companion), {0, 0}), 2.5F);
        EXPECT_EQ(farthestAside > 3, type == PIKEMAN) << farthestAside;
    }
}

TEST(CreatureTest, HuntersLeaveAloneWhatAnotherOneChases) {
    Wild arena;
    const KessamarManager& filters = *arena.match->sharedGameManager->kessamarManager;
    KessBody* companion = arena.Put(PIKEMAN, {3, 0}, 1).physics->body;
    const KessBody* stranger = arena.Put(RAT, {5, 0}).physics->body;
    PhysicsComponent& prey = *arena.enemy->physics;
    const auto isPreyOf = [&](const KessBody* hunter) {
        return filters.OpponentSquishyBodyNonChasedFilterDual(hunter, *prey.body);
    };
    EXPECT_TRUE(isPreyOf(companion) && isPreyOf(stranger));
    // The mark keeps other hunters away but not the one that set it; clearing it opens the prey to
    // the stranger again.
    prey.beingChasedBy = companion;
    EXPECT_TRUE(isPreyOf(companion));
    EXPECT_FALSE(isPreyOf(stranger));
    prey.beingChasedBy = nullptr;
    EXPECT_TRUE(isPreyOf(stranger));
}

TEST(CreatureTest, TwinsOnOnePointPart) {
    // The twins get the address of this stub, so it is declared before the arena and outlives it.
    struct Generator : IAIGenerator {
        void RemoveSpawnedAI(int id) override { std::erase(ids, id); }
        std::vector<int> GetSpawnedAIServerIDs() const override { return ids; }
        std::vector<int> ids;
    } generator;
    Wild arena;
    const auto make = [&]() -> ZandrelObject& {
        ZandrelObject& twin = arena.Put(PIKEMAN, {15, -4});
        twin.ai->SetAIGenerator(&generator);
        generator.ids.push_back(twin.serverObjectID);
        return twin;
    };
    const ZandrelObject& first = make();
    make();
    arena.Run(0.05);
    const KessVec2 velocity = first.physics->body->LinearVelocity();
    EXPECT_GT(velocity.y, 0) << "towards its prey";
    // The prey at {15, 0} is straight above the twins at {15, -4}, so any sideways speed comes
    // from their parting: 0.55 to the left for each 1 upwards.
    EXPECT_NEAR(velocity.x / velocity.y, -0.55, 0.01);
}

TEST(CreatureTest, OneThatFellOutOfTheWorldIsReportedOnceAndStays) {
    Wild arena;
    const ZandrelObject& companion = arena.Put(PIKEMAN, {-6, 0}, 1);
    arena.Run(3);
    arena.log.Clear();
    companion.physics->SetTransform({-200'000, 0}, 0);
    arena.Run(2);
    const std::string& log = arena.log.Text();
    const char* report = "is outside of boundary at position";
    EXPECT_TRUE(arena.log.Contains(report));
    // The first and the last find agree when the text occurs once. They would agree on no match
    // too, so the check above has to come first.
    EXPECT_EQ(log.find(report), log.rfind(report));
    EXPECT_EQ(arena.PlaceOf(companion).x, -200'000);
}

}  // namespace
}  // namespace zandrel
