/*
 * Lets two players use the panel for making and joining teams, and checks how friends are
 * suggested. The panel tests call its button handlers directly and then wait for a view or a text,
 * because the answers arrive later. The suggestion tests need only one client and raise the events
 * of the backend themselves. A small table covers how typed codes are tidied up.
 */
#include <gtest/gtest.h>

#include "client/Friends.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/people/AddTeammateDialogContent.h"
#include "client/people/AddTeammateManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/people/SuggestedTeammateUI.h"
#include "client/people/TeammateSlots.h"
#include "client/ui/BasicButton.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {
namespace {

using State = AddTeammatePanelUIState;

struct AddTeammatePanelTest : testing::Test {
    // Adds the panel on the first call only, so the same player can open it again after closing
    // it.
    static AddTeammateManager& Open(TestClient& player) {
        LobbyUIManager& lobby = *player.hub->lobbyUIManager;
        if (!lobby.HasPanel(OverlayState::HELP)) lobby.AddPanel({OverlayState::HELP, AddTeammateManager::LOOK});
        lobby.PushUI(OverlayState::HELP);
        return *lobby.GetUIController<AddTeammateManager>();
    }
    testing::AssertionResult Shows(const AddTeammateManager& panel, State state) {
        // Waits for up to 10 seconds and ends as soon as the view is active, so a passing state
        // such as LOADING has to be asked for right after its cause.
        return friends.Until([&] { return panel.views.at(state)->IsActive(); }, 10) ? testing::AssertionSuccess()
                                                                                    : testing::AssertionFailure();
    }

    // Comes before the two players, who are built from it, and so is destroyed after them.
    Friends friends;
    Friends::Friend mira{friends};
    Friends::Friend sven{friends};
};

// Mira makes the code, and Sven first tries it with a character missing. He joins with all six,
// closes the panel and opens it again, where he now finds the team's code and no longer the choice
// between creating and joining.
TEST_F(AddTeammatePanelTest, OneMakesACodeAndTheOtherJoinsByIt) {
    AddTeammateManager& miras = Open(mira);
    EXPECT_TRUE(Shows(miras, State::CREATE_OR_JOIN));
    miras.OnCreateTeamCodeButtonClicked();
    EXPECT_TRUE(Shows(miras, State::LOADING));
    ASSERT_TRUE(Shows(miras, State::SHOW_TEAM_CODE));
    const std::string code = miras.createTeamCode->GetText();
    ASSERT_EQ(code.size(), 6);

    AddTeammateManager& svens = Open(sven);
    svens.OnJoinWithCodeButtonClicked();
    EXPECT_EQ(svens.joinMessageText->GetText(), "Enter Team Code:");
    // Leaves five characters, one too few. The handler is called although the button is switched
    // off, so it has to refuse such a code by itself.
    svens.joinTeamCodeInput->SetText(code.substr(1));
    svens.OnJoinTeamButtonClicked();
    EXPECT_EQ(svens.joinMessageText->GetText(), "Invalid Team Code. Should be 6 characters");
    EXPECT_FALSE(svens.joinCreateButton->button.interactable);
    svens.joinTeamCodeInput->SetText(code);
    EXPECT_TRUE(svens.joinCreateButton->button.interactable);
    svens.OnJoinTeamButtonClicked();
    EXPECT_EQ(svens.joinMessageText->GetText(), "Please Wait");
    EXPECT_TRUE(friends.Until([&] { return svens.joinMessageText->GetText() == "SUCCESS!"; }, 10));

    sven.hub->lobbyUIManager->PopUI();
    EXPECT_TRUE(Shows(Open(sven), State::SHOW_TEAM_CODE)) << "for who has a team";
    EXPECT_EQ(svens.createTeamCode->GetText(), code);
}

// The code has a valid length, so it passes the panel's own check and only the answer can turn it
// down.
TEST_F(AddTeammatePanelTest, SaysWhenNoTeamHasTheCode) {
    AddTeammateManager& panel = Open(mira);
    panel.OnJoinWithCodeButtonClicked();
    panel.joinTeamCodeInput->SetText("AB12CD");
    panel.OnJoinTeamButtonClicked();
    ASSERT_TRUE(Shows(panel, State::ERROR));
    EXPECT_EQ(panel.createJoinTeamErrorText->GetText(), "ERROR");
}

TEST(TeamCodeTest, IsUnderstoodInAnyScriptAndWithBlanks) {
    // Blanks go from anywhere in the code, including a tab, a line break and the wide space
    // U+3000, and letters outside ASCII are raised too. The escape takes exactly four digits, so
    // the D behind it stays a letter.
    const std::pair<const char*, const char*> cases[] = {
        {"abc def", "ABCDEF"}, {" ABC\u3000D\tEF\n", "ABCDEF"}, {"äöü", "ÄÖÜ"}, {"жбвртм", "ЖБВРТМ"}};
    for (const auto& [typed, meant] : cases)
        EXPECT_EQ(CleanTeamCode(typed), meant);
}

// Leaving the screen switches off the parent, and coming back must leave the invitation usable.
// Only when the suggestion itself is switched off does its button stop working.
TEST(SuggestedTeammateTest, CanStillBeInvitedAfterALookAtAnotherScreen) {
    TestClient client;
    SceneObject& home = client.hub->object.Child("Home");
    auto& suggested = home.Child("Suggested").Add<SuggestedTeammateUI>();
    const auto& invite = suggested.object.FindBelow<BasicButton>(SceneObject::Finding::ALL)->button;
    suggested.Show({"id of Sven", "Sven"});
    client.Run(0.1);
    home.SetActive(false);
    home.SetActive(true);
    EXPECT_TRUE(invite.interactable);
    suggested.object.SetActive(false);
    EXPECT_FALSE(invite.interactable);
}

TEST(SuggestedTeammateTest, IsNotSuggestedAnyMoreOnceInTheTeam) {
    TestClient client;
    AllianceManager& alliances = *client.hub->people->allianceManager;
    const SceneObject& places = client.hub->object.Child("Team").Add<TeammateSlots>().object;
    const auto isSuggested = [&] { return places.FindBelow<SuggestedTeammateUI>() != nullptr; };
    // Sends the whole list of members, not a change to it, with each ID serving as the name too.
    const auto hearOfTeam = [&](const std::vector<const char*>& ids) {
        DrovanBackendService::Json members;
        for (const char* id : ids)
            members.push_back({{"playerId", id}, {"playerName", id}, {"memberStatus", 1}});
        const DrovanBackendService::Json news{
            {"changeStatus", 1}, {"allianceType", 0}, {"allianceDoc", {{"allianceId", "ours"}, {"members", members}}}};
        client.hub->backendService->MessageReceived.Raise("AllianceUpdateMemberInformationMessage", DataWrapper(news));
    };
    // The team has to be known before Sven comes online, so that he is seen as somebody outside
    // it. The second list contains him, and his suggestion must vanish without another event.
    hearOfTeam({"Ada"});
    alliances.onAllianceMemberCameOnline.Raise(AllianceType::FRIENDS_LIST, {"Sven", "Sven"});
    EXPECT_TRUE(isSuggested());
    hearOfTeam({"Ada", "Sven"});
    EXPECT_FALSE(isSuggested());
}

}  // namespace
}  // namespace zandrel
