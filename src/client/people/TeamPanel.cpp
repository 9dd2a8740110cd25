/*
 * Lets the player join, create or leave a team during a match and shows what came of it. A click
 * sends an event to the server and locks its button; the answer arrives later through TeamManager,
 * which knows the panel because OnCreated() enters it there. A success closes the panel, while a
 * refusal puts a red line on the page. The name and password of the last team joined from here are
 * kept, so that Show() can display them again.
 */
#include "client/people/TeamPanel.h"

#include "client/app/GameManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/people/People.h"
#include "client/people/TeamManager.h"
#include "client/people/WordFilter.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/BasicButton.h"
#include "client/ui/FormField.h"
#include "client/ui/UIManager.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "protocol/events/JoinCreateTeamEvent.h"
#include "protocol/events/LeaveTeamEvent.h"
#include "protocol/events/TeamResponseEvent.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void TeamPanel::OnCreated() {
    gameManager.people->teamManager->teamPanel = Ref<TeamPanel>(this);
}

void TeamPanel::Show() {
    UIController::Show();
    ShowMessage(*joinCreateMessageText, "");
    ShowMessage(*leaveMessageText, "");
    isTeamPanelActive = true;
    // Without a local player the pages and buttons stay as they were; just the messages are
    // cleared.
    const PlayerHandler* own = gameManager.localPlayer;
    if (!own) return;
    const TeamManager& teams = *gameManager.people->teamManager;
    const bool hasTeam = teams.GetTeamIDFromPlayerID(own->ServerObjectID()) != SharedGameManager::NO_TEAM_ID;
    joinCreateTeamPanel->SetActive(!hasTeam);
    leaveTeamPanel->SetActive(hasTeam);
    if (hasTeam) {
        const std::string name = OwnTeamName();
        // The click that led to leaving had locked the button, and a successful answer closes the
        // panel without unlocking it, so this happens on the next opening.
        leaveButton->button.interactable = true;
        teamNameText->SetText(name);
        // The password is known just for the team joined through this panel. If the current name
        // differs from the remembered one, the remembered password belongs to another team and is
        // not shown.
        teamPasswordText->SetText(currentTeamName == name ? currentTeamPassword : "");
    } else {
        joinCreateButton->button.interactable = true;
        GiveKeyboardTo(*teamNameInput);
    }
}

void TeamPanel::Hide() {
    UIController::Hide();
    ShowMessage(*joinCreateMessageText, "");
    ShowMessage(*leaveMessageText, "");
    isTeamPanelActive = false;
}

// --- What the player does --------------------------------------------------------------------------------------------

void TeamPanel::OnTeamNameChanged() {
    CleanInput(*teamNameInput);
}

void TeamPanel::OnTeamPasswordChanged() {
    CleanInput(*teamPasswordInput);
}

void TeamPanel::CleanInput(TextField& field) {
    const std::string written = field.GetText();
    const std::string clean = gameManager.people->wordFilter->FilterText(written, true, true, MOST_LETTERS, "");
    // Written back only if the filter changed something, so text that is already clean stays
    // untouched while the player types.
    if (clean != written) field.SetText(clean);
    ShowMessage(*joinCreateMessageText, "");
}

void TeamPanel::OnJoinCreateTeamButtonClicked() {
    const std::string name = teamNameInput->GetText();
    // The checks run before anything is sent, so a refused click leaves the button usable.
    if (name.empty()) return ShowMessage(*joinCreateMessageText, "Name your team.", redColor);
    if (IsDead()) return ShowMessage(*joinCreateMessageText, "Can't team up when dead.", redColor);
    if (PlayerHandler* own = gameManager.localPlayer) {
        own->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(
            JoinCreateTeamEvent{name, teamPasswordInput->GetText()});
    }
    ShowMessage(*joinCreateMessageText, "Please wait...");
    // Stays locked until an answer or the next Show() frees it, so that one request is not sent
    // twice.
    joinCreateButton->button.interactable = false;
}

void TeamPanel::OnLeaveTeamButtonClicked() {
    if (IsDead()) return ShowMessage(*leaveMessageText, "Can't leave when dead.", redColor);
    if (PlayerHandler* own = gameManager.localPlayer) {
        own->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(LeaveTeamEvent{});
    }
    ShowMessage(*leaveMessageText, "Please wait...");
    leaveButton->button.interactable = false;
}

void TeamPanel::OnCloseButtonClicked() {
    Close();
}

// --- What the server answers -----------------------------------------------------------------------------------------

void TeamPanel::OnTeamResponseEventReceived(const TeamResponseEvent& event) {
    switch (event.teamResponse) {
        case TeamResponse::UNINITIALIZED:
            ShowMessage(*joinCreateMessageText, "Not on a team.", redColor);
            ShowMessage(*leaveMessageText, "Not on a team.", redColor);
            joinCreateButton->button.interactable = leaveButton->button.interactable = true;
            break;
        case TeamResponse::CREATE_SUCCESSFUL:
        case TeamResponse::JOIN_SUCCESSFUL:
            // Asked of TeamManager instead of taken from the input field: Show() compares it with
            // a name from the same lookup, which has the prefix cut off.
            currentTeamName = OwnTeamName();
            currentTeamPassword = teamPasswordInput->GetText();
            OnCloseButtonClicked();
            break;
        case TeamResponse::WRONG_PASSWORD:
            ShowMessage(*joinCreateMessageText, "Wrong team password.", redColor);
            joinCreateButton->button.interactable = true;
            break;
        case TeamResponse::TEAM_FULL:
            ShowMessage(*joinCreateMessageText, "The team is full.", redColor);
            break;
        case TeamResponse::LEAVE_SUCCESSFUL:
            // Forgotten together, since a password without its team name could be shown for the
            // wrong team.
            currentTeamName.clear();
            currentTeamPassword.clear();
            OnCloseButtonClicked();
            break;
    }
}

bool TeamPanel::DoInputFieldsHaveFocus() const {
    return teamNameInput->HasFocus() || teamPasswordInput->HasFocus();
}

/// The line stands on a light ground, which is there only with it.
void TeamPanel::ShowMessage(Text& line, const char* message, const Color& color) {
    line.SetText(message);
    line.color = color;
    // The parent is the coloured ground made in AddMessage(), so an empty message hides the ground
    // as well as the text.
    line.object.Parent()->SetActive(*message != '\0');
}

std::string TeamPanel::OwnTeamName() const {
    const PlayerHandler* own = gameManager.localPlayer;
    return own ? gameManager.people->teamManager->GetTeamNameFromPlayerID(own->ServerObjectID()) : "";
}

bool TeamPanel::IsDead() const {
    return gameManager.uiManager->uiState == UIState::DEATH;
}

}  // namespace zandrel
