/*
 * Keeps what the backend last told about the player's team, friends and alliance, one Group for
 * each, and passes changes on to listeners. Data arrives in OnAllianceDataReceived, which hands
 * each type's part to UpdateAllAllianceData; that drops overdue news and replaces only the parts
 * that were sent. A changed document goes through UpdateAllianceDoc, which also announces the end
 * of a group and, for a team, renews the listeners for its members. The questions about members,
 * owners and rewards are answered from this stored state without asking the backend.
 */
#include "client/people/AllianceManager.h"

#include <algorithm>

#include "accounts/CustomMetricsManager.h"
#include "client/app/GameManager.h"
#include "client/app/UnixTime.h"
#include "core/LoggerBase.h"

namespace zandrel {

namespace {

constexpr AllianceType ALL_TYPES[] = {AllianceType::TEAM, AllianceType::FRIENDS_LIST, AllianceType::ALLIANCE};

// The range constructor builds each document in place from its DataWrapper, which works although
// that constructor is explicit.
std::vector<AllianceDoc> ReadDocs(const std::vector<DataWrapper>& list) {
    return {list.begin(), list.end()};
}

// Nothing in gives nothing out, which UpdateAllianceDoc takes to mean that the player has no such
// group.
std::optional<AllianceDoc> ReadDoc(const std::optional<DataWrapper>& document) {
    return document ? std::optional<AllianceDoc>(*document) : std::nullopt;
}

}  // namespace

AllianceManager::AllianceManager(GameManager& hub) : ClientManager(hub) {
    DrovanBackendService& backend = *hub.backendService;
    subscriptions.push_back(
        hub.firebaseManager->Channels().OnDatabaseConnectionChanged.Subscribe([this](bool isConnected) {
            // Set before RefreshTeam, which reads it. This runs on losing the connection as well,
            // but then RefreshTeam asks for nothing.
            isDatabaseConnected = isConnected;
            for (Group& group : groups)
                group.edition = 0;  // a backend that was started anew may count from an earlier number
            RefreshTeam();
        }));
    subscriptions.push_back(backend.UserDataLoaded.Subscribe([this](const DataWrapper&) { RefreshTeam(); }));
    subscriptions.push_back(backend.AddDataHandler("alliances", [this](const std::optional<DataWrapper>& data) {
        // A call without data changes nothing; it does not mean that the groups are gone.
        if (data) OnAllianceDataReceived(*data);
    }));
    subscriptions.push_back(backend.MessageReceived.Subscribe(
        [this](const std::string& messageID, const DataWrapper& data) { OnMessage(messageID, data); }));
    subscriptions.push_back(
        backend.TeamMemberInfoChanged.Subscribe([this](const std::string& playerId, const DataWrapper& data) {
            SetTeamMemberInfo({playerId, data});
        }));
    subscriptions.push_back(
        backend.TeamMemberActivityChanged.Subscribe([this](const std::string& playerId, const std::string& activity) {
            SetTeamMemberActivity(playerId, activity);
        }));
    subscriptions.push_back(
        backend.onUserNameChanged.Subscribe([this](const std::string&) { UpdateMemberInfoForTeamIfNecessary(); }));
    subscriptions.push_back(backend.onAuthStateChanged.Subscribe([this] { presence.clear(); }));
    subscriptions.push_back(backend.PlayerLeft.Subscribe([this] { ForgetPlayer(); }));
    subscriptions.push_back(backend.socialConnectionStatusChanged.Subscribe(
        [this](const std::string& playerId, const UserConnectionStatusData& status) { OnPresence(playerId, status); }));
}

// --- What is known ---------------------------------------------------------------------------------------------------

const AllianceDoc* AllianceManager::GetAllianceDoc(AllianceType type) const {
    const std::optional<AllianceDoc>& doc = Of(type).doc;
    return doc ? &*doc : nullptr;
}

bool AllianceManager::IsOnTeam() const {
    const AllianceDoc* team = GetAllianceDoc(AllianceType::TEAM);
    // A team document without members does not count as being on a team.
    return gameManager.backendService->IsAuthenticatedForMeta() && team && !team->members.empty();
}

bool AllianceManager::IsOnTeamWithOtherMembers() const {
    // IsOnTeam has already ruled out a missing document and an empty list, so anything but 1 means
    // at least two members.
    return IsOnTeam() && GetAllianceDoc(AllianceType::TEAM)->members.size() != 1;
}

bool AllianceManager::IsOwner(AllianceType type) const {
    return IsOwner(type, gameManager.backendService->GetPlayerID());
}

bool AllianceManager::IsOwner(AllianceType type, const std::string& playerID) const {
    const AllianceDoc* doc = GetAllianceDoc(type);
    return doc && doc->owner == playerID;
}

// The player always counts, so the answer is 1 without a document and also when the document says
// 0.
int AllianceManager::GetCountOfMembersInAlliance(AllianceType type) const {
    const AllianceDoc* doc = GetAllianceDoc(type);
    return doc ? std::max(1, doc->numMembers) : 1;
}

// Without a document the player stands as a group of one, so callers do not have to handle an
// empty list.
std::vector<std::string> AllianceManager::GetIdsOfAllianceMembers(AllianceType type) const {
    const AllianceDoc* doc = GetAllianceDoc(type);
    return doc ? doc->GetIdsOfAllianceMembers() : std::vector{gameManager.backendService->GetPlayerID()};
}

// Looks up each id of the team in the other two documents. Somebody who is both a friend and in
// the alliance adds to both numbers, and a group without a document gives 0.
AllianceManager::Acquaintances AllianceManager::CountFriendsAndAllianceColleaguesInTeam() const {
    const std::vector<std::string> team = GetIdsOfAllianceMembers(AllianceType::TEAM);
    const auto countIn = [&](AllianceType type) {
        const AllianceDoc* doc = GetAllianceDoc(type);
        const auto isIn = [doc](const std::string& id) { return doc && doc->HasMemberWithId(id); };
        return static_cast<int>(std::ranges::count_if(team, isIn));
    };
    return {.friends = countIn(AllianceType::FRIENDS_LIST), .allianceMembers = countIn(AllianceType::ALLIANCE)};
}

// The set merges the three groups, so a friend who is also in the alliance appears once. Those
// merely invited or asking are left out, and so is the player.
std::set<std::string> AllianceManager::GetAllFriendsAndMemberIds() const {
    std::set<std::string> ids;
    for (const Group& group : groups) {
        if (!group.doc) continue;
        for (const AllianceMember& member : group.doc->members) {
            if (member.HasJoined()) ids.insert(member.playerId);
        }
    }
    ids.erase(gameManager.backendService->GetPlayerID());
    return ids;
}

// Somebody must have won yesterday, and the player must not have collected since today began.
// Whoever collected late yesterday may collect again today, and whoever never did has a time of 0
// and passes as well.
bool AllianceManager::IsRewardAvailable(AllianceType type) const {
    const UnixTime time(gameManager.GetClock());
    const Group& group = Of(type);
    return group.doc && group.doc->AnyMembersWonYesterday(time.Current()) && group.data &&
           group.data->lastCollectionTime < time.UnixTimestampAtStartOfDay();
}

// Requests count only for the owner. With 2 invites and 3 requests the owner gets 5 and any other
// member 2.
int AllianceManager::CountWaiting(AllianceType type) const {
    const AllianceDoc* doc = GetAllianceDoc(type);
    return static_cast<int>(GetInvites(type).size()) + (doc && IsOwner(type) ? doc->CountRequests() : 0);
}

// --- What the backend tells ------------------------------------------------------------------------------------------

/// Once after each sign-in, and whenever news may have been missed.
void AllianceManager::RefreshTeam() {
    // The connection and the user data can arrive in either order. Both events lead here, and
    // whichever comes second sends the question.
    if (isDatabaseConnected && gameManager.backendService->IsUserDataLoaded()) AllianceGetMyData(AllianceType::TEAM);
}

void AllianceManager::OnAllianceDataReceived(const DataWrapper& data) {
    for (const AllianceType type : ALL_TYPES) {
        // The backend files each part under the number of its type, so the values of AllianceType
        // must not be renumbered.
        const std::string name = std::to_string(static_cast<int>(type));
        if (!data.ContainsKey(name)) continue;
        if (const auto part = data.GetChildData(name)) UpdateAllAllianceData(type, *part);
    }
    // Waits until all parts are taken in, because the ids are gathered from all three groups
    // together.
    gameManager.backendService->SetFriends(GetAllFriendsAndMemberIds());
}

// Also remembers the newest edition, so it should be asked just once for each piece of news. After
// edition 7, a 6 is refused, another 7 is accepted, and a 9 is accepted and becomes the new mark.
// Data without an edition is accepted and leaves the mark alone.
bool AllianceManager::IsOverdue(AllianceType type, const DataWrapper& data) {
    if (!data.ContainsKey("edition")) return false;
    const std::int64_t edition = data.GetNumber("edition");
    std::int64_t& newest = Of(type).edition;
    if (edition < newest) return true;
    newest = edition;
    return false;
}

// A key that is missing leaves that part as it was. A key that is there but null clears the reward
// data or ends the group, so the two cases must stay distinct.
void AllianceManager::UpdateAllAllianceData(AllianceType type, const DataWrapper& data) {
    if (IsOverdue(type, data)) return;
    Group& group = Of(type);
    // First, for those who hear of the new document and ask for the rest.
    if (data.ContainsKey("allianceData")) {
        const auto part = data.GetChildData("allianceData");
        group.data.reset();
        if (part) {
            group.data = AllianceData{part->GetStringOrDefault("allianceId", "").value_or(""),
                                      part->GetNumberOrDefault("allianceCollectTime", 0)};
        }
    }
    if (data.ContainsKey("allianceDoc")) UpdateAllianceDoc(type, ReadDoc(data.GetChildData("allianceDoc")));
    if (data.ContainsKey("allianceInvites")) {
        group.invites = ReadDocs(data.GetChildDataList("allianceInvites"));
        group.events.InviteDataUpdated.Raise(group.invites);
        WaitingChanged.Raise();
    }
    if (data.ContainsKey("metPlayers")) {
        // The people met belong to no single group: whichever part brings them replaces the whole
        // list.
        const std::vector<DataWrapper> people = data.GetChildDataList("metPlayers");
        peopleMet = {people.begin(), people.end()};
    }
    // Unlike the keys above, a null list is passed over, and the alliances offered before remain.
    // An empty list does replace them.
    if (data.ContainsKey("allianceList") && !data.IsNull("allianceList")) {
        group.availableAlliances = ReadDocs(data.GetChildDataList("allianceList"));
        group.events.AvailableListUpdated.Raise(group.availableAlliances);
    }
}

void AllianceManager::UpdateAllianceDoc(AllianceType type, std::optional<AllianceDoc> document) {
    Group& group = Of(type);
    // Worked out before the old document is overwritten. Going from one alliance to another counts
    // as an end, while a first document or a newer one with the same id does not.
    const bool ends = group.doc && (!document || document->allianceId != group.doc->allianceId);
    group.doc = std::move(document);
    // Without a group there is nothing to collect from, so reward data goes too, even if the same
    // news has just brought it.
    if (!group.doc) group.data.reset();
    if (ends) {
        // Cleared before the event, so that its listeners no longer find what the former team's
        // members told.
        if (type == AllianceType::TEAM) team = {};
        AllianceQuitEvent.Raise(type);
    }
    group.events.AllianceDataUpdated.Raise(GetAllianceDoc(type));
    // Who it is made of decides whether the player is ready, which the others are told here.
    if (type == AllianceType::TEAM) FollowTeam();
    WaitingChanged.Raise();
}

// Runs for each new team document, so the backend listens to exactly the members it names. Without
// a team the listening stops.
void AllianceManager::FollowTeam() {
    const AllianceDoc* doc = GetAllianceDoc(AllianceType::TEAM);
    if (!doc) return gameManager.backendService->StopTeamListeners();
    // Whoever comes back is somebody new.
    std::erase_if(team.memberInfo, [doc](const auto& known) { return !doc->HasMemberWithId(known.first); });
    SendCurrentMemberInformation();
    gameManager.backendService->SetTeamListeners(doc->allianceId, doc->GetIdsOfAllianceMembers());
    CheckIfInvitedJoinedTeam();
}

/// Groups belong to an account.
void AllianceManager::ForgetPlayer() {
    peopleMet.clear();
    for (const AllianceType type : ALL_TYPES) {
        Group& group = Of(type);
        // The lists are emptied before UpdateAllianceDoc, which raises WaitingChanged; whoever
        // counts then must not find the former player's invites.
        group.invites.clear();
        group.availableAlliances.clear();
        // The next account's editions may be lower than the last one seen and would otherwise be
        // refused as overdue.
        group.edition = 0;
        // Takes the same way as news from the backend, so listeners hear that each group has
        // ended.
        UpdateAllianceDoc(type, std::nullopt);
        group.events.InviteDataUpdated.Raise(group.invites);
        group.events.AvailableListUpdated.Raise(group.availableAlliances);
    }
}

void AllianceManager::OnMessage(const std::string& messageID, const DataWrapper& data) {
    if (messageID == "AllianceUpdateMemberInformationMessage") OnMemberMessage(data);
    if (messageID == "AllianceNotifyInviteMessage") NotifyInviteReceived(data);
}

// --- Metrics ---------------------------------------------------------------------------------------------------------

void AllianceManager::LogSocialMetric(const std::string& subCat, const DataWrapper* serverResponse,
                                      AllianceType type) const {
    // Size and group are added only if there is a document, and the outcome only if there is a
    // response, so the event may carry either, both or neither.
    EventParameters parameters;
    if (const AllianceDoc* doc = GetAllianceDoc(type)) {
        // An alliance is reported by its id, a team by its name, which is its code.
        const std::string& group = type == AllianceType::ALLIANCE ? doc->allianceId : doc->allianceName;
        const bool hasGroupId = type != AllianceType::FRIENDS_LIST;  // friends are no group with a name
        // An empty identifier drops the whole event and not just this field.
        if (hasGroupId && group.empty()) return Log().Error("In alliance but the id is null");
        parameters.Add("num_members", static_cast<std::int64_t>(doc->members.size()));
        parameters.Add("group_id", group);
    }
    if (serverResponse) {
        const bool isDone = DrovanBackendService::IsSuccess(*serverResponse);
        // Sent as 1 or 0. The reason is added only for a failure.
        parameters.Add("firebase_success", std::int64_t{isDone});
        if (!isDone) parameters.Add("firebase_fail_reason", DrovanBackendService::GetErrorMessage(*serverResponse));
    }
    gameManager.customMetricsManager->LogEvent("social/" + subCat, parameters, true);
}

}  // namespace zandrel
