/*
 * Sends invitations to teams and friends lists and tells the player how each went. Both kinds hand
 * a reply handler to the alliance manager; it deals with the dialog first and then calls the
 * caller's callback, if there is one. The friend dialog passes the typed name on to AskToBeFriends
 * and gets its suggestions from CompleteNames. The handlers keep a reference to the hub, so it has
 * to outlive a pending request.
 */
#include "client/people/Invitations.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/ui/AutofillTextInput.h"
#include "client/ui/DialogManager.h"
#include "client/ui/DialogUI.h"
#include "core/LoggerBase.h"
#include "core/Text.h"
#include "core/TextPattern.h"
#include "engine/text/MarkedText.h"
#include "engine/ui/TextField.h"

namespace zandrel {

// The error message is both the id to translate and the fallback, so a message without a
// translation is shown as it came.
std::string ReasonOf(GameManager& hub, const DataWrapper& reply) {
    const std::string message = DrovanBackendService::GetErrorMessage(reply);
    return Translate(hub.object, message, {}, message.c_str());
}

void InviteToTeam(GameManager& hub, const std::string& playerName, std::function<void(bool)> answered) {
    // Noted before the call, since the call may make a team, and passed on by value for the reply.
    const bool hadTeam = hub.people->allianceManager->IsMemberOfAlliance(AllianceType::TEAM);
    const auto finish = [&hub, hadTeam, answered = std::move(answered)](const DataWrapper& reply) {
        const bool isInvited = DrovanBackendService::IsSuccess(reply);
        const std::string failed = Translate(hub.object, "Social/InviteFailed");
        if (isInvited) {
            // A failure is shown if there was a team before or there is one now, as when the team
            // was made but the invitation failed. With none at either time no dialog is opened
            // here, but the warning is logged and the callback hears false.
            hub.dialogManager->Tell("Generic/Success", "Social/TeamInviteSuccessContent");
        } else if (hadTeam || hub.people->allianceManager->IsMemberOfAlliance(AllianceType::TEAM)) {
            // Whoever got no team has read why.
            hub.dialogManager->ShowOneButton(failed, ReasonOf(hub, reply), Translate(hub.object, "Generic/OK"));
        }
        if (!isInvited) hub.Log().Warn("{0}\n{1}", failed, reply.AsJSONString());
        if (answered) answered(isInvited);
    };
    hub.people->allianceManager->AllianceCreateTeamAndInvite(playerName, finish);
}

// Goes by name because callers have no id, and ignores case: "ANNA" matches "anna". A group that
// is not known gives false, and so does a member who has not accepted.
bool HasJoined(const GameManager& hub, AllianceType group, const std::string& playerName) {
    const AllianceDoc* doc = hub.people->allianceManager->GetAllianceDoc(group);
    return doc && std::ranges::any_of(doc->members, [&](const AllianceMember& member) {
               return member.HasJoined() && FoldCase(member.playerName) == FoldCase(playerName);
           });
}

void AskToBeFriends(GameManager& hub, const std::string& playerName, std::function<void(bool)> answered) {
    const auto finish = [&hub, playerName, answered = std::move(answered)](const DataWrapper& reply) {
        const auto text = [&hub](const std::string& id, const TokenParameters& tokens = {}) {
            return Translate(hub.object, id, tokens);
        };
        const TokenParameters name{{"playerName", MarkedText::Quote(playerName)}};
        const bool isAsked = DrovanBackendService::IsSuccess(reply);
        if (isAsked) {
            // Success may mean that the request is out or that the friendship is complete; the
            // friends list at the moment of the reply decides which is told.
            const char* outcome = HasJoined(hub, AllianceType::FRIENDS_LIST, playerName)
                                      ? "Social/Dialog/FriendsNowMessage"
                                      : "Social/Dialog/InviteFriendSuccessMessage";
            hub.dialogManager->Tell("Generic/Success", outcome, name);
        } else {
            hub.dialogManager->ShowOneButton(
                text("Social/Dialog/InviteFriendFailedTitle"),
                text("Social/Dialog/InviteFriendFailedMessage", name) + "\n" + ReasonOf(hub, reply),
                text("Generic/OK"));
        }
        if (answered) answered(isAsked);
    };
    hub.people->allianceManager->AllianceInvite(AllianceType::FRIENDS_LIST, playerName, finish);
}

void ShowAddFriendDialog(GameManager& hub) {
    const auto submit = [&hub](DialogUI& dialog) {
        const std::string& name = dialog.fields[0]->GetText();
        // The other button and an empty name both end the matter without a request or a message.
        if (dialog.button2Pressed && !name.empty()) AskToBeFriends(hub, name);
    };
    DialogUI& dialog = hub.dialogManager->ShowTextInput(
        Translate(hub.object, "Social/Dialog/InviteFriendTitle"),
        Translate(hub.object, "Social/Dialog/InviteFriendMessage"), std::nullopt, Translate(hub.object, "Generic/OK"),
        Translate(hub.object, "Social/Dialog/InviteToAllianceInput"), std::nullopt, true, submit);
    CompleteNames(hub, *dialog.fields[0], AllianceType::FRIENDS_LIST);
}

void CompleteNames(const GameManager& hub, TextField& field, AllianceType group) {
    const AllianceManager& alliances = *hub.people->allianceManager;
    const AllianceDoc* those = alliances.GetAllianceDoc(group);
    std::vector<std::string> names;
    // Gathers names without duplicates, leaving out members of the group. If the group is not
    // known, nobody is left out.
    const auto add = [&](const std::vector<AllianceMember>& people) {
        for (const AllianceMember& somebody : people) {
            const bool belongs = those && those->HasMemberWithId(somebody.playerId);
            if (!belongs && std::ranges::find(names, somebody.playerName) == names.end()) {
                names.push_back(somebody.playerName);
            }
        }
    };
    // People met come first, then friends, then the alliance. The list is taken once, so later
    // changes do not reach this field.
    add(alliances.GetPeopleMet());
    for (const AllianceType known : {AllianceType::FRIENDS_LIST, AllianceType::ALLIANCE}) {
        if (const AllianceDoc* doc = alliances.GetAllianceDoc(known)) add(doc->members);
    }
    // The player can be among the members of their own lists and should not be suggested to
    // themselves.
    std::erase(names, hub.backendService->GetUserName());
    field.Changed.Add([&field](const std::string& typed) {
        // Some guests have a hyphen in the name that the game has given them.
        static const TextPattern others("[^\\p{L}\\p{M}\\p{Nd}-]");
        // Keeps letters, marks, digits and hyphens: "An na_7!" becomes "Anna7", while "Guest-12"
        // stays as it is.
        const std::string name = others.Replace(typed, "");
        // Text is set only if something was removed. A pass over the shortened text removes
        // nothing more, so this cannot go round in circles.
        if (name != typed) field.SetText(name);
    });
    field.object.Add<AutofillTextInput>(field).SetSuggestedStrings(std::move(names));
}

}  // namespace zandrel
