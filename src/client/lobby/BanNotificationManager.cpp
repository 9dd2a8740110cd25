/*
 * Tells players that they are banned from playing with others, and until when. The check after
 * each loading of the account tells it once per ban, remembered in the settings, while
 * RefuseBannedPlayer tells it at every attempt. Both use the same dialog.
 */
#include "client/lobby/BanNotificationManager.h"

#include <cstdint>

#include "UserState.pb.h"

#include "accounts/DrovanBackendService.h"
#include "accounts/UserStateManager.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/StringFormatManager.h"
#include "client/ui/DialogManager.h"
#include "engine/platform/Device.h"
#include "system/Settings.h"

namespace zandrel {

namespace {

// Only whether this key exists is asked, not what it holds.
constexpr const char* NOTIFIED = "notifiedOfBan";

void DisplayBanDialog(GameManager& hub) {
    const std::int64_t end = hub.userStateManager->State().banstate().playbyyourselfexpirationseconds();
    // The account gives seconds and LocalTime is handed a thousand times that; the 64-bit type
    // leaves room for the product.
    const std::string date = hub.stringFormatManager->FormatDateTime(hub.services.device.LocalTime(end * 1000));
    // The mark is set by the button, not by showing the dialog, so a player who leaves without
    // pressing it is told again.
    hub.dialogManager->ShowOneButton(
        std::nullopt, Translate(hub.object, "Lobby/PlayByYourselfBanned", {{"playByYourselfExpiration", date}}),
        Translate(hub.object, "Generic/OK"), [&hub] { hub.services.settings.SetText(NOTIFIED, "true"); });
}

}  // namespace

BanNotificationManager::BanNotificationManager(GameManager& hub) : ClientManager(hub) {
    accounts = hub.backendService->UserDataLoaded.Subscribe([this](const DataWrapper&) { CheckAndNotifyOfBan(); });
}

void BanNotificationManager::CheckAndNotifyOfBan() const {
    Settings& settings = gameManager.services.settings;
    if (!gameManager.IsMultiplayerBanned()) {
        settings.Remove(NOTIFIED);  // the next one is told again
    } else if (gameManager.userStateManager->State().banstate().playbyyourselfnotify() && !settings.Has(NOTIFIED)) {
        DisplayBanDialog(gameManager);
    }
}

// Until the account is loaded the answer is false and nothing is shown. Neither the mark nor the
// account's wish to notify counts here.
bool RefuseBannedPlayer(GameManager& hub) {
    const bool isRefused = hub.backendService->IsUserDataLoaded() && hub.IsMultiplayerBanned();
    if (isRefused) DisplayBanDialog(hub);
    return isRefused;
}

}  // namespace zandrel
