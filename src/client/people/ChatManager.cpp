#include "client/people/ChatManager.h"

#include "UserState.pb.h"

#include "accounts/DrovanBackendService.h"
#include "accounts/UserStateManager.h"
#include "client/account/AgeSliderUI.h"
#include "client/app/GameManager.h"
#include "client/app/TimeManager.h"
#include "client/people/ChatRights.h"

namespace zandrel {

bool ChatManager::LacksOnlyName() const {
    return !IsUnder13(gameManager) && gameManager.backendService->GetUserName().empty();
}

bool ChatManager::IsChatDisabled() const {
    return zandrel::IsChatDisabled(gameManager);
}

bool ChatManager::IsChatBanned() const {
    const std::int64_t end = gameManager.userStateManager->State().banstate().chatbanexpirationseconds();
    return gameManager.timeManager->UnixSecondsNow() < end;
}

}  // namespace zandrel
