// What changes the groups: each asks the backend, and the player learns what went wrong.

#include <algorithm>

#include "accounts/BackendAnswer.h"
#include "accounts/CustomMetricsManager.h"
#include "accounts/NoAnswer.h"
#include "client/app/Client.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/connection/GameServerManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/AllianceNews.h"
#include "client/people/LobbyStateData.h"
#include "client/people/People.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "client/ui/DialogUI.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"

namespace zandrel {

namespace {

using Json = AllianceManager::Json;

using AllianceType::ALLIANCE;
using AllianceType::FRIENDS_LIST;
using AllianceType::TEAM;

// Sends the changes of a group to the backend and reports the outcome by dialogs, metrics or
// callbacks. Requests go through Ask, which shows a spinner, or straight through SendHttpEvent.
// Both end in the queue of the group, so requests for one type run one after the other, while
// different types do not wait for each other. SendHttpEvent takes the answer over into the groups
// before the callback of the request runs, so callbacks can ask IsMemberOfAlliance for the new
// state. Notice puts together the texts that the player reads.
int NumberOf(AllianceType type) {
    return static_cast<int>(type);
}

std::string NameOf(AllianceType type) {
    // Indexed by the value of the type, so the order must follow the enum, as must METRICS in
    // AllianceInvite. The names become the ends of spinner keys: "GetMyData" and ALLIANCE give
    // "GetMyDataALLIANCE", which keeps the spinners of two types apart.
    static constexpr const char* NAMES[] = {"TEAM", "FRIENDS_LIST", "ALLIANCE"};
    return NAMES[NumberOf(type)];
}

/// Speaks to the player about one answer.
class Notice {
public:
    Notice(GameManager& gameManager, AllianceType type) : hub(gameManager), texts(hub.lumoLocalization) {
        // The right side is evaluated first, so the name of the group is itself translated while
        // there are no tokens yet. After that it is at hand for each text of this notice.
        tokens["allianceType"] = Text(LocalizationManager::MakeAllianceTypeLocId(type).c_str());
    }

