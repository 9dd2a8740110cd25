#pragma once

#include <string>

#include "client/hud/HudPanel.h"
#include "client/tutorial/TutorialHint.h"
#include "core/Signal.h"
#include "engine/scene/Rectangle.h"

namespace zandrel {

class Image;
class LayoutSize;
class LumoLocalizedText;
class TactraInGameUI;
class Text;
class TutorialHand;

/// Leaves the lesson, at any moment.
class TutorialSkipButton final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;
    void SetOffered(bool isOffered);
    void OnCreated() override;

private:
    bool offered = false;
};

/// What the player shall do next: a guardian says it, with the keys for it, and on a touch screen a finger shows it.
class TutorialUI final : public HudPanel {
public:
    TutorialUI(TactraInGameUI& fingers, TutorialSkipButton& skip) : sticks(fingers), skipButton(skip) {}

    bool IsShownIn(UIState state) const override;

    /// A text by its id; without one only the hint is shown.
    void Show(const std::string& locID, bool showHowToHoldDevice, const TutorialHint& newHint);
    void Hide();
    /// The text stays until the next one.
    void Reset();
    /// In pixels of the screen; empty while nothing is said.
    Rectangle CoveredArea() const;
    void SetSkipButtonActive(bool isActive) { skipButton.SetOffered(isActive); }

    void OnCreated() override;
    void OnFrame() override;

private:
    void Build();
    void BuildHowToHoldDevice();
    bool HidesOpponent() const;
    /// As the player plays now.
    void ShowHint();
    void ShowKeys();

    TactraInGameUI& sticks;
    TutorialSkipButton& skipButton;
    bool isShown = false;
    bool showsHowToHoldDevice = false;
    TutorialHint hint;
    bool hasShot = false;  // the catapult: there is no more to show

    // Laid out by `Build`.
    Image* ground = nullptr;
    Text* words = nullptr;
    LumoLocalizedText* portraitPanelText = nullptr;
    LayoutSize* wordsSize = nullptr;
    SceneObject* keys = nullptr;
    SceneObject* holdDevicePanel = nullptr;
    TutorialHand* hand = nullptr;

    Subscription wayChanges;
    Subscription keyChanges;
    Subscription sizeChanges;
    Subscription shots;
};

}  // namespace zandrel
