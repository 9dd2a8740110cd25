#pragma once

#include <string>

#include "client/hud/HudPanel.h"

namespace zandrel {

class Text;

/// An announcement below the card at the top: what to do now, who is left, who has won. It slides in from the left,
/// stays, leaves to the right, and a newer one takes its place.
class InstructionPanelManager final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;

    /// Texts as they are read; the lower one may be empty. With a long pause nobody can send it away.
    void Show(const std::string& title, const std::string& subTitle, bool isShortPause, bool isLongPause);
    void Hide();

    void OnCreated() override;
    /// With the match, or it would stand there in the next one.
    void OnDisabled() override { isShown = false; }

private:
    void Build();
    /// A lower text may take two lines, such as the names of three winners.
    void FitToWords();
    void PanelClicked();
    Routine Play(float seconds);
    void Leave();

    // Laid out by `Build`.
    SceneObject* instructionsPanel = nullptr;
    Text* titleText = nullptr;
    Text* subTitleText = nullptr;

    bool isShown = false;
    bool canDismiss = false;
};

}  // namespace zandrel
