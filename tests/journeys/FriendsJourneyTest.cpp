/*
 * Lets several clients meet in rooms, teams, chats and matches, and looks at what each of them
 * sees. Time passes through the shared friends object, because Journey's own Run moves the first
 * client alone. Clicks, typing and the search for words go to the client whose turn it is, and As
 * hands that turn to somebody else for a few steps. Shorter tests set names and ages by direct
 * calls, whereas the long evening goes through the dialogs, and there each step builds on what the
 * one before has left behind.
 */
#include "Journey.h"
#include "accounts/DrovanBackendService.h"
#include "client/Friends.h"
#include "client/account/AgeSliderUI.h"
#include "client/app/PlayerPrefs.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/connection/GameServerManager.h"
#include "client/hud/InGameChatMessageController.h"
#include "client/hud/QuickChatUI.h"
#include "client/hud/WaitingAreaUI.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/InGameChatManager.h"
#include "client/people/People.h"
#include "client/people/PlayReadyButton.h"
#include "client/people/TeammateLobbyUI_NEW.h"
#include "client/people/TeammateSlots.h"
#include "client/ui/DialogManager.h"
#include "engine/ui/TextField.h"
#include "protocol/SpectateOption.h"

namespace zandrel {
namespace {

/// Somebody plays at the screen, and a friend from elsewhere.
struct FriendsJourney : Journey {
    // The members are made before this body runs, so Sven is already there when the first client
    // is added.
    FriendsJourney() {
        friends.Add(client);
        client.hub->lobbyUIManager->SetDesiredMode({NetworkRoomMode::ROYALE_MODE, 2, ""});
    }
    void TakePictures(const std::string& name) { TakeBothPictures(name, friends); }
    // Waits until the words stand on the screen of whoever plays just now. When they don't come in
    // time, a picture is taken first, because the assertion after it leaves the method. The pause
    // at the end lets what has just appeared come to rest before the next click or picture.
    void AwaitWithFriend(const char* words) {
        if (!friends.Until([&] { return Sees(words); }, 30)) TakePicture("failed");
        ASSERT_TRUE(Sees(words)) << words << played->logger.Text() << friends.logger.Text();
        friends.Run(0.6);
    }
    /// A name that others can read, and the age to talk to them.
    void GiveVoice(TestClient& player, const std::string& name) {
        // Age and name are answered separately, and the wait below ends when both answers are in.
        int answers = 0;
        // Takes whatever an answer brings, so that one lambda serves both calls. It counts
        // answers, not successes.
        const auto count = [&](const auto&...) { ++answers; };
        // The age is kept in two places, in the client's own preferences and with the service, and
        // both are told the same number.
        player.hub->playerPrefsManager->prefs.SetInt(AgeSliderUI::KeyOfAge(*player.hub), 20);
        player.hub->firebaseManager->SetUserAge(20, count);
        player.hub->backendService->SetUserName(name, count);
        ASSERT_TRUE(friends.Until([&] { return answers == 2; }));
    }
    static AllianceManager& Alliances(const TestClient& player) { return *player.hub->people->allianceManager; }

