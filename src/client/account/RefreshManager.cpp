/*
 * Reloads the user data when the day changes and tries again after each failure. LoadNewDay and
 * TryAgain call each other until a load succeeds. A spinner covers the lobby during the first try
 * only, since just OnDayChanged sets the flag for it.
 */
#include "client/account/RefreshManager.h"

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/TimeManager.h"
#include "client/ui/DialogManager.h"

namespace zandrel {

RefreshManager::RefreshManager(GameManager& hub)
    : ClientManager(hub),
      days(hub.timeManager->DayChanged.Subscribe([this] { OnDayChanged(); })),
      states(hub.GameStateChangedEvent.Subscribe([this](GameState) { UpdateLoadingSpinner(); })) {}

void RefreshManager::OnDayChanged() {
    if (!gameManager.backendService->IsUserDataLoaded()) return;  // it comes anyway
    isLoadingUserData = true;
    UpdateLoadingSpinner();
    // A retry still waiting from the day before would start a second load beside this one.
    nextTry.Stop();
    LoadNewDay();
}

/// Until it is there, the screens show the quests of yesterday; nobody has to wait for them.
void RefreshManager::LoadNewDay() {
    gameManager.backendService->LoadUserData([this](const DataWrapper& reply) {
        // Cleared on failure too, so the lobby is free during the pause of 20 seconds.
        isLoadingUserData = false;
        UpdateLoadingSpinner();
        if (!DrovanBackendService::IsSuccess(reply)) gameManager.Start(TryAgain(), nextTry);
    });
}

Routine RefreshManager::TryAgain() {
    constexpr double PAUSE = 20;
    co_await Seconds(PAUSE);
    LoadNewDay();
}

void RefreshManager::UpdateLoadingSpinner() {
    constexpr const char* SPINNER = "RefreshManager";
    // Worked out anew on each change of state, so the spinner appears when a player comes back to
    // the lobby during the load.
    const bool isShown = isLoadingUserData && gameManager.gameState == GameState::LOBBY;
    DialogManager& dialogs = *gameManager.dialogManager;
    isShown ? dialogs.ShowContactingServerDialog(SPINNER) : dialogs.HideContactingServerDialog(SPINNER);
}

}  // namespace zandrel
