/*
 * Lays out the spectating panel as a row: a button back, a plate with the caption and the watched
 * name, and a button forward. Both buttons lead to the same click handler and differ in the
 * direction they pass.
 */
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/hud/SpectatingPanel.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ScreenLooks.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

SceneObject& AddStep(SceneObject& parent, bool isBack, std::function<void()> click) {
    BasicButton& button = AddBasicButton(parent, "");
    button.object.Rect().SetSize({80, 78});
    AddArrow(button, isBack);
    button.SetClickCallback(std::move(click));
    return button.object;
}

}  // namespace

void SpectatingPanel::Build() {
    object.Add<RowLayout>(style::GAP);
    spectatePrevButton = &AddStep(object, true, [this] { OnSpectateButtonClicked(false); });
    SceneObject& plate = AddRectangle(object, "Plate", {376, 82});
    plate.Add<Image>("interface/tab").color = style::GLASS;
    Text& caption = AddLabel(plate, "");
    caption.color = style::FAINT_TEXT;
    // Caption and name share the plate of height 82 without overlapping: 82 - 48 - 6 leaves 28 for
    // the caption, and 82 - 8 - 34 leaves 40 for the name below.
    caption.rect.Stretch(8, 48, 8, 6);
    caption.object.Add<LumoLocalizedText>("RoundEnd/Watching");
    watchingText = &AddLabel(plate, "", 28);
    watchingText->style.smallestSize = style::TEXT_SIZE;
    watchingText->rect.Stretch(8, 8, 8, 34);
    spectateNextButton = &AddStep(object, false, [this] { OnSpectateButtonClicked(true); });
}

}  // namespace zandrel