    // Has to stand before the friends built from it: members are made in this order and destroyed
    // in the reverse one, so it outlives them.
    Friends friends;
    Friends::Friend sven{friends};
};

// One room is followed through two rounds. Mira opens it, Sven enters, the match starts, both
// leave one after the other, and at the end she waits in a room with the same code again.
TEST_F(FriendsJourney, ARoomLastsFromMatchToMatchAndTakesInWhoComesLate) {
    GiveVoice(client, "Mira");
    GiveVoice(sven, "Sven");
    bool isMade = false;
    client.hub->gameServerManager->CreatePrivateRoom(false, SpectateOption::EVERYONE, "", [&](bool) { isMade = true; });
    ASSERT_TRUE(friends.Until([&] { return isMade; }));
    // Read after the answer has come, since the code is what the new room was given.
    const std::string code = client.hub->desiredPrivateRoomCode;
    const auto enter = [&](TestClient& player) {
        // The connection begins within the answer to the joining and not beside it, so the room
        // has been asked for before Sven connects.
        player.hub->gameServerManager->JoinPrivateRoom(code, [&](const auto&) { player.hub->ConnectForPlay(); });
    };
    client.hub->ConnectForPlay();
    enter(sven);
    ASSERT_TRUE(friends.Until([&] { return client.hub->localPlayer && sven.hub->localPlayer; }));
    friends.Run(3);
    TakePictures("room-waiting");
    As(sven, [this] {
        friends.Run(1);
        AwaitWithFriend("Waiting for Mira to start");
        TakePictures("room-waiting-for-owner");
    });
    client.hub->SkipWaitingTime();
    ASSERT_TRUE(friends.Until([&] { return client.hub->gameState == GameState::ONLINE_PLAYING; }))
        << client.logger.Text() << friends.logger.Text();

    // Mira leaves while Sven still plays, so the room is busy and her next try has to end in the
    // notice. Once he leaves too, she has to get in without pressing again, which is why nothing
    // is clicked between his leaving and the wait.
    client.hub->LeaveGame();
    friends.Run(1);
    client.hub->lobbyUIManager->OnPlayReadyButtonHit();
    AwaitWithFriend("A match is on");
    TakePictures("room-closed");
    sven.hub->LeaveGame();
    ASSERT_TRUE(friends.Until([&] { return client.hub->gameState == GameState::ONLINE_WAITING_FOR_PLAYERS; }, 60));
    friends.Run(3);
    EXPECT_EQ(client.hub->gameServerManager->RoomID(), code);
    // The screen shows the first two letters as capitals: a code such as us004711 would read
    // US004711.
    EXPECT_TRUE(Sees("US" + code.substr(2))) << "for the friends who are still missing";
    TakePictures("room-again");
}

/// The code reaches far to the left there, and no list of who leads keeps the words apart from it.
TEST_F(FriendsJourney, WhatIsSaidInARoomForTheDefenseStandsBelowItsCode) {
    GiveVoice(client, "Mira");
    GiveVoice(sven, "Sven");
    // Replaces the royale mode that the constructor has wished, and has to come before the room is
    // made.
    client.hub->lobbyUIManager->SetDesiredMode({NetworkRoomMode::DEFENSE, 4, "easy"});
    bool isMade = false;
    client.hub->gameServerManager->CreatePrivateRoom(false, SpectateOption::EVERYONE, "", [&](bool) { isMade = true; });
    ASSERT_TRUE(friends.Until([&] { return isMade; }));
    const std::string code = client.hub->desiredPrivateRoomCode;
    client.hub->ConnectForPlay();
    sven.hub->gameServerManager->JoinPrivateRoom(code, [&](const auto&) { sven.hub->ConnectForPlay(); });
    ASSERT_TRUE(friends.Until([&] { return client.hub->localPlayer && sven.hub->localPlayer; }));
    friends.Run(3);
    constexpr const char* WORDS = "Behind the wall! I wait there for you with three bombs";
    sven.hub->people->inGameChatManager->SendChatMessage(WORDS);
    AwaitWithFriend(WORDS);
    TakePicture("room-said");
    const SceneObject& card = *FindPart<WaitingAreaUI>()->object.FindChild("Card");
    const SceneObject& said = FindPart<InGameChatMessageController>()->object;
    // With y growing upwards, the upper edge of the words has to lie lower than the lower edge of
    // the card, so the two can't overlap at any width.
    EXPECT_LT(said.FindRect()->WorldCorners()[2].y, card.FindRect()->WorldCorners()[0].y);
}

// Takes two friends from the invitation to a shared match. The team is made by clicks at Mira's
// screen, while Sven answers by direct calls, so the pictures and words in between show how her
// screen follows what he does.
TEST_F(FriendsJourney, TwoFriendsFormATeamAndLandTogether) {
    GiveVoice(client, "Mira");
    GiveVoice(sven, "Sven");
    Click("Invite a friend");
    friends.Run(0.5);
    TakePictures("add-a-friend");
    Click("Create a team");
    AwaitWithFriend("Whoever types this code joins you.");
    // The name of the team's document is the code that friends type. The same string is looked for
    // on the home screen further down.
    const std::string code = Alliances(client).GetAllianceDoc(AllianceType::TEAM)->allianceName;
    Alliances(sven).JoinInvitedAlliance("", code, AllianceType::TEAM, {});
    // Counted at Mira's client, so the wait ends when the news of Sven's joining has reached her,
    // not when he has sent it.
    ASSERT_TRUE(friends.Until([&] { return Alliances(client).GetCountOfMembersInAlliance(AllianceType::TEAM) == 2; }));
    friends.Run(1);
    TakePictures("team-code");
    Click("Done");
    friends.Run(0.5);
    EXPECT_TRUE(Sees(code));
    // Sven is ready first, so the pictures that follow show a team in which one is ready and the
    // other is not.
    sven.hub->lobbyUIManager->OnPlayReadyButtonHit();
    friends.Run(1);
    TakePictures("team-at-home");
    client.hub->lobbyUIManager->OnPlayReadyButtonHit();  // "Ready" also stands below the friend
    ASSERT_TRUE(friends.Until([&] { return client.hub->localPlayer && sven.hub->localPlayer; }));
    friends.Run(3);
    TakePictures("team-in-the-waiting-area");
    EXPECT_EQ(client.hub->gameServerManager->RoomID(), sven.hub->gameServerManager->RoomID());

    sven.hub->people->inGameChatManager->SendChatMessage("Behind the wall!");
    AwaitWithFriend("Behind the wall!");
    EXPECT_TRUE(Sees("Sven"));
    // The chat tells team mates apart by the player's ID, not by the name shown beside the words.
    EXPECT_TRUE(client.hub->people->inGameChatManager->IsOnTeam(sven.hub->backendService->GetPlayerID()));
    TakePictures("match-chat");
    // The word in the middle has to come back as three stars, at the sender's own screen too, and
    // the rest of the sentence has to stay as it was written. Its length also shows how a long
    // message is laid out.
    client.hub->people->inGameChatManager->SendChatMessage(
        "I come as soon as this bullshit of a golem lets me, and then we go to the red house together");
    AwaitWithFriend("I come as soon as this *** of a golem lets me, and then we go to the red house together");
    TakePictures("match-chat-long");
}

// Fills a team one by one, cuts one member off and dismisses that one. Mira gets no name here and
// leads the team, so the names looked for belong to the others.
TEST_F(FriendsJourney, WhoIsAwayIsSeenToBeAwayAndCanBeLeftOut) {
    Friends::Friend yara(friends);
    Friends::Friend maximilian(friends);
    GiveVoice(sven, "Sven");
    GiveVoice(yara, "Yara");
    GiveVoice(maximilian, "Maximilian2009");
    Alliances(client).AllianceCreateTeam({});
    ASSERT_TRUE(friends.Until([&] { return Alliances(client).IsOnTeam(); }));
    Click("Invite a friend");
    friends.Run(0.5);
    TakePictures("team-alone");
    Click("Join with a friend's code");
    friends.Run(0.5);
    TakePictures("team-another-code");
    // Once somebody is in a team, the dialog offers to join another one but not to create one.
    EXPECT_FALSE(Sees("Create a team"));
    Press(Key::ESCAPE);
    friends.Run(0.5);

    // The size as Mira's client knows it, which is also what her screen is drawn from.
    const auto size = [this] { return Alliances(client).GetCountOfMembersInAlliance(AllianceType::TEAM); };
    const std::string code = Alliances(client).GetAllianceDoc(AllianceType::TEAM)->allianceName;
    // Mira herself is the first. The others join one at a time, and each has to be counted before
    // the next one asks. When a joining isn't seen in time, the loop ends and the test goes on
    // with those who are in.
    int members = 1;
    for (TestClient* player :
         {static_cast<TestClient*>(&sven), static_cast<TestClient*>(&yara), static_cast<TestClient*>(&maximilian)}) {
        Alliances(*player).JoinInvitedAlliance("", code, AllianceType::TEAM, [](const DataWrapper&) {});
        ++members;
        if (!friends.Until([&] { return size() == members; }, 20)) break;
    }
    friends.Run(1);
    TakePictures("team-of-all");
    // Sven's client goes on running but stops its channels, and that alone has to make him look
    // away to the others.
    sven.hub->firebaseManager->Channels().Stop();
    AwaitWithFriend("Away");
    TakePictures("team-with-somebody-away");
    // The size is remembered rather than written as a number, so the check holds for however many
    // got in: from 4 members, 3 have to be left.
    const int before = size();
    for (const TeammateLobbyUI_NEW* place : FindPart<TeammateSlots>()->object.FindAllBelow<TeammateLobbyUI_NEW>()) {
        // The places whose button is hidden are passed over. As the team has to shrink by exactly
        // one, the button may be offered for Sven and for nobody else.
        const SceneObject* dismiss = place->object.FindChild("Dismiss");
        if (dismiss->IsActiveInHierarchy()) ClickAt(PlaceOf(*dismiss));
    }
    EXPECT_TRUE(friends.Until([&] { return size() == before - 1; }));
    EXPECT_FALSE(Sees("Sven"));
}

/// Mira and Sven know each other, and both of them do everything at their own screens. Doom only happens to play, too.
struct EveningWithFriends : FriendsJourney {
    // Doom gets age and name by direct calls, while Mira and Sven enter theirs in the dialogs that
    // Introduce walks through.
    EveningWithFriends() { GiveVoice(doom, "Doom"); }

