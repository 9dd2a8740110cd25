/*
 * Turns the data of a group into a document with a sorted list of members, and answers questions
 * about them. What is missing in the data becomes an empty text or 0, and later updates change
 * only what they contain. Members are found by playerId throughout. Questions about days take the
 * current time from the caller, and those about readiness and rooms take a separate table of what
 * members told, in which a member may be absent.
 */
#include "client/people/AllianceDoc.h"

#include <algorithm>

#include "accounts/DataWrapper.h"
#include "client/app/UnixTime.h"

namespace zandrel {

namespace {

constexpr std::int64_t DAY = 86'400;

// Groups of other backends lack a member now and then, and that is no fault.

std::string TextOf(const DataWrapper& data, const char* name) {
    // Two fallbacks: the default stands in for a missing entry, and a result without a value
    // becomes empty as well.
    return data.GetStringOrDefault(name, "").value_or("");
}

int NumberOf(const DataWrapper& data, const char* name) {
    return static_cast<int>(data.GetNumberOrDefault(name, 0));
}

bool IsOnDayOf(std::int64_t now, std::int64_t moment) {
    const std::int64_t start = UnixTime::StartOfDay(now);
    // The start belongs to the day and the end does not. With a start of 172800, the moments up to
    // 259199 count, and 259200 is the next day.
    return moment >= start && moment < start + DAY;
}

// The owner comes first, then whoever won last. Equal members give false both ways, as sorting
// demands.
bool ComesBefore(const AllianceMember& one, const AllianceMember& other) {
    const bool isOwner = one.Is(AllianceMemberStatus::OWNER);
    if (isOwner != other.Is(AllianceMemberStatus::OWNER)) return isOwner;
    return one.timeWonToday > other.timeWonToday;
}

}  // namespace

// --- Members ---------------------------------------------------------------------------------------------------------

AllianceMember::AllianceMember(const DataWrapper& data) : playerId(TextOf(data, "playerId")) {
    // Entries that are missing here leave the fields at their initial values.
    UpdateFrom(data);
}

void AllianceMember::UpdateFrom(const DataWrapper& newData) {
    // Tested first, because TextOf would give an empty text and wipe out the known name. The
    // numbers need no test, as their present value is the default.
    if (newData.ContainsKey("playerName")) playerName = TextOf(newData, "playerName");
    timeWonYesterday = newData.GetNumberOrDefault("timeWonYesterday", timeWonYesterday);
    timeWonToday = newData.GetNumberOrDefault("timeWonToday", timeWonToday);
    memberStatus = static_cast<int>(newData.GetNumberOrDefault("memberStatus", memberStatus));
    totalMedals = static_cast<int>(newData.GetNumberOrDefault("totalMedals", totalMedals));
}

bool AllianceMember::HasWonToday(std::int64_t now) const {
    return IsOnDayOf(now, timeWonToday);
}

bool AllianceMember::HasWonYesterday(std::int64_t now) const {
    // timeWonToday may have been received before midnight and then belongs to yesterday. If days
    // start at multiples of 86400, a win at 100000 asked about at 180000 is looked for around
    // 93600, in the day from 86400, and is found.
    return IsOnDayOf(now - DAY, timeWonToday) || IsOnDayOf(now - DAY, timeWonYesterday);
}

// --- Groups ----------------------------------------------------------------------------------------------------------

AllianceDoc::AllianceDoc(const DataWrapper& data)
    : allianceId(TextOf(data, "allianceId")),
      allianceName(TextOf(data, "allianceName")),
      allianceDescription(TextOf(data, "allianceDescription")),
      allianceOwnerName(TextOf(data, "allianceOwnerName")),
      owner(TextOf(data, "owner")),
      numMembers(NumberOf(data, "numMembers")),
      maxTeamSize(NumberOf(data, "maxTeamSize")),
      totalMedals(NumberOf(data, "totalMedals")),
      hasAsked(data.ContainsKey("hasAsked") && data.GetBoolean("hasAsked")) {
    if (!data.ContainsKey("members")) return;
    constexpr std::size_t MOST_MEMBERS = 200;  // each has a place on the screen, and a host may send any number
    for (const DataWrapper& member : data.GetChildDataList("members")) {
        // The limit applies in the order in which the members were sent, before they are sorted.
        if (members.size() == MOST_MEMBERS) break;
        members.emplace_back(member);
    }
    // Stable, so members with equal times keep the order in which they were sent.
    std::ranges::stable_sort(members, ComesBefore);
}

void AllianceDoc::UpdateMember(const DataWrapper& newData, const std::string& playerId) {
    const auto member = std::ranges::find(members, playerId, &AllianceMember::playerId);
    // An unknown id changes nothing. A known member keeps its place in the list, since sorting
    // happens only when the document is made.
    if (member != members.end()) member->UpdateFrom(newData);
}

void AllianceDoc::TryRemoveMember(const std::string& playerId) {
    const auto member = std::ranges::find(members, playerId, &AllianceMember::playerId);
    if (member != members.end()) members.erase(member);
}

const AllianceMember* AllianceDoc::GetMemberWithId(const std::string& playerId) const {
    const auto member = std::ranges::find(members, playerId, &AllianceMember::playerId);
    // Points into the list, so it must not be kept beyond a removal or any other change of the
    // list.
    return member == members.end() ? nullptr : &*member;
}

std::vector<std::string> AllianceDoc::GetIdsOfAllianceMembers() const {
    std::vector<std::string> ids;
    std::ranges::transform(members, std::back_inserter(ids), &AllianceMember::playerId);
    return ids;
}

int AllianceDoc::CountRequests() const {
    // People who have asked to join are in the same list as the members, told apart only by their
    // status.
    return static_cast<int>(std::ranges::count_if(
        members, [](const AllianceMember& member) { return member.Is(AllianceMemberStatus::REQUESTED); }));
}

bool AllianceDoc::AnyMembersWonYesterday(std::int64_t now) const {
    return std::ranges::any_of(members, [now](const AllianceMember& member) {
        // A request does not count, even when the one who asks has won.
        return !member.Is(AllianceMemberStatus::REQUESTED) && member.HasWonYesterday(now);
    });
}

// --- What members tell about themselves ------------------------------------------------------------------------------

int AllianceDoc::GetNumMembersReady(const TeamMemberInfo& information) const {
    // A group without members gives 1 and not 0. With members, those missing from the table are
    // not counted, so the result can be 0.
    if (members.empty()) return 1;
    return static_cast<int>(std::ranges::count_if(members, [&](const AllianceMember& member) {
        const auto known = information.find(member.playerId);
        return known != information.end() && known->second.IsReady();
    }));
}

int AllianceDoc::GetNumMembersInRoom(const TeamMemberInfo& information) const {
    if (members.empty()) return 1;
    return static_cast<int>(std::ranges::count_if(members, [&](const AllianceMember& member) {
        const auto known = information.find(member.playerId);
        return known != information.end() && !known->second.currentRoomID.empty();
    }));
}

std::string AllianceDoc::GetOwnerRoomID(const TeamMemberInfo& information) const {
    for (const AllianceMember& member : members) {
        const auto known = information.find(member.playerId);
        // An owner who is missing from the table and one who is in no room both give an empty
        // text, so the caller cannot tell them apart.
        if (member.Is(AllianceMemberStatus::OWNER) && known != information.end()) return known->second.currentRoomID;
    }
    return "";
}

}  // namespace zandrel
