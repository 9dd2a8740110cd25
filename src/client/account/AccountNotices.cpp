/*
 * Turns what happens to the account into dialogs: errors of the server, a lost sign-in, a host
 * that may have moved, no internet. Answers come back through callbacks, which run after the
 * method has returned. Two things are remembered against repeating a notice: the user last told of
 * being signed out, kept in the settings, and whether the dialog about the internet is open, kept
 * in a member.
 */
#include "client/account/AccountNotices.h"

#include <utility>

#include "accounts/DataWrapper.h"
#include "accounts/FirebaseUserInfo.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/settings/LoginRegisterUI.h"
#include "client/startup/StartupManager.h"
#include "client/ui/DialogManager.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "system/Settings.h"

namespace zandrel {

namespace {

constexpr float PAUSE_BEFORE_NEXT_TRY = 3;  // seconds

// The callback is taken by value, so the coroutine holds its own copy through the pause.
Routine WaitAndTry(std::function<void()> again) {
    co_await Seconds(PAUSE_BEFORE_NEXT_TRY);
    again();
}

}  // namespace

std::string AccountNotices::Text(const char* id) const {
    return Translate(gameManager.object, id);
}

void AccountNotices::ShowServerError(const DataWrapper& reply) {
    // A field without a value becomes empty text, so an incomplete reply still gives a dialog.
    const auto text = [&](const char* name) { return reply.GetStringOrDefault(name, "").value_or(""); };
    gameManager.dialogManager->ShowServerError(text("code"), text("message"), text("details"));
}

void AccountNotices::ShowLoadError(std::function<void()> again) {
    // After any way of closing: a client without its account has nothing else to do.
    const auto closed = [this, again = std::move(again)] { gameManager.Start(WaitAndTry(again)); };
    gameManager.dialogManager->Tell("Lobby/Dialog/ServerErrorTitle", "Lobby/Dialog/ServerReturnedErrorMessage", {},
                                    closed);
}

void AccountNotices::ShowSignedOut(const FirebaseUserInfo& user) {
    Settings& settings = gameManager.services.settings;
    // Only the last user is remembered: after notices for one user and then another, the first
    // would be told again.
    if (settings.GetText(TOLD_SIGNED_OUT) == user.userID) return;
    settings.SetText(TOLD_SIGNED_OUT, user.userID);
    gameManager.dialogManager->ShowTwoButton(
        Text("LoginRegister/SignedOutTitle"), Text("LoginRegister/SignedOut"), Text("Generic/NotNow"), {},
        Text("LoginRegister/Button/Login"),
        [&hub = gameManager] { ShowLoginDialog(hub, LoginRegisterUIState::LOGIN_START); });
}

void AccountNotices::AskWhetherHostMoved(std::function<void(bool)> answered) {
    gameManager.startupManager.OnReady();  // its screen would hide the question
    // Both buttons carry their own copy of the callback and differ only in the answer they give.
    gameManager.dialogManager->ShowTwoButton(
        Text("Backend/HostMovedTitle"),
        Translate(gameManager.object, "Backend/HostMoved", {{"address", gameManager.services.addresses.functions}}),
        Text("Backend/HostHasMoved"), [answered] { answered(true); }, Text("Backend/HostIsAnother"),
        [answered] { answered(false); }, {}, false);
}

void AccountNotices::CheckInternetAndCreatePopup() {
    const bool isReachable = gameManager.services.device.NetworkReachability() != Reachability::NOT_REACHABLE;
    // Set before the return below, so that NetStatus is up to date even when no dialog is shown.
    netStatus = isReachable ? NetworkStatus::ONLINE : NetworkStatus::OFFLINE;
    // A backend on this machine can be reached without internet, so its player is not bothered.
    const bool isOnThisMachine = gameManager.services.addresses.functions.starts_with("http://localhost");
    if (isReachable || isShowingNoInternet || isOnThisMachine) return;
    // Calls that come while the dialog is open add no second one; closing it allows the next.
    isShowingNoInternet = true;
    const auto closed = [this] { isShowingNoInternet = false; };
    gameManager.dialogManager->Tell("Lobby/Dialog/NoInternetTitle", "Lobby/Dialog/NoInternetErrorMessage", {}, closed);
}

}  // namespace zandrel
