/*
 * Fills the alliance page from the alliance's data and passes what the buttons ask for to the
 * alliance manager. While the view is enabled, changes of data and of presence both lead to
 * UpdateData, which draws the whole page anew. The button methods change nothing on the page
 * themselves; it follows when an update arrives. Callbacks of dialogs and requests hold the hub
 * and copies of names instead of the view, so they do not depend on the page still being there.
 */
#include "client/people/AllianceViewNEW.h"

#include <algorithm>
#include <utility>

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/ScreenManager.h"
#include "client/app/UnixTime.h"
#include "client/people/AllianceDoc.h"
#include "client/people/AllianceManager.h"
#include "client/people/AllianceMemberRewardView.h"
#include "client/people/AllianceMemberViewNEW.h"
#include "client/people/CreateAllianceUI.h"
#include "client/people/Invitations.h"
#include "client/people/People.h"
#include "client/people/WordFilter.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "client/ui/DialogUI.h"
#include "core/Format.h"
#include "engine/scene/Template.h"
#include "engine/text/Utf16.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {

namespace {

using AllianceType::ALLIANCE;
// Sent along with every edit of the description. The page itself shows the maxTeamSize of the doc
// instead.
constexpr int MOST_MEMBERS = 10;

// Tells how an invitation ended. A failure gets a general message with the reason on a line below
// it.
void ShowInvited(GameManager& hub, const std::string& name, const DataWrapper& reply) {
    const auto text = [&hub](const std::string& id, const TokenParameters& tokens = {}) {
        return Translate(hub.object, id, tokens);
    };
    if (DrovanBackendService::IsSuccess(reply)) {
        // They may have asked meanwhile.
        const char* outcome = HasJoined(hub, ALLIANCE, name) ? "Social/Dialog/SuccessfullyAcceptedPlayerMessage"
                                                             : "Social/Dialog/AllianceInviteSuccessMessage";
        hub.dialogManager->Tell("Generic/Success", outcome, {{"playerName", name}});
        return;
    }
    // This one error gets a text of its own that names the player. ReasonOf words the others.
    const bool isTaken = DrovanBackendService::GetErrorMessage(reply) == "Backend/NotNow";
    const std::string reason =
        isTaken ? text("Social/Dialog/InOtherAlliance", {{"playerName", name}}) : ReasonOf(hub, reply);
    hub.dialogManager->ShowOneButton(text("Social/Dialog/CouldNotInvitePlayerTitle"),
                                     text("Social/Dialog/CouldNotInvitePlayerMessage") + "\n" + reason,
                                     text("Generic/OK"));
}

}  // namespace

const Template AllianceViewNEW::LOOK{"Alliance", [](SceneObject& page) { page.Add<AllianceViewNEW>(); }};

AllianceViewNEW::AllianceViewNEW() {
    // Must come before the first UpdateData, which writes to the page's objects without checking
    // the pointers.
    Build();
}

void AllianceViewNEW::OnEnabled() {
    AllianceManager& alliances = *gameManager.people->allianceManager;
    subscriptions.push_back(alliances.Listeners(ALLIANCE).AllianceDataUpdated.Subscribe(
        [this](const AllianceDoc* doc) { UpdateData(doc); }));
    // A change of presence brings no doc with it, so the current one is fetched.
    subscriptions.push_back(
        alliances.PresenceChanged.Subscribe([this, &alliances] { UpdateData(alliances.GetAllianceDoc(ALLIANCE)); }));
    // Catches up with whatever changed while the view was disabled and had no subscriptions.
    UpdateData(alliances.GetAllianceDoc(ALLIANCE));
}

void AllianceViewNEW::OnDisabled() {
    // Each enabling adds two subscriptions. If the old ones stayed, one update would draw the page
    // several times.
    subscriptions.clear();
}

// --- What is shown ---------------------------------------------------------------------------------------------------

void AllianceViewNEW::UpdateData(const AllianceDoc* doc) {
    // A doc without an owner is treated like none at all.
    const bool isThere = doc && !doc->owner.empty();
    page->SetActive(isThere);
    // Done before the early return, so that no rows of a former alliance are left behind when the
    // page is hidden.
    allianceMembersHolder->content->DestroyChildren();
    if (!isThere) return;
    allianceName->SetText(doc->allianceName);
    allianceDescription->SetText(doc->allianceDescription);
    // Counted in UTF-16 units rather than in bytes: an "é" counts as 1, though it takes 2 bytes in
    // UTF-8, while most emoji count as 2.
    allianceDescriptionLength->SetText(
        Format("{0}/{1}", ToUtf16(doc->allianceDescription).size(), CreateAllianceUI::MOST_LETTERS_OF_DESCRIPTION));
    allianceDescriptionLength->object.SetActive(!gameManager.screenManager->IsScreenSmall());
    allianceMemberCountLabel->SetText(Translate(object, "Social/Members") + " " + std::to_string(doc->numMembers) +
                                      "/" + std::to_string(doc->maxTeamSize));
    ShowMembers(*doc);
    ShowOwnersButtons(*doc);
    ShowRewards(*doc);
}

void AllianceViewNEW::ShowMembers(const AllianceDoc& doc) {
    const std::string own = gameManager.backendService->GetPlayerID();
    for (const AllianceMember& member : doc.members) {
        // Those who have asked to join are left to the dialog for requests. Everybody else gets a
        // row, even someone who has not joined yet.
        if (member.Is(AllianceMemberStatus::REQUESTED)) continue;
        allianceMembersHolder->content->Child("Member").Add<AllianceMemberViewNEW>().SetupForGuildMember(member, doc,
                                                                                                         own);
    }
}

