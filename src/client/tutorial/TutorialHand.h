#pragma once

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "client/tutorial/TutorialHint.h"
#include "core/Signal.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class Image;
class LumoLocalizedText;
class TactraInGameUI;
class Text;

/// Over the control that is to be used next: for a touch screen a finger, which shows the movement whenever the player
/// rests, and says it in red when something else was done. For the mouse an arrow to the button.
class TutorialHand final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::SCREENS;

    explicit TutorialHand(TactraInGameUI& fingers) : sticks(fingers) {}

    /// One that is not set hides it.
    void Show(const TutorialHint& newHint);

    void OnCreated() override;
    void OnFrame() override;

private:
    SceneObject* FindTarget() const;
    Vector2 PlaceOf(const SceneObject& target) const;
    void ShowFinger(const SceneObject& target);
    void ShowArrow(const SceneObject& target);
    void Animate(Vector2 place);
    void NoticeRelease();
    bool IsWrong() const;
    void Flash();

    TactraInGameUI& sticks;
    TutorialHint hint;
    double begin = 0;      // scene time
    double lastInput = 0;  // scene time
    double lastFlash = 0;  // scene time
    // Since the last frame.
    bool tappedOnLeftSide = false;
    bool tappedOnRightSide = false;
    bool releasedAimstick = false;
    bool wasAiming = false;

    Image* thumbImage = nullptr;
    Image* arrow = nullptr;
    SceneObject* words = nullptr;
    Text* thumbText = nullptr;
    LumoLocalizedText* thumbTranslation = nullptr;
    Subscription taps;
};

}  // namespace zandrel
