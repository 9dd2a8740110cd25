#pragma once

#include <array>
#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "accounts/DrovanBackendService.h"
#include "client/app/AllianceType.h"
#include "client/app/ClientManager.h"
#include "client/people/AllianceDoc.h"
#include "core/Routine.h"
#include "core/Signal.h"

namespace zandrel {

/// The people whom the player plays with: the team of the next match, friends, and the alliance. The backend decides
/// who belongs to them. Whatever it answers is known here before anybody else hears of the answer.
class AllianceManager final : public ClientManager {
public:
    using Json = DrovanBackendService::Json;
    using Response = DrovanBackendService::Response;
    using ResultResponse = std::function<void(const std::string& result)>;

    explicit AllianceManager(GameManager& hub);

    // --- What is known ----------------------------------------------------------------------------------------------

    /// None outside of such a group. Ask anew each time: news replaces it.
    const AllianceDoc* GetAllianceDoc(AllianceType type) const;
    bool IsMemberOfAlliance(AllianceType type) const { return GetAllianceDoc(type) != nullptr; }
    bool IsOnTeam() const;
    bool IsOnTeamWithOtherMembers() const;
    bool IsOwner(AllianceType type) const;
    bool IsOwner(AllianceType type, const std::string& playerID) const;
    /// At least 1: the player.
    int GetCountOfMembersInAlliance(AllianceType type) const;
    std::vector<std::string> GetIdsOfAllianceMembers(AllianceType type) const;
    struct Acquaintances {
        int friends = 0;
        int allianceMembers = 0;
    };
    Acquaintances CountFriendsAndAllianceColleaguesInTeam() const;
    /// Of all three groups, without the player.
    std::set<std::string> GetAllFriendsAndMemberIds() const;
    const std::vector<AllianceDoc>& GetInvites(AllianceType type) const { return Of(type).invites; }
    const std::vector<AllianceDoc>& GetAvailableAlliances() const {
        return Of(AllianceType::ALLIANCE).availableAlliances;
    }
    /// Whom the player has played with lately, and could ask to be friends.
    const std::vector<AllianceMember>& GetPeopleMet() const { return peopleMet; }
    bool IsRewardAvailable(AllianceType type) const;
    /// For an answer of the player: who invites, and who would like to join what the player leads.
    int CountWaiting(AllianceType type) const;

    /// What has changed in a group of this kind.
    AllianceDataEvents& Listeners(AllianceType type) { return Of(type).events; }
    /// The player belongs to a group no more, whoever has ended that. What holds for one group alone is forgotten here;
    /// news of the next one come after it.
    Signal<AllianceType> AllianceQuitEvent;
    Signal<> WaitingChanged;

    // --- What members of the team tell about themselves --------------------------------------------------------------

    Json GetCurrentMemberInformation() const;
    void SendCurrentMemberInformation();
    void UpdateMemberInfoForTeamIfNecessary();
    /// The others follow the owner into the match.
    void OnConnectedToPhotonRoom();
    const AllianceMemberInformation* GetTeamMemberInfo(const std::string& playerId) const;
    int GetCountOfReadyMembersInAlliance(AllianceType type) const;
    int GetCountOfInRoomMembersInAlliance(AllianceType type) const;
    std::string GetOwnerRoomID(AllianceType type) const;
    /// None when nobody but those to ignore is online.
    const AllianceMember* GetMostRecentlyOnline(AllianceType type, const std::set<std::string>& ignoreIds) const;
    bool IsOnline(const std::string& playerId) const;
    /// Not for somebody of whom nothing is known yet.
    bool IsAway(const std::string& playerId) const;
    /// In a match, where no invitation is answered.
    bool IsPlaying(const std::string& playerId) const;

    Signal<const AllianceMemberInformation&> TeammateMemberInformationChangedEvent;
    Signal<AllianceType, const AllianceMember&> onAllianceMemberCameOnline;
    /// Somebody came, went, or began or ended a match. Whatever else they do is not raised here.
    Signal<> PresenceChanged;
    /// Into the team, and it may still take them a moment.
    bool WasJustInvited(const std::string& playerName) const;
    /// Somebody wants the player in their team.
    Signal<const AllianceDoc&> InviteReceived;

    // --- What changes the groups ------------------------------------------------------------------------------------
    // Callbacks may be none. The player is told of whatever fails, unless it is said here.

