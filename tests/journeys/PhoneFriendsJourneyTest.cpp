/*
 * Lets two clients meet in a private room, in a report and in the lists of friends, team and
 * alliance, with one of them seen on the glass of a phone. What Sven does goes straight to the
 * managers of his hub, while Mira's screen is touched and pictured. Time has to pass through the
 * shared Friends object, because both clients must move on for an invitation or a message to
 * arrive. Each request is therefore followed by a wait for its result before the next step builds
 * on it.
 */
#include <string>

#include "Journey.h"
#include "accounts/DrovanBackendService.h"
#include "client/Friends.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/connection/GameServerManager.h"
#include "client/hud/QuickChatUI.h"
#include "client/hud/TopLeftPanelUI.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/InGameChatManager.h"
#include "client/people/People.h"
#include "client/settings/ReportPlayerUI.h"
#include "client/ui/DialogManager.h"
#include "protocol/SpectateOption.h"

namespace zandrel {
namespace {

/// Two friends in a private room; one of them holds a phone.
struct PhoneFriendsJourney : Journey {
    // Mira's client has to join the friends first, since GiveVoice waits by letting their time
    // pass. The touch tells the game that fingers play, before anything is opened.
    PhoneFriendsJourney() {
        friends.Add(client);
        SetScreen(667, 375);
        Touch({330, 20});
        GiveVoice(client, "Mira");
        GiveVoice(sven, "Sven");
    }
    // Prepares a player for chat: an age, the first warning marked as seen, and a name. One
    // generic callback counts both answers whatever their arguments are. It refers to a local
    // variable, so the wait for the second answer also keeps that variable alive for as long as it
    // is needed. Being a void function, it may use ASSERT, which a constructor may not.
    void GiveVoice(TestClient& player, const std::string& name) {
        int answers = 0;
        const auto count = [&](const auto&...) { ++answers; };
        KnowAge(player);
        player.hub->playerPrefsManager->SetPrefInt(PlayerPrefKey::HAD_FIRST_TIME_CHAT_WARNING, 1);
        player.hub->firebaseManager->SetUserAge(30, count);
        player.hub->backendService->SetUserName(name, count);
        ASSERT_TRUE(friends.Until([&] { return answers == 2; }));
    }
    // The round of glasses ends on the tablet, 1024 × 768, so the narrowest phone is set again and
    // gets 0.2 seconds to arrange itself.
    void TakePictures(const std::string& name) {
        TakePicturesByTouch(name, friends);
        SetScreen(667, 375);  // for what is opened next
        friends.Run(0.2);
    }

