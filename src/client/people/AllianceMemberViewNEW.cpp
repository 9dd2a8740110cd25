/*
 * Shows one person in a list of friends, suggestions, alliance members, requests or rewards, with
 * the actions that fit. Each SetupFor method first calls Begin, which puts the row back to a
 * common state, and then turns on or off what its kind of row needs. The buttons run whatever was
 * stored last in mainAction and removeAction. Whether the main button is seen is decided in
 * ReadControls alone, from hasMainAction and the kind of controls, and is decided anew when the
 * configuration or the login changes. The actions work on displayedMember, so it must be set
 * before they are shown.
 */
#include "client/people/AllianceMemberViewNEW.h"

#include <utility>

#include "accounts/ABConfigManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/ScreenManager.h"
#include "client/app/StringFormatManager.h"
#include "client/app/TimeManager.h"
#include "client/app/UnixTime.h"
#include "client/people/AllianceManager.h"
#include "client/people/Invitations.h"
#include "client/people/People.h"
#include "client/people/PlayerDisc.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "client/ui/DialogUI.h"
#include "client/ui/Tip.h"
#include "core/Ref.h"
#include "engine/text/MarkedText.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

using AllianceType::ALLIANCE;
using AllianceType::FRIENDS_LIST;
constexpr Color IS_HERE = Color::Hex(0xA5F07A);
constexpr Color PLAYS = Color::Hex(0x8CC8FF);

/// It takes its room though it may be empty: what stands before it is a column of the list.
void KeepPlace(SceneObject& place, bool isFilled) {
    place.SetActive(true);
    for (const auto& part : place.Children())
        part->SetActive(isFilled);
}

/// On a phone, names need it.
bool HasRoomForFigures(const GameManager& hub) {
    // On a small screen the medals are hidden in rows of friends and alliance members, and the win
    // as well in the latter.
    return !hub.screenManager->IsScreenSmall();
}

}  // namespace

AllianceMemberViewNEW::AllianceMemberViewNEW() {
    // The parts must exist before ReadControls runs, as it switches the invite button.
    Build();
    subscriptions.push_back(gameManager.abConfigManager->Loaded.Subscribe([this] { ReadControls(); }));
    subscriptions.push_back(gameManager.backendService->onAuthStateChanged.Subscribe([this] { ReadControls(); }));
    ReadControls();
}

void AllianceMemberViewNEW::ReadControls() {
    const ABConfigManager& config = *gameManager.abConfigManager;
    // Until the configuration is loaded the earlier value stays in force, instead of falling back
    // to the default.
    if (config.IsLoaded()) isSimplifiedControls = config.GetString("simplified_controls", "") == "SIMPLIFIED";
    // With simplified controls the main button is hidden whatever its action is, so accepting a
    // request and asking for friendship disappear along with inviting to the team.
    inviteButton->object.SetActive(hasMainAction && !isSimplifiedControls);
}

// --- The kinds of rows -----------------------------------------------------------------------------------------------

void AllianceMemberViewNEW::Begin(const AllianceMember& member) {
    displayedMember = member;
    // A routine still running for the member shown before would otherwise go on writing its text
    // into the row, now reading the new displayedMember.
    updateTimestamps.Stop();
    // Must come before ReadControls, which then hides the button until ShowMainAction claims it
    // again.
    hasMainAction = false;
    ReadControls();
    for (SceneObject* part : {&statusText->object, winProgress, reportPlace, &xButton->object})
        part->SetActive(false);
    // The places are all turned on here, so a kind of row only has to turn off those it does
    // without.
    for (SceneObject* place : {mainActionPlace, xButtonPlace, medalCountLabel->object.Parent()})
        place->SetActive(true);
    crown->SetActive(false);
    disc->ShowName(member.playerName);
    memberNameText->SetText(member.playerName);
    medalCountLabel->SetText(gameManager.stringFormatManager->FormatInt(member.totalMedals));
}

void AllianceMemberViewNEW::SetupForFriend(const AllianceMember& member) {
    Begin(member);
    medalCountLabel->object.Parent()->SetActive(HasRoomForFigures(gameManager));
    if (member.Is(AllianceMemberStatus::INVITED)) {
        ShowStatus("Social/Invited", style::FAINT_TEXT);
    } else {
        disc->ShowPresence(member.playerId);
        const bool isOnline = gameManager.people->allianceManager->IsOnline(member.playerId);
        // Somebody offline gets no main button, only the time they were last seen, renewed by the
        // routine as long as they stay away.
        isOnline ? ShowInviteToTeam() : Start(UpdateTimestamps(), updateTimestamps);
    }
    ShowRemoveButton(
        [this] { AskToRemove(FRIENDS_LIST, "Social/Dialog/RemoveFriendTitle", "Social/Dialog/RemoveFriendContent"); });
}

