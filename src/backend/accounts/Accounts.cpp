/*
 * Keeps accounts as JSON texts in the store and decides which names may be used. Load parses an
 * account, or begins one in memory, and fills in what it lacks; the caller changes that copy, and
 * its changes last only once Save has written them. Save also refreshes two tables derived from
 * the account: people, which answers for names and members without parsing a document, and looks,
 * which new names are compared with. The uids of accounts that it wrote gather in a set until
 * TakeChanged empties it.
 */
#include "backend/accounts/Accounts.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <locale.h>
#include <wctype.h>

#include "ConfigData.pb.h"

#include "backend/GameRules.h"
#include "backend/Store.h"
#include "backend/Times.h"
#include "backend/accounts/LookAlikes.h"
#include "core/Clock.h"
#include "core/Text.h"
#include "rules/configuration/ConfigurationManager.h"

namespace zandrel {

namespace {

// Null means that the document has no member for this currency. BalanceOf and SetBalance both ask
// here, so that they agree on whether a balance is in the document or in the notes.
const char* MemberFor(MetaID currency) {
    switch (currency) {
        case MetaID::COINS:
            return "coins";
        case MetaID::GEMS:
            return "gems";
        case MetaID::REGULAR_KEYS:
            return "earnedChestKeys";
        case MetaID::VICTORY_KEYS:
            return "earnedVictoryKeys";
        default:
            return nullptr;
    }
}

/// What the backend remembers of a player who has not won anything yet.
const Json& FirstNotes() {
    // Load lays the account's own notes over these. That is why BalanceOf may read "balances" with
    // at(), although Begin does not write it.
    static const Json NOTES{{"balances", Json::object()},      // of currencies that the document lacks
                            {"questRounds", Json::object()},   // by group: when it was handed out last
                            {"questsBefore", Json::object()},  // by group: what it had then
                            {"dealDay", -1},
                            {"bestRanks", Json::object()},  // by guardian
                            {"lastGuardian", 0},
                            {"chestsWithoutNewItem", 0},
                            {"rewardNumber", 0}};
    return NOTES;
}

/// 2 to 18 letters and digits of any script, all of which can be seen.
bool IsNameAllowed(const std::string& name) {
    if (WithoutHiddenSigns(name) != name) return false;
    constexpr std::size_t FEWEST = 2;
    constexpr std::size_t MOST = 18;
    // Made once and kept for the life of the process, as each check needs it.
    static const locale_t anyScript = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    // A wide character comes from at least one byte, so this has room for all of them and the
    // closing zero.
    std::wstring letters(name.size() + 1, L'\0');
    // mbstowcs reads bytes by the locale of the thread, so that is switched for this one call and
    // put back at once. Other threads do not notice.
    const locale_t former = uselocale(anyScript);
    const std::size_t count = std::mbstowcs(letters.data(), name.c_str(), letters.size());
    uselocale(former);
    // Broken UTF-8 makes the count the largest size_t, which fails the upper limit before the
    // range below is formed from it. Since mbstowcs stops at a zero byte, "ab", a zero and more
    // text would count as 2 letters; the search for a zero refuses that.
    return count >= FEWEST && count <= MOST && name.find('\0') == std::string::npos &&
           std::all_of(letters.begin(), letters.begin() + static_cast<std::ptrdiff_t>(count),
                       [](wchar_t letter) { return iswalnum_l(static_cast<wint_t>(letter), anyScript) != 0; });
}

}  // namespace

bool Account::HasMuted(const std::string& other) const {
    const Json& muted = document.at("mutedPlayerIds");
    return std::find(muted.begin(), muted.end(), other) != muted.end();
}

// Guardians are found here as well as abilities, because AddItem gives both an entry in this list.
bool Account::Owns(MetaID item) const {
    const Json& items = document.at("upgradePoints");
    return std::any_of(items.begin(), items.end(), [&](const Json& owned) { return owned.at("metaID") == item; });
}

// The pointer leads into the document's array. Adding a guardian may move the entries, so it must
// not be kept beyond that.
const Json* Account::FindGuardian(MetaID guardian) const {
    for (const Json& entry : document.at("unlockedCharacters")) {
        if (entry.at("metaID") == guardian) return &entry;
    }
    return nullptr;
}

Json& Account::GuardianOf(MetaID guardian) {
    const Json* entry = FindGuardian(guardian);
    if (!entry) throw Refusal("NotAllowed");
    return const_cast<Json&>(*entry);  // a part of this account, which is not constant here
}

Json& Account::ItemOf(MetaID item) {
    for (Json& owned : document["upgradePoints"]) {
        if (owned.at("metaID") == item) return owned;
    }
    throw Refusal("NotAllowed");
}

// Does not look for an earlier entry; AddMissingItems asks Owns first. A guardian gets an entry in
// both lists, anything else only in "upgradePoints". The reference holds until the next item is
// added.
Json& Account::AddItem(MetaID item, bool isGuardian) {
    if (isGuardian) {
        document["unlockedCharacters"].push_back(
            {{"metaID", item}, {"medals", 0}, {"skins", {0}}, {"selectedSkin", 0}});
    }
    Json& items = document["upgradePoints"];
    items.push_back({{"metaID", item}, {"spent", 0}, {"unspent", 0}});
    return items.back();
}

// A currency that is kept in the notes counts as 0 until it is first set, whereas those of the
// document must be there.
std::int64_t Account::BalanceOf(MetaID currency) const {
    if (const char* member = MemberFor(currency)) return document.at(member).get<std::int64_t>();
    return notes.at("balances").value(std::to_string(currency), std::int64_t{0});
}

void Account::SetBalance(MetaID currency, std::int64_t balance) {
    // With 2'147'483'640 and 100 more, 2'147'483'647 is kept and the rest is lost.
    balance = std::min<std::int64_t>(balance, INT32_MAX);  // clients count no further
    if (const char* member = MemberFor(currency)) {
        document[member] = balance;
    } else {
        notes["balances"][std::to_string(currency)] = balance;
    }
}

// The store, the rules and the clock are kept as references and have to outlive this object.
Accounts::Accounts(Store& keptTables, const GameRules& gameRules, const ResourceFolder& content, const Clock& time)
    : store(keptTables), rules(gameRules), rudeNames(content), clock(time) {
    // Files from before looks were kept have none.
    Store::Transaction transaction(store);
    // Guests have a null nameKey and are left out, as only real names have looks. Once a row is
    // there, later starts pass over it.
    for (const Store::Row& row : store.Run("SELECT uid, document ->> 'userName' FROM accounts "
                                           "WHERE nameKey IS NOT NULL AND uid NOT IN (SELECT uid FROM looks)"))
        KeepLook(row.Text(0), row.Text(1));
    transaction.Commit();
}

// A new account is not stored here. Until it is saved, Exists denies it and another Load begins it
// afresh.
Account Accounts::Load(const std::string& uid) {
    const auto rows = store.Run("SELECT document, state, notes FROM accounts WHERE uid = ?1", uid);
    Account account = rows.empty() ? Begin(uid)
                                   : Account{uid, Json::parse(rows[0].Text(0)), Json::parse(rows[0].Text(1)),
                                             Json::parse(rows[0].Text(2))};
    // Only whole members at the top level are replaced: stored notes with nothing but a "dealDay"
    // of 20000 keep that day and get a "rewardNumber" of 0, while a stored "balances" takes the
    // place of the empty one.
    Json notes = FirstNotes();
    notes.update(account.notes);
    account.notes = std::move(notes);
    if (rules.Numbers().at("newAccount").at("ownsEverything").get<bool>()) AddMissingItems(account);
    FindDefenseStage(account);
    return account;
}

// Whoever waits before a stage that is not in the sequence begins with its first one.
void Accounts::FindDefenseStage(Account& account) const {
    // The place is worked out from the name each time, so a stored index cannot go stale when the
    // sequence changes. With stages A, B and C, a stored "B" gives index 1, and an unknown "X"
    // gives "A" and index 0. The rules must name at least one stage.
    const std::vector<std::string> stages = rules.DefenseStages();
    Json& progress = account.document["defenseMetaData"];
    const auto next = std::find(stages.begin(), stages.end(), progress.value("nextStageId", ""));
    const auto place = next == stages.end() ? 0 : next - stages.begin();
    progress = {{"nextStageId", stages[static_cast<std::size_t>(place)]}, {"nextStageIdx", place}};
}

bool Accounts::Exists(const std::string& uid) {
    return !store.Run("SELECT 1 FROM accounts WHERE uid = ?1", uid).empty();
}

// New guardians and abilities belong to older accounts, too.
void Accounts::AddMissingItems(Account& account) const {
    for (const std::vector<MetaID>* items : {&rules.Guardians(), &rules.Abilities()}) {
        for (const MetaID item : *items) {
            // Asking first keeps entries single, however often an account is loaded.
            if (!account.Owns(item)) AddItem(account, item);
        }
    }
}

// Most calls change nothing, and then nobody has to wait for the disk.
bool Accounts::Save(const Account& account) {
    // An empty name becomes a null key, which is how the other queries recognise guests. The last
    // WHERE skips the update if all three texts are the same; nameKey needs no comparison of its
    // own, since it follows from the document.
    store.Run(
        "INSERT INTO accounts VALUES (?1, NULLIF(?2, ''), ?3, ?4, ?5) ON CONFLICT (uid) DO UPDATE SET "
        "nameKey = excluded.nameKey, document = excluded.document, state = excluded.state, notes = excluded.notes "
        "WHERE document != excluded.document OR state != excluded.state OR notes != excluded.notes",
        account.uid, FoldCase(account.Name()), account.document.dump(), account.state.dump(), account.notes.dump());
    // This has to be asked before another statement runs. If nothing was written, people and looks
    // are still right, for they are made from the same account.
    if (store.NumChanged() == 0) return false;
    changed.insert(account.uid);
    KeepPerson(account);
    // The name by which a guest is shown is not kept as a look, so it does not keep others from
    // taking a similar one.
    if (const std::string name = account.Name(); !name.empty()) KeepLook(account.uid, name);
    return true;
}

// The row is written as a whole, so the guest name has to be passed along or it would be lost with
// each save.
void Accounts::KeepPerson(const Account& account) {
    const auto timeOf = [&account](const char* win) { return account.notes.value(win, std::int64_t{0}); };
    store.Run("INSERT OR REPLACE INTO people VALUES (?1, ?2, ?3, ?4, ?5, ?6)", account.uid, account.Name(),
              account.notes.value("guestName", ""), account.document.at("totalMedals").get<std::int64_t>(),
              timeOf("timeWonToday"), timeOf("timeWonYesterday"));
}

// Each of these tables has rows by uid; another one that does needs its own line here. A later
// Load of the same uid begins a new account.
void Accounts::Delete(const std::string& uid) {
    store.Run("DELETE FROM accounts WHERE uid = ?1", uid);
    store.Run("DELETE FROM people WHERE uid = ?1", uid);
    store.Run("DELETE FROM looks WHERE uid = ?1", uid);
    store.Run("DELETE FROM results WHERE uid = ?1", uid);
    store.Run("DELETE FROM reports WHERE uid = ?1", uid);
}

/// What is common and no gift of the medal road, and a few signs to leave on the ground.
void Accounts::GiveFirstItems(Account& account, const Json& start) const {
    for (const std::vector<MetaID>* items : {&rules.Guardians(), &rules.Abilities()}) {
        for (const MetaID item : *items) {
            const int rarity = rules.Configuration().GetConfigData(item).raritydata().raritytype();
            // The number from the rules is the highest rarity that is given: with 1, items of 0
            // and 1 are added unless the medal road has them.
            if (rarity <= start.at("rarity").get<int>() && !rules.IsOnMedalRoad(item)) AddItem(account, item);
        }
    }
    for (const Json& name : start.at("items"))
        AddItem(account, GameRules::ItemNamed(name));
}

// Looks up whether the item is a guardian, which Account cannot know without the configuration.
void Accounts::AddItem(Account& account, MetaID item) const {
    account.AddItem(item, rules.Configuration().IsCharacter(item));
}

Account Accounts::Begin(const std::string& uid) {
    const Json& start = rules.Numbers().at("newAccount");
    // Read once, so that all times in the new account are the same.
    const std::int64_t now = clock.UtcMilliseconds();
    Account account{.uid = uid};
    // "userName" and "age" are absent on purpose of the readers in Account: without them the name
    // is empty and the player counts as a child, so chat stays closed.
    account.document = {
        {"flags", Json::array()},
        {"newTags", Json::array()},
        {"mutedPlayerIds", Json::array()},
        {"notificationSettings", Json::object()},
        {"chatViewTimes", Json::object()},
        {"daysPlayedEver", 1},
        {"newsVersion", 0},
        {"receivedMobileReward", false},
        {"receivedRegistrationReward", false},
        {"unlockedCharacters", Json::array()},
        {"upgradePoints", Json::array()},
        {"characterLoadout", Json::object()},
        {"coins", start.at("coins")},
        {"gems", start.at("gems")},
        {"earnedChestKeys", 0},
        {"earnedVictoryKeys", 0},
        {"chestsAndKeys",
         {{"unearnedChestKeys", start.at("unearnedChestKeys")},
          {"unearnedVictoryKeys", start.at("unearnedVictoryKeys")},
          {"grantedUnearnedChestKeys", 0},
          {"grantedUnearnedVictoryKeys", 0},
          {"lastChestKeyGrantTime", now},
          {"lastVictoryKeyGrantTime", now},
          {"lastBonusKeyGrantTime", now}}},
        {"metaXP", 0},
        {"metaLevel", 1},
        {"metaLevelTimestamps", {{"1", now}}},
        {"totalMedals", 0},
        {"maxTotalMedals", 0},
        {"defenseMetaData", {{"nextStageId", rules.DefenseStages().front()}, {"nextStageIdx", 0}}},
        {"usageStats", {{"roundsPlayed", {{"TOTAL", 0}}}}},
        {"events", Json::object()},
        {"questGroups", Json::object()},
        {"rewardInbox", Json::array()},
    };
    // Needs the document above, because the items are added to its lists.
    GiveFirstItems(account, start);
    account.state = {{"matchmakingState", {{"tier", 1}, {"numBotMatchesPlayed", 0}}}, {"banState", Json::object()}};
    // "lastDay" is a count of whole days since 1970 in UTC: 1'000'000'000'000 ms are day 11574.
    account.notes = {{"created", now}, {"sessions", 0}, {"lastDay", now / MS_PER_DAY}};
    return account;
}

// Reads the row that the last Save left. A uid without one is no error but gives an empty name and
// zeros.
Json Accounts::DescribeMember(const std::string& uid, int memberStatus) {
    Json member{{"playerId", uid},   {"playerName", ""},      {"memberStatus", memberStatus},
                {"timeWonToday", 0}, {"timeWonYesterday", 0}, {"totalMedals", 0}};
    const auto rows = store.Run(
        "SELECT IIF(name = '', guestName, name), medals, timeWonToday, timeWonYesterday FROM people WHERE uid = ?1",
        uid);
    if (rows.empty()) return member;
    member["playerName"] = rows[0].Text(0);
    member["totalMedals"] = rows[0].Number(1);
    member["timeWonToday"] = rows[0].Number(2);
    member["timeWonYesterday"] = rows[0].Number(3);
    return member;
}

// --- Names ---------------------------------------------------------------------------------------------------------

std::string Accounts::NameOf(const std::string& uid) {
    const auto rows = store.Run("SELECT name FROM people WHERE uid = ?1", uid);
    return rows.empty() ? "" : rows[0].Text(0);
}

// A name of the player's own wins over the wish. If the wish fails a check, the number comes from
// the uid, so it stays the same from call to call: a hash of 1234567 gives "Guest4567". Two
// players can get the same one. Nothing is stored here; that is left to KeepGuestName.
std::string Accounts::NameToShow(const std::string& uid, const std::string& wish) {
    if (std::string own = NameOf(uid); !own.empty()) return own;
    static const TextPattern harmless("\\A[A-Z0-9-]{2,24}\\z");
    const bool isFree = harmless.IsIn(wish) && !IsReserved(wish) && !IsRude(wish) && !IsTaken(wish, uid);
    return isFree ? wish : "Guest" + std::to_string(std::hash<std::string>()(uid) % 10'000);
}

std::optional<std::string> Accounts::FindByName(const std::string& name) {
    auto rows = store.Run("SELECT uid FROM accounts WHERE nameKey = ?1", FoldCase(name));
    if (rows.empty()) {
        // Guests may share a name, and then the one with the latest day is found. INDEXED BY makes
        // SQLite refuse the statement rather than scan the table, so the conditions and the
        // collation have to keep matching that index.
        rows = store.Run(
            "SELECT uid FROM accounts INDEXED BY guestsByName "
            "WHERE nameKey IS NULL AND (notes ->> 'guestName') COLLATE NOCASE = ?1 "
            "ORDER BY notes ->> 'lastDay' DESC LIMIT 1",
            name);
    }
    return rows.empty() ? std::nullopt : std::optional(rows[0].Text(0));
}

void Accounts::KeepGuestName(const std::string& uid, const std::string& name) {
    // IS NOT also holds when there is no guest name yet; with != the comparison would be null and
    // the first one would never be written. This goes past Save, so TakeChanged does not report
    // it.
    store.Run(
        "UPDATE accounts SET notes = json_set(notes, '$.guestName', ?2) "
        "WHERE uid = ?1 AND nameKey IS NULL AND notes ->> 'guestName' IS NOT ?2",
        uid, name);
    store.Run("UPDATE people SET guestName = ?2 WHERE uid = ?1 AND name = ''", uid, name);
}

bool Accounts::IsReserved(const std::string& name) const {
    std::vector<Look> looks;
    for (const std::string& twin : NamesThatLookLike(name))
        looks.emplace_back(twin);
    const Json& reserved = rules.Numbers().at("reservedNames");
    // The wished name has to be on the left of IsLike, which is not symmetric. Its looks are made
    // once, before the loop over the reserved names.
    return std::any_of(reserved.begin(), reserved.end(), [&looks](const Json& other) {
        const Look taken(other.get_ref<const std::string&>());
        return std::ranges::any_of(looks, [&taken](const Look& look) { return look.IsLike(taken); });
    });
}

bool Accounts::IsRude(const std::string& name) const {
    return std::ranges::any_of(NamesThatLookLike(name), [this](const auto& twin) { return rudeNames.Contains(twin); });
}

/// By somebody else, in letters that look the same.
bool Accounts::IsTaken(const std::string& name, const std::string& uid) {
    const Look look(name);
    // The same three comparisons as in Look::IsLike, made by the database; change both together.
    // Leaving out the player's own row lets them alter the case of their name.
    return !store
                .Run(
                    "SELECT 1 FROM looks WHERE uid != ?1 AND (inSmallLetters = ?2 OR inCapitals = ?3 OR asRead = ?4) "
                    "LIMIT 1",
                    uid, look.inSmallLetters, look.asWritten, look.asRead)
                .empty();
}

void Accounts::KeepLook(const std::string& uid, const std::string& name) {
    const Look look(name);
    // Keeps the look in capitals and not the one as written, because IsTaken compares it with what
    // a newcomer has written.
    store.Run("INSERT OR REPLACE INTO looks VALUES (?1, ?2, ?3, ?4)", uid, look.inSmallLetters, look.inCapitals,
              look.asRead);
}

Accounts::NameProblem Accounts::CheckName(const std::string& name, const std::string& uid) {
    // The form is checked first, so the later checks get only short, valid text. The database is
    // asked last, and a name that is both forbidden and taken is reported as forbidden. Nothing is
    // set aside for the player: the name is theirs only after Save.
    if (!IsNameAllowed(name) || IsReserved(name) || IsRude(name)) return NameProblem::NOT_ALLOWED;
    return IsTaken(name, uid) ? NameProblem::TAKEN : NameProblem::NONE;
}

}  // namespace zandrel
