#include "client/hud/InstructionPanelManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void InstructionPanelManager::Build() {
    constexpr Vector2 SIZE{440, 84};
    constexpr float LINE_INSET = 18;
    constexpr float LINE_HEIGHT = 4;
    auto& column = object.Add<ColumnLayout>();
    column.fitsWidth = column.fitsHeight = true;
    panel = &AddRectangle(object, "Announcement", SIZE);
    panel->Add<Image>("interface/tab").color = style::GLASS;
    group = &panel->Add<ElementGroup>();
    group->catchesPointer = false;

    SceneObject& words = panel->Child("Words");
    words.Rect().Stretch(LINE_INSET, LINE_HEIGHT, LINE_INSET, 0);
    auto& lines = words.Add<ColumnLayout>(2);
    lines.spread = LayoutAlign::MIDDLE;
    title = &AddTitle(words, "", 30);
    subtitle = &AddLabel(words, "", 18);
    title->style.wraps = subtitle->style.wraps = false;

    SceneObject& line = panel->Child("Line");
    line.Rect().SetAnchors({0, 0}, {1, 0});
    line.Rect().SetOffsetMin({LINE_INSET, 0});
    line.Rect().SetOffsetMax({-LINE_INSET, LINE_HEIGHT});
    line.Add<Image>().color = Color::Hex(0xF0B32E);
    panel->SetActive(false);
}

}  // namespace zandrel