    // A second value for the same name replaces the first. Returns the notice itself, so calls can
    // be chained.
    Notice& With(const char* name, std::string value) {
        tokens[name] = std::move(value);
        return *this;
    }
    std::string Text(const std::string& id) const {
        TokenParameters parameters;
        // Each text gets all tokens, whether it mentions them or not.
        for (const auto& [name, value] : tokens)
            parameters.Add(name, value);
        return texts.GetTranslationText(id, parameters);
    }
    /// What the backend says, which may be the id of a text.
    std::string ServerText(const DataWrapper& reply) const {
        const std::string message = DrovanBackendService::GetErrorMessage(reply);
        // A message with a translation is shown translated, with the tokens filled in. One without
        // is shown just as the backend sent it.
        return texts.GetTranslation(message) ? Text(message) : message;
    }
    void Show(const std::string& titleId, const std::string& body) const {
        hub.dialogManager->ShowOneButton(Text(titleId), body, texts.GetTranslationText("Generic/OK"));
    }
    void ShowFailure(const std::string& titleId, const std::string& messageId, const DataWrapper& reply) const {
        Show(titleId, Text(messageId) + "\n" + ServerText(reply));
    }

private:
    // Must stay declared before texts, which is initialized from it: members are initialized in
    // the order of their declaration, not in that of the constructor's list.
    GameManager& hub;
    LumoLocalization& texts;
    std::map<std::string, std::string> tokens;
};

bool IsDone(const DataWrapper& reply) {
    return DrovanBackendService::IsSuccess(reply);
}

/// For analytics.
void ReportJoining(GameManager& hub, const std::string& groupId) {
    FirebaseAnalyticsManager& analytics = hub.customMetricsManager->analytics;
    analytics.SetEventParameter("group_id", groupId);
    analytics.SendEventWithParameters("join_group");
}

/// The backend tells who of them has a name by which they can be asked.
Json IdsOfPeopleMet(const GameManager& hub) {
    // Begins as an array, so that a player who has met nobody sends an empty list and not null.
    Json ids = Json::array();
    for (const auto& [name, id] : hub.metagameManager->GetRecentlyMetPlayerNameList()) {
        // The player's own id is left out, should it be among those met.
        if (id != hub.backendService->GetPlayerID()) ids.push_back(id);
    }
    return ids;
}

// An answer made here for a request whose player is gone. It carries the error result like a
// refusal of the backend, so callbacks need no separate path for it.
DataWrapper Unanswered() {
    return DataWrapper(Json{{RESULT_KEY, RESULT_ERROR}, {"message", NO_ANSWER}});
}

void Answer(const AllianceManager::Response& onComplete, const DataWrapper& reply) {
    // Calling an empty std::function throws, and callers may pass none.
    if (onComplete) onComplete(reply);
}

}  // namespace

// --- The road to the backend -----------------------------------------------------------------------------------------

void AllianceManager::SendHttpEvent(AllianceType type, const std::string& function, const Json& attributes,
                                    Response callback) {
    // The reference stays valid while the requests wait, since the groups are a fixed array in the
    // manager.
    std::deque<std::function<void()>>& requests = Of(type).requests;
    // Remembers who was logged in when the request was made, not when it is sent. It is asked
    // twice: before sending, as the request may have waited in the queue, and again when the
    // answer comes.
    const auto isAskerThere = [this, asker = gameManager.backendService->GetPlayerID()] {
        return gameManager.backendService->GetPlayerID() == asker;
    };
    const auto answered = [this, type, isAskerThere, function, &requests,
                           callback = std::move(callback)](const DataWrapper& reply) {
        // The finished request goes out of the queue first and the next one starts before this
        // answer is worked through. If the callback below asks for something more, that lines up
        // behind those already waiting, or starts at once when there are none.
        requests.pop_front();
        if (!requests.empty()) requests.front()();
        // What somebody else has done or left is nothing to whoever is there now.
        if (!isAskerThere()) return Answer(callback, Unanswered());
        // Has to come before the callback. AllianceCreateTeam, for one, looks up the new team in
        // its callback, and AllianceGetMyData decides there whether the player still needs an
        // alliance.
        UpdateAllAllianceData(type, reply);
        static constexpr std::string_view DECISIONS[] = {"AllianceCreate", "AllianceJoin", "AllianceQuit"};
        // Only a successful create, join or quit of the alliance counts. Other ways into or out of
        // it have to call Learn themselves, as RequestAllianceMembership does.
        const bool isOwnDoing = type == ALLIANCE && std::ranges::find(DECISIONS, function) != std::end(DECISIONS);
        if (isOwnDoing && IsDone(reply)) gameManager.people->allianceNews->Learn();
        // Done after each answer that belongs to the current player, also after a refusal, so that
        // the backend service has the same people as the groups.
        gameManager.backendService->SetFriends(GetAllFriendsAndMemberIds());
        Answer(callback, reply);
    };
    requests.push_back([=, this] {
        if (isAskerThere()) return gameManager.backendService->CallFunction(function, attributes, answered);
        // Waits a frame because answered removes the front of the queue, which is the very
        // function running here. Say two requests wait and the player changes: the answer to the
        // first starts the second, which is not sent, and one frame later its callback gets the
        // made-up error.
        InNextFrame(gameManager, [answered] { answered(Unanswered()); });
    });
    // A size of 1 means that nothing was under way, so this request starts now. With more, the
    // answer to the one before it will start it.
    if (requests.size() == 1) requests.front()();
}

void AllianceManager::Ask(AllianceType type, const std::string& function, const std::string& spinnerKey,
                          const Json& attributes, Response callback) {
    // The spinner also covers the time that the request waits in the queue.
    gameManager.dialogManager->ShowContactingServerDialog(spinnerKey);
    SendHttpEvent(type, function, attributes, [this, spinnerKey, callback = std::move(callback)](const auto& reply) {
        // Must use the key with which the spinner was shown. It is hidden before the callback
        // runs, so a dialog opened there does not share the screen with it. As SendHttpEvent calls
        // back even when the player has changed, the spinner goes then too.
        gameManager.dialogManager->HideContactingServerDialog(spinnerKey);
        Answer(callback, reply);
    });
}

// --- Fetching --------------------------------------------------------------------------------------------------------

void AllianceManager::AllianceGetMyData(AllianceType type) {
    const auto answered = [this, type, asker = gameManager.backendService->GetPlayerID()](const DataWrapper& reply) {
        // SendHttpEvent hands an error to the callback when the player has changed. Without this
        // check, whoever is there now would read of a failure that concerns somebody else.
        if (asker != gameManager.backendService->GetPlayerID()) return;
        if (!IsDone(reply)) {
            Notice(gameManager, type)
                .ShowFailure("Social/Dialog/CouldNotRetrieveInfoTitle", "Social/Dialog/CouldNotRetrieveInfoMessage",
                             reply);
        } else if (type == ALLIANCE && !IsMemberOfAlliance(ALLIANCE)) {
            // The answer has been taken over by now, so this is a player who really has no
            // alliance, and gets those on offer.
            AllianceListAlliances(ALLIANCE);
        }
    };
    Json data{{"allianceType", NumberOf(type)}};
    if (type == FRIENDS_LIST) data["metPlayerIds"] = IdsOfPeopleMet(gameManager);
    // The team is fetched by itself, and nobody has to wait for that.
    if (type == TEAM) return SendHttpEvent(type, "AllianceGetMyData", data, answered);
    Ask(type, "AllianceGetMyData", "GetMyData" + NameOf(type), data, answered);
}

void AllianceManager::AllianceListAlliances(AllianceType type) {
    // Without a callback: the answer is used only where SendHttpEvent takes it over.
    Ask(type, "AllianceListAlliances", "AllianceListAlliances" + NameOf(type), {{"allianceType", NumberOf(type)}}, {});
}

// --- Creating and changing -------------------------------------------------------------------------------------------

void AllianceManager::AllianceCreate(AllianceType type, const std::string& name, const std::string& description) {
    // An empty name ends here without a request or a notice. Teams are made without a name by
    // AllianceCreateTeam, which does not come through here.
    if (name.empty()) return;
    Ask(type, "AllianceCreate", "AllianceCreate" + NameOf(type),
        {{"allianceName", name}, {"allianceDescription", description}, {"allianceType", NumberOf(type)}},
        [this, type, name](const DataWrapper& reply) {
            Notice notice(gameManager, type);
            notice.With("allianceName", name);
            if (IsDone(reply)) {
                // The data can be missing even after a success, and the id is then reported as
                // empty.
                ReportJoining(gameManager, Of(type).data ? Of(type).data->allianceId : "");
                notice.Show("Social/Dialog/AllianceCreatedTitle", notice.Text("Social/Dialog/AllianceCreatedMessage"));
            } else {
                notice.ShowFailure("Social/Dialog/CouldNotCreateTitle", "Social/Dialog/CouldNotCreateAllianceMessage",
                                   reply);
            }
            // Reported for failures as well, with the answer attached. A friends list has no
            // metric for its creation.
            if (type != FRIENDS_LIST) LogSocialMetric(type == TEAM ? "team_create" : "alliance_create", &reply, type);
        });
}

void AllianceManager::AllianceCreateTeam(Response onComplete) {
    // The mode is read when the team is asked for. What the player chooses while the request is
    // under way is not part of it.
    const ModeInformation mode{gameManager.desiredRoomMode, gameManager.teamSize, gameManager.desiredStageId};
    // The member information and the lobby travel as JSON text inside the JSON, hence the calls of
    // dump. The name stays empty, and the one reported below is that of the document which came
    // back.
    const Json data{{"allianceName", ""},
                    {"allianceDescription", ""},
                    {"allianceType", NumberOf(TEAM)},
                    {"memberInformation", GetCurrentMemberInformation().dump()},
                    {"lobby", LobbyStateData::ToJson(mode).dump()}};
    Ask(TEAM, "AllianceCreate", "AllianceCreateTeam", data,
        [this, onComplete = std::move(onComplete)](const DataWrapper& reply) {
            const Notice notice(gameManager, TEAM);
            if (!IsDone(reply)) notice.Show("Generic/Error", notice.ServerText(reply));
            // A success alone is not enough, since GetAllianceDoc gives null when no team has
            // arrived, and it is dereferenced in the next step.
            if (IsDone(reply) && IsMemberOfAlliance(TEAM)) {
                ReportJoining(gameManager, GetAllianceDoc(TEAM)->allianceName);
            }
            LogSocialMetric("team_create", &reply, TEAM);
            // Comes last, so the caller finds the team in place. After a failure the caller hears
            // of it too, in addition to the notice.
            Answer(onComplete, reply);
        });
}

void AllianceManager::AllianceCreateTeamAndInvite(const std::string& playerName, Response onComplete) {
    // With a team, the invitation goes out at once. Otherwise the team has to be there first, and
    // the invitation is asked for only in the callback of its creation.
    if (IsMemberOfAlliance(TEAM)) return AllianceInvite(TEAM, playerName, std::move(onComplete));
    AllianceCreateTeam([this, playerName, onComplete = std::move(onComplete)](const DataWrapper& reply) {
        // The caller hears once of the two steps: from the invitation if there is a team by now,
        // or else from the failed creation. The callback is copied here, as a lambda that is not
        // mutable cannot move from what it captured.
        if (IsDone(reply) && IsMemberOfAlliance(TEAM)) return AllianceInvite(TEAM, playerName, onComplete);
        Answer(onComplete, reply);
    });
}

void AllianceManager::AllianceEdit(AllianceType type, const std::string& name, const std::string& description,
                                   int maxTeamSize) {
    if (name.empty()) return;
    Ask(type, "AllianceEdit", "AllianceEdit" + NameOf(type),
        {{"allianceName", name},
         {"allianceDescription", description},
         {"allianceType", NumberOf(type)},
         {"maxTeamSize", maxTeamSize}},
        [this, type](const DataWrapper& reply) {
            if (type == ALLIANCE) LogSocialMetric("alliance_edit", &reply, type);
            // A success is not announced.
            if (IsDone(reply)) return;
            Notice(gameManager, type)
                .ShowFailure("Social/Dialog/CouldNotEditDescriptionTitle",
                             "Social/Dialog/CouldNotEditDescriptionMessage", reply);
        });
}

// --- Inviting and joining --------------------------------------------------------------------------------------------

void AllianceManager::AllianceInvite(AllianceType type, const std::string& playerName, Response onComplete) {
    // Nothing is sent for an empty name, only an error logged.
    if (playerName.empty()) {
        Log().Error("AllianceManager AllianceInvite() Could not add player, invalid name.");
        return;
    }
    Ask(type, "AllianceInvite", "AllianceInvite" + NameOf(type),
        {{"playerName", playerName}, {"allianceType", NumberOf(type)}},
        [this, type, playerName, onComplete = std::move(onComplete)](const DataWrapper& reply) {
            static constexpr const char* METRICS[] = {"team_invite", "friend_invite", "alliance_invite"};
            // Noted only once the backend has agreed. A second invitation of the same name
            // replaces the time of the first. The note belongs to the current team and goes with
            // it.
            if (type == TEAM && IsDone(reply)) team.recentlyInvited[playerName] = gameManager.GetClock().Seconds();
            LogSocialMetric(METRICS[NumberOf(type)], &reply, type);
            Answer(onComplete, reply);
        });
}

void AllianceManager::RequestAllianceMembership(const std::string& allianceId, const std::string& allianceName,
                                                AllianceType type) {
    // Throws before anything is asked, so the caller has to make sure of the id. The name serves
    // only for the notices.
    if (allianceId.empty()) {
        throw std::invalid_argument("[AllianceManager] RequestAllianceMembership Alliance ID was invalid");
    }
    Ask(type, "AllianceRequestMembership", "AllianceRequestMembership" + NameOf(type),
        {{"allianceId", allianceId}, {"allianceType", NumberOf(type)}},
        [this, type, allianceName](const DataWrapper& reply) {
            Notice notice(gameManager, type);
            notice.With("allianceName", allianceName);
            // Asked before the plain success, because both are successes to the backend: only the
            // membership tells whether the player is in already or still has to wait for the
            // leader.
            if (IsDone(reply) && IsMemberOfAlliance(type)) {  // their leader has invited the player meanwhile
                // Needed here because "AllianceRequestMembership" is not among the decisions that
                // SendHttpEvent looks for.
                gameManager.people->allianceNews->Learn();
                notice.Show("Social/Dialog/SuccessfullyJoinedTitle",
                            notice.Text("Social/Dialog/SuccessfullyJoinedMessage"));
            } else if (IsDone(reply)) {
                notice.Show("Social/Dialog/MembershipRequestedTitle",
                            notice.Text("Social/Dialog/MembershipRequestedMessage"));
            } else {
                notice.ShowFailure("Social/Dialog/MembershipRequestFailedTitle",
                                   "Social/Dialog/MembershipRequestFailedMessage", reply);
            }
            if (type == ALLIANCE) LogSocialMetric("alliance_request_join", &reply, type);
        });
}

void AllianceManager::AcceptFriendRequest(const std::string& friendId, Response onComplete) {
    if (friendId.empty()) throw std::invalid_argument("[AllianceManager] Invalid friend id.");
    // Friends have a backend function of their own, which takes the id of the other player and no
    // type.
    Ask(FRIENDS_LIST, "FriendsAdd", "AddFriend", {{"friendPlayerId", friendId}},
        [this, onComplete = std::move(onComplete)](const DataWrapper& reply) {
            if (!IsDone(reply)) {
                Notice(gameManager, FRIENDS_LIST)
                    .ShowFailure("Social/Dialog/CouldNotAddFriendTitle", "Social/Dialog/CouldNotAddFriendMessage",
                                 reply);
            }
            LogSocialMetric("friend_accept_invite", &reply, FRIENDS_LIST);
            Answer(onComplete, reply);
        });
}

void AllianceManager::JoinInvitedAlliance(const std::string& allianceId, const std::string& allianceName,
                                          AllianceType type, Response onComplete) {
    // Either of the two is enough, and only when both are empty is there nothing to join.
    if (allianceId.empty() && allianceName.empty()) return;
    Ask(type, "AllianceJoin", "JoiningAlliance" + NameOf(type),
        {{"allianceId", allianceId},
         {"allianceName", allianceName},
         {"allianceType", NumberOf(type)},
         {"memberInformation", GetCurrentMemberInformation().dump()}},
        [this, type, allianceId, onComplete = std::move(onComplete)](const DataWrapper& reply) {
            const Notice notice(gameManager, type);
            const bool isDone = IsDone(reply);
            // Nobody belongs to a team and to a private room.
            if (isDone) gameManager.gameServerManager->ClearPrivateRoom();
            if (isDone) ReportJoining(gameManager, allianceId);
            // Ends here for a caller with a callback. The private room and the analytics are dealt
            // with before, so they do not depend on who shows the result.
            if (onComplete) return onComplete(reply);
            if (isDone) {
                notice.Show("Social/Dialog/SuccessfullyJoinedTitle",
                            notice.Text("Social/Dialog/SuccessfullyJoinedMessage"));
            } else {
                notice.Show("Social/AllianceType/CouldNotJoinTitle", notice.ServerText(reply));
            }
        });
}

void AllianceManager::AllianceRemoveInvite(const std::string& allianceId, AllianceType type) {
    Ask(type, "AllianceRemoveInvite", "AllianceRemoveInvite" + NameOf(type),
        {{"allianceId", allianceId}, {"allianceType", NumberOf(type)}}, [this, type](const DataWrapper& reply) {
            if (IsDone(reply)) return;
            Notice(gameManager, type).ShowFailure("CouldNotRemoveInviteTitle", "CouldNotRemoveInviteMessage", reply);
        });
}

// --- Members, for owners ---------------------------------------------------------------------------------------------

void AllianceManager::AcceptAllianceMembershipRequest(AllianceType type, const std::string& playerId,
                                                      const std::string& playerName) {
    // Does nothing unless the player owns the group.
    if (playerId.empty() || !IsOwner(type)) return;
    // "AllianceChangeMember" works in both directions: a status of 1 here takes the player in, and
    // RemoveMember sends -1 to put somebody out.
    Ask(type, "AllianceChangeMember", "AcceptAllianceMembershipRequest" + NameOf(type),
        {{"allianceType", std::to_string(NumberOf(type))}, {"memberStatus", 1}, {"userIdToModify", playerId}},
        [this, type, playerName](const DataWrapper& reply) {
            Notice notice(gameManager, type);
            notice.With("playerName", playerName);
            if (IsDone(reply)) {
                notice.Show("Social/Dialog/SuccessfullyAcceptedPlayerTitle",
                            notice.Text("Social/Dialog/SuccessfullyAcceptedPlayerMessage"));
            } else {
                notice.Show("Social/Dialog/CouldNotAcceptRequest", notice.ServerText(reply));
            }
            if (type == ALLIANCE) LogSocialMetric("alliance_accept_request", &reply, type);
            // Raised after a refusal too, so that whoever shows the request can draw it anew.
            // Listeners must be ready for null, in case the group is gone by now.
            Listeners(type).AllianceDataUpdated.Raise(GetAllianceDoc(type));
        });
}

void AllianceManager::RemoveAllianceMember(AllianceType type, const std::string& userId) {
    if (IsOwner(type)) {
        // RemoveMember itself does not look at who owns the group, so a new caller has to check
        // that first.
        RemoveMember(type, userId);
    } else {
        Log().Error("Player is not owner of alliance");
    }
}

void AllianceManager::RemoveMember(AllianceType type, const std::string& userId) {
    // Chooses the function and its attributes together. A friend is removed by "FriendsRemove"
    // with nothing but an id. For the alliance, "AllianceChangeMember" gets the type as the text
    // "2", the status and the id.
    const bool isFriend = type == FRIENDS_LIST;
    const Json data = isFriend ? Json{{"friendPlayerId", userId}}
                               : Json{{"allianceType", std::to_string(NumberOf(type))},
                                      {"memberStatus", "-1"},
                                      {"userIdToModify", userId}};
    Ask(type, isFriend ? "FriendsRemove" : "AllianceChangeMember", "RemoveMember" + NameOf(type), data,
        [this, type](const DataWrapper& reply) {
            if (!IsDone(reply)) {
                Notice(gameManager, type)
                    .ShowFailure("Social/Dialog/CouldNotRemoveMemberTitle", "Social/Dialog/CouldNotRemoveMemberMessage",
                                 reply);
            }
            // No metric is sent for a team.
            if (type == FRIENDS_LIST) LogSocialMetric("friend_remove", &reply, type);
            if (type == ALLIANCE) LogSocialMetric("alliance_remove_member", &reply, type);
        });
}

// --- Leaving ---------------------------------------------------------------------------------------------------------

void AllianceManager::SendQuit(AllianceType type, const std::string& spinnerKey, Response callback) {
    // Stopped before the request goes out, so that news of the team being left does not come in
    // between. If the player stays after all, FollowTeam has to begin again, as
    // AllianceQuitWithConfirmation does.
    if (type == TEAM) gameManager.backendService->StopTeamListeners();
    Ask(type, "AllianceQuit", spinnerKey + NameOf(type), {{"allianceType", NumberOf(type)}},
        [this, type, callback = std::move(callback)](const DataWrapper& reply) {
            if (type != FRIENDS_LIST) LogSocialMetric(type == TEAM ? "team_quit" : "alliance_quit", &reply, type);
            // Called without a check, so it must not be empty. Both callers pass a function of
            // their own.
            callback(reply);
        });
}

void AllianceManager::AllianceQuitWithoutConfirmation(AllianceType type, ResultResponse onComplete) {
    if (!IsMemberOfAlliance(type)) {
        Log().Error("AllianceManager AllianceQuitWithoutConfirmation quitting unknown alliance of type: {0}",
                    NameOf(type));
        return;
    }
    // Forgotten before the backend is asked: IsMemberOfAlliance is false from here on, and a
    // second call ends at the check above. A new team asked for right away still waits in the
    // queue behind this quit.
    UpdateAllianceDoc(type, std::nullopt);
    if (type == ALLIANCE) gameManager.people->allianceNews->Learn();
    SendQuit(type, "AllianceQuit", [this, onComplete = std::move(onComplete)](const DataWrapper& reply) {
        if (!onComplete) return;
        // The result is copied out because the reply is only borrowed for the duration of this
        // call, and the callback runs a frame later. A reply without a result gives an empty text.
        InNextFrame(gameManager, [onComplete, result = reply.GetString("result").value_or("")] { onComplete(result); });
    });
}

void AllianceManager::AllianceQuitWithConfirmation(AllianceType type) {
    const Notice notice(gameManager, type);
    // The player is counted, so 1 means that nobody else is left.
    const bool isLast = GetCountOfMembersInAlliance(type) == 1;
    std::string question =
        notice.Text(isLast ? "Social/Dialog/LeavingAllianceAsLastMessage" : "Social/Dialog/LeavingAllianceMessage");
    // An owner among three members reads the usual question and the line for owners below it. An
    // owner who is alone reads only the question for the last member.
    if (IsOwner(type) && !isLast) question += "\n" + notice.Text("Social/Dialog/LeavingAllianceAsOwnerMessage");
    const auto answered = [this, type](const DataWrapper& reply) {
        const Notice outcome(gameManager, type);
        if (!IsDone(reply)) {
            if (type == TEAM) FollowTeam();  // of which nothing was heard meanwhile
            outcome.ShowFailure("Social/Dialog/CouldNotLeaveAllianceTitle",
                                "Social/Dialog/CouldNotLeaveAllianceMessage", reply);
            return;
        }
        outcome.Show("Social/Dialog/SuccessLeavingAllianceTitle",
                     outcome.Text("Social/Dialog/SuccessLeavingAllianceMessage"));
        // Here the group is kept until the backend has agreed, unlike in
        // AllianceQuitWithoutConfirmation, so a refusal leaves it as it was.
        UpdateAllianceDoc(type, std::nullopt);
        // Whoever has just left can pick another one from a fresh list.
        if (type == ALLIANCE) AllianceListAlliances(type);
    };
    DialogUI& dialog = gameManager.dialogManager->ShowThreeButton(
        notice.Text("Social/Dialog/LeavingAllianceTitle"), question, std::nullopt,
        notice.Text("Social/LeaveAllianceButton"), std::nullopt, true, [this, type, answered](DialogUI& asked) {
            // However else the dialog is closed, nothing has been sent or changed.
            if (!asked.button2Pressed) return;
            SendQuit(type, "AllianceQuitWithConfirmation", answered);
        });
    // The button of button2Pressed: the names count from 1, the array from 0.
    dialog.buttons[1]->SetColor(style::DANGER);
}

// --- Wins of the alliance --------------------------------------------------------------------------------------------

void AllianceManager::AllianceUpdateWin(AllianceType type) {
    if (!IsMemberOfAlliance(type)) return;
    // Sent without a spinner, so the player is not held up.
    SendHttpEvent(type, "AllianceUpdatePlay", {{"allianceType", NumberOf(type)}}, [this, type](const auto& reply) {
        if (IsDone(reply)) return gameManager.customMetricsManager->LogEvent("alliance/update_win");
        std::string message = DrovanBackendService::GetErrorMessage(reply);
        // Lower case makes the search below independent of how the backend writes it:
        // "CouldNotFindAlliance" becomes "couldnotfindalliance" and is found. The letter is taken
        // as unsigned because tolower is undefined for negative values.
        std::ranges::transform(message, message.begin(), [](unsigned char letter) { return std::tolower(letter); });
        // The backend knows nothing of it any more.
        if (message.find("couldnotfindalliance") != std::string::npos) UpdateAllianceDoc(type, std::nullopt);
        Notice(gameManager, type)
            .ShowFailure("Social/Dialog/CouldNotUpdateWinTitle", "Social/Dialog/CouldNotUpdateWinMessage", reply);
    });
}

void AllianceManager::AllianceCheat(AllianceType type) {
    SendHttpEvent(type, "AllianceCheat", {{"allianceType", NumberOf(type)}}, [this](const DataWrapper& reply) {
        const bool isDone = IsDone(reply);
        // These texts are not translated.
        gameManager.dialogManager->ShowOneButton(isDone ? "AllianceCheat success:" : "AllianceCheat failed:",
                                                 isDone ? RESULT_SUCCESS : DrovanBackendService::GetErrorMessage(reply),
                                                 "OK");
    });
}

void AllianceManager::AllianceCollectReward(AllianceType type,
                                            std::function<void(const std::string&, int)> onComplete) {
    const auto countKeys = [&metagame = *gameManager.metagameManager] {
        return metagame.GetCurrencyBalance(MetaID::REGULAR_KEYS);
    };
    // The balance is taken while the callback is being made, thus before the request is sent.
    Ask(type, "AllianceCollectReward", "allianceCollectReward" + NameOf(type), {{"allianceType", NumberOf(type)}},
        [this, type, countKeys, before = countKeys(), onComplete = std::move(onComplete)](const DataWrapper& reply) {
            const std::string result = reply.GetString("result").value_or("");
            const auto answer = [&](std::int64_t keys) {
                if (onComplete) onComplete(result, static_cast<int>(keys));
            };
            if (IsDone(reply)) {
                if (type == ALLIANCE) LogSocialMetric("alliance_claim_rewards", &reply, type);
                // The backend's own number comes first. Without it, the growth of the balance
                // counts: 12 keys before and 15 now give 3.
                return answer(reply.GetNumberOrDefault("keysGained", countKeys() - before));
            }
            Notice(gameManager, type)
                .ShowFailure("Social/Dialog/CouldNotCollectRewardTitle", "Social/Dialog/CouldNotCollectRewardMessage",
                             reply);
            Log().Error("AllianceCollectReward not successful result is: {0}", result);
            // The caller hears of a failure too, with the result as it came and no keys.
            answer(0);
        });
}

}  // namespace zandrel
