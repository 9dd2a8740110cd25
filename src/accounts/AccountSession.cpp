#include "accounts/AccountSession.h"

#include <system_error>
#include <utility>

#include "accounts/NoAnswer.h"
#include "accounts/ServiceAddresses.h"
#include "core/Arrivals.h"
#include "core/Clock.h"
#include "core/Files.h"
#include "core/LoggerBase.h"

namespace zandrel {

namespace {

using Json = nlohmann::ordered_json;

constexpr double RENEWED_BEFORE = 300;  // seconds
constexpr int SESSION_HAS_ENDED = 5;    // the server's number for it

template <class T>
T Member(const Json& json, const char* name, T missing) {
    const auto member = json.find(name);
    try {
        return member == json.end() ? missing : member->get<T>();
    } catch (const Json::exception&) {
        return missing;
    }
}

FirebaseUserInfo ReadUser(const Json& json) {
    return {.userID = Member(json, "userID", std::string()),
            .email = Member(json, "email", std::string()),
            .isAnonymous = Member(json, "isAnonymous", false),
            .isEmailVerified = Member(json, "isEmailVerified", false),
            .userName = {}};
}

/// Whoever signs in is there from then on. All other answers are about who was there when it was asked.
bool BringsSomebody(const std::string& operation) {
    return operation == "signIn" || operation == "createUser" || operation == "signInWithProvider";
}

/// {"code", "message"} of a refusal, or that there was no answer.
Json ErrorOf(const HttpReply& reply, const Json& answer) {
    if (answer.is_object() && answer.contains("error") && answer["error"].is_object()) return answer["error"];
    return NoAnswer(reply);
}

}  // namespace

AccountSession::AccountSession(HttpClient& http, const ServiceAddresses& addressesToUse, const Clock& clockToUse,
                               LoggerBase& log, std::filesystem::path fileToUse)
    : calls(http), addresses(addressesToUse), clock(clockToUse), logger(log), file(std::move(fileToUse)) {}

void AccountSession::Open(Arrivals& arrivals) {
    std::error_code error;
    if (std::filesystem::exists(file, error)) {
        Guard(logger, "AccountSession.Open", [this] {
            const Json kept = ReadJson(ReadFile(file));
            refreshToken = Member(kept, "refreshToken", std::string());
            if (!refreshToken.empty()) user = ReadUser(kept);
        });
    }
    // Not at once: whoever opens this wants to hear of it.
    const Promise<bool> opened(arrivals);
    opening = opened.Ask();
    opening.OnDone([this] { Changed.Raise(); });
    opened.Succeed(true);
}

void AccountSession::SignInAnonymously(FirebaseManagerFunctionCallback answered) {
    Ask("signInAnonymously", Json::object(), "", std::move(answered));
}

void AccountSession::CreateUser(const std::string& email, const std::string& password,
                                FirebaseManagerFunctionCallback answered) {
    Ask("createUser", {{"email", email}, {"password", password}}, "", std::move(answered));
}

void AccountSession::SignIn(const std::string& email, const std::string& password,
                            FirebaseManagerFunctionCallback answered) {
    Ask("signIn", {{"email", email}, {"password", password}}, "", std::move(answered));
}

void AccountSession::Link(const std::string& email, const std::string& password,
                          FirebaseManagerFunctionCallback answered) {
    GetAuthToken([this, question = Json{{"email", email}, {"password", password}}, answered = std::move(answered)](
                     const std::string& proof) { Ask("link", question, proof, answered); });
}

void AccountSession::SignInWithProvider(const std::string& provider, const std::string& providerToken,
                                        FirebaseManagerFunctionCallback answered) {
    Ask("signInWithProvider", {{"provider", provider}, {"token", providerToken}}, "", std::move(answered));
}

void AccountSession::LinkWithProvider(const std::string& provider, const std::string& providerToken,
                                      FirebaseManagerFunctionCallback answered) {
    GetAuthToken([this, question = Json{{"provider", provider}, {"token", providerToken}},
                  answered = std::move(answered)](const std::string& proof) {
        Ask("linkWithProvider", question, proof, answered);
    });
}

void AccountSession::SendPasswordReset(const std::string& email, FirebaseManagerFunctionCallback answered) {
    Ask("sendPasswordReset", {{"email", email}}, "", std::move(answered));
}

void AccountSession::SignOut(std::function<void()> done) {
    GetAuthToken([this, done = std::move(done)](const std::string& proof) {
        Ask("signOut", Json::object(), proof, {});
        Forget();  // whatever the server says, and whenever
        if (done) done();
    });
}

void AccountSession::DeleteUser(FirebaseManagerFunctionCallback answered) {
    GetAuthToken([this, answered = std::move(answered)](const std::string& proof) {
        Ask("deleteUser", Json::object(), proof,
            [this, answered, who = refreshToken](const std::string& result, const DataWrapper& data) {
                if (result == RESULT_SUCCESS && who == refreshToken) Forget();
                if (answered) answered(result, data);
            });
    });
}

void AccountSession::Ask(const std::string& operation, const Json& question, const std::string& proof,
                         FirebaseManagerFunctionCallback answered) {
    const std::string url = addresses.authentication + "/" + operation;
    calls.PostJson(url, question.dump(-1, ' ', false, Json::error_handler_t::replace), proof,
                   [this, operation, who = refreshToken, answered = std::move(answered)](const HttpReply& reply) {
                       const Json answer = ReadJson(reply.body);
                       const bool isDone = reply.status == 200 && answer.is_object();
                       const bool isInTime = who == refreshToken || BringsSomebody(operation);
                       if (isDone && isInTime && answer.contains("idToken")) Take(answer);
                       if (!answered) return;
                       if (isDone) {
                           answered(RESULT_SUCCESS, DataWrapper());
                       } else {
                           answered(RESULT_ERROR, DataWrapper(ErrorOf(reply, answer), &logger));
                       }
                   });
}

void AccountSession::Post(const std::string& url, const std::string& json, HttpCalls::Answered answered) {
    GetAuthToken([=, this, answered = std::move(answered)](const std::string& proof) {
        const std::string asker = user ? user->userID : "";
        calls.PostJson(url, json, proof, [=, this](const HttpReply& reply) {
            if (reply.status != NOT_SIGNED_IN || proof.empty()) {
                answered(reply);
                return;
            }
            ForgetToken(proof);
            GetAuthToken([=, this](const std::string& newProof) {
                if (newProof.empty() || user->userID != asker) {  // not in the name of whoever is there now
                    answered(reply);
                    return;
                }
                calls.PostJson(url, json, newProof, [=, this](const HttpReply& secondReply) {
                    if (secondReply.status == NOT_SIGNED_IN) ForgetToken(newProof);
                    answered(secondReply);
                });
            });
        });
    });
}

void AccountSession::ForgetToken(const std::string& refused) {
    if (token == refused) token.clear();
}

void AccountSession::GetAuthToken(std::function<void(const std::string&)> taken) {
    const bool isFresh = !token.empty() && clock.Seconds() < tokenEnds - RENEWED_BEFORE;
    if (!user || isFresh) {
        taken(user ? token : std::string());
        return;
    }
    waiting.push_back(std::move(taken));
    if (waiting.size() == 1) Renew();
}

void AccountSession::Renew() {
    Ask("refresh", {{"refreshToken", refreshToken}}, "",
        [this, who = refreshToken](const std::string& result, const DataWrapper& data) {
            const bool hasEnded = result == RESULT_ERROR && data.GetNumberOrDefault("code", 0) == SESSION_HAS_ENDED;
            if (hasEnded && who == refreshToken) Forget();
            for (const auto& taken : std::exchange(waiting, {}))
                taken(token);
        });
}

void AccountSession::Take(const Json& session) {
    token = Member(session, "idToken", std::string());
    tokenEnds = clock.Seconds() + Member(session, "expiresIn", 3600.0);
    refreshToken = Member(session, "refreshToken", refreshToken);
    const auto account = session.find("user");
    if (account != session.end() && account->is_object()) SetUser(ReadUser(*account));
}

void AccountSession::SetUser(std::optional<FirebaseUserInfo> newUser) {
    const bool isSame = user == newUser;
    user = std::move(newUser);
    Guard(logger, "AccountSession.Keep", [this] { Keep(); });
    if (!isSame) Changed.Raise();
}

void AccountSession::Forget() {
    token.clear();
    refreshToken.clear();
    SetUser(std::nullopt);
}

void AccountSession::Keep() const {
    if (file.empty()) return;
    if (!user) {
        std::filesystem::remove(file);
        return;
    }
    const Json kept{{"refreshToken", refreshToken},
                    {"userID", user->userID},
                    {"email", user->email},
                    {"isAnonymous", user->isAnonymous},
                    {"isEmailVerified", user->isEmailVerified}};
    // The folder first: nobody else may read the file while it is written either.
    std::error_code ignored;  // a folder of somebody else's, which has its own rights
    std::filesystem::create_directories(file.parent_path(), ignored);
    std::filesystem::permissions(file.parent_path(), std::filesystem::perms::owner_all, ignored);
    WriteFile(file, kept.dump());
    std::filesystem::permissions(file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
}

}  // namespace zandrel