    // Declared before Sven, who is made from it: members are built in this order and destroyed in
    // the reverse one.
    Friends friends;
    Friends::Friend sven{friends};
};

TEST_F(PhoneFriendsJourney, ARoomWaitsAndOneWritesInIt) {
    bool isMade = false;
    // The code of the room is read only after this has answered, because Sven needs it to join.
    client.hub->gameServerManager->CreatePrivateRoom(false, SpectateOption::EVERYONE, "", [&](bool) { isMade = true; });
    ASSERT_TRUE(friends.Until([&] { return isMade; }));
    const std::string code = client.hub->desiredPrivateRoomCode;
    client.hub->ConnectForPlay();
    ASSERT_TRUE(friends.Until([&] { return client.hub->localPlayer != nullptr; }));
    friends.Run(3);
    TakePictures("phone-room-alone");
    // Sven connects from within the answer, so not before he has been let into the room. The wait
    // below then looks for his player, not for the answer.
    sven.hub->gameServerManager->JoinPrivateRoom(code, [&](const auto&) { sven.hub->ConnectForPlay(); });
    ASSERT_TRUE(friends.Until([&] { return sven.hub->localPlayer != nullptr; }));
    friends.Run(1);
    TakePictures("phone-room");
    OnEachGlass(friends, [this] {
        TouchSheet<TopLeftPanelUI>();
        friends.Run(0.3);
        TakePictureByTouch("phone-room-menu");
        // Closes the menu again, so that the same touch opens it on the next glass.
        TouchSheet<TopLeftPanelUI>();
    });
    TouchSheet<TopLeftPanelUI>();
    Tap("Invite");
    friends.Run(0.5);
    TakePictures("phone-room-invite");
    Press(Key::ESCAPE);
    friends.Run(0.5);
    sven.hub->people->inGameChatManager->SendChatMessage("Behind the wall! I wait there for you with three bombs");
    friends.Run(1);
    TakePictures("phone-said");
    OnEachGlass(friends, [this] {
        TouchSheet<QuickChatUI>();
        // Where the sheet shows no such words, the field is reached by its picture. Which of the
        // two applies is asked anew on each glass.
        Sees("Write something") ? Tap("Write something") : Touch(PlaceOfPicture("icons/edit"));
        friends.Run(0.5);
        TakePictureByTouch("phone-writing-in-match");
        // Needs the message that Sven sent above, as his name is what gets tapped.
        Tap("Sven");
        friends.Run(0.3);
        TakePictureByTouch("phone-message-chosen");
        Press(Key::ESCAPE);
        friends.Run(0.5);
    });
    client.hub->SkipWaitingTime();
    ASSERT_TRUE(friends.Until([&] { return client.hub->gameState == GameState::ONLINE_PLAYING; }));
    friends.Run(1);
    TakePictures("phone-room-begins");
}

TEST_F(PhoneFriendsJourney, OneReportsByTouch) {
    ShowReportDialog(*client.hub, "Sven");
    friends.Run(0.5);
    // Chosen before the pictures, so that they show the dialog with a reason picked.
    Tap("Insults");
    TakePictures("phone-reporting");
    Tap("Send the report");
    ASSERT_TRUE(friends.Until([this] { return Sees("Your report has arrived."); }));
    friends.Run(0.5);
    TakePictures("phone-reported");
    Tap("OK");
    friends.Run(0.5);
    // Neither the report nor its confirmation may remain open after OK.
    EXPECT_EQ(client.hub->dialogManager->CloseablesCount(), 0);
}

/// At home, in the lists and in an alliance: nothing may take the room of names.
TEST_F(PhoneFriendsJourney, FriendsAreKnownByTheirNames) {
    using enum AllianceType;
    AllianceManager& own = *client.hub->people->allianceManager;
    AllianceManager& others = *sven.hub->people->allianceManager;
    // The invitation goes out by name and is accepted by player ID. Waiting for it in between
    // matters, since accepting needs an invitation that has arrived.
    others.AllianceInvite(FRIENDS_LIST, "Mira", {});
    ASSERT_TRUE(friends.Until([&] { return !own.GetInvites(FRIENDS_LIST).empty(); }));
    own.AcceptFriendRequest(sven.hub->backendService->GetPlayerID(), {});
    friends.Run(2);
    client.hub->lobbyUIManager->PopAllUI();
    // Two quests without progress, one for a guardian and one for an ability, so that their signs
    // compete with the friend's name for room at home.
    client.hub->metagameManager->UpdateQuestGroupData("daily", DataWrapper(DataWrapper::Json::parse(R"(
        {"activeQuests": {"daily5": {"progressValue": 0, "guardianMetaId": 8},
                          "daily6": {"progressValue": 0, "abilityMetaId": 197}}})")));
    friends.Run(2);
    TakePictures("phone-friend-online");
    own.AllianceCreateTeam({});
    // The team's document is read for its name in the next step, so the team must exist by then.
    ASSERT_TRUE(friends.Until([&] { return own.IsOnTeam(); }));
    others.JoinInvitedAlliance("", own.GetAllianceDoc(TEAM)->allianceName, TEAM, {});
    ASSERT_TRUE(friends.Until([&] { return own.GetCountOfMembersInAlliance(TEAM) == 2; }));
    client.hub->lobbyUIManager->PopAllUI();
    sven.hub->firebaseManager->Channels().SetOnlineStatusActivity(StatusActivity::ChoosingAbility);
    friends.Run(1);
    TakePictures("phone-team");
    client.hub->backendService->CallFunction("AdminSetCurrency", {{"coins", 500}});
    client.hub->lobbyUIManager->PushUI(OverlayState::TEAM);
    friends.Run(1);
    TakePictures("phone-friends-here");
    bool isRich = false;
    sven.hub->backendService->CallFunction("AdminSetCurrency", {{"coins", 500}},
                                           [&](const DataWrapper&) { isRich = true; });
    // Sven's coins are confirmed before he founds his alliance, and the alliance before Mira looks
    // for it in her list. Mira got her own 500 coins further up, before she founds hers.
    ASSERT_TRUE(friends.Until([&] { return isRich; }));
    others.AllianceCreate(ALLIANCE, "Los.Valientes", "");
    ASSERT_TRUE(friends.Until([&] { return others.IsMemberOfAlliance(ALLIANCE); }));
    Tap("Alliance");
    ASSERT_TRUE(friends.Until([&] { return Sees("Los.Valientes"); }));
    friends.Run(0.5);
    TakePictures("phone-alliances");
    own.AllianceCreate(ALLIANCE, "NightOwls", "");
    ASSERT_TRUE(friends.Until([&] { return Sees("OK"); }));
    Tap("OK");
    friends.Run(0.5);
    TakePictures("phone-alliance");
}

}  // namespace
}  // namespace zandrel
