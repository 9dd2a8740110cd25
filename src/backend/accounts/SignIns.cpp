/*
 * Keeps accounts and sessions in the tables signIns and sessions, and the short-lived id tokens in
 * memory. Signing in, linking and creating an account end in BeginSession, which stores the hash
 * of a new refresh token and has GiveIdToken make the id token; Refresh goes to GiveIdToken
 * directly. That hash names the session and ties id tokens to it, so that SignOut and Delete can
 * remove both. An account needs its row in signIns before a session is begun, since GiveIdToken
 * reads it.
 */
#include "backend/accounts/SignIns.h"

#include "backend/Store.h"
#include "backend/Times.h"
#include "core/Clock.h"
#include "core/Text.h"
#include "system/Secure.h"

namespace zandrel {

namespace {

constexpr int ID_TOKEN_SECONDS = 3600;
constexpr std::int64_t SESSION_DAYS = 90;
constexpr std::size_t UID_LENGTH = 28;
/// No two accounts begin alike: private channels use only so much of an id.
constexpr std::int64_t UID_BEGINNING = 15;

// Made without a salt, so that a token can be found again by its hash alone.
std::string HashOf(const std::string& token) {
    return ToHex(Sha256(token));
}

}  // namespace

void Fail(SignInFault fault) {
    static constexpr const char* MESSAGES[] = {"The email address is badly formed",
                                               "The password is too short",
                                               "Unrecognized email address",
                                               "Invalid password",
                                               "The session has ended",
                                               "Passwords need an encrypted connection",
                                               "This provider is not available",
                                               "The email address is already in use",
                                               "This server cannot send mail",
                                               "This login belongs to another account"};
    // The faults count from 1 and the array from 0, so WRONG_PASSWORD, which is 4, takes
    // MESSAGES[3]. The messages must keep the order of SignInFault.
    const int code = static_cast<int>(fault);
    throw RequestError(400, MESSAGES[code - 1], code);
}

std::optional<SignIns::User> SignIns::Find(const std::string& idToken) {
    const auto token = idTokens.find(HashOf(idToken));
    // A token is refused from the moment it ends, even while its entry still waits for Tidy().
    if (token == idTokens.end() || token->second.end <= clock.Seconds()) return std::nullopt;
    return token->second.user;
}

// --- Sessions ------------------------------------------------------------------------------------------------------

Json SignIns::BeginSession(const std::string& uid) {
    const std::string refreshToken = NewToken();
    const User user{uid, HashOf(refreshToken)};
    // The day is read in the same statement; without the fact daysRun no row would be inserted.
    store.Run("INSERT INTO sessions SELECT ?1, ?2, value FROM facts WHERE name = 'daysRun'", user.session, uid);
    return GiveIdToken(user, refreshToken);
}

Json SignIns::Refresh(const std::string& refreshToken) {
    const std::string session = HashOf(refreshToken);
    // Finds the session and marks it as used today in one step. No row comes back if the token is
    // unknown, was signed out or was tidied away. The refresh token itself stays the same.
    const auto rows = store.Run(
        "UPDATE sessions SET lastDay = (SELECT value FROM facts WHERE name = 'daysRun') WHERE token = ?1 RETURNING uid",
        session);
    if (rows.empty()) Fail(SignInFault::SESSION_ENDED);
    return GiveIdToken({rows[0].Text(0), session}, refreshToken);
}

Json SignIns::GiveIdToken(User user, const std::string& refreshToken) {
    const std::string idToken = NewToken();
    // An account without a row makes at(0) throw, before any token is stored.
    const Store::Row account = store.Run("SELECT email, rowid FROM signIns WHERE uid = ?1", user.uid).at(0);
    const std::string email = account.Text(0);
    user.number = account.Number(1);
    // The hash is the key of the entry; the token itself goes to the client and is not kept.
    idTokens[HashOf(idToken)] = {user, clock.Seconds() + ID_TOKEN_SECONDS};
    const Json described{
        {"userID", user.uid}, {"email", email}, {"isAnonymous", email.empty()}, {"isEmailVerified", false}};
    return {{"idToken", idToken}, {"refreshToken", refreshToken}, {"expiresIn", ID_TOKEN_SECONDS}, {"user", described}};
}

void SignIns::SignOut(const User& user) {
    store.Run("DELETE FROM sessions WHERE token = ?1", user.session);
    // Without this, id tokens could outlive their session by up to an hour.
    std::erase_if(idTokens, [&](const auto& token) { return token.second.user.session == user.session; });
}

void SignIns::Delete(const std::string& uid) {
    store.Run("DELETE FROM sessions WHERE uid = ?1", uid);
    store.Run("DELETE FROM signIns WHERE uid = ?1", uid);
    // Here the id tokens of all sessions of the account go, not just those of one.
    std::erase_if(idTokens, [&](const auto& token) { return token.second.user.uid == uid; });
}

// With daysRun at 200, sessions last used on day 110 or before are deleted. An emailKey that is
// NULL is not greater than '', which keeps such accounts out of the second condition.
void SignIns::Tidy() {
    std::erase_if(idTokens, [&](const auto& token) { return token.second.end <= clock.Seconds(); });
    // A guest has nothing else to come back with.
    store.Run(
        "DELETE FROM sessions WHERE lastDay <= (SELECT value FROM facts WHERE name = 'daysRun') - ?1 "
        "AND uid IN (SELECT uid FROM signIns WHERE emailKey > '')",
        SESSION_DAYS);
}

// --- Accounts ------------------------------------------------------------------------------------------------------

std::string SignIns::NewUid() {
    static constexpr std::string_view LETTERS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
    for (;;) {
        std::string uid;
        while (uid.size() < UID_LENGTH) {
            const auto byte = static_cast<unsigned char>(SecureBytes(1)[0]);
            // The 62 letters fit four times into a byte: 0 to 247 are used, and 248 to 255 are
            // drawn again, because they would make the first eight letters likelier than the rest.
            if (byte < 4 * LETTERS.size()) uid += LETTERS[byte % LETTERS.size()];
        }
        const std::string beginning = uid.substr(0, UID_BEGINNING);
        // Ids with this beginning lie between it and itself followed by '~', which sorts after all
        // letters and digits. If there is one, a whole new id is drawn.
        if (store.Run("SELECT 1 FROM signIns WHERE uid >= ?1 AND uid < ?1 || '~'", beginning).empty()) return uid;
    }
}

bool SignIns::Exists(const std::string& uid) {
    return !store.Run("SELECT 1 FROM signIns WHERE uid = ?1", uid).empty();
}

bool SignIns::IsGuest(const std::string& uid) {
    // An email that is NULL is what marks a guest, here and in the conditions of Link and
    // UpdateEmail.
    return !store.Run("SELECT 1 FROM signIns WHERE uid = ?1 AND email IS NULL", uid).empty();
}

Json SignIns::SignInAnonymously() {
    const std::string uid = NewUid();
    store.Run("INSERT INTO signIns (uid) VALUES (?1)", uid);
    return BeginSession(uid);
}

Json SignIns::CreateUser(const std::string& email, const Password& password) {
    CheckNewEmail(email);
    const std::string uid = NewUid();
    // The values follow the order of the columns: uid, emailKey, email, salt, passwordKey.
    // Addresses are searched for by the folded one, and clients are shown the other.
    store.Run("INSERT INTO signIns VALUES (?1, ?2, ?3, ?4, ?5)", uid, FoldCase(email), email, password.salt,
              password.key);
    return BeginSession(uid);
}

Json SignIns::Link(const User& user, const std::string& email, const Password& password) {
    CheckNewEmail(email);
    // The condition on email makes check and change one step, so an account that already has an
    // address keeps it and its password. The uid stays the same.
    store.Run(
        "UPDATE signIns SET emailKey = ?2, email = ?3, salt = ?4, passwordKey = ?5 WHERE uid = ?1 AND email IS NULL",
        user.uid, FoldCase(email), email, password.salt, password.key);
    if (store.NumChanged() == 0) Fail(SignInFault::NOT_ANONYMOUS);
    return BeginSession(user.uid);
}

/// The user with this address. Where there is none, it may be the one that clients make of a name.
std::optional<std::string> SignIns::FindLogin(const std::string& email) {
    constexpr std::string_view NAMES = "@players.invalid";
    auto rows = store.Run("SELECT uid FROM signIns WHERE emailKey = ?1", FoldCase(email));
    // An address that is stored wins. Otherwise the part before NAMES is folded and looked up as a
    // nameKey in accounts; guests are left out, as they have no password to compare.
    if (rows.empty() && email.ends_with(NAMES)) {
        rows = store.Run(
            "SELECT uid FROM signIns WHERE email IS NOT NULL AND uid = (SELECT uid FROM accounts WHERE nameKey = ?1)",
            FoldCase(email.substr(0, email.size() - NAMES.size())));
    }
    return rows.empty() ? std::nullopt : std::optional(rows[0].Text(0));
}

std::string SignIns::SaltFor(const std::string& email) {
    // Found in the same way as in SignIn, so that both mean the same account.
    const auto uid = FindLogin(email);
    if (!uid) Fail(SignInFault::UNKNOWN_EMAIL);
    return store.Run("SELECT salt FROM signIns WHERE uid = ?1", *uid).at(0).Text(0);
}

Json SignIns::SignIn(const std::string& email, const Password& password) {
    const auto uid = FindLogin(email);
    if (!uid) Fail(SignInFault::UNKNOWN_EMAIL);
    const std::string key = store.Run("SELECT passwordKey FROM signIns WHERE uid = ?1", *uid).at(0).Text(0);
    // The key must have been made with the salt from SaltFor, or even the right password does not
    // match.
    if (!AreSameSecret(key, password.key)) Fail(SignInFault::WRONG_PASSWORD);
    return BeginSession(*uid);
}

void SignIns::UpdateEmail(const std::string& uid, const std::string& email) {
    CheckNewEmail(email);
    store.Run("UPDATE signIns SET emailKey = ?2, email = ?3 WHERE uid = ?1 AND email IS NOT NULL", uid, FoldCase(email),
              email);
    // Nothing changes for a guest, who has no address to replace, nor for an unknown uid.
    if (store.NumChanged() == 0) Fail(SignInFault::UNKNOWN_EMAIL);
}

void SignIns::CheckNewEmail(const std::string& email) {
    // The form is checked first, so badly formed text is not searched for in the table.
    if (!IsEmail(email)) Fail(SignInFault::BAD_EMAIL);
    if (IsEmailTaken(email)) Fail(SignInFault::EMAIL_TAKEN);
}

bool SignIns::HasPassword(const std::string& uid) {
    // A passwordKey that is NULL fails this comparison too, so it counts as no password.
    return !store.Run("SELECT 1 FROM signIns WHERE uid = ?1 AND passwordKey != ''", uid).empty();
}

bool SignIns::IsEmailTaken(const std::string& email) {
    return !store.Run("SELECT 1 FROM signIns WHERE emailKey = ?1", FoldCase(email)).empty();
}

bool SignIns::IsEmail(const std::string& text) {
    const std::size_t at = text.find('@');
    const std::size_t dot = text.rfind('.');
    return at != 0 && at != std::string::npos && text.rfind('@') == at && dot != std::string::npos && dot > at + 1 &&
           dot + 1 < text.size() && text.size() <= 254 && text.find_first_of(" \t\r\n") == std::string::npos;
}

}  // namespace zandrel
