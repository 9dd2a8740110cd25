/*
 * Restarts a whole client in one process and checks what survives and what must not. A restart
 * replaces the GameManager, so the hub pointer of the test client has to be set again before it is
 * used. The settings and services live on, while steps waiting for the next frame end with the old
 * client.
 */
#include <gtest/gtest.h>

#include "Sanitizer.h"
#include "client/TestClient.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "system/MemoryUse.h"

namespace zandrel {
namespace {

TEST(RestartTest, TheGameBeginsAnewAlsoFromTheMiddleOfAMatch) {
    TestClient client;
    ASSERT_TRUE(client.Play());
    client.hub->playerPrefsManager->SetPrefString(PlayerPrefKey::LANGUAGE, "German");
    RestartClient(*client.hub);
    // The restart needs some frames to take place before the new manager can be looked up.
    client.Run(0.1);
    client.hub = &GameManager::Of(client.scene);
    EXPECT_EQ(client.hub->gameState, GameState::LOBBY);
    EXPECT_EQ(client.scene.System<LumoLocalization>().CurrentLanguage(), "German");
    EXPECT_TRUE(client.Play());
}

TEST(RestartTest, WhatWaitsForTheNextFrameEndsWithItsClient) {
    TestClient client;
    int numSteps = 0;
    InNextFrame(*client.hub, [&] { ++numSteps; });
    client.hub = &StartClient(client.scene, client.services);
    client.Frames(1);
    // The step was queued by the client that has been replaced, so the frame must not run it.
    EXPECT_EQ(numSteps, 0);
    InNextFrame(*client.hub, [&] { ++numSteps; });
    EXPECT_EQ(numSteps, 0);
    client.Frames(1);
    EXPECT_EQ(numSteps, 1);
}

TEST(RestartTest, AHundredRestartsLeaveNothingBehind) {
    TestClient client;
    long afterTen = 0;
    for (int restart = 1; restart <= 100; ++restart) {
        client.hub = &StartClient(client.scene, client.services);
        client.Run(0.1);
        // Measured after ten restarts, so that caches filled by the first ones don't count as
        // growth.
        if (restart == 10) afterTen = ResidentKilobytes();
    }
    RecordProperty("kilobytesAfterTen", static_cast<int>(afterTen));
    RecordProperty("kilobytesAfterAll", static_cast<int>(ResidentKilobytes()));
    // Allows 4096 kilobytes for the 90 restarts after the tenth, about 45 for each. Where
    // KEEPS_FREED_MEMORY is set, the resident size says nothing about leaks and isn't compared.
    EXPECT_TRUE(KEEPS_FREED_MEMORY || ResidentKilobytes() < afterTen + 4096);
}

}  // namespace
}  // namespace zandrel
