/*
 * Plays four room modes far enough to photograph the map in each. Each test enters its mode
 * through the home screen, lets the match run, and takes pictures at chosen moments. The only
 * checks are that the awaited states come, so the pictures are the real result.
 */
#include "Journey.h"
#include "client/map/MinimapManager.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/UIManager.h"

namespace zandrel {
namespace {

struct TryMap : Journey {
    void Into(NetworkRoomMode mode, UIState state) {
        client.hub->desiredRoomMode = mode;
        Click("Play");
        ASSERT_TRUE(client.RunUntil([&] { return client.hub->uiManager->uiState == state; }, 200));
    }
    // Takes the picture at the present size and again at 844 by 390, then restores 1280 by 720,
    // which the next call counts on for its first picture.
    void Both(const std::string& name) {
        TakePicture(name);
        SetScreen(844, 390);
        Run(0.2);
        TakePicture(name);
        SetScreen(1280, 720);
        Run(0.1);
    }
};

TEST_F(TryMap, Royale) {
    Into(NetworkRoomMode::ROYALE_MODE, UIState::CHOOSING_SPAWN);
    Run(2);
    Both("m-spawn");
    ASSERT_TRUE(client.RunUntil([&] { return client.hub->uiManager->uiState == UIState::PLAYING; }, 200));
    Run(2);
    Both("m-play");
    Press(Key::C);
    Run(0.2);
    Both("m-large");
    Press(Key::C);
    Run(20);
    Both("m-arrow");
    Press(Key::C);
    Run(30);
    Both("m-zone");
}

TEST_F(TryMap, Rvb) {
    Into(NetworkRoomMode::RVB, UIState::PLAYING);
    Run(4);
    Both("r-play");
    Run(60);
    Both("r-later");
}

TEST_F(TryMap, Gold) {
    Into(NetworkRoomMode::HOLD_THE_GOLD, UIState::PLAYING);
    Run(25);
    Both("g-play");
}

TEST_F(TryMap, Defense) {
    Into(NetworkRoomMode::DEFENSE, UIState::PLAYING);
    Run(3);
    Both("d-play");
    for (int i = 0; i < 12; ++i) {
        Run(15);
        TakePicture("d-" + std::to_string(i));
    }
}

}  // namespace
}  // namespace zandrel