void AllianceMemberViewNEW::SetupForFriendSuggest(const AllianceMember& member) {
    Begin(member);
    medalCountLabel->object.Parent()->SetActive(false);  // they are not known
    xButtonPlace->SetActive(false);
    ShowMainAction("Social/SendRequestButton", [this] {
        // Locked until the answer comes, so that one request is not sent twice. A successful one
        // removes the row, a failed one unlocks the button for another try.
        inviteButton->button.interactable = false;
        const auto answered = [this](bool isAsked) {
            if (isAsked) return object.Destroy();
            inviteButton->button.interactable = true;
        };
        AskToBeFriends(gameManager, displayedMember->playerName, WhileOpen(answered));
    });
}

void AllianceMemberViewNEW::SetupForGuildMember(const AllianceMember& member, const AllianceDoc& alliance,
                                                const std::string& localPlayerId) {
    Begin(member);
    const bool isSelf = member.playerId == localPlayerId;
    const bool isLedBySelf = alliance.owner == localPlayerId;
    // The place for the remove button depends on who looks, not on the member. The leader's own
    // row keeps it too, though without a button, so that the columns stay in line.
    xButtonPlace->SetActive(isLedBySelf);
    crown->SetActive(member.Is(AllianceMemberStatus::OWNER));
    medalCountLabel->object.Parent()->SetActive(HasRoomForFigures(gameManager));
    // Somebody who has only been invited gets an empty place here. On a small screen the column
    // stays off, as Begin left it.
    if (HasRoomForFigures(gameManager)) KeepPlace(*winProgress, member.HasJoined());
    KeepPlace(*reportPlace, member.HasJoined() && !isSelf);
    if (member.HasJoined()) {
        ShowWin();
        if (!isSelf) {
            disc->ShowPresence(member.playerId);
            const bool isOnline = gameManager.people->allianceManager->IsOnline(member.playerId);
            // The time is written once here, whereas a friend's row renews it through
            // UpdateTimestamps.
            isOnline ? ShowInviteToTeam() : ShowLastOnline();
        }
    } else if (member.Is(AllianceMemberStatus::INVITED)) {
        ShowStatus("Social/Invited", style::FAINT_TEXT);
    }
    // As the player leads the alliance, the second condition leaves out just their own row.
    if (isLedBySelf && member.playerId != alliance.owner) {
        ShowRemoveButton(
            [this] { AskToRemove(ALLIANCE, "Social/Dialog/RemoveMemberTitle", "Social/Dialog/RemoveMemberContent"); });
    }
}

void AllianceMemberViewNEW::SetupForGuildRequests(const AllianceMember& member) {
    Begin(member);
    ShowMainAction("Generic/Accept", [this] {
        gameManager.people->allianceManager->AcceptAllianceMembershipRequest(ALLIANCE, displayedMember->playerId,
                                                                             displayedMember->playerName);
        // The row goes at once, without waiting for an answer about the acceptance.
        object.Destroy();
    });
    ShowRemoveButton(
        [this] { gameManager.people->allianceManager->RemoveAllianceMember(ALLIANCE, displayedMember->playerId); });
}

void AllianceMemberViewNEW::SetupForGuildRewards(const AllianceMember& member) {
    Begin(member);
    mainActionPlace->SetActive(false);
    xButtonPlace->SetActive(false);
}

// --- What they consist of --------------------------------------------------------------------------------------------

void AllianceMemberViewNEW::ShowMainAction(const char* textId, std::function<void()> action, bool isUsable) {
    mainAction = std::move(action);
    // Set before ReadControls at the end, which would otherwise keep the button hidden. isUsable
    // only decides whether a visible button can be pressed.
    hasMainAction = true;
    inviteButton->SetText(Translate(object, textId));
    inviteButton->button.interactable = isUsable;
    ReadControls();
}

void AllianceMemberViewNEW::ShowRemoveButton(std::function<void()> action) {
    removeAction = std::move(action);
    xButton->object.SetActive(true);
}

void AllianceMemberViewNEW::ShowStatus(const char* textId, const Color& color) {
    statusText->SetText(Translate(object, textId));
    statusText->color = color;
    statusText->object.SetActive(true);
}

