/*
 * Checks how an announcement slides through the screen, by its distance from the middle, and how a
 * touch cuts it short.
 */
#include "HudTest.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/hud/InstructionPanelManager.h"
#include "engine/scene/RectTransform.h"

namespace zandrel {
namespace {

struct InstructionPanelTest : HudTest {
    /// From the middle of the screen; none when nothing is announced.
    std::optional<float> Place() const {
        if (!panel.object.IsActive()) return {};
        return panel.object.FindChild("Announcement")->Rect().AnchoredPosition().x;
    }

    InstructionPanelManager& panel = *hub->uiManager->inGameUIController->instructionPanel;
};

TEST_F(InstructionPanelTest, SlidesInFromTheLeftAndLeavesToTheRight) {
    // Coming takes less than 0.6 s; it still rests in the middle at 1.4 s, is on its way out at
    // 1.8 s and gone by 2.2 s.
    panel.Show("Fight!", "", true, false);
    Run(0.1);
    EXPECT_LT(Place(), -100);
    Run(0.5);
    EXPECT_EQ(Place(), 0);
    Run(0.8);
    EXPECT_EQ(Place(), 0);
    Run(0.4);
    EXPECT_GT(Place(), 100);
    Run(0.4);
    EXPECT_FALSE(Place());
}

TEST_F(InstructionPanelTest, ATouchSendsItAwayAtOnceUnlessItIsImportant) {
    // The unimportant one has to come first: it is gone before the next is shown.
    for (const bool isImportant : {false, true}) {
        panel.Show("Fight!", "", false, isImportant);
        Run(0.2);  // it is still coming
        panel.object.FindBelow<Button>()->Click();
        Run(0.6);
        EXPECT_EQ(Place().has_value(), isImportant);
    }
}

}  // namespace
}  // namespace zandrel
