#include <string>

#include "Journey.h"
#include "client/hud/QuickChatUI.h"
#include "client/hud/TopLeftPanelUI.h"
#include "client/ui/UIManager.h"

namespace zandrel {
namespace {

/// Somebody who plays whole matches by touch: on the narrowest phone, on one with a camera in its glass, on a tablet.
struct PhoneMatchJourney : Journey {
    using Journey::Run;

    PhoneMatchJourney() {
        SetScreen(667, 375);
        Touch(NOWHERE);
    }
    void Touch(Vector2 place) {
        TouchAndDraw(place, place);
        LiftFinger(place);
        Run(0.3);
    }
    template <class Panel>
    void TouchSheet() {
        const Panel* panel = FindPart<Panel>();
        ASSERT_TRUE(panel);
        Touch(PlaceOf(panel->object.template FindBelow<CornerSheet>(SceneObject::Finding::ACTIVE)->object));
    }

    void TakePictures(const std::string& name) { TakePicturesByTouch(name, *this); }
    void ShowSheets(const std::string& when) {
        OnEachGlass(*this, [&] {
            TakePictureByTouch(when);
            TouchSheet<TopLeftPanelUI>();
            TakePictureByTouch(when + "-menu");
            TouchSheet<QuickChatUI>();
            TakePictureByTouch(when + "-talk");
            TouchSheet<QuickChatUI>();
        });
    }
    void Begin(NetworkRoomMode mode) {
        ASSERT_TRUE(client.Play(mode));
        ASSERT_TRUE(client.RunUntil([this] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120));
        Run(1);
        ASSERT_TRUE(client.RunUntil([this] { return client.hub->uiManager->uiState == UIState::PLAYING; }, 30));
        Run(3);
    }

    static constexpr Vector2 NOWHERE{330, 20};
};

TEST_F(PhoneMatchJourney, WhileOneWaits) {
    ASSERT_TRUE(client.Play(NetworkRoomMode::ROYALE_MODE));
    Run(3);
    ShowSheets("phone-waiting");
    ASSERT_TRUE(client.RunUntil([this] { return client.hub->uiManager->uiState == UIState::CHOOSING_SPAWN; }, 120));
    Run(1);
    TakePictures("phone-start");
}

TEST_F(PhoneMatchJourney, EachModeIsPlayed) {
    const struct {
        NetworkRoomMode mode;
        const char* name;
    } modes[] = {{NetworkRoomMode::ROYALE_MODE, "phone-royale"},
                 {NetworkRoomMode::HOLD_THE_GOLD, "phone-gold"},
                 {NetworkRoomMode::DEFENSE, "phone-defense"},
                 {NetworkRoomMode::RVB, "phone-rvb"}};
    for (const auto& [mode, name] : modes) {
        Begin(mode);
        ShowSheets(name);
        client.hub->LeaveGame();
        Run(1);
    }
}

TEST_F(PhoneMatchJourney, ToTheEnd) {
    Begin(NetworkRoomMode::ROYALE_MODE);
    Await("Watch", 300);
    Run(2);
    TakePictures("phone-out");
    Click("Watch");
    Run(3);
    TakePictures("phone-watching");
    Await("The match is over", 300);
    Run(2);
    TakePictures("phone-over");
    Click("Continue");
    Run(2);
    TakePictures("phone-rewards");
}

}  // namespace
}  // namespace zandrel
