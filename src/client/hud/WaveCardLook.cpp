#include "client/hud/WaveCard.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void WaveCard::Build() {
    constexpr float ICON = 58;
    constexpr float LEFT = 82;
    object.Rect().SetSize({312, 76});
    auto& ground = object.Add<Image>("interface/tab");
    ground.color = style::GLASS;
    ground.catchesPointer = false;
    SceneObject& icon = AddRectangle(object, "Icon", {ICON, ICON});
    icon.Rect().SetAnchoredPosition({-112, 0});
    icon.Add<Image>("icons/defense").catchesPointer = false;

    stateText = &AddTitle(object, "", 26);
    stateText->style.align = TextAlign::START;
    stateText->style.smallestSize = 15;
    stateText->rect.Stretch(LEFT, 32, 12, 6);
    stageName = &AddLabel(object, "", 16);
    stageName->color = style::FAINT_TEXT;
    stageName->style.align = TextAlign::START;
    stageName->rect.Stretch(LEFT, 8, 90, 42);
    timerText = &AddTitle(object, "", 22);
    timerText->color = Hsv(style::GOLD, 0.55, 1);
    timerText->style.align = TextAlign::RIGHT;
    timerText->rect.Stretch(LEFT, 6, 16, 42);
}

}  // namespace zandrel
