/*
 * Compares a server with a client that got to the same point in another way. One test builds the
 * world twice, once by way of a waiting match and once directly, and compares both as text. The
 * other sends equal commands to two runners whose walls, clocks and chance differ, and wants equal
 * places after each step. Both rest on the rule that only what the two sides share, such as the
 * seed and the commands, may decide a result.
 */
#include <bit>
#include <gtest/gtest.h>

#include "ObjectData.pb.h"

#include "Side.h"
#include "core/Format.h"
#include "core/Random.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/PlayerCommandEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/math/KessMath.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/MovementStep.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {
namespace {

/// Every object with its id and what is in it, and every cell of the grids.
std::string WorldOf(const Side& side) {
    // As one text, two worlds can be compared at once, and a failure shows which object or cell
    // differs. Each line of a grid holds one column, since x is the outer loop.
    std::string world;
    for (const auto& [id, object] : side.objects)
        world += UpdateEvent(object->creation).ToString() + "\n";
    const GridManager& grids = *side.shared.gridManager;
    for (const GameGrid* grid : {&grids.currentGrid, &grids.terrainGrid}) {
        for (int x = 0; x < grid->Width(); ++x) {
            for (int y = 0; y < grid->Height(); ++y)
                world += Format("{0} ", grid->GetValueUsingArrayPosition(x, y));
            world += "\n";
        }
    }
    return world;
}

TEST(BothSidesTest, WhoComesLateFindsTheSameWorld) {
    const std::pair<NetworkRoomMode, NetworkGameMode> rooms[] = {
        {NetworkRoomMode::ROYALE_MODE, NetworkGameMode::ROYALE_MODE},
        {NetworkRoomMode::HOLD_THE_GOLD, NetworkGameMode::HOLD_THE_GOLD},
        {NetworkRoomMode::RVB, NetworkGameMode::RED_VS_BLUE_MODE},
    };
    for (const auto& [room, mode] : rooms) {
        SCOPED_TRACE(static_cast<int>(mode));
        // The two events differ in seed and number of players, so anything the server keeps from
        // the waiting match shows up as a difference.
        SetGameModeAndGameStateEvent waiting{.networkGameMode = mode,
                                             .networkGameState = NetworkGameState::WAITING_FOR_PLAYERS,
                                             .randomSeed = 5,
                                             .numPlayers = 1};
        SetGameModeAndGameStateEvent playing{
            .networkGameMode = mode, .networkGameState = NetworkGameState::PLAYING, .randomSeed = 77, .numPlayers = 9};
        Side server;
        Side client;
        // Both sides need the same choice of maps before they enter, or they would differ for a
        // reason that is not tested here.
        for (Side* side : {&server, &client})
            side->LeaveMapsToChance(side->shared.gameData->mineAreaTemplateFileNames);
        server.Enter(room, waiting);
        // A leftover on purpose: the client never hears of this turret, so the worlds are equal
        // only if entering the next match removes it.
        server.Put(ObjectType::TURRET, {3, 1});
        server.Enter(room, playing);
        client.Enter(room, playing);
        EXPECT_EQ(client.shared.templateAndServerIDCRC, server.shared.templateAndServerIDCRC);
        EXPECT_EQ(WorldOf(client), WorldOf(server));
        playing.randomSeed = 78;
        client.Enter(room, playing);
        // Guards the comparison itself. If WorldOf missed what the seed decides, the equality
        // above would prove little.
        EXPECT_NE(WorldOf(client), WorldOf(server)) << "another seed";
    }
}

::Configuration::Configuration WithEveryDash() {
    ::Configuration::Configuration configuration = SmallConfiguration();
    DefinitionOf(configuration, ObjectType::ARCHER).add_abilities(AbilityType::QUICK_DASH);
    DefinitionOf(configuration, ObjectType::NINJA).add_abilities(AbilityType::LONG_DASH);
    AddLike(configuration, ObjectType::WIZARD, ObjectType::DIGGER).add_abilities(AbilityType::DASH);
    return configuration;
}

/// Many, but none where a player begins.
std::vector<KessVec2> WallsAround(Random& random) {
    std::vector<KessVec2> walls;
    for (int number = 0; number < 60; ++number) {
        const auto x = static_cast<float>(random.Int(1, 10));
        const auto y = static_cast<float>(random.Int(-9, 10));
        // x is at least 1 before its sign alternates, so the column x = 0 stays free and with it
        // the origin where the runner begins. The same cell may be drawn twice.
        walls.push_back({number % 2 == 0 ? x : -x, y});
    }
    return walls;
}

/// A player in the middle of these walls.
struct Runner : Side {
    // The field is entered before anything is put on it. The player is created at the origin and
    // belongs to the Side, so the pointer is good as long as the Runner lives.
    Runner(ObjectType guardian, const std::vector<KessVec2>& walls) : Side(WithEveryDash()) {
        EnterField();
        for (const KessVec2 wall : walls)
            Put(ObjectType::WALL, wall);
        player = &Fighter(1, {}, guardian);
        player->numbers->SetStatisticValue(StatisticType::SPEED, 3.5F);
        player->numbers->SetStatisticValue(StatisticType::MAX_SPEED, 6);
    }

