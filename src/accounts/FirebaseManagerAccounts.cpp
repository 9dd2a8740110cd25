/*
 * Signs players in and out, and creates, links, loads and deletes their accounts through the
 * session and CallFunction. A player who logs out or changes accounts first says goodbye on the
 * channels, and the work goes on when that is answered or 2 s have passed. TryAgain applies these
 * time limits and repeats failed guest sign-ins, so it has to be called again and again. A
 * registration checks the name, then stores its details and asks the session for the account.
 * Answers that touch loggedInUserInfo look at it anew, since somebody else may be signed in by
 * then.
 */
#include <algorithm>
#include <utility>

#include "accounts/FirebaseManager.h"
#include "accounts/IAccountNotices.h"
#include "accounts/NoAnswer.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"

namespace zandrel {

namespace {

constexpr double SHORTEST_PAUSE = 2;  // seconds
// Limits both goodbyes: the one before a log-out and the one before a change of account.
constexpr double LONGEST_GOODBYE = 2;
constexpr double LONGEST_SIGN_IN_PAUSE = 30;
// The one refusal of ValidateEmail that does not stop a link, provided that the address is a mere
// contact.
constexpr const char* TAKEN = "Backend/EmailTaken";

// A missing or empty message becomes NO_ANSWER. ValidateUserName needs that, because an empty text
// tells its caller that the name is fine.
std::string ProblemWithName(const DataWrapper& reply) {
    const std::string problem = reply.GetStringOrDefault("message", "").value_or("");
    return problem.empty() ? NO_ANSWER : problem;
}

}  // namespace

void FirebaseManager::SignInAnonymously(const std::string& formerGuest, FirebaseManagerFunctionCallback onComplete) {
    // Kept for TryAgain, which has to ask for the same guest again.
    guestToFind = formerGuest;
    session.SignInAnonymously(
        formerGuest, [this, onComplete = std::move(onComplete)](const std::string& result, const DataWrapper& reply) {
            const bool hasFailed = result == RESULT_ERROR;
            // Failures in a row wait 2, 4, 8, 16 and then 30 s: doubling 0 is raised to the
            // shortest pause, and 32 is cut to the longest. A success starts the row anew.
            signInPause = hasFailed ? std::clamp(signInPause * 2, SHORTEST_PAUSE, LONGEST_SIGN_IN_PAUSE) : 0;
            if (hasFailed) signsInAgainAt = around.clock.Seconds() + signInPause;
            if (onComplete) onComplete(result, reply);
        });
}

// Does whatever is due by now: a log-out, sign-ins whose goodbye took too long, and a repeated
// guest sign-in. A time of 0 means that nothing is planned.
void FirebaseManager::TryAgain() {
    if (leavesAt != 0 && around.clock.Seconds() >= leavesAt) Leave();
    // Looking at the front is enough: each entry gets the same 2 s when it is appended, so the
    // earliest limit stands first.
    while (!goodbyes.empty() && around.clock.Seconds() >= goodbyes.front().latest) {
        // Taken out and removed before it runs, so that the queue is in order whatever the call
        // does to it.
        const auto next = std::move(goodbyes.front().next);
        goodbyes.pop_front();
        next();
    }
    if (signsInAgainAt == 0 || around.clock.Seconds() < signsInAgainAt) return;
    // Cleared before the new attempt, because a failure sets the next time here and must not be
    // wiped out afterwards.
    signsInAgainAt = 0;
    // Somebody may have signed in during the pause, and then no guest is wanted. The callback is
    // empty because the first caller has already been told of the failure.
    if (!session.User()) SignInAnonymously(guestToFind, {});
}

void FirebaseManager::TryNow() {
    // Moves a planned attempt forward to the next TryAgain. Without a plan the 0 has to stay, or a
    // sign-in would start that nobody asked for.
    if (signsInAgainAt != 0) signsInAgainAt = around.clock.Seconds();
    session.TryNow();
}

void FirebaseManager::SignInWithEmail(const std::string& email, const std::string& password,
                                      FirebaseManagerFunctionCallback onComplete) {
    // The arguments are copied into the function, since it may run up to 2 s after this method has
    // returned, or later if TryAgain is late.
    SignInAfterGoodbye([=, this](auto answered) { session.SignIn(email, password, std::move(answered)); },
                       std::move(onComplete));
}

void FirebaseManager::SignInWithGoogleCredential(const std::string& credentialIdToken,
                                                 FirebaseManagerFunctionCallback onComplete) {
    SignInAfterGoodbye(
        [=, this](auto answered) { session.SignInWithProvider("google.com", credentialIdToken, std::move(answered)); },
        std::move(onComplete));
}

// Unregisters the channels while the old player is still signed in, and then runs signIn. With
// nobody signed in there is nothing to take leave from, and signIn runs at once.
void FirebaseManager::SignInAfterGoodbye(std::function<void(FirebaseManagerFunctionCallback)> signIn,
                                         FirebaseManagerFunctionCallback onComplete) {
    if (!loggedInUserInfo) return signIn(std::move(onComplete));
    const auto answered = [this, before = loggedInUserInfo->userID, onComplete = std::move(onComplete)](
                              const std::string& result, const DataWrapper& reply) {
        // When the sign-in has failed, or led to the same account, the old player is still there
        // but was unregistered above. They are registered again; for another player nothing is
        // done here.
        if (loggedInUserInfo && loggedInUserInfo->userID == before) channels.Register();
        if (onComplete) onComplete(result, reply);
    };
    // Two copies of this exist, one in the queue and one with the channels. They share isOver, so
    // whichever is called first signs in and the other does nothing.
    const auto next = [signIn = std::move(signIn), answered, isOver = std::make_shared<bool>(false)] {
        if (!std::exchange(*isOver, true)) signIn(answered);
    };
    // Queued before Unregister, so the limit stands whatever the channels do. After a timely
    // answer the entry stays until its time is up and then has no effect.
    goodbyes.push_back({around.clock.Seconds() + LONGEST_GOODBYE, next});
    channels.Unregister(next);
}

void FirebaseManager::LogOut() {
    if (!loggedInUserInfo) return channels.Stop();
    // Has to be set before StopOnlinePresence: Leave does nothing while leavesAt is 0, so an
    // immediate answer would be lost.
    leavesAt = around.clock.Seconds() + LONGEST_GOODBYE;
    session.ForgetKey();  // the game may be closed before the goodbye is answered
    channels.StopOnlinePresence([this] { Leave(); });
}

/// Once: also when the goodbye is answered late, and somebody else is there.
void FirebaseManager::Leave() {
    if (std::exchange(leavesAt, 0) != 0) session.SignOut({});
}

// Deletes the data first and the account second. If the data cannot be deleted, the account is
// left alone and the caller gets that error.
void FirebaseManager::DeleteUser(FirebaseManagerFunctionCallback onComplete) {
    CallFunction("DeleteCurrentUserData", {}, [this, onComplete](const std::string& result, const DataWrapper& reply) {
        if (result == RESULT_ERROR) {
            around.notices.ShowServerError(reply);
            if (onComplete) onComplete(result, reply);
            return;
        }
        session.DeleteUser([this, onComplete](const std::string& deleted, const DataWrapper& answer) {
            if (deleted == RESULT_ERROR) around.notices.ShowServerError(answer);
            if (onComplete) onComplete(deleted, answer);
        });
    });
}

void FirebaseManager::LoadUserData(bool isInitialCall, FirebaseManagerFunctionCallback onComplete,
                                   std::function<void(const DataWrapper&)> onFailure) {
    // Compared with the player who is there when the reply comes, so that one player's name is not
    // written into the account of another.
    const std::string asker = loggedInUserInfo ? loggedInUserInfo->userID : "";
    CallFunction(
        "LoadUserData", {{"isInitial", isInitialCall}}, [=, this](const std::string& result, const DataWrapper& reply) {
            if (!loggedInUserInfo || loggedInUserInfo->userID != asker) {  // whoever is there now has their own
                // An initial call ends here without any callback. Other calls hear of it through
                // onFailure, even if the server itself reported no error.
                if (!isInitialCall && onFailure) onFailure(reply);
                return;
            }
            if (result == RESULT_ERROR) {
                for (const std::string& key : reply.GetKeys())
                    around.logger.Warn("{0} {1}", key, reply.GetStringOrDefault(key, "").value_or(""));
                around.logger.Error("FirebaseManager.cs LoadUserData got error: {0}",
                                    reply.GetStringOrDefault("message", "").value_or(""));
                if (isInitialCall) {
                    // Starts the whole load again with the same onComplete. The onFailure is left
                    // out because an initial call does not use it.
                    around.notices.ShowLoadError([=, this] { LoadUserData(true, onComplete); });
                } else if (onFailure) {
                    onFailure(reply);
                }
                return;
            }
            if (reply.ContainsKey("userName")) {
                loggedInUserInfo->userName = reply.GetString("userName").value_or("");
            }
            // The first argument is the player's name here, not a result as with the other
            // methods. If the reply had none, it is the name known before.
            if (onComplete) onComplete(loggedInUserInfo->userName, reply);
        });
}

// Hands on an empty text for a name that can be used, otherwise the problem. The callback is
// called unchecked, so one must be given.
void FirebaseManager::ValidateUserName(const std::string& userName,
                                       std::function<void(const std::string&)> onComplete) {
    CallFunction("ValidateUserName", {{"userName", userName}},
                 [onComplete = std::move(onComplete)](const std::string& result, const DataWrapper& reply) {
                     onComplete(result != RESULT_ERROR ? "" : ProblemWithName(reply));
                 });
}

void FirebaseManager::GetProvidersForUser(const std::string& email, FirebaseManagerFunctionCallback onComplete) {
    CallFunction("GetProvidersForUser", {{"email", email}},
                 [onComplete = std::move(onComplete)](const std::string& result, const DataWrapper& reply) {
                     const bool isKnown = result == RESULT_SUCCESS;
                     // The caller gets RESULT_SUCCESS in any case. A failed call looks like an
                     // address that is not known, so what counts is `found` and not the result.
                     onComplete(RESULT_SUCCESS, isKnown ? reply : DataWrapper(Json{{"found", false}}));
                 });
}

// The local name changes after the server has taken the new one, so a refused name leaves the old
// one in place.
void FirebaseManager::SetUserName(const std::string& userName, FirebaseManagerFunctionCallback onComplete) {
    CallFunction("SaveUserData", {{"userName", userName}},
                 [this, userName, onComplete = std::move(onComplete)](const std::string& result, DataWrapper reply) {
                     if (result != RESULT_ERROR && loggedInUserInfo) loggedInUserInfo->userName = userName;
                     // Puts the result into the reply as well, for callers who pass on the reply
                     // alone. The lambda takes it by value to be able to change it.
                     reply.Set(RESULT_KEY, result);
                     if (onComplete) onComplete(result, reply);
                 });
}

void FirebaseManager::SetUserAge(int age, FirebaseManagerFunctionCallback onComplete) {
    CallFunction("SaveUserData", {{"age", age}},
                 [onComplete = std::move(onComplete)](const std::string& result, DataWrapper reply) {
                     reply.Set(RESULT_KEY, result);
                     if (onComplete) onComplete(result, reply);
                 });
}

// Linking keeps the player who is signed in, so the channels stay registered. Signing in may bring
// another player and therefore goes through the goodbye.
void FirebaseManager::SignInWithAppleCredential(bool linkWithCurrentAccount, const std::string& identityToken,
                                                const std::string& rawNonce,
                                                FirebaseManagerFunctionCallback onComplete) {
    if (linkWithCurrentAccount) {
        session.LinkWithProvider("apple.com", identityToken, std::move(onComplete), rawNonce);
    } else {
        SignInAfterGoodbye(
            [=, this](auto answered) {
                session.SignInWithProvider("apple.com", identityToken, std::move(answered), rawNonce);
            },
            std::move(onComplete));
    }
}

void FirebaseManager::MigrateUserFromGameSparks(const std::string& gsUserId,
                                                std::function<void(const DataWrapper&)> onComplete) {
    // An error is logged and ends here: onComplete hears of a success and nothing else.
    CallFunction("MigrateGameSparksUser", {{"gsUserId", gsUserId}, {"password", around.sharedBackendPassword}},
                 [this, onComplete = std::move(onComplete)](const std::string& result, const DataWrapper& reply) {
                     if (result == RESULT_ERROR) {
                         around.logger.Error("FirebaseManager.cs MigrateUserFromGameSparks error: {0}",
                                             reply.AsJSONString());
                         return;
                     }
                     // The old ID has done its work; clearing it keeps a registration that is
                     // still under way from carrying it further.
                     if (postRegistrationInfo) postRegistrationInfo->GameSparksUserID.clear();
                     if (onComplete) onComplete(reply);
                 });
}

void FirebaseManager::StoreAppleUserInfo(const std::string& userId, const std::string& appleEmail,
                                         FirebaseManagerFunctionCallback onComplete) {
    CallFunction("StoreAppleUserInfo", {{"userId", userId}, {"appleEmail", appleEmail}}, std::move(onComplete));
}

void FirebaseManager::GetAppleEmailIfExists(const std::string& userId, FirebaseManagerFunctionCallback onComplete) {
    CallFunction("GetAppleEmailIfExists", {{"userId", userId}}, std::move(onComplete));
}

void FirebaseManager::SendPasswordResetEmail(const std::string& email, FirebaseManagerFunctionCallback onComplete) {
    // A rough check that spares a request: both signs must occur somewhere, in any order.
    // "name@host" is refused, "a.b@host" goes through.
    if (email.find('@') == std::string::npos || email.find('.') == std::string::npos) {
        Refuse(onComplete, "LoginRegister/Error/InvalidEmail");
        return;
    }
    session.SendPasswordReset(email, std::move(onComplete));
}

void FirebaseManager::CreateUserWithEmail(const std::string& email, const std::string& password,
                                          const PostRegistrationInfo& info,
                                          FirebaseManagerFunctionCallback onComplete) {
    if (info.userName.empty()) return Refuse(onComplete, "LoginRegister/Error/MustProvideUsername");
    Register(email, password, info, false, std::move(onComplete));
}

// Turns a guest into a full account. The player must be signed in as a guest and give a name; then
// the contact address is checked, and Register does the rest.
void FirebaseManager::LinkEmailToAnonymousAccountWithValidation(const std::string& email, const std::string& password,
                                                                const PostRegistrationInfo& info,
                                                                FirebaseManagerFunctionCallback onComplete) {
    if (!loggedInUserInfo || !loggedInUserInfo->isAnonymous) {
        Refuse(onComplete, "LoginRegister/Error/NotLoggedInNotAnonymous");
        return;
    }
    if (info.userName.empty()) return Refuse(onComplete, "LoginRegister/Error/MustProvideUsername");
    // The address to write to may differ from the one to sign in with. Without one of its own, the
    // sign-in address is checked.
    const std::string contact = info.email.empty() ? email : info.email;
    CallFunction("ValidateEmail", {{"email", contact}},
                 [=, this, onComplete = std::move(onComplete)](const std::string& result, const DataWrapper& reply) {
                     // Parents may have an account, too.
                     const bool isOnlyContact = contact != email && reply.GetStringOrDefault("message", "") == TAKEN;
                     // With sign-in address A and contact B, a B that is taken does not matter. If
                     // both are A, the same answer stops the link.
                     if (result == RESULT_SUCCESS || isOnlyContact) {
                         Register(email, password, info, true, onComplete);
                     } else if (onComplete) {
                         onComplete(RESULT_ERROR, reply.ContainsKey("message") ? reply : ErrorMessage("error"));
                     }
                 });
}

/// The name is tried first; what else was said is saved when the account is there.
void FirebaseManager::Register(const std::string& email, const std::string& password, const PostRegistrationInfo& info,
                               bool isLink, FirebaseManagerFunctionCallback onComplete) {
    Json question{{"userName", info.userName}};
    // Sent for links alone, so that the name is checked together with the older account that it
    // may belong to.
    if (isLink && !info.GameSparksUserID.empty()) question["gsUserId"] = info.GameSparksUserID;
    CallFunction("ValidateUserName", question,
                 [=, this, onComplete = std::move(onComplete)](const std::string& result, const DataWrapper& answer) {
                     // A link needs a plain RESULT_SUCCESS, while a new account goes on with
                     // anything but RESULT_ERROR.
                     const bool isFree = isLink ? result == RESULT_SUCCESS : result != RESULT_ERROR;
                     if (!isFree) {
                         if (onComplete) onComplete(RESULT_ERROR, ErrorMessage(ProblemWithName(answer)));
                         return;
                     }
                     // Stored before the session is asked, so that it is there as soon as the
                     // account is. A failure forgets it again in `answered`.
                     postRegistrationInfo = info;
                     // A link keeps the user ID, so it is known already. A new account has none
                     // yet, which the empty text stands for.
                     registeredUser = isLink && loggedInUserInfo ? loggedInUserInfo->userID : "";
                     const auto answered = [this, onComplete](const std::string& result, const DataWrapper& reply) {
                         if (result == RESULT_ERROR) ForgetRegistration();
                         if (onComplete) onComplete(result, reply);
                     };
                     if (isLink) {
                         session.Link(email, password, answered);
                     } else {
                         session.CreateUser(email, password, answered);
                     }
                 });
}

}  // namespace zandrel
