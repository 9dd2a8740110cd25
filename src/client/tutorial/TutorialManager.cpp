/*
 * Chooses the tutorial that is due and plays its steps in order. After WaitForServices, Begin
 * resets the state and GoToNextTutorialStep starts the actions of a step; OnFrame moves on when
 * they have ended and the conditions of the following step hold. A timeout and the skip button
 * take the same way, which leads to FinishTutorial behind the last step, while a return to the
 * lobby leads to AbortTutorial. These methods share currentTutorial and stepIndex, where null and
 * -1 stand for no tutorial.
 */
#include "client/tutorial/TutorialManager.h"

#include <algorithm>
#include <utility>

#include "accounts/ABConfigManager.h"
#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/lobby/SingleMatches.h"
#include "client/player/PlayerHandler.h"
#include "client/startup/ClientConfigManager.h"
#include "client/tutorial/TutorialMarks.h"
#include "client/tutorial/TutorialUI.h"
#include "client/ui/Closeable.h"
#include "client/ui/DialogManager.h"
#include "core/LoggerBase.h"
#include "core/Names.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// Abilities that the player's type starts with do not count, even when one of them is held.
// Holding nothing gives false.
bool HasPickedUpAnyAbility(const PlayerHandler& player, const GameData& data) {
    const auto& own = data.GetStartingAbilitiesPerObjectType(player.Type());
    return std::ranges::any_of(player.Abilities().currentAbilities, [&own](const AbilityInformation& held) {
        return std::ranges::find(own, held.abilityType) == own.end();
    });
}

}  // namespace

TutorialManager::TutorialManager() : metrics(gameManager) {}

void TutorialManager::OnCreated() {
    marks = &object.Child("TutorialMarks").Add<TutorialMarks>();
    Start(WaitForServices());
}

// --- Which one, and when ---------------------------------------------------------------------------------------------

Routine TutorialManager::WaitForServices() {
    // All of it must hold at the same moment: a dialog that is open when the data arrives still
    // delays the start.
    const std::function<bool()> isReady = [this] {
        return gameManager.backendService->IsUserDataLoaded() && gameManager.configManager->HasConfiguration() &&
               gameManager.abConfigManager->IsLoaded() && gameManager.gameState == GameState::LOBBY &&
               !gameManager.dialogManager->IsDialogShowing();
    };
    co_await Until(isReady);
    isInitialized = true;
    // One that was begun through PlayTutorial during the wait is not replaced.
    if (gameManager.tutorialOffer.isOn && !IsTutorialActive()) TryPlayNextTutorial();
}

bool TutorialManager::IsFirstTimeLoading() const {
    const DrovanBackendService& backend = *gameManager.backendService;
    if (!backend.IsAuthenticatedForMeta()) {
        Log().Error("Tutorial expected backendService.IsAnonymous to be set");
        return false;
    }
    // A registered account is never a first time, whatever its flag says.
    return !backend.IsAuthenticatedWithRegisteredAccount() &&
           !backend.userAccountData.IsFlagSet(PLAYER_PREFS_FIRST_TUTORIAL_KEY);
}

// Which tutorial counts as the first depends on the controls; finishing that one marks the
// account.
TutorialID TutorialManager::GetFirstTutorialID() const {
    return Shared().useSimplifiedControls ? TutorialID::mobile_gameplay_basics_simplified_controls
                                          : TutorialID::mobile_gameplay_basics;
}

bool TutorialManager::AreTriggerConditionsMet(const Tutorial& tutorial) const {
    const auto has = [&tutorial](TutorialTriggerCondition condition) {
        return std::ranges::find(tutorial.triggerConditions, condition) != tutorial.triggerConditions.end();
    };
    // The two conditions work differently. FirstTimeLoading only restricts a tutorial that lists
    // it, whereas SimplifiedControlsGroup must agree both ways: a tutorial without it is refused
    // to players with simplified controls.
    return (!has(TutorialTriggerCondition::FirstTimeLoading) || IsFirstTimeLoading()) &&
           has(TutorialTriggerCondition::SimplifiedControlsGroup) == Shared().useSimplifiedControls;
}

