#pragma once

#include <filesystem>
#include <functional>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <vector>

#include "accounts/BackendAnswer.h"
#include "accounts/FirebaseUserInfo.h"
#include "accounts/HttpCalls.h"
#include "core/Signal.h"

namespace zandrel {

class Clock;
class LoggerBase;
struct ServiceAddresses;

/// Who is signed in on this machine, and the proof of it that goes with every request. Kept in a file that nobody else
/// can read, so that the same player is there at the next start.
class AccountSession {
public:
    static constexpr int NOT_SIGNED_IN = 401;

    AccountSession(HttpClient& http, const ServiceAddresses& addresses, const Clock& clock, LoggerBase& logger,
                   std::filesystem::path file);

    /// Reads who was signed in last. The first `Changed` follows, also when that is nobody.
    void Open(Arrivals& arrivals);

    const std::optional<FirebaseUserInfo>& User() const { return user; }
    /// Somebody came, went, or has another address now.
    Signal<> Changed;

    // The answer has no data when it is "success"; `Changed` comes before it.

    void SignInAnonymously(FirebaseManagerFunctionCallback answered);
    void CreateUser(const std::string& email, const std::string& password, FirebaseManagerFunctionCallback answered);
    void SignIn(const std::string& email, const std::string& password, FirebaseManagerFunctionCallback answered);
    /// Gives the anonymous account an address, with which it can be found again from elsewhere.
    void Link(const std::string& email, const std::string& password, FirebaseManagerFunctionCallback answered);
    /// With an account of somebody else's service, for which `providerToken` is the proof.
    void SignInWithProvider(const std::string& provider, const std::string& providerToken,
                            FirebaseManagerFunctionCallback answered);
    void LinkWithProvider(const std::string& provider, const std::string& providerToken,
                          FirebaseManagerFunctionCallback answered);
    void SendPasswordReset(const std::string& email, FirebaseManagerFunctionCallback answered);
    /// Always succeeds here, whether or not the server hears of it.
    void SignOut(std::function<void()> done);
    /// On failure the player stays signed in.
    void DeleteUser(FirebaseManagerFunctionCallback answered);

    /// Sends JSON with the proof of who asks, and once more with a new one when the old one is not accepted any longer.
    void Post(const std::string& url, const std::string& json, HttpCalls::Answered answered);
    /// A token that will do for some minutes; empty when nobody is signed in or the server cannot be asked.
    void GetAuthToken(std::function<void(const std::string&)> taken);
    /// The server did not accept it: the next one is new.
    void ForgetToken(const std::string& refused);

private:
    using Json = nlohmann::ordered_json;

    void Ask(const std::string& operation, const Json& question, const std::string& proof,
             FirebaseManagerFunctionCallback answered);
    void Renew();
    void Take(const Json& session);
    void SetUser(std::optional<FirebaseUserInfo> newUser);
    void Forget();
    void Keep() const;

    HttpCalls calls;
    const ServiceAddresses& addresses;
    const Clock& clock;
    LoggerBase& logger;
    std::filesystem::path file;

    std::optional<FirebaseUserInfo> user;
    std::string refreshToken;
    std::string token;
    double tokenEnds = 0;
    std::vector<std::function<void(const std::string&)>> waiting;  // for a new token
    Pending<bool> opening;
};

}  // namespace zandrel
