/*
 * Lays both warning pills in a row that takes its size from them, and sets the pointers that the
 * methods for showing and hiding use unchecked.
 */
#include "client/hud/ConnectionSigns.h"
#include "client/hud/InfoPill.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Style.h"

namespace zandrel {

void ConnectionSigns::Build() {
    constexpr Color WARNING = Color::Hex(0x8C2F38);
    auto& row = object.Add<RowLayout>(style::GAP);
    row.fitsWidth = row.fitsHeight = true;
    badConnection = &InfoPill::Add(object, "icons/bad-connection", WARNING);
    movementLimited = &InfoPill::Add(object, "icons/movement-limited", WARNING);
}

}  // namespace zandrel
