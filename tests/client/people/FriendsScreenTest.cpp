/*
 * Watches the friends screen of one client while a second, real client asks, plays, goes offline
 * or is removed. The fixture gives both players names and loads Mira's list; BecomeFriends then
 * takes the whole path of request and acceptance. Tests change something through a manager or a
 * button and wait for words on the screen, because news passes through the backend and the list is
 * made anew when it arrives. Find searches the panels only, so texts in dialogs are looked up
 * separately.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "accounts/ABConfigManager.h"
#include "client/Friends.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/Invitations.h"
#include "client/people/People.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {
namespace {

constexpr auto FRIENDS_LIST = AllianceType::FRIENDS_LIST;

/// Mira looks at her friends; Sven is one, or could be.
struct FriendsScreenTest : testing::Test {
    FriendsScreenTest() {
        Name(mira, "Mira");
        Name(sven, "Sven");
        Alliances(mira).Load(FRIENDS_LIST);
        friends.Run(0.5);
    }

    void Name(TestClient& player, const char* name) {
        player.hub->backendService->SetUserName(name, {});
        // Others are asked by name, so the name has to be in place before a test begins.
        EXPECT_TRUE(friends.Until([&] { return player.hub->backendService->GetUserName() == name; }));
    }
    static AllianceManager& Alliances(const TestClient& player) { return *player.hub->people->allianceManager; }
    static std::string IdOf(const TestClient& player) { return player.hub->backendService->GetPlayerID(); }

    template <class Part>
    Part* Find(const char* words) const {
        // Null if nothing active has these words. If several parts have them, the last one visited
        // is returned.
        Part* found = nullptr;
        // A button is known by its label and a text by itself. The return type is spelled out to
        // hand on a reference instead of a copy.
        const auto textOf = [](const Part& part) -> const std::string& {
            if constexpr (std::is_same_v<Part, BasicButton>) {
                return part.label.GetText();
            } else {
                return part.GetText();
            }
        };
        mira.hub->uiManager->Layer(ScreenLayer::PANELS)
            .ForEachBelow<Part>(SceneObject::Finding::ACTIVE, [&](Part& part) {
                if (textOf(part) == words) found = &part;
            });
        return found;
    }
    bool Appears(const char* words) {
        return friends.Until([&] { return Find<Text>(words); }, 20);
    }
    bool Disappears(const char* words) {
        // Also true at once for words that were never there, so make sure beforehand that they
        // were shown.
        return friends.Until([&] { return !Find<Text>(words); }, 20);
    }
    void Press(const char* label) const {
        BasicButton* button = Find<BasicButton>(label);
        ASSERT_TRUE(button) << label;
        button->button.Click();
    }
    void BecomeFriends() {
        Alliances(sven).AllianceInvite(FRIENDS_LIST, "Mira", {});
        // Mira can only accept what has reached her client.
        ASSERT_TRUE(friends.Until([&] { return !Alliances(mira).GetInvites(FRIENDS_LIST).empty(); }));
        Alliances(mira).AcceptFriendRequest(IdOf(sven), {});
        // The button to invite shows that Sven is listed as a friend and can be asked to play.
        ASSERT_TRUE(Appears("Invite"));
        EXPECT_FALSE(mira.logger.Contains("the id is null")) << "a list of friends has no name";
    }

    Friends friends;
    Friends::Friend mira{friends};
    Friends::Friend sven{friends};
};

TEST_F(FriendsScreenTest, SuggestsWhomOneHasMetUntilTheyAreAsked) {
    SharedPlayerDataEvent met;
    met.userName = "Sven";
    met.userID = IdOf(sven);
    mira.hub->metagameManager->SetSharedPlayerData(1, met);
    // Mira herself is among the players met, to see that she is left out of the suggestions.
    met.userName = "Mira";
    met.userID = IdOf(mira);
    mira.hub->metagameManager->SetSharedPlayerData(2, met);
    // The list was loaded before they met, so it is fetched again.
    Alliances(mira).AllianceGetMyData(FRIENDS_LIST);
    ASSERT_TRUE(Appears("Sven"));
    // Looked at only after Sven has appeared; before that her absence would prove nothing.
    EXPECT_FALSE(Find<Text>("Mira")) << "nobody is asked to like themselves";
    Press("Ask");
    // The suggestion turns into a pending request, so it cannot be pressed twice.
    EXPECT_TRUE(Appears("Asked, no answer yet"));
    EXPECT_FALSE(Find<BasicButton>("Ask"));
    EXPECT_TRUE(friends.Until([&] { return Alliances(sven).CountWaiting(FRIENDS_LIST) == 1; }));
    EXPECT_EQ(sven.hub->lobbyUIManager->GetBadge(OverlayState::TEAM), "1") << "told at home";
}

TEST_F(FriendsScreenTest, LetsAlonePeopleWhoPlay) {
    BecomeFriends();
    sven.hub->firebaseManager->Channels().SetOnlineStatusActivity(StatusActivity::Playing);
    ASSERT_TRUE(Appears("Playing"));
    Press("Invite");
    friends.Run(1);
    // The press is answered on the spot, and no team is formed for somebody who cannot come.
    EXPECT_TRUE(Find<Text>("In a match right now"));
    EXPECT_FALSE(Alliances(mira).IsOnTeam()) << "no team for nothing";

    sven.hub->firebaseManager->Channels().SetOnlineStatusActivity(StatusActivity::Loading);
    // Lets the new status reach Mira before she presses again.
    friends.Run(1);
    Press("Invite");
    // Somebody who is still loading will be home soon, so this time the team is formed and the
    // invitation waits for them.
    EXPECT_TRUE(friends.Until([&] { return Alliances(mira).IsOnTeam(); })) << "until they are there";
    sven.hub->firebaseManager->Channels().SetOnlineStatusActivity(StatusActivity::Lobby);
    ASSERT_TRUE(Appears("Online"));
    EXPECT_TRUE(Appears("Invited")) << "also when the list is made anew";
}

TEST_F(FriendsScreenTest, ShowsAFriendGoAndForgetsThem) {
    BecomeFriends();
    sven.hub->firebaseManager->Channels().Stop();
    EXPECT_TRUE(Disappears("Invite"));
    // Offline, Sven still counts as a friend: none of one is online. Only the removal below takes
    // him off the list.
    EXPECT_TRUE(Appears("0 of 1 online"));
    Alliances(mira).RemoveAllianceMember(FRIENDS_LIST, IdOf(sven));
    EXPECT_TRUE(Disappears("Sven"));
    Alliances(sven).AllianceGetMyData(FRIENDS_LIST);  // he hears no news any more
    EXPECT_TRUE(friends.Until([&] { return Alliances(sven).GetAllFriendsAndMemberIds().empty(); }));
}

TEST_F(FriendsScreenTest, WhoPlaysWithSimplifiedControlsPlaysAlone) {
    BecomeFriends();
    // The screen takes notice when the list is next made, which the fetch after it brings about.
    mira.hub->abConfigManager->SetOverrideString("simplified_controls", "SIMPLIFIED");
    Alliances(mira).AllianceGetMyData(FRIENDS_LIST);
    EXPECT_TRUE(Disappears("Invite"));
    // Only the invitation goes; the friend stays listed.
    EXPECT_TRUE(Find<Text>("Sven"));
}

TEST_F(FriendsScreenTest, WhoeverIsAskedAlreadyHasAFriendAtOnce) {
    Alliances(sven).AllianceInvite(FRIENDS_LIST, "Mira", {});
    friends.Run(1);
    // Sven's own request is already waiting, so asking him makes them friends without another
    // answer. The small letter shows that the spelling of the name need not match in case.
    AskToBeFriends(*mira.hub, "sven");
    const auto isTold = [this] {
        // Searches for a part of the sentence, so what stands around it does not matter.
        return std::ranges::any_of(mira.hub->dialogManager->object.FindAllBelow<Text>(), [](const Text* text) {
            return text->GetText().find("are friends now") != std::string::npos;
        });
    };
    EXPECT_TRUE(friends.Until(isTold, 20));
}

TEST_F(FriendsScreenTest, NamesThatTheGameGivesCanBeTyped) {
    ShowAddFriendDialog(*mira.hub);
    TextField& name = *mira.hub->dialogManager->object.FindBelow<TextField>();
    name.SetText("Part-TimeWiz 7!");
    // The hyphen, the capitals and the digit stay, while the space and the exclamation mark are
    // dropped.
    EXPECT_EQ(name.GetText(), "Part-TimeWiz7");
}

}  // namespace
}  // namespace zandrel
