#pragma once

#include <deque>
#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <string>

#include "accounts/AccountSession.h"
#include "accounts/BackendAnswer.h"
#include "accounts/DatabaseChannels.h"
#include "accounts/HttpCalls.h"
#include "accounts/RealtimeDatabase.h"
#include "core/Signal.h"
#include "system/Secure.h"

namespace zandrel {

class Clock;
class IAccountNotices;
class LoggerBase;
struct ServiceAddresses;

/// The client's road to the hosted backend: its functions, the signed-in player, the shared database. Nothing is
/// answered inside the call that asked for it, and every question gets one answer.
class FirebaseManager {
public:
    using Json = nlohmann::ordered_json;

    struct Surroundings {
        Arrivals& arrivals;
        HttpClient& http;
        const Clock& clock;
        LoggerBase& logger;
        const ServiceAddresses& addresses;
        IAccountNotices& notices;
        std::filesystem::path folder;                           // of what is kept about the player; empty: nothing is
        std::string clientInstanceId = NewGuid();               // the same for each client that a program makes
        std::string sharedBackendPassword;                      // a word that some backends want; it proves nothing
        std::map<std::string, std::string> googleClientWebIds;  // by the id of a project
    };

    /// What a player said at registration, to be saved once the account is there.
    struct PostRegistrationInfo {
        std::string userName;
        std::string email;  // when it is not the one to sign in with
        bool isEmailSubscriber = false;
        int age = 0;                   // 0: not asked
        std::string GameSparksUserID;  // of who comes from the former service
    };

    explicit FirebaseManager(Surroundings surroundings);

    /// The first `OnAuthStateChanged` follows in a later frame.
    void InitializeFirebase();

    /// Who is signed in; none for nobody.
    const FirebaseUserInfo* LoggedInUser() const { return loggedInUserInfo ? &*loggedInUserInfo : nullptr; }
    /// Somebody came or went. New accounts are saved by then.
    Signal<const FirebaseUserInfo*> OnAuthStateChanged;
    /// The account's contents are there: its inbox can be read.
    void OpenInbox() { channels.StartRealtimeMessageListener(); }

    // --- Functions --------------------------------------------------------------------------------------------------

    void CallFunction(const std::string& functionName, Json data, FirebaseManagerFunctionCallback onComplete);
    /// Sends the text as it is, and hands out the whole answer.
    void CallHTTPFunction(const std::string& functionName, std::string json,
                          FirebaseManagerFunctionCallback onComplete);
    /// The functions that find matches take and answer bare records.
    void CallRoomFunction(const std::string& functionName, const std::string& json, HttpCalls::Answered onComplete);
    /// Answers without asking the server, in a later frame.
    void Refuse(const FirebaseManagerFunctionCallback& onComplete, DataWrapper reason) {
        session.Refuse(onComplete, std::move(reason));
    }
    /// While the client starts anew nothing is sent, and nobody gets an answer.
    bool restartingBlockFirebase = false;

    // --- Accounts ---------------------------------------------------------------------------------------------------

    /// Goes on trying for as long as nobody is signed in. The backend of this machine knows the former guest again.
    void SignInAnonymously(const std::string& formerGuest, FirebaseManagerFunctionCallback onComplete);
    /// Without the pause before the next try, for who has asked for it.
    void TryNow();
    void SignInWithEmail(const std::string& email, const std::string& password,
                         FirebaseManagerFunctionCallback onComplete);
    void SignInWithGoogleCredential(const std::string& credentialIdToken, FirebaseManagerFunctionCallback onComplete);
    void LinkWithGoogleCredential(const std::string& credentialIdToken, FirebaseManagerFunctionCallback onComplete) {
        session.LinkWithProvider("google.com", credentialIdToken, std::move(onComplete));
    }
    /// `identityToken` is the proof, and `rawNonce` what its nonce was made from.
    void SignInWithAppleCredential(bool linkWithCurrentAccount, const std::string& identityToken,
                                   const std::string& rawNonce, FirebaseManagerFunctionCallback onComplete);
    void CreateUserWithEmail(const std::string& email, const std::string& password, const PostRegistrationInfo& info,
                             FirebaseManagerFunctionCallback onComplete);
    /// Registers the player who plays without an account; all progress stays.
    void LinkEmailToAnonymousAccountWithValidation(const std::string& email, const std::string& password,
                                                   const PostRegistrationInfo& info,
                                                   FirebaseManagerFunctionCallback onComplete);
    void SendPasswordResetEmail(const std::string& email, FirebaseManagerFunctionCallback onComplete);
    void LogOut();
    /// The data first, then the account. A failure ends it there, and the player stays signed in.
    void DeleteUser(FirebaseManagerFunctionCallback onComplete);