    // Renews the time to dash and the count of dash commands. Both runners must get this before
    // the same step, or one could still dash when the other no longer can.
    void BeginDash() {
        player->numbers->SetStatisticValue(StatisticType::DASH_TIME, 200);
        player->sharedPlayer->ResetNumDashAttackPlayerCommands(AbilityType::ROGUE_DASH_ATTACK, 0);
    }
    // Sends one command through the shared movement code and returns the new place. The touched
    // bodies and the count are thrown away after each step, so only the player's own state carries
    // over to the next.
    KessVec2 Step(KessVec2 velocity) {
        std::vector<KessBody*> touched;
        int numHasty = 0;
        const MovementStepResult step = shared.ConsumePlayerCommand(
            {.xDirection = velocity.x, .yDirection = velocity.y},
            {*player->body, *player->numbers, *player->sharedPlayer, {}, numHasty}, touched);
        // Comes after the move, so the filter chosen here first counts in the next step.
        if (player->GetObjectType() == ObjectType::DIGGER) Dig(step.usingDashThisUpdate);
        return player->GetPosition();
    }
    /// What server and client each do by themselves.
    void Dig(bool isBelow) {
        // The statistic and the filter change together. With only one of them switched, the player
        // would count as digging and still collide as if it walked, or the other way round.
        const KessamarManager& physics = *shared.kessamarManager;
        player->numbers->SetStatisticValue(StatisticType::DIGGING, isBelow ? 1 : 0);
        player->body->collisionFilter = isBelow
                                            ? KessBodyFilter::Bind<&KessamarManager::DiggingMoveFilter>(physics)
                                            : KessBodyFilter::Bind<&KessamarManager::DefaultObjectMoveFilter>(physics);
    }

    SideObject* player;
};

// A client hears of the walls in another order, is ahead in time, and its shared chance has gone another way.
TEST(BothSidesTest, PredictionGoesWhereTheServerGoesToTheLastBit) {
    constexpr int STEPS_IN_ONE_DIRECTION = 10;
    const struct {
        const char* name;
        ObjectType guardian;
        float dashSpeed;
    } cases[] = {
        {"walks", ObjectType::WIZARD, 3},     {"dashes", ObjectType::ARCHER, 7.5F}, {"leaps", ObjectType::NINJA, 60},
        {"attacks", ObjectType::ROGUE, 7.5F}, {"digs", ObjectType::DIGGER, 6},
    };
    // The generator runs on through all cases, so each case gets other directions. Server and
    // client share each direction, as it is drawn once for both.
    Random random(3);
    const std::vector<KessVec2> walls = WallsAround(random);
    for (const auto& [name, guardian, dashSpeed] : cases) {
        Runner server(guardian, walls);
        Runner client(guardian, {walls.rbegin(), walls.rend()});
        client.serverTime = 0.3F;
        client.shared.simpleRNG.SetSeed(9, 9);
        KessVec2 place;
        KessVec2 direction;
        float longestStep = 0;
        for (int step = 0; step < 400; ++step) {
            if (step % STEPS_IN_ONE_DIRECTION == 0) {
                direction = KessMath::Polar(random.Float(0, KessMath::TWO_PI));
                server.BeginDash();
                client.BeginDash();
            }
            // Every third stretch of ten steps asks for the dash speed, beginning with steps 0 to
            // 9. The twenty after them ask for 3.
            const bool isDashing = step / STEPS_IN_ONE_DIRECTION % 3 == 0;
            const KessVec2 velocity = direction * (isDashing ? dashSpeed : 3);
            // exchange stores the server's new place and hands back the one before, which the
            // length of the step needs.
            const KessVec2 from = std::exchange(place, server.Step(velocity));
            const KessVec2 predicted = client.Step(velocity);
            // Comparing bits is stricter than ==, which takes 0 and -0 for equal. The first
            // difference ends the test, as later steps would only carry it on.
            ASSERT_EQ(std::bit_cast<std::uint64_t>(predicted), std::bit_cast<std::uint64_t>(place))
                << name << " to " << predicted.ToString() << " and not " << place.ToString() << " in step " << step;
            longestStep = std::max(longestStep, KessVec2::Distance(from, place));
        }
        // Makes sure that the speed was really reached, since two runners that stand still would
        // agree as well. For the ninja some step must be longer than 60 * 0.049 = 2.94.
        EXPECT_GT(longestStep, dashSpeed * 0.049F) << name;
    }
}

}  // namespace
}  // namespace zandrel
