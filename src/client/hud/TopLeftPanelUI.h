#pragma once

#include <functional>

#include "client/hud/HudPanel.h"
#include "core/Signal.h"

namespace zandrel {

class CornerSheet;
class Image;

/// What is no part of the fight. The buttons with which one talks stand beside it.
class TopLeftPanelUI final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;
    bool IsShownInFilms() const override { return false; }
    void OnCreated() override;

private:
    void Build();
    SceneObject& AddLine(const char* picture, const char* text, std::function<void()> chosen);
    /// Not everything is offered at any time.
    void UpdateLines();
    void ShowMuteState(bool isMuted);

    CornerSheet* sheet = nullptr;
    Image* soundIcon = nullptr;
    SceneObject* fullScreenLine = nullptr;  // none where nothing else is possible
    SceneObject* reportLine = nullptr;
    SceneObject* inviteLine = nullptr;
    Subscription muteChanges;
};

}  // namespace zandrel
