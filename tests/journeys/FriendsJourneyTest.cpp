#include "Journey.h"
#include "accounts/DrovanBackendService.h"
#include "client/Friends.h"
#include "client/account/AgeSliderUI.h"
#include "client/app/PlayerPrefs.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/connection/GameServerManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/InGameChatManager.h"
#include "client/people/People.h"
#include "client/ui/DialogManager.h"
#include "engine/ui/TextField.h"

namespace zandrel {
namespace {

/// Somebody plays at the screen, and a friend from elsewhere.
struct FriendsJourney : Journey {
    FriendsJourney() {
        friends.Add(client);
        client.hub->lobbyUIManager->SetDesiredMode({NetworkRoomMode::ROYALE_MODE, 2, ""});
    }
    void TakePictures(const std::string& name) { TakeBothPictures(name, friends); }
    void AwaitWithFriend(const char* words) {
        ASSERT_TRUE(friends.Until([&] { return Sees(words); }, 30)) << words;
        friends.Run(0.6);
    }
    /// A name that others can read, and the age to talk to them.
    void GiveVoice(TestClient& player, const std::string& name) {
        int answers = 0;
        const auto count = [&](const auto&...) { ++answers; };
        player.hub->playerPrefsManager->prefs.SetInt(AgeSliderUI::AGE_KEY, 20);
        player.hub->firebaseManager->SetUserAge(20, count);
        player.hub->backendService->SetUserName(name, count);
        ASSERT_TRUE(friends.Until([&] { return answers == 2; }));
    }
    static AllianceManager& Alliances(const TestClient& player) { return *People::Of(*player.hub).allianceManager; }

    Friends friends;
    Friends::Friend sven{friends};
};

TEST_F(FriendsJourney, TwoFriendsFormATeamAndLandTogether) {
    GiveVoice(client, "Mira");
    GiveVoice(sven, "Sven");
    Click("Add a friend");
    friends.Run(0.5);
    TakePictures("add-a-friend");
    Click("Create a team");
    AwaitWithFriend("Whoever types this code joins you.");
    const std::string code = Alliances(client).GetAllianceDoc(AllianceType::TEAM)->allianceName;
    Alliances(sven).JoinInvitedAlliance("", code, AllianceType::TEAM, {});
    ASSERT_TRUE(friends.Until([&] { return Alliances(client).GetCountOfMembersInAlliance(AllianceType::TEAM) == 2; }));
    friends.Run(1);
    TakePictures("team-code");
    Click("Done");
    friends.Run(0.5);
    EXPECT_TRUE(Sees(code));
    sven.hub->lobbyUIManager->OnPlayReadyButtonHit();
    friends.Run(1);
    TakePictures("team-at-home");
    client.hub->lobbyUIManager->OnPlayReadyButtonHit();  // "Ready" also stands below the friend
    ASSERT_TRUE(friends.Until([&] { return client.hub->localPlayer && sven.hub->localPlayer; }));
    friends.Run(3);
    TakePictures("team-in-the-waiting-area");
    EXPECT_EQ(client.hub->gameServerManager->RoomID(), sven.hub->gameServerManager->RoomID());

    People::Of(*sven.hub).inGameChatManager->SendChatMessage("Behind the wall!");
    AwaitWithFriend("Behind the wall!");
    EXPECT_TRUE(Sees("Sven"));
    EXPECT_TRUE(People::Of(*client.hub).inGameChatManager->IsOnTeam(sven.hub->backendService->GetPlayerID()));
    TakePictures("match-chat");
    People::Of(*client.hub)
        .inGameChatManager->SendChatMessage(
            "I come as soon as this ass of a golem lets me, and then we go to the red house together");
    AwaitWithFriend("I come as soon as this *** of a golem lets me, and then we go to the red house together");
    TakePictures("match-chat-long");
}

TEST_F(FriendsJourney, AnEveningWithFriends) {
    GiveVoice(sven, "Sven");
    Click("Friends");
    friends.Run(0.5);
    SayHowOld();
    Click("Next");
    friends.Run(0.5);
    Write("Your name", "Mira");
    Click("Take it");
    AwaitWithFriend("Your friends");
    TakePictures("friends-nobody");
    Click("Add a friend");
    friends.Run(0.5);
    ClickAt(PlaceOf(client.hub->dialogManager->object.FindBelow<TextField>(SceneObject::Finding::ACTIVE)->object));
    Type("Svenja");
    TakePictures("friends-add");
    Press(Key::RETURN);
    AwaitWithFriend("Not yet friends");
    TakePicture("friends-unknown");
    Click("OK");
    friends.Run(0.5);

    Alliances(sven).AllianceInvite(AllianceType::FRIENDS_LIST, "Mira", {});
    AwaitWithFriend("1");
    Click("Requests");
    friends.Run(0.3);
    EXPECT_TRUE(Sees("Sven"));
    TakePictures("friends-request");
    Click("Accept");
    AwaitWithFriend("Online");
    EXPECT_TRUE(friends.Until([&] { return Alliances(sven).IsOnline(client.hub->backendService->GetPlayerID()); }));
    TakePictures("friends");

    std::string code;
    const Subscription invitations =
        Alliances(sven).InviteReceived.Subscribe([&](const AllianceDoc& team) { code = team.allianceName; });
    Click("Invite");
    AwaitWithFriend("Your invitation is on its way.");
    Click("OK");
    ASSERT_TRUE(friends.Until([&] { return !code.empty(); }));
    EXPECT_TRUE(Sees("Invited"));
    Alliances(sven).JoinInvitedAlliance("", code, AllianceType::TEAM, {});
    AwaitWithFriend("In your team");
    TakePictures("friends-in-the-team");
    Click("You may know");
    client.hub->lobbyUIManager->PopUI();
    friends.Run(0.5);
    sven.hub->lobbyUIManager->OnPlayReadyButtonHit();
    client.hub->lobbyUIManager->OnPlayReadyButtonHit();
    ASSERT_TRUE(friends.Until([&] { return client.hub->localPlayer && sven.hub->localPlayer; }));
    EXPECT_EQ(client.hub->gameServerManager->RoomID(), sven.hub->gameServerManager->RoomID());
}

}  // namespace
}  // namespace zandrel
