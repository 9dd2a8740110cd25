#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "client/hud/CrystalHealthPanel.h"
#include "client/ui/Bar.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float LEFT = 52;  // of what stands beside the picture

}  // namespace

void CrystalHealthPanel::Build() {
    grid = &object.Add<GridLayout>(Vector2{}, Vector2{8, 8});
    grid->fitsWidth = grid->fitsHeight = true;
}

CrystalHealthPanel::CrystalHealthDisplay CrystalHealthPanel::AddDisplay() {
    CrystalHealthDisplay display;
    display.object = &AddRectangle(object, "Crystal", {});
    auto& ground = display.object->Add<Image>("interface/tab");
    ground.color = style::GLASS;
    ground.catchesPointer = false;
    display.crystalImage = &display.object->Child("Icon").Add<Image>("objects/defense-crystal");
    display.crystalImage->keepsAspect = true;
    display.crystalHPText = &AddLabel(*display.object, "", 15);
    display.crystalHPText->style.align = TextAlign::START;
    display.crystalHPText->rect.Stretch(LEFT, 28, 10, 6);
    display.crystalHPSlider = &display.object->Child("Bar").Add<Bar>();
    display.crystalHPSlider->color = Hsv(style::TEAL, 0.8, 0.9);
    display.crystalHPSlider->edge = 3;
    return display;
}

/// Phones have room for two rows of bars alone: the abilities begin below.
void CrystalHealthPanel::Arrange(const CrystalHealthDisplay& display) const {
    constexpr float ICON = 34;
    const bool hasNumbers = !gameManager.screenManager->IsScreenSmall();
    grid->cell = hasNumbers ? Vector2{240, 58} : Vector2{150, 34};
    grid->columns = hasNumbers ? 1 : 2;
    display.crystalHPText->object.SetActive(hasNumbers);
    RectTransform& icon = display.crystalImage->rect;
    icon.SetAnchors({0, 0}, {0, 1});
    icon.SetOffsetMin({9, 5});
    icon.SetOffsetMax({9 + ICON, -5});
    display.crystalHPSlider->rect.Stretch(LEFT, 8, 12, hasNumbers ? 32 : 8);
}

}  // namespace zandrel
