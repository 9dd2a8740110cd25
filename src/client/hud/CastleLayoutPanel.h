#pragma once

#include "client/hud/HudPanel.h"

namespace zandrel {

class BasicButton;

/// For whoever lays out a map by building freely: keeps it as it stands, and plays on it again.
class CastleLayoutPanel final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;
    void OnCreated() override;

    BasicButton* saveCastleButton = nullptr;
    BasicButton* loadCastleButton = nullptr;
};

}  // namespace zandrel
