/*
 * Keeps friendships and friend requests as directed rows of one table, from asker to asked, and
 * shows them to clients in the shape of an alliance owned by the player. A request becomes a
 * friendship by a change of its own row, so either friend may be the asker. Changes are written
 * first and then pushed to the other side as a whole new document. A declined or muted request is
 * not pushed, and the asker's list goes on showing it as open. The numbers 0 to 3 in the SQL are
 * values of `State` and have to change together with it.
 */
#include "backend/teams/Friendships.h"

#include <set>

#include "backend/Store.h"
#include "backend/Times.h"
#include "backend/accounts/Accounts.h"
#include "backend/live/LiveDatabase.h"
#include "backend/teams/Groups.h"
#include "core/Clock.h"

namespace zandrel {

namespace {

constexpr std::int64_t MOST_FRIENDS = 100;
// Of requests sent, counting declined ones that their sender still sees as open.
constexpr std::int64_t MOST_FRIEND_REQUESTS = 20;
/// Strangers can send any number. Whoever is not told yet moves up when another one is answered.
constexpr std::int64_t MOST_REQUESTS_TOLD = 100;

}  // namespace

// --- As clients read them --------------------------------------------------------------------------------------------

/// When somebody plays is nothing that a mere request should tell.
Json Friendships::Describe(const std::string& uid, int memberStatus) {
    Json member = accounts.DescribeMember(uid, memberStatus);
    member["timeWonToday"] = member["timeWonYesterday"] = 0;
    return member;
}

// The player comes first, because the name and medals of the document are taken from the first
// entry. Open and declined requests are both listed as INVITED, which keeps a decline hidden.
Json Friendships::ListOf(const std::string& uid) {
    Json members = Json::array({Describe(uid, OWNER)});
    std::int64_t friends = 0;
    const auto rows = store.Run(
        "SELECT IIF(asker = ?1, asked, asker), state FROM friendships "
        "WHERE (state = 1 AND (asker = ?1 OR asked = ?1)) OR (state IN (0, 2) AND asker = ?1) ORDER BY time",
        uid);
    for (const Store::Row& row : rows) {
        const bool isFriend = row.Number(1) == FRIENDS;
        // Requests are listed but not counted: 3 friends and 2 requests give 6 entries with the
        // player, but `numMembers` is 4.
        friends += isFriend ? 1 : 0;
        members.push_back(Describe(row.Text(0), isFriend ? MEMBER : INVITED));
    }
    return {{"allianceId", uid},
            {"allianceName", ""},
            {"allianceDescription", ""},
            {"allianceOwnerName", members[0]["playerName"]},
            {"owner", uid},
            {"numMembers", friends + 1},
            {"maxTeamSize", MOST_FRIENDS},
            {"totalMedals", members[0]["totalMedals"]},
            {"members", members}};
}

Json Friendships::RequestsTo(const std::string& uid) {
    Json requests = Json::array();
    // The inner query picks the newest, the outer one puts them back in order of age: of 130
    // requests, the 31st to the 130th are told, oldest first.
    for (const Store::Row& row :
         store.Run("SELECT asker FROM (SELECT asker, time FROM friendships WHERE asked = ?1 AND state = 0 "
                   "ORDER BY time DESC LIMIT ?2) ORDER BY time",
                   uid, MOST_REQUESTS_TOLD)) {
        // Without `Describe`, since no play times are passed on from here.
        const Json asker = accounts.DescribeMember(row.Text(0), OWNER);
        requests.push_back({{"allianceId", asker["playerId"]},
                            {"allianceName", ""},
                            {"allianceDescription", ""},
                            {"allianceOwnerName", asker["playerName"]},
                            {"owner", asker["playerId"]},
                            {"numMembers", 1},
                            {"maxTeamSize", MOST_FRIENDS},
                            {"totalMedals", asker["totalMedals"]},
                            {"members", Json::array()}});
    }
    return requests;
}

Json Friendships::DescribeFor(const std::string& uid) {
    return {{"edition", live.NewEdition()}, {"allianceDoc", ListOf(uid)}, {"allianceInvites", RequestsTo(uid)}};
}

Json Friendships::FindStrangers(const std::string& uid, const std::set<std::string>& people) {
    Json strangers = Json::array();
    for (const std::string& other : people) {
        // A request that the player declined does not make its sender known, so they can be found
        // here. The player's own declined request does count, as it still looks open to them; once
        // taken back, it does not.
        const State theirs = StateOf(other, uid);
        const State own = StateOf(uid, other);
        const bool isKnown =
            other == uid || theirs == FRIENDS || theirs == ASKED || (own != NONE && own != DECLINED_AND_TAKEN_BACK);
        const std::string name = isKnown ? "" : accounts.NameOf(other);
        if (!name.empty()) strangers.push_back({{"playerId", other}, {"playerName", name}});
    }
    return strangers;
}

void Friendships::Tell(const std::string& uid) {
    live.Push(uid, "", {{"alliances", {{"1", DescribeFor(uid)}}}});
}

// --- One direction ---------------------------------------------------------------------------------------------------

Friendships::State Friendships::StateOf(const std::string& asker, const std::string& asked) {
    const auto rows = store.Run("SELECT state FROM friendships WHERE asker = ?1 AND asked = ?2", asker, asked);
    return rows.empty() ? NONE : static_cast<State>(rows[0].Number(0));
}

// One row per direction. Writing a state restarts its time, from which `Tidy` counts the days.
void Friendships::Set(const std::string& asker, const std::string& asked, State state) {
    store.Run(
        "INSERT INTO friendships VALUES (?1, ?2, ?3, ?4) "
        "ON CONFLICT DO UPDATE SET state = excluded.state, time = excluded.time",
        asker, asked, std::int64_t{state}, clock.UtcMilliseconds());
}

void Friendships::Delete(const std::string& asker, const std::string& asked) {
    store.Run("DELETE FROM friendships WHERE asker = ?1 AND asked = ?2", asker, asked);
}

bool Friendships::AreFriends(const std::string& one, const std::string& other) {
    return StateOf(one, other) == FRIENDS || StateOf(other, one) == FRIENDS;
}

// --- Becoming friends ------------------------------------------------------------------------------------------------

void Friendships::RequireRoom(const std::string& uid) {
    // Requests do not count here: with 99 friends one more fits, with 100 none does.
    const auto friends =
        store.Run("SELECT COUNT(*) FROM friendships WHERE state = 1 AND (asker = ?1 OR asked = ?1)", uid);
    if (friends[0].Number(0) >= MOST_FRIENDS) throw Refusal("Full");
}

void Friendships::Ask(const std::string& uid, const std::string& other) {
    if (uid == other || accounts.NameOf(uid).empty()) throw Refusal("NotAllowed");
    if (AreFriends(uid, other)) return;
    const State theirs = StateOf(other, uid);
    // A request that the player declined earlier still serves here: asking its sender in return
    // makes both friends at once.
    if (theirs == ASKED || theirs == DECLINED) return Befriend(uid, other);
    const State before = StateOf(uid, other);
    // Nothing is written, so asking again does not prolong the old request.
    if (before == ASKED || before == DECLINED) return;
    RequireRoom(uid);
    // As many as the player sees. What was declined and taken back is out of their sight.
    const auto open = store.Run("SELECT COUNT(*) FROM friendships WHERE asker = ?1 AND state IN (0, 2)", uid);
    if (open[0].Number(0) >= MOST_FRIEND_REQUESTS) throw Refusal("Full");
    // Stored as declined from the start, the request looks open to its sender but is missing from
    // the other's list.
    const bool isUnwanted = before == DECLINED_AND_TAKEN_BACK || accounts.Load(other).HasMuted(uid);
    Set(uid, other, isUnwanted ? DECLINED : ASKED);
    if (!isUnwanted) Tell(other);
}

// A declined request is not found here, just as it is gone from the player's list.
void Friendships::Accept(const std::string& uid, const std::string& asker) {
    if (StateOf(asker, uid) != ASKED) throw Refusal("NotFound");
    Befriend(uid, asker);
}

// Both checks come before the first write, so a full list on either side leaves the request as it
// was. A silence left in the opposite direction ends here too; otherwise it could outlast the
// friendship and swallow the player's next request.
void Friendships::Befriend(const std::string& uid, const std::string& asker) {
    RequireRoom(uid);
    RequireRoom(asker);
    Delete(uid, asker);
    Set(asker, uid, FRIENDS);
    Tell(asker);
}

void Friendships::Decline(const std::string& uid, const std::string& asker) {
    if (StateOf(asker, uid) == ASKED) Set(asker, uid, DECLINED);
}

// Both states are read before the first delete, which would hide what there was.
void Friendships::Remove(const std::string& uid, const std::string& other) {
    const bool wereFriends = AreFriends(uid, other);
    const State own = StateOf(uid, other);
    if (wereFriends) Delete(other, uid);
    if (own == DECLINED) {
        // The time stays that of the decline, so taking back does not lengthen the silence. The
        // other side sees no change and is not told.
        store.Run("UPDATE friendships SET state = 3 WHERE asker = ?1 AND asked = ?2", uid, other);
    } else if (own == ASKED || own == FRIENDS) {
        Delete(uid, other);
    }
    if (wereFriends || own == ASKED) Tell(other);
}

void Friendships::DeleteAllOf(const std::string& uid) {
    // Read before the delete, since afterwards nobody could be found to tell.
    const auto rows = store.Run(
        "SELECT IIF(asker = ?1, asked, asker) FROM friendships WHERE (asker = ?1 OR asked = ?1) AND state IN (0, 1)",
        uid);
    store.Run("DELETE FROM friendships WHERE asker = ?1 OR asked = ?1", uid);
    for (const Store::Row& row : rows)
        Tell(row.Text(0));
}

void Friendships::Tidy(const Calendar::Span& now) {
    constexpr std::int64_t DAYS = 30;
    constexpr std::int64_t MOST_AT_ONCE = 5;
    // Counted from the early end of the span, so that doubt about the time keeps a request longer.
    // If that is day 40, rows from before day 10 go.
    const std::int64_t oldest = now.earliest - DAYS * MS_PER_DAY;
    // Otherwise such a row would outlast its 30 days by as much as it is dated ahead.
    store.Run("UPDATE friendships SET time = ?1 WHERE time > ?1", now.latest);  // the clock had been ahead
    std::set<std::string> concerned;
    for (const Store::Row& row :
         store.Run("DELETE FROM friendships WHERE (asker, asked) IN (SELECT asker, asked FROM friendships "
                   "WHERE state != 1 AND time < ?1 ORDER BY time LIMIT ?2) RETURNING state, asker, asked",
                   oldest, MOST_AT_ONCE)) {
        // What was taken back was in neither list, so its end is not worth telling. The set lets
        // somebody with several expired rows be told once.
        if (row.Number(0) != DECLINED_AND_TAKEN_BACK) concerned.insert({row.Text(1), row.Text(2)});
    }
    for (const std::string& uid : concerned)
        Tell(uid);
}

}  // namespace zandrel
