#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "accounts/FirebaseManager.h"

namespace zandrel {

class CustomMetricsManager;

/// The window in which a player chooses a Google account, where the machine has one.
class IGoogleSignIn {
public:
    struct Answer {
        bool isCancelled = false;
        std::optional<std::string> idToken;  // none: it went wrong
    };
    virtual ~IGoogleSignIn() = default;
    virtual void Ask(std::function<void(const Answer&)> answered) = 0;
};

/// Keeps what the player has earned with an account that they have anyway. When that one belongs to another player of
/// the game, they are that player from now on.
class OAuth {
public:
    /// Empty, or what to tell the player. Who cancels needs to be told nothing.
    using Completed = std::function<void(bool success, const std::string& problem)>;

    static constexpr const char* EMAIL_IN_USE = "auth/email-already-in-use";

    OAuth(FirebaseManager& firebase, CustomMetricsManager& metricsToUse, IGoogleSignIn* window)
        : firebaseManager(firebase), metrics(metricsToUse), google(window) {}

    bool IsGoogleOffered() const { return google != nullptr; }
    void GoogleSignIn(Completed onComplete);

    /// No machine that the game runs on has a window for it.
    static void AppleSignIn(const Completed& onComplete);
    /// What such a window answers.
    struct AppleIdCredential {
        std::string identityToken;
    };
    /// An address that the backend does not know is linked to the player who is signed in.
    void AppleSignIn2(const AppleIdCredential& credential, const std::string& email, const std::string& rawNonce,
                      const std::string& userIdBeforeSignIn, Completed onComplete);
    using EmailChecked = std::function<void(bool emailInUseWithoutProvider, bool found)>;
    void EmailAlreadyUsedWithoutProvider(const std::string& email, const std::string& provider,
                                         EmailChecked onComplete);
    /// Letters, digits and signs that nobody can foresee; throws for a length below 1.
    static std::string GenerateRandomString(int length);
    /// 64 digits, as the window takes it.
    static std::string GenerateSHA256NonceFromRawNonce(const std::string& rawNonce);

private:
    /// One time that a player tries it.
    struct Attempt {
        std::string userIdBefore;
        Completed onComplete;
        const char* loginType = "google.com";
    };

    void TakeAnswer(const IGoogleSignIn::Answer& answer, const Attempt& attempt);
    void Link(const std::string& idToken, const Attempt& attempt);
    void SignIn(const std::string& idToken, const Attempt& attempt);
    void Succeed(const Attempt& attempt);
    void Fail(const std::string& reason, const std::string& problem, const Attempt& attempt);
    void FireProviderAuthFailureMetric(const std::string& reason, const char* loginType);

    FirebaseManager& firebaseManager;
    CustomMetricsManager& metrics;
    IGoogleSignIn* google;
    std::shared_ptr<const bool> life = std::make_shared<bool>(true);  // the window may answer when this has gone
};

}  // namespace zandrel
