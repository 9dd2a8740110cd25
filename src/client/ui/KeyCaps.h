#pragma once

#include <vector>

#include "client/app/PlayerPrefKey.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

class KeyBindings;

/// The keys for these inputs, as the player's keyboard has them, each as a child of `row`.
void AddKeyCaps(SceneObject& row, const KeyBindings& bindings, const std::vector<PlayerPrefKey>& inputs);

/// With the button that attacks: the right one for who has swapped them.
void AddMouse(SceneObject& row, float height);

}  // namespace zandrel