    // The dialog asks for the age first and for the name after "Next", so the steps can't change
    // places. It works for whoever plays just now and ends at the page of friends.
    void Introduce(const char* name) {
        Click("Friends");
        friends.Run(0.5);
        SayHowOld();
        Click("Next");
        friends.Run(0.5);
        Write("Your name", name);
        Click("Use this name");
        AwaitWithFriend("Your friends");
    }
    void AskToBeFriends(const char* name) {
        Click("Add a friend");
        friends.Run(0.5);
        // The field is found as the one active text field of the dialog and has to be clicked
        // before typing, so that the keys go to it.
        ClickAt(PlaceOf(played->hub->dialogManager->object.FindBelow<TextField>(SceneObject::Finding::ACTIVE)->object));
        Type(name);
        // Both friends come through here, but the picture is taken at the first client's turn
        // alone.
        if (played == &client) TakePictures("friends-add");
        Press(Key::RETURN);
    }
    // Waits for the words before pressing "OK", so a dialog that says something else fails here
    // instead of being closed unread.
    void Confirm(const char* words) {
        AwaitWithFriend(words);
        Click("OK");
        friends.Run(0.5);
    }
    // Needs a text field that already listens, as it clicks nothing itself. It returns when the
    // words can be seen at the sender's own screen; the other side has to be awaited separately.
    void Say(const char* words) {
        Type(words);
        Press(Key::RETURN);
        AwaitWithFriend(words);
    }
    void GoHome() {
        const GameManager& hub = *played->hub;
        // Asked anew before each step, since a dialog may lie over a panel and then takes one
        // Escape for itself. Somebody already at home presses nothing, and after five steps the
        // assertion speaks up instead of trying on.
        const auto isElsewhere = [&] {
            return hub.lobbyUIManager->IsPanelOpen() || hub.dialogManager->IsDialogShowing();
        };
        for (int step = 0; step < 5 && isElsewhere(); ++step) {
            Press(Key::ESCAPE);
            friends.Run(0.5);
        }
        ASSERT_FALSE(isElsewhere());
    }
    void OpenFromHome(const char* button) {
        GoHome();
        Click(button);
        friends.Run(0.5);
    }
    /// "Ready" also stands below a friend.
    void PressReady() { ClickAt(PlaceOf(FindPart<PlayReadyButton>()->object)); }
    void BecomeFriends();
    void Chat();
    void FoundAlliance();
    void FormTeam();
    void PlayAmongOthers();
    void Report();

