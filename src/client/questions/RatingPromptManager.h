#pragma once

#include <functional>
#include <vector>

#include "accounts/Eventuals.h"
#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

/// Asks for a review in the store where the device has one: after a win or something new, some days after the first
/// match, and three times at most.
class RatingPromptManager final : public ClientManager {
public:
    explicit RatingPromptManager(GameManager& hub);

    /// Nothing when another dialog came before it.
    EventualPointer ShowRatingPromptDialogIfNeeded();
    void ShowRatingPromptDialog(const std::function<void()>& completeAction = {});
    void DisableRatingPromptDialog();

private:
    bool IsDue() const;

    bool wonLastMatch = false;
    bool unlockedItem = false;
    bool otherDialogShownBeforeRatingPrompt = false;
    std::vector<Subscription> occasions;
};

}  // namespace zandrel
