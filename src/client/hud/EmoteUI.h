#pragma once

#include <vector>

#include "client/hud/HudPanel.h"
#include "schema/Types.h"

namespace zandrel {

/// Lets the player show a feeling: a button that opens a choice of faces.
class EmoteUI final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;

    void ToggleButtonPanelVisibility();
    void HideButtonPanel();
    /// All who see the player see it, when the server has said so.
    void SendEmote(MetaID emote);

    void OnCreated() override;
    void OnDisabled() override;

private:
    void Build(const std::vector<MetaID>& emotes);

    SceneObject* emoteButtonPanel = nullptr;
};

}  // namespace zandrel
