/*
 * Decides who belongs to a chat channel, and adds, quotes and deletes its records. Reading and
 * writing both go through IsMember, which splits the path and asks whoever knows the members of
 * that category. For matches these are rows in matchChats, which AdmitToMatchChat adds and which
 * run out by themselves. Records are nodes of the live database, so adding and deleting goes
 * through office.live, while searches read the nodes table directly.
 */
#include "backend/live/Chat.h"

#include <algorithm>

#include "backend/Office.h"
#include "backend/Times.h"
#include "backend/accounts/RudeNames.h"
#include "backend/live/Paths.h"
#include "core/Clock.h"
#include "core/Text.h"
#include "protocol/TextLimits.h"

namespace zandrel {

namespace {

constexpr Rate RECORDS{1, 5};
// Append gets both limits with each record; TidyChat uses the days alone.
constexpr LiveDatabase::Kept KEPT_MESSAGES{.most = 500, .days = 30};

/// Friends name their channel by the beginnings of both ids, the smaller one first.
bool AreFriendsOf(Office& office, const std::string& uid, const std::string& channel) {
    constexpr std::size_t ID_LETTERS = 15;
    const std::string own = uid.substr(0, ID_LETTERS);
    const std::vector<std::string_view> halves = Split(channel, '_');
    // The smaller half has to come first, so two friends have one channel and not two. Equal
    // halves fail as well.
    if (halves.size() != 2 || halves[0] >= halves[1] || std::ranges::find(halves, own) == halves.end()) return false;
    const std::string other(halves[0] == own ? halves[1] : halves[0]);
    // A shorter half would fit the ids of many players in the search below.
    if (other.size() != ID_LETTERS) return false;
    // Finds the full id by its beginning: '~' sorts after letters and digits, so the range holds
    // whatever continues the 15 letters.
    const auto accounts = office.store.Run("SELECT uid FROM accounts WHERE uid > ?1 AND uid < ?1 || '~'", other);
    return !accounts.empty() && office.friendships.AreFriends(uid, accounts[0].Text(0));
}

bool WasInMatch(Office& office, const std::string& uid, const std::string& channel) {
    return !office.store
                .Run("SELECT 1 FROM matchChats WHERE channel = ?1 AND uid = ?2 AND end > ?3", channel, uid,
                     office.clock.UtcMilliseconds())
                .empty();
}

bool IsMember(Office& office, const std::string& uid, const std::string& path) {
    const std::vector<std::string_view> parts = Split(path, '/');
    // An empty id must fail here: IdOf is empty for players without an alliance, and would equal
    // it.
    if (parts.size() != 3 || parts[0] != "chat" || parts[2].empty()) return false;
    const std::string id(parts[2]);
    if (parts[1] == "Game") return WasInMatch(office, uid, id);
    if (parts[1] == "Team") return office.teams.IsMember(uid, id);
    if (parts[1] == "Alliance") return office.alliances.IdOf(uid) == id;
    return parts[1] == "Friend" && AreFriendsOf(office, uid, id);
}

}  // namespace

// The creation time keeps two rooms with the same id apart.
std::string MatchChannelOf(const Room& room) {
    return room.id + "-" + std::to_string(room.creationTime);
}

void AdmitToMatchChat(Office& office, const std::string& uid, const Room& room) {
    office.store.Run("INSERT OR REPLACE INTO matchChats VALUES (?1, ?2, ?3)", MatchChannelOf(room), uid,
                     office.clock.UtcMilliseconds() + MS_PER_DAY);
}

bool MayReadChat(Office& office, const std::string& uid, const std::string& path) {
    return IsMember(office, uid, path) && office.accounts.Load(uid).MayReadChat();
}

// Permission comes first, then the content, and only a record that passes both counts against the
// limit. Sender and name come from the account, not from what was sent.
std::string AddChatRecord(Office& office, const std::string& uid, const std::string& path, const Json& record) {
    const std::int64_t now = office.clock.UtcMilliseconds();
    const Account writer = office.accounts.Load(uid);
    if (!writer.MayWriteChat(now) || !IsMember(office, uid, path)) throw RequestError(403, "Backend/NotAllowed");
    const std::string message = OneLine(TextOf(record, "message", MAX_CHAT_BYTES));
    if (message.empty() || TextOf(record, "messageType") != "Text") throw RequestError(400, "Backend/Malformed");
    office.limits.Count("chat " + uid, RECORDS);
    return office.live.Append(path,
                              {{"timestamp", now / 1000},
                               {"message", message},
                               {"messageType", "Text"},
                               {"senderId", uid},
                               {"senderUsername", writer.Name()}},
                              KEPT_MESSAGES);
}

// Reads backwards from the key, then turns the order round. For d with 2 before it, the rows d, c,
// b become b, c, d. If the first row is not the key itself, there is no such record.
Json QuoteChat(Office& office, const std::string& path, const std::string& key, std::int64_t numBefore) {
    const std::vector<Store::Row> records =
        office.store.Run("SELECT path, value FROM nodes WHERE path > ?1 AND path <= ?2 ORDER BY path DESC LIMIT ?3 + 1",
                         path + "/", path + "/" + key, numBefore);
    Json quote = Json::array();
    if (records.empty() || records.front().Text(0) != path + "/" + key) return quote;
    for (auto record = records.rbegin(); record != records.rend(); ++record)
        quote.push_back(Json::parse(record->Text(1)));
    return quote;
}

// In ASCII '0' follows '/', so the range covers every path that begins with "chat/".
void DeleteChatOf(Office& office, const std::string& uid) {
    for (const Store::Row& row : office.store.Run(
             "SELECT path FROM nodes WHERE path > 'chat/' AND path < 'chat0' AND value ->> 'senderId' = ?1", uid)) {
        office.live.Write(row.Text(0), nullptr);
    }
    office.store.Run("DELETE FROM matchChats WHERE uid = ?1", uid);
}

void TidyChat(Office& office) {
    constexpr std::int64_t MOST_AT_ONCE = 20;
    const std::int64_t now = office.clock.UtcMilliseconds();
    // Each member has an end of their own, so a channel goes only when the last has passed. With
    // ends at 100 and 160 it is kept at 120 and goes at 160. What exceeds 20 channels waits for
    // the next call.
    for (const Store::Row& row :
         office.store.Run("SELECT DISTINCT channel FROM matchChats INDEXED BY matchChatsByEnd WHERE end <= ?1 AND NOT "
                          "EXISTS (SELECT 1 FROM matchChats AS other WHERE other.channel = matchChats.channel AND "
                          "other.end > ?1) LIMIT ?2",
                          now, MOST_AT_ONCE)) {
        office.live.Write("chat/Game/" + row.Text(0), nullptr);
        office.store.Run("DELETE FROM matchChats WHERE channel = ?1", row.Text(0));
    }
    office.live.TidyChat(KEPT_MESSAGES.days);
}

}  // namespace zandrel