// Only for somebody online: the status is used below without a test for null, and both callers
// have asked IsOnline before.
void AllianceMemberViewNEW::ShowInviteToTeam() {
    const AllianceManager& alliances = *gameManager.people->allianceManager;
    const AllianceDoc* team = alliances.GetAllianceDoc(AllianceType::TEAM);
    const bool isInTeam = team && team->HasMemberWithId(displayedMember->playerId);
    const bool isInvited = alliances.WasJustInvited(displayedMember->playerName);
    // Being in the team goes before having been invited, so somebody who accepted within the time
    // of WasJustInvited is shown as a member. In both cases the button is visible but cannot be
    // pressed.
    const char* label = isInTeam    ? "Social/OnTeamButton"
                        : isInvited ? "Social/InvitedToTeamButton"
                                    : "Social/InviteToTeamButton";
    ShowMainAction(
        label, [this] { InviteToPlay(); }, !isInTeam && !isInvited);
    const std::string& activity =
        gameManager.backendService->GetUserConnectionStatus(displayedMember->playerId)->activity;
    // Without an activity the status text stays hidden, as Begin left it.
    if (activity.empty()) return;
    const StatusActivity doing = ActivityLocStringToStatusActivity(activity);
    const bool plays = doing == StatusActivity::Playing || doing == StatusActivity::Loading;
    ShowStatus(plays ? "StatusActivity/Playing" : "StatusActivityExtra/Online", plays ? PLAYS : IS_HERE);
}

/// Nothing for somebody who was never seen.
void AllianceMemberViewNEW::ShowLastOnline() {
    const auto* status = gameManager.backendService->GetUserConnectionStatus(displayedMember->playerId);
    // Also turns the text off again when there is no time to show, as UpdateTimestamps calls this
    // repeatedly on the same row.
    statusText->object.SetActive(status && status->last_changed > 0);
    if (!statusText->object.IsActive()) return;
    const auto& time = *gameManager.timeManager;
    const std::string span = time.ToShortUIString(time.TimeSpanFromUnixTimeToNow(status->last_changed));
    statusText->SetText(Translate(object, "Social/LastOnlineText", {{"timeSpan", span}}));
    statusText->color = style::FAINT_TEXT;
}

/// It ends when they are here.
Routine AllianceMemberViewNEW::UpdateTimestamps() {
    while (!gameManager.people->allianceManager->IsOnline(displayedMember->playerId)) {
        ShowLastOnline();
        // The presence is checked again only after each minute, so the routine may run on for up
        // to that long after the friend has come online.
        co_await RealSeconds(60);
    }
}

void AllianceMemberViewNEW::ShowWin() {
    const bool hasWon = displayedMember->HasWonToday(UnixTime(gameManager.GetClock()).Current());
    // KeepPlace has already turned on the column and its parts where there is room. This repeats
    // the same condition, so the column stays off on a small screen.
    winProgress->SetActive(HasRoomForFigures(gameManager));
    winSign->color = hasWon ? Hsv(style::GREEN, 0.8, 0.75) : style::EDGE;
    winCheck->SetActive(hasWon);
    winProgressLabel->SetText(Translate(object, hasWon ? "Social/HasWonYes" : "Social/HasWonNo"));
    winProgressLabel->color = hasWon ? style::TEXT : style::FAINT_TEXT;
}

// --- What the player does with them ----------------------------------------------------------------------------------

void AllianceMemberViewNEW::InviteToPlay() {
    // Asked at the moment of pressing, since the label was chosen when the row was set up and the
    // friend may have begun a match since. Somebody still loading can be invited.
    if (gameManager.people->allianceManager->IsPlaying(displayedMember->playerId)) {
        return ShowTip(*cantInviteTip, Translate(object, "Social/CannotInviteWhilePlaying"));
    }
    inviteButton->button.interactable = false;
    const auto answered = [this](bool isInvited) {
        // After a successful invitation the button stays locked under its new label. After a
        // failure it can be pressed again.
        inviteButton->button.interactable = !isInvited;
        if (!isInvited) return;
        inviteButton->SetText(Translate(object, "Social/InvitedToTeamButton"));
        OnAllianceMemberInvited.Raise(*displayedMember);
    };
    InviteToTeam(gameManager, displayedMember->playerName, WhileOpen(answered));
}

void AllianceMemberViewNEW::AskToRemove(AllianceType type, const char* titleId, const char* textId) {
    const TokenParameters name{{"playerName", MarkedText::Quote(displayedMember->playerName)}};
    // The answer may come when this row is gone, so the id and type are copied and the row is held
    // through a Ref. The removal then still goes through, and only the destruction of the row is
    // skipped.
    const auto answered = [&hub = gameManager, type, id = displayedMember->playerId,
                           self = Ref<AllianceMemberViewNEW>(this)](DialogUI& dialog) {
        if (!dialog.button2Pressed) return;
        hub.people->allianceManager->RemoveAllianceMember(type, id);
        // Comes last, because the row belongs to the view itself and nothing of it may be used
        // afterwards.
        if (self) self->object.Destroy();
    };
    gameManager.dialogManager->ShowThreeButton(Translate(object, titleId, name), Translate(object, textId, name),
                                               Translate(object, "Generic/No"), Translate(object, "Generic/Yes"),
                                               std::nullopt, true, answered);
}

}  // namespace zandrel
