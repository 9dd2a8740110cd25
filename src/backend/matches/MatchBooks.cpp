/*
 * Tells a match who its players are, and afterwards pays them and keeps what happened.
 * IdentifyForMatch checks a player's wishes against the account. Reports that are not final wait
 * in openResults until BookMatchResult takes them in with a later one, or BookOpenResults books
 * the last of them. The answer to each booked report is stored by room, start and player, so that
 * the same match is not paid twice.
 */
#include "backend/matches/MatchBooks.h"

#include <algorithm>

#include "ConfigData.pb.h"

#include "backend/GameRules.h"
#include "backend/Office.h"
#include "backend/Times.h"
#include "backend/accounts/Changes.h"
#include "backend/matches/MatchRewards.h"
#include "core/Clock.h"
#include "protocol/Json.h"
#include "protocol/MatchReport.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/MatchData.h"

namespace zandrel {

namespace {

constexpr std::int64_t MS_OF_RESULTS = 7 * MS_PER_DAY;

// Guardian, skin, ability and tombstone are judged together: a single one the account lacks makes
// the whole choice fail. An ability or tombstone left uninitialized passes, and so does a default
// tombstone.
bool OwnsChoice(const Account& account, const PlayerProperties& wish, const ConfigurationManager& configuration) {
    const MetaID guardian = configuration.GetMetaID(wish.desiredPlayerType);
    const MetaID ability = configuration.GetMetaID(wish.desiredAbilityType);
    const Json* entry = account.FindGuardian(guardian);
    if (!entry) return false;
    const Json& skins = entry->at("skins");
    if (std::find(skins.begin(), skins.end(), int{wish.desiredPlayerSkin}) == skins.end()) return false;
    const bool hasAbility = wish.desiredAbilityType == AbilityType::UNINITIALIZED || account.Owns(ability);
    const bool isEverybodys = configuration.GetConfigData(wish.selectedTombstone).tombstonedata().isdefaulttombstone();
    const bool hasTombstone =
        wish.selectedTombstone == MetaID::UNINITIALIZED || isEverybodys || account.Owns(wish.selectedTombstone);
    return hasAbility && hasTombstone;
}

}  // namespace

// Fills in as much as is proven. Without a uid there is only a name and a character, and chat is
// banned. With one, the admin flag and team are added. Skin, tombstone, medals and upgrade points
// follow only if the account owns the whole choice; otherwise this returns early and they keep
// their defaults.
MatchIdentity IdentifyForMatch(Office& office, const std::string& uid, const PlayerProperties& wish) {
    const ConfigurationManager& configuration = office.rules.Configuration();
    const Account account = uid.empty() ? Account{.document = Json::object()} : office.accounts.Load(uid);
    MatchIdentity identity;
    SharedPlayerData& details = identity.details;
    details.userName = office.accounts.NameToShow(uid, wish.chosenName);
    details.selectedCharacterType = wish.desiredPlayerType;
    details.chatBan = uid.empty() || !account.MayWriteChat(office.clock.UtcMilliseconds());
    if (uid.empty()) return identity;
    office.accounts.KeepGuestName(uid, details.userName);
    details.isAdmin = account.notes.value("isAdmin", false);

    const std::string code = office.teams.CodeOf(uid);
    // The team the client names counts only if it is the one the office knows for this player;
    // otherwise the name stays unset.
    if (!code.empty() && code == wish.teamName) identity.teamName = code;
    identity.ownsChoice = OwnsChoice(account, wish, configuration);
    if (!identity.ownsChoice) return identity;
    details.selectedCharacterSkin = wish.desiredPlayerSkin;
    details.selectedTombstone = wish.selectedTombstone;
    // The guardian is certain to be found here, since OwnsChoice has already looked it up in the
    // same account.
    details.medalsForSelectedCharacter =
        account.FindGuardian(configuration.GetMetaID(wish.desiredPlayerType))->at("medals");
    for (const Json& item : account.document["upgradePoints"])
        details.metagameInventory.push_back({item["metaID"], item["unspent"], item["spent"]});
    return identity;
}

std::string BookMatchResult(Office& office, const PlayerMatchResult& result) {
    const std::int64_t start = result.unixStartTime;
    const auto known = office.store.Run("SELECT answer FROM results WHERE room = ?1 AND start = ?2 AND uid = ?3",
                                        result.photonGameID, start, result.userID);
    // A repeated report gets the stored answer before anything is paid or changed.
    if (!known.empty()) return known[0].Text(0);
    if (!office.signIns.Exists(result.userID)) return ToJson(result);  // deleted while the match went on

    std::vector<PlayerMatchResult> earlier;
    // Reading also deletes them, so BookOpenResults cannot book them once more after they have
    // been counted here.
    for (const auto& row :
         office.store.Run("DELETE FROM openResults WHERE room = ?1 AND start = ?2 AND uid = ?3 RETURNING report",
                          result.photonGameID, start, result.userID)) {
        earlier.push_back(ReadMatchReport(row.Text(0)));
    }
    Changes changes;
    Account account = office.accounts.Load(result.userID);
    const std::int64_t now = office.clock.UtcMilliseconds();
    // Works on the account and the changes through references, so the account is saved, and the
    // changes are pushed, only after this.
    std::string answer = ToJson(PayForMatch({account, office.rules, changes, office.random, now}, result, earlier));
    office.accounts.Save(account);
    // Starts are in seconds while the clock gives milliseconds, hence the division. After these
    // seven days a repeated report would no longer find its answer.
    office.store.Run("DELETE FROM results WHERE start < ?1", (now - MS_OF_RESULTS) / 1000);
    office.store.Run("INSERT INTO results VALUES (?1, ?2, ?3, ?4)", result.photonGameID, start, result.userID, answer);
    // Also without any changes: who has left the match hears of its result by this alone.
    office.live.Push(result.userID, "PlayerMatchResult", {{"serverResponses", changes.ToJson()}});
    return answer;
}

void KeepOpenResult(Office& office, const PlayerMatchResult& result) {
    // A player may have several rows for one match. They are told apart by rowid, where the
    // highest is the latest.
    office.store.Run("INSERT INTO openResults VALUES (?1, ?2, ?3, ?4)", result.photonGameID,
                     std::int64_t{result.unixStartTime}, result.userID, ToJson(result));
}

void BookOpenResults(Office& office, const std::string& room, std::int64_t start) {
    // Each round removes at least one row, so this ends. With rows 1 and 2 from A and 3 from B,
    // the first round books B by row 3, the second books A by row 2 with row 1 as an earlier
    // report, and the third finds nothing.
    for (;;) {
        // The last report of somebody speaks for all; the others follow it.
        const auto last = office.store.Run(
            "DELETE FROM openResults WHERE rowid = (SELECT max(rowid) FROM openResults WHERE ?1 = '' OR "
            "(room = ?1 AND start = ?2)) RETURNING report",
            room, start);
        if (last.empty()) return;
        BookMatchResult(office, ReadMatchReport(last[0].Text(0)));
    }
}

void KeepMatchData(Office& office, const MatchData& match) {
    constexpr std::size_t MOST_CHAT = 100;
    Json players = Json::array();
    for (const LoggedPlayerMatchData& player : match.playerData)
        players.push_back({{"id", player.id}, {"userName", player.userName}});
    Json chat = Json::array();
    // Starts at the last hundred entries: 250 give 150, and 30 give 0. Without the minimum, the
    // unsigned subtraction would wrap around for short logs.
    for (std::size_t at = match.chatLog.size() - std::min(match.chatLog.size(), MOST_CHAT); at < match.chatLog.size();
         ++at) {
        const LoggedChatEntry& entry = match.chatLog[at];
        chat.push_back({{"userId", entry.userId},
                        {"userName", entry.userName},
                        {"message", entry.message},
                        {"timestamp", entry.timestamp}});
    }
    const Json data{{"playerIds", match.playerIds},
                    {"playerData", players},
                    {"chatLog", chat},
                    {"photonGameID", match.photonGameID}};
    for (const std::string& uid : match.playerIds) {
        // Players without a sign-in, such as those deleted during the match, have no account to
        // write to.
        if (!office.signIns.Exists(uid)) continue;
        Account account = office.accounts.Load(uid);
        // Replaces the data of the match before, so an account holds one match at most.
        account.document["lastMatchData"] = data;
        office.accounts.Save(account);
    }
}

}  // namespace zandrel
