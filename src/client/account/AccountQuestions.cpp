/*
 * Follows the account details as they arrive and asks for what they lack, first the age and then
 * the name. An age in the details is copied to the player prefs; without one the prefs decide,
 * where a kept age is sent again and a missing one opens the dialog. The flag isAsking covers that
 * dialog and the request after it, so details that arrive meanwhile start no second round.
 */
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
    // Done before asking whether there may be a dialog, so the age is kept even during a match.
    if (hasAge) {
        const auto age = static_cast<int>(details.GetNumberOrDefault("age", 0));
        gameManager.playerPrefsManager->prefs.SetInt(AgeSliderUI::KeyOfAge(gameManager), age);
    }
    const bool canAsk = gameManager.backendService->IsAuthenticatedWithRegisteredAccount() &&
                        !IsMatch(gameManager.gameState) && !isAsking;
    if (!canAsk) return;
    const PlayerPrefs& prefs = gameManager.playerPrefsManager->prefs;
    if (!hasAge && !prefs.HasKey(AgeSliderUI::KeyOfAge(gameManager))) return AskForAge();
    // They have said it, but it did not get there.
    if (!hasAge) gameManager.firebaseManager->SetUserAge(prefs.GetInt(AgeSliderUI::KeyOfAge(gameManager)), {});
    AskForName();
}

void AccountQuestions::AskForAge() {
    constexpr const char* SPINNER = "SetUserAge";
    isAsking = true;
    ShowAgeDialog(gameManager, [this](std::optional<int> age) {
        // Nothing was stored, so later details without an age lead to the question again.
        if (!age) {
            isAsking = false;
            return AskForName();
        }
        gameManager.dialogManager->ShowContactingServerDialog(SPINNER);
        // What was not saved is sent with the next document.
        gameManager.firebaseManager->SetUserAge(*age, [this](const std::string&, const DataWrapper&) {
            // Cleared whatever the reply says; a failed request does not hold back the question
            // for the name.
            isAsking = false;
            gameManager.dialogManager->HideContactingServerDialog(SPINNER);
            AskForName();
        });
    });
}

void AccountQuestions::AskForName() {
    if (gameManager.backendService->GetUserName().empty()) ShowNicknameDialog(gameManager);
}

}  // namespace zandrel
