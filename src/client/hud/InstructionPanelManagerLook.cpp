/*
 * Builds the announcement and fits its height to the words. The panel's own object stays in place
 * while its child, which carries ground, button and texts, slides. `FitToWords` measures the lower
 * text, so that must be set before.
 */
#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "client/hud/InstructionPanelManager.h"
#include "client/hud/SignGround.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr Vector2 SIZE{520, 72};
constexpr float HEIGHT_ON_PHONES = 64;
constexpr float BESIDE_WORDS = 12;

}  // namespace

void InstructionPanelManager::Build() {
    constexpr Vector2 LINE{480, 4};
    object.Rect().SetSize(SIZE);
    instructionsPanel = &AddRectangle(object, "Announcement", SIZE);
    auto& ground = instructionsPanel->Add<Image>("interface/tab");
    ground.color = SIGN_GROUND;
    auto& button = instructionsPanel->Add<Button>();
    button.reaction = Control::Reaction::NONE;
    button.Clicked.Add([this] { PanelClicked(); });

    // Centred 2 above the lower edge and 4 high, so it lies flush with that edge.
    AddImage(*instructionsPanel, "Line", "", {0.5F, 0}, {0, LINE.y / 2}, LINE).color = style::MARK;

    SceneObject& words = instructionsPanel->Child("Words");
    words.Rect().Stretch(BESIDE_WORDS, 0, BESIDE_WORDS, 0);
    words.Add<ColumnLayout>(2).spread = LayoutAlign::MIDDLE;
    titleText = &AddTitle(words, "", 27);
    titleText->style.wraps = false;
    // A long title stays on one line and may shrink to this size instead.
    titleText->style.smallestSize = 19;
    subTitleText = &AddLabel(words, "");
}

void InstructionPanelManager::FitToWords() {
    constexpr float ENDLESS = 10000;
    const float room = SIZE.x - 2 * BESIDE_WORDS;
    // The height at the real width, 520 - 24 = 496, less that on one endless line, is what
    // wrapping adds. If one line takes 20 and two take 40, the panel grows from 72 to 92; without
    // wrapping nothing is added.
    const float more = subTitleText->PreferredHeight(room) - subTitleText->PreferredHeight(ENDLESS);
    const float height = gameManager.screenManager->IsScreenSmall() ? HEIGHT_ON_PHONES : SIZE.y;
    for (SceneObject* each : {&object, instructionsPanel})
        each->Rect().SetSize({SIZE.x, height + more});
}

}  // namespace zandrel
