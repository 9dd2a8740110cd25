#include "client/account/NicknameFirst.h"

#include <utility>

#include "accounts/DrovanBackendService.h"
#include "client/account/NicknamePanel.h"
#include "client/app/GameManager.h"

namespace zandrel {

namespace {

using Dialog = void (*)(GameManager& hub, std::function<void()> closed);

void WithNicknameBy(Dialog showDialog, GameManager& hub, std::function<void()> action) {
    if (!hub.backendService->GetUserName().empty()) return action();
    showDialog(hub, [&hub, action = std::move(action)] {
        if (!hub.backendService->GetUserName().empty()) action();
    });
}

}  // namespace

void WithNickname(GameManager& hub, std::function<void()> action) {
    WithNicknameBy(ShowNicknameDialog, hub, std::move(action));
}

void WithNicknameAfterAge(GameManager& hub, std::function<void()> action) {
    WithNicknameBy(ShowNicknameDialogAfterAge, hub, std::move(action));
}

}  // namespace zandrel
