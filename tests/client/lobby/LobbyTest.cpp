#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/lobby/LobbyUIManager.h"

namespace zandrel {
namespace {

TEST(LobbyTest, ChoicesOutliveARestart) {
    TestClient client;
    client.hub->lobbyUIManager->StepCharacter(-1);
    const ObjectType guardian = client.hub->desiredPlayerType;
    const ModeInformation mode{NetworkRoomMode::HOLD_THE_GOLD, 1, ""};
    client.hub->lobbyUIManager->SetDesiredMode(mode);

    client.hub->object.DestroyNow();
    client.hub = &StartClient(client.scene, client.services);
    EXPECT_NE(guardian, ObjectType::WIZARD);
    EXPECT_EQ(client.hub->desiredPlayerType, guardian);
    EXPECT_EQ(client.hub->lobbyUIManager->DesiredMode(), mode);
}

TEST(LobbyTest, AStoredModeThatMeansNothingIsNoMode) {
    for (const char* text : {"", "ROYALE_MODE", "ROYALE_MODE:2", "NO_SUCH_MODE:1:"})
        EXPECT_EQ(ModeInformation::FromText(text).roomMode, NetworkRoomMode::UNINITIALIZED) << text;
    const ModeInformation defense{NetworkRoomMode::DEFENSE, ModeInformation::EVERYBODY, "easy"};
    EXPECT_EQ(ModeInformation::FromText(defense.ToText()), defense);
}

}  // namespace
}  // namespace zandrel
