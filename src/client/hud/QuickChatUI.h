#pragma once

#include "client/hud/HudPanel.h"
#include "core/Signal.h"
#include "protocol/events/ChatType.h"

namespace zandrel {

class CornerSheet;

/// What a player can say in a match: phrases that everybody reads in their own language, and words of their own.
class QuickChatUI final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;
    void OnCreated() override;
    void OnEnabled() override { ShowTextChatButton(); }
    void OnFrame() override;

private:
    void Build();
    void ShowTextChatButton();
    void OnTextChatButtonClicked();
    /// Only the player reads it.
    void TellPlayer(const char* textID) const;

    CornerSheet* sheet = nullptr;
    SceneObject* textChatButton = nullptr;
    bool wasFree = false;  // nothing else takes the keys
    bool opensChat = false;
    Subscription prefChanges;
};

}  // namespace zandrel
