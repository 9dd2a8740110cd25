#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace zandrel {

class DialogFrame;

/// On the frame of a dialog: for trying out how it fits what is put into it.
class DialogFrameTester final : public Component {
public:
    SceneObject* contentTransform = nullptr;
    /// What belongs to the frame itself.
    std::vector<SceneObject*> fixedContentTransforms;

    void RemoveTestContent() const;
    void ResizeToContents() const;

    void OnEnabled() override;

private:
    DialogFrame* dialogFrame = nullptr;
};

}  // namespace zandrel
