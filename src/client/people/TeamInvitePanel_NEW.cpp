/*
 * Slides an invitation to a team in from above and carries out the answer. `OnCreated` listens for
 * invitations, and each one goes through `Open`, which replaces whatever was displayed. From there
 * `Accept` leads to `Join`, perhaps after a question, and both `Join` and `Reject` end in `Close`.
 * As replies and dialogs come back later, they must not assume that the panel still shows the
 * invitation they began with.
 */
#include "client/people/TeamInvitePanel_NEW.h"

#include "client/account/BanNotificationManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "client/ui/DialogUI.h"
#include "engine/animation/Tweens.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

using AllianceType::TEAM;
constexpr float SHOW_TWEEN_TIME = 0.7F;
constexpr Vector2 INVITE_SIZE{580, 116};
constexpr float RESTING = -10;  // below the upper edge
// Height above the upper edge at which nothing of the panel can be seen: 116 + 20 = 136.
constexpr float AWAY = INVITE_SIZE.y + 20;

// `fromRight` is the gap between the right edges of panel and button. The cross covers 16 to 86
// and the join button 96 to 242, which is why the message keeps 256 free on that side.
BasicButton& AddAnswer(SceneObject& panel, float fromRight, float width, const Color& color) {
    BasicButton& button = AddBasicButton(panel, "", color);
    button.object.Rect().SetAnchors({1, 0.5F});
    button.object.Rect().SetPivot({1, 0.5F});
    button.object.Rect().SetSize({width, 72});
    button.object.Rect().SetAnchoredPosition({-fromRight, 2});
    return button;
}

}  // namespace

TeamInvitePanel_NEW::TeamInvitePanel_NEW() {
    object.Rect().Stretch();
    panel = &AddRectangle(object, "Invitation", INVITE_SIZE);
    panel->Rect().SetCorner({0.5F, 1}, {0, AWAY});
    panel->Add<Image>("interface/sheet");
    AddImage(*panel, "Icon", "icons/friends", {0, 0.5F}, {56, 2}, {64, 64});
    messageLabel = &AddLabel(*panel, "", 19);
    messageLabel->style.align = TextAlign::START;
    messageLabel->style.smallestSize = 13;
    messageLabel->rect.Stretch(104, 12, 256, 12);

    acceptButton = &AddAnswer(*panel, 96, 146, Hsv(style::GREEN, 0.8, 0.75));
    acceptButton->label.style.smallestSize = 14;
    acceptButton->label.object.Add<LumoLocalizedText>("Generic/Join");
    acceptButton->SetClickCallback([this] { Accept(); });
    rejectButton = &AddAnswer(*panel, 16, 70, style::BUTTON);
    AddRectangle(rejectButton->object, "Cross", {34, 34}).Add<Image>("interface/icon-close");
    rejectButton->SetClickCallback([this] { Reject(); });
    panel->SetActive(false);
}

void TeamInvitePanel_NEW::OnCreated() {
    invitations =
        gameManager.people->allianceManager->InviteReceived.Subscribe([this](const AllianceDoc& team) { Open(team); });
}

void TeamInvitePanel_NEW::Open(const AllianceDoc& team) {
    displayedTeam = team;
    messageLabel->SetText(
        Translate(object, "Social/TeamInvite/InviteReceived", {{"playerName", team.allianceOwnerName}}));
    SetButtonsInteractable(true);
    panel->SetActive(true);
    // A panel that is just closing would otherwise be hidden by the end of its old slide, with the
    // new invitation on it.
    slide.Kill();
    panel->Rect().SetAnchoredPosition({0, AWAY});
    slide = MoveAnchoredYTo(*panel, RESTING, SHOW_TWEEN_TIME).SetEase(Ease::IN_OUT_BACK);
    // They may have come there by another way.
    teamChanges = gameManager.people->allianceManager->Listeners(TEAM).AllianceDataUpdated.Subscribe(
        [this](const AllianceDoc* joined) {
            // Being in a team with the inviter makes the invitation pointless. The document may be
            // null, when there is no team.
            if (joined && joined->HasMemberWithId(displayedTeam->owner)) Close(0);
        });
}

void TeamInvitePanel_NEW::Close(float delay) {
    // The panel can be seen until the slide is over, so it must stop taking answers at once.
    SetButtonsInteractable(false);
    // Further team changes would otherwise start the closing slide again.
    teamChanges.End();
    slide.Kill();
    slide =
        MoveAnchoredYTo(*panel, AWAY, SHOW_TWEEN_TIME).SetDelay(delay).SetEase(Ease::IN_OUT_EXPO).OnComplete([this] {
            // Only now, as switching it off earlier would cut the slide short.
            panel->SetActive(false);
        });
}

void TeamInvitePanel_NEW::ShowMessage(const char* textId) {
    messageLabel->SetText(Translate(object, textId));
}

void TeamInvitePanel_NEW::SetButtonsInteractable(bool interactable) {
    acceptButton->button.interactable = rejectButton->button.interactable = interactable;
}

void TeamInvitePanel_NEW::Accept() {
    if (gameManager.banNotificationManager->RefuseWhileBanned()) return Close(0);
    const AllianceDoc* team = gameManager.people->allianceManager->GetAllianceDoc(TEAM);
    // A team with fewer than two members has nobody to leave behind, so no question is needed.
    if (!team || team->members.size() < 2) return Join(*displayedTeam);
    // The dialog keeps its own copy of the team, because a new invitation may replace
    // `displayedTeam` before the player answers. Any button but the first leaves the invitation as
    // it is.
    gameManager.dialogManager->ShowThreeButton(
        Translate(object, "Social/Dialog/AcceptInviteLeaveTeamTitle"),
        Translate(object, "Social/Dialog/AcceptInviteLeaveTeamMessage"), Translate(object, "Generic/Accept"),
        std::nullopt, Translate(object, "Generic/Cancel"), false, [this, wanted = *displayedTeam](DialogUI& dialog) {
            if (dialog.button1Pressed) Join(wanted);
        });
}

/// Another invitation may have come since the player was asked, and stays open.
void TeamInvitePanel_NEW::Join(const AllianceDoc& wanted) {
    // Compared anew at each call, with an id held by value, so that it still works when the reply
    // comes and `wanted` is gone.
    const auto isShown = [this, id = wanted.allianceId] { return displayedTeam->allianceId == id; };
    if (isShown()) {
        SetButtonsInteractable(false);
        ShowMessage("Social/TeamInvite/JoiningTeam");
    }
    // The player joins even if another invitation is shown by now; only the messages and the
    // closing depend on that.
    gameManager.people->allianceManager->JoinInvitedAlliance(
        "", wanted.allianceName, TEAM, [this, isShown](const DataWrapper& reply) {
            const bool isIn = DrovanBackendService::IsSuccess(reply);
            if (isShown()) {
                ShowMessage(isIn ? "Social/TeamInvite/InviteAccepted" : "Social/TeamInvite/InviteAcceptFailed");
                // A failure stays for 3 seconds so that it can be read; a success slides away at
                // once.
                Close(isIn ? 0 : 3);
            }
            // Logged for success and failure alike, also when the panel has moved on to another
            // invitation.
            gameManager.people->allianceManager->LogSocialMetric("team_accept_invite", &reply, TEAM);
        });
}

// Nothing is sent from here: the refusal is shown only to the player while the panel slides away.
void TeamInvitePanel_NEW::Reject() {
    ShowMessage("Social/TeamInvite/InviteRejected");
    Close(0);
}

}  // namespace zandrel
