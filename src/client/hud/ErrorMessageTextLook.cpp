/*
 * Builds the single outlined label, with the LayoutSize by which ShowErrorText limits its width.
 * It starts inactive, in keeping with a current message of UNINITIALIZED.
 */
#include "client/hud/ErrorMessageText.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void ErrorMessageText::Build() {
    auto& row = object.Add<RowLayout>();
    row.fitsWidth = row.fitsHeight = true;
    messageText = &AddLabel(object, "", 20);
    messageText->outline = style::OUTLINE;
    room = &messageText->object.Add<LayoutSize>();
    messageText->object.SetActive(false);
}

}  // namespace zandrel
