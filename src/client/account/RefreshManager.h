#pragma once

#include "client/app/ClientManager.h"
#include "core/Routine.h"
#include "core/Signal.h"

namespace zandrel {

/// Loads the account anew when a day begins, since much of it belongs to the day.
class RefreshManager final : public ClientManager {
public:
    explicit RefreshManager(GameManager& hub);

private:
    void OnDayChanged();
    void LoadNewDay();
    Routine TryAgain();
    /// A match goes on meanwhile; the lobby waits.
    void UpdateLoadingSpinner();

    bool isLoadingUserData = false;
    RoutineHandle nextTry;
    Subscription days;
    Subscription states;
};

}  // namespace zandrel
