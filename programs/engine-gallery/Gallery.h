#pragma once

#include <cstddef>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace zandrel {

class Toggle;

/// The navigation bar, and the page that it has opened.
class Gallery final : public Component {
public:
    Gallery();

    void Open(std::size_t page);
    void OnFrame() override;

private:
    void AddBar();
    void AddTab(SceneObject& bar, std::size_t page);

    std::vector<Toggle*> tabs;
    Ref<SceneObject> opened;
};

/// Makes all that the gallery needs in an empty scene.
Gallery& OpenGallery(Scene& scene, std::size_t page = 0);

}  // namespace zandrel
