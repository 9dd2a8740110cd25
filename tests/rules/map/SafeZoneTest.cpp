/*
 * Checks the shrinking safe area of a match on a server and a client that share no state. The
 * server prepares an area and generates an event, the client consumes it, and from then on each
 * works out the present bounds from its own serverTime. The tests therefore set both clocks to the
 * same value before they compare. ResetGrid comes first in these tests, as it gives the area its
 * full size.
 */
#include <gtest/gtest.h>

#include "Side.h"
#include "protocol/events/SetMapPoisonExtentsEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

using Bounds = MapPoisonManager::Bounds;

/// One side's zone, at a time of the test's choice.
struct Zone : Side {
    Zone() : zone(*shared.mapPoisonManager), data(*shared.gameData) {
        // Set for each zone, because what the zone reports depends on the match: the last test
        // gets phase 0 as soon as the state is no longer PLAYING.
        shared.currentGameMode = NetworkGameMode::ROYALE_MODE;
        shared.currentGameState = NetworkGameState::PLAYING;
    }

    MapPoisonManager& zone;
    GameData& data;
};

TEST(SafeZoneTest, AnAreaIsMovedIntoAnother) {
    const Bounds outer{{0, 0}, {20, 10}};
    const struct {
        // The center may go only as far as the outer half size less the inner one: 20 - 5 = 15 for
        // x and 10 - 5 = 5 for y. So {-30, 9} becomes {-15, 5}, and an area that just touches the
        // border stays.
        KessVec2 center;
        KessVec2 moved;
    } cases[] = {{{0, 0}, {0, 0}}, {{18, 0}, {15, 0}}, {{-30, 9}, {-15, 5}}, {{15, -5}, {15, -5}}};
    for (const auto& expected : cases) {
        Bounds inner{expected.center, {5, 5}};
        inner.FitWithin(outer);
        EXPECT_EQ(inner.center, expected.moved) << expected.center.ToString();
    }
}

TEST(SafeZoneTest, ServerAndClientAgreeWhatIsPoisoned) {
    Zone server;
    server.data.mapPoisonShrinkSize = 0.5F;
    server.data.mapPoisonShrinkSpeed = 5;
    server.data.mapPoisonTimeShrinkWarning = 10;
    server.zone.ResetGrid(80, 60);
    server.zone.PrepareShrinkArea();
    const auto announced = *server.zone.GenerateServerToClientMapPoisonExtents(true);
    // The width shrinks from 80 to 40 cells, 20 on each side, and 40 / 5 gives 8 seconds.
    EXPECT_FLOAT_EQ(announced.changeLength, 8) << "20 cells a side at 5 cells in a second";

    Zone client;
    client.zone.ResetGrid(80, 60);
    client.zone.ConsumeServerToClientMapPoisonExtents(announced);
    // The times lie before, within and after a change that waits for the 10 s warning and then
    // lasts 8 s.
    for (const float now : {0.0F, 9.0F, 12.0F, 17.0F, 30.0F}) {
        server.serverTime = client.serverTime = now;
        int numPoisoned = 0;
        // The points reach beyond the half size of 40 by 30. Those outside the grid are poisoned
        // from the start, which is why some are expected even at time 0.
        for (float x = -45; x <= 45; x += 3) {
            for (float y = -35; y <= 35; y += 3) {
                const bool isPoisoned = server.zone.IsInPoisonArea({x, y});
                ASSERT_EQ(client.zone.IsInPoisonArea({x, y}), isPoisoned) << now;
                numPoisoned += isPoisoned ? 1 : 0;
                // The coming area lies within the present one throughout the change, so its places
                // must be free of poison at each of these times.
                if (server.zone.GetNextSafeBounds()->Contains({x, y})) {
                    EXPECT_FALSE(isPoisoned);
                }
            }
        }
        EXPECT_GT(numPoisoned, 0);
    }
    server.zone.Stop();
    // Stopping gives the whole grid back but nothing outside it: x = 39 is within the half width
    // of 40, 41 is not.
    EXPECT_FALSE(server.zone.IsInPoisonArea({39, 29}));
    EXPECT_TRUE(server.zone.IsInPoisonArea({41, 0}));
}

