#pragma once

#include "client/hud/HudPanel.h"
#include "schema/Types.h"

namespace zandrel {

class CornerSheet;

/// Lets the player show a feeling: a button that opens those that were chosen for the guardian.
class EmoteUI final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;

    void OnCreated() override;
    void OnEnabled() override;

private:
    /// All who see the player see it, when the server has said so.
    void SendEmote(MetaID emote) const;

    CornerSheet* emoteButtonPanel = nullptr;
};

}  // namespace zandrel