const Tutorial* TutorialManager::GetNextTutorial() const {
    const auto isDue = [this](const Tutorial& tutorial) {
        const auto completed = completedSteps.find(tutorial.tutorialID);
        const int lastStep = static_cast<int>(tutorial.tutorialSteps.size()) - 1;
        // The stored value is the index of the last step that was left. With eleven steps the last
        // is 10, so a stored 9 leaves the tutorial due and 10 makes it done.
        return (completed == completedSteps.end() || completed->second < lastStep) && AreTriggerConditionsMet(tutorial);
    };
    const auto next = std::ranges::find_if(AllTutorials(), isDue);
    // The pointer stays good because AllTutorials returns a static list; currentTutorial relies on
    // that.
    return next == AllTutorials().end() ? nullptr : &*next;
}

bool TutorialManager::TryPlayNextTutorial() {
    const Tutorial* next = GetNextTutorial();
    if (!next) return false;
    if (next == &AllTutorials().front() && IsFirstTimeLoading()) {
        gameManager.customMetricsManager->analytics.SendEventWithParameters("tutorial_begin");
    }
    Begin(*next);
    return true;
}

// Asks neither for trigger conditions nor for what was completed, so it can also replay. An
// unknown id leaves a running tutorial alone.
void TutorialManager::PlayTutorial(TutorialID tutorialID) {
    const auto wanted = std::ranges::find(AllTutorials(), tutorialID, &Tutorial::tutorialID);
    if (wanted == AllTutorials().end()) {
        Log().Warn("PlayTutorial: tutorial not found, {0}", NameOf(tutorialID));
        return;
    }
    Begin(*wanted);
}

void TutorialManager::Begin(const Tutorial& tutorial) {
    currentTutorial = &tutorial;
    // GoToNextTutorialStep counts up before it starts anything, so -1 leads to step 0.
    stepIndex = -1;
    tutorialUIVisibility = TutorialUIVisibility::All;
    aimStickMode = TutorialAimStickMode::Default;
    isTutorialMapLoaded = false;
    // Kept for the whole tutorial, since the answer changes once the account is marked. It decides
    // about metrics and about steps that are left out on replay.
    isFirstTime = IsFirstTimeLoading();
    GoToNextTutorialStep();
}

// --- Step by step ----------------------------------------------------------------------------------------------------

const TutorialStep& TutorialManager::CurrentStep() const {
    // Not checked here: callers need a current tutorial and an index within its steps.
    return currentTutorial->tutorialSteps[static_cast<std::size_t>(stepIndex)];
}

void TutorialManager::OnFrame() {
    if (!currentTutorial || stepIndex < 0) return;
    // Before the map is loaded the lobby is the normal place to be, so only afterwards does it
    // mean that the player has left.
    if (isTutorialMapLoaded && gameManager.gameState == GameState::LOBBY) return AbortTutorial();
    const double passed = scene.time.now - stepStartTime;
    // Comes before the look at the actions, so a step with a timeout moves on even while they run
    // and whether or not the next conditions hold.
    if (CurrentStep().timeout > 0 && passed > CurrentStep().timeout) {
        Log().Warn("PlayTutorial: timeout {0}", passed);
        return GoToNextTutorialStep();
    }
    if (isFirstTime) metrics.WatchMovement(*currentTutorial, stepIndex);
    if (actionsAreRunning) return;
    const auto next = static_cast<std::size_t>(stepIndex) + 1;
    const auto& steps = currentTutorial->tutorialSteps;
    // The conditions belong to the next step, and until they hold the present one stays. Shoot,
    // for example, remains after its actions because OpenChest waits for AllEnemiesDead. Behind
    // the last step there is nothing to ask.
    if (next >= steps.size() || AreTriggerConditionsMet(steps[next])) GoToNextTutorialStep();
}

void TutorialManager::StopActions() {
    actions.Stop();
    // A stopped routine does not get to its own last line, so the flag is cleared here.
    actionsAreRunning = false;
    marks->Clear();
    // The handle is emptied before the dialog is closed, and it gives null if the dialog is
    // already gone. What can be closed is found among the parents of the content.
    if (SceneObject* dialog = std::exchange(currentDialog, {}).Get()) {
        if (auto* closeable = dialog->FindInParents<Closeable>()) closeable->Close();
    }
}

