/*
 * Drives the team panel inside the lobby's help overlay and checks what it shows while a team is
 * joined and once one has been. The fixture registers the panel with the lobby, and a test then
 * starts play, sets the team ID and pushes the overlay, in that order. Button handlers and team
 * responses are called directly, so the test decides when each answer arrives.
 */
#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/people/People.h"
#include "client/people/TeamManager.h"
#include "client/people/TeamPanel.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/BasicButton.h"
#include "client/ui/UIManager.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "protocol/events/TeamResponseEvent.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

struct TeamPanelTest : testing::Test, TestClient {
    TeamPanelTest() { hub->lobbyUIManager->AddPanel({OverlayState::HELP, TeamPanel::LOOK}); }

    TeamManager& Teams() const { return *hub->people->teamManager; }
    TeamPanel& Open() {
        hub->lobbyUIManager->PushUI(OverlayState::HELP);
        return *Teams().teamPanel;
    }
    // Goes straight to the response handler, so a test can first look at the panel while it still
    // waits.
    void Answer(TeamResponse response) { Teams().teamPanel->OnTeamResponseEventReceived({response}); }
    void SetTeam(int team) { hub->localPlayer->NetworkHandler().teamID = team; }
    std::string Says(const TeamPanel& panel) const { return panel.joinCreateMessageText->GetText(); }
};

TEST_F(TeamPanelTest, JoinsByNameAndPasswordOnceForEachPress) {
    EXPECT_FALSE(Teams().DoInputFieldsHaveFocus()) << "there is no panel";
    ASSERT_TRUE(Play());
    SetTeam(SharedGameManager::NO_TEAM_ID);
    TeamPanel& panel = Open();
    EXPECT_TRUE(panel.joinCreateTeamPanel->IsActive());
    EXPECT_TRUE(Teams().DoInputFieldsHaveFocus());

    panel.OnJoinCreateTeamButtonClicked();
    EXPECT_EQ(Says(panel), "Name your team.");
    // The field drops the spaces and the ampersand and keeps 13 characters: "Nightowlsmoreofthem"
    // ends after "more". Typing also clears the earlier complaint.
    panel.teamNameInput->SetText("Night owls & more of them");
    EXPECT_EQ(panel.teamNameInput->GetText(), "Nightowlsmore");
    EXPECT_EQ(Says(panel), "");

    hub->uiManager->uiState = UIState::DEATH;
    panel.OnJoinCreateTeamButtonClicked();
    EXPECT_EQ(Says(panel), "Can't team up when dead.");
    hub->uiManager->uiState = UIState::WAITING_AREA;
    panel.OnJoinCreateTeamButtonClicked();
    EXPECT_EQ(Says(panel), "Please wait...");
    EXPECT_FALSE(panel.joinCreateButton->button.interactable);

    Answer(TeamResponse::WRONG_PASSWORD);
    EXPECT_EQ(Says(panel), "Wrong team password.");
    EXPECT_TRUE(panel.joinCreateButton->button.interactable);
    panel.OnJoinCreateTeamButtonClicked();
    // Unlike a wrong password, which frees the button for another try, a full team leaves it
    // disabled.
    Answer(TeamResponse::TEAM_FULL);
    EXPECT_FALSE(panel.joinCreateButton->button.interactable) << "until it is opened again";
}

TEST_F(TeamPanelTest, ShowsThePasswordOfTheTeamThatWasJoinedHere) {
    ASSERT_TRUE(Play());
    SetTeam(SharedGameManager::NO_TEAM_ID);
    TeamPanel& panel = Open();
    panel.teamPasswordInput->SetText("secret");
    // The team ID has to be set before the panel is reopened, since it decides between the join
    // and the leave view.
    SetTeam(3);
    Answer(TeamResponse::JOIN_SUCCESSFUL);
    EXPECT_FALSE(panel.isTeamPanelActive);
    Open();
    EXPECT_TRUE(panel.leaveTeamPanel->IsActive());
    EXPECT_EQ(panel.teamPasswordText->GetText(), "secret");
    // The password belongs to the name it was joined with, so under another name it must be blank.
    // Closing and reopening makes the panel fill its text again.
    panel.currentTeamName = "another one";
    hub->lobbyUIManager->PopUI();
    Open();
    EXPECT_EQ(panel.teamPasswordText->GetText(), "");

    EXPECT_EQ(Teams().GetTeamIDFromPlayerID(123456), SharedGameManager::NO_TEAM_ID);
}

}  // namespace
}  // namespace zandrel
