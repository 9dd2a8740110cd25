#pragma once

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

struct FirebaseUserInfo;

/// Reports who comes, and whether whoever played here last is still signed in.
class SignInReport final : public ClientManager {
public:
    explicit SignInReport(GameManager& hub);

private:
    void OnAuthStateChanged(const FirebaseUserInfo* user);
    void ReportContinuation(bool isSignedIn) const;

    bool isContinuationReported = false;
    bool isArrivalReported = false;
    Subscription authChanges;
};

}  // namespace zandrel
