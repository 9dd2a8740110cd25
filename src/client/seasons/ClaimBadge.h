#pragma once

#include "engine/scene/SceneObject.h"

namespace zandrel {

class Text;

/// On the upper right corner: how many rewards wait there.
SceneObject& AddClaimBadge(SceneObject& widget, Text*& number);

}  // namespace zandrel
