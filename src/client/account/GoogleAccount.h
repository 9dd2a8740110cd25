#pragma once

#include <functional>

#include "accounts/OAuth.h"
#include "client/app/ClientManager.h"

namespace zandrel {

/// Signs a player in with an account that they have anyway: `hub.googleAccount`.
class GoogleAccount final : public ClientManagerBehaviour {
public:
    GoogleAccount();

    /// Only where the machine has a window for it.
    bool IsOffered() const { return oAuth.IsGoogleOffered(); }
    /// The player is told when it does not work.
    void SignIn(std::function<void()> succeeded);

private:
    void ShowProblem(const std::string& problem);

    OAuth oAuth;
};

}  // namespace zandrel
