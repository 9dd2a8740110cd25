/*
 * Answers sign-in requests: the operation is found by name in a table, the body is parsed, and
 * SignIns does the work inside Office::Do. Passwords are turned into keys outside of Do, because
 * that is slow, and the result is passed in. Faults leave as exceptions from Fail or RequestError,
 * so an operation that returns has succeeded. Operations that need a signed-in user call User()
 * within Do, where the id token is looked up afresh.
 */
#include "backend/accounts/SignInRequests.h"

#include <semaphore>

#include "backend/Office.h"
#include "core/LoggerBase.h"
#include "system/Secure.h"

namespace zandrel {

namespace {

constexpr std::size_t MOST_BYTES = 4096;
constexpr std::ptrdiff_t FEWEST_PASSWORD_CHARACTERS = 6;
constexpr Rate NEW_ACCOUNTS{20.0 / 3600, 40};
constexpr Rate RENEWALS{1, 20};

/// A request on its way through one of the operations.
struct SignInCall {
    Office& office;
    const Request& request;
    const Json body;

    SignIns::User User() const {
        const auto user = office.signIns.Find(request.idToken);
        if (!user) throw RequestError(401, "Backend/NotSignedIn");
        return *user;
    }
    std::string Email() const { return TextOf(body, "email"); }
    /// Players on this machine are not counted.
    void Count(const char* deed, Rate rate) const {
        // The deed ends in a blank that parts it from the sender, so the deeds of one sender are
        // counted apart.
        if (!request.isLocal) office.limits.Count(deed + request.sender, rate);
    }
};

std::string ReadPassword(const SignInCall& call) {
    // The sender is checked before the password is even read, so creating an account, signing in
    // and linking all end here for a request that is not local.
    if (!call.request.isLocal) Fail(SignInFault::NOT_ENCRYPTED);
    return TextOf(call.body, "password", MOST_BYTES);
}

/// Two are computed at a time, since each takes much memory.
class PasswordPlace {
public:
    PasswordPlace() { places.acquire(); }
    ~PasswordPlace() { places.release(); }

private:
    // Shared by all threads; a third one waits in acquire() until a place is given back.
    static inline std::counting_semaphore<> places{2};
};

SignIns::Password MakePassword(const std::string& password, const std::string& salt) {
    // Held until the key is computed, and given back by the destructor even if that throws.
    const PasswordPlace place;
    return {salt, ToHex(PasswordKey(password, salt))};
}

/// In every alphabet alike, as clients count: UTF-16 units.
std::ptrdiff_t CharactersIn(const std::string& text) {
    // Bytes from 0x80 to 0xBF continue a letter and add nothing; a first byte from 0xF0 begins a
    // letter that is a surrogate pair in UTF-16. So C3 A9 gives 1 + 0 = 1, and F0 9F 98 80 gives
    // 2.
    const auto units = [](char letter) {
        const auto byte = static_cast<unsigned char>(letter);
        return (byte & 0xC0U) == 0x80U ? 0 : byte >= 0xF0U ? 2 : 1;
    };
    std::ptrdiff_t count = 0;
    for (const char letter : text)
        count += units(letter);
    return count;
}

SignIns::Password ReadNewPassword(const SignInCall& call) {
    const std::string password = ReadPassword(call);
    // Checked before the costly key is made. Three letters of two units each are enough.
    if (CharactersIn(password) < FEWEST_PASSWORD_CHARACTERS) Fail(SignInFault::SHORT_PASSWORD);
    return MakePassword(password, ToHex(SecureBytes(16)));
}

/// Whoever can read the files of the backend needs no other proof of being the guest who played here last.
std::string FormerGuest(const SignInCall& call) {
    const std::string guest = OptionalText(call.body, "formerGuest");
    const std::string key = OptionalText(call.body, "ownerKey");
    const std::string& ownerKey = call.office.ownerKey;
    // An empty ownerKey proves nothing, even when the request sends an empty key as well. An id
    // that is no guest gives the same empty answer as a missing proof.
    const bool isProven = call.request.isLocal && !ownerKey.empty() && AreSameSecret(key, ownerKey);
    return isProven && call.office.signIns.IsGuest(guest) ? guest : "";
}

Json SignInAnonymously(const SignInCall& call) {
    return call.office.Do([&] {
        // A returning guest gets a new session for the old account, and is not counted as a new
        // one.
        if (const std::string guest = FormerGuest(call); !guest.empty()) return call.office.signIns.BeginSession(guest);
        call.Count("newAccount ", NEW_ACCOUNTS);
        return call.office.signIns.SignInAnonymously();
    });
}

Json CreateUser(const SignInCall& call) {
    const SignIns::Password password = ReadNewPassword(call);
    return call.office.Do([&] { return call.office.signIns.CreateUser(call.Email(), password); });
}

Json SignIn(const SignInCall& call) {
    const std::string password = ReadPassword(call);
    // The salt is fetched first, since the key must be made with the one stored for the account.
    // Do is left while the key is computed, and SignIn then looks the address up again, so an
    // account deleted meanwhile is refused.
    const std::string salt = call.office.Do([&] { return call.office.signIns.SaltFor(call.Email()); });
    const SignIns::Password made = MakePassword(password, salt);
    return call.office.Do([&] { return call.office.signIns.SignIn(call.Email(), made); });
}

Json Link(const SignInCall& call) {
    const SignIns::Password password = ReadNewPassword(call);
    return call.office.Do([&] { return call.office.signIns.Link(call.User(), call.Email(), password); });
}

Json Refresh(const SignInCall& call) {
    return call.office.Do([&] {
        call.Count("refresh ", RENEWALS);
        return call.office.signIns.Refresh(TextOf(call.body, "refreshToken"));
    });
}

Json UpdateEmail(const SignInCall& call) {
    return call.office.Do([&] {
        call.office.signIns.UpdateEmail(call.User().uid, call.Email());
        return Json::object();
    });
}

Json SignOut(const SignInCall& call) {
    return call.office.Do([&] {
        // Copied before SignOut, which erases the id token that User() would need.
        const SignIns::User user = call.User();
        call.office.signIns.SignOut(user);
        // Streams of the user's other sessions go on.
        call.office.live.EndStreams([&](const SignIns::User& other) { return other.session == user.session; });
        return Json::object();
    });
}

Json DeleteUser(const SignInCall& call) {
    return call.office.Do([&] {
        // Taken first for the same reason as in SignOut; here the streams of all sessions of the
        // account end.
        const std::string uid = call.User().uid;
        call.office.DeleteAccount(uid);
        call.office.signIns.Delete(uid);
        call.office.live.EndStreams([&](const SignIns::User& other) { return other.uid == uid; });
        return Json::object();
    });
}

// Listed in the table nonetheless, so that clients get a numbered fault and not a 404.
Json RefuseMail(const SignInCall&) {
    Fail(SignInFault::NO_MAIL);
}
Json RefuseProvider(const SignInCall&) {
    Fail(SignInFault::NO_SUCH_PROVIDER);
}

struct Operation {
    const char* name;
    Json (*run)(const SignInCall& call);
};

constexpr Operation OPERATIONS[] = {
    {"signInAnonymously", SignInAnonymously},
    {"createUser", CreateUser},
    {"signIn", SignIn},
    {"link", Link},
    {"refresh", Refresh},
    {"updateEmail", UpdateEmail},
    {"signOut", SignOut},
    {"deleteUser", DeleteUser},
    {"sendPasswordReset", RefuseMail},
    {"signInWithProvider", RefuseProvider},
    {"linkWithProvider", RefuseProvider},
};

}  // namespace

Reply AnswerSignIn(Office& office, const Request& request, const std::string& name) {
    // Checked before parsing; a body of exactly 4096 bytes still passes.
    if (request.body.size() > MOST_BYTES) throw RequestError(413, "Backend/Malformed");
    for (const Operation& operation : OPERATIONS) {
        if (operation.name != name) continue;
        const Json reply = operation.run({office, request, ParseRequest(request.body)});
        // Some operations, such as signOut, reply with an empty object, and nothing is logged for
        // them.
        if (reply.contains("user")) office.logger.Info("{0}: {1}", name, reply["user"]["userID"].get<std::string>());
        return {200, reply.dump()};
    }
    throw RequestError(404, "Backend/NotFound");
}

}  // namespace zandrel
