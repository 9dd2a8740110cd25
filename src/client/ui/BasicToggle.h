#pragma once

#include <string_view>

#include "engine/scene/SceneObject.h"

namespace zandrel {

class Toggle;

/// A switch at the right end of its line, which is heard when the player switches it on.
Toggle& AddBasicToggle(SceneObject& parent, std::string_view label);
/// The same for a toggle of another look, such as a tab.
void LetBeHeard(Toggle& toggle);

}  // namespace zandrel
