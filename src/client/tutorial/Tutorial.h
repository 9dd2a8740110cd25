#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "core/Routine.h"

namespace zandrel {

class GameManager;

/// Their names are what the backend counts by.
enum class TutorialID {
    uninitialized = 0,
    mobile_gameplay_basics = 1,
    mobile_gameplay_basics_simplified_controls = 2,
};

/// When a tutorial may begin by itself.
enum class TutorialTriggerCondition {
    FirstTimeLoading = 1,         // for somebody who has neither an account nor played it
    SimplifiedControlsGroup = 3,  // for who plays with simplified controls, and for nobody else
};

/// What a step waits for, besides the end of the one before.
enum class TutorialStepTriggerCondition {
    AllEnemiesDead = 3,
    AbilityPickedUp = 4,
};

/// What a step shows of the interface; flags.
enum class TutorialUIVisibility {
    All = -1,
    None = 0,
    LeftStick = 1,
    RightStick = 2,
    Abilities = 4,
    Map = 8,
    Settings = 16,
    DashAbility = 32,
};
constexpr TutorialUIVisibility operator|(TutorialUIVisibility one, TutorialUIVisibility other) {
    return static_cast<TutorialUIVisibility>(static_cast<int>(one) | static_cast<int>(other));
}
constexpr bool Shows(TutorialUIVisibility mask, TutorialUIVisibility part) {
    return (static_cast<int>(mask) & static_cast<int>(part)) == static_cast<int>(part);
}

enum class TutorialAimStickMode {
    Default = 0,
    TapOnly = 1,   // however far a finger is drawn
    DragOnly = 2,  // a tap does not shoot at the nearest enemy
};

/// Something that happens when a step begins; each kind is a struct in `TutorialActions.h`. The step lasts until the
/// routines of all its actions have ended.
class TutorialAction {
public:
    template <class Kind>
    TutorialAction(Kind kind)  // NOLINT(google-explicit-constructor): steps list their actions
        : run([kind = std::move(kind)](GameManager& hub) { return kind.Run(hub); }) {}

    /// The action must outlive the routine.
    Routine Run(GameManager& hub) const { return run(hub); }

private:
    std::function<Routine(GameManager&)> run;
};

struct TutorialStep {
    std::string metricsName;
    std::vector<TutorialStepTriggerCondition> triggerConditions;  // all must hold
    std::vector<TutorialAction> actions;                          // begun together
    float timeout = 0;                                            // seconds; 0 for none
    bool skippable = true;
    bool skipOnReplay = false;
};

struct Tutorial {
    TutorialID tutorialID = TutorialID::uninitialized;
    std::vector<TutorialTriggerCondition> triggerConditions;
    std::vector<TutorialStep> tutorialSteps;
};

/// All there are; those that come first begin first.
const std::vector<Tutorial>& AllTutorials();

}  // namespace zandrel
