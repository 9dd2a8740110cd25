// What the members of a team tell about themselves, and messages about members of all groups.

#include <algorithm>

#include "accounts/ABConfigManager.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/connection/GameServerManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"
#include "system/Settings.h"

namespace zandrel {

// --- The player's own part -------------------------------------------------------------------------------------------

AllianceManager::Json AllianceManager::GetCurrentMemberInformation() const {
    const GameManager& hub = gameManager;
    const MetagameManager& metagame = *hub.metagameManager;
    const GameServerManager& server = *hub.gameServerManager;
    // The keys are the ones the constructor of AllianceMemberInformation reads back on the other
    // side, so a key renamed here must be renamed there too. Outside of a room currentRoomID is
    // sent as an empty text rather than left out.
    return {{"selectedCharacter", static_cast<int>(hub.desiredPlayerType)},
            {"selectedAbility", static_cast<int>(hub.desiredAbilityType)},
            {"characterSkin", metagame.GetSkinSelectedForCharacter(hub.desiredPlayerType)},
            {"characterMedals", metagame.GetMedalsForCharacterObjectType(hub.desiredPlayerType)},
            {"characterMetaLevel", metagame.GetMetaLevelForObjectType(hub.desiredPlayerType)},
            {"abilityMetaLevel", metagame.GetMetaLevelForAbilityType(hub.desiredAbilityType)},
            {"readyState", static_cast<int>(gameManager.people->teamStart->GetPlayReadyState())},
            {"uiState", 0},
            {"gsPlayerId", hub.backendService->GetPlayerID()},
            {"currentRoomID", server.InRoom() ? server.RoomID() : ""},
            {"playerName", gameManager.GetPlayerNameForConnection()}};
}

// Without a team document there is no allianceId to send under, so the call does nothing.
void AllianceManager::SendCurrentMemberInformation() {
    if (const AllianceDoc* doc = GetAllianceDoc(AllianceType::TEAM)) {
        gameManager.backendService->SetTeamMemberInfo(doc->allianceId, GetCurrentMemberInformation());
    }
}

void AllianceManager::UpdateMemberInfoForTeamIfNecessary() {
    if (IsOnTeamWithOtherMembers()) SendCurrentMemberInformation();
}

// Here only the owner of a team of two or more sends, while UpdateMemberInfoForTeamIfNecessary
// does so for an owner and a plain member alike. What is sent holds currentRoomID, so it has to be
// gathered after the room is entered.
void AllianceManager::OnConnectedToPhotonRoom() {
    if (GetCountOfMembersInAlliance(AllianceType::TEAM) > 1 && IsOwner(AllianceType::TEAM)) {
        SendCurrentMemberInformation();
    }
}

// --- What the others tell --------------------------------------------------------------------------------------------

const AllianceMemberInformation* AllianceManager::GetTeamMemberInfo(const std::string& playerId) const {
    // The pointer leads into team.memberInfo itself and must not be kept beyond the life of that
    // entry. Null means that nothing has come from this player yet.
    const auto known = team.memberInfo.find(playerId);
    return known == team.memberInfo.end() ? nullptr : &known->second;
}

void AllianceManager::SetTeamMemberInfo(AllianceMemberInformation information) {
    // Checked before the map is touched, because the lookup with brackets below would create an
    // entry even without a team.
    if (!IsMemberOfAlliance(AllianceType::TEAM)) {
        Log().Error("No team data available to update player {0}", information.gsPlayerId);
        return;
    }
    // A first message creates an empty entry here, whose activityLocId is empty as well.
    AllianceMemberInformation& known = team.memberInfo[information.gsPlayerId];
    // The activity arrives through SetTeamMemberActivity and is not part of this message. It must
    // be carried over before the next line replaces the whole record, or each update would wipe
    // it.
    information.activityLocId = known.activityLocId;
    known = std::move(information);
    // Listeners get a copy, so what they hold does not change when the entry is written again.
    TeammateMemberInformationChangedEvent.Raise(AllianceMemberInformation(known));
}

void AllianceManager::SetTeamMemberActivity(const std::string& playerId, const std::string& activityLocId) {
    if (!IsMemberOfAlliance(AllianceType::TEAM)) {
        Log().Error("No team data available to update player {0}", playerId);
        return;
    }
    // If the activity comes first, this creates a record with default values: readyState is 0, so
    // IsReady is false until SetTeamMemberInfo fills in the rest.
    AllianceMemberInformation& known = team.memberInfo[playerId];
    // A record just created has no id yet, and listeners need it to tell whose record it is.
    known.gsPlayerId = playerId;
    known.activityLocId = activityLocId;
    TeammateMemberInformationChangedEvent.Raise(AllianceMemberInformation(known));
}

int AllianceManager::GetCountOfReadyMembersInAlliance(AllianceType type) const {
    const AllianceDoc* doc = GetAllianceDoc(type);
    // Without a document the player counts as a group of one, and that one as ready. The type
    // chooses the document, but the ready states are looked up in the team's information whatever
    // the type.
    return doc ? doc->GetNumMembersReady(team.memberInfo) : 1;
}

int AllianceManager::GetCountOfInRoomMembersInAlliance(AllianceType type) const {
    const AllianceDoc* doc = GetAllianceDoc(type);
    return doc ? doc->GetNumMembersInRoom(team.memberInfo) : 1;
}

std::string AllianceManager::GetOwnerRoomID(AllianceType type) const {
    const AllianceDoc* doc = GetAllianceDoc(type);
    return doc ? doc->GetOwnerRoomID(team.memberInfo) : "";
}

// --- Who is there ----------------------------------------------------------------------------------------------------

bool AllianceManager::IsOnline(const std::string& playerId) const {
    // A player without a known status is neither online nor away, so IsAway is not the opposite of
    // IsOnline: both are false for them.
    const UserConnectionStatusData* status = gameManager.backendService->GetUserConnectionStatus(playerId);
    return status && status->IsOnline();
}

bool AllianceManager::IsAway(const std::string& playerId) const {
    const UserConnectionStatusData* status = gameManager.backendService->GetUserConnectionStatus(playerId);
    return status && !status->IsOnline();
}

bool AllianceManager::IsPlaying(const std::string& playerId) const {
    const UserConnectionStatusData* status = gameManager.backendService->GetUserConnectionStatus(playerId);
    // Loading does not count as playing here, though OnPresence and the rows of members treat the
    // two alike as being busy.
    return status && status->IsOnline() &&
           ActivityLocStringToStatusActivity(status->activity) == StatusActivity::Playing;
}

// The result points into the members of the document, so it holds only as long as that list is
// left as it is. It is null without a document or when no member qualifies.
const AllianceMember* AllianceManager::GetMostRecentlyOnline(AllianceType type,
                                                             const std::set<std::string>& ignoreIds) const {
    const AllianceDoc* doc = GetAllianceDoc(type);
    if (!doc) return nullptr;
    const AllianceMember* latest = nullptr;
    std::int64_t latestChange = 0;
    for (const AllianceMember& member : doc->members) {
        if (ignoreIds.contains(member.playerId) || !IsOnline(member.playerId)) continue;
        // IsOnline was true just above, which it can only be when a status exists.
        const std::int64_t change = gameManager.backendService->GetUserConnectionStatus(member.playerId)->last_changed;
        // Starting from 0, a member whose last_changed is 0 is never chosen. Equal times keep the
        // earlier member: with 50, 80 and 80 the second one is returned.
        if (change <= latestChange) continue;
        latestChange = change;
        latest = &member;
    }
    return latest;
}

void AllianceManager::OnPresence(const std::string& playerId, const UserConnectionStatusData& status) {
    // Empty stands for offline. An online player is reduced to Playing, Loading or Lobby, so a
    // change between two other activities counts as no change and raises nothing.
    std::optional<StatusActivity> now;
    if (status.IsOnline()) {
        const StatusActivity doing = ActivityLocStringToStatusActivity(status.activity);
        const bool isBusy = doing == StatusActivity::Playing || doing == StatusActivity::Loading;
        now = isBusy ? doing : StatusActivity::Lobby;
    }
    const auto known = presence.find(playerId);
    // A player not yet in the map differs from one stored as offline: the first report is stored
    // and announced even if it says offline, a second such report is dropped here.
    if (known != presence.end() && known->second == now) return;
    // Must be read before the next line overwrites the entry that known points to.
    const bool wasOnline = known != presence.end() && known->second;
    presence[playerId] = now;
    PresenceChanged.Raise();
    // Going from Lobby to Playing raises PresenceChanged but stops here, since the player was
    // online already.
    if (!now || wasOnline) return;
    // The place in groups is the number of the AllianceType. Somebody who is both a friend and in
    // the team is announced once for each of these groups.
    for (std::size_t index = 0; index < groups.size(); ++index) {
        const AllianceMember* member = groups[index].doc ? groups[index].doc->GetMemberWithId(playerId) : nullptr;
        if (member) onAllianceMemberCameOnline.Raise(static_cast<AllianceType>(index), AllianceMember(*member));
    }
}

// --- Messages --------------------------------------------------------------------------------------------------------

void AllianceManager::OnMemberMessage(const DataWrapper& data) {
    // One past the last real type stands for a message without allianceType. It must never reach
    // Of, which needs a real group.
    constexpr auto ANY = static_cast<std::int64_t>(AllianceType::NUM_TYPES);
    if (!data.ContainsKey("changeStatus")) {
        Log().Warn("AllianceUpdateMemberInformationMessage message missing allianceType or changestatus");
        return;
    }
    const auto status = static_cast<ChangeStatus>(data.GetNumber("changeStatus"));
    const std::int64_t number = data.GetNumberOrDefault("allianceType", ANY);
    const bool hasDocument = data.ContainsKey("allianceDoc") && !data.IsNull("allianceDoc");
    // A document or a removal must say which group it belongs to. A missing type passes only for
    // the other messages, of which UPDATE then looks through all groups.
    if (number < 0 || number > ANY || (number == ANY && (hasDocument || status == ChangeStatus::REMOVE))) {
        Log().Error("A message about members names no group: {0}", data.AsJSONString());
        return;
    }
    const auto type = static_cast<AllianceType>(number);
    if (hasDocument || status == ChangeStatus::REMOVE) {
        // Tested before anything changes, so an overdue message leaves both the document and the
        // list of friends as they are.
        if (IsOverdue(type, data)) return;
        // It stays empty for a REMOVE without a document, and UpdateAllianceDoc is then handed no
        // document for the group.
        std::optional<AllianceDoc> document;
        if (hasDocument) document.emplace(*data.GetChildData("allianceDoc"));
        UpdateAllianceDoc(type, std::move(document));
        // Comes after UpdateAllianceDoc, as the ids are to be gathered with the change already
        // made.
        gameManager.backendService->SetFriends(GetAllFriendsAndMemberIds());
        return;
    }
    // An ADD without a document changes nothing and only announces what is already known, which
    // may be null.
    if (status == ChangeStatus::ADD && number != ANY) {
        Of(type).events.AllianceDataUpdated.Raise(GetAllianceDoc(type));
    }
    if (status != ChangeStatus::UPDATE) {
        if (status != ChangeStatus::ADD) Log().Error("AllianceChangeStatus not implemented");
        return;
    }
    // A missing playerId becomes an empty text. UpdateMember then returns for each group that has
    // no member with such an id.
    const std::string playerId = data.GetString("playerId").value_or("");
    for (std::size_t index = 0; index < groups.size(); ++index) {
        if (number == ANY || number == static_cast<std::int64_t>(index)) {
            UpdateMember(static_cast<AllianceType>(index), data, playerId);
        }
    }
}

/// Not a new document, to which each member of a team answers by telling about themselves: they would do so for ever.
void AllianceManager::UpdateMember(AllianceType type, const DataWrapper& data, const std::string& playerId) {
    std::optional<AllianceDoc>& known = Of(type).doc;
    if (!known || !known->HasMemberWithId(playerId)) return;
    // Only the team keeps such information. It is stored before AllianceDataUpdated is raised
    // below, so that listeners who then ask for GetTeamMemberInfo find the new state.
    if (type == AllianceType::TEAM && data.ContainsKey("memberInformation")) {
        if (const auto information = data.GetChildData("memberInformation")) {
            SetTeamMemberInfo({playerId, *information});
        }
    }
    // The document is edited in place and not replaced, so this path does not pass through
    // UpdateAllianceDoc.
    known->UpdateMember(data, playerId);
    Of(type).events.AllianceDataUpdated.Raise(&*known);
    WaitingChanged.Raise();
}

void AllianceManager::NotifyInviteReceived(const DataWrapper& data) {
    // Invitations are held back only outside of the lobby and only if the setting is not 0.
    // Without the setting they come through during a match as well.
    const bool disturbs = gameManager.gameState != GameState::LOBBY &&
                          gameManager.services.settings.GetInt("DISABLE_INVITES_DURING_PLAY", 0) != 0;
    // Matches with simplified controls are played alone.
    const bool playsAlone = gameManager.abConfigManager->GetString("simplified_controls", "ORIGINAL") == "SIMPLIFIED";
    const auto document = data.GetChildData("allianceDoc");
    if (!disturbs && !playsAlone && document) InviteReceived.Raise(AllianceDoc(*document));
}

bool AllianceManager::WasJustInvited(const std::string& playerName) const {
    constexpr double SECONDS_TO_ANSWER = 60;
    const auto invited = team.recentlyInvited.find(playerName);
    // An invitation may be older than this and still be in the map, because
    // CheckIfInvitedJoinedTeam looks at a far longer span. Its presence alone therefore says
    // nothing.
    return invited != team.recentlyInvited.end() &&
           gameManager.GetClock().Seconds() - invited->second < SECONDS_TO_ANSWER;
}

void AllianceManager::CheckIfInvitedJoinedTeam() {
    constexpr double SECONDS_UNTIL_CHANCE = 3600;
    for (const AllianceMember& member : GetAllianceDoc(AllianceType::TEAM)->members) {
        // Invitations are kept by player name and not by id, as in WasJustInvited.
        const auto invited = team.recentlyInvited.find(member.playerName);
        if (invited == team.recentlyInvited.end()) continue;
        // An invitation at second 100 still counts at second 3700, as the difference is exactly
        // 3600, but not at 3701.
        if (gameManager.GetClock().Seconds() - invited->second <= SECONDS_UNTIL_CHANCE) {
            LogSocialMetric("team_invite_accepted", nullptr, AllianceType::TEAM);
        }
        // Erased even when it came too late, so one invitation is counted at most once. The loop
        // ends right after it, and a call therefore settles one invitation at most.
        team.recentlyInvited.erase(invited);
        return;
    }
}

}  // namespace zandrel
