#pragma once

#include <array>

#include "engine/scene/Component.h"

namespace zandrel {

class ElementGroup;
class Image;
class Template;

/// Eight diamonds that light up one after the other. After a short wait nothing was to be seen of it.
class LoadingSpinner final : public Component {
public:
    static constexpr float HIDDEN_SECONDS = 0.3F;

    /// Stops everything else while the game waits for somebody.
    static const Template DIALOG;

    explicit LoadingSpinner(ElementGroup& whole) : group(whole) {}

    void OnEnabled() override;
    void OnFrame() override;

    std::array<Image*, 8> diamonds{};

private:
    ElementGroup& group;
    float shownFor = 0;
};

/// Within something that has another size than the whole screen.
LoadingSpinner& AddSpinner(SceneObject& parent, float radius);

}  // namespace zandrel
