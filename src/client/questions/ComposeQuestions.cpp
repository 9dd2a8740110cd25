/*
 * Creates the managers behind the lobby's questions and registers a source for each prompt. The
 * sources are functions that run when the lobby asks, so each answer reflects the state of that
 * moment.
 */
#include "client/app/GameManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/questions/ATTManager.h"
#include "client/questions/NotificationsManager.h"
#include "client/questions/Questions.h"
#include "client/questions/RatingPromptManager.h"
#include "client/questions/SurveyDialogContent.h"
#include "client/ui/UIManager.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void Questions::FollowScreens(GameManager& hub) {
    // This keeps the screen that was just left, from which the survey below learns whether the
    // player comes out of a match.
    hub.uiManager->UIStateChangedEvent.Add([this](UIState before, UIState) { previousState = before; });
}

void ComposeQuestions(GameManager& hub) {
    // The functions below hold references to this object and to the hub, so both must outlive the
    // prompts.
    Questions& questions = *hub.questions;
    questions.tracking = hub.Make<ATTManager>(hub);
    questions.notifications = hub.Make<NotificationsManager>(hub);
    questions.ratings = hub.Make<RatingPromptManager>(hub);

    LobbyPrompts& prompts = hub.lobbyUIManager->prompts;
    prompts.Offer(LobbyPrompt::TRACKING, [&questions] { return questions.tracking->ATTPromptDialogEventual; });
    prompts.Offer(LobbyPrompt::SURVEY, [&hub, &questions] {
        return ShowSurveyPromptEventual(hub, questions.previousState == UIState::PLAYING);
    });
    prompts.Offer(LobbyPrompt::NOTIFICATIONS,
                  [&questions] { return questions.notifications->ShowPermissionDialogEventual(); });
    prompts.Offer(LobbyPrompt::RATING, [&questions] { return questions.ratings->ShowRatingPromptDialogIfNeeded(); });
}

}  // namespace zandrel
