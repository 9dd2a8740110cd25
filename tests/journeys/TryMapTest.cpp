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
};

TEST_F(TryMap, Royale) {
    Into(NetworkRoomMode::ROYALE_MODE, UIState::CHOOSING_SPAWN);
    Run(2);
    TakePicture("m-spawn");
    InputScript script(client.scene.input);
    script.Click({1050, 520});
    while (!script.IsDone()) { script.Step(); client.Frames(1); }
    Run(0.3);
    TakePicture("m-spawn2");
    SetScreen(844, 390);
    Run(0.3);
    TakePicture("m-spawn");
    SetScreen(1280, 720);
    ASSERT_TRUE(client.RunUntil([&] { return client.hub->uiManager->uiState == UIState::PLAYING; }, 200));
    Run(3);
    TakePicture("m-play");
    Press(Key::C);
    Run(0.2);
    TakePicture("m-large");
    Press(Key::C);
    Run(30);
    TakePicture("m-arrow");
    Press(Key::C);
    Run(0.2);
    TakePicture("m-zone");
    SetScreen(844, 390);
    Run(0.2);
    TakePicture("m-zone");
}

}  // namespace
}  // namespace zandrel