void TutorialManager::GoToNextTutorialStep() {
    const auto& steps = currentTutorial->tutorialSteps;
    const int numSteps = static_cast<int>(steps.size());
    StopActions();
    tutorialUI->Reset();
    // Notes the step that is being left. At the beginning this is -1, so a replayed tutorial
    // counts as not completed until it reaches its end again.
    completedSteps[currentTutorial->tutorialID] = stepIndex;
    if (isFirstTime) metrics.LogEndOfStep(*currentTutorial, stepIndex);
    ++stepIndex;
    // On a replay, steps marked so are noted as completed without being started. If they are the
    // last ones, the loop runs to numSteps and the tutorial finishes.
    while (!isFirstTime && stepIndex < numSteps && CurrentStep().skipOnReplay) {
        Log().Warn("Skipping tutorial step {0}:{1} because skipOnReplay", stepIndex, CurrentStep().metricsName);
        completedSteps[currentTutorial->tutorialID] = stepIndex++;
    }
    if (stepIndex >= numSteps) return FinishTutorial();

    stepStartTime = scene.time.now;
    if (isFirstTime) metrics.LogBeginOfStep(*currentTutorial, stepIndex);
    tutorialUI->SetSkipButtonActive(CurrentStep().skippable);
    // Started last, when index, time and display already belong to the new step. The routine keeps
    // a reference to the step, which lives in the static list.
    Start(RunTutorialActions(CurrentStep()), actions);
}

Routine TutorialManager::RunTutorialActions(const TutorialStep& step) {
    actionsAreRunning = true;
    std::vector<RoutineHandle> started;
    for (const TutorialAction& action : step.actions)
        started.push_back(Start(action.Run(gameManager)));
    // Refers to a local of this routine, which lasts through the wait. A step without actions is
    // over at the first look, as none_of holds for an empty list.
    const std::function<bool()> areOver = [&started] {
        return std::ranges::none_of(started, [](const RoutineHandle& action) { return action.Running(); });
    };
    co_await Until(areOver);
    actionsAreRunning = false;
}

bool TutorialManager::AreTriggerConditionsMet(const TutorialStep& step) const {
    // A step without conditions may begin at once. Whatever is not AllEnemiesDead is taken for
    // AbilityPickedUp, so a new condition needs a branch of its own here.
    return std::ranges::all_of(step.triggerConditions, [this](StepCondition condition) {
        if (condition == StepCondition::AllEnemiesDead) return AllEnemiesAreDead();
        return gameManager.localPlayer && HasPickedUpAnyAbility(*gameManager.localPlayer, *Shared().gameData);
    });
}

bool TutorialManager::AllEnemiesAreDead() const {
    const PlayerHandler* own = gameManager.localPlayer;
    // Without a player the answer is no, so that a step waiting for victory does not begin just
    // because the player is missing.
    if (!own || !own->PhysicsComponent()) {
        Log().Error("TutorialManager.AllEnemiesAreDead LocalPlayerInstance or its clientObjectNetworkHandler is null");
        return false;
    }
    // Only enemies that the marks know of can be found. This is why Shoot and Fight wait a second
    // after placing theirs.
    return !marks->NearestEnemy();
}

void TutorialManager::OnSkipButtonClicked() {
    if (!currentTutorial || stepIndex < 0) return;
    if (isFirstTime) metrics.LogSkip(*currentTutorial, stepIndex);
    const auto& steps = currentTutorial->tutorialSteps;
    // The search begins with the present step and stops at the first that may not be skipped. On
    // Walk, index 3 of eleven, none is left, so next is 11.
    const auto kept =
        std::find_if(steps.begin() + stepIndex, steps.end(), [](const TutorialStep& step) { return !step.skippable; });
    const int next = static_cast<int>(kept - steps.begin());
    // The present step itself may not be skipped, as with Load.
    if (next == stepIndex) {
        Log().Warn("SkipButtonClicked, but no steps were skipped");
        return;
    }
    // The index is put on the last skipped step, which is then noted as completed. From 10 it goes
    // on to 11, and the tutorial finishes and is not due again.
    stepIndex = next - 1;
    GoToNextTutorialStep();
}

// --- The end ---------------------------------------------------------------------------------------------------------

