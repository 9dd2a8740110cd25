#include <string>

#include "Journey.h"
#include "TextCheck.h"
#include "client/hud/QuickChatUI.h"
#include "client/hud/TopLeftPanelUI.h"
#include "client/ui/UIManager.h"

namespace zandrel {
namespace {

/// Somebody who plays whole matches by touch: on the narrowest phone, on one with a camera in its glass, on a tablet.
struct PhoneMatchJourney : Journey {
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

    template <class Deeds>
    void OnEachGlass(Deeds deeds) {
        constexpr struct { int width, height, notch; } GLASSES[] = {{844, 390, 47}, {1024, 768, 0}, {667, 375, 0}};
        for (const auto& [width, height, notch] : GLASSES) {
            SetScreen(width, height, notch);
            Run(0.3);
            deeds();
        }
    }
    void TakePictures(const std::string& name) {
        OnEachGlass([&] { TakePicture(name); });
    }
    void ShowSheets(const std::string& when) {
        OnEachGlass([&] {
            TakePicture(when);
            TouchSheet<TopLeftPanelUI>();
            TakePicture(when + "-menu");
            TouchSheet<QuickChatUI>();
            TakePicture(when + "-talk");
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
    Run(1);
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
                 {NetworkRoomMode::RVB, "phone-rvb"},
                 {NetworkRoomMode::WAR, "phone-war"}};
    for (const auto& [mode, name] : modes) {
        Begin(mode);
        ShowSheets(name);
        client.hub->LeaveGame();
        Run(1);
    }
}

TEST_F(PhoneMatchJourney, ToTheEnd) {
    Begin(NetworkRoomMode::ROYALE_MODE);
    Press(Key::ESCAPE);
    Run(0.5);
    TakePictures("phone-leaving");
    Press(Key::ESCAPE);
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
