#pragma once

#include <vector>

#include "engine/scene/SceneObject.h"

namespace zandrel {

/// Objects and components that come and go together.
struct SwitchSet {
    std::vector<SceneObject*> objects;
    std::vector<Component*> behaviours = {};

    void Set(bool enable) const {
        for (SceneObject* object : objects)
            object->SetActive(enable);
        for (Component* behaviour : behaviours)
            behaviour->SetEnabled(enable);
    }
};

}  // namespace zandrel
