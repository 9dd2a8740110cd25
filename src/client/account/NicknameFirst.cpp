#include "client/account/NicknameFirst.h"

#include <utility>

#include "accounts/DrovanBackendService.h"
#include "client/account/NicknamePanel.h"
#include "client/app/GameManager.h"

namespace zandrel {

void WithNickname(GameManager& hub, std::function<void()> action) {
    if (!hub.backendService->GetUserName().empty()) return action();
    ShowNicknameDialog(hub, [&hub, action = std::move(action)] {
        if (!hub.backendService->GetUserName().empty()) action();
    });
}

}  // namespace zandrel
