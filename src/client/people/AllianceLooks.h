#pragma once

#include "engine/scene/SceneObject.h"

namespace zandrel {

class BasicButton;

// What the screens of alliances share.

/// The shield of all alliances before its rays, in a column. It gives way where the column has too little room.
SceneObject& AddAllianceCrest(SceneObject& column, float height);
/// What it costs to found one, beside the button's own words.
void AddAlliancePrice(BasicButton& button);

}  // namespace zandrel
