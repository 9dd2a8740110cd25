#include "accounts/OAuth.h"

#include <utility>

#include "accounts/CustomMetricsManager.h"
#include "core/Format.h"

namespace zandrel {

namespace {

constexpr const char* LOGIN_TYPE = "google.com";
// The backend's numbers for why it refuses.
constexpr int EMAIL_TAKEN = 8;
constexpr int BELONGS_TO_ANOTHER = 10;

std::string IdOf(const FirebaseManager& firebase) {
    return firebase.LoggedInUser() ? firebase.LoggedInUser()->userID : "";
}

std::string MessageOf(const DataWrapper& reply) {
    return reply.GetStringOrDefault("message", "").value_or("");
}

std::string ReasonOf(const DataWrapper& reply) {
    return Format("{0}, {1}", reply.GetNumberOrDefault("code", 0), MessageOf(reply));
}

}  // namespace

void OAuth::GoogleSignIn(Completed onComplete) {
    if (!google) return onComplete(false, "platform-not-supported");
    metrics.LogEvent("authentication/provider_auth_start", EventParameters().Add("login_type", LOGIN_TYPE));
    google->Ask([this, owner = std::weak_ptr(life),
                 attempt = Attempt{IdOf(firebaseManager), std::move(onComplete)}](const IGoogleSignIn::Answer& answer) {
        if (!owner.expired()) TakeAnswer(answer, attempt);
    });
}

void OAuth::TakeAnswer(const IGoogleSignIn::Answer& answer, const Attempt& attempt) {
    if (answer.isCancelled) {
        ReportFailure("google-cancelled");
        attempt.onComplete(true, "");
    } else if (!answer.idToken) {
        Fail("google-faulted", "google-faulted", attempt.onComplete);
    } else {
        Link(*answer.idToken, attempt);
    }
}

void OAuth::Link(const std::string& idToken, const Attempt& attempt) {
    firebaseManager.LinkWithGoogleCredential(idToken, [=, this](const std::string& result, const DataWrapper& reply) {
        const std::int64_t code = reply.GetNumberOrDefault("code", 0);
        if (result == RESULT_SUCCESS) return Succeed(attempt);
        if (code == BELONGS_TO_ANOTHER) return SignIn(idToken, attempt);
        if (code == EMAIL_TAKEN) return Fail(EMAIL_IN_USE, EMAIL_IN_USE, attempt.onComplete);
        Fail(ReasonOf(reply), MessageOf(reply), attempt.onComplete);
    });
}

void OAuth::SignIn(const std::string& idToken, const Attempt& attempt) {
    firebaseManager.SignInWithGoogleCredential(idToken, [=, this](const std::string& result, const DataWrapper& reply) {
        result == RESULT_SUCCESS ? Succeed(attempt) : Fail(ReasonOf(reply), MessageOf(reply), attempt.onComplete);
    });
}

void OAuth::Succeed(const Attempt& attempt) {
    const std::int64_t wasLinked = attempt.userIdBefore == IdOf(firebaseManager) ? 1 : 0;
    metrics.LogEvent("authentication/provider_auth_success",
                     EventParameters().Add("login_type", LOGIN_TYPE).Add("linked", wasLinked));
    attempt.onComplete(true, "");
}

void OAuth::Fail(const std::string& reason, const std::string& problem, const Completed& onComplete) {
    ReportFailure(reason);
    onComplete(false, problem);
}

void OAuth::ReportFailure(const std::string& reason) {
    const FirebaseUserInfo* user = firebaseManager.LoggedInUser();
    const std::int64_t isAnonymous = !user || user->isAnonymous ? 1 : 0;
    metrics.LogEvent(
        "authentication/provider_auth_failure",
        EventParameters().Add("login_type", LOGIN_TYPE).Add("is_anonymous", isAnonymous).Add("failure_reason", reason));
}

}  // namespace zandrel
