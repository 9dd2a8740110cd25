/*
 * Turns the age in the account details into one of two signals, for each document that comes while
 * it is enabled.
 */
#include "client/account/OnUnder13Listener.h"

#include "accounts/DrovanBackendService.h"
#include "client/account/AgeSliderUI.h"
#include "client/app/GameManager.h"

namespace zandrel {

void OnUnder13Listener::OnEnabled() {
    const DrovanBackendService& backend = *gameManager.backendService;
    documents = gameManager.backendService->onAccountDetailsReceived.Subscribe(
        [this](const DataWrapper& details) { OnAccountDetailsReceived(details); });
    // Details that arrived before the subscription would otherwise be missed until the next
    // document.
    if (backend.IsUserDataLoaded()) OnAccountDetailsReceived(backend.accountDetailsScriptData);
}

void OnUnder13Listener::OnAccountDetailsReceived(const DataWrapper& details) const {
    // A missing age counts as 0 and so as under age.
    const bool isUnder13 = details.GetNumberOrDefault("age", 0) < AgeSliderUI::AGE_OF_CONSENT;
    (isUnder13 ? OnUnder13 : OnNotUnder13).Raise();
}

}  // namespace zandrel
