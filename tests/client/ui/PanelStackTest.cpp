/*
 * Drives the lobby's stack of panels and watches three things together: the order of the stack,
 * the overlay state and whether the lobby's home is seen. Both overlay states use one template,
 * whose panel logs the model it has at each Show. Panels leave by a pop, by their own Close, by
 * the escape key or by connecting for a match.
 */
#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/ui/PanelPage.h"
#include "client/ui/UIController.h"
#include "client/ui/UIManager.h"
#include "engine/scene/Template.h"

namespace zandrel {
namespace {

struct Offer final : UIModel {
    explicit Offer(std::string wanted) : name(std::move(wanted)) {}
    std::string name;
};

class TestPanel final : public UIController {
public:
    void Show() override {
        UIController::Show();
        // A panel pushed without a model has none to cast, so the log gets a fixed word instead of
        // a null being read.
        const Offer* offer = ModelAs<Offer>();
        shown.push_back(offer ? offer->name : "nothing");
    }
    std::vector<std::string> shown;
};

const Template PANEL{"TestPanel", [](SceneObject& panel) {
                         panel.Add<TestPanel>();
                         AddPanelPage(panel, "Lobby/Play");
                     }};

struct PanelStackTest : testing::Test {
    PanelStackTest() {
        panels.AddPanel({OverlayState::OPTIONS, PANEL});
        panels.AddPanel({OverlayState::HELP, PANEL, true});
        client.Frames(1, 0.1);
    }
    OverlayState Overlay() const { return client.hub->uiManager->overlayState; }
    bool IsHomeSeen() const { return client.hub->uiManager->Layer(ScreenLayer::PANELS).FindChild("Lobby")->IsActive(); }

    TestClient client;
    // Initialised from client, so it must stay declared after it.
    LobbyUIManager& panels = *client.hub->lobbyUIManager;
};

TEST_F(PanelStackTest, TheTopmostPanelAloneIsSeen) {
    panels.PushUI(OverlayState::OPTIONS, std::make_shared<Offer>("chest"));
    // Fetched while this panel is on top, because the reference is needed later when another one
    // covers it.
    auto& shop = *panels.GetUIController<TestPanel>();
    EXPECT_FALSE(IsHomeSeen());
    panels.PushUI(OverlayState::HELP);
    // The contents are listed from the top down, so the panel pushed last comes first.
    EXPECT_EQ(panels.UIStackContents(), "HELP,OPTIONS");
    EXPECT_EQ(Overlay(), OverlayState::HELP);
    EXPECT_FALSE(shop.object.IsActive());

    panels.PopUI();
    EXPECT_EQ(Overlay(), OverlayState::OPTIONS);
    // Show ran once for the push and once more when the pop uncovered the panel. The second entry
    // proves that the model was kept while it was covered.
    EXPECT_EQ(shop.shown, (std::vector<std::string>{"chest", "chest"})) << "it lost what it had been told";
    shop.Close();
    EXPECT_EQ(Overlay(), OverlayState::NONE);
    EXPECT_TRUE(IsHomeSeen());
    // The stack is already empty here, so a further pop must do nothing.
    panels.PopUI();
}

TEST_F(PanelStackTest, AWayIntoAMatchClosesAllPanels) {
    panels.PushUI(OverlayState::OPTIONS);
    panels.PushUI(OverlayState::HELP);
    client.hub->ConnectForPlay();
    EXPECT_EQ(panels.UIStackContents(), "");
    // An empty stack alone does not bring the home back: the loading overlay has taken the place
    // of the panels.
    EXPECT_EQ(Overlay(), OverlayState::LOADING);
    EXPECT_FALSE(IsHomeSeen());
}

TEST_F(PanelStackTest, EscapeGoesBack) {
    panels.PushUI(OverlayState::OPTIONS);
    client.scene.input.Add({.kind = InputEvent::Kind::KEY_DOWN, .key = Key::ESCAPE});
    client.Frames(1, 0.1);
    EXPECT_FALSE(panels.IsPanelOpen());
}

}  // namespace
}  // namespace zandrel
