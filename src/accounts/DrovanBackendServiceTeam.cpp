/*
 * Takes in what arrives unasked, messages and changed team documents, and passes it to signals and
 * data handlers. A named message goes through the branch for its kind, then to MessageReceived,
 * then to Dispatch. The team's paths are followed through the database channels, and teamListeners
 * keeps each path with the listener number that its removal needs. The writers at the end use the
 * same paths that the listeners follow.
 */
#include <algorithm>
#include <utility>

#include "accounts/DrovanBackendService.h"
#include "core/LoggerBase.h"

namespace zandrel {

namespace {

std::string TeamPath(const std::string& allianceId) {
    return "team_lobby_data/" + allianceId;
}

/// Beside those that are handled here.
bool IsKnown(const std::string& messageID) {
    return messageID == "AllianceUpdateMemberInformationMessage" || messageID == "AllianceNotifyInviteMessage" ||
           messageID == "AccountChanged";
}

}  // namespace

void DrovanBackendService::HandleMessage(const RealtimeMessage& message) {
    // Counted before any handler runs: a reading of the account under way may now be older than
    // this message. Read compares the count and loads again, and SendNow takes a moved count as a
    // reason to load too.
    if (message.data.ContainsKey("serverResponses")) ++accountNews;
    Guard(around.logger, "DrovanBackendService.OnMessageReceived " + message.messageID, [&] {
        if (message.messageID == "UserOnlineStatusChanged") {
            HandleOnlineStatus(message.data);
        } else if (message.messageID == "PlayerMatchResult" || message.messageID == "UpdateUserState") {
            around.serverResponses.HandleServerResponse(message.data);
        } else if (!message.messageID.empty() && !IsKnown(message.messageID)) {
            // Only logged: the message is still raised and dispatched below.
            around.logger.Warn("Unexpected message received. extCode: {0}", message.messageID);
        }
        if (!message.messageID.empty()) {
            MessageReceived.Raise(message.messageID, message.data);
        }
        Dispatch(message.data);
    });
}

void DrovanBackendService::HandleOnlineStatus(const DataWrapper& message) {
    const std::string player = message.GetString("playerId").value_or("");
    const std::string text = message.GetString("onlineStatus").value_or("");
    const Json read = ReadJson(text);
    if (!text.empty() && !read.is_object()) {
        // There is no return here, so the player's entry is replaced and listeners are told all
        // the same.
        around.logger.Error("Error parsing online status. JSON: {0} \nexception:\n{1}", text, "it is no object");
    }
    const DataWrapper status(read);
    UserConnectionStatusData& known = connectionStatus[player];
    // Replaces the whole entry: {"state":"online"} alone gives online, last_changed 0 and an empty
    // activity, whatever was known before.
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
    // Points into the map, so a later message about this player changes what the caller sees
    // through it.
    return known == connectionStatus.end() ? nullptr : &known->second;
}

/// Members who stay are not asked for again. The lobby is: its document may have come before the team's.
void DrovanBackendService::SetTeamListeners(const std::string& allianceId, const std::vector<std::string>& memberIds) {
    std::map<std::string, DatabaseChannels::SnapshotCallback> wanted;
    for (const std::string& member : memberIds) {
        wanted[TeamPath(allianceId) + "/member_info/" + member] = [this, member](const auto&, const std::string& json) {
            if (!json.empty()) TeamMemberInfoChanged.Raise(member, DataWrapper(ReadJson(json), &around.logger));
        };
        wanted["connection_status/" + member] = [this, member](const auto&, const std::string& json) {
            const DataWrapper status(ReadJson(json));
            // A status without an activity is passed over, so listeners do not take it for an
            // empty one.
            if (!status.ContainsKey("activity")) return;
            TeamMemberActivityChanged.Raise(member, status.GetString("activity").value_or(""));
        };
    }
    DatabaseChannels& channels = around.firebaseManager.Channels();
    // Runs before the lobby is added to wanted, which is why the lobby's listener is dropped and
    // added anew each time. If members p and q become p and r in the same team, p's two paths
    // stay, q's two and the lobby go, and r's two and the lobby are added.
    std::erase_if(teamListeners, [&](const auto& followed) {
        if (wanted.contains(followed.first)) return false;
        channels.RemoveDatabaseUpdateListener(followed.first, followed.second);
        return true;
    });
    wanted[TeamPath(allianceId) + "/lobby"] = [this](const auto&, const std::string& json) {
        Dispatch(DataWrapper({{"lobby", ReadJson(json)}}, &around.logger));
    };
    for (auto& [path, callback] : wanted) {
        if (teamListeners.contains(path)) continue;
        teamListeners[path] = channels.AddDatabaseUpdateListener(path, std::move(callback));
    }
}

void DrovanBackendService::StopTeamListeners() {
    // The map is emptied before the first removal, so no listener is removed twice.
    for (const auto& [path, listener] : std::exchange(teamListeners, {}))
        around.firebaseManager.Channels().RemoveDatabaseUpdateListener(path, listener);
}

void DrovanBackendService::UpdateLobby(const std::string& allianceId, const Json& lobby) {
    around.firebaseManager.Channels().DatabaseSet(TeamPath(allianceId) + "/lobby", lobby);
}

void DrovanBackendService::SetTeamMemberInfo(const std::string& allianceId, const Json& memberInformation) {
    // Without a player the ID is empty, and the path below would name no member.
    if (!IsAuthenticatedForMeta()) {
        around.logger.Warn("You're not logged in, can't update member info");
        return;
    }
    around.firebaseManager.Channels().DatabaseSet(TeamPath(allianceId) + "/member_info/" + GetPlayerID(),
                                                  memberInformation);
}

}  // namespace zandrel
