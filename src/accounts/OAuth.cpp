/*
 * Connects a player with a Google or Apple identity, or signs them in as the player whom it
 * already belongs to. An Attempt travels through all steps with the user ID from before, the
 * callback and the login type. Google tries to link first and signs in if the identity is taken;
 * Apple looks up the address first and chooses then. Both end in Succeed or Fail, which log a
 * metric and call the callback, except that a cancelled window is logged as a failure but reported
 * as a success.
 */
#include "accounts/OAuth.h"

#include <algorithm>
#include <stdexcept>
#include <string_view>
#include <utility>

#include "accounts/CustomMetricsManager.h"
#include "core/Format.h"
#include "system/Secure.h"

namespace zandrel {

namespace {

constexpr const char* APPLE = "apple.com";
// The backend's numbers for why it refuses.
constexpr int EMAIL_TAKEN = 8;
constexpr int BELONGS_TO_ANOTHER = 10;

std::string IdOf(const FirebaseManager& firebase) {
    return firebase.LoggedInUser() ? firebase.LoggedInUser()->userID : "";
}

std::string MessageOf(const DataWrapper& reply) {
    return reply.GetStringOrDefault("message", "").value_or("");
}

// For the metric: code and message together, as in "8, text". The player gets the message alone.
std::string ReasonOf(const DataWrapper& reply) {
    return Format("{0}, {1}", reply.GetNumberOrDefault("code", 0), MessageOf(reply));
}

}  // namespace

void OAuth::GoogleSignIn(Completed onComplete) {
    if (!google) return onComplete(false, "platform-not-supported");
    // The ID has to be read before anything changes, because Succeed compares it with the one
    // afterwards.
    const Attempt attempt{IdOf(firebaseManager), std::move(onComplete)};
    metrics.LogEvent("authentication/provider_auth_start", EventParameters().Add("login_type", attempt.loginType));
    google->Ask([this, owner = std::weak_ptr(life), attempt](const IGoogleSignIn::Answer& answer) {
        // Checked before `this` is touched. If the owner is gone, the answer is dropped and
        // onComplete is not called.
        if (!owner.expired()) TakeAnswer(answer, attempt);
    });
}

void OAuth::TakeAnswer(const IGoogleSignIn::Answer& answer, const Attempt& attempt) {
    if (answer.isCancelled) {
        FireProviderAuthFailureMetric("google-cancelled", attempt.loginType);
        attempt.onComplete(true, "");
    } else if (!answer.idToken) {
        Fail("google-faulted", "google-faulted", attempt);
    } else {
        Link(*answer.idToken, attempt);
    }
}

void OAuth::Link(const std::string& idToken, const Attempt& attempt) {
    firebaseManager.LinkWithGoogleCredential(idToken, [=, this](const std::string& result, const DataWrapper& reply) {
        const std::int64_t code = reply.GetNumberOrDefault("code", 0);
        if (result == RESULT_SUCCESS) return Succeed(attempt);
        // The identity already has a player, so the same token is used to become that player.
        // Other codes, and a missing one, which reads as 0, end in Fail.
        if (code == BELONGS_TO_ANOTHER) return SignIn(idToken, attempt);
        if (code == EMAIL_TAKEN) return Fail(EMAIL_IN_USE, EMAIL_IN_USE, attempt);
        Fail(ReasonOf(reply), MessageOf(reply), attempt);
    });
}

void OAuth::SignIn(const std::string& idToken, const Attempt& attempt) {
    firebaseManager.SignInWithGoogleCredential(idToken, [=, this](const std::string& result, const DataWrapper& reply) {
        result == RESULT_SUCCESS ? Succeed(attempt) : Fail(ReasonOf(reply), MessageOf(reply), attempt);
    });
}

void OAuth::AppleSignIn(const Completed& onComplete) {
    if (onComplete) onComplete(false, "platform-not-supported");
}

// An address that is known without Apple is refused, an unknown one is linked to the current
// player, and one known with Apple is signed in. The caller supplies the earlier user ID, since it
// may have changed before this call.
void OAuth::AppleSignIn2(const AppleIdCredential& credential, const std::string& email, const std::string& rawNonce,
                         const std::string& userIdBeforeSignIn, Completed onComplete) {
    constexpr const char* NO_EMAIL = "auth/apple-no-email-given";
    const Attempt attempt{userIdBeforeSignIn, std::move(onComplete), APPLE};
    if (email.empty()) return Fail(NO_EMAIL, NO_EMAIL, attempt);
    EmailAlreadyUsedWithoutProvider(email, APPLE, [=, this](bool isTaken, bool isKnown) {
        if (isTaken) return Fail(EMAIL_IN_USE, EMAIL_IN_USE, attempt);
        firebaseManager.SignInWithAppleCredential(
            !isKnown, credential.identityToken, rawNonce,
            [=, this](const std::string& result, const DataWrapper& reply) {
                result == RESULT_SUCCESS ? Succeed(attempt) : Fail(ReasonOf(reply), MessageOf(reply), attempt);
            });
    });
}

void OAuth::EmailAlreadyUsedWithoutProvider(const std::string& email, const std::string& provider,
                                            EmailChecked onComplete) {
    firebaseManager.GetProvidersForUser(
        email, [provider, onComplete = std::move(onComplete)](const std::string&, const DataWrapper& reply) {
            // The result is ignored because GetProvidersForUser reports failures as `found` being
            // false. They count as an unknown address.
            if (!reply.ContainsKey("found") || !reply.GetBoolean("found")) return onComplete(false, false);
            const auto providers = reply.GetStringList("providers").value_or(std::vector<std::string>());
            // For "apple.com", a list with "password" alone gives true, and one with "password"
            // and "apple.com" gives false. A missing list counts as empty and gives true.
            onComplete(std::ranges::count(providers, provider) == 0, true);
        });
}

std::string OAuth::GenerateRandomString(int length) {
    constexpr std::string_view LETTERS = "0123456789ABCDEFGHIJKLMNOPQRSTUVXYZabcdefghijklmnopqrstuvwxyz-._";
    if (length < 1) throw std::invalid_argument("Expected nonce to have positive length");
    std::string text;
    // There are 64 characters, so the 256 values of a byte fall on them evenly, four on each;
    // another number could favour some. Byte 200 gives index 8, the character "8".
    for (const char byte : SecureBytes(static_cast<std::size_t>(length)))
        text += LETTERS[static_cast<unsigned char>(byte) % LETTERS.size()];
    return text;
}

std::string OAuth::GenerateSHA256NonceFromRawNonce(const std::string& rawNonce) {
    return ToHex(Sha256(rawNonce));
}

void OAuth::Succeed(const Attempt& attempt) {
    // The same ID as before means that the identity was added to the player's own account. Another
    // ID, or none before, gives 0.
    const std::int64_t wasLinked = attempt.userIdBefore == IdOf(firebaseManager) ? 1 : 0;
    metrics.LogEvent("authentication/provider_auth_success",
                     EventParameters().Add("login_type", attempt.loginType).Add("linked", wasLinked));
    attempt.onComplete(true, "");
}

// The reason goes into the metric and the problem to the caller, so the two texts may differ.
void OAuth::Fail(const std::string& reason, const std::string& problem, const Attempt& attempt) {
    FireProviderAuthFailureMetric(reason, attempt.loginType);
    attempt.onComplete(false, problem);
}

void OAuth::FireProviderAuthFailureMetric(const std::string& reason, const char* loginType) {
    const FirebaseUserInfo* user = firebaseManager.LoggedInUser();
    // Nobody signed in counts as anonymous.
    const std::int64_t isAnonymous = !user || user->isAnonymous ? 1 : 0;
    metrics.LogEvent(
        "authentication/provider_auth_failure",
        EventParameters().Add("login_type", loginType).Add("is_anonymous", isAnonymous).Add("failure_reason", reason));
}

}  // namespace zandrel
