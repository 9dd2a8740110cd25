#include "client/people/ChatManager.h"

#include "UserState.pb.h"

#include "accounts/DrovanBackendService.h"
#include "accounts/UserStateManager.h"
#include "client/account/AgeSliderUI.h"
#include "client/app/GameManager.h"
#include "client/app/PlayerPrefs.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/app/TimeManager.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

bool ChatManager::IsOldEnough() const {
    constexpr int YOUNGEST = 13;
    return gameManager.playerPrefsManager->prefs.GetInt(AgeSliderUI::AGE_KEY) >= YOUNGEST;
}

bool ChatManager::LacksOnlyName() const {
    return IsOldEnough() && gameManager.backendService->GetUserName().empty();
}

bool ChatManager::IsChatDisabled() const {
    return !IsOldEnough() || gameManager.backendService->GetUserName().empty() ||
           !Shared().configurationManager->IsFlagEnabled(ConfigurationManager::Flag::ENABLE_CHAT) ||
           gameManager.playerPrefsManager->GetPrefInt(PlayerPrefKey::CHAT_DISABLED) != 0;
}

bool ChatManager::IsChatBanned() const {
    const std::int64_t end = gameManager.userStateManager->State().banstate().chatbanexpirationseconds();
    return gameManager.timeManager->UnixSecondsNow() < end;
}

}  // namespace zandrel
