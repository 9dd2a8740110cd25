#pragma once

namespace zandrel {

enum class UIState;

class ATTManager;
class GameManager;
class NotificationsManager;
class RatingPromptManager;

/// Whom this room's managers are found by: `hub.questions->notifications`.
struct Questions {
    /// Before the lobby does.
    void FollowScreens(GameManager& hub);
    UIState previousState{};  // where the player has come from

    ATTManager* tracking = nullptr;
    NotificationsManager* notifications = nullptr;
    RatingPromptManager* ratings = nullptr;
};

/// After the lobby, which asks the questions.
void ComposeQuestions(GameManager& hub);

}  // namespace zandrel
