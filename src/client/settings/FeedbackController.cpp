/*
 * Builds a feedback form and sends its answers to the backend. Each step of a sending goes through
 * ChangeFeedbackState, which keeps the spinner, the line of text below the fields and the stored
 * state in agreement. ValidateAndSendFeedback moves from the check to waiting, and the backend's
 * reply moves on to success or to an error. The form must be built before the first change of
 * state, because that writes to its label.
 */
#include "client/settings/FeedbackController.h"

#include "accounts/DrovanBackendService.h"
#include "client/account/AgeSliderUI.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/settings/SettingsPages.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ChoiceButtons.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/DialogManager.h"
#include "core/Ref.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {

namespace {

constexpr const char* FEEDBACK_SPINNER = "Feedback";

/// 1 for yes, -1 for no, 0 for neither.
int ValueOf(const ChoiceButtons& recommendation) {
    const auto chosen = recommendation.Chosen();
    // The number is the order in which Build adds the choices, so yes has to be added first.
    // Choice 0 gives 1, choice 1 gives -1, and no choice gives 0.
    return !chosen ? 0 : *chosen == 0 ? 1 : -1;
}

}  // namespace

void FeedbackController::OnCreated() {
    Build();
    ChangeFeedbackState(FeedbackState::INITIAL_STATE);
}

void FeedbackController::Build() {
    AddPageHeading(object, "Settings/Feedback/Question");
    SceneObject& answers = object.Child("Answers");
    answers.Add<RowLayout>(style::GAP).align = LayoutAlign::FILL;
    recommendGame = &answers.Add<ChoiceButtons>();
    recommendGame->AddChoice(answers, Translate(object, "Settings/Feedback/Yes"), "icons/yes");
    recommendGame->AddChoice(answers, Translate(object, "Settings/Feedback/No"), "interface/icon-close");
    feedbackBox = &AddLargeTextField(object, "Settings/Feedback/Why");
    // For a player under 13 emailBox stays null, which is why the sending tests it and passes an
    // empty address instead.
    if (!IsUnder13(gameManager)) {
        emailBox = &AddTextField(object, Translate(object, "Settings/Feedback/Email"));
        emailBox->content = TextField::Content::EMAIL;
    }
    generalErrorText = &AddLabel(object, "");
    generalErrorText->style.align = TextAlign::START;
    // Takes back the complaint about an empty form as soon as something is answered. An error from
    // the server stays until the next sending, as that state is not tested here. The parameter is
    // generic so that one handler fits both signals.
    const auto answered = [this](const auto&) {
        if (feedbackState == FeedbackState::UNSUBMITTED_WITH_ERRORS) ChangeFeedbackState(FeedbackState::INITIAL_STATE);
    };
    recommendGame->Changed.Add(answered);
    feedbackBox->Changed.Add(answered);
    AddDialogButtons(object, {{Translate(object, "LoginRegister/Button/Send"), style::MAIN_BUTTON}})[0]
        ->SetClickCallback([this] { ValidateAndSendFeedback(); });
}

void FeedbackController::ChangeFeedbackState(FeedbackState newState) {
    feedbackState = newState;
    DialogManager& dialogs = *gameManager.dialogManager;
    // Waiting is the one state that shows the spinner; a change to another state hides it, so no
    // caller has to remember that.
    const bool waits = newState == FeedbackState::SUBMITTED_WAITING_FOR_RESPONSE;
    waits ? dialogs.ShowContactingServerDialog(FEEDBACK_SPINNER) : dialogs.HideContactingServerDialog(FEEDBACK_SPINNER);
    // A null problem means that there is nothing to complain about, and the label then shows the
    // plain explanation in a faint colour.
    const char* problem = newState == FeedbackState::UNSUBMITTED_WITH_ERRORS ? "Settings/Dialog/FeedbackDoYouRecommend"
                          : newState == FeedbackState::RESPONDED_WITH_ERRORS ? "Settings/Dialog/FeedbackSentError"
                                                                             : nullptr;
    generalErrorText->SetText(Translate(object, problem ? problem : "Settings/Feedback/Explanation"));
    generalErrorText->color = problem ? Hsv(style::RED, 0.5, 1) : style::FAINT_TEXT;
    if (newState == FeedbackState::SUCCESS) feedbackBox->SetText("");
}

void FeedbackController::ValidateAndSendFeedback() {
    // One of the two is enough: a text without a choice is sent with the value 0, and a choice
    // without a text is sent with an empty text.
    const bool saysNothing = !recommendGame->Chosen() && feedbackBox->GetText().empty();
    if (saysNothing) return ChangeFeedbackState(FeedbackState::UNSUBMITTED_WITH_ERRORS);
    ChangeFeedbackState(FeedbackState::SUBMITTED_WAITING_FOR_RESPONSE);
    const auto answered = [&hub = gameManager, self = Ref<FeedbackController>(this)](const DataWrapper& reply) {
        // Comes before the test of self, because the page may be gone when the reply arrives and
        // the spinner would otherwise stay on the screen.
        hub.dialogManager->HideContactingServerDialog(FEEDBACK_SPINNER);
        if (!self) return;
        if (DrovanBackendService::IsError(reply)) {
            return self->ChangeFeedbackState(FeedbackState::RESPONDED_WITH_ERRORS);
        }
        self->ChangeFeedbackState(FeedbackState::SUCCESS);
        hub.dialogManager->Tell("Settings/Dialog/FeedbackSentTitle", "Settings/Dialog/FeedbackSentMessage");
    };
    gameManager.backendService->FeedbackRecommend(ValueOf(*recommendGame), feedbackBox->GetText(),
                                                  emailBox ? emailBox->GetText() : "", answered);
}

void BuildFeedbackPage(SceneObject& page) {
    AddPageList(page).Add<FeedbackController>();
}

}  // namespace zandrel
