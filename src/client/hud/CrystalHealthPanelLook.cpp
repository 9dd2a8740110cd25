#include "client/hud/CrystalHealthPanel.h"
#include "client/ui/Bar.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void CrystalHealthPanel::Build() {
    auto& column = object.Add<ColumnLayout>(8);
    column.fitsWidth = column.fitsHeight = true;
}

CrystalHealthPanel::CrystalHealthDisplay CrystalHealthPanel::AddDisplay() {
    constexpr Vector2 SIZE{240, 58};
    constexpr float LEFT = 52;
    CrystalHealthDisplay display;
    display.object = &AddRectangle(object, "Crystal", SIZE);
    auto& ground = display.object->Add<Image>("interface/tab");
    ground.color = style::GLASS;
    ground.catchesPointer = false;
    SceneObject& icon = AddRectangle(*display.object, "Icon", {34, 46});
    icon.Rect().SetAnchoredPosition({-94, 0});
    display.crystalImage = &icon.Add<Image>("objects/defense-crystal");
    display.crystalImage->keepsAspect = true;
    display.crystalHPText = &AddLabel(*display.object, "", 15);
    display.crystalHPText->style.align = TextAlign::START;
    display.crystalHPText->rect.Stretch(LEFT, 28, 10, 6);
    SceneObject& bar = display.object->Child("Bar");
    bar.Rect().Stretch(LEFT, 8, 12, 32);
    display.crystalHPSlider = &bar.Add<Bar>();
    display.crystalHPSlider->color = Hsv(style::TEAL, 0.8, 0.9);
    display.crystalHPSlider->edge = 3;
    return display;
}

}  // namespace zandrel
