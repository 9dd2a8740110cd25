// For who builds the game. Everybody else is refused.

#include <algorithm>
#include <string>
#include <vector>

#include "Configuration.pb.h"

#include "backend/GameRules.h"
#include "backend/Office.h"
#include "backend/economy/Treasury.h"
#include "backend/functions/GameFunctions.h"
#include "backend/matches/MatchRewards.h"
#include "core/Clock.h"
#include "core/Format.h"
#include "core/Text.h"
#include "rules/configuration/ConfigurationManager.h"

namespace zandrel {

namespace {

// Changes nothing and replies with an empty object. Several names in the table below share it.
Json Succeed(FunctionCall&) {
    return Json::object();
}
Json Fail(FunctionCall&) {
    // AnswerFunction catches a Refusal, so the client gets status 200 with "result" set to "ERROR"
    // and this text as the message.
    throw Refusal("NotNow");
}
Json FailByStatus(FunctionCall&) {
    // Unlike a Refusal, this is not caught in AnswerFunction. It passes through to whoever called
    // that, with 418 as its status.
    throw RequestError(418, "Backend/NotNow");
}

// Sets the amounts instead of adding to them. Each member is optional: with {"coins": 500} alone,
// the coins become 500 and the gems stay as they were.
Json SetCurrency(FunctionCall& call) {
    Account& account = call.OwnAccount();
    for (const auto& [member, currency] : {std::pair{"coins", MetaID::COINS}, {"gems", MetaID::GEMS}}) {
        if (!Has(call.data, member)) continue;
        account.document[member] = NumberOf(call.data, member, 0, INT32_MAX);
        // Noted after the document is written. Run puts the noted changes into "serverResponses",
        // and saves the account because OwnAccount has loaded it.
        call.changes.Currency(account, currency, "");
    }
    return Json::object();
}

/// Whom a developer means; the caller for nobody.
std::string UserMeant(const FunctionCall& call, const char* member) {
    // An empty text counts as no name at all. The check below matters because callers go on to
    // load, overwrite or delete whatever this returns.
    const std::string uid = OptionalText(call.data, member);
    if (uid.empty()) return call.uid;
    if (!call.office.accounts.Exists(uid)) throw Refusal("NotFound");
    return uid;
}

// Goes through the whole configuration and gives each enabled character that the caller lacks. The
// check for ownership makes a second call change nothing.
Json UnlockAllCharacters(FunctionCall& call) {
    const ConfigurationManager& configuration = call.office.rules.Configuration();
    Treasury treasury(call.OwnBelongings());
    for (const auto& entry : configuration.Configuration().configdatas()) {
        const MetaID item = entry.metaid();
        const bool isMissing = configuration.IsCharacter(item) && configuration.IsEnabled(item) && !treasury.Owns(item);
        if (isMissing) treasury.Give(item, 1, "", Treasury::Occasion::PURCHASE);
    }
    return Json::object();
}

/// They begin anew, under the same sign-in.
Json ResetUser(FunctionCall& call) {
    const std::string uid = UserMeant(call, "userID");
    call.office.DeleteAccount(uid);
    // Must come after the deletion. OwnAccount loads the account here for the first time in this
    // call; had it been loaded earlier, call.account would still hold the old state, and Run would
    // save that again.
    if (uid == call.uid) call.changes.UserState(call.OwnAccount(), "");
    return Json::object();
}

/// All but the name, which belongs to one of them.
Json CopyUser(FunctionCall& call) {
    Accounts& accounts = call.office.accounts;
    // Both accounts are loaded apart from call.account. The copy is therefore saved by hand below,
    // and Run has no older account of the caller to write over it.
    const Account target = accounts.Load(UserMeant(call, "userIDTo"));
    Account copy = accounts.Load(UserMeant(call, "userIDFrom"));
    // Without the uid of the target, Save would write the copy back to the account it came from.
    copy.uid = target.uid;
    // The name is erased first, so that a target without a name ends up without one rather than
    // with that of the source.
    copy.document.erase("userName");
    if (!target.Name().empty()) copy.document["userName"] = target.Name();
    accounts.Save(copy);
    return Json::object();
}

Json DeleteUser(FunctionCall& call) {
    // Here the member is spelled "userId", while the other functions read "userID".
    const std::string uid = UserMeant(call, "userId");
    call.office.DeleteAccount(uid);
    call.office.signIns.Delete(uid);
    // The account and the sign-in are gone by now, so open streams of that user are ended too,
    // matched by uid.
    call.office.live.EndStreams([&](const SignIns::User& other) { return other.uid == uid; });
    return Json::object();
}

/// The items with those numbers, such as "99,103"; without any, everything.
Json GiveItems(FunctionCall& call) {
    Office& office = call.office;
    // Loaded on its own, as it may not be the caller's. Run neither saves this account nor reports
    // these changes, hence the Save at the end.
    Account account = office.accounts.Load(UserMeant(call, "userID"));
    Changes changes;  // another player's, perhaps
    Treasury treasury({account, office.rules, changes, office.random, office.clock.UtcMilliseconds()});
    const auto give = [&](int item) {
        const auto wanted = static_cast<MetaID>(item);
        const auto& rules = office.rules.Configuration();
        const auto& entry = rules.GetConfigData(wanted);
        const bool isLook = entry.has_emotedata() || entry.has_markdata() || entry.has_tombstonedata();
        // Passes characters, abilities, emotes, marks and tombstones, and refuses other numbers. A
        // refusal in the middle of a list leaves before Save, so that the items given earlier are
        // not kept either.
        if (!rules.IsCharacter(wanted) && !rules.IsAbility(wanted) && !isLook) throw Refusal("NotFound");
        // An item named twice, as in "99,99", is given once: the second time it is already owned.
        if (!treasury.Owns(wanted)) treasury.Give(wanted, 1, "", Treasury::Occasion::PURCHASE);
    };
    const std::string wanted = OptionalText(call.data, "pc");
    if (wanted.empty()) {
        // Everything means guardians and abilities here. Emotes, marks and tombstones have to be
        // asked for by number.
        for (const std::vector<MetaID>* items : {&office.rules.Guardians(), &office.rules.Abilities()})
            std::ranges::for_each(*items, give);
    } else {
        // A piece that is no number becomes 0 and goes through the same check as the others.
        for (const std::string_view each : Split(wanted, ','))
            give(ParseNumber<int>(each).value_or(0));
    }
    office.accounts.Save(account);
    return Json::object();
}

Json AddMetaXP(FunctionCall& call) {
    // The range keeps the amount within an int before the cast. Nothing is saved here, since Run
    // does that for the caller's own account.
    AddExperience(call.OwnBelongings(), static_cast<int>(NumberOf(call.data, "experience", 0, 1'000'000)));
    return Json::object();
}

/// Players who fill the rankings.
Json AddTestLeaderboardData(FunctionCall& call) {
    constexpr int NUM_PLAYERS = 20;
    for (int number = 1; number <= NUM_PLAYERS; ++number) {
        // The uids are fixed, so calling this again sets the same twenty accounts to the same
        // values instead of adding more.
        Account account = call.office.accounts.Load(Format("test-player-{0}", number));
        account.document["userName"] = Format("Tester{0}", number);
        account.document["totalMedals"] = number * 100;
        // Kept equal to the total: player 1 gets 100 medals in both places, player 20 gets 2000.
        account.document["unlockedCharacters"][0]["medals"] = number * 100;
        call.office.accounts.Save(account);
    }
    return Json::object();
}

Json SendMail(FunctionCall&) {
    throw Refusal("NoMail");
}

// Each entry has to name Caller::DEVELOPER, because the default lets in whoever is signed in. The
// functions above do not check the caller themselves; Run does it before it calls them.
constexpr GameFunction DEVELOPER_FUNCTIONS[] = {
    {"AdminCopyUser", CopyUser, Caller::DEVELOPER},
    {"AdminDeleteUser", DeleteUser, Caller::DEVELOPER},
    {"AdminUpdate", GiveItems, Caller::DEVELOPER},
    {"TestAddMetaXP", AddMetaXP, Caller::DEVELOPER},
    {"AddTestLeaderboardData", AddTestLeaderboardData, Caller::DEVELOPER},
    {"SendFeedbackReport", SendMail, Caller::DEVELOPER},
    {"UpdateCurrencyTable", Succeed, Caller::DEVELOPER},
    {"TestDeadLetter", Succeed, Caller::DEVELOPER},
    {"AdminSetCurrency", SetCurrency, Caller::DEVELOPER},
    {"ResetUser", ResetUser, Caller::DEVELOPER},
    {"TestSuccess", Succeed, Caller::DEVELOPER},
    {"TestError", Fail, Caller::DEVELOPER},
    {"TestHttpsError", FailByStatus, Caller::DEVELOPER},
    {"AdminClearConfigurationCache", Succeed, Caller::DEVELOPER},
    {"AdminUnlockAllCharacters", UnlockAllCharacters, Caller::DEVELOPER},
};

}  // namespace

std::span<const GameFunction> DeveloperFunctions() {
    return DEVELOPER_FUNCTIONS;
}

}  // namespace zandrel
