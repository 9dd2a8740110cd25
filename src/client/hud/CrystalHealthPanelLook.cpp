/*
 * Makes the row and, on request, one cell for a crystal with its picture, name, bar and
 * percentage. Texts stay empty and the width is 0 until UpdateStatus fills them in.
 */
#include "client/hud/CrystalHealthPanel.h"
#include "client/ui/Bar.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void CrystalHealthPanel::Build() {
    auto& row = object.Add<RowLayout>();
    row.fitsWidth = row.fitsHeight = true;
}

CrystalHealthPanel::CrystalHealthDisplay CrystalHealthPanel::AddDisplay() {
    constexpr float HEIGHT = 80;
    constexpr float LEFT = 38;  // of what stands beside the picture
    CrystalHealthDisplay display;
    display.object = &object.Child("Crystal");
    display.object->Add<LayoutSize>(0, HEIGHT);
    display.crystalImage = &display.object->Child("Icon").Add<Image>("objects/defense-crystal");
    display.crystalImage->keepsAspect = true;
    display.crystalImage->catchesPointer = false;
    RectTransform& icon = display.crystalImage->rect;
    // Anchored to the left edge over the full height, so the offsets leave a picture 32 wide and
    // 34 high, beside the bar and percentage.
    icon.SetAnchors({0, 0}, {0, 1});
    icon.SetOffsetMin({2, 8});
    icon.SetOffsetMax({LEFT - 4, -38});

    display.name = &AddLabel(*display.object, "");
    display.name->style.align = TextAlign::START;
    display.name->style.wraps = false;
    display.name->style.smallestSize = style::TEXT_SIZE;
    // The insets cut the height of 80 into bands, counted from below: the bar from 8 to 18, the
    // percentage from 18 to 44 and the name from 44 to 70.
    display.name->rect.Stretch(8, 44, 2, 10);
    display.crystalHPSlider = &display.object->Child("Bar").Add<Bar>();
    display.crystalHPSlider->color = Hsv(style::TEAL, 0.8, 0.9);
    display.crystalHPSlider->edge = 3;
    display.crystalHPSlider->rect.Stretch(LEFT, 8, 12, 62);
    display.crystalHPText = &AddLabel(*display.object, "");
    display.crystalHPText->style.wraps = false;
    display.crystalHPText->outline = 2.5F;
    display.crystalHPText->rect.Stretch(LEFT, 18, 12, 36);
    return display;
}

}  // namespace zandrel
