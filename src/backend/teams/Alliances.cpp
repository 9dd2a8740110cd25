/*
 * Keeps alliances and all that stands between them and players in one table of members, where a
 * status tells joined members from invitations, requests and refusals. Methods for owners begin
 * with RequireOwn, and those that bring a player into an existing alliance end in Enter, which
 * also ends their open requests elsewhere. After a change the Tell methods push a new document to
 * those whom it concerns. Refusals stay as rows that the other side is not told about, so that
 * nobody is asked twice, until Tidy deletes them for their age.
 */
#include "backend/teams/Alliances.h"

#include <algorithm>
#include <set>

#include "backend/Store.h"
#include "backend/Times.h"
#include "backend/accounts/Accounts.h"
#include "backend/accounts/LookAlikes.h"
#include "backend/live/LiveDatabase.h"
#include "backend/live/Paths.h"
#include "backend/teams/Groups.h"
#include "core/Clock.h"
#include "core/Text.h"
#include "core/TextPattern.h"
#include "system/Secure.h"

namespace zandrel {

namespace {

constexpr std::int64_t MOST_MEMBERS = 10;
constexpr std::int64_t MOST_JOIN_REQUESTS = 20;
/// Strangers can send any number. Whoever is not told yet moves up when another one is answered.
constexpr std::int64_t MOST_INVITATIONS_TOLD = 20;
/// After so many, requests and invitations are over, and so is the lead of who does not play any more.
constexpr std::int64_t DAYS_OF_SILENCE = 30;

std::string NewId() {
    std::string id;
    // Through unsigned char, as a negative char would give a sign outside the letters. A byte of
    // 200 leaves 18, which is an s.
    for (const char byte : SecureBytes(20))
        id += static_cast<char>('a' + static_cast<unsigned char>(byte) % 26);
    return id;
}

bool IsNameAllowed(const std::string& name) {
    // The part in front demands at least one letter or digit: "a.b" passes and "___" does not. The
    // end is strict, so that a line break after the name is refused too.
    static const TextPattern allowed("\\A(?=.*[\\p{L}\\p{Nd}])[\\p{L}\\p{M}\\p{Nd}_.]{3,20}\\z");
    return allowed.IsIn(name) && WithoutHiddenSigns(name) == name;
}

}  // namespace

// Whatever else stands in the table is an invitation, a request or a refusal, and takes no place.
bool Alliances::Member::HasJoined() const {
    return status == MEMBER || status == ADMIN || status == OWNER;
}

Alliances::Alliances(Store& keptTables, Accounts& allAccounts, LiveDatabase& values, const Clock& time)
    : store(keptTables), accounts(allAccounts), live(values), clock(time) {
    // Files from before looks were kept have none.
    Store::Transaction transaction(store);
    for (const Store::Row& row : store.Run("SELECT id, name FROM alliances WHERE asRead IS NULL"))
        KeepLook(row.Text(0), row.Text(1));
    transaction.Commit();
}

// --- What is kept ----------------------------------------------------------------------------------------------------

std::string Alliances::IdOf(const std::string& uid) {
    // There is at most one: whoever is in an alliance can neither ask, join nor create, and
    // entering ends every request made elsewhere, so Admit finds none left.
    const auto rows = store.Run("SELECT alliance FROM members WHERE uid = ?1 AND status IN (1, 2, 3)", uid);
    return rows.empty() ? "" : rows[0].Text(0);
}

std::vector<Alliances::Member> Alliances::MembersOf(const std::string& id) {
    std::vector<Member> members;
    // The order decides who inherits, as Leave and PassOnDeserted take the first that fits. Equal
    // times are settled by uid.
    for (const Store::Row& row :
         store.Run("SELECT uid, status, since FROM members WHERE alliance = ?1 ORDER BY since, uid", id)) {
        members.push_back({row.Text(0), static_cast<int>(row.Number(1)), row.Number(2)});
    }
    return members;
}

std::optional<int> Alliances::StatusOf(const std::string& id, const std::string& uid) {
    const auto rows = store.Run("SELECT status FROM members WHERE alliance = ?1 AND uid = ?2", id, uid);
    return rows.empty() ? std::nullopt : std::optional(static_cast<int>(rows[0].Number(0)));
}

// Also sets since to now, from which wins count and the age of an invitation or refusal is
// reckoned. Replace leaves it alone.
void Alliances::SetStatus(const std::string& id, const std::string& uid, int status) {
    store.Run("INSERT OR REPLACE INTO members VALUES (?1, ?2, ?3, ?4)", id, uid, std::int64_t{status},
              clock.UtcMilliseconds());
}

void Alliances::EndRequestsOf(const std::string& uid) {
    // Read before the rows change, as the owners to be told cannot be found afterwards.
    const auto open = store.Run("SELECT alliance FROM members WHERE uid = ?1 AND status IN (0, 4, 5)", uid);
    // Kept as hidden rather than deleted: the owner no longer sees an invitation, and a new one
    // from there would still not be told to the player.
    store.Run("UPDATE members SET status = 6 WHERE uid = ?1 AND status = 5", uid);
    store.Run("DELETE FROM members WHERE uid = ?1 AND status IN (0, 4)", uid);
    for (const Store::Row& row : open)
        TellOwner(row.Text(0));
}

// Does nothing when there is no row, and keeps since: a promoted member keeps their seniority, and
// a declined invitation does not last longer.
void Alliances::Replace(const std::string& id, const std::string& uid, int status) {
    store.Run("UPDATE members SET status = ?3 WHERE alliance = ?1 AND uid = ?2", id, uid, std::int64_t{status});
}

// --- As clients read it ----------------------------------------------------------------------------------------------

Json Alliances::DocumentOf(const std::string& id, bool withMembers) {
    const auto rows = store.Run("SELECT name, description FROM alliances WHERE id = ?1", id);
    // An empty id ends here too, which gives whoever is in no alliance a null document.
    if (rows.empty()) return nullptr;
    Json members = Json::array();
    Json owner{{"playerId", ""}, {"playerName", ""}};
    int numMembers = 0;
    std::int64_t medals = 0;
    for (const Member& member : MembersOf(id)) {
        if (member.status == DECLINED_AND_TAKEN_BACK || member.status == REQUEST_DECLINED) continue;
        // The owner goes on seeing an invitation, so that a refusal does not show.
        Json entry = accounts.DescribeMember(member.uid, member.status == DECLINED ? INVITED : member.status);
        // What somebody won elsewhere is no merit of this alliance, and none of its business.
        for (const char* time : {"timeWonToday", "timeWonYesterday"}) {
            // Wins are in seconds and since in milliseconds. A win at second 1000 becomes 1000000
            // and is dropped for a member since 1000500.
            if (!member.HasJoined() || entry[time].get<std::int64_t>() * 1000 < member.since) entry[time] = 0;
        }
        // Copied here, because entry is moved away below.
        if (member.status == OWNER) owner = entry;
        if (member.HasJoined()) {
            ++numMembers;
            medals += entry["totalMedals"].get<std::int64_t>();
        }
        if (withMembers) members.push_back(std::move(entry));
    }
    return {{"allianceId", id},
            {"allianceName", rows[0].Text(0)},
            {"allianceDescription", rows[0].Text(1)},
            {"allianceOwnerName", owner["playerName"]},
            {"owner", owner["playerId"]},
            {"numMembers", numMembers},
            {"maxTeamSize", MOST_MEMBERS},
            {"totalMedals", medals},
            {"members", members}};
}

Json Alliances::DescribeFor(const std::string& uid) {
    Json invites = Json::array();
    // Of 25 invitations the inner query takes the 20 newest, and the outer one puts the oldest of
    // them first.
    for (const Store::Row& row :
         store.Run("SELECT alliance FROM (SELECT alliance, since FROM members WHERE uid = ?1 AND status = 0 "
                   "ORDER BY since DESC LIMIT ?2) ORDER BY since",
                   uid, MOST_INVITATIONS_TOLD)) {
        invites.push_back(DocumentOf(row.Text(0), false));
    }
    const std::string id = IdOf(uid);
    Json data;
    if (!id.empty()) data = {{"allianceId", id}, {"allianceCollectTime", CollectTimeOf(uid, id)}};
    return {{"edition", live.NewEdition()},
            {"allianceDoc", DocumentOf(id, true)},
            {"allianceData", data},
            {"allianceInvites", invites}};
}

/// Whoever came today finds nothing to collect yet, as if it had been done.
std::int64_t Alliances::CollectTimeOf(const std::string& uid, const std::string& id) {
    const std::int64_t collected = accounts.Load(uid).notes.value("allianceCollectTime", std::int64_t{0});
    const auto rows = store.Run("SELECT since FROM members WHERE alliance = ?1 AND uid = ?2", id, uid);
    // Throws for somebody who has no row here, so uid must belong to the alliance.
    return std::max(collected, rows.at(0).Number(0) / 1000);
}

/// Whoever was declined is not told.
Json Alliances::ListOpenFor(const std::string& uid) {
    Json list = Json::array();
    for (const Store::Row& row :
         store.Run("SELECT alliance, COUNT(*) AS size FROM members WHERE status IN (1, 2, 3) GROUP BY alliance "
                   "HAVING size < ?1 ORDER BY size DESC, alliance LIMIT 50",
                   MOST_MEMBERS)) {
        list.push_back(DocumentOf(row.Text(0), false));
        const std::optional<int> status = StatusOf(row.Text(0), uid);
        list.back()["hasAsked"] = status == REQUESTED || status == REQUEST_DECLINED;
    }
    return list;
}

int Alliances::CountWinnersFor(const std::string& uid) {
    const std::string id = IdOf(uid);
    const std::int64_t today = clock.UtcMilliseconds() / MS_PER_DAY;
    // Both the day and since must fit: with today as day 20000, a win on day 19999 counts if the
    // member had joined by then.
    const auto countsYesterday = [today](const Json& seconds, std::int64_t since) {
        const std::int64_t time = seconds.get<std::int64_t>() * 1000;
        return time / MS_PER_DAY == today - 1 && time >= since;
    };
    int winners = 0;
    for (const Member& member : MembersOf(id)) {
        // Nobody collects by going from one alliance to the next.
        if (member.uid == uid && member.since / MS_PER_DAY >= today) return 0;
        if (!member.HasJoined()) continue;
        const Json entry = accounts.DescribeMember(member.uid, member.status);
        // Both are held against the clock, so yesterday's win counts in whichever of the two it
        // stands.
        const bool hasWon = countsYesterday(entry["timeWonToday"], member.since) ||
                            countsYesterday(entry["timeWonYesterday"], member.since);
        winners += hasWon ? 1 : 0;
    }
    return winners;
}

void Alliances::LetMembershipAge(const std::string& uid, std::int64_t milliseconds) {
    store.Run("UPDATE members SET since = since - ?2 WHERE uid = ?1", uid, milliseconds);
}

void Alliances::TellMember(const std::string& uid, const std::string& id) {
    live.Push(uid, "AllianceUpdateMemberInformationMessage",
              {{"changeStatus", 1},
               {"allianceType", ALLIANCE},
               {"edition", live.NewEdition()},
               {"allianceDoc", DocumentOf(id, true)}});
}

void Alliances::TellMembers(const std::string& id, const std::string& butNot) {
    for (const Member& member : MembersOf(id)) {
        if (member.HasJoined() && member.uid != butNot) TellMember(member.uid, id);
    }
}

void Alliances::TellOwner(const std::string& id) {
    for (const Member& member : MembersOf(id)) {
        if (member.status == OWNER) TellMember(member.uid, id);
    }
}

// Sends the whole list anew, so one without an invitation is also how that invitation is
// withdrawn.
void Alliances::TellGuest(const std::string& uid) {
    live.Push(uid, "", {{"alliances", {{"2", DescribeFor(uid)}}}});
}

// --- For owners ------------------------------------------------------------------------------------------------------

std::string Alliances::RequireOwn(const std::string& owner) {
    std::string id = IdOf(owner);
    if (id.empty() || StatusOf(id, owner) != OWNER) throw Refusal("NotAllowed");
    return id;
}

void Alliances::RequireRoom(const std::string& id) {
    // Invitations take no place, which is why this is asked again when a guest joins.
    const auto members = MembersOf(id);
    if (std::ranges::count_if(members, &Member::HasJoined) >= MOST_MEMBERS) throw Refusal("Full");
}

/// By another alliance, in letters that look the same.
bool Alliances::IsTaken(const std::string& name) {
    const Look look(name);
    return !store
                .Run("SELECT 1 FROM alliances WHERE inSmallLetters = ?1 OR inCapitals = ?2 OR asRead = ?3 LIMIT 1",
                     look.inSmallLetters, look.asWritten, look.asRead)
                .empty();
}

void Alliances::KeepLook(const std::string& id, const std::string& name) {
    const Look look(name);
    store.Run("UPDATE alliances SET inSmallLetters = ?2, inCapitals = ?3, asRead = ?4 WHERE id = ?1", id,
              look.inSmallLetters, look.inCapitals, look.asRead);
}

void Alliances::Create(const std::string& uid, const std::string& name, const std::string& description) {
    // All refusals come before the first write, so that a refused player's earlier requests stand.
    if (accounts.NameOf(uid).empty()) throw Refusal("NotAllowed");
    if (!IdOf(uid).empty()) throw Refusal("NotNow");
    if (!IsNameAllowed(name) || accounts.IsRude(name)) throw Refusal("NameNotAllowed");
    if (IsTaken(name)) throw Refusal("NameTaken");
    const std::string id = NewId();
    store.Run("INSERT INTO alliances (id, nameKey, name, description) VALUES (?1, ?2, ?3, ?4)", id, FoldCase(name),
              name, accounts.CleanText(description));
    KeepLook(id, name);
    EndRequestsOf(uid);
    SetStatus(id, uid, OWNER);
}

void Alliances::Describe(const std::string& owner, const std::string& description) {
    const std::string id = RequireOwn(owner);
    store.Run("UPDATE alliances SET description = ?2 WHERE id = ?1", id, accounts.CleanText(description));
    TellMembers(id, owner);
}

void Alliances::Invite(const std::string& owner, const std::string& guest) {
    const std::string id = RequireOwn(owner);
    RequireRoom(id);
    if (!IdOf(guest).empty()) throw Refusal("NotNow");
    const auto status = StatusOf(id, guest);
    // Both sides want it, so no further question is needed. Enter tells everybody but the new
    // member, who is told here.
    if (status == REQUESTED) {
        Enter(guest, id);
        return TellGuest(guest);
    }
    // The owner sees an open invitation again, while the guest, who had declined or muted the
    // owner, hears nothing.
    if (status == DECLINED_AND_TAKEN_BACK) return Replace(id, guest, DECLINED);
    // An earlier refusal by the owner does not stand in the way, but an invitation that is already
    // there need not be repeated.
    if (status && status != REQUEST_DECLINED) return;
    const auto members = MembersOf(id);
    // Declined ones count too, as otherwise the number would tell the owner about them.
    const auto isOpen = [](const Member& member) { return member.status == INVITED || member.status == DECLINED; };
    if (std::ranges::count_if(members, isOpen) >= MOST_JOIN_REQUESTS) throw Refusal("Full");
    const bool isUnwanted = accounts.Load(guest).HasMuted(owner);
    // An owner whom the guest has muted gets what looks like an open invitation.
    SetStatus(id, guest, isUnwanted ? DECLINED : INVITED);
    if (!isUnwanted) TellGuest(guest);
}

void Alliances::Admit(const std::string& owner, const std::string& uid) {
    const std::string id = RequireOwn(owner);
    if (StatusOf(id, uid) != REQUESTED) throw Refusal("NotFound");
    RequireRoom(id);
    Enter(uid, id);
    TellGuest(uid);
}

void Alliances::Remove(const std::string& owner, const std::string& uid) {
    const std::string id = RequireOwn(owner);
    const auto status = StatusOf(id, uid);
    // Hidden rows are treated as if there were none, since the owner's document does not show
    // them.
    if (!status || status == DECLINED_AND_TAKEN_BACK || status == REQUEST_DECLINED) throw Refusal("NotFound");
    if (status == OWNER) throw Refusal("NotAllowed");
    if (status == DECLINED) {
        Replace(id, uid, DECLINED_AND_TAKEN_BACK);
    } else if (status == REQUESTED) {
        // SetStatus starts the time anew, so the refusal holds for at least 30 days from now.
        // Until it is tidied away, Ask returns without a word.
        SetStatus(id, uid, REQUEST_DECLINED);
    } else {
        store.Run("DELETE FROM members WHERE alliance = ?1 AND uid = ?2", id, uid);
    }
    // Still the status from before the change. Someone whose request was refused gets no message.
    if (status == MEMBER || status == ADMIN) {
        live.Push(uid, "AllianceUpdateMemberInformationMessage",
                  {{"changeStatus", 2}, {"allianceType", ALLIANCE}, {"edition", live.NewEdition()}});
    } else if (status == INVITED) {
        TellGuest(uid);
    }
    TellMembers(id, owner);
}

// --- For everybody ---------------------------------------------------------------------------------------------------

void Alliances::Ask(const std::string& uid, const std::string& id) {
    if (accounts.NameOf(uid).empty()) throw Refusal("NotAllowed");
    if (!IdOf(uid).empty()) throw Refusal("NotNow");
    const auto members = MembersOf(id);
    if (members.empty()) throw Refusal("NotFound");
    RequireRoom(id);
    const auto status = StatusOf(id, uid);
    if (status == REQUESTED || status == REQUEST_DECLINED) return;
    // An invitation is consent given in advance, and one declined earlier can still be taken up.
    if (status == INVITED || status == DECLINED) return Join(uid, id);
    const auto requests = std::ranges::count(members, int{REQUESTED}, &Member::status);
    if (requests >= MOST_JOIN_REQUESTS) throw Refusal("Full");
    const auto owner = std::ranges::find(members, int{OWNER}, &Member::status);
    if (owner == members.end()) return;
    // A player has one request at a time. The former one goes only now, after the refusals above,
    // so that a failed attempt does not cost it.
    const auto former = store.Run("SELECT alliance FROM members WHERE uid = ?1 AND status = 4", uid);
    store.Run("DELETE FROM members WHERE uid = ?1 AND status = 4", uid);
    for (const Store::Row& row : former)
        TellOwner(row.Text(0));
    // An owner who has muted the asker is not told, while ListOpenFor shows the asker a request as
    // made.
    const bool isUnwanted = accounts.Load(owner->uid).HasMuted(uid);
    SetStatus(id, uid, isUnwanted ? REQUEST_DECLINED : REQUESTED);
    if (!isUnwanted) TellOwner(id);
}

void Alliances::Join(const std::string& uid, const std::string& id) {
    const auto status = StatusOf(id, uid);
    if (status != INVITED && status != DECLINED) throw Refusal("NotFound");
    if (!IdOf(uid).empty()) throw Refusal("NotNow");
    RequireRoom(id);
    Enter(uid, id);
}

void Alliances::Enter(const std::string& uid, const std::string& id) {
    // First, so that EndRequestsOf no longer finds an open row here and the owner is not told
    // twice.
    SetStatus(id, uid, MEMBER);
    EndRequestsOf(uid);
    TellMembers(id, uid);
}

void Alliances::Decline(const std::string& uid, const std::string& id) {
    // The owner gets no message, which would give the refusal away.
    if (StatusOf(id, uid) == INVITED) Replace(id, uid, DECLINED);
}

void Alliances::Leave(const std::string& uid) {
    const std::string id = IdOf(uid);
    if (id.empty()) return;
    const bool wasOwner = StatusOf(id, uid) == OWNER;
    store.Run("DELETE FROM members WHERE alliance = ?1 AND uid = ?2", id, uid);
    const auto members = MembersOf(id);
    const auto heir = std::ranges::find_if(members, &Member::HasJoined);
    // Open invitations and requests do not keep an alliance alive.
    if (heir == members.end()) return Delete(id);
    // The heir is who has been in it longest, by the order of MembersOf.
    if (wasOwner) Replace(id, heir->uid, OWNER);
    TellMembers(id, uid);
}

void Alliances::Delete(const std::string& id) {
    // Read before the rows go. Guests are told afterwards, when DescribeFor no longer lists the
    // alliance.
    const auto guests = MembersOf(id);
    store.Run("DELETE FROM members WHERE alliance = ?1", id);
    store.Run("DELETE FROM alliances WHERE id = ?1", id);
    live.Write("chat/Alliance/" + id, nullptr);
    for (const Member& guest : guests) {
        if (guest.status == INVITED) TellGuest(guest.uid);
    }
}

void Alliances::DeleteAllOf(const std::string& uid) {
    Leave(uid);
    EndRequestsOf(uid);
    // Only refusals are left by now, which EndRequestsOf keeps.
    store.Run("DELETE FROM members WHERE uid = ?1", uid);
}

void Alliances::Tidy(const Calendar::Span& now) {
    constexpr std::int64_t MOST_AT_ONCE = 5;
    // Of the span, the earlier end is used here and the later one below, so that doubt about the
    // time deletes nothing too soon.
    const std::int64_t oldest = now.earliest - DAYS_OF_SILENCE * MS_PER_DAY;
    store.Run("UPDATE members SET since = ?1 WHERE since > ?1", now.latest);  // the clock had been ahead
    std::set<std::string> owned;
    std::set<std::string> guests;
    // Five rows a call, the oldest first. What is left over follows in later calls.
    for (const Store::Row& row :
         store.Run("DELETE FROM members WHERE (alliance, uid) IN (SELECT alliance, uid FROM members "
                   "WHERE status NOT IN (1, 2, 3) AND since < ?1 ORDER BY since LIMIT ?2) "
                   "RETURNING status, alliance, uid",
                   oldest, MOST_AT_ONCE)) {
        if (row.Number(0) == DECLINED_AND_TAKEN_BACK || row.Number(0) == REQUEST_DECLINED) continue;
        owned.insert(row.Text(1));
        guests.insert(row.Text(2));
    }
    for (const std::string& id : owned)
        TellOwner(id);
    for (const std::string& uid : guests)
        TellGuest(uid);
    PassOnDeserted(now.earliest / MS_PER_DAY);
}

bool Alliances::HasStoppedPlaying(const std::string& uid, std::int64_t today) {
    const auto rows = store.Run("SELECT notes ->> 'lastDay' FROM accounts WHERE uid = ?1", uid);
    // With 100 as the last day, 130 is not yet too late, but 131 is. An account that is gone
    // counts as stopped.
    return rows.empty() || rows[0].Number(0) + DAYS_OF_SILENCE < today;
}

/// To whoever would inherit it and still plays. Otherwise it waits for the first of them who comes back.
void Alliances::PassOnDeserted(std::int64_t today) {
    constexpr std::int64_t MOST_AT_ONCE = 100;
    const auto owners =
        store.Run("SELECT alliance, uid FROM members WHERE status = 3 AND alliance > ?1 ORDER BY alliance LIMIT ?2",
                  lastReviewed, MOST_AT_ONCE);
    // A full portion means there may be more: 250 alliances take three calls, of 100, 100 and 50,
    // and then it begins again from the first.
    lastReviewed = std::ssize(owners) < MOST_AT_ONCE ? "" : owners.back().Text(0);
    for (const Store::Row& row : owners) {
        const std::string id = row.Text(0);
        const std::string owner = row.Text(1);
        if (!HasStoppedPlaying(owner, today)) continue;
        const auto members = MembersOf(id);
        const auto heir = std::ranges::find_if(
            members, [&](const Member& member) { return member.HasJoined() && !HasStoppedPlaying(member.uid, today); });
        if (heir == members.end()) continue;
        // Both keep since, so the former owner keeps their place in the order of heirs.
        Replace(id, owner, MEMBER);
        Replace(id, heir->uid, OWNER);
        TellMembers(id, "");
    }
}

}  // namespace zandrel
