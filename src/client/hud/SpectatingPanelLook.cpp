#include "client/app/LumoLocalizedBehaviour.h"
#include "client/hud/SpectatingPanel.h"
#include "client/ui/BasicButton.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

/// Points to the left or to the right.
SceneObject& AddArrow(SceneObject& parent, float turn, std::function<void()> click) {
    BasicButton& button = AddBasicButton(parent, "");
    button.object.Rect().SetSize({80, 78});
    SceneObject& arrow = AddRectangle(button.object, "Arrow", {44, 44});
    arrow.Rect().SetAnchoredPosition({0, 4});
    arrow.transform.SetLocalRotation(turn);
    arrow.Add<Image>("interface/arrow");
    button.SetClickCallback(std::move(click));
    return button.object;
}

}  // namespace

void SpectatingPanel::Build() {
    object.Add<RowLayout>(style::GAP);
    spectatePrevButton = &AddArrow(object, -90, [this] { OnSpectateButtonClicked(false); });
    SceneObject& plate = AddRectangle(object, "Plate", {376, 82});
    plate.Add<Image>("interface/tab").color = style::GLASS;
    Text& caption = AddLabel(plate, "", 17);
    caption.color = style::FAINT_TEXT;
    caption.rect.Stretch(8, 48, 8, 6);
    caption.object.Add<LumoLocalizedText>("RoundEnd/Watching");
    watchingText = &AddLabel(plate, "", 28);
    watchingText->style.smallestSize = 16;
    watchingText->rect.Stretch(8, 8, 8, 34);
    spectateNextButton = &AddArrow(object, 90, [this] { OnSpectateButtonClicked(true); });
}

}  // namespace zandrel
