/*
 * Sets the game's name into a box of 400 by 90, which the text fills.
 */
#include "client/hud/DemoTitlePanel.h"

#include "engine/scene/RectTransform.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void DemoTitlePanel::OnCreated() {
    object.Rect().SetSize({400, 90});
    AddTitle(object, "Zandrel", 64).rect.Stretch();
}

}  // namespace zandrel
