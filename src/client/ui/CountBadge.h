#pragma once

#include "engine/scene/SceneObject.h"

namespace zandrel {

class Text;

/// On the upper right corner, and hidden at first: how much is new there, or waits.
SceneObject& AddCountBadge(SceneObject& widget, Text*& number);

}  // namespace zandrel
