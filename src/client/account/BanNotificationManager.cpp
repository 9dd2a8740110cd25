/*
 * Tells a banned player until when they play alone: unasked when account details arrive, and again
 * whenever RefuseWhileBanned stops them. A key in the player prefs marks the ban as seen. It is
 * written by the button of the dialog and deleted once details arrive without a ban, so that the
 * next ban is told anew.
 */
#include "client/account/BanNotificationManager.h"

#include "UserState.pb.h"

#include "accounts/DrovanBackendService.h"
#include "accounts/UserStateManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/app/StringFormatManager.h"
#include "client/ui/DialogManager.h"
#include "engine/scene/Scene.h"

namespace zandrel {

namespace {

constexpr const char* SEEN = "notifiedOfBan";

}  // namespace

void BanNotificationManager::OnCreated() {
    accounts = gameManager.backendService->onAccountDetailsReceived.Subscribe(
        [this](const DataWrapper&) { CheckAndNotifyOfBan(); });
}

void BanNotificationManager::CheckAndNotifyOfBan() {
    PlayerPrefs& prefs = gameManager.playerPrefsManager->prefs;
    if (!gameManager.IsMultiplayerBanned()) {
        if (prefs.HasKey(SEEN)) prefs.DeleteKey(SEEN);
        return;
    }
    // The state of the user has to ask for the notice as well; RefuseWhileBanned looks neither at
    // that nor at the key.
    const bool isToBeTold = gameManager.userStateManager->State().banstate().playbyyourselfnotify();
    if (isToBeTold && !prefs.HasKey(SEEN)) DisplayBanDialog();
}

void BanNotificationManager::DisplayBanDialog() {
    const std::int64_t end = gameManager.userStateManager->State().banstate().playbyyourselfexpirationseconds();
    // From seconds to milliseconds: 1700000000 becomes 1700000000000, which needs the 64 bits.
    const std::string date = gameManager.stringFormatManager->FormatDateTime(end * 1000);
    gameManager.dialogManager->ShowOneButton(
        "", Translate(object, "Lobby/PlayByYourselfBanned", {{"playByYourselfExpiration", date}}),
        Translate(object, "Generic/OK"), [this] { gameManager.playerPrefsManager->prefs.SetString(SEEN, "true"); });
}

bool BanNotificationManager::RefuseWhileBanned() {
    // Until the user data is loaded nobody is refused.
    if (!gameManager.backendService->IsUserDataLoaded() || !gameManager.IsMultiplayerBanned()) return false;
    DisplayBanDialog();
    return true;
}

}  // namespace zandrel
