#pragma once

#include <functional>

#include "client/hud/HudPanel.h"
#include "core/Signal.h"

namespace zandrel {

class CornerSheet;
class Image;

/// What is no part of the fight. It opens over the arena, beside what stands below the button.
class TopLeftPanelUI final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;
    bool IsShownInFilms() const override { return false; }
    void OnCreated() override;

private:
    void Build();
    SceneObject& AddLine(const char* picture, const char* text, std::function<void()> chosen);
    void Open();
    /// Not everything is offered at any time.
    void UpdateLines();
    void ShowMuteState(bool isMuted);

    CornerSheet* sheet = nullptr;
    Image* soundIcon = nullptr;
    SceneObject* reportLine = nullptr;
    SceneObject* inviteLine = nullptr;
    Subscription muteChanges;
};

}  // namespace zandrel
