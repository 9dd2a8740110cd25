/*
 * Sends tutorial, match and viewed-item events to the attribution service, and does nothing where
 * there is none. Work begins when the backend reports loaded user data: the age limit is applied,
 * then the service is started under the player's ID. The public Log methods build attribute lists
 * for the private LogEvent, which forwards them.
 */
#include "client/account/SingularManager.h"

#include "accounts/DrovanBackendService.h"
#include "client/account/AgeSliderUI.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/PlayerPrefsManager.h"

namespace zandrel {

void SingularManager::OnCreated() {
    if (!gameManager.services.attribution) return;
    userData = gameManager.backendService->UserDataLoaded.Subscribe([this](const DataWrapper&) {
        // The limit has to be in place before Start, because events are sent from then on.
        UpdateTrackingForAge();
        gameManager.services.attribution->Start(gameManager.backendService->GetPlayerID());
    });
}

void SingularManager::UpdateTrackingForAge() const {
    const PlayerPrefs& prefs = gameManager.playerPrefsManager->prefs;
    if (!gameManager.services.attribution || !prefs.HasKey(AgeSliderUI::KeyOfAge(gameManager))) return;
    gameManager.services.attribution->LimitDataSharing(IsUnder13(gameManager));
}

void SingularManager::LogEvent(const std::string& name, const IAttributionService::Attributes& attributes) const {
    if (gameManager.services.attribution) gameManager.services.attribution->LogEvent(name, attributes);
}

void SingularManager::LogCompleteTutorialEvent(bool success) const {
    // The braces widen the bool to 64 bits, so true is logged as 1 and false as 0.
    LogEvent("tutorial_complete", {{"success", std::int64_t{success}}});
}

void SingularManager::LogMatchesPlayed(int matchesPlayed) const {
    LogEvent("games_played/match_end", {{"matches_played", std::int64_t{matchesPlayed}}});
}

void SingularManager::LogViewItem(const std::string& itemID, const std::string& itemType, double price,
                                  const std::string& currencyName) const {
    LogEvent("view_item", {{"item_id", itemID}, {"item_type", itemType}, {"price", price}, {"currency", currencyName}});
}

}  // namespace zandrel
