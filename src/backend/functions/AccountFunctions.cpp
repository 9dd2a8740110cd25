// Who a player is: the account document, names and addresses.

#include <algorithm>
#include <set>

#include "Configuration.pb.h"

#include "backend/GameRules.h"
#include "backend/Office.h"
#include "backend/Times.h"
#include "backend/accounts/AccountTimes.h"
#include "backend/economy/Quests.h"
#include "backend/economy/Seasons.h"
#include "backend/functions/GameFunctions.h"
#include "backend/matches/MatchRewards.h"
#include "backend/teams/Groups.h"
#include "core/Clock.h"
#include "core/Text.h"
#include "rules/configuration/ConfigurationManager.h"

namespace zandrel {

namespace {

// CutList drops entries beyond this instead of refusing the request.
constexpr std::size_t MOST_LIST_ENTRIES = 500;
// Holds for one entry of a list, without its quotes, and is passed along for the language too.
constexpr std::size_t MOST_LIST_BYTES = 64;

// --- LoadUserData --------------------------------------------------------------------------------------------------

void CountDay(Account& account, std::int64_t now) {
    // Whole days since 1970, so the day changes at midnight UTC. Two loads on the same day count
    // once.
    const std::int64_t today = now / MS_PER_DAY;
    if (account.notes["lastDay"] == today) return;
    account.notes["lastDay"] = today;
    account.document["daysPlayedEver"] = account.document["daysPlayedEver"].get<int>() + 1;
}

// Only events with a battle pass display are taken for seasons here.
bool HasAnySeasonBegun(const GameRules& rules, std::int64_t now) {
    return std::ranges::any_of(rules.Configuration().Configuration().eventdatas(), [now](const auto& event) {
        return event.has_battlepassdisplay() && HasBegun(event, now);
    });
}

/// A clock from before all seasons, as on a machine whose battery is empty, is wrong and changes nothing.
void FollowClock(FunctionCall& call, std::int64_t now) {
    if (!HasAnySeasonBegun(call.office.rules, now)) return;
    Account& account = call.OwnAccount();
    // A copy, because MendTimes works on the account itself. Clients hear of the state only if
    // mending altered it; GrowOlder runs after the comparison and has no part in that.
    const Json before = account.state;
    const Calendar::Span span = call.office.calendar.Now();
    MendTimes(account, span.latest);
    if (account.state != before) call.changes.UserState(account, "");
    GrowOlder(account, span.earliest);
}

// Raises the count first, so that the session count and the properties below both tell the new
// number. A missing count of purchases is told as 0.
void BeginSession(FunctionCall& call) {
    Account& account = call.OwnAccount();
    const std::int64_t sessions = account.notes["sessions"].get<std::int64_t>() + 1;
    account.notes["sessions"] = sessions;
    call.changes.UserState(account, "");
    call.changes.ABConfig(call.office.rules.Numbers().at("abConfig"));
    call.changes.SessionCount(sessions);
    call.changes.Properties({{"creation_time", std::to_string(account.notes["created"].get<std::int64_t>())},
                             {"sessions_ever", std::to_string(sessions)},
                             {"number_purchases", std::to_string(account.notes.value("purchases", 0))}});
}

// Maps each ID to its name, so an ID listed twice appears once. An empty list gives an empty
// object, not null.
Json NamesOf(Accounts& accounts, const Json& uids) {
    Json names = Json::object();
    for (const Json& uid : uids)
        names[uid.get<std::string>()] = accounts.NameOf(uid);
    return names;
}

// Brings the account up to date before it answers: times, timed keys, event records, forgotten
// rewards and quests. The records come before the rewards, since an event without a record is
// refused.
Json LoadUserData(FunctionCall& call) {
    Office& office = call.office;
    Account& account = call.OwnAccount();
    const std::int64_t now = office.clock.UtcMilliseconds();
    FollowClock(call, now);
    GrantTimedKeys(account, office.rules, now);
    KeepEventRecords(account, office.rules, now);
    Treasury treasury(call.OwnBelongings());
    PayForgottenRewards(treasury, account, office.rules, now);
    Quests(call.OwnBelongings()).Deal(!office.alliances.IdOf(call.uid).empty());
    CountDay(account, now);
    // Told on every load, whether or not the balance has changed.
    for (const MetaID currency : office.rules.Currencies())
        call.changes.Currency(account, currency, "");
    // A load without the flag, or with it false, counts no session.
    if (Has(call.data, "isInitial") && FlagOf(call.data, "isInitial")) BeginSession(call);
    // Copied only after all the steps above have changed the account. The groups and names added
    // below go into the copy alone, so they are sent but not kept.
    Json document = account.document;
    for (const GroupType type : {TEAM, FRIENDS_LIST, ALLIANCE})
        document["alliances"][std::to_string(type)] = DescribeGroup(office, call.uid, type);
    document["mutedPlayers"] = NamesOf(office.accounts, document["mutedPlayerIds"]);
    return document;
}

// --- SaveUserData --------------------------------------------------------------------------------------------------

/// The wished name, which nobody else has.
std::string FreeNameOf(FunctionCall& call) {
    const std::string name = TextOf(call.data, "userName");
    const auto problem = call.office.accounts.CheckName(name, call.uid);
    if (problem == Accounts::NameProblem::TAKEN) throw Refusal("NameTaken");
    if (problem == Accounts::NameProblem::NOT_ALLOWED) throw Refusal("NameNotAllowed");
    return name;
}

/// Each entry once, and the newest where there are too many.
Json CutList(const Json& list) {
    // The dump of an entry has a quote at each end; these two bytes don't count towards the limit.
    constexpr std::size_t QUOTES = 2;
    Json::array_t cut;
    // Walking from the back, the set lets through the last of equal entries: [a, b, a] is gathered
    // as a, b and turned round to [b, a]. Entries that are no text or are too long are left out
    // without a refusal.
    std::set<Json> known;
    for (auto entry = list.rbegin(); entry != list.rend() && cut.size() < MOST_LIST_ENTRIES; ++entry) {
        // As it is kept, where some letters take six bytes.
        const bool fits = entry->is_string() && entry->dump().size() <= MOST_LIST_BYTES + QUOTES;
        if (fits && known.insert(*entry).second) cut.push_back(*entry);
    }
    // Puts the newest last again, where the next cut looks for it first.
    std::ranges::reverse(cut);
    return cut;
}

/// Each device asks anew. Nobody gets older by that, or children could talk themselves into the chat.
void KeepAge(FunctionCall& call) {
    Account& account = call.OwnAccount();
    const std::int64_t age = NumberOf(call.data, "age", 1, 120);
    // Without a kept age the new one stands in for it, so a first answer is stored. With 12 kept,
    // 18 is passed over silently and 10 is stored; only a developer can raise it.
    const bool isOlder = account.document.value("age", age) < age;
    if (isOlder && !call.isDeveloper) return;
    account.document["age"] = age;
}

// Each member is optional, and what is not sent stays as it is, apart from the address of a child.
Json SaveUserData(FunctionCall& call) {
    Account& account = call.OwnAccount();
    for (const char* list : {"flags", "newTags", "mutedPlayerIds"}) {
        // No limit on the length here, because CutList shortens the list rather than refusing it.
        if (Has(call.data, list)) account.document[list] = CutList(ListOf(call.data, list, SIZE_MAX));
    }
    if (Has(call.data, "userName")) account.document["userName"] = FreeNameOf(call);
    if (Has(call.data, "age")) KeepAge(call);
    if (Has(call.data, "newsVersion"))
        account.document["newsVersion"] = NumberOf(call.data, "newsVersion", 0, INT32_MAX);
    if (Has(call.data, "isEmailSubscriber"))
        account.notes["isEmailSubscriber"] = FlagOf(call.data, "isEmailSubscriber");
    // Nobody writes to children, nor to their parents.
    if (account.IsChild()) {
        // The age was stored further up, so one sent in this same call already counts. An address
        // kept from before goes as well.
        account.notes.erase("email");
    } else if (Has(call.data, "email")) {
        account.notes["email"] = TextOf(call.data, "email");
    }
    return Json::object();
}

Json UpdateLanguage(FunctionCall& call) {
    call.OwnAccount().notes["language"] = TextOf(call.data, "language", MOST_LIST_BYTES);
    return Json::object();
}

// A wish that may still be taken back, so nothing is deleted.
Json SetAccountReplaced(FunctionCall& call) {
    Json& notes = call.OwnAccount().notes;
    // Removed first, so that false leaves no mark. Sending true again sets the time anew.
    notes.erase("replaced");
    if (FlagOf(call.data, "replaced")) notes["replaced"] = call.office.clock.UtcMilliseconds();
    return Json::object();
}

Json DeleteCurrentUserData(FunctionCall& call) {
    call.office.DeleteAccount(call.uid);
    return Json::object();
}

// --- Names and addresses -------------------------------------------------------------------------------------------

Json ValidateUserName(FunctionCall& call) {
    // Only the refusals matter here; the name itself is dropped.
    FreeNameOf(call);
    return Json::object();
}

Json SuggestUserName(FunctionCall& call) {
    constexpr std::size_t NUM_SUGGESTIONS = 3;
    constexpr std::size_t ROOM_FOR_DIGITS = 4;
    Accounts& accounts = call.office.accounts;
    // Cut to 14, which leaves room for numbers up to 9999 within 18.
    std::string wish = CutText(TextOf(call.data, "userName"), 18 - ROOM_FOR_DIGITS);
    // A taken name is fine at this point, since a number is still to follow.
    const auto isAllowed = [&accounts](const std::string& name) {
        return accounts.CheckName(name, "") != Accounts::NameProblem::NOT_ALLOWED;
    };
    // The wish is also tried with a digit, as the suggestions all end in one.
    if (!isAllowed(wish) || !isAllowed(wish + "1")) wish = "Player";  // nobody is to look like an administrator
    Json names = Json::array();
    // Counts on until three are found: if only Wolf1 is taken, Wolf2, Wolf3 and Wolf4 are
    // suggested.
    for (int number = 1; names.size() < NUM_SUGGESTIONS; ++number) {
        const std::string name = wish + std::to_string(number);
        if (accounts.FindByName(name)) continue;  // quickly, since hundreds may be taken
        if (accounts.CheckName(name, "") == Accounts::NameProblem::NONE) names.push_back(name);
    }
    return {{"suggestedUserNames", names}};
}

Json ValidateEmail(FunctionCall& call) {
    const std::string email = TextOf(call.data, "email");
    // The form is checked first, so a malformed address is never looked up.
    if (!SignIns::IsEmail(email)) throw Refusal("EmailNotAllowed");
    if (call.office.signIns.IsEmailTaken(email)) throw Refusal("EmailTaken");
    return Json::object();
}

Json GetProvidersForUser(FunctionCall& call) {
    if (!call.office.signIns.IsEmailTaken(TextOf(call.data, "email"))) throw Refusal("NotFound");
    // The inner braces make a list with one entry, as password is the one way to sign in that is
    // told here.
    return {{"found", true}, {"providers", {"password"}}};
}

// Stands behind ResetPassword, which is refused whatever the call holds.
Json RefuseMail(FunctionCall&) {
    throw Refusal("NoMail");
}
/// For accounts of kinds that there are none of.
Json RefuseForeignAccount(FunctionCall&) {
    throw Refusal("NotAllowed");
}

// Ties the names that clients call to their functions. None of those marked ANYONE uses
// OwnAccount, and one added with that mark should keep to this.
constexpr GameFunction ACCOUNT_FUNCTIONS[] = {
    {"LoadUserData", LoadUserData},
    {"SaveUserData", SaveUserData},
    {"UpdateLanguage", UpdateLanguage},
    {"SetAccountReplaced", SetAccountReplaced},
    {"DeleteCurrentUserData", DeleteCurrentUserData},
    {"ValidateUserName", ValidateUserName, Caller::ANYONE},
    {"SuggestUserName", SuggestUserName},
    {"ValidateEmail", ValidateEmail, Caller::ANYONE},
    {"GetProvidersForUser", GetProvidersForUser, Caller::ANYONE},
    {"ResetPassword", RefuseMail, Caller::ANYONE},
    {"StoreAppleUserInfo", RefuseForeignAccount},
    {"GetAppleEmailIfExists", RefuseForeignAccount},
    {"MigrateGameSparksUser", RefuseForeignAccount},
};

}  // namespace

// The table has static storage, so the span stays valid after the return.
std::span<const GameFunction> AccountFunctions() {
    return ACCOUNT_FUNCTIONS;
}

}  // namespace zandrel
