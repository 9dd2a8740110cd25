#pragma once

#include "client/hud/HudPanel.h"
#include "schema/Types.h"

namespace zandrel {

/// Lets the player show a feeling: a button that opens those that were chosen for the guardian.
class EmoteUI final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;

    void ToggleButtonPanelVisibility();
    void HideButtonPanel();
    /// All who see the player see it, when the server has said so.
    void SendEmote(MetaID emote);

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Build();
    void SetCharacter(MetaID character);
    void AddEmote(MetaID emote);

    SceneObject* emoteButtonPanel = nullptr;
};

}  // namespace zandrel
