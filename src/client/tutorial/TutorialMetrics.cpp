/*
 * Reports a tutorial's progress as analytics events. Callers pass the tutorial and the index of a
 * step, whose `metricsName` becomes the step's name in the event; a step without one sends no
 * progress. Except for `LogEndOfStep`, which turns away steps below 1, the index has to be valid,
 * as it is used unchecked. The object remembers which actions `LogOnce` has seen.
 */
#include "client/tutorial/TutorialMetrics.h"

#include "accounts/CustomMetricsManager.h"
#include "client/account/SingularManager.h"
#include "client/app/GameManager.h"
#include "client/player/PlayerHandler.h"
#include "core/LoggerBase.h"
#include "core/Names.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"

namespace zandrel {

namespace {

/// In the steps before, the button for it is missing.
bool TeachesToDash(const Tutorial& tutorial, int step) {
    return tutorial.tutorialSteps[static_cast<std::size_t>(step)].metricsName == "dash";
}

}  // namespace

void TutorialMetrics::LogProgress(const Tutorial& tutorial, int step, const std::string& action) const {
    const std::string& name = tutorial.tutorialSteps[static_cast<std::size_t>(step)].metricsName;
    if (name.empty()) {
        Log().Warn("TutorialManager.LogTutorialProgressEvent no metricsName set for step {0}", step);
        return;
    }
    gameManager.customMetricsManager->LogEvent("tutorial/tutorial_progress",
                                               EventParameters()
                                                   .Add("tutorial_id", std::string(NameOf(tutorial.tutorialID)))
                                                   .Add("tutorial_step_action", action)
                                                   .Add("tutorial_step_name", name),
                                               true);
}

// The first step sends two events, the begin of the tutorial and then its own.
void TutorialMetrics::LogBeginOfStep(const Tutorial& tutorial, int step) const {
    if (step == 0) LogProgress(tutorial, step, "tutorial_begin");
    LogProgress(tutorial, step, "step_begin");
}

void TutorialMetrics::LogEndOfStep(const Tutorial& tutorial, int step) const {
    if (step < 1) return;
    // With five steps, step 4 is the last and sends "tutorial_complete", while steps 1 to 3 send
    // "step_complete".
    const bool isLast = step + 1 == static_cast<int>(tutorial.tutorialSteps.size());
    if (isLast) {
        // These two go out before `LogProgress`, so they do not depend on the last step having a
        // metrics name.
        gameManager.singularManager->LogCompleteTutorialEvent(true);
        gameManager.customMetricsManager->analytics.SendEventWithParameters("tutorial_complete");
    }
    LogProgress(tutorial, step, isLast ? "tutorial_complete" : "step_complete");
}

void TutorialMetrics::LogSkip(const Tutorial& tutorial, int step) const {
    const std::string& name = tutorial.tutorialSteps[static_cast<std::size_t>(step)].metricsName;
    if (name.empty()) return;
    gameManager.customMetricsManager->LogEvent(
        "tutorial/tutorial_skip",
        EventParameters().Add("tutorial_id", std::string(NameOf(tutorial.tutorialID))).Add("tutorial_step_name", name),
        true);
}

void TutorialMetrics::LogReachedTarget(const Tutorial& tutorial, int step) const {
    if (TeachesToDash(tutorial, step)) LogProgress(tutorial, step, "reached_house");
}

void TutorialMetrics::LogOnce(const Tutorial& tutorial, int step, const std::string& action) {
    // `insert` tells whether the action is new. The key is the action alone, without tutorial or
    // step, and nothing empties the set, so each is logged once in the life of this object.
    if (logged.insert(action).second) LogProgress(tutorial, step, action);
}

// Can be called again and again while the step lasts, since `LogOnce` drops the repeats.
void TutorialMetrics::WatchMovement(const Tutorial& tutorial, int step) {
    if (!TeachesToDash(tutorial, step)) return;
    const Input& input = gameManager.scene.input;
    // Asked before the player is looked up, so a touch counts even while there is no local player.
    if (!input.Touches().empty() || input.AnyKeyWentDown()) LogOnce(tutorial, step, "touched_screen");
    const PlayerHandler* player = gameManager.localPlayer;
    if (!player) return;
    if (player->lastMoveVector.Length() > 0) LogOnce(tutorial, step, "moved_character");
    if (player->usingDashAbility) LogOnce(tutorial, step, "used_dash");
    if (player->Abilities().CanUseAbility(AbilityType::DASH) != SharedAbilityHandler::UseAbilityReturnType::SUCCESS) {
        LogOnce(tutorial, step, "out_of_stamina");
    }
}

}  // namespace zandrel
