/*
 * Reports what becomes of the sign-in when the authentication state changes. The first change
 * tells whether an earlier sign-in still holds, and the first with a user is logged as the
 * arrival. Each change with a user also stores whether they are anonymous, for the next start, and
 * sends a login event.
 */
#include "client/account/SignInReport.h"

#include <utility>

#include "accounts/CustomMetricsManager.h"
#include "accounts/FirebaseManager.h"
#include "client/account/AccountNotices.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "system/Settings.h"

namespace zandrel {

namespace {

constexpr const char* WAS_ANONYMOUS = "__auth_continuation_was_anonymous__";  // among the settings

}  // namespace

SignInReport::SignInReport(GameManager& hub)
    : ClientManager(hub),
      authChanges(hub.firebaseManager->OnAuthStateChanged.Subscribe(
          [this](const FirebaseUserInfo* user) { OnAuthStateChanged(user); })) {}

void SignInReport::OnAuthStateChanged(const FirebaseUserInfo* user) {
    // Must come before the setting is written below, since it reads what an earlier run left
    // there.
    if (!std::exchange(isContinuationReported, true)) ReportContinuation(user != nullptr);
    if (!user) return;
    if (!std::exchange(isArrivalReported, true)) {
        gameManager.customMetricsManager->LogEvent("loading/authenticated", {}, true);
    }
    gameManager.services.settings.SetInt(WAS_ANONYMOUS, user->isAnonymous ? 1 : 0);
    // Someone with a full account can be told again if they are signed out later.
    if (!user->isAnonymous) gameManager.services.settings.Remove(AccountNotices::TOLD_SIGNED_OUT);
    FirebaseAnalyticsManager& analytics = gameManager.customMetricsManager->analytics;
    analytics.SetEventParameter("method", user->isAnonymous ? "anonymous" : "email");
    analytics.SendEventWithParameters("login");
}

void SignInReport::ReportContinuation(bool isSignedIn) const {
    CustomMetricsManager& metrics = *gameManager.customMetricsManager;
    const Settings& settings = gameManager.services.settings;
    // Without a user and without the setting nothing is logged, since no earlier sign-in is known
    // that could have failed to continue.
    if (isSignedIn) {
        metrics.LogEvent("authentication/authentication_success", {}, true);
    } else if (settings.Has(WAS_ANONYMOUS)) {
        const std::int64_t wasAnonymous = settings.GetInt(WAS_ANONYMOUS);
        metrics.LogEvent("authentication/authentication_failure", EventParameters().Add("is_anonymous", wasAnonymous),
                         true);
    }
}

}  // namespace zandrel
