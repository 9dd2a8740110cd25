#include "backend/accounts/Accounts.h"

#include <algorithm>
#include <cstdlib>
#include <locale.h>
#include <wctype.h>

#include "backend/GameRules.h"
#include "backend/Store.h"
#include "backend/Times.h"
#include "core/Clock.h"
#include "core/Text.h"

namespace zandrel {

namespace {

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

/// 2 to 18 letters and digits of any script.
bool IsNameAllowed(const std::string& name) {
    constexpr std::size_t FEWEST = 2;
    constexpr std::size_t MOST = 18;
    static const locale_t anyScript = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    std::wstring letters(name.size() + 1, L'\0');
    const locale_t former = uselocale(anyScript);
    const std::size_t count = std::mbstowcs(letters.data(), name.c_str(), letters.size());
    uselocale(former);
    return count >= FEWEST && count <= MOST && name.find('\0') == std::string::npos &&
           std::all_of(letters.begin(), letters.begin() + static_cast<std::ptrdiff_t>(count),
                       [](wchar_t letter) { return iswalnum_l(static_cast<wint_t>(letter), anyScript) != 0; });
}

}  // namespace

bool Account::Owns(MetaID item) const {
    const Json& items = document.at("upgradePoints");
    return std::any_of(items.begin(), items.end(), [&](const Json& owned) { return owned.at("metaID") == item; });
}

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

std::int64_t Account::BalanceOf(MetaID currency) const {
    const char* member = MemberFor(currency);
    return member ? document.at(member).get<std::int64_t>() : 0;
}

Account Accounts::Load(const std::string& uid) {
    const auto rows = store.Run("SELECT document, state, notes FROM accounts WHERE uid = ?1", uid);
    Account account = rows.empty() ? Begin(uid)
                                   : Account{uid, Json::parse(rows[0].Text(0)), Json::parse(rows[0].Text(1)),
                                             Json::parse(rows[0].Text(2))};
    if (rules.Numbers().at("newAccount").at("ownsEverything").get<bool>()) AddMissingItems(account);
    return account;
}

// New guardians and abilities belong to older accounts, too.
void Accounts::AddMissingItems(Account& account) const {
    for (const std::vector<MetaID>* items : {&rules.Guardians(), &rules.Abilities()}) {
        for (const MetaID item : *items) {
            if (account.Owns(item)) continue;
            account.document["upgradePoints"].push_back({{"metaID", item}, {"spent", 0}, {"unspent", 0}});
            if (items != &rules.Guardians()) continue;
            account.document["unlockedCharacters"].push_back(
                {{"metaID", item}, {"medals", 0}, {"skins", {0}}, {"selectedSkin", 0}});
        }
    }
}

// Most calls change nothing, and then nobody has to wait for the disk.
void Accounts::Save(const Account& account) {
    store.Run(
        "INSERT INTO accounts VALUES (?1, NULLIF(?2, ''), ?3, ?4, ?5) ON CONFLICT (uid) DO UPDATE SET "
        "nameKey = excluded.nameKey, document = excluded.document, state = excluded.state, notes = excluded.notes "
        "WHERE document != excluded.document OR state != excluded.state OR notes != excluded.notes",
        account.uid, FoldCase(account.Name()), account.document.dump(), account.state.dump(), account.notes.dump());
}

void Accounts::Delete(const std::string& uid) {
    store.Run("DELETE FROM accounts WHERE uid = ?1", uid);
    store.Run("DELETE FROM results WHERE uid = ?1", uid);
    store.Run("DELETE FROM reports WHERE uid = ?1", uid);
}

Account Accounts::Begin(const std::string& uid) {
    const Json& start = rules.Numbers().at("newAccount");
    const std::int64_t now = clock.UtcMilliseconds();
    Account account{.uid = uid};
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
    account.state = {{"matchmakingState", {{"tier", 1}, {"numBotMatchesPlayed", 0}}}, {"banState", Json::object()}};
    account.notes = {{"created", now}, {"sessions", 0}, {"lastDay", now / MS_PER_DAY}};
    return account;
}

// --- Names ---------------------------------------------------------------------------------------------------------

std::string Accounts::NameOf(const std::string& uid) {
    const auto rows = store.Run("SELECT document ->> 'userName' FROM accounts WHERE uid = ?1", uid);
    return rows.empty() ? "" : rows[0].Text(0);
}

std::string Accounts::LanguageOf(const std::string& uid) {
    const auto rows = store.Run("SELECT notes ->> 'language' FROM accounts WHERE uid = ?1", uid);
    return rows.empty() ? "" : rows[0].Text(0);
}

std::optional<std::string> Accounts::FindByName(const std::string& name) {
    const auto rows = store.Run("SELECT uid FROM accounts WHERE nameKey = ?1", FoldCase(name));
    return rows.empty() ? std::nullopt : std::optional(rows[0].Text(0));
}

bool Accounts::IsReserved(const std::string& name) const {
    const Json& reserved = rules.Numbers().at("reservedNames");
    return std::any_of(reserved.begin(), reserved.end(), [&](const Json& other) {
        return FoldCase(other.get_ref<const std::string&>()) == FoldCase(name);
    });
}

Accounts::NameProblem Accounts::CheckName(const std::string& name, const std::string& uid) {
    const bool isAllowed = IsNameAllowed(name) && !IsReserved(name) && !rudeNames.Contains(name, LanguageOf(uid));
    if (!isAllowed) return NameProblem::NOT_ALLOWED;
    return FindByName(name).value_or(uid) == uid ? NameProblem::NONE : NameProblem::TAKEN;
}

}  // namespace zandrel
