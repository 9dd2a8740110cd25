#pragma once

#include <functional>
#include <map>
#include <string>

#include "accounts/Eventuals.h"
#include "client/app/ClientManager.h"

namespace zandrel {

/// Messages that reach the player's device while the game is closed. Each player of a device decides alone.
class NotificationsManager final : public ClientManager {
public:
    using Action = std::function<void()>;
    using ClientManager::ClientManager;

    /// A desktop cannot be reached.
    bool NotificationsAvailable() const;
    bool NotificationsEnabled() const;
    void EnableNotifications(Action onFailure = {});
    void DisableNotification(Action onFailure = {});

    /// What the backend can tell of, by the name of the topic.
    bool GetNotificationSetting(const std::string& settingName) const;
    void SetNotificationSetting(const std::string& settingName, bool value);

    /// Once for each player. The action follows in any case.
    void TryShowPermissionDialog(Action completeAction);
    void ShowPermissionDialog(Action completeAction);
    EventualPointer ShowPermissionDialogEventual();

private:
    std::string KeyOf(const std::string& setting) const;
    /// Tells the backend the device's address, or takes it back.
    void Register(const char* function, bool enabled, Action onFailure);

    std::map<std::string, bool> changedSettings;  // in this run, with the player's id behind each
};

}  // namespace zandrel
