/*
 * Keeps the game's view of the player's account in step with Firebase and sends the game's
 * requests to the backend's functions. A change of the session enters at `HandleAuthStateChange`,
 * which signs a guest in when nobody is left, or goes on to `HandleSignIn`, which loads the
 * account. Answers wrapped by `Handle` pass through the same stages: log an error, raise the
 * handlers of the keys they hold, apply attached changes if wanted, then call whoever asked. Saves
 * run one at a time and share `isSaving`, `savesWaiting` and the dirty mark of `userAccountData`.
 */
#include "accounts/DrovanBackendService.h"

#include <limits>
#include <utility>

#include "Configuration.pb.h"

#include "accounts/CustomMetricsManager.h"
#include "accounts/IAccountNotices.h"
#include "core/Arrivals.h"
#include "core/EventParameters.h"
#include "core/LoggerBase.h"
#include "system/Settings.h"

namespace zandrel {

namespace {

// Among the settings.
constexpr const char* WAS_ANONYMOUS = "__auth_continuation_was_anonymous__";
constexpr const char* LAST_PROJECT = "AnonymousFirebase";  // of the last guest

/// The setting that says who played at this host last without an account of their own.
std::string LastGuestAt(const AccountKeys::Host& host) {
    // Each remote host has a setting of its own, so that a guest of one is not taken for a guest
    // of another: the id eu1 gives "AnonymousUserIDStore/eu1".
    return host.isOnThisMachine ? "AnonymousUserIDStore" : "AnonymousUserIDStore/" + host.id;
}

}  // namespace

DrovanBackendService::DrovanBackendService(const Surroundings& surroundings)
    : around(surroundings),
      authChanges(around.firebaseManager.OnAuthStateChanged.Subscribe(
          [this](const FirebaseUserInfo* user) { HandleAuthStateChange(user); })),
      messages(around.firebaseManager.Channels().OnMessageReceived.Subscribe(
          [this](const RealtimeMessage& message) { HandleMessage(message); })),
      steps(around.arrivals.Poll("DrovanBackendService", [this] { SendNext(); })) {
    around.metrics.LogEvent("authentication/authentication_start", {}, true);
}

// --- The player ------------------------------------------------------------------------------------------------------

std::string DrovanBackendService::GetPlayerID() const {
    const FirebaseUserInfo* user = around.firebaseManager.LoggedInUser();
    return user ? user->userID : "";
}

std::string DrovanBackendService::GetUserName() const {
    const FirebaseUserInfo* user = around.firebaseManager.LoggedInUser();
    return user ? user->userName : "";
}

bool DrovanBackendService::IsAuthenticatedWithRegisteredAccount() const {
    const FirebaseUserInfo* user = around.firebaseManager.LoggedInUser();
    return user && !user->isAnonymous;
}

void DrovanBackendService::SetConnectionState(GameConnectionState state) {
    // The new state is in place before listeners hear of it, and setting the same state again
    // raises nothing.
    if (std::exchange(connectionState, state) != state) onConnectionStateChanged.Raise(state);
}

/// Whoever is signed out plays on without an account of their own.
void DrovanBackendService::HandleAuthStateChange(const FirebaseUserInfo* user) {
    connectionStatus.clear();
    teamListeners.clear();  // they ended with the session
    const std::string before = std::exchange(playerID, user ? user->userID : "");
    // A guest who registers keeps the id, so from g1 to g1 nobody has left. From g1 to u2, or to
    // nobody, somebody has. The first sign-in, from an empty id to g1, is no leaving.
    if (!before.empty() && before != playerID) {
        ForgetWaiting();
        PlayerLeft.Raise();
    }
    if (user) {
        HandleSignIn(*user);
    } else if (connectionState != GameConnectionState::DEVICEAUTH_WAITING_RESPONSE) {  // else a guest is on the way
        isUserDataLoaded = false;
        // Listeners see both states. The second also holds off another attempt: if the session is
        // reported empty again before the answer, the condition above fails. An error goes back to
        // INITIALIZED, which lets the next such report try again.
        SetConnectionState(GameConnectionState::INITIALIZED);
        SetConnectionState(GameConnectionState::DEVICEAUTH_WAITING_RESPONSE);
        const auto answered = [this](const DataWrapper& reply) {
            if (IsError(reply)) return SetConnectionState(GameConnectionState::INITIALIZED);  // until a later try
            around.metrics.LogEvent("authentication/registration_start", {}, true);
        };
        around.firebaseManager.SignInAnonymously(around.settings.GetText(LastGuestAt(around.firebaseManager.Host())),
                                                 Handle("SignInAnonymously", answered, false));
    }
    onAuthStateChanged.Raise();
}

void DrovanBackendService::HandleSignIn(const FirebaseUserInfo& user) {
    const std::string lastGuest = LastGuestAt(around.firebaseManager.Host());
    // Read before it is overwritten or removed below, as both the check for a lost account and
    // `hasChanges` compare with it.
    const std::string before = around.settings.GetText(lastGuest);
    if (user.isAnonymous) {
        if (!before.empty() && before != user.userID) {
            around.logger.Error("Account lost, current: {0} ({1}), previous: {2} ({3})", user.userID,
                                around.firebaseManager.ProjectID(), before, around.settings.GetText(LAST_PROJECT));
            around.metrics.LogEvent("authentication/anonymous_account_lost",
                                    EventParameters().Add("new_id", user.userID).Add("lost_id", before), true);
        }
        around.settings.SetText(lastGuest, user.userID);
        around.settings.SetText(LAST_PROJECT, around.firebaseManager.ProjectID());
    } else {
        // Otherwise a later guest sign-in would be handed the id of a guest who has registered or
        // was left behind.
        around.settings.Remove(lastGuest);
        around.settings.Remove(LAST_PROJECT);
    }
    SetConnectionState(user.isAnonymous ? GameConnectionState::DEVICEAUTH_AUTHENTICATED
                                        : GameConnectionState::AUTHENTICATED);
    // The flag is set before listeners hear of the data, as `SavePlayerDataIfNecessary` does
    // nothing without it.
    const auto load = [this] {
        Read(true, {[this](const DataWrapper& reply) {
                 isUserDataLoaded = true;
                 UserDataLoaded.Raise(reply);
             }});
    };
    // A guest who registers keeps what was not saved yet. Nobody else gets it.
    const bool hasChanges = before == user.userID && isUserDataLoaded && userAccountData.isDirty;
    // Cleared only after `hasChanges` has used it. Until the new load is answered,
    // `SavePlayerDataIfNecessary` cannot write over the account.
    isUserDataLoaded = false;
    // Saved first and loaded then, as a load that came first would bring the account without these
    // changes.
    if (hasChanges) return SavePlayerData(load);
    userAccountData = {};
    load();
    // Their own save does not follow any more, but they still get their call. The list is emptied
    // beforehand, so what they add while being told starts a new one.
    Tell(std::exchange(savesWaiting, {}));  // of whoever was here before
}

void DrovanBackendService::SignInWithEmail(const std::string& email, const std::string& password,
                                           std::function<void(const std::string&)> onComplete) {
    const FirebaseUserInfo* user = around.firebaseManager.LoggedInUser();
    if (!user || !user->isAnonymous) {
        SignIn(email, password, std::move(onComplete));
        return;
    }
    // The guest's account is given up, unless the player stays with it.
    const auto setReplaced = [this](bool isReplaced, Response answered) {
        CallFunction("SetAccountReplaced", {{"replaced", isReplaced}}, std::move(answered));
    };
    // The mark is set while the guest is still signed in, since after the sign-in the session
    // belongs to the other account.
    setReplaced(true, [=, this, onComplete = std::move(onComplete)](const DataWrapper& reply) {
        // A failed answer does not tell whether the server has set the mark, so it is taken back
        // in any case. The same happens when the sign-in itself fails.
        if (!IsSuccess(reply)) {
            setReplaced(false, {});
            onComplete("Could not Replace Account");
            return;
        }
        SignIn(email, password, [=](const std::string& problem) {
            if (!problem.empty()) setReplaced(false, {});
            onComplete(problem);
        });
    });
}

void DrovanBackendService::SignIn(const std::string& email, const std::string& password,
                                  std::function<void(const std::string&)> onComplete) {
    const GameConnectionState before = connectionState;
    SetConnectionState(GameConnectionState::AUTHENTICATION_WAITING_RESPONSE);
    around.metrics.LogEvent("authentication/authentication_start", {}, true);
    around.firebaseManager.SignInWithEmail(
        email, password,
        [this, before, onComplete = std::move(onComplete)](const std::string& result, const DataWrapper& reply) {
            // Empty means success from here on, since `GetErrorMessage` falls back to RESULT_ERROR
            // when the reply has no text.
            const std::string message = result == RESULT_SUCCESS ? "" : GetErrorMessage(reply);
            // They are still who they were, or have signed in to the account that they had.
            if (connectionState == GameConnectionState::AUTHENTICATION_WAITING_RESPONSE) SetConnectionState(before);
            if (message.empty()) {
                around.metrics.LogEvent("authentication/authentication_success", {}, true);
            } else {
                const std::int64_t wasAnonymous = around.settings.GetInt(WAS_ANONYMOUS, 1);
                around.metrics.LogEvent(
                    "authentication/authentication_failure",
                    EventParameters().Add("failure_reason", message).Add("is_anonymous", wasAnonymous), true);
            }
            onComplete(message);
        });
}

void DrovanBackendService::RegisterPlayerWithUserNameAndPassword(
    const std::string& password, const std::string& email, const FirebaseManager::PostRegistrationInfo& info,
    std::function<void(const std::string&, const std::string&)> onComplete) {
    Register(password, email, info, false, std::move(onComplete));
}

void DrovanBackendService::Register(const std::string& password, const std::string& email,
                                    const FirebaseManager::PostRegistrationInfo& info, bool isChild,
                                    std::function<void(const std::string&, const std::string&)> onComplete) {
    // Refused before the state changes, so there is nothing to restore. A player without a name
    // may register under any.
    if (!GetUserName().empty() && info.userName != GetUserName()) {
        return onComplete(RESULT_ERROR,
                          "Cannot register with a different username than the one already assigned to current user.");
    }
    const GameConnectionState before = connectionState;
    SetConnectionState(GameConnectionState::REGISTRATION_WAITING_RESPONSE);
    around.metrics.LogEvent("authentication/registration_start", {}, true);
    around.firebaseManager.LinkEmailToAnonymousAccountWithValidation(
        email, password, info,
        [=, this, onComplete = std::move(onComplete)](const std::string& result, const DataWrapper& reply) {
            const std::string message = result == RESULT_SUCCESS ? "" : GetErrorMessage(reply);
            // Success leaves the state alone here; `HandleSignIn` and `HandleAccountDetails` are
            // where AUTHENTICATED is set.
            if (result != RESULT_SUCCESS) SetConnectionState(before);
            // A child's sign-up is left out of the analytics event and goes to the metrics alone.
            if (message.empty() && !isChild) {
                around.metrics.analytics.SetEventParameter("method", "email");
                around.metrics.analytics.SendEventWithParameters("sign_up");
            }
            if (message.empty()) around.metrics.LogEvent("authentication/registration_success", {}, true);
            onComplete(result, message);
        });
}

void DrovanBackendService::RegisterUnder13PlayerWithUserNameAndPassword(
    const std::string& password, const std::string& parentsEmail, FirebaseManager::PostRegistrationInfo info,
    std::function<void(const std::string&, const std::string&)> onComplete) {
    // `info` is a copy, so the caller's stays as it was. The parent's address only travels inside
    // it, while the account signs in with one that is generated from the user name.
    info.isEmailSubscriber = false;
    info.email = parentsEmail;
    Register(password, FirebaseManager::GetGeneratedEmail(info.userName), info, true, std::move(onComplete));
}

void DrovanBackendService::SetUserName(const std::string& userName, Response onComplete) {
    around.firebaseManager.SetUserName(userName, [this, userName, onComplete = std::move(onComplete)](
                                                     const std::string& result, const DataWrapper& reply) {
        if (result == RESULT_SUCCESS) onUserNameChanged.Raise(userName);
        if (onComplete) onComplete(reply);
    });
}

void DrovanBackendService::LogOut() {
    // The order counts: the guest's setting must be gone before the manager logs out, since the
    // sign-out comes back to `HandleAuthStateChange`, which reads it for the next guest sign-in.
    StopTeamListeners();
    around.settings.Remove(LastGuestAt(around.firebaseManager.Host()));  // who goes is not looked for
    around.firebaseManager.LogOut();
}

void DrovanBackendService::HandleAccountDetails(const std::string& userName, const DataWrapper& details,
                                                bool knowsChanges) {
    // Without `knowsChanges` the details are kept and announced, but `userAccountData` stays, with
    // whatever is not saved yet. Only a name leads to AUTHENTICATED here, so a guest without one
    // keeps the present state.
    accountDetailsScriptData = details;
    if (knowsChanges) userAccountData = UserAccountData(details);
    if (!userName.empty()) {
        SetConnectionState(GameConnectionState::AUTHENTICATED);
        onUserNameChanged.Raise(userName);
    }
    onAccountDetailsReceived.Raise(details);
}

// One after the other: they could overtake each other, and each of them holds all that there is.
void DrovanBackendService::SavePlayerData(std::function<void()> onComplete) {
    // Only the callback waits, not a copy of the data. While A is being saved, B and C queue up,
    // and A's answer starts a single save that serves both with the data as it is then.
    if (isSaving) return savesWaiting.push_back(std::move(onComplete));
    isSaving = true;
    // Cleared before sending, so that a change made while the save is under way sets it again and
    // is not taken for saved.
    userAccountData.isDirty = false;
    // The highest int, so that no load number lies above it while the save runs; the answer sets
    // it to `lastLoad`.
    lastLoadBeforeSave = std::numeric_limits<int>::max();  // until it is saved
    const auto saved = [this, who = playerID, onComplete = std::move(onComplete)](const DataWrapper& reply) {
        // This comes first, or the follow-up save below would queue itself and never start.
        isSaving = false;
        lastLoadBeforeSave = lastLoad;
        // After a failed save the changes are still unsaved and count as dirty again, unless the
        // data meanwhile belongs to another player.
        if (IsError(reply) && who == playerID) userAccountData.isDirty = true;
        if (!savesWaiting.empty()) SavePlayerData([this, told = std::exchange(savesWaiting, {})] { Tell(told); });
        if (onComplete) onComplete();
    };
    around.firebaseManager.CallFunction("SaveUserData", userAccountData.ToJson(), Handle("SaveUserData", saved, true));
}

// Empty callbacks are queued too, since each stands for a save that was wanted; here they are
// passed over.
void DrovanBackendService::Tell(const std::vector<std::function<void()>>& waiting) {
    for (const auto& onComplete : waiting) {
        if (onComplete) onComplete();
    }
}

// `onComplete` belongs to the save: when none is started, it is not called.
void DrovanBackendService::SavePlayerDataIfNecessary(std::function<void()> onComplete) {
    // Before the account has come, what it holds would be overwritten.
    if (isUserDataLoaded && userAccountData.isDirty) SavePlayerData(std::move(onComplete));
}

// --- Functions -------------------------------------------------------------------------------------------------------

std::string DrovanBackendService::Result(const DataWrapper& reply) {
    return reply.GetStringOrDefault(RESULT_KEY, "").value_or("");
}

std::string DrovanBackendService::GetErrorMessage(const DataWrapper& reply) {
    const std::string message = reply.GetStringOrDefault("message", "").value_or("");
    return message.empty() ? RESULT_ERROR : message;
}

/// Each stage for itself: whatever one of them does, the caller gets the answer it waits for.
FirebaseManagerFunctionCallback DrovanBackendService::Handle(const std::string& functionName, Response onComplete,
                                                             bool appliesChanges) {
    return [=, this, onComplete = std::move(onComplete)](const std::string& result, DataWrapper reply) {
        // The result becomes part of the reply, so whoever gets only the reply can still ask
        // `Result`. Copies share one document and see it as well.
        reply.Set(RESULT_KEY, result);
        if (result == RESULT_ERROR) {
            // Errors are reported, and what is no answer may be anybody's page.
            const std::string reason = GetErrorMessage(reply);
            // "Backend/NoGems" is logged as it stands, while a text such as "Bad Gateway" becomes
            // "no known reason".
            around.logger.Error("DrovanBackendService {0} {1}: {2}", functionName, result,
                                reason.starts_with("Backend/") ? reason : "no known reason");
        }
        // Handlers and attached changes come before the caller, who thus finds the game's state
        // already updated.
        Dispatch(reply);
        if (appliesChanges) {
            Guard(around.logger, "DrovanBackendService " + functionName,
                  [&] { around.serverResponses.HandleServerResponse(reply); });
        }
        if (onComplete) onComplete(reply);
        // These two are not asked for by the player, so their failure opens no popup.
        const bool isReport = functionName == "ErrorReport" || functionName == "LogEvent";
        if (result == RESULT_ERROR && !isReport) around.notices.CheckInternetAndCreatePopup();
    };
}

void DrovanBackendService::Dispatch(const DataWrapper& message) {
    // The keys are a copy, so a handler may change the message during the loop. The result that
    // `Handle` put in is one of them and is passed over unless somebody handles that key.
    for (const std::string& key : message.GetKeys()) {
        const auto handlers = dataHandlers.find(key);
        if (handlers == dataHandlers.end()) continue;
        // A null member reaches the handlers as none, and one that is no object as an empty
        // DataWrapper.
        Guard(around.logger, "DrovanBackendService." + key, [&] { handlers->second.Raise(message.GetChildData(key)); });
    }
}

Subscription DrovanBackendService::AddDataHandler(const std::string& rootKey,
                                                  std::function<void(const std::optional<DataWrapper>&)> handler) {
    return dataHandlers[rootKey].Subscribe(std::move(handler));
}

// Works on its own copy. An argument of `{}` arrives as null and turns into an object with the
// first key, so a request may consist of these two members alone.
DrovanBackendService::Json DrovanBackendService::AddConfigurationVersion(Json requestData) const {
    const auto& configuration = around.configuration;
    requestData["configurationVersion"] = configuration.version();
    requestData["configurationHash"] = configuration.hash32();
    around.logger.Info("Configuration Version: {0} Hash: {1}", configuration.version(), configuration.hash32());
    return requestData;
}

void DrovanBackendService::GetConfigData(std::function<void(const DrovanGameConfig&, const DataWrapper&)> onResponse) {
    const auto read = [this, onResponse = std::move(onResponse)](const DataWrapper& reply) {
        onResponse(DrovanGameConfig::Read(reply, around.logger), reply);
    };
    // Whoever asked applies what is attached: it may be a new configuration.
    around.firebaseManager.CallFunction("GetConfigData", AddConfigurationVersion({}),
                                        Handle("GetConfigData", read, false));
}

void DrovanBackendService::PurchaseShopItem(const Purchase& purchase, Response onResponse) {
    // Unlike the requests below, this one adds the version and hash of the configuration to its
    // own five fields.
    CallFunction("PurchaseShopItem",
                 AddConfigurationVersion({{"shopItemID", purchase.shopItemID},
                                          {"nowDays", purchase.nowDays},
                                          {"debitTradeItems", purchase.debitTradeItems},
                                          {"creditTradeItems", purchase.creditTradeItems},
                                          {"season", purchase.season}}),
                 std::move(onResponse));
}

void DrovanBackendService::UpgradeObject(MetaID metaID, Response onResponse) {
    // The server gets the enum's number, so renumbering MetaID would ask for another object.
    CallFunction("UpgradeObject", {{"MetaID", static_cast<int>(metaID)}}, std::move(onResponse));
}

void DrovanBackendService::ClaimInboxItem(const std::string& itemId, Response onResponse) {
    CallFunction("ClaimInboxItem", {{"itemId", itemId}}, std::move(onResponse));
}

void DrovanBackendService::RequestOpenChest(int chestType, Response onResponse) {
    CallFunction("RequestOpenChest", {{"ChestType", chestType}}, std::move(onResponse));
}

void DrovanBackendService::RequestRankingData(ObjectType character, Response onResponse) {
    // Here too the number is what is sent, so the values of ObjectType have to stay as the server
    // knows them.
    CallFunction("GetLeaderboardRanks", {{"characterID", static_cast<int>(character)}}, std::move(onResponse));
}

void DrovanBackendService::FeedbackRecommend(int recommendValue, const std::string& feedbackText,
                                             const std::string& email, Response onResponse) {
    const std::string name = GetUserName();
    // A player without a name is sent as null, not as an empty text.
    CallFunction("FeedbackRecommend",
                 {{"userName", name.empty() ? Json() : Json(name)},
                  {"recommendValue", recommendValue},
                  {"feedbackText", feedbackText},
                  {"email", email},
                  {"platform", "Android"}},
                 std::move(onResponse));
}

void DrovanBackendService::RequestSetProfileSettings(int characterID, int skinID) {
    // Character 3 with skin 12 is sent as {"settings": {"skinSelection": {"character": 3, "skin":
    // 12}}}, since each inner pair of braces makes one member of an object.
    const Json selection{{"character", characterID}, {"skin", skinID}};
    CallFunction("SetProfileSettings", {{"settings", {{"skinSelection", selection}}}});
}

}  // namespace zandrel
