#pragma once

namespace zandrel {

enum class TutorialAnimation { Uninitialized = 0, DragLeft = 1, DragRight = 2, QuickTap = 3 };
enum class TutorialAnimTarget { Uninitialized = 0, LeftStick = 1, RightStick = 2, AbilityButton = 3, DashButton = 4 };

/// What the player's hand shall do, and with which control. A finger is shown to who plays by touch, to others their
/// keys.
struct TutorialHint {
    TutorialAnimation anim = TutorialAnimation::Uninitialized;
    TutorialAnimTarget target = TutorialAnimTarget::Uninitialized;
    /// Seconds without any input before the finger shows it.
    float animDelay = 1.5F;

    bool IsSet() const {
        return anim != TutorialAnimation::Uninitialized && target != TutorialAnimTarget::Uninitialized;
    }
};

}  // namespace zandrel
