#pragma once

#include "core/Signal.h"
#include "engine/scene/Component.h"

namespace zandrel {

class SpriteRenderer;

/// A disc on the ground that shows how far something reaches, and whose it is.
class EffectArea final : public Component {
public:
    /// On a new child of this object; nothing is shown yet.
    static EffectArea& Below(SceneObject& parent);

    void Show(float radius);
    void Hide();
    /// Breathes for as long as it is shown.
    void Pulse();

    void OnCreated() override;

private:
    void ShowSide();

    SpriteRenderer* disc = nullptr;
    Subscription watching;
};

}  // namespace zandrel