void AllianceViewNEW::ShowOwnersButtons(const AllianceDoc& doc) {
    // UpdateData has already turned away an empty owner, so an empty player id cannot pass for the
    // owner here.
    const bool isOwner = doc.owner == gameManager.backendService->GetPlayerID();
    const int requests = doc.CountRequests();
    editButtonContainer->SetActive(isOwner);
    // Gone once the alliance is full, whereas requests stay visible to the owner as long as there
    // are some.
    inviteAllianceButton->object.SetActive(isOwner && !doc.GetIsFull());
    allianceRequestButton->object.SetActive(isOwner && requests > 0);
    requestsAvailableBadge->SetActive(isOwner && requests > 0);
    numRequests->SetText(std::to_string(requests));
}

void AllianceViewNEW::ShowRewards(const AllianceDoc& doc) {
    const std::int64_t now = UnixTime(gameManager.GetClock()).Current();
    // Counts every winner who has joined, without the cap that AllianceRewardsContent applies: 25
    // winners are shown as 25 here, though only 20 wins pay.
    const auto winners = std::ranges::count_if(
        doc.members, [now](const AllianceMember& member) { return member.HasJoined() && member.HasWonYesterday(now); });
    const bool isAvailable = gameManager.people->allianceManager->IsRewardAvailable(ALLIANCE);
    winsOfYesterday->SetText(Translate(object, "Social/WinnersOfYesterday", {{"count", std::to_string(winners)}}));
    worthOfWins->SetText(Translate(object, isAvailable ? "Social/KeysForEachWinner" : "Social/WinForTomorrow",
                                   {{"keys", std::to_string(AllianceMemberRewardView::KEYS_FOR_WIN)}}));
    const AllianceMember* own = doc.GetMemberWithId(gameManager.backendService->GetPlayerID());
    // The player may be absent from the doc, or listed without having joined, and gets no button
    // in either case. A member keeps it even with nothing to collect; it then carries the label
    // for the winners and the plain colour.
    collectRewardAllianceButton->object.SetActive(own && own->HasJoined());
    collectRewardAllianceButton->SetText(Translate(object, isAvailable ? "Social/TakeTheKeys" : "Social/Winners"));
    collectRewardAllianceButton->SetColor(isAvailable ? style::MAIN_BUTTON : style::BUTTON);
}

// --- What the buttons do ---------------------------------------------------------------------------------------------

void AllianceViewNEW::AllianceViewEdit() {
    const AllianceDoc* doc = gameManager.people->allianceManager->GetAllianceDoc(ALLIANCE);
    // The alliance may have gone since the page was last drawn.
    if (!doc) return;
    constexpr std::size_t MOST_TYPED = 120;  // before signs are taken out
    // Only the second of the two input texts is given, so the description is in fields[1]. The
    // dialog for invitations gives the first and reads fields[0].
    DialogUI& dialog = gameManager.dialogManager->ShowTextInput(
        Translate(object, "Social/Dialog/EditAllianceDescriptionTitle"),
        Translate(object, "Social/Dialog/EditAllianceDescriptionMessage"), std::nullopt,
        Translate(object, "Generic/OK"), std::nullopt, Translate(object, "Social/AllianceDescription"), true,
        [&hub = gameManager, name = doc->allianceName](DialogUI& answered) {
            // The second button is the one labelled OK. Any other way out of the dialog leaves the
            // description as it was.
            if (!answered.button2Pressed) return;
            const std::string description = hub.people->wordFilter->FilterText(
                answered.fields[1]->GetText(), true, false, CreateAllianceUI::MOST_LETTERS_OF_DESCRIPTION, "");
            // AllianceEdit takes the name together with the description, so the name read when the
            // dialog opened is sent back unchanged.
            hub.people->allianceManager->AllianceEdit(ALLIANCE, name, description, MOST_MEMBERS);
        });
    dialog.fields[1]->limit = MOST_TYPED;
    // Starts with the present description, so that the owner can amend it rather than type it all
    // again.
    dialog.fields[1]->SetText(doc->allianceDescription);
}

void AllianceViewNEW::AllianceViewInvite() {
    DialogUI& dialog = gameManager.dialogManager->ShowTextInput(
        Translate(object, "Social/Dialog/InviteToAllianceTitle"),
        Translate(object, "Social/Dialog/InviteToAllianceMessage"), std::nullopt, Translate(object, "Generic/OK"),
        Translate(object, "Social/Dialog/InviteToAllianceInput"), std::nullopt, true,
        [&hub = gameManager](DialogUI& answered) {
            const std::string name = answered.fields[0]->GetText();
            // An empty name is dropped without a message, even after OK.
            if (!answered.button2Pressed || name.empty()) return;
            // The name is copied once more for the reply, which may come when the dialog and its
            // field no longer exist.
            hub.people->allianceManager->AllianceInvite(
                ALLIANCE, name, [&hub, name](const DataWrapper& reply) { ShowInvited(hub, name, reply); });
        });
    CompleteNames(gameManager, *dialog.fields[0], ALLIANCE);
}

void AllianceViewNEW::AllianceViewLeave() {
    // No callback is passed, so the page learns that the player has left through the subscriptions
    // made in OnEnabled.
    gameManager.people->allianceManager->AllianceQuitWithConfirmation(ALLIANCE);
}

void AllianceViewNEW::AllianceViewCollectReward() {
    gameManager.people->allianceManager->ShowAllianceCollectReward(ALLIANCE);
}

void AllianceViewNEW::AllianceViewRequests() {
    gameManager.people->allianceManager->AllianceRequests(ALLIANCE);
}

}  // namespace zandrel
