/*
 * Keeps a player signed in with a host and gives a valid token to whoever needs one. GetAuthToken
 * answers at once or queues the caller while a search runs: Search greets the host, MeetHost opens
 * its keys, TryNextKey refreshes with one after another, and EndSearch answers the queue. Sessions
 * that the server grants pass through Take, which stores the key before it changes the user. Step
 * has to be called again and again, since early refusals and repeated searches wait for it.
 * Replies can come late, so they are checked against who is there by then.
 */
#include "accounts/AccountSession.h"

#include <algorithm>
#include <utility>

#include "accounts/IAccountNotices.h"
#include "accounts/NoAnswer.h"
#include "accounts/ServiceAddresses.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"

namespace zandrel {

namespace {

using Json = nlohmann::ordered_json;

constexpr double RENEWED_BEFORE = 300;  // seconds
constexpr double BETWEEN_SEARCHES = 1;
constexpr double LONGEST_GREETING = 5;
constexpr int SESSION_HAS_ENDED = 5;  // the server's numbers for what it refuses
constexpr int NEEDS_ENCRYPTION = 6;
constexpr const char* GUEST = "signInAnonymously";

/// Whoever signs in is there from then on. All other answers are about who was there when it was asked.
bool BringsSomebody(const std::string& operation) {
    // Signing in as a guest and refreshing are not among these, so their late answers cannot push
    // out somebody who has signed in meanwhile.
    return operation == "signIn" || operation == "createUser" || operation == "signInWithProvider";
}

/// The player wants to be this one from now on.
bool IsChoice(const std::string& operation) {
    // Linking keeps the same user but makes a chosen account of a guest, so its key moves to the
    // front as well.
    return BringsSomebody(operation) || operation == "link" || operation == "linkWithProvider";
}

/// That somebody has an account at another service. Some proofs need a nonce.
Json ProofOf(const std::string& provider, const std::string& token, const std::string& rawNonce) {
    Json proof{{"provider", provider}, {"token", token}};
    if (!rawNonce.empty()) proof["nonce"] = rawNonce;
    return proof;
}

/// {"code", "message"} of a refusal, or that there was no answer.
Json ErrorOf(const HttpReply& reply, const Json& answer) {
    if (answer.is_object() && answer.contains("error") && answer["error"].is_object()) return answer["error"];
    return NoAnswer(reply);
}

}  // namespace

AccountSession::AccountSession(HttpClient& http, const ServiceAddresses& addressesToUse, const Clock& clockToUse,
                               LoggerBase& log, IAccountNotices& noticesToUse, std::filesystem::path folder)
    : calls(http),
      addresses(addressesToUse),
      clock(clockToUse),
      logger(log),
      notices(noticesToUse),
      keys(std::move(folder), log) {}

void AccountSession::Step() {
    // The list is emptied before any callback runs; a refusal that a callback causes waits for the
    // next Step instead of disturbing this loop.
    for (const auto& refusal : std::exchange(refusals, {}))
        Guard(logger, "AccountSession.Refuse", refusal);
    // 0 means that no search is planned.
    if (searchesAgainAt != 0 && clock.Seconds() >= searchesAgainAt) Search();
}

void AccountSession::Refuse(FirebaseManagerFunctionCallback answered, DataWrapper reason) {
    // Queued instead of called, so that the callback does not run before the method that was asked
    // has returned.
    if (!answered) return;
    refusals.emplace_back(
        [answered = std::move(answered), reason = std::move(reason)] { answered(RESULT_ERROR, reason); });
}

void AccountSession::SignInAnonymously(const std::string& formerGuest, FirebaseManagerFunctionCallback answered) {
    Json question = Json::object();
    // The former guest is named only together with the owner key; without one the question stays
    // empty and a new guest is asked for.
    if (!formerGuest.empty() && !addresses.ownerKey.empty()) {
        question = {{"formerGuest", formerGuest}, {"ownerKey", addresses.ownerKey}};
    }
    Ask(GUEST, question, "", std::move(answered));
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
    // Linking needs proof of who is there now, which may take a search first. The question is
    // therefore kept in the lambda, beyond the life of the arguments.
    GetAuthToken([this, question = Json{{"email", email}, {"password", password}}, answered = std::move(answered)](
                     const std::string& proof) { Ask("link", question, proof, answered); });
}

void AccountSession::SignInWithProvider(const std::string& provider, const std::string& providerToken,
                                        FirebaseManagerFunctionCallback answered, const std::string& rawNonce) {
    Ask("signInWithProvider", ProofOf(provider, providerToken, rawNonce), "", std::move(answered));
}

void AccountSession::LinkWithProvider(const std::string& provider, const std::string& providerToken,
                                      FirebaseManagerFunctionCallback answered, const std::string& rawNonce) {
    GetAuthToken([this, question = ProofOf(provider, providerToken, rawNonce), answered = std::move(answered)](
                     const std::string& proof) { Ask("linkWithProvider", question, proof, answered); });
}

void AccountSession::SendPasswordReset(const std::string& email, FirebaseManagerFunctionCallback answered) {
    Ask("sendPasswordReset", {{"email", email}}, "", std::move(answered));
}

void AccountSession::SignOut(std::function<void()> done) {
    GetAuthToken([this, done = std::move(done)](const std::string& proof) {
        // Asked before Leave, which clears the key and token of the session. No callback is given,
        // because nothing here depends on the answer.
        Ask("signOut", Json::object(), proof, {});
        Leave(refreshToken);  // whatever the server says, and whenever
        if (done) done();
    });
}

void AccountSession::DeleteUser(FirebaseManagerFunctionCallback answered) {
    GetAuthToken([this, answered = std::move(answered)](const std::string& proof) {
        Ask("deleteUser", Json::object(), proof,
            [this, answered, who = refreshToken](const std::string& result, const DataWrapper& data) {
                // The key is dropped only when the server agreed and the same key is still in use;
                // somebody who came meanwhile stays signed in.
                if (result == RESULT_SUCCESS && who == refreshToken) Leave(who);
                if (answered) answered(result, data);
            });
    });
}

void AccountSession::Ask(const std::string& operation, const Json& question, const std::string& proof,
                         FirebaseManagerFunctionCallback answered) {
    if (!isInitialized) return Refuse(std::move(answered), ErrorMessage("Firebase not initialized"));
    const std::string url = addresses.authentication + "/" + operation;
    if (question.contains("password") && !KeepsSecrets(url)) {  // a refusal would come after it was read
        const Json refusal{{"code", NEEDS_ENCRYPTION}, {"message", "Passwords need an encrypted connection"}};
        return Refuse(std::move(answered), DataWrapper(refusal, &logger));
    }
    // With the replace handler, bytes that are not valid UTF-8 become replacement characters; the
    // default one would throw. The key in use at the time of asking is captured as who.
    calls.PostJson(url, question.dump(-1, ' ', false, Json::error_handler_t::replace), proof,
                   [this, operation, who = refreshToken, answered = std::move(answered)](const HttpReply& reply) {
                       const Json answer = ReadJson(reply.body);
                       const bool isDone = reply.status == 200 && answer.is_object();
                       const bool isInTime = who == refreshToken || BringsSomebody(operation);
                       // Taken before the callback runs, so that it finds the session already
                       // changed. An answer that came too late is not taken, yet is still reported
                       // as a success.
                       if (isDone && isInTime && answer.contains("idToken")) Take(operation, answer);
                       if (!answered) return;
                       if (isDone) {
                           answered(RESULT_SUCCESS, DataWrapper());
                       } else {
                           answered(RESULT_ERROR, DataWrapper(ErrorOf(reply, answer), &logger));
                       }
                   });
}

// Sends with the current token and, when that is refused, once more with a new one. The reply goes
// back only while the user who asked is still signed in; otherwise the caller gets an error in its
// place.
void AccountSession::Post(const std::string& url, const std::string& json, HttpCalls::Answered answered) {
    GetAuthToken([=, this, answered = std::move(answered)](const std::string& proof) {
        // Compares user ids, not tokens, since the token may be renewed between question and
        // reply. Without a proof nobody in particular has asked, and the reply is passed on.
        const auto isAskerThere = [this, proof, asker = user ? user->userID : ""] {
            return proof.empty() || (user && user->userID == asker);
        };
        const auto handOn = [=](const HttpReply& reply) {
            answered(isAskerThere() ? reply : HttpReply{.error = "Whoever has asked is not signed in any more"});
        };
        calls.PostJson(url, json, proof, [=, this](const HttpReply& reply) {
            if (reply.status != NOT_SIGNED_IN || proof.empty()) return handOn(reply);
            // Otherwise GetAuthToken would hand out the same token again for as long as it counts
            // as fresh.
            ForgetToken(proof);
            GetAuthToken([=, this](const std::string& newProof) {
                // Without a new token the caller gets the first refusal.
                if (newProof.empty() || !isAskerThere()) return handOn(reply);
                calls.PostJson(url, json, newProof, [=, this](const HttpReply& secondReply) {
                    // There is no third try, but the next caller will not be given this token.
                    if (secondReply.status == NOT_SIGNED_IN) ForgetToken(newProof);
                    handOn(secondReply);
                });
            });
        });
    });
}

void AccountSession::ForgetKey() {
    // Only the stored key goes; the user and the tokens in memory stay, so the session continues.
    Guard(logger, "AccountSession.ForgetKey", [this] { keys.Remove(refreshToken); });
}

void AccountSession::ForgetToken(const std::string& refused) {
    // Several calls may fail with the same old token. The later ones must not clear the new one
    // that the first has fetched.
    if (token == refused) token.clear();
}

void AccountSession::GetAuthToken(std::function<void(const std::string&)> taken) {
    // A token that lasts 3600 s counts as fresh for 3300 s, so one handed out still has at least
    // 300 s to travel and be used.
    const bool isFresh = !token.empty() && clock.Seconds() < tokenEnds - RENEWED_BEFORE;
    // With nobody signed in, the caller gets an empty proof at once and no search begins.
    if (!user || isFresh) {
        taken(user ? token : std::string());
        return;
    }
    // Whoever is there afterwards has not asked.
    waiting.push_back([this, asker = user->userID, taken = std::move(taken)](const std::string& proof) {
        taken(user && user->userID == asker ? proof : std::string());
    });
    // One search serves all who wait; a second would use the same refresh token at the same time.
    if (!isSearching) Search();
}

// --- Who is there ----------------------------------------------------------------------------------------------------

void AccountSession::Search() {
    isSearching = true;
    // Cancels the planned repeat, which Step would otherwise start beside this search.
    searchesAgainAt = 0;
    calls.Send({.url = addresses.health, .timeLimitSeconds = LONGEST_GREETING},
               [this](const HttpReply& reply) { MeetHost(reply); });
}

void AccountSession::MeetHost(const HttpReply& reply) {
    constexpr int NOT_THERE = 404;  // hosts need not say who they are; one that has said it does so again
    const Json answer = ReadJson(reply.body);
    // A 404 counts as an answer only while the host has given no id. Other failures, and a 200
    // without a JSON object, leave the known host as it is.
    const bool isAnswer = (reply.status == NOT_THERE && host.id.empty()) || (reply.status == 200 && answer.is_object());
    if (!isAnswer) {  // a host in trouble is not taken for another one
        // Repeats by itself only until it is first settled who is there. After that, the next call
        // that needs a new token begins a search.
        if (!isOpen) searchesAgainAt = clock.Seconds() + BETWEEN_SEARCHES;
        return EndSearch();
    }
    canSendMail = Member(answer, "sendsMail", true);
    const AccountKeys::Host before = std::exchange(host, {.id = Member(answer, "id", std::string()),
                                                          .address = addresses.functions,
                                                          .isOnThisMachine = !addresses.ownerKey.empty()});
    // Its keys are open already, so only the token needs renewing.
    if (isOpen && host == before) return TryNextKey();
    // The same id at another address: the session and its refused keys are kept.
    const bool isSame = isOpen && !host.id.empty() && host.id == before.id;
    if (!isSame && !before.address.empty()) {
        // Whoever answers there now gets none of the keys that the other one gave.
        token.clear();
        refreshToken.clear();
        refused.clear();
    }
    bool isTrusted = true;
    Guard(logger, "AccountSession.MeetHost", [&] {
        isTrusted = keys.Open(host);
        // The assignment inside the call both tells Trust that the host has moved and skips the
        // question to the player below.
        if (!isTrusted && isSame) keys.Trust(isTrusted = true);  // our own program has found it there
    });
    if (isTrusted) return TryNextKey();
    // The search stays open until the player has answered, so callers who need a token go on
    // waiting and no key is sent before.
    notices.AskWhetherHostMoved([this](bool hasMoved) {
        Guard(logger, "AccountSession.Trust", [&] { keys.Trust(hasMoved); });
        TryNextKey();
    });
}

/// Those that the host may know. Whoever plays goes on before anybody else.
std::vector<AccountKey> AccountSession::KeysToTry() {
    std::vector<AccountKey> found;
    Guard(logger, "AccountSession.Read", [&] { found = keys.Read(); });
    const auto isCurrent = [this](const AccountKey& key) { return key.refreshToken == refreshToken; };
    // The key in use may be absent from the store, for instance after ForgetKey, and is then tried
    // all the same.
    if (user && !refreshToken.empty() && std::ranges::none_of(found, isCurrent)) found.push_back({refreshToken, *user});
    // The others keep their order. From A, B, C with B in use and A refused, this makes B, A, C
    // and the next line leaves B, C.
    std::ranges::stable_partition(found, isCurrent);
    std::erase_if(found, [this](const AccountKey& key) { return refused.contains(key.refreshToken); });
    return found;
}

void AccountSession::TryNextKey() {
    const std::vector<AccountKey> found = KeysToTry();
    // Nobody is left to sign in as. Setting no user also settles the first search, so that
    // listeners hear of it.
    if (found.empty()) {
        token.clear();
        refreshToken.clear();
        SetUser(std::nullopt);
        return EndSearch();
    }
    const auto answered = [this, key = found.front(), who = refreshToken](const std::string& result,
                                                                          const DataWrapper& data) {
        // A success may end here too, since Take has put in the new refresh token before this
        // callback runs.
        if (who != refreshToken) return EndSearch();  // somebody has come meanwhile
        if (result == RESULT_ERROR && data.GetNumberOrDefault("code", 0) == SESSION_HAS_ENDED) {
            // KeysToTry leaves out what stands here, so each round has one key fewer and the chain
            // comes to an end.
            refused.insert(key.refreshToken);
            if (!key.user.isAnonymous) notices.ShowSignedOut(key.user);
            return TryNextKey();
        }
        // The host has trouble, but who they are is known all the same.
        if (result == RESULT_ERROR) {
            refreshToken = key.refreshToken;
            SetUser(key.user);
        }
        EndSearch();
    };
    Ask("refresh", {{"refreshToken", found.front().refreshToken}}, "", answered);
}

void AccountSession::EndSearch() {
    // Cleared first and the queue swapped out, so that a waiting caller can ask for a token again
    // and start a new search from its callback.
    isSearching = false;
    for (const auto& taken : std::exchange(waiting, {}))
        taken(token);
}

void AccountSession::Take(const std::string& operation, const Json& session) {
    // A session that brings no refresh token leaves the present one in use.
    const std::string newKey = Member(session, "refreshToken", refreshToken);
    const auto account = session.find("user");
    const bool isNamed = account != session.end() && account->is_object();
    if (isNamed) {
        // Stored before the look at other guests below, which reads the keys back from the store
        // and has to find this one among them.
        Guard(logger, "AccountSession.Keep", [&] { keys.Keep({newKey, ReadUser(*account)}, IsChoice(operation)); });
    }
    // Another window of the same player may have made a guest before: then both are that one.
    if (operation == GUEST && !isSearching) {
        const std::vector<AccountKey> found = KeysToTry();
        // Goes on with the key that stands first instead; the session just received is not put in
        // place.
        if (!found.empty() && found.front().refreshToken != newKey) return TryNextKey();
    }
    token = Member(session, "idToken", std::string());
    tokenEnds = clock.Seconds() + Member(session, "expiresIn", 3600.0);
    refreshToken = newKey;
    // Last, so that those who listen to Changed find the token and key of the new user.
    if (isNamed) SetUser(ReadUser(*account));
}

void AccountSession::SetUser(std::optional<FirebaseUserInfo> newUser) {
    // The first call raises Changed even when nobody was there and nobody is now, as that is when
    // it becomes known. The exchange stands on the left of && so that it runs in any case.
    const bool isSame = std::exchange(isOpen, true) && user == newUser;
    user = std::move(newUser);
    if (!isSame) Changed.Raise();
}

/// The player has given this key back. Whoever was there before them is there again.
void AccountSession::Leave(const std::string& leftKey) {
    Guard(logger, "AccountSession.Leave", [&] { keys.Remove(leftKey); });
    // Kept out of the search below even if it could not be removed from the file. leftKey may
    // refer to refreshToken itself, so it has to be used before that is cleared.
    refused.insert(leftKey);
    token.clear();
    refreshToken.clear();
    // Set by hand because the search starts at the keys, without greeting the host; token requests
    // made meanwhile join the queue.
    isSearching = true;
    TryNextKey();
}

}  // namespace zandrel
