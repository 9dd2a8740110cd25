#pragma once

#include "accounts/Eventuals.h"
#include "client/app/ClientManager.h"

namespace zandrel {

/// Some devices ask their owners whether a game may follow them into other programs. Before that, the game says why.
/// Nothing follows the player here, so only developers see it.
class ATTManager final : public ClientManager {
public:
    enum class PromptTime { APP_OPEN = 0, AFTER_AGE = 1, AFTER_TUTORIAL = 2, AFTER_FIRST_MATCH = 3 };

    using ClientManager::ClientManager;

    /// At which moment this player is to be asked.
    PromptTime GetPromptTime() const;
    /// At once after the age, otherwise among the next questions of the lobby.
    void ShowATTPromptDialog(PromptTime currentTime);

    EventualPointer ATTPromptDialogEventual = NullEventual::Instance();

private:
    void ShowDialog(const IEventual::Completed& completed);
};

}  // namespace zandrel
