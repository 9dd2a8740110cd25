#pragma once

#include "engine/scene/Component.h"

namespace zandrel {

class Image;

/// Rays that turn for as long as they are shown.
class TurningLight final : public Component {
public:
    void OnFrame() override;
};

/// Behind everything that its parent has by now. What is to be seen of it stands in its colour.
Image& AddTurningLight(SceneObject& parent, float size);

}  // namespace zandrel
