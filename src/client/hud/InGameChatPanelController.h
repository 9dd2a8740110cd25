/*
 * Declares the panel for the latest chat message, whose single line is reused for each new one.
 */
#pragma once

#include "client/hud/HudPanel.h"
#include "core/Routine.h"
#include "core/Signal.h"

namespace zandrel {

class ElementGroup;
class InGameChatMessageController;
class WaitingAreaUI;
struct ChatMessage;

/// The newest words of the match, for a few seconds.
class InGameChatPanelController final : public HudPanel {
public:
    // Only a reference is kept, so the waiting area must outlive this panel.
    explicit InGameChatPanelController(const WaitingAreaUI& besideButtons) : waitingArea(besideButtons) {}

    bool IsShownIn(UIState state) const override;
    void OnCreated() override;
    // Keeps an old message from reappearing with the panel. Needs the pointers set in `OnCreated`.
    void OnEnabled() override { Hide(); }

private:
    void OnMessage(const ChatMessage& message);
    void Show();
    void Hide();
    Routine FadeOutEventually();

    static constexpr float fadeLength = 0.5F;
    static constexpr float timeTillFade = 4;

    const WaitingAreaUI& waitingArea;
    InGameChatMessageController* singleChatMessageDisplay = nullptr;
    ElementGroup* mainCanvasGroup = nullptr;
    // The running fade, kept so that a newer message can stop it.
    RoutineHandle fading;
    Subscription messages;
};

}  // namespace zandrel
