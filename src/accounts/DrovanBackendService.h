#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "accounts/BackendAnswer.h"
#include "accounts/DrovanGameConfig.h"
#include "accounts/FirebaseManager.h"
#include "accounts/ServerResponseHandler.h"
#include "accounts/UserAccountData.h"
#include "core/Signal.h"
#include "schema/Messages.h"
#include "schema/Types.h"

namespace zandrel {

class Arrivals;
class Clock;
class CustomMetricsManager;
class EventParameters;
class Settings;

/// How far the player has come with the backend. The numbers are part of what is reported.
enum class GameConnectionState {
    UNREGISTERED = 0,
    INITIALIZED = 1,
    DEVICEAUTH_WAITING_RESPONSE = 2,
    DEVICEAUTH_AUTHENTICATED = 4,  // without an account of their own
    REGISTRATION_WAITING_RESPONSE = 5,
    AUTHENTICATION_WAITING_RESPONSE = 8,
    AUTHENTICATED = 10,
};

/// Whether somebody can be reached, and what they do.
struct UserConnectionStatusData {
    std::string state = "offline";
    std::int64_t last_changed = 0;
    std::string activity;

    bool IsOnline() const { return state == "online"; }
};

/// The backend as the game sees it. Somebody is always signed in, at first without an account of their own. Every
/// answer passes here: what the backend attaches to it is applied before the caller gets it.
class DrovanBackendService {
public:
    using Json = FirebaseManager::Json;
    using Response = std::function<void(const DataWrapper& reply)>;

    struct Surroundings {
        FirebaseManager& firebaseManager;
        ServerResponseHandler& serverResponses;
        CustomMetricsManager& metrics;
        IAccountNotices& notices;
        Settings& settings;
        LoggerBase& logger;
        Arrivals& arrivals;
        const Clock& clock;
        /// That this client has loaded.
        const ::Configuration::Configuration& configuration;
    };

    explicit DrovanBackendService(const Surroundings& surroundings);

    // --- The player -------------------------------------------------------------------------------------------------

    /// Empty while nobody is signed in.
    std::string GetPlayerID() const;
    std::string GetUserName() const;
    bool IsAuthenticatedForMeta() const { return around.firebaseManager.LoggedInUser() != nullptr; }
    bool IsAuthenticatedWithRegisteredAccount() const;
    GameConnectionState ConnectionState() const { return connectionState; }
    /// The account's document has come since the last sign-in.
    bool IsUserDataLoaded() const { return isUserDataLoaded; }

    /// Answers an empty text or what went wrong. A guest's account is noted as given up.
    void SignInWithEmail(const std::string& email, const std::string& password,
                         std::function<void(const std::string& message)> onComplete);
    void RegisterPlayerWithUserNameAndPassword(
        const std::string& password, const std::string& email, const FirebaseManager::PostRegistrationInfo& info,
        std::function<void(const std::string& result, const std::string& message)> onComplete);
    /// Children sign in by their name; the address is that of their parents.
    void RegisterUnder13PlayerWithUserNameAndPassword(
        const std::string& password, const std::string& parentsEmail, FirebaseManager::PostRegistrationInfo info,
        std::function<void(const std::string& result, const std::string& message)> onComplete);
    void SetUserName(const std::string& userName, Response onComplete);
    void LogOut();

    /// Asks for the account's document again. After a failure everything stays as it is, and the answer is the error.
    void LoadUserData(Response onComplete);
    void SavePlayerData(std::function<void()> onComplete = {});
    void SavePlayerDataIfNecessary(std::function<void()> onComplete = {});

    UserAccountData userAccountData;
    /// The document as it came last.
    DataWrapper accountDetailsScriptData;

    Signal<> onAuthStateChanged;
    /// Somebody else is signed in from now on, or nobody. What was known of the player before ends here; a guest who
    /// registers stays who they are.
    Signal<> PlayerLeft;
    Signal<GameConnectionState> onConnectionStateChanged;
    Signal<const std::string&> onUserNameChanged;
    Signal<const DataWrapper&> onAccountDetailsReceived;
    Signal<const DataWrapper&> UserDataLoaded;  // the first after a sign-in
    /// What a change has left is not known: the account that should tell it has not come.
    Signal<> AccountDoubted;

    // --- Functions --------------------------------------------------------------------------------------------------

