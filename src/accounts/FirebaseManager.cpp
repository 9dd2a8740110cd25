/*
 * Carries function calls to the backend through the account session, and keeps the signed-in
 * player and the database channels in step with that session. A call is wrapped by CallFunction,
 * posted with retries, brought into one form by Answer and unwrapped again for the caller. A
 * change of session goes through HandleSessionChange, which announces the player at once or, while
 * a registration is pending, saves that first. The pending details and registeredUser belong
 * together: they tell whose registration it is, and late answers are checked against them.
 */
#include "accounts/FirebaseManager.h"

#include <stdexcept>
#include <utility>

#include "accounts/IAccountNotices.h"
#include "accounts/NoAnswer.h"
#include "accounts/ServiceAddresses.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"

namespace zandrel {

namespace {

// Counts the first try too: after replies of 500, 500 and 500 the third one goes to the caller.
constexpr int MAX_ATTEMPTS = 3;  // when the server itself has failed
constexpr int OWN_FAULT = 500;

// Text that is not valid UTF-8 gets replacement characters here; by default dump would throw on
// it.
std::string Text(const FirebaseManager::Json& json) {
    return json.dump(-1, ' ', false, FirebaseManager::Json::error_handler_t::replace);
}

}  // namespace

// Members are built in the order of their declaration: the database takes the session, and the
// channels take the database. The two subscriptions come last, so their handlers find all the rest
// built, and they are destroyed first.
FirebaseManager::FirebaseManager(Surroundings surroundings)
    : around(std::move(surroundings)),
      session(around.http, around.addresses, around.clock, around.logger, around.notices, around.folder),
      database(around.arrivals, session, around.addresses, around.clock, around.logger, around.clientInstanceId),
      channels(database, around.clock, around.logger),
      sessionChanges(session.Changed.Subscribe([this] { HandleSessionChange(); })),
      steps(around.arrivals.Poll("FirebaseManager", [this] {
          session.Step();
          TryAgain();
      })) {}

void FirebaseManager::InitializeFirebase() {
    session.Open();
}

const std::string& FirebaseManager::ProjectID() const {
    return around.addresses.projectID;
}

const std::string& FirebaseManager::GetGoogleClientWebId() const {
    const auto id = around.googleClientWebIds.find(ProjectID());
    if (id != around.googleClientWebIds.end()) return id->second;
    throw std::out_of_range("firebase projectID: " + ProjectID() + " does not exist in _googleClientWebIds");
}

void FirebaseManager::CallFunction(const std::string& functionName, Json data,
                                   FirebaseManagerFunctionCallback onComplete) {
    // Anything but an object, null included, becomes an empty one, since the platform has to be
    // added as a member. A platform that the caller has set is kept.
    if (!data.is_object()) data = Json::object();
    if (!data.contains("platform")) data["platform"] = "ANDROID";
    const auto unwrap = [onComplete = std::move(onComplete)](const std::string& result, const DataWrapper& answer) {
        if (!onComplete) return;
        // The data goes before the error, and a part that is null counts as absent. With neither,
        // the caller still hears the result, with an empty wrapper.
        for (const char* part : {"data", "error"}) {
            if (!answer.ContainsKey(part) || answer.IsNull(part)) continue;
            onComplete(result, *answer.GetChildData(part));
            return;
        }
        onComplete(result, DataWrapper());
    };
    CallHTTPFunction(functionName, Text({{"data", std::move(data)}}), unwrap);
}

void FirebaseManager::CallHTTPFunction(const std::string& functionName, std::string json,
                                       FirebaseManagerFunctionCallback onComplete) {
    if (restartingBlockFirebase) {
        around.logger.Warn("FirebaseManager.cs CallHTTPFunction function named: {0} blocked due to restart",
                           functionName);
        return;
    }
    const std::string url = around.addresses.functions + "/GameFunction/" + functionName;
    PostAsyncWithRetries(url, json, 1, [this, url, json, onComplete = std::move(onComplete)](const HttpReply& reply) {
        Answer(reply, onComplete);
        if (reply.body.empty()) ReportSilence(url, reply, json);
    });
}

/// Of events alone, but not of one that reports an error: that would be told by a further one.
void FirebaseManager::ReportSilence(const std::string& url, const HttpReply& reply, const std::string& json) {
    const Json request = ReadJson(json);
    if (!request.is_object() || !request.contains("data")) return;
    const Json& data = request["data"];
    // The default is "error" as well, so data without an event name is left out by the same test.
    if (data.is_object() && Member(data, "eventName", std::string("error")) == "error") return;
    around.logger.Error(
        "FirebaseManager.PostHTTPCoroutine response body is null: request url {0}, response code {1}, request body {2}",
        url, reply.status, json);
}

void FirebaseManager::CallRoomFunction(const std::string& functionName, const std::string& json,
                                       HttpCalls::Answered onComplete) {
    PostAsyncWithRetries(around.addresses.rooms + "/" + functionName, json, 1, std::move(onComplete));
}

/// Again at once when the server itself has failed.
void FirebaseManager::PostAsyncWithRetries(const std::string& url, const std::string& json, int attempt,
                                           HttpCalls::Answered onComplete) {
    // The address and the body are captured as copies, because the reply comes after this call has
    // returned and a further try needs both. Only the reply that is not tried again reaches
    // onComplete.
    session.Post(url, json, [=, this, onComplete = std::move(onComplete)](const HttpReply& reply) {
        if (reply.status == OWN_FAULT && attempt < MAX_ATTEMPTS) {
            PostAsyncWithRetries(url, json, attempt + 1, onComplete);
        } else if (onComplete) {
            onComplete(reply);
        }
    });
}

void FirebaseManager::Answer(const HttpReply& reply, const FirebaseManagerFunctionCallback& onComplete) {
    Json answer = ReadJson(reply.body);
    if (!answer.is_object()) answer = Json::object();
    // The result can be an object that holds the real answer, with a result of its own. One such
    // layer is taken off here; a result that is a text is left as it is.
    if (reply.status == 200 && answer.contains(RESULT_KEY) && answer[RESULT_KEY].is_object()) {
        // The copy is made first, because the source is a part of the very value that is
        // overwritten.
        answer = Json(answer[RESULT_KEY]);
    }
    const bool isUnderstood = reply.status == 200 && answer.contains(RESULT_KEY) && answer[RESULT_KEY].is_string();
    if (!isUnderstood) {
        // From here on the result is a text in every case, which the get below relies on. An error
        // that the server has sent is kept, and NoAnswer fills in only where there is none.
        answer[RESULT_KEY] = RESULT_ERROR;
        if (!answer.contains("error")) answer["error"] = NoAnswer(reply);
    }
    if (!onComplete) return;
    Guard(around.logger, "FirebaseManager.InvokeCallback",
          [&] { onComplete(answer[RESULT_KEY].get<std::string>(), DataWrapper(answer, &around.logger)); });
}

void FirebaseManager::Refuse(const FirebaseManagerFunctionCallback& onComplete, const char* textId) {
    Refuse(onComplete, ErrorMessage(around.notices.Text(textId)));
}

/// The old player's channels end before anybody hears of the new one, whose own begin after that.
void FirebaseManager::HandleSessionChange() {
    std::optional<FirebaseUserInfo> now = session.User();
    // SaveRegistration writes the new name into loggedInUserInfo, so taking over the session's
    // record as it is could lose it. For another player the session's name stands.
    if (now && loggedInUserInfo && now->userID == loggedInUserInfo->userID) now->userName = loggedInUserInfo->userName;
    channels.Stop();
    // A pending sign-out belongs to the player who was there, and must not carry over to the next
    // one.
    if (!now || !loggedInUserInfo || now->userID != loggedInUserInfo->userID) leavesAt = 0;
    loggedInUserInfo = std::move(now);
    const std::string user = loggedInUserInfo ? loggedInUserInfo->userID : "";
    // An empty registeredUser means that the details are not yet tied to an account, so they
    // survive until a player appears. Once tied to A, they are dropped when B or nobody is signed
    // in.
    if (!registeredUser.empty() && registeredUser != user) ForgetRegistration();
    // The announcement waits for SaveRegistration, which makes it when the save has ended. Until
    // then neither the channels nor the listeners hear of the new player.
    if (loggedInUserInfo && postRegistrationInfo) {
        registeredUser = user;
        SaveRegistration(true);
    } else {
        Announce();
    }
}

void FirebaseManager::Announce() {
    // The channels start before the signal, so listeners can count on that. With nobody signed in
    // no channel starts, but the signal is still raised, with null.
    if (loggedInUserInfo) channels.Start(loggedInUserInfo->userID);
    OnAuthStateChanged.Raise(LoggedInUser());
}

void FirebaseManager::ForgetRegistration() {
    postRegistrationInfo.reset();
    registeredUser.clear();
}

// The flag allows one more round: a first failure shows the error and saves again with false, and
// a second one goes on to the announcement without the name.
void FirebaseManager::SaveRegistration(bool isTriedAgain) {
    Json details{{"userName", postRegistrationInfo->userName},
                 {"isEmailSubscriber", postRegistrationInfo->isEmailSubscriber}};
    // Age, email and former id are sent only when they are known; an age of 0 is left out.
    if (postRegistrationInfo->age > 0) details["age"] = postRegistrationInfo->age;
    if (!postRegistrationInfo->email.empty()) details["email"] = postRegistrationInfo->email;
    const std::string& formerID = postRegistrationInfo->GameSparksUserID;
    if (!formerID.empty()) details["gsUserId"] = formerID;
    // Remembers the account by value. The answer or the retry can come after the details were
    // dropped or another account took their place, and must then change nothing.
    const auto isStillThere = [this, who = registeredUser] { return postRegistrationInfo && registeredUser == who; };
    CallFunction("SaveUserData", details, [=, this](const std::string& result, const DataWrapper&) {
        if (!isStillThere()) return;
        if (result == RESULT_ERROR) {
            around.logger.Error("FirebaseManager.cs HandleAuthStateChanged error");
            if (isTriedAgain) {
                around.notices.ShowLoadError([=, this] {
                    if (isStillThere()) SaveRegistration(false);
                });
                return;
            }
            // The account is there all the same, and its owner can choose a name later.
        } else if (loggedInUserInfo) {
            // Has to come before ForgetRegistration, which destroys the details that the name is
            // read from.
            loggedInUserInfo->userName = postRegistrationInfo->userName;
        }
        // Forgotten before the announcement, so that a session change set off by a listener does
        // not find the details and save them again.
        ForgetRegistration();
        Announce();
    });
}

}  // namespace zandrel