void TutorialManager::FinishTutorial() {
    tutorialUI->Hide();
    // Comes before the search for the next tutorial, as FirstTimeLoading asks for the flag that is
    // set here.
    if (currentTutorial->tutorialID == GetFirstTutorialID()) MarkFirstTutorialAsPlayed();
    // If another one follows, the player's own character and ability are given back only after the
    // last.
    if (TryPlayNextTutorial()) return;
    ForgetTutorial();
    ResetCharacterAndAbility();
    TutorialUIVisibilityChanged.Raise(tutorialUIVisibility);
    gameManager.singleMatches->OnTutorialFinished();
}

/// The player has left. It begins anew with the next start, and the guardian stays for now.
void TutorialManager::AbortTutorial() {
    Log().Warn("Tutorial aborted");
    StopActions();
    tutorialUI->Hide();
    // The original character and ability stay remembered, so a tutorial that is finished later can
    // still give them back.
    ForgetTutorial();
    gameManager.singleMatches->OnTutorialFinished();
}

// Leaves completedSteps alone, because GetNextTutorial judges by it what is still due. The emptied
// whitelist allows every ability again.
void TutorialManager::ForgetTutorial() {
    currentTutorial = nullptr;
    stepIndex = -1;
    stepStartTime = 0;
    isTutorialMapLoaded = false;
    aimStickMode = TutorialAimStickMode::Default;
    abilitiesWhitelist.clear();
}

void TutorialManager::MarkFirstTutorialAsPlayed() {
    DrovanBackendService& backend = *gameManager.backendService;
    if (!backend.IsUserDataLoaded()) {
        // Without loaded data there is nothing to set the flag in, so the method calls itself
        // again once the data is there and then drops the subscription.
        accountLoaded = backend.UserDataLoaded.Subscribe([this](const auto&) {
            MarkFirstTutorialAsPlayed();
            accountLoaded = {};
        });
        return;
    }
    // After a replay the flag is already set, and nothing needs to be saved.
    if (backend.userAccountData.IsFlagSet(PLAYER_PREFS_FIRST_TUTORIAL_KEY)) return;
    backend.userAccountData.SetFlag(PLAYER_PREFS_FIRST_TUTORIAL_KEY);
    backend.SavePlayerData();
}

// --- What it changes -------------------------------------------------------------------------------------------------

void TutorialManager::SetTutorialUIVisibility(TutorialUIVisibility visibleMask) {
    // Stored before the signal, so that a listener who asks back gets the new value.
    tutorialUIVisibility = visibleMask;
    TutorialUIVisibilityChanged.Raise(visibleMask);
}

bool TutorialManager::IsAbilityButtonWhitelisted(AbilityType ability) const {
    return abilitiesWhitelist.empty() || std::ranges::find(abilitiesWhitelist, ability) != abilitiesWhitelist.end();
}

void TutorialManager::SetCharacterAndAbility(ObjectType newCharacter, AbilityType newAbility) {
    const ObjectType character = gameManager.desiredPlayerType;
    if (newCharacter != ObjectType::UNINITIALIZED && newCharacter != character) {
        // Only the first change is remembered. If a second one follows, the stored type is still
        // the player's own choice and not that of the tutorial. UNINITIALIZED means that nothing
        // was changed.
        if (originalCharacter == ObjectType::UNINITIALIZED) originalCharacter = character;
        gameManager.lobbyUIManager->SetDesiredCharacterType(newCharacter);
    }
    const AbilityType ability = gameManager.desiredAbilityType;
    if (newAbility != AbilityType::UNINITIALIZED && newAbility != ability) {
        if (originalAbility == AbilityType::UNINITIALIZED) originalAbility = ability;
        gameManager.lobbyUIManager->SetDesiredAbilityType(newAbility);
    }
}

void TutorialManager::ResetCharacterAndAbility() {
    // Taking the value also clears it, so a second call changes nothing and the next tutorial can
    // remember anew.
    const ObjectType character = std::exchange(originalCharacter, ObjectType::UNINITIALIZED);
    if (character != ObjectType::UNINITIALIZED) gameManager.lobbyUIManager->SetDesiredCharacterType(character);
    const AbilityType ability = std::exchange(originalAbility, AbilityType::UNINITIALIZED);
    if (ability != AbilityType::UNINITIALIZED) gameManager.lobbyUIManager->SetDesiredAbilityType(ability);
}

void TutorialManager::OnReachedTargetPosition() {
    if (currentTutorial && isFirstTime) metrics.LogReachedTarget(*currentTutorial, stepIndex);
}

}  // namespace zandrel
