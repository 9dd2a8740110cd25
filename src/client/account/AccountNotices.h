#pragma once

#include <functional>
#include <string>

#include "accounts/IAccountNotices.h"
#include "client/app/ClientManager.h"

namespace zandrel {

enum class NetworkStatus { OFFLINE, ONLINE };

/// What the account has to tell the player, as dialogs.
class AccountNotices final : public ClientManager, public IAccountNotices {
public:
    /// Among the settings: who was told already. Whoever signs in can be told again.
    static constexpr const char* TOLD_SIGNED_OUT = "toldSignedOut";

    using ClientManager::ClientManager;

    std::string Text(const char* id) const override;
    void ShowServerError(const DataWrapper& reply) override;
    void ShowLoadError(std::function<void()> again) override;
    void ShowSignedOut(const FirebaseUserInfo& user) override;
    void AskWhetherHostMoved(std::function<void(bool hasMoved)> answered) override;
    void CheckInternetAndCreatePopup() override;
    /// What that has found last.
    NetworkStatus NetStatus() const { return netStatus; }

private:
    NetworkStatus netStatus = NetworkStatus::OFFLINE;
    bool isShowingNoInternet = false;
};

}  // namespace zandrel
