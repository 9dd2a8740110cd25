/*
 * Moves the mouse over a running game and measures how far the camera then stands from the player,
 * height left out. The game runs on after each move, before the lead is read.
 */
#include <gtest/gtest.h>

#include "client/arena/ClientCameraManager.h"
#include "client/player/PlayingClient.h"
#include "engine/draw/Screen.h"

namespace zandrel {
namespace {

TEST(CameraTest, ItLooksToWhereTheMousePointsAndComesBack) {
    PlayingClient client(ObjectType::WARRIOR, {});
    const auto lead = [&] {
        return (client.hub->cameraManager->transform.Position() - client.player->transform.Position()).Flat();
    };
    const auto point = [&](Vector2 share) {
        client.scene.input.Add({.kind = InputEvent::Kind::MOUSE_MOVE, .position = client.scene.screen.Size() * share});
        client.Run(1);
    };
    point({1, 0.5F});
    EXPECT_GT(lead().x, 0.5F);
    EXPECT_LT(lead().x, 1);
    point({0.5F, 0.5F});
    EXPECT_NEAR(lead().Length(), 0, 0.01F);
    // Share 0 in y pulls towards negative y, share 1 in x towards positive x.
    point({0.5F, 0});
    EXPECT_LT(lead().y, -0.5F);
}

}  // namespace
}  // namespace zandrel
