#include "client/hud/InstructionPanelManager.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void InstructionPanelManager::Build() {
    constexpr Vector2 SIZE{480, 84};
    constexpr Vector2 LINE{440, 4};
    object.Rect().SetSize(SIZE);
    instructionsPanel = &AddRectangle(object, "Announcement", SIZE);
    visibility = &instructionsPanel->Add<ElementGroup>();
    auto& ground = instructionsPanel->Add<Image>("interface/tab");
    ground.color = style::EDGE.WithAlpha(0.74F);
    auto& button = instructionsPanel->Add<Button>();
    button.reaction = Control::Reaction::NONE;
    button.Clicked.Add([this] { PanelClicked(); });

    SceneObject& line = AddRectangle(*instructionsPanel, "Line", LINE);
    line.Rect().SetAnchoredPosition({0, (LINE.y - SIZE.y) / 2});
    line.Add<Image>().color = style::MARK;

    SceneObject& words = AddRectangle(*instructionsPanel, "Words", SIZE);
    words.Add<ColumnLayout>(2).spread = LayoutAlign::MIDDLE;
    titleText = &AddTitle(words, "", 27);
    titleText->style.wraps = false;
    titleText->style.smallestSize = 19;
    subTitleText = &AddLabel(words, "");
    subTitleText->style.wraps = false;
}

}  // namespace zandrel