    void AllianceGetMyData(AllianceType type);
    void AllianceListAlliances(AllianceType type);
    void AllianceCreate(AllianceType type, const std::string& name, const std::string& description);
    /// The backend gives it a code, by which others join.
    void AllianceCreateTeam(Response onComplete);
    void AllianceCreateTeamAndInvite(const std::string& playerName, Response onComplete);
    void AllianceEdit(AllianceType type, const std::string& name, const std::string& description, int maxTeamSize);
    /// Tells the caller alone how it went.
    void AllianceInvite(AllianceType type, const std::string& playerName, Response onComplete);
    void RequestAllianceMembership(const std::string& allianceId, const std::string& allianceName, AllianceType type);
    void AcceptFriendRequest(const std::string& friendId, Response onComplete);
    /// By the id of an invitation, or by the code of a team. With a callback only that hears how it went.
    void JoinInvitedAlliance(const std::string& allianceId, const std::string& allianceName, AllianceType type,
                             Response onComplete);
    void AllianceRemoveInvite(const std::string& allianceId, AllianceType type);
    void AcceptAllianceMembershipRequest(AllianceType type, const std::string& playerId, const std::string& playerName);
    void RemoveAllianceMember(AllianceType type, const std::string& userId);
    /// The player is out at once, whatever the backend answers.
    void AllianceQuitWithoutConfirmation(AllianceType type, ResultResponse onComplete = {});
    void AllianceQuitWithConfirmation(AllianceType type);
    void AllianceUpdateWin(AllianceType type);
    /// For developers: as if the player's wins of yesterday waited to be collected.
    void AllianceCheat(AllianceType type);
    void AllianceCollectReward(AllianceType type, std::function<void(const std::string& result, int keys)> onComplete);

    // --- Screens ----------------------------------------------------------------------------------------------------

    /// Opens friends or the alliance. A team has its place at home and is fetched anew.
    void Load(AllianceType type);
    /// Looks through them and closes them, for a play-through without people.
    Routine TestSocialUI();

    // --- Dialogs ----------------------------------------------------------------------------------------------------

    /// Who won yesterday, and the keys for it. Nothing for who is in none.
    void ShowAllianceCollectReward(AllianceType type);
    /// Who waits for the player's answer.
    void AllianceRequests(AllianceType type);

    void LogSocialMetric(const std::string& subCat, const DataWrapper* serverResponse, AllianceType type) const;

private:
    /// What holds for one team alone. Each team begins with a new one.
    struct OfOneTeam {
        TeamMemberInfo memberInfo;
        std::map<std::string, double> recentlyInvited;  // names, and when they were invited
    };
    struct Group {
        std::optional<AllianceDoc> doc;
        std::optional<AllianceData> data;
        std::vector<AllianceDoc> invites;
        std::vector<AllianceDoc> availableAlliances;
        std::int64_t edition = 0;  // of the newest answer
        AllianceDataEvents events;
        /// One after the other, the first is under way. They could overtake each other, and who leaves a team and forms
        /// a new one at once would then belong to neither.
        std::deque<std::function<void()>> requests;
    };
    enum class ChangeStatus { ADD = 0, UPDATE = 1, REMOVE = 2 };

    Group& Of(AllianceType type) { return groups.at(static_cast<std::size_t>(type)); }
    const Group& Of(AllianceType type) const { return groups.at(static_cast<std::size_t>(type)); }

    void RefreshTeam();
    void OnAllianceDataReceived(const DataWrapper& data);
    void OnMessage(const std::string& messageID, const DataWrapper& data);
    void OnMemberMessage(const DataWrapper& data);
    void NotifyInviteReceived(const DataWrapper& data);
    /// An answer may have been overtaken by later news.
    bool IsOverdue(AllianceType type, const DataWrapper& data);
    void UpdateAllAllianceData(AllianceType type, const DataWrapper& data);
    /// The only way into a group and out of it, which none is. Tells of each change.
    void UpdateAllianceDoc(AllianceType type, std::optional<AllianceDoc> document);
    void FollowTeam();
    void CheckIfInvitedJoinedTeam();
    void ForgetPlayer();

    void SetTeamMemberInfo(AllianceMemberInformation information);
    void SetTeamMemberActivity(const std::string& playerId, const std::string& activityLocId);
    void UpdateMember(AllianceType type, const DataWrapper& data, const std::string& playerId);
    void OnPresence(const std::string& playerId, const UserConnectionStatusData& status);

    void SendHttpEvent(AllianceType type, const std::string& function, const Json& attributes, Response callback);
    /// The same, while nothing can be used.
    void Ask(AllianceType type, const std::string& function, const std::string& spinnerKey, const Json& attributes,
             Response callback);
    void RemoveMember(AllianceType type, const std::string& userId);
    void SendQuit(AllianceType type, const std::string& spinnerKey, Response callback);

    std::array<Group, static_cast<std::size_t>(AllianceType::NUM_TYPES)> groups;
    OfOneTeam team;
    /// What is seen of friends and members; none for who is away.
    std::map<std::string, std::optional<StatusActivity>> presence;
    std::vector<AllianceMember> peopleMet;
    bool isDatabaseConnected = false;
    std::vector<Subscription> subscriptions;
};

}  // namespace zandrel
