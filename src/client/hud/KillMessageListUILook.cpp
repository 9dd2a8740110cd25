/*
 * Lays the lines below each other, aligned to the end, in a panel as large as they are.
 */
#include "client/hud/KillMessageListUI.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/LineLayout.h"

namespace zandrel {

void KillMessageListUI::Build() {
    auto& column = object.Add<ColumnLayout>(4);
    column.align = LayoutAlign::END;
    column.fitsWidth = column.fitsHeight = true;
}

}  // namespace zandrel
