/*
 * Shows either the ways into a team or the code of the team that the player has, and carries out
 * the buttons of both views. Each update of the team's data leads back to ShowTeamOrChoice, which
 * picks the view, so the buttons only send their request and leave the switch to that update.
 * GetTeam is the one source for whether there is a team, and teamToLeave can make an existing one
 * count as absent for the choice of view.
 */
#include "client/people/AddTeammateDialogContent.h"

#include "client/account/BanNotificationManager.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "client/people/WordFilter.h"
#include "client/ui/DialogManager.h"
#include "client/ui/FormField.h"
#include "client/ui/ItemPictures.h"
#include "client/ui/UIUtility.h"
#include "engine/figures/FigureImage.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "engine/text/Utf16.h"
#include "engine/ui/Style.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {

namespace {

using AllianceType::TEAM;

}  // namespace

// Blanks go first, then the text takes the way over UTF-16 to be put in capitals: "ab c1 2d"
// becomes "ABC12D". Both screens that take a code use this before they check its length.
std::string CleanTeamCode(const std::string& typed) {
    return ToUtf8(ToCapitals(ToUtf16(WordFilter::RemoveWhitespace(typed)), ""));
}

void AddTeammateDialogContent::OnCreated() {
    AllianceManager& alliances = *gameManager.people->allianceManager;
    subscriptions.push_back(
        alliances.Listeners(TEAM).AllianceDataUpdated.Subscribe([this](const AllianceDoc*) { ShowTeamOrChoice(); }));
    // News about a member cannot change which view is right, so only the figures and letters are
    // drawn again.
    subscriptions.push_back(alliances.TeammateMemberInformationChangedEvent.Subscribe(
        [this](const AllianceMemberInformation&) { ShowTeam(); }));
    ShowTeamOrChoice();
}

void AddTeammateDialogContent::SetDialogFrame(DialogFrame& frame) {
    DialogContent::SetDialogFrame(frame);
    // While there is no frame ShowTeamOrChoice skips the title, so it runs again now that there is
    // one.
    ShowTeamOrChoice();
    if (addTeammateOptionsPanel->IsActive()) GiveKeyboardTo(*joinTeamCodeInput);
}

/// None without a code, by which others could come.
const AllianceDoc* AddTeammateDialogContent::GetTeam() const {
    const AllianceDoc* doc = gameManager.people->allianceManager->GetAllianceDoc(TEAM);
    return doc && !doc->allianceName.empty() ? doc : nullptr;
}

void AddTeammateDialogContent::ShowTeamOrChoice() {
    const AllianceDoc* doc = GetTeam();
    // Three cases come out of this. Without a team the options show in full; with one, its code
    // shows; with the team marked in teamToLeave, the options show without the offer to create a
    // team. A team with another id ends the third case by itself, as its id no longer matches.
    const bool hasTeam = doc && doc->allianceId != teamToLeave;
    createTeamChoice->SetActive(!doc);
    orText->SetActive(!doc);
    otherCodeButton->SetActive(hasTeam && doc->numMembers == 1);
    addTeammateOptionsPanel->SetActive(!hasTeam);
    createTeamCodePanel->SetActive(hasTeam);
    if (dialogFrame) {
        dialogFrame->SetTitle(Translate(object, hasTeam ? "Social/YourTeamCodeTitle" : "Social/AddTeammateTitle"));
    }
    ShowTeam();
}

/// Who is there already, and the code that brings the others.
void AddTeammateDialogContent::ShowTeam() {
    const AllianceManager& alliances = *gameManager.people->allianceManager;
    const AllianceDoc* doc = GetTeam();
    if (!doc) return;
    // The index is held to the length because substr throws beyond it, while at the very end it
    // gives an empty text. A code of four letters thus leaves the last two wells blank.
    for (std::size_t index = 0; index < codeLetters.size(); ++index)
        codeLetters[index]->SetText(doc->allianceName.substr(std::min(index, doc->allianceName.size()), 1));
    for (std::size_t index = 0; index < team.size(); ++index) {
        const bool isThere = index < doc->members.size();
        const auto* member = isThere ? alliances.GetTeamMemberInfo(doc->members[index].playerId) : nullptr;
        // False for a place that nobody has taken, for a member whose information has not come,
        // and for one without a chosen character. All three get the plain warrior in the colour of
        // the background.
        const bool isKnown = member && member->loadout.selectedCharacter != ObjectType::UNINITIALIZED;
        team[index]->SetDrawing(
            isKnown ? GuardianDrawing(scene.sprites, member->loadout.selectedCharacter, member->loadout.skinId)
                    : GuardianDrawing(scene.sprites, ObjectType::WARRIOR, 0));
        team[index]->GetFigure().color = isKnown ? WHITE : style::WELL;
    }
}

void AddTeammateDialogContent::ShowMessage(const std::string& text, bool isWrong) {
    joinMessageText->SetText(text);
    joinMessageText->color = isWrong ? Hsv(style::RED, 0.6, 1) : style::FAINT_TEXT;
}

void AddTeammateDialogContent::OnCreateTeamCodeButtonClicked() {
    gameManager.people->allianceManager->AllianceCreateTeam({});  // the team itself is shown as soon as it is there
}

void AddTeammateDialogContent::OnOtherCodeButtonClicked() {
    // The team is not left here. Its id is only noted, so that the options come up in its place.
    teamToLeave = GetTeam()->allianceId;
    ShowTeamOrChoice();
    GiveKeyboardTo(*joinTeamCodeInput);
}

void AddTeammateDialogContent::OnJoinTeamButtonClicked() {
    const std::string code = CleanTeamCode(joinTeamCodeInput->GetText());
    // Counted in UTF-16 units and not in bytes: six Cyrillic letters are twelve bytes in UTF-8,
    // but still six here.
    if (ToUtf16(code).size() != CODE_LETTERS) return ShowMessage(Translate(object, "Social/InvalidTeamCode"), true);
    ShowMessage(Translate(object, "Generic/PleaseWait"), false);
    const auto answered = [this](const DataWrapper& reply) {
        // Logged before the result is looked at, so failed attempts are logged as well.
        gameManager.people->allianceManager->LogSocialMetric("team_join_with_code", &reply, TEAM);
        // Success needs no message, since the view changes with the update of the team's data.
        if (DrovanBackendService::IsSuccess(reply)) return;
        // The title stays until ShowTeamOrChoice sets it again.
        dialogFrame->SetTitle(Translate(object, "Social/JoinErrorTitle"));
        ShowMessage(Translate(object, DrovanBackendService::GetErrorMessage(reply)), true);
    };
    gameManager.people->allianceManager->JoinInvitedAlliance("", code, TEAM, WhileOpen(answered));
}

void AddTeammateDialogContent::OnCopyButtonPressed() {
    const AllianceDoc* doc = GetTeam();
    if (!doc) return;
    gameManager.services.device.SetClipboardText(doc->allianceName);
    UIUtility::DisplayAndFadeTooltip(*copiedIcon);
}

void ShowAddTeammateDialog(GameManager& hub) {
    // Either one refuses by returning true, and the ban is not asked about when the ready state
    // has refused already.
    if (hub.people->teamStart->WarnAboutReadyState() || hub.banNotificationManager->RefuseWhileBanned()) return;
    hub.dialogManager->ShowFramed<AddTeammateDialogContent>(Translate(hub.object, "Social/AddTeammateTitle"));
}

}  // namespace zandrel
