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

private:
    /// One time that a player tries it.
    struct Attempt {
        std::string userIdBefore;
        Completed onComplete;
    };

    void TakeAnswer(const IGoogleSignIn::Answer& answer, const Attempt& attempt);
    void Link(const std::string& idToken, const Attempt& attempt);
    void SignIn(const std::string& idToken, const Attempt& attempt);
    void Succeed(const Attempt& attempt);
    void Fail(const std::string& reason, const std::string& problem, const Completed& onComplete);
    void ReportFailure(const std::string& reason);

    FirebaseManager& firebaseManager;
    CustomMetricsManager& metrics;
    IGoogleSignIn* google;
    std::shared_ptr<const bool> life = std::make_shared<bool>(true);  // the window may answer when this has gone
};

}  // namespace zandrel
