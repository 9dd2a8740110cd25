#include <algorithm>
#include <utility>

#include "accounts/DrovanBackendService.h"
#include "core/LoggerBase.h"

namespace zandrel {

namespace {

std::string TeamPath(const std::string& allianceId) {
    return "team_lobby_data/" + allianceId;
}

}  // namespace

void DrovanBackendService::HandleMessage(const RealtimeMessage& message) {
    Guard(around.logger, "DrovanBackendService.OnMessageReceived " + message.messageID, [&] {
        if (message.messageID == "UserOnlineStatusChanged") {
            HandleOnlineStatus(message.data);
        } else if (message.messageID == "PlayerMatchResult" || message.messageID == "UpdateUserState") {
            around.serverResponses.HandleServerResponse(message.data);
        }
        if (!message.messageID.empty()) {
            MessageReceived.Raise(message.messageID, message.data);
        }
        Dispatch(message.data);
    });
}

void DrovanBackendService::HandleOnlineStatus(const DataWrapper& message) {
    const std::string player = message.GetString("playerId").value_or("");
    const DataWrapper status(ReadJson(message.GetString("onlineStatus").value_or("")));
    UserConnectionStatusData& known = connectionStatus[player];
    known = {.state = status.GetStringOrDefault("state", "offline").value_or("offline"),
             .last_changed = status.GetNumberOrDefault("last_changed", 0),
             .activity = status.GetStringOrDefault("activity", "").value_or("")};
    socialConnectionStatusChanged.Raise(player, known);
}

void DrovanBackendService::SetFriends(std::set<std::string> friendIds) {
    friendIds.erase(GetPlayerID());
    around.firebaseManager.Channels().SetFriends(friendIds);
}

const UserConnectionStatusData* DrovanBackendService::GetUserConnectionStatus(const std::string& userId) const {
    const auto known = connectionStatus.find(userId);
    return known == connectionStatus.end() ? nullptr : &known->second;
}

void DrovanBackendService::SetTeamListeners(const std::string& allianceId, const std::vector<std::string>& memberIds) {
    StopTeamListeners();
    DatabaseChannels& channels = around.firebaseManager.Channels();
    teamListeners.push_back(channels.AddDatabaseUpdateListener(
        TeamPath(allianceId) + "/lobby", [this](const std::string&, const std::string& json) {
            Dispatch(DataWrapper({{"lobby", ReadJson(json)}}, &around.logger));
        }));
    for (const std::string& member : memberIds) {
        teamListeners.push_back(channels.AddDatabaseUpdateListener(
            TeamPath(allianceId) + "/member_info/" + member,
            [this, member](const std::string&, const std::string& json) {
                if (!json.empty()) TeamMemberInfoChanged.Raise(member, DataWrapper(ReadJson(json), &around.logger));
            }));
        teamListeners.push_back(channels.AddDatabaseUpdateListener(
            "connection_status/" + member, [this, member](const std::string&, const std::string& json) {
                const DataWrapper status(ReadJson(json));
                if (!status.ContainsKey("activity")) return;
                TeamMemberActivityChanged.Raise(member, status.GetString("activity").value_or(""));
            }));
    }
}

void DrovanBackendService::StopTeamListeners() {
    for (const int listener : std::exchange(teamListeners, {}))
        around.firebaseManager.Channels().RemoveListener(listener);
}

void DrovanBackendService::UpdateLobby(const std::string& allianceId, const Json& lobby) {
    around.firebaseManager.Channels().DatabaseSet(TeamPath(allianceId) + "/lobby", lobby);
}

void DrovanBackendService::SetTeamMemberInfo(const std::string& allianceId, const Json& memberInformation) {
    if (!IsAuthenticatedForMeta()) return;
    around.firebaseManager.Channels().DatabaseSet(TeamPath(allianceId) + "/member_info/" + GetPlayerID(),
                                                  memberInformation);
}

}  // namespace zandrel
