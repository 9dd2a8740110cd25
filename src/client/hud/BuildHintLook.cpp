/*
 * Puts one translated line on a half-clear pill that grows with its words.
 */
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/hud/BuildHint.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void BuildHint::Build() {
    auto& ground = object.Add<Image>("interface/pill");
    ground.color = style::EDGE.WithAlpha(0.78F);
    // Neither ground nor text takes the pointer, so clicks meant for building pass through.
    ground.catchesPointer = false;
    auto& row = object.Add<RowLayout>();
    row.fitsWidth = row.fitsHeight = true;
    row.padding = {20, 13, 20, 13};
    Text& line = AddLabel(object, "");
    line.catchesPointer = false;
    line.object.Add<LumoLocalizedText>("InGame/BuildHint");
}

}  // namespace zandrel
