#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "client/people/AllianceMemberInformation.h"
#include "core/Signal.h"

namespace zandrel {

class DataWrapper;

/// How somebody belongs to a group of players.
enum class AllianceMemberStatus { INVITED = 0, MEMBER = 1, ADMIN = 2, OWNER = 3, REQUESTED = 4 };

/// One of a group, as the backend knows them. Times are seconds since 1970.
struct AllianceMember {
    explicit AllianceMember(const DataWrapper& data);
    /// Somebody of whom nothing else is known.
    AllianceMember(std::string id, std::string name) : playerId(std::move(id)), playerName(std::move(name)) {}
    /// Takes what is there and keeps the rest.
    void UpdateFrom(const DataWrapper& newData);

    bool Is(AllianceMemberStatus status) const { return memberStatus == static_cast<int>(status); }
    /// For somebody who only wishes to belong to it, or is wished to.
    bool HasJoined() const { return !Is(AllianceMemberStatus::INVITED) && !Is(AllianceMemberStatus::REQUESTED); }
    /// On the day that holds this moment, or on the one before.
    bool HasWonToday(std::int64_t now) const;
    bool HasWonYesterday(std::int64_t now) const;

    std::string playerId;
    std::string playerName;
    std::int64_t timeWonYesterday = 0;
    std::int64_t timeWonToday = 0;
    int memberStatus = 0;
    int totalMedals = 0;
};

/// A team, a list of friends or an alliance, as the backend describes it. Also one that somebody invites to.
struct AllianceDoc {
    explicit AllianceDoc(const DataWrapper& data);

    /// Nothing for somebody who is not in it.
    void UpdateMember(const DataWrapper& newData, const std::string& playerId);
    void TryRemoveMember(const std::string& playerId);
    const AllianceMember* GetMemberWithId(const std::string& playerId) const;
    bool HasMemberWithId(const std::string& playerId) const { return GetMemberWithId(playerId) != nullptr; }
    std::vector<std::string> GetIdsOfAllianceMembers() const;

    int CountRequests() const;
    bool HasRequests() const { return CountRequests() > 0; }
    bool AnyMembersWonYesterday(std::int64_t now) const;
    bool GetIsFull() const { return numMembers >= maxTeamSize; }

    // From what the members of a team tell about themselves.

    int GetNumMembersReady(const TeamMemberInfo& information) const;
    int GetNumMembersInRoom(const TeamMemberInfo& information) const;
    /// Where the others have to go; empty while it is not known.
    std::string GetOwnerRoomID(const TeamMemberInfo& information) const;

    std::string allianceId;
    std::string allianceName;  // of a team, its code
    std::string allianceDescription;
    std::string allianceOwnerName;
    std::string owner;
    int numMembers = 0;
    int maxTeamSize = 0;
    int totalMedals = 0;
    bool hasAsked = false;                // the player, who has no answer yet
    std::vector<AllianceMember> members;  // the owner first, then who has won last
};

/// What a player has to do with a group.
struct AllianceData {
    std::string allianceId;
    std::int64_t lastCollectionTime = 0;  // of the daily reward, in seconds since 1970
};

struct AllianceDataEvents {
    Signal<const AllianceDoc*> AllianceDataUpdated;  // none after the player has left
    Signal<const std::vector<AllianceDoc>&> InviteDataUpdated;
    Signal<const std::vector<AllianceDoc>&> AvailableListUpdated;
};

}  // namespace zandrel
