#pragma once

#include <string_view>

#include "engine/scene/SceneObject.h"

namespace zandrel {

class Text;

/// A few words above something, such as why a button does nothing just now. It is hidden until `ShowTip`.
Text& AddTip(SceneObject& owner, Vector2 size);
/// Fades after a moment.
void ShowTip(Text& tip, std::string_view words);

}  // namespace zandrel
