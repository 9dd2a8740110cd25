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
    gameManager.backendService->LoadUserData([this](const DataWrapper&) {
        isLoadingUserData = false;
        UpdateLoadingSpinner();
    });
}

void RefreshManager::UpdateLoadingSpinner() {
    constexpr const char* SPINNER = "RefreshManager";
    const bool isShown = isLoadingUserData && gameManager.gameState == GameState::LOBBY;
    DialogManager& dialogs = *gameManager.dialogManager;
    isShown ? dialogs.ShowContactingServerDialog(SPINNER) : dialogs.HideContactingServerDialog(SPINNER);
}

}  // namespace zandrel
