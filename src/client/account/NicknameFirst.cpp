/*
 * Puts the questions for age and name in front of an action, and runs it once the answers allow
 * it. WithNickname builds on WithAge and asks for a name only after the age is known.
 */
#include "client/account/NicknameFirst.h"

#include <utility>

#include "accounts/DrovanBackendService.h"
#include "client/account/AgeSliderUI.h"
#include "client/account/NicknamePanel.h"
#include "client/app/GameManager.h"
#include "client/app/PlayerPrefsManager.h"

namespace zandrel {

void WithAge(GameManager& hub, std::function<void(bool)> action) {
    if (hub.playerPrefsManager->prefs.HasKey(AgeSliderUI::KeyOfAge(hub))) return action(true);
    ShowAgeDialog(hub, [&hub, action = std::move(action)](std::optional<int> age) {
        if (age) hub.firebaseManager->SetUserAge(*age, {});
        action(age.has_value());
    });
}

void WithNickname(GameManager& hub, std::function<void()> action) {
    WithAge(hub, [&hub, action = std::move(action)](bool isAgeKnown) {
        // The name is looked at before the age, so a player with a name goes on even after
        // refusing to tell their age.
        if (!hub.backendService->GetUserName().empty()) return action();
        if (!isAgeKnown) return;  // they have changed their mind
        ShowNicknameDialog(hub, [&hub, action] {
            // The dialog also closes without a name, so it is checked again.
            if (!hub.backendService->GetUserName().empty()) action();
        });
    });
}

}  // namespace zandrel
