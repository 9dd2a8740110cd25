#pragma once

#include "client/app/ClientManager.h"

namespace zandrel {

class ChoiceButtons;
class Text;
class TextField;

/// Asks whether the player would recommend the game, and why.
class FeedbackController final : public ClientManagerBehaviour {
public:
    enum class FeedbackState {
        INITIAL_STATE = 0,
        UNSUBMITTED_WITH_ERRORS = 1,
        SUBMITTED_WAITING_FOR_RESPONSE = 2,
        RESPONDED_WITH_ERRORS = 3,
        SUCCESS = 4,
    };

    void OnCreated() override;
    void ChangeFeedbackState(FeedbackState newState);
    void ValidateAndSendFeedback();

private:
    void Build();

    FeedbackState feedbackState = FeedbackState::INITIAL_STATE;
    ChoiceButtons* recommendGame = nullptr;  // yes, no
    TextField* feedbackBox = nullptr;
    TextField* emailBox = nullptr;  // none for children, who are not written to
    Text* generalErrorText = nullptr;
};

}  // namespace zandrel