    /// Answers the account document, with the player's name in place of the result. The client can do nothing without
    /// the initial one: after a failure the player is told, and it is tried again. Of another one `onFailure` hears.
    void LoadUserData(bool isInitialCall, FirebaseManagerFunctionCallback onComplete,
                      std::function<void(const DataWrapper& reply)> onFailure = {});
    /// Answers an empty text, or the id of what is wrong with the name.
    void ValidateUserName(const std::string& userName, std::function<void(const std::string& problem)> onComplete);
    void GetProvidersForUser(const std::string& email, FirebaseManagerFunctionCallback onComplete);
    void SetUserName(const std::string& userName, FirebaseManagerFunctionCallback onComplete);
    /// Brings what the player had at the former service. Nobody hears of a failure.
    void MigrateUserFromGameSparks(const std::string& gsUserId, std::function<void(const DataWrapper&)> onComplete);
    void StoreAppleUserInfo(const std::string& userId, const std::string& appleEmail,
                            FirebaseManagerFunctionCallback onComplete);
    void GetAppleEmailIfExists(const std::string& userId, FirebaseManagerFunctionCallback onComplete);
    /// With what who has no address of their own signs in; no mail gets there.
    static std::string GetGeneratedEmail(const std::string& userName) { return userName + "@players.invalid"; }
    void SetUserAge(int age, FirebaseManagerFunctionCallback onComplete);

    /// Which backend it is, wherever it is.
    const AccountKeys::Host& Host() const { return session.Host(); }
    bool CanSendMail() const { return session.CanHostSendMail(); }
    DatabaseChannels& Channels() { return channels; }
    const std::string& ProjectID() const;
    const std::string& SharedBackendPassword() const { return around.sharedBackendPassword; }
    bool IsProduction() const { return ProjectID() == "zandrel-production"; }
    bool IsRelease() const { return ProjectID() == "zandrel-release"; }
    /// Throws for a project that has none.
    const std::string& GetGoogleClientWebId() const;

private:
    void PostAsyncWithRetries(const std::string& url, const std::string& json, int attempt,
                              HttpCalls::Answered onComplete);
    void Answer(const HttpReply& reply, const FirebaseManagerFunctionCallback& onComplete);
    void ReportSilence(const std::string& url, const HttpReply& reply, const std::string& json);
    void Refuse(const FirebaseManagerFunctionCallback& onComplete, const char* textId);
    void HandleSessionChange();
    void TryAgain();
    void Leave();
    /// Friends see at once that whoever is there goes. Should they stay all the same, they are seen again.
    void SignInAfterGoodbye(std::function<void(FirebaseManagerFunctionCallback)> signIn,
                            FirebaseManagerFunctionCallback onComplete);
    void SaveRegistration(bool isTriedAgain);
    void ForgetRegistration();
    void Announce();
    void Register(const std::string& email, const std::string& password, const PostRegistrationInfo& info, bool isLink,
                  FirebaseManagerFunctionCallback onComplete);

    Surroundings around;
    AccountSession session;
    RealtimeDatabase database;
    DatabaseChannels channels;

    std::optional<FirebaseUserInfo> loggedInUserInfo;
    std::optional<PostRegistrationInfo> postRegistrationInfo;
    std::string registeredUser;  // whose it is; empty until that is known
    double signsInAgainAt = 0;   // 0: it does not have to
    double signInPause = 0;      // the last one
    double leavesAt = 0;         // whoever signs out; 0: nobody does
    struct Goodbye {
        double latest;
        std::function<void()> next;
    };
    std::deque<Goodbye> goodbyes;
    std::string guestToFind;
    Subscription sessionChanges;
    Subscription steps;
};

}  // namespace zandrel
