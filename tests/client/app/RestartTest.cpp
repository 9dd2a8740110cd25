#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"

namespace zandrel {
namespace {

TEST(RestartTest, TheGameBeginsAnewAlsoFromTheMiddleOfAMatch) {
    TestClient client;
    ASSERT_TRUE(client.Play());
    client.hub->playerPrefsManager->SetPrefString(PlayerPrefKey::LANGUAGE, "German");
    RestartClient(*client.hub);
    client.Run(0.1);
    client.hub = &GameManager::Of(client.scene);
    EXPECT_EQ(client.hub->gameState, GameState::LOBBY);
    EXPECT_EQ(client.scene.System<LumoLocalization>().CurrentLanguage(), "German");
    EXPECT_TRUE(client.Play());
}

}  // namespace
}  // namespace zandrel
