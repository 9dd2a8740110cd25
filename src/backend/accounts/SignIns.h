#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <unordered_map>

#include "backend/Request.h"

namespace zandrel {

class Clock;
class Store;

/// The numbers belong to clients, which also look for parts of the messages.
enum class SignInFault {
    BAD_EMAIL = 1,
    SHORT_PASSWORD,
    UNKNOWN_EMAIL,
    WRONG_PASSWORD,
    SESSION_ENDED,
    NOT_ENCRYPTED,
    NO_SUCH_PROVIDER,
    EMAIL_TAKEN,
    NO_MAIL,
    NOT_ANONYMOUS,
};
[[noreturn]] void Fail(SignInFault fault);

/// Who somebody is. The session of a guest lasts until they sign out; that of somebody with an address also ends when
/// it is not used on 90 days on which the backend runs. Its refresh token gives id tokens, which last an hour. Of
/// tokens and passwords only hashes are kept.
class SignIns {
public:
    SignIns(Store& keptTables, const Clock& time) : store(keptTables), clock(time) {}

    struct User {
        std::string uid;
        std::string session;
        std::int64_t number = 0;  // the older the account, the smaller
    };
    /// None for a token that is unknown or has run out.
    std::optional<User> Find(const std::string& idToken);

    /// What is kept of a password, as text. The key takes a tenth of a second to compute, so nobody should wait for it.
    struct Password {
        std::string salt;
        std::string key;
    };
    /// Refused for an address without an account.
    std::string SaltFor(const std::string& email);

    // Each of these gives the session as its client reads it.
    Json SignInAnonymously();
    /// For who needs no other proof.
    Json BeginSession(const std::string& uid);
    Json CreateUser(const std::string& email, const Password& password);
    Json SignIn(const std::string& email, const Password& password);
    /// Turns the anonymous account into one with an address.
    Json Link(const User& user, const std::string& email, const Password& password);
    Json Refresh(const std::string& refreshToken);

    void UpdateEmail(const std::string& uid, const std::string& email);
    void SignOut(const User& user);
    void Delete(const std::string& uid);

    bool Exists(const std::string& uid);
    /// Whether there is such an account, which nobody could sign in to from elsewhere.
    bool IsGuest(const std::string& uid);
    bool HasPassword(const std::string& uid);
    bool IsEmailTaken(const std::string& email);
    static bool IsEmail(const std::string& text);
    /// Forgets the tokens that have run out.
    void Tidy();

private:
    struct IdToken {
        User user;
        double end = 0;  // by the clock that only goes forward
    };

    std::string NewUid();
    std::optional<std::string> FindLogin(const std::string& email);
    Json GiveIdToken(User user, const std::string& refreshToken);
    void CheckNewEmail(const std::string& email);

    Store& store;
    const Clock& clock;
    /// By their hashes. They go with the program: clients then ask for new ones.
    std::unordered_map<std::string, IdToken> idTokens;
};

}  // namespace zandrel
