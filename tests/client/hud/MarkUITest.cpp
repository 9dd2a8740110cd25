/*
 * Presses the button of the marks without having chosen one and expects to be told where they are
 * found.
 */
#include "HudTest.h"
#include "client/hud/MarkUI.h"
#include "engine/ui/Button.h"

namespace zandrel {
namespace {

using MarkUITest = HudTest;

TEST_F(MarkUITest, WhoHasNoneIsToldSo) {
    auto* marks = hub->object.FindBelow<MarkUI>();
    ASSERT_TRUE(marks);
    marks->object.FindBelow<Button>()->Click();
    EXPECT_TRUE(Sees("No marks chosen. You find them under Guardians."));
}

}  // namespace
}  // namespace zandrel
