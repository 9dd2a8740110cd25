/*
 * Manages push notifications for each player of a device: the subscription itself, single topics
 * and the popup that asks for permission. Settings on the device carry the player's id in their
 * keys, so two players of one device do not share them. Subscriptions and topics change locally
 * only after the backend has reported success. The popup has its own counters, which
 * TryShowPermissionDialog checks before it opens the dialog, and a yes there leads to
 * EnableNotifications.
 */
#include "client/questions/NotificationsManager.h"

#include <optional>

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/questions/NotificationPermissionDialogContent.h"
#include "client/ui/DialogManager.h"
#include "core/Clock.h"
#include "engine/platform/Device.h"

namespace zandrel {

namespace {

// Among the settings, each with the player's id behind it.
constexpr const char* SETTING_PREFIX = "notif_enabled_";
constexpr const char* POPUP_SHOWN_COUNT = "notif_popupShownCount_";
constexpr const char* POPUP_LAST_SHOWN_TIME = "notif_popupLastShownTime_";
constexpr const char* POPUP_DISABLED = "notif_popupDisabled_";

constexpr int POPUP_MAX_SHOWN_TIMES = 1;
// 1440 minutes are one day. While the maximum above is 1, the count alone already stops a second
// popup.
constexpr std::int64_t POPUP_MIN_TIME_TO_SHOW_AGAIN_MINUTES = 1440;

void LogChange(GameManager& hub, const std::string& settingName, bool value) {
    hub.customMetricsManager->LogEvent(value ? "notifications/setting/enable" : "notifications/setting/disable",
                                       EventParameters().Add("setting_name", settingName));
}

}  // namespace

// The id is read at each call, so the same setting leads to another key as soon as another player
// is signed in.
std::string NotificationsManager::KeyOf(const std::string& setting) const {
    return setting + gameManager.backendService->GetPlayerID();
}

bool NotificationsManager::NotificationsAvailable() const {
    return gameManager.services.device.PushToken().has_value();
}

bool NotificationsManager::NotificationsEnabled() const {
    return gameManager.playerPrefsManager->prefs.GetInt(KeyOf(SETTING_PREFIX)) != 0;
}

void NotificationsManager::EnableNotifications(Action onFailure) {
    Register("SubscribeDevice", true, std::move(onFailure));
}

void NotificationsManager::DisableNotification(Action onFailure) {
    Register("UnsubscribeDevice", false, std::move(onFailure));
}

// Subscribing and unsubscribing differ only in the function called and in what is stored
// afterwards. Without a push token there is nothing to register, and onFailure runs at once,
// before this returns; otherwise the outcome comes with the answer.
void NotificationsManager::Register(const char* function, bool enabled, Action onFailure) {
    const std::optional<std::string> token = gameManager.services.device.PushToken();
    if (!token) {
        if (onFailure) onFailure();
        return;
    }
    // The key is made before the call, so the answer is stored for the player who asked, even if
    // somebody else has signed in by then.
    const auto answered = [this, enabled, key = KeyOf(SETTING_PREFIX), onFailure = std::move(onFailure)](
                              const std::string& result, const DataWrapper&) {
        if (result != RESULT_SUCCESS) {
            if (onFailure) onFailure();
            return;
        }
        PlayerPrefs& prefs = gameManager.playerPrefsManager->prefs;
        // Off is stored as a missing key, which NotificationsEnabled reads as 0.
        enabled ? prefs.SetInt(key, 1) : prefs.DeleteKey(key);
        LogChange(gameManager, "all", enabled);
    };
    gameManager.firebaseManager->CallFunction(function, {{"registrationToken", *token}}, answered);
}

// --- Topics ----------------------------------------------------------------------------------------------------------

bool NotificationsManager::GetNotificationSetting(const std::string& settingName) const {
    // A change made in this run goes before the account data, which may still hold the old value.
    // A topic that neither of them knows counts as off.
    const auto changed = changedSettings.find(KeyOf(settingName));
    if (changed != changedSettings.end()) return changed->second;
    const DataWrapper& account = gameManager.backendService->accountDetailsScriptData;
    const auto settings =
        account.ContainsKey("notificationSettings") ? account.GetChildData("notificationSettings") : std::nullopt;
    return settings && settings->ContainsKey(settingName) && settings->GetBoolean(settingName);
}

void NotificationsManager::SetNotificationSetting(const std::string& settingName, bool value) {
    gameManager.backendService->CallFunction(
        "SetNotificationSetting", {{"settingName", settingName}, {"value", value}},
        [this, settingName, value, key = KeyOf(settingName)](const DataWrapper& reply) {
            // After a failure nothing changes and nobody is told, so GetNotificationSetting goes
            // on returning the old value.
            if (!DrovanBackendService::IsSuccess(reply)) return;
            changedSettings[key] = value;
            LogChange(gameManager, settingName, value);
        });
}

// --- Asking ----------------------------------------------------------------------------------------------------------

void NotificationsManager::TryShowPermissionDialog(Action completeAction) {
    PlayerPrefs& prefs = gameManager.playerPrefsManager->prefs;
    const std::int64_t now = gameManager.GetClock().GetUnixTime();
    const int shownCount = prefs.GetInt(KeyOf(POPUP_SHOWN_COUNT));
    // Both times are in seconds: a popup shown 90000 seconds ago gives 1500 minutes, which is more
    // than the required 1440.
    const std::int64_t minutesSince = (now - prefs.GetInt(KeyOf(POPUP_LAST_SHOWN_TIME))) / 60;
    if (prefs.GetInt(KeyOf(POPUP_DISABLED)) != 0 || shownCount >= POPUP_MAX_SHOWN_TIMES ||
        minutesSince < POPUP_MIN_TIME_TO_SHOW_AGAIN_MINUTES) {
        // Whoever waits for this step must hear of its end even if no dialog appears; otherwise
        // the questions after it would be held up.
        if (completeAction) completeAction();
        return;
    }
    // The popup is counted before it opens, so it has used up its turn even if the game is closed
    // while it is still on the screen.
    prefs.SetInt(KeyOf(POPUP_SHOWN_COUNT), shownCount + 1);
    prefs.SetInt(KeyOf(POPUP_LAST_SHOWN_TIME), static_cast<int>(now));
    ShowPermissionDialog(std::move(completeAction));
}

void NotificationsManager::ShowPermissionDialog(Action completeAction) {
    // The action hangs on the closing of the dialog and not on the answer, so it runs after a yes
    // as well as after a no.
    const auto closed = [completeAction = std::move(completeAction)](NotificationPermissionDialogContent&) {
        if (completeAction) completeAction();
    };
    auto& dialog = gameManager.dialogManager->ShowFramed<NotificationPermissionDialogContent>(
        Translate(gameManager.object, "Notifications/Permissions/Title"), true, closed);
    dialog.OnOkayPressed = [this] { EnableNotifications(); };
}

EventualPointer NotificationsManager::ShowPermissionDialogEventual() {
    if (!NotificationsEnabled()) return NullEventual::Instance();
    // The limits are checked only when this step runs, not when it is handed out.
    return std::make_shared<Eventual>(
        [this](IEventual::Completed completed) { TryShowPermissionDialog(std::move(completed)); });
}

}  // namespace zandrel
