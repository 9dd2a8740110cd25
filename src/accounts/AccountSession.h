#pragma once

#include <filesystem>
#include <functional>
#include <nlohmann/json.hpp>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "accounts/AccountKeys.h"
#include "accounts/BackendAnswer.h"
#include "accounts/FirebaseUserInfo.h"
#include "accounts/HttpCalls.h"
#include "core/Signal.h"

namespace zandrel {

class Clock;
class IAccountNotices;
class LoggerBase;
struct ServiceAddresses;

/// Who is signed in on this machine, and the proof of it that goes with every request. The same player is there at the
/// next start, whatever a host has answered in between: it is asked who it is before it gets a key, and as long as it
/// knows one of the player's keys, nobody new is made.
class AccountSession {
public:
    static constexpr int NOT_SIGNED_IN = 401;

    AccountSession(HttpClient& http, const ServiceAddresses& addresses, const Clock& clock, LoggerBase& logger,
                   IAccountNotices& notices, std::filesystem::path folder);

    /// Finds out who the host is and which of the player's keys it knows. The first `Changed` follows, also when that
    /// is nobody.
    void Open() {
        isInitialized = true;
        Search();
    }
    /// Goes on asking a host that has not answered yet, and hands out what was refused here.
    void Step();
    void TryNow() {
        if (searchesAgainAt != 0) Search();
    }
    /// Without asking the server: at the next step, and not any more once the session has ended.
    void Refuse(FirebaseManagerFunctionCallback answered, DataWrapper reason);
    const AccountKeys::Host& Host() const { return host; }
    /// True until a host says otherwise.
    bool CanHostSendMail() const { return canSendMail; }

    const std::optional<FirebaseUserInfo>& User() const { return user; }
    /// Somebody came, went, or has another address now.
    Signal<> Changed;

    // The answer has no data when it is "success"; `Changed` comes before it.

    /// As a new guest; on this machine as the former one, when the backend still knows them.
    void SignInAnonymously(const std::string& formerGuest, FirebaseManagerFunctionCallback answered);
    void CreateUser(const std::string& email, const std::string& password, FirebaseManagerFunctionCallback answered);
    void SignIn(const std::string& email, const std::string& password, FirebaseManagerFunctionCallback answered);
    /// Gives the anonymous account an address, with which it can be found again from elsewhere.
    void Link(const std::string& email, const std::string& password, FirebaseManagerFunctionCallback answered);
    /// With an account of somebody else's service, for which `providerToken` is the proof.
    void SignInWithProvider(const std::string& provider, const std::string& providerToken,
                            FirebaseManagerFunctionCallback answered, const std::string& rawNonce = "");
    void LinkWithProvider(const std::string& provider, const std::string& providerToken,
                          FirebaseManagerFunctionCallback answered, const std::string& rawNonce = "");
    void SendPasswordReset(const std::string& email, FirebaseManagerFunctionCallback answered);
    /// Always succeeds here, whether or not the server hears of it.
    void SignOut(std::function<void()> done);
    /// On failure the player stays signed in.
    void DeleteUser(FirebaseManagerFunctionCallback answered);

    /// Sends JSON with the proof of who asks, and once more with a new one when the old one is not accepted any longer.
    /// Nobody else gets the answer: when the player is not the same any more, there was none.
    void Post(const std::string& url, const std::string& json, HttpCalls::Answered answered);
    /// A token that will do for some minutes; empty when nobody is signed in, the server cannot be asked, or somebody
    /// else is there by then.
    void GetAuthToken(std::function<void(const std::string&)> taken);
    /// Whoever is there plays on, but not at the next start.
    void ForgetKey();
    /// The server did not accept it: the next one is new.
    void ForgetToken(const std::string& refused);
    /// The line to it was lost, and somebody else may answer there by now: it says who it is before it gets a token.
    void DoubtHost() { token.clear(); }

private:
    using Json = nlohmann::ordered_json;

    void Ask(const std::string& operation, const Json& question, const std::string& proof,
             FirebaseManagerFunctionCallback answered);
    void Take(const std::string& operation, const Json& session);

    // Looking for who is there, step by step.
    void Search();
    void MeetHost(const HttpReply& reply);
    void TryNextKey();
    void EndSearch();
    std::vector<AccountKey> KeysToTry();
    void Leave(const std::string& leftKey);
    void SetUser(std::optional<FirebaseUserInfo> newUser);

    HttpCalls calls;
    const ServiceAddresses& addresses;
    const Clock& clock;
    LoggerBase& logger;
    IAccountNotices& notices;
    AccountKeys keys;

    AccountKeys::Host host;
    bool canSendMail = true;
    /// Keys that the host does not know. It may be mistaken, so they are kept and tried again at the next start.
    std::set<std::string> refused;
    std::optional<FirebaseUserInfo> user;
    std::string refreshToken;
    std::string token;
    double tokenEnds = 0;
    bool isInitialized = false;
    bool isOpen = false;  // somebody, or nobody, was found
    bool isSearching = false;
    double searchesAgainAt = 0;                                    // 0: it does not have to
    std::vector<std::function<void(const std::string&)>> waiting;  // for a new token
    std::vector<std::function<void()>> refusals;                   // nobody has heard of them yet
};

}  // namespace zandrel