TEST(SafeZoneTest, EachShrinkBeginsWhereTheLastOneEnded) {
    Zone server;
    Zone client;
    server.data.mapPoisonTimeShrinkWarning = 10;
    server.zone.ResetGrid(80, 60);
    client.zone.ResetGrid(80, 60);
    for (int stage = 0; stage < 3; ++stage) {
        SCOPED_TRACE(stage);
        server.zone.PrepareShrinkArea();
        client.zone.ConsumeServerToClientMapPoisonExtents(*server.zone.GenerateServerToClientMapPoisonExtents(true));
        const float length = server.zone.GetLengthOfActivation();
        for (const float passed : {5.0F, 10 + length / 2, 10 + length}) {
            // The first sample leaves the clocks alone. The others count from the announcement, 10
            // s before the switch, and so fall on the middle and the end of the change.
            if (passed > 5) server.serverTime = client.serverTime = server.zone.GetTimeForSwitch() - 10 + passed;
            const Bounds shown = client.zone.GetSafeBoundsNow();
            EXPECT_EQ(shown.center, server.zone.GetSafeBoundsNow().center) << passed;
            EXPECT_EQ(shown.halfSize, server.zone.GetSafeBoundsNow().halfSize) << passed;
        }
        // Only the server completes the stage. The client gets no such call and has to begin the
        // next change from where its last one ended.
        server.zone.ActivateShrinkArea();
    }
    EXPECT_LT(client.zone.GetSafeBoundsNow().halfSize.x, 40);
}

TEST(SafeZoneTest, ANewAreaCancelsTheAnnouncedOne) {
    Zone client;
    client.zone.ResetGrid(80, 60);
    client.zone.ConsumeServerToClientMapPoisonExtents(
        {.halfSizeX = 5, .halfSizeY = 5, .changeTime = 10, .changeLength = 5});
    EXPECT_EQ(client.zone.GetTimeForSwitch(), 10);
    // The second event names the full size and no time of change. Had the first one survived, {30,
    // 20} would be poisoned at 100, far outside a half size of 5.
    client.zone.ConsumeServerToClientMapPoisonExtents({.halfSizeX = 40, .halfSizeY = 30});
    client.serverTime = 100;
    EXPECT_FALSE(client.zone.GetNextSafeBounds());
    EXPECT_FALSE(client.zone.IsInPoisonArea({30, 20}));
}

TEST(SafeZoneTest, TellsWhatComesNextAndWhen) {
    Zone client;
    client.data.mapPoisonTimeBeforeFirstShrink = 15;
    client.data.mapPoisonTimeBetweenShrinks = 4;
    client.data.playerTimeUntilSpawn = 8;
    client.data.playerTimeSpawning = 2;
    client.zone.ResetGrid(40, 40);
    const auto expect = [&](float now, int phase, float secondsLeft) {
        client.serverTime = now;
        float left = 0;
        EXPECT_EQ(client.zone.GetCurrentStateInfo(left), phase) << now;
        EXPECT_FLOAT_EQ(left, secondsLeft) << now;
    };
    // The first shrink is due at 15 + 8 = 23, so 18 s are left at 5. The 2 s of playerTimeSpawning
    // do not add to this.
    expect(5, 1, 18);
    client.zone.ConsumeServerToClientMapPoisonExtents(
        {.halfSizeX = 10, .halfSizeY = 10, .changeTime = 40, .changeLength = 6});
    // The change runs from 40 to 46 and the next is due 4 s later, at 50. That leaves 40 - 30 =
    // 10, then 46 - 43 = 3, then 50 - 48 = 2.
    expect(30, 2, 10);
    expect(43, 3, 3);
    expect(48, 1, 2);
    client.shared.currentGameState = NetworkGameState::WAITING_FOR_PLAYERS;
    expect(48, 0, 0);
}

}  // namespace
}  // namespace zandrel
