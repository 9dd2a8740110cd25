#pragma once

#include <string>

#include "engine/scene/SceneObject.h"

namespace zandrel {

class Text;

/// On the upper right corner, and hidden at first: how much is new there, or waits.
SceneObject& AddCountBadge(SceneObject& widget, Text*& number);
/// What stands on it: nothing for none, and "99+" for more than there is room for.
std::string CountText(int count);

}  // namespace zandrel