    Friends::Friend doom{friends};
};

void EveningWithFriends::BecomeFriends() {
    Introduce("Mira");
    TakePictures("friends-nobody");
    // Nobody here is called Svenja, so this asking has to fail. It differs from Sven by two
    // letters, which shows that a beginning of a name isn't enough.
    AskToBeFriends("Svenja");
    AwaitWithFriend("Not yet friends");
    TakePicture("friends-unknown");
    Confirm("OK");
    As(sven, [this] {
        Introduce("Sven");
        AskToBeFriends("Mira");
        Confirm("Done!");
    });
    // Waits for the count of requests, which is one, before opening them. Sven's asking has to
    // travel to this client first.
    AwaitWithFriend("1");
    Click("Requests");
    friends.Run(0.3);
    EXPECT_TRUE(Sees("Sven"));
    TakePictures("friends-request");
    Click("Accept");
    AwaitWithFriend("Online");
    // Both sides have to see each other, not just the one who accepted.
    As(sven, [this] { AwaitWithFriend("Online"); });
    TakePictures("friends");
}

// Each line is awaited twice, at the sender's screen by Say and then at the other one. Mira has to
// write first, because Sven's part begins by waiting for her question.
void EveningWithFriends::Chat() {
    OpenFromHome("Chat");
    Click("Accept");
    Click("Sven");
    friends.Run(0.3);
    Say("Shall we found an alliance?");
    As(sven, [this] {
        OpenFromHome("Chat");
        Click("Accept");
        Click("Mira");
        AwaitWithFriend("Shall we found an alliance?");
        Say("Yes! Call it NightOwls.");
    });
    AwaitWithFriend("Yes! Call it NightOwls.");
}

/// It costs more than new players have, but for their gems there are coins.
void EveningWithFriends::FoundAlliance() {
    OpenFromHome("Shop");
    Click("Coins");
    friends.Run(0.5);
    Click("15");
    friends.Run(0.5);
    TakePicture("evening-coins");
    // The same price is clicked a second time. Find looks into the dialog before the rest of the
    // screen, so it meets the price there if the first click has opened one.
    Click("15");
    AwaitWithFriend("OK");
    EXPECT_TRUE(Sees("A gift with your first purchase for gems"));
    TakePicture("evening-gift");
    Click("OK");
    AwaitWithFriend("Open");
    Click("Open");
    // How many rewards come isn't relied on. Each round gives one reward 4 seconds to show itself
    // and presses "Next" if it is offered, and the loop ends at "Done" or after 8 rounds.
    for (int reward = 0; reward < 8 && !Sees("Done"); ++reward) {
        friends.Run(4);
        if (Sees("Next")) Click("Next");
    }
    Click("Done");
    OpenFromHome("Friends");
    Click("Alliance");
    friends.Run(0.5);
    Click("Create");
    friends.Run(0.5);
    Write("Name", "NightOwls");
    Press(Key::RETURN);
    Confirm("NightOwls begins with you.");
    Click("Add a member");
    friends.Run(0.5);
    // Two small letters have to be enough to offer Sven's name, and a click on it has to fill the
    // field with the whole of it.
    Type("sv");
    friends.Run(0.2);
    TakePictures("name-of-a-friend");
    Click("Sven");
    friends.Run(0.2);
    EXPECT_EQ(played->hub->dialogManager->object.FindBelow<TextField>(SceneObject::Finding::ACTIVE)->GetText(), "Sven");
    // Left without adding him, because he is to ask by himself in the next steps.
    Press(Key::ESCAPE);
    friends.Run(0.5);
    As(sven, [this] {
        OpenFromHome("Friends");
        Click("Alliance");
        AwaitWithFriend("NightOwls");
        Click("Ask");
        Confirm("NightOwls will decide whether you may join.");
    });
    // Sven's question has to arrive here before it can be accepted, and he is a member only after
    // that.
    AwaitWithFriend("Who wants to join");
    Click("Who wants to join");
    friends.Run(0.5);
    Click("Accept");
    Confirm("Sven is one of you now.");
    GoHome();
}

// The mode is chosen before the invitation, so the team already has it when the match begins. Sven
// has to be at his list of friends before Mira invites him, since that is where he waits for it.
void EveningWithFriends::FormTeam() {
    Click("Battle Royale");
    friends.Run(0.5);
    Click("Duo");
    As(sven, [this] {
        GoHome();
        OpenFromHome("Friends");  // where friends invite each other, too
    });
    OpenFromHome("Friends");
    Click("Invite");
    Confirm("Your invitation is on its way.");
    EXPECT_TRUE(Sees("Invited"));
    As(sven, [this] {
        AwaitWithFriend("Mira invites you to a team");
        friends.Run(0.5);  // it comes to rest
        Click("Join");
        friends.Run(1);
        GoHome();
    });
    AwaitWithFriend("In your team");
    TakePictures("friends-in-the-team");
    // Both go home at the end, because the next step looks for the button that stands there.
    GoHome();
}

// The two press one after the other, and the match may begin after the second. They have to land
// in the same room, and Doom then joins from outside with the same mode.
void EveningWithFriends::PlayAmongOthers() {
    PressReady();
    As(sven, [this] { PressReady(); });
    const auto plays = [](const TestClient& player) { return player.hub->localPlayer != nullptr; };
    ASSERT_TRUE(friends.Until([&] { return plays(client) && plays(sven); }));
    EXPECT_EQ(client.hub->gameServerManager->RoomID(), sven.hub->gameServerManager->RoomID());
    doom.hub->lobbyUIManager->SetDesiredMode({NetworkRoomMode::ROYALE_MODE, 2, ""});
    doom.hub->teamName = "alone";  // or he would play against bots, as somebody new
    doom.hub->ConnectForPlay();
    ASSERT_TRUE(friends.Until([&] { return plays(doom); }));
    friends.Run(2);

    OpenSheet<QuickChatUI>();
    Click("Write something");
    friends.Run(0.3);
    Say("Behind the wall!");
    As(sven, [this] { AwaitWithFriend("Behind the wall!"); });
    // Mira can read this only if Doom is in the same match, so it also shows that he has come in.
    // Report needs him there later.
    doom.hub->people->inGameChatManager->SendChatMessage("You two will never win anything");
    AwaitWithFriend("You two will never win anything");
    TakePictures("evening-match");

    // Faster only while the fight is waited for, and set back to 1 before the clicks that follow.
    friends.backendSpeed = 10;
    const auto isOver = [](const TestClient& player) { return player.hub->gameState == GameState::ENDING_SCREEN; };
    const auto areOver = [&] { return isOver(client) && isOver(sven); };
    // The second Until runs only if the first has run out of time, which doubles the wait without
    // touching the limit itself.
    ASSERT_TRUE(friends.Until(areOver) || friends.Until(areOver)) << "on a busy machine a match lasts long";
    friends.backendSpeed = 1;
    // Works on whoever plays just now, so one lambda serves both screens. "Shop" is a word of the
    // home screen and tells that the way back is done.
    const auto leave = [this] {
        friends.Run(3);
        Click("Lobby");
        AwaitWithFriend("Shop");
    };
    leave();
    As(sven, leave);
}

/// Whoever was met in the last match can still be told of.
void EveningWithFriends::Report() {
    ClickPicture("icons/options");
    friends.Run(0.5);
    Click("Report");
    AwaitWithFriend("Doom");
    TakePictures("evening-met");
    // The button carries no name of its own, so it is found by the name it stands beside.
    ClickBeside("Doom");
    friends.Run(0.5);
    Click("Insults");
    Click("Send the report");
    AwaitWithFriend("Your report has arrived.");
    Click("OK");
    GoHome();
    EXPECT_TRUE(Sees("Ready"));
}

TEST_F(EveningWithFriends, FromTheFirstHelloToGoodNight) {
    using Evening = EveningWithFriends;
    // The order matters: the chat and the invitations need the friendship, the match needs the
    // team, and the report needs the match.
    for (const auto step : {&Evening::BecomeFriends, &Evening::Chat, &Evening::FoundAlliance, &Evening::FormTeam,
                            &Evening::PlayAmongOthers, &Evening::Report}) {
        (this->*step)();
        // An assertion leaves only the step it stands in. Without this question the later steps
        // would go on from a state that was never reached.
        if (HasFatalFailure()) return;
    }
}

}  // namespace
}  // namespace zandrel
