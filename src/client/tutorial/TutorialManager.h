#pragma once

#include <map>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/tutorial/Tutorial.h"
#include "client/tutorial/TutorialMetrics.h"
#include "core/Ref.h"
#include "core/Signal.h"
#include "schema/Types.h"

namespace zandrel {

class PlayerHandler;
class SceneObject;
class TutorialMarks;
class TutorialUI;

/// Of a scene: whether somebody new is led through the tutorial first. Not in runs without a person.
struct TutorialOffer {
    explicit TutorialOffer(Scene&) {}

    bool isOn = false;
};

/// Leads somebody new through the first match, step by step (`AllTutorials`). Everybody else asks it what the player is
/// to see of the interface so far.
class TutorialManager final : public ClientManagerBehaviour {
public:
    /// Of the account: it is never offered again.
    static constexpr const char* PLAYER_PREFS_FIRST_TUTORIAL_KEY = "hasPlayedFirstTutorial";

    TutorialManager();

    void PlayTutorial(TutorialID tutorialID);
    /// False when none is due.
    bool TryPlayNextTutorial();
    bool IsTutorialActive() const { return currentTutorial != nullptr; }
    /// Somebody without an account who has not played it.
    bool IsFirstTimeLoading() const;
    TutorialID GetFirstTutorialID() const;
    /// It is known by now whether one begins by itself.
    bool IsInitialized() const { return isInitialized; }

    /// Always true outside of a tutorial.
    bool IsShown(TutorialUIVisibility part) const { return !IsTutorialActive() || Shows(tutorialUIVisibility, part); }
    bool IsAbilityButtonWhitelisted(AbilityType ability) const;
    /// Whether the player has the ability from home in the match. Tutorials let them find their first one.
    bool BringsAbility() const { return !IsTutorialActive() || originalAbility != AbilityType::UNINITIALIZED; }
    TutorialAimStickMode AimStickMode() const {
        return IsTutorialActive() ? aimStickMode : TutorialAimStickMode::Default;
    }
    Signal<TutorialUIVisibility> TutorialUIVisibilityChanged;

    // --- For the actions
    // ----------------------------------------------------------------------------------------------

    void SetCharacterAndAbility(ObjectType newCharacter, AbilityType newAbility);
    void SetAbilitiesWhitelist(const std::vector<AbilityType>& abilities) { abilitiesWhitelist = abilities; }
    void SetAimStickMode(TutorialAimStickMode mode) { aimStickMode = mode; }
    void SetTutorialUIVisibility(TutorialUIVisibility visibleMask);
    void SetTutorialMapLoaded() { isTutorialMapLoaded = true; }
    void SetCurrentDialog(SceneObject* dialog) { currentDialog = Ref<SceneObject>(dialog); }
    void OnReachedTargetPosition();
    TutorialMarks& Marks() const { return *marks; }
    TutorialUI* tutorialUI = nullptr;

    /// Passes over all steps from here on that can be skipped.
    void OnSkipButtonClicked();

    void OnCreated() override;
    void OnFrame() override;

private:
    using StepCondition = TutorialStepTriggerCondition;

    Routine WaitForServices();
    const Tutorial* GetNextTutorial() const;
    bool AreTriggerConditionsMet(const Tutorial& tutorial) const;
    void Begin(const Tutorial& tutorial);
    const TutorialStep& CurrentStep() const;

    void GoToNextTutorialStep();
    void StopActions();
    Routine RunTutorialActions(const TutorialStep& step);
    bool AreTriggerConditionsMet(const TutorialStep& step) const;
    bool AllEnemiesAreDead() const;

    void FinishTutorial();
    void AbortTutorial();
    void ForgetTutorial();
    void MarkFirstTutorialAsPlayed();
    void ResetCharacterAndAbility();

    TutorialMetrics metrics;
    TutorialMarks* marks = nullptr;
    bool isInitialized = false;

    const Tutorial* currentTutorial = nullptr;
    int stepIndex = -1;
    double stepStartTime = 0;
    RoutineHandle actions;
    bool actionsAreRunning = false;
    bool isTutorialMapLoaded = false;
    bool isFirstTime = false;
    Ref<SceneObject> currentDialog;
    TutorialUIVisibility tutorialUIVisibility = TutorialUIVisibility::None;
    TutorialAimStickMode aimStickMode = TutorialAimStickMode::Default;
    std::vector<AbilityType> abilitiesWhitelist;
    std::map<TutorialID, int> completedSteps;  // the last one of each

    // What the player had chosen, while a tutorial has chosen something else.
    ObjectType originalCharacter = ObjectType::UNINITIALIZED;
    AbilityType originalAbility = AbilityType::UNINITIALIZED;
    Subscription accountLoaded;
};

}  // namespace zandrel
