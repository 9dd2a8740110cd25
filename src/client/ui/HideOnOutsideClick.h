#pragma once

#include <vector>

#include "core/Ref.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

/// Hides its object as soon as the player touches the screen beside some places, such as a list and the button that
/// has opened it.
class HideOnOutsideClick final : public Component {
public:
    explicit HideOnOutsideClick(const std::vector<SceneObject*>& areas) : detectionAreas(areas.begin(), areas.end()) {}

    void OnFrame() override;

private:
    std::vector<Ref<SceneObject>> detectionAreas;
};

}  // namespace zandrel
