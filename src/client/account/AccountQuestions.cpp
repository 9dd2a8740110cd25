#include "client/account/AccountQuestions.h"

#include "accounts/DrovanBackendService.h"
#include "client/account/AgeSliderUI.h"
#include "client/account/NicknamePanel.h"
#include "client/app/GameManager.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/ui/DialogManager.h"

namespace zandrel {

AccountQuestions::AccountQuestions(GameManager& hub)
    : ClientManager(hub),
      documents(hub.backendService->onAccountDetailsReceived.Subscribe(
          [this](const DataWrapper& details) { OnAccountDetailsReceived(details); })) {}

void AccountQuestions::OnAccountDetailsReceived(const DataWrapper& details) {
    const bool hasAge = details.ContainsKey("age");
    if (hasAge) {
        const auto age = static_cast<int>(details.GetNumberOrDefault("age", 0));
        gameManager.playerPrefsManager->prefs.SetInt(AgeSliderUI::AGE_KEY, age);
    }
    const bool canAsk = gameManager.backendService->IsAuthenticatedWithRegisteredAccount() &&
                        !IsMatch(gameManager.gameState) && !isAsking;
    if (!canAsk) return;
    hasAge ? AskForName() : AskForAge();
}

void AccountQuestions::AskForAge() {
    constexpr const char* SPINNER = "SetUserAge";
    isAsking = true;
    ShowAgeDialog(gameManager, [this](int age) {
        gameManager.dialogManager->ShowContactingServerDialog(SPINNER);
        gameManager.firebaseManager->SetUserAge(age, [this](const std::string&, const DataWrapper& reply) {
            isAsking = false;
            gameManager.dialogManager->HideContactingServerDialog(SPINNER);
            DrovanBackendService::IsSuccess(reply) ? AskForName() : AskForAge();
        });
    });
}

void AccountQuestions::AskForName() {
    if (gameManager.backendService->GetUserName().empty()) ShowNicknameDialog(gameManager);
}

}  // namespace zandrel
