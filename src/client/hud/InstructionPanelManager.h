#pragma once

#include <string>

#include "client/hud/HudPanel.h"
#include "core/Signal.h"

namespace zandrel {

class ElementGroup;
class SceneObject;
class Text;

/// Announces what is to be done now, below the card at the top, and goes by itself.
class InstructionPanelManager final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;

    /// The subtitle may be empty.
    void Show(const std::string& title, const std::string& subtitle, bool isShortPause = false);
    void ResetState();

    void OnCreated() override;
    void OnDisabled() override { ResetState(); }
    void OnFrame() override;

private:
    void Build();

    SceneObject* panel = nullptr;
    ElementGroup* group = nullptr;
    Text* title = nullptr;
    Text* subtitle = nullptr;
    double begin = 0;  // scene time
    double end = 0;
    Subscription instructions;
};

}  // namespace zandrel