    /// What changes the account waits until the change before it was answered. When no answer comes, the account is
    /// read before the caller hears of that.
    void CallFunction(const std::string& eventKey, const Json& requestData, Response onResponse = {});
    /// For requests that only make sense by the same rules: the backend refuses others.
    Json AddConfigurationVersion(Json requestData) const;
    void GetConfigData(std::function<void(const DrovanGameConfig&, const DataWrapper& reply)> onResponse);
    /// An offer as the player has seen it, so that the backend sells nothing else.
    struct Purchase {
        std::string shopItemID;
        int nowDays = 0;  // since 1970
        Json debitTradeItems;
        Json creditTradeItems;
        std::string season;
    };
    void PurchaseShopItem(const Purchase& purchase, Response onResponse);
    void UpgradeObject(MetaID metaID, Response onResponse);
    void ClaimInboxItem(const std::string& itemId, Response onResponse);
    void RequestOpenChest(int chestType, Response onResponse);
    /// Of everybody, or of those who play one guardian.
    void RequestRankingData(ObjectType character, Response onResponse);
    /// 1 recommends the game, -1 does not, and 0 leaves that open.
    void FeedbackRecommend(int recommendValue, const std::string& feedbackText, const std::string& email,
                           Response onResponse);
    void RequestSetProfileSettings(int characterID, int skinID);
    /// The result as JSON, for a match that was played on this machine.
    void SendPlayerMatchResultForOfflineMatch(const std::string& resultJson, Response onResponse);

    /// Whenever an answer, a message or the team's document has a part of this name.
    [[nodiscard]] Subscription AddDataHandler(const std::string& rootKey,
                                              std::function<void(const std::optional<DataWrapper>&)> handler);
    /// Messages that this class does not know itself.
    Signal<const std::string&, const DataWrapper&> MessageReceived;

    static bool IsSuccess(const DataWrapper& reply) { return Result(reply) == RESULT_SUCCESS; }
    static bool IsError(const DataWrapper& reply) { return Result(reply) == RESULT_ERROR; }
    /// Neither of them: the backend has answered in another word.
    static bool IsFail(const DataWrapper& reply) { return !IsSuccess(reply) && !IsError(reply); }
    static std::string GetErrorMessage(const DataWrapper& reply);

    // --- Friends and the team ---------------------------------------------------------------------------------------

    void SetFriends(std::set<std::string> friendIds);
    /// None before anything was heard.
    const UserConnectionStatusData* GetUserConnectionStatus(const std::string& userId) const;
    Signal<const std::string&, const UserConnectionStatusData&> socialConnectionStatusChanged;

    /// Follows what the members of a team say about themselves; replaces whatever was followed.
    void SetTeamListeners(const std::string& allianceId, const std::vector<std::string>& memberIds);
    void StopTeamListeners();
    Signal<const std::string&, const DataWrapper&> TeamMemberInfoChanged;
    Signal<const std::string&, const std::string&> TeamMemberActivityChanged;
    void UpdateLobby(const std::string& allianceId, const Json& lobby);
    void SetTeamMemberInfo(const std::string& allianceId, const Json& memberInformation);

private:
    static std::string Result(const DataWrapper& reply);

    FirebaseManagerFunctionCallback Handle(const std::string& functionName, Response onComplete, bool appliesChanges);
    void HandleAuthStateChange(const FirebaseUserInfo* user);
    void Register(const std::string& password, const std::string& email,
                  const FirebaseManager::PostRegistrationInfo& info, bool isChild,
                  std::function<void(const std::string& result, const std::string& message)> onComplete);
    void SignIn(const std::string& email, const std::string& password,
                std::function<void(const std::string& message)> onComplete);
    void HandleSignIn(const FirebaseUserInfo& user);
    void Load(const std::vector<Response>& asked);
    void Read(bool isInitial, const std::vector<Response>& asked);

    struct Change {
        std::function<void(FirebaseManagerFunctionCallback answered)> send;
        FirebaseManagerFunctionCallback answered;
    };
    void Send(Change change);
    void SendNext();
    void SendNow(const Change& change);
    void ForgetWaiting();

    static void Tell(const std::vector<std::function<void()>>& waiting);
    void HandleAccountDetails(const std::string& userName, const DataWrapper& details, bool knowsChanges);
    void HandleMessage(const RealtimeMessage& message);
    void HandleOnlineStatus(const DataWrapper& message);
    void Dispatch(const DataWrapper& message);
    void SetConnectionState(GameConnectionState state);

    Surroundings around;
    GameConnectionState connectionState = GameConnectionState::UNREGISTERED;
    bool isUserDataLoaded = false;
    std::string playerID;  // whom all of this is about
    std::map<std::string, Signal<const std::optional<DataWrapper>&>> dataHandlers;
    std::map<std::string, UserConnectionStatusData> connectionStatus;
    std::map<std::string, int> teamListeners;  // by the path that they listen to
    Subscription authChanges;
    Subscription messages;
    Subscription steps;
    std::deque<Change> changesWaiting;
    std::vector<Response> readersWaiting;  // of the account
    int changeAway = 0;                    // the last one that has left, while it is not answered
    double changeLeftAt = 0;
    int accountNews = 0;   // counts what may make an answer that is under way an old one
    int lastLoad = 0;      // of the account, counted
    int newestLoaded = 0;  // of those that were answered
    /// The loads up to this one may not know what was saved last.
    int lastLoadBeforeSave = 0;
    bool isSaving = false;
    std::vector<std::function<void()>> savesWaiting;
};

}  // namespace zandrel
