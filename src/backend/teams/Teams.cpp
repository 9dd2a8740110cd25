/*
 * Keeps each team as one row in `groupings`, whose JSON document holds the owner, the members and
 * the invitations, while the choices of members and the lobby lie in the live database under the
 * path of the team. Methods load a copy of the row, change it and save it whole. A change of
 * members or of the lobby ends readiness, and `StartIfAllAreReady` turns the readiness of those
 * who are online into one message. Beside this, the temporary table `reviews` holds when to look
 * at a member next; `ReviewAbsentMembers` works through it, first ending the readiness of absent
 * members and later taking them out.
 */
#include "backend/teams/Teams.h"

#include <algorithm>

#include "backend/GameRules.h"
#include "backend/Store.h"
#include "backend/Times.h"
#include "backend/accounts/Accounts.h"
#include "backend/live/LiveDatabase.h"
#include "backend/live/Paths.h"
#include "backend/teams/Groups.h"
#include "core/Clock.h"
#include "core/Names.h"
#include "core/Text.h"
#include "protocol/NetworkRoomMode.h"
#include "system/Secure.h"

namespace zandrel {

namespace {

constexpr double SECONDS_UNTIL_ALL_ARE_BACK = 20;  // clients try every 15 s to reach a backend that has started anew
// Both spans are counted by `Review` from the same moment, so a member who stays offline stops
// being ready after 30 s and leaves the team after 10 minutes, not after 10 minutes more.
constexpr std::int64_t MS_UNTIL_NOT_READY = 30'000;
constexpr std::int64_t MS_UNTIL_OUT = 600'000;
constexpr std::int64_t MS_OF_INVITATION = 600'000;

constexpr int EVERYBODY = 40;  // are one team in a defense

enum ChangeStatus { UPDATE = 1, REMOVE = 2 };
enum ReadyState { NOT_READY = 1, READY = 2 };

std::string MemberPath(const std::string& teamId, const std::string& uid) {
    return PathOf(TEAMS, teamId) + "/member_info/" + uid;
}

bool Contains(const Json& members, const std::string& uid) {
    return std::find(members.begin(), members.end(), uid) != members.end();
}

}  // namespace

Teams::Teams(Store& keptTables, Accounts& allAccounts, LiveDatabase& values, const GameRules& gameRules,
             const Clock& time)
    : store(keptTables),
      accounts(allAccounts),
      live(values),
      rules(gameRules),
      clock(time),
      start(time.UtcMilliseconds()),
      startSeconds(time.Seconds()) {
    // A temporary table starts empty with each connection, so the schedule is built anew from the
    // members that the kept tables know. They are first looked at 30 s after the start, which
    // gives clients time to connect again.
    store.Run("CREATE TEMP TABLE reviews (uid TEXT PRIMARY KEY, time INTEGER) WITHOUT ROWID");
    store.Run("CREATE INDEX temp.reviewsByTime ON reviews (time)");
    store.Run("INSERT INTO reviews SELECT uid, ?1 FROM teamMembers", start + MS_UNTIL_NOT_READY);
}

// --- Who belongs to which --------------------------------------------------------------------------------------------

std::optional<Teams::Team> Teams::Load(const char* command, const std::string& key) {
    // Expects a command that selects id, name and document in this order; the column `name` holds
    // the code of the team. The result is a copy, and changes to it are lost without `Save`.
    const auto rows = store.Run(command, key);
    if (rows.empty()) return std::nullopt;
    return Team{rows[0].Text(0), rows[0].Text(1), Json::parse(rows[0].Text(2))};
}

std::optional<Teams::Team> Teams::Find(const std::string& uid) {
    // Membership is asked of `teamMembers`, though `Save` writes to `groupings` only. `Create` and
    // `Join` rely on the two agreeing as soon as `Save` returns, since `CheckMember` comes right
    // after it.
    return Load("SELECT id, name, document FROM groupings WHERE id = (SELECT team FROM teamMembers WHERE uid = ?1)",
                uid);
}

std::optional<Teams::Team> Teams::FindInviting(const std::string& uid, const std::string& id) {
    std::optional<Team> team = Load("SELECT id, name, document FROM groupings WHERE id = ?1", id);
    const std::int64_t oldest = clock.UtcMilliseconds() - MS_OF_INVITATION;
    // Who was never invited counts as invited at time 0, which is long over. An invitation from
    // 1,000,000 ms holds at 1,599,999 ms, but no longer at 1,600,000 ms, when `oldest` has reached
    // it.
    return team && team->data["invited"].value(uid, std::int64_t{0}) > oldest ? team : std::nullopt;
}

Teams::Team Teams::Require(const std::string& uid) {
    std::optional<Team> team = Find(uid);
    if (!team) throw Refusal("NotAllowed");
    return std::move(*team);
}

void Teams::Save(const Team& team) {
    // The whole document is replaced, so an older copy would undo what was saved in between. No
    // other method that saves the same team may run between loading a copy and saving it.
    store.Run("INSERT OR REPLACE INTO groupings VALUES (?1, ?2, ?3)", team.id, team.code, team.data.dump());
}

std::string Teams::CodeOf(const std::string& uid) {
    const std::optional<Team> team = Find(uid);
    return team ? team->code : "";
}

std::vector<std::string> Teams::MembersWith(const std::string& uid) {
    std::vector<std::string> others;
    if (const std::optional<Team> team = Find(uid)) others = team->data["members"].get<std::vector<std::string>>();
    std::erase(others, uid);
    return others;
}

bool Teams::IsMember(const std::string& uid, const std::string& teamId) {
    const std::optional<Team> team = Find(uid);
    return team && team->id == teamId;
}

bool Teams::IsInvited(const std::string& uid, const std::string& teamId) {
    return FindInviting(uid, teamId).has_value();
}

Json Teams::DocumentFor(const std::string& uid) {
    const std::optional<Team> team = Find(uid);
    return team ? Describe(*team) : Json();
}

/// Who has no name of their own is called as they are in matches.
std::string Teams::NameIn(const Team& team, const std::string& uid) {
    std::string name = accounts.NameOf(uid);
    if (!name.empty()) return name;
    const Json info = live.Read(MemberPath(team.id, uid));
    return info.is_object() ? info.value("playerName", "") : "";
}

Json Teams::Describe(const Team& team) {
    Json members = Json::array();
    std::int64_t allMedals = 0;
    for (const std::string uid : team.data["members"]) {
        // The role is derived from the owner in the document and not stored with the member, so a
        // new owner needs no change elsewhere. Invited players are not listed.
        Json member = accounts.DescribeMember(uid, team.data["owner"] == uid ? OWNER : MEMBER);
        member["playerName"] = NameIn(team, uid);
        allMedals += member["totalMedals"].get<std::int64_t>();
        members.push_back(std::move(member));
    }
    return {{"allianceId", team.id},
            {"allianceName", team.code},
            {"allianceDescription", ""},
            {"allianceOwnerName", NameIn(team, team.data["owner"])},
            {"owner", team.data["owner"]},
            {"numMembers", members.size()},
            {"maxTeamSize", rules.LargestTeam()},
            {"totalMedals", allMedals},
            {"members", members}};
}

// --- Coming and going ------------------------------------------------------------------------------------------------

std::string Teams::NewCode() {
    for (;;) {
        std::string code;
        // Without the cast to unsigned, a byte of 200 could be -56, whose remainder is -4, and
        // that gives '=' and not a letter. As 200 it leaves 18, which is 'S'. A code that another
        // team has is thrown away and drawn again.
        for (const char byte : SecureBytes(6))
            code += static_cast<char>('A' + static_cast<unsigned char>(byte) % 26);
        if (store.Run("SELECT 1 FROM groupings WHERE name = ?1", code).empty()) return code;
    }
}

void Teams::Create(const std::string& uid, const Json& member, const Json& lobby) {
    // `Find` expects one team for a player, so the old one is left before the new one is stored.
    Leave(uid);
    live.NoteSeen(uid);
    Team team{NewGuid(), NewCode(), {{"owner", uid}, {"members", {uid}}, {"invited", Json::object()}}};
    // Must come before the two checks below, which refuse players who are not in the stored team
    // or do not own it.
    Save(team);
    live.Write(MemberPath(team.id, uid), CheckMember(uid, team.id, member));
    // Comes after the member's values, because a lobby that differs from the stored one ends
    // readiness there: a creator who claims to be ready is set back to `NOT_READY`.
    live.Write(PathOf(TEAMS, team.id) + "/lobby", CheckLobbyAndEndReadiness(uid, team.id, lobby));
}

void Teams::Invite(const std::string& uid, const std::string& guest) {
    Team team = Require(uid);
    if (team.data["members"].size() >= static_cast<std::size_t>(rules.LargestTeam())) throw Refusal("Full");
    // The inviting player gets no refusal here, so they can't tell from the answer that the guest
    // has muted them.
    if (accounts.Load(guest).HasMuted(uid) || Contains(team.data["members"], guest)) return;
    // A second invitation replaces the time of the first, so the ten minutes begin again. It is
    // saved before the guest hears of it, so that an answer at once finds it.
    team.data["invited"][guest] = clock.UtcMilliseconds();
    Save(team);
    live.Push(guest, "AllianceNotifyInviteMessage", {{"allianceType", 0}, {"allianceDoc", Describe(team)}});
}

void Teams::Join(const std::string& uid, const std::string& id, const std::string& code, const Json& member) {
    std::optional<Team> team = FindInviting(uid, id);
    // The code is the second way in, for who has no valid invitation. `NewCode` makes capital
    // letters only, so a code typed in small letters is found, too.
    if (!team) team = Load("SELECT id, name, document FROM groupings WHERE name = UPPER(?1)", code);
    if (!team) throw Refusal("NotFound");
    // This and the next check stand before `Leave`: a member who joins again keeps their place,
    // and who is refused by a full team stays in their old one. It also ensures that `Leave`
    // changes another team than the one loaded here.
    if (Contains(team->data["members"], uid)) return;
    if (team->data["members"].size() >= static_cast<std::size_t>(rules.LargestTeam())) throw Refusal("Full");
    Leave(uid);
    live.NoteSeen(uid);
    team->data["members"].push_back(uid);
    team->data["invited"].erase(uid);
    EndReadiness(*team);
    Save(*team);
    Json newcomer = CheckMember(uid, team->id, member);
    // `EndReadiness` above passed over the newcomer, who had no values at this path yet, so their
    // own claim to be ready has to be overruled here.
    newcomer["readyState"] = NOT_READY;
    live.Write(MemberPath(team->id, uid), newcomer);
    TellOthers(*team, uid);
}

void Teams::Leave(const std::string& uid) {
    if (std::optional<Team> team = Find(uid)) Dismiss(*team, uid);
}

void Teams::Remove(const std::string& owner, const std::string& member) {
    Team team = Require(owner);
    // Owners can't remove themselves this way; they go by `Leave`, which hands the team on.
    if (team.data["owner"] != owner || member == owner || !Contains(team.data["members"], member)) {
        throw Refusal("NotAllowed");
    }
    Dismiss(team, member);
    // `TellOthers` reaches only those who are still members, so the removed player needs this
    // message of their own. It carries no document.
    live.Push(member, "AllianceUpdateMemberInformationMessage",
              {{"changeStatus", REMOVE}, {"allianceType", 0}, {"edition", live.NewEdition()}});
}

void Teams::Dismiss(Team& team, const std::string& uid) {
    Json& members = team.data["members"];
    // The user must be in the list, since erasing the end of an array is undefined. `Leave` gets
    // the team by its member, and `Remove` checks for them first.
    members.erase(std::find(members.begin(), members.end(), uid));
    if (members.empty()) {
        // With the last member the team ends, and its chat and its live values go with it.
        // Returning here also keeps `front` below from being asked of an empty list.
        store.Run("DELETE FROM groupings WHERE id = ?1", team.id);
        live.Write(PathOf(CHAT, "Team/" + team.id), nullptr);
        return live.Write(PathOf(TEAMS, team.id), nullptr);
    }
    live.Write(MemberPath(team.id, uid), nullptr);
    // Members stand in the order of joining, so the one who has been there longest takes over:
    // when A leaves A, B, C, the owner is B.
    if (team.data["owner"] == uid) team.data["owner"] = members.front();
    EndReadiness(team);
    Save(team);
    TellOthers(team, uid);
}

void Teams::TellOthers(const Team& team, const std::string& uid) {
    // One edition is drawn for the whole round, so everybody gets the same news under the same
    // number. An empty user leaves nobody out.
    const Json news{
        {"changeStatus", UPDATE}, {"allianceType", 0}, {"edition", live.NewEdition()}, {"allianceDoc", Describe(team)}};
    for (const std::string member : team.data["members"]) {
        if (member != uid) live.Push(member, "AllianceUpdateMemberInformationMessage", news);
    }
}

// --- What members write ----------------------------------------------------------------------------------------------

Json Teams::CheckLobbyAndEndReadiness(const std::string& uid, const std::string& teamId, const Json& lobby) {
    std::optional<Team> team = Find(uid);
    if (!team || team->id != teamId || team->data["owner"] != uid || !lobby.is_object()) {
        throw RequestError(403, "Backend/NotAllowed");
    }
    // Only known fields are copied, so whatever else a client sends is dropped. The caller has to
    // write the result; nothing is stored in the lobby here.
    Json checked = Json::object();
    if (Has(lobby, "teamSize")) checked["teamSize"] = NumberOf(lobby, "teamSize", 1, EVERYBODY);
    if (Has(lobby, "stageId")) checked["stageId"] = TextOf(lobby, "stageId", 64);
    if (Has(lobby, "roomMode")) {
        const auto mode = NumberOf(lobby, "roomMode", 1, INT32_MAX);
        if (NameOf(static_cast<NetworkRoomMode>(mode)).empty()) throw RequestError(400, "Backend/Malformed");
        checked["roomMode"] = mode;
    }
    // Compares with what is stored before the caller writes, so sending the same lobby again
    // leaves everybody ready.
    if (live.Read(PathOf(TEAMS, teamId) + "/lobby") != checked) {
        EndReadiness(*team);
        Save(*team);
    }
    return checked;
}

Json Teams::CheckMember(const std::string& uid, const std::string& teamId, const Json& member) {
    static constexpr const char* NUMBERS[] = {
        "selectedCharacter",  "selectedAbility",  "characterSkin", "characterMedals",
        "characterMetaLevel", "abilityMetaLevel", "readyState",    "uiState"};
    if (!IsMember(uid, teamId) || !member.is_object()) throw RequestError(403, "Backend/NotAllowed");
    // The id is the one the caller passes, whatever the client wrote in that field. Numbers that
    // are missing become 0, so the result has all fields.
    Json checked{{"gsPlayerId", uid}, {"currentRoomID", OptionalText(member, "currentRoomID", 64)}};
    for (const char* name : NUMBERS)
        checked[name] = Has(member, name) ? NumberOf(member, name, 0, INT32_MAX) : 0;
    checked["playerName"] = accounts.NameToShow(uid, OptionalText(member, "playerName"));
    // Whoever writes here is in the schedule from now on, even when a player without a team had
    // dropped out of it.
    ReviewBy(uid, clock.UtcMilliseconds() + MS_UNTIL_NOT_READY);
    return checked;
}

void Teams::ChangeMemberInfo(const std::string& uid, const std::string& teamId, const Json& changes) {
    const std::string path = MemberPath(teamId, uid);
    const Json before = live.Read(path);
    // Values that do not exist are not created by a partial change, which would leave an entry
    // without the other fields. An unchanged entry is not written again.
    if (!before.is_object()) return;
    Json after = before;
    after.update(changes);
    if (after != before) live.Write(path, after);
}

bool Teams::IsReady(const Team& team, const std::string& uid) {
    const Json info = live.Read(MemberPath(team.id, uid));
    return info.is_object() && info.value("readyState", 0) == READY;
}

/// Whoever was ready meant another team, or another mode.
void Teams::EndReadiness(Team& team) {
    // Allows the next complete readiness to be announced again. This changes only the loaded
    // document, which the caller must save, while the values of the members are written at once.
    team.data["hasStarted"] = false;
    for (const std::string member : team.data["members"])
        ChangeMemberInfo(member, team.id, {{"readyState", NOT_READY}});
}

bool Teams::IsComingBack(const std::string& uid) const {
    const bool hasJustStarted = clock.Seconds() - startSeconds < SECONDS_UNTIL_ALL_ARE_BACK;
    // With a start at 12:00:00, a member whose last change was at 11:30 and who is offline counts
    // as coming back until 12:00:20. One last seen at 10:30 does not.
    return hasJustStarted && !live.IsOnline(uid) && live.LastChange(uid) > start - MS_PER_HOUR;
}

void Teams::StartIfAllAreReady(const std::string& uid) {
    std::optional<Team> team = Find(uid);
    if (!team || team->data["members"].size() < 2) return;
    auto present = team->data["members"].get<std::vector<std::string>>();
    // Must be asked before the offline members are taken out below, as only they can be coming
    // back.
    const bool isAwaiting =
        std::ranges::any_of(present, [this](const std::string& member) { return IsComingBack(member); });
    std::erase_if(present, [this](const std::string& member) { return !live.IsOnline(member); });
    // `all_of` is true for an empty list, so a team with nobody online would count as ready
    // without the first condition.
    const bool areReady = !present.empty() && std::ranges::all_of(present, [&](const std::string& member) {
        return IsReady(*team, member);
    });
    // `hasStarted` remembers the last outcome, so a start is announced once, however often this is
    // called while everybody stays ready.
    if (areReady == team->data.value("hasStarted", false)) return;
    // Nothing is saved while somebody is awaited, so a later call still sees a start that has not
    // happened.
    if (areReady && isAwaiting) return;
    team->data["hasStarted"] = areReady;
    const Json lobby = live.Read(PathOf(TEAMS, team->id) + "/lobby");
    const auto places = lobby.is_object() ? lobby.value("teamSize", std::size_t{EVERYBODY}) : EVERYBODY;
    const bool fits = present.size() <= places;
    // Sets `hasStarted` back to false as well. With a `teamSize` of 3 and four players present,
    // they are told `teamTooLarge` and must get ready again.
    if (areReady && !fits) EndReadiness(*team);
    const auto owner = std::ranges::find(present, team->data["owner"].get<std::string>());
    const bool isLed = owner != present.end();
    // Moves the owner to the front and keeps the order of the others: B, C, A with the owner C
    // becomes C, B, A.
    if (isLed) std::rotate(present.begin(), owner, std::next(owner));  // finds the room, so hears of it first
    // With the owner offline, the one present who joined first takes over for good, and the others
    // are told of it below before the start.
    if (areReady && fits && !isLed) team->data["owner"] = present.front();
    Save(*team);
    if (!areReady) return;
    if (fits && !isLed) TellOthers(*team, "");
    const Json news{{fits ? "allTeammatesReady" : "teamTooLarge", Json::object()}};
    for (const std::string& member : present)
        live.Push(member, "", news);
}

void Teams::LeaveRoom(const std::string& uid, const std::string& roomID) {
    const std::optional<Team> team = Find(uid);
    if (!team) return;
    const Json info = live.Read(MemberPath(team->id, uid));
    // A member who is in another room by now keeps it, so a late notice of leaving does no harm.
    if (info.is_object() && info.value("currentRoomID", "") == roomID) {
        ChangeMemberInfo(uid, team->id, {{"currentRoomID", ""}});
    }
}

// --- Who is absent ---------------------------------------------------------------------------------------------------

void Teams::ReviewBy(const std::string& uid, std::int64_t time) {
    // The earlier time wins, so a member who keeps writing can't push their review away. A look
    // that comes too early only sets the next one.
    store.Run("INSERT INTO reviews VALUES (?1, ?2) ON CONFLICT DO UPDATE SET time = min(time, excluded.time)", uid,
              time);
}

void Teams::ReviewAbsentMembers() {
    constexpr std::int64_t MOST_AT_ONCE = 60;
    for (const Store::Row& row : store.Run("SELECT uid FROM reviews WHERE time <= ?1 ORDER BY time LIMIT ?2",
                                           clock.UtcMilliseconds(), MOST_AT_ONCE)) {
        // Has to go before `Review`, which schedules anew: with the old row in place, its earlier
        // time would win and the member would stay due.
        store.Run("DELETE FROM reviews WHERE uid = ?1", row.Text(0));
        Review(row.Text(0));
    }
}

/// Each time, it is known when they could be absent for long enough at the earliest.
void Teams::Review(const std::string& uid) {
    const std::optional<Team> team = Find(uid);
    if (!team) return;
    const std::int64_t now = clock.UtcMilliseconds();
    // Time before the start does not count, so nobody loses their place because the backend was
    // down. Who is online counts as seen right now.
    const std::int64_t since = live.IsOnline(uid) ? now : std::max(live.LastChange(uid), start);
    if (now - since >= MS_UNTIL_OUT) return Leave(uid);
    const bool isAbsent = now - since >= MS_UNTIL_NOT_READY;
    // Offline for 10 s, a member is looked at again in 20 s; offline for 40 s, in 560 s, when they
    // would have to leave.
    ReviewBy(uid, since + (isAbsent ? MS_UNTIL_OUT : MS_UNTIL_NOT_READY));
    if (!isAbsent) return;
    ChangeMemberInfo(uid, team->id, {{"readyState", NOT_READY}, {"currentRoomID", ""}});
    StartIfAllAreReady(uid);  // not any more
}

}  // namespace zandrel
