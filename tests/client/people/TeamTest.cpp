/*
 * Runs several clients against one simulated backend and checks that a team stays together from
 * the lobby into a match, through private rooms, lost connections and restarts, and back out. A
 * test usually forms a team of mira, the owner, and sven, lets her choose a mode, presses the
 * ready buttons and then compares what the clients hold. News passes between clients only while
 * they are run, so a check on the other side waits with Until, while a check without a wait
 * demands an immediate effect. Tests for spectators use a shared room code instead of a team.
 */
#include <functional>
#include <gtest/gtest.h>

#include "client/Friends.h"
#include "client/connection/GameServerManager.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/lobby/ModeSelectionController.h"
#include "client/lobby/PrivateGameDialogs.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/people/PlayReadyButton.h"
#include "client/people/TeamStart.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ButtonsDialogContent.h"
#include "client/ui/DialogManager.h"
#include "client/ui/DialogUI.h"
#include "client/ui/UIManager.h"
#include "engine/ui/Button.h"
#include "protocol/SpectateOption.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

constexpr auto TEAM = AllianceType::TEAM;

struct TeamTest : testing::Test {
    static AllianceManager& Alliances(const TestClient& client) { return *client.hub->people->allianceManager; }
    static int NumMembers(const TestClient& client) { return Alliances(client).GetCountOfMembersInAlliance(TEAM); }

    // Mira has to be on her team before sven can join, because he joins by the alliance name read
    // from her document. The wait at the end asks both clients for two members, so a test starts
    // with both sides agreeing. The join reply is kept only to explain a failure.
    void FormTeam() {
        Alliances(mira).AllianceCreateTeam({});
        ASSERT_TRUE(friends.Until([&] { return Alliances(mira).IsOnTeam(); })) << mira.logger.Text();
        std::string result;
        Alliances(sven).JoinInvitedAlliance("", Alliances(mira).GetAllianceDoc(TEAM)->allianceName, TEAM,
                                            [&](const DataWrapper& reply) { result = reply.AsJSONString(); });
        ASSERT_TRUE(friends.Until([&] { return NumMembers(mira) == 2 && NumMembers(sven) == 2; })) << result;
    }
    static bool Plays(const TestClient& client) { return client.hub->localPlayer != nullptr; }
    // Tells which side one client believes another player is on, looked up by that player's server
    // object ID. The player must be in a match, or there is no localPlayer to ask. The result is 0
    // until the client has learned the side.
    static std::uint16_t SideOf(const TestClient& client, const TestClient& player) {
        return client.hub->metagameManager->GetTeamIDForPlayer(player.hub->localPlayer->ServerObjectID());
    }

    // Must stay above mira and sven: members are built in the order of declaration, both take it
    // in their constructors, and it is destroyed after them.
    Friends friends;
    Friends::Friend mira{friends};
    Friends::Friend sven{friends};
};

TEST_F(TeamTest, GoesIntoOneMatchOnOneSideAndBothAreBooked) {
    FormTeam();
    EXPECT_TRUE(Alliances(mira).IsOwner(TEAM));
    mira.hub->lobbyUIManager->SetDesiredMode({NetworkRoomMode::ROYALE_MODE, 2, ""});
    EXPECT_TRUE(friends.Until([&] { return sven.hub->teamSize == 2; })) << "the owner chooses";

    LobbyPrompts& prompts = sven.hub->lobbyUIManager->prompts;
    // Each prompt opens a message and hands on `read` as the callback for its answer. Nobody
    // answers here, so whatever is open when the match begins has to be closed by the match
    // itself, which is checked further down.
    for (const LobbyPrompt prompt : {LobbyPrompt::TRACKING, LobbyPrompt::RATING}) {
        prompts.Offer(prompt, [&dialogs = *sven.hub->dialogManager] {
            return std::make_shared<Eventual>(
                [&dialogs](const auto& read) { dialogs.Tell("Generic/OK", "Generic/OK", {}, read); });
        });
    }
    prompts.ShowDelayedPrompts(UIState::LOBBY);
    TeamStart& ready = *sven.hub->people->teamStart;
    EXPECT_EQ(ready.GetPlayReadyButtonState(), PlayReadyButtonState::NOT_READY);
    sven.hub->lobbyUIManager->OnPlayReadyButtonHit();
    EXPECT_EQ(ready.GetPlayReadyButtonState(), PlayReadyButtonState::READY);
    EXPECT_TRUE(ready.WarnAboutReadyState());
    EXPECT_EQ(sven.hub->dialogManager->CloseablesCount(), 2) << "the second question follows the first";
    // Sven's press has to travel to mira first. One of two members is then ready, so she is the
    // one waited for, and his readiness alone must not take her out of the lobby.
    EXPECT_TRUE(friends.Until([&] { return Alliances(mira).GetCountOfReadyMembersInAlliance(TEAM) == 1; }));
    EXPECT_TRUE(mira.hub->people->teamStart->IsWaitedFor());
    EXPECT_EQ(mira.hub->gameState, GameState::LOBBY) << "not without her";

    mira.hub->lobbyUIManager->OnPlayReadyButtonHit();
    ASSERT_TRUE(friends.Until([&] { return Plays(mira) && Plays(sven); }))
        << mira.logger.Text() << sven.logger.Text() << friends.logger.Text();
    EXPECT_EQ(sven.hub->dialogManager->CloseablesCount(), 0) << "they would lie over the match";
    // Both sides must be known before they are compared, since two unknown sides are both 0 and
    // would pass as equal.
    ASSERT_TRUE(friends.Until([&] { return SideOf(mira, sven) != 0 && SideOf(mira, mira) != 0; }));
    EXPECT_EQ(SideOf(mira, mira), SideOf(mira, sven));
    EXPECT_EQ(SideOf(sven, mira), SideOf(sven, sven));

    // Raised only to shorten the wait for the beginning, and put back to 1 so that the second that
    // follows, the leaving and the booking run at normal speed.
    friends.backendSpeed = 10;
    ASSERT_TRUE(friends.Until([&] { return mira.hub->gameState == GameState::ONLINE_PLAYING; }));
    friends.backendSpeed = 1;
    friends.Run(1);  // whoever has not heard of the beginning was not there
    mira.hub->LeaveGame();
    sven.hub->LeaveGame();
    friends.Run(3);
    // Collects the game ID of the last match from each account. A missing ID becomes an empty
    // string, so the first entry is also checked against "": without that, two accounts with no ID
    // would count as the same match.
    std::vector<std::string> matches;
    for (Friends::Friend* player : {&mira, &sven}) {
        const DataWrapper account = player->Account(friends);
        ASSERT_TRUE(account.ContainsKey("lastMatchResult")) << friends.logger.Text();
        matches.push_back(account.GetChildData("lastMatchResult")->GetString("photonGameID").value_or(""));
    }
    EXPECT_NE(matches[0], "");
    EXPECT_EQ(matches[0], matches[1]);
    EXPECT_EQ(ready.GetPlayReadyButtonState(), PlayReadyButtonState::NOT_READY) << "for the next match";
}

TEST_F(TeamTest, AsksNothingOfWhoIsReady) {
    FormTeam();
    mira.hub->lobbyUIManager->SetDesiredMode({NetworkRoomMode::ROYALE_MODE, 2, ""});
    ASSERT_TRUE(friends.Until([&] { return sven.hub->teamSize == 2; }));
    int asked = 0;
    LobbyPrompts& prompts = sven.hub->lobbyUIManager->prompts;
    // Counts how often the prompt is asked. It returns a NullEventual instead of opening a dialog,
    // so nothing has to be answered before the test can go on.
    prompts.Offer(LobbyPrompt::RATING, [&asked] {
        ++asked;
        return NullEventual::Instance();
    });
    // Clicks the real button rather than calling OnPlayReadyButtonHit, because the rule under test
    // concerns clicks: two in a row count once. If both counted, the second would take the
    // readiness back and the state would be NOT_READY.
    Button& button = sven.hub->uiManager->object.FindBelow<PlayReadyButton>()->object.Get<BasicButton>().button;
    const TeamStart& team = *sven.hub->people->teamStart;
    button.Click();
    button.Click();
    EXPECT_EQ(team.GetPlayReadyButtonState(), PlayReadyButtonState::READY) << "a double click is one";
    prompts.ShowDelayedPrompts(UIState::ENDING_SCREEN);
    EXPECT_EQ(asked, 0);
    // After a second's pause the next click counts by itself. It ends the readiness, and with that
    // the prompt held back above is asked, taking the count from 0 to 1.
    friends.Run(1);
    button.Click();
    EXPECT_EQ(team.GetPlayReadyButtonState(), PlayReadyButtonState::NOT_READY);
    EXPECT_EQ(asked, 1);

    // Ready once more, so the count has to stay at 1 through the ending-screen request and into
    // the match. Leaving the game raises it at once, with no run in between.
    friends.Run(1);
    button.Click();
    prompts.ShowDelayedPrompts(UIState::ENDING_SCREEN);
    mira.hub->lobbyUIManager->OnPlayReadyButtonHit();
    ASSERT_TRUE(friends.Until([&] { return Plays(sven); }));
    EXPECT_EQ(asked, 1);
    sven.hub->LeaveGame();
    EXPECT_GT(asked, 1) << "home again";
}

TEST_F(TeamTest, GoesIntoThePrivateRoomOfItsOwnerAndOutOfItAgain) {
    FormTeam();
    mira.hub->lobbyUIManager->SetDesiredMode({NetworkRoomMode::ROYALE_MODE, 2, ""});
    bool isCreated = false;
    mira.hub->gameServerManager->CreatePrivateRoom(true, {}, "", [&](bool isDone) { isCreated = isDone; });
    ASSERT_TRUE(friends.Until([&] { return isCreated; }));
    // The first round plays in the private room, the second after mira has cleared it. Sven is
    // never told directly: his room, its privacy and his desired code must follow hers both times,
    // also when the code is gone.
    for (const bool isPrivate : {true, false}) {
        if (!isPrivate) mira.hub->gameServerManager->ClearPrivateRoom();
        friends.Run(1);  // whoever hears of another mode is not ready any more
        for (Friends::Friend* player : {&mira, &sven})
            player->hub->lobbyUIManager->OnPlayReadyButtonHit();
        ASSERT_TRUE(friends.Until([&] { return Plays(mira) && Plays(sven); }));
        EXPECT_EQ(sven.hub->gameServerManager->RoomID(), mira.hub->gameServerManager->RoomID());
        EXPECT_EQ(sven.hub->sharedGameManager->isPrivateRoom, isPrivate) << "or the map would be another one";
        EXPECT_EQ(sven.hub->desiredPrivateRoomCode, mira.hub->desiredPrivateRoomCode);
        for (Friends::Friend* player : {&mira, &sven})
            player->hub->LeaveGame();
        friends.Run(1);
    }
}

TEST_F(TeamTest, FollowsWhoeverWentAheadToItsPrivateRoom) {
    FormTeam();
    // The callback is left empty because the desired room code is what the test needs, and it is
    // filled in only when the room exists.
    mira.hub->gameServerManager->CreatePrivateRoom(true, {}, "", [](bool) {});
    ASSERT_TRUE(friends.Until([&] { return !mira.hub->desiredPrivateRoomCode.empty(); }));
    sven.hub->gameServerManager->JoinPrivateRoom(mira.hub->desiredPrivateRoomCode,
                                                 [&](const std::string&) { sven.hub->ConnectForPlay(); });
    // Sven went into the room without pressing ready, so waiting for his readiness would never
    // end. Mira's button therefore has to offer PLAY while he is in the match, and pressing it
    // must lead her to his room.
    const TeamStart& ready = *mira.hub->people->teamStart;
    ASSERT_TRUE(friends.Until([&] {
        return Plays(sven) && ready.GetPlayReadyButtonState() == PlayReadyButtonState::PLAY;
    })) << "he will not be ready again";
    mira.hub->lobbyUIManager->OnPlayReadyButtonHit();
    ASSERT_TRUE(friends.Until([&] { return Plays(mira); }));
    EXPECT_EQ(sven.hub->gameServerManager->RoomID(), mira.hub->gameServerManager->RoomID());
}

TEST_F(TeamTest, TakesBackWhoeverCrashedInItsPrivateRoom) {
    FormTeam();
    mira.hub->lobbyUIManager->SetDesiredMode({NetworkRoomMode::ROYALE_MODE, 2, ""});
    mira.hub->gameServerManager->CreatePrivateRoom(true, {}, "", [](bool) {});
    ASSERT_TRUE(friends.Until([&] { return !mira.hub->desiredPrivateRoomCode.empty(); }));
    friends.Run(1);
    for (Friends::Friend* player : {&mira, &sven})
        player->hub->lobbyUIManager->OnPlayReadyButtonHit();
    ASSERT_TRUE(friends.Until([&] { return Plays(mira) && Plays(sven); }));
    const std::string room = mira.hub->gameServerManager->RoomID();
    // One player at a time drops out while the other stays in the room; when it is sven's turn,
    // mira is already back. Clearing the private room removes the client's own knowledge of it, so
    // the way back has to come from the team. The button must offer PLAY within 20 seconds and
    // lead to the same room ID, still marked private.
    for (Friends::Friend* lost : {&mira, &sven}) {
        lost->hub->LeaveGame();
        lost->hub->gameServerManager->ClearPrivateRoom();  // as after a new start
        const TeamStart& ready = *lost->hub->people->teamStart;
        ASSERT_TRUE(friends.Until([&] { return ready.GetPlayReadyButtonState() == PlayReadyButtonState::PLAY; }, 20));
        lost->hub->lobbyUIManager->OnPlayReadyButtonHit();
        ASSERT_TRUE(friends.Until([&] { return Plays(*lost); }));
        EXPECT_EQ(lost->hub->gameServerManager->RoomID(), room);
        EXPECT_TRUE(lost->hub->sharedGameManager->isPrivateRoom);
    }
}

TEST_F(TeamTest, TakesBackWhoeverLostTheLineToItsMatch) {
    FormTeam();
    mira.hub->lobbyUIManager->SetDesiredMode({NetworkRoomMode::ROYALE_MODE, 2, ""});
    friends.Run(1);
    for (Friends::Friend* player : {&mira, &sven})
        player->hub->lobbyUIManager->OnPlayReadyButtonHit();
    ASSERT_TRUE(friends.Until([&] { return Plays(mira) && Plays(sven); }));
    // Runs sven's client by itself instead of through friends, so the others stand still and
    // nothing reaches him. Eleven seconds are enough for him to end in FAILED_TO_CONNECT, from
    // which he has to leave before he can return.
    sven.Run(11);  // and hears nothing
    ASSERT_EQ(sven.hub->gameState, GameState::FAILED_TO_CONNECT);
    sven.hub->LeaveGame();
    const TeamStart& ready = *sven.hub->people->teamStart;
    EXPECT_TRUE(friends.Until([&] { return ready.GetPlayReadyButtonState() == PlayReadyButtonState::PLAY; }, 5));
    sven.hub->lobbyUIManager->OnPlayReadyButtonHit();
    ASSERT_TRUE(friends.Until([&] { return Plays(sven); }));
    EXPECT_EQ(sven.hub->gameServerManager->RoomID(), mira.hub->gameServerManager->RoomID());
}

TEST_F(TeamTest, NobodyIsReadyInAMatchThoughSomebodyIsAway) {
    FormTeam();
    Friends::Friend tara(friends);
    Alliances(tara).JoinInvitedAlliance("", Alliances(mira).GetAllianceDoc(TEAM)->allianceName, TEAM,
                                        [](const DataWrapper&) {});
    ASSERT_TRUE(friends.Until([&] { return NumMembers(mira) == 3 && NumMembers(sven) == 3; }));
    mira.hub->lobbyUIManager->SetDesiredMode({NetworkRoomMode::ROYALE_MODE, 3, ""});
    // Taking her out of the list stops her from being run with the others, but she remains a
    // member. The team still counts three while CountPresent falls to two, and those two must be
    // able to start without her.
    std::erase(friends.clients, &tara);  // her machine stands still
    ASSERT_TRUE(friends.Until([&] { return mira.hub->people->teamStart->CountPresent() == 2; }));
    friends.Run(1);
    for (Friends::Friend* player : {&mira, &sven})
        player->hub->lobbyUIManager->OnPlayReadyButtonHit();
    ASSERT_TRUE(friends.Until([&] { return Plays(mira) && Plays(sven); }));
    friends.backendSpeed = 10;
    ASSERT_TRUE(friends.Until([&] { return mira.hub->gameState == GameState::ONLINE_PLAYING; }));
    EXPECT_EQ(mira.hub->people->teamStart->GetPlayReadyState(), PlayReadyState::NOT_READY)
        << "or the others would be sent after her into the next one";
}

TEST_F(TeamTest, MakesNoPrivateRoomWithoutAPlaceForEverybody) {
    FormTeam();
    // One place for a team of two: creating the room has to stop at a dialog. Its button leads to
    // the mode selection for the room, and until a fitting mode is chosen there must be no room
    // code, and the team must stay as it was.
    mira.hub->lobbyUIManager->SetDesiredMode({NetworkRoomMode::ROYALE_MODE, 1, ""});
    DialogManager& dialogs = *mira.hub->dialogManager;
    dialogs.ShowFramed<CreatePrivateGameDialogContent>("").OnCreateButtonClicked();
    dialogs.object.FindBelow<ButtonsDialogContent>()->object.FindBelow<BasicButton>()->button.Click();
    friends.Run(1);
    EXPECT_TRUE(dialogs.object.FindBelow<ModeSelectionController>()) << "of the room, not of home";
    EXPECT_EQ(mira.hub->desiredPrivateRoomCode, "");
    EXPECT_TRUE(Alliances(mira).IsOnTeam());
}

TEST_F(TeamTest, WhoFindsADefenseFullWatchesAndPlaysTheNextOne) {
    std::vector<std::unique_ptr<Friends::Friend>> others;
    for (int number = 0; number < 3; ++number)
        others.push_back(std::make_unique<Friends::Friend>(friends));
    // The order matters: sven and three others come first and fill the defense, so mira, the
    // fifth, finds no place and watches. She must also stay last for the pop_back further down.
    std::vector<TestClient*> players{&sven, others[0].get(), others[1].get(), others[2].get(), &mira};
    mira.hub->lobbyUIManager->SetDesiredMode({NetworkRoomMode::DEFENSE, ModeInformation::EVERYBODY, "easy"});
    mira.hub->gameServerManager->CreatePrivateRoom(false, SpectateOption::CREATOR_ONLY, "", [](bool) {});
    ASSERT_TRUE(friends.Until([&] { return !mira.hub->desiredPrivateRoomCode.empty(); }));
    // Each player has to be in the match before the next one joins, which fixes who gets a place.
    // The wait also keeps `player` alive for the callbacks, which hold it by reference.
    for (TestClient* player : players) {
        player->hub->gameServerManager->JoinPrivateRoom(mira.hub->desiredPrivateRoomCode,
                                                        [&](const std::string&) { player->hub->ConnectForPlay(); });
        ASSERT_TRUE(friends.Until([&] { return Plays(*player); }));
    }
    const auto isTold = [&] { return mira.hub->dialogManager->object.FindBelow<ButtonsDialogContent>() != nullptr; };
    ASSERT_TRUE(friends.Until([&] { return mira.hub->localPlayer->IsSpectator() && isTold(); }));

    // The creation time tells one match from the next. It is kept here so that a later value can
    // prove mira is in a new match and not still watching the old one.
    const std::int64_t first = sven.hub->gameServerManager->CreationTime();
    const GameServerManager& room = *sven.hub->gameServerManager;
    ASSERT_TRUE(friends.Until([&] { return room.WhoMayStartPrivateMatch() == room.LocalPlayerID(); }))
        << "the owner only watches";
    sven.hub->SkipWaitingTime();
    ASSERT_TRUE(friends.Until([&] { return mira.hub->gameState == GameState::ONLINE_PLAYING; }));
    friends.backendSpeed = 20;  // nobody defends the crystals
    ASSERT_TRUE(friends.Until([&] { return sven.hub->gameState == GameState::ENDING_SCREEN; }));
    friends.backendSpeed = 1;
    // Removes mira, so only the four who played leave. She does nothing herself: she has to be
    // moved into a newer match, and there as a player.
    players.pop_back();
    for (const TestClient* player : players)
        player->hub->LeaveGame();
    EXPECT_TRUE(friends.Until([&] {
        return mira.hub->gameServerManager->CreationTime() > first && Plays(mira) &&
               !mira.hub->localPlayer->IsSpectator();
    }));
    // Gives the message about the full match a moment to go away after she has got her place.
    friends.Run(0.5);
    EXPECT_FALSE(isTold()) << "she has a place now";
}

TEST_F(TeamTest, WhoWatchesFriendsGoesOnWithThem) {
    // A mode for one lets mira begin alone, so sven arrives when the match is already running and
    // is asked before he may watch.
    mira.hub->lobbyUIManager->SetDesiredMode({NetworkRoomMode::ROYALE_MODE, 1, ""});
    mira.hub->gameServerManager->CreatePrivateRoom(false, SpectateOption::EVERYONE, "", [](bool) {});
    ASSERT_TRUE(friends.Until([&] { return !mira.hub->desiredPrivateRoomCode.empty(); }));
    mira.hub->ConnectForPlay();
    ASSERT_TRUE(friends.Until([&] { return Plays(mira); }));
    mira.hub->SkipWaitingTime();
    ASSERT_TRUE(friends.Until([&] { return mira.hub->gameState == GameState::ONLINE_PLAYING; }));

    sven.hub->gameServerManager->JoinPrivateRoom(mira.hub->desiredPrivateRoomCode,
                                                 [&](const std::string&) { sven.hub->ConnectForPlay(); });
    // Searches anew at each call, because the dialog appears and disappears during the test. A
    // pointer kept from an earlier call could outlive it.
    const auto question = [&] { return sven.hub->dialogManager->object.FindBelow<DialogUI>(); };
    ASSERT_TRUE(friends.Until([&] { return question() != nullptr; }));
    question()->buttons[0]->button.Click();
    ASSERT_TRUE(friends.Until([&] { return Plays(sven) && !question(); }));
    ASSERT_TRUE(friends.Until([&] { return mira.hub->gameState == GameState::ENDING_SCREEN; }));
    mira.hub->lobby->modes->PlayAgain();
    // Needs both conditions: the waiting state and a local player in it. Equal creation times
    // afterwards show that the two wait for the same match, where sven is a player and no longer a
    // spectator.
    const auto waits = [](const TestClient& client) {
        return client.hub->gameState == GameState::ONLINE_WAITING_FOR_PLAYERS && Plays(client);
    };
    ASSERT_TRUE(friends.Until([&] { return waits(mira) && waits(sven); }));
    EXPECT_EQ(sven.hub->gameServerManager->CreationTime(), mira.hub->gameServerManager->CreationTime());
    EXPECT_FALSE(sven.hub->localPlayer->IsSpectator());
}

TEST_F(TeamTest, IsReadyForOneModeAlone) {
    FormTeam();
    sven.hub->lobbyUIManager->OnPlayReadyButtonHit();
    ASSERT_EQ(sven.hub->people->teamStart->GetPlayReadyState(), PlayReadyState::READY);
    // Sven agreed to the mode he knew, so a new choice by the owner has to take his readiness
    // back, here within five seconds.
    mira.hub->lobbyUIManager->SetDesiredMode({NetworkRoomMode::HOLD_THE_GOLD, 3, ""});
    EXPECT_TRUE(friends.Until(
        [&] { return sven.hub->people->teamStart->GetPlayReadyState() == PlayReadyState::NOT_READY; }, 5));
}

TEST_F(TeamTest, HearsWhatWasChosenWhileTheBackendWasAway) {
    FormTeam();
    const ModeInformation chosen{NetworkRoomMode::HOLD_THE_GOLD, 2, ""};
    // The choice is made in the callback of the restart, so it cannot simply be sent at that
    // moment and has to reach sven afterwards. The limit of 60 leaves time for both clients to
    // connect again.
    friends.RestartBackend(5, [&] { mira.hub->lobbyUIManager->SetDesiredMode(chosen); });
    EXPECT_TRUE(friends.Until([&] { return sven.hub->lobbyUIManager->DesiredMode() == chosen; }, 60));
}

TEST_F(TeamTest, LeavesNothingBehindWhoeverEndsIt) {
    const std::string svensId = sven.hub->backendService->GetPlayerID();
    // The same checks run for each way a membership can end: by the member, by the owner and by
    // signing out. Sven is ready beforehand, so a readiness left over from the old team would
    // show.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"he leaves", [&] { Alliances(sven).AllianceQuitWithoutConfirmation(TEAM); }},
        {"she leaves him out", [&] { Alliances(mira).RemoveAllianceMember(TEAM, svensId); }},
        {"he signs out", [&] { sven.hub->backendService->LogOut(); }},
    };
    for (const auto& [name, end] : ways) {
        SCOPED_TRACE(name);
        FormTeam();
        TeamStart& ready = *sven.hub->people->teamStart;
        sven.hub->lobbyUIManager->OnPlayReadyButtonHit();
        ASSERT_EQ(ready.GetPlayReadyState(), PlayReadyState::READY);
        end();
        ASSERT_TRUE(friends.Until([&] { return !Alliances(sven).IsMemberOfAlliance(TEAM); }));
        EXPECT_EQ(ready.GetPlayReadyState(), PlayReadyState::NOT_READY);
        EXPECT_EQ(Alliances(sven).GetTeamMemberInfo(mira.hub->backendService->GetPlayerID()), nullptr);
        // Signing out leaves sven without loaded user data for a while, and the next round cannot
        // form a team before it is back. Mira then leaves too, so that each round starts with no
        // team.
        ASSERT_TRUE(friends.Until([&] { return sven.hub->backendService->IsUserDataLoaded(); }));
        Alliances(mira).AllianceQuitWithoutConfirmation(TEAM);
        friends.Run(1);
    }
}

TEST_F(TeamTest, HearsOfANewName) {
    FormTeam();
    mira.hub->backendService->SetUserName("Mirabel", {});
    EXPECT_TRUE(friends.Until([&] {
        const auto* member = Alliances(sven).GetTeamMemberInfo(mira.hub->backendService->GetPlayerID());
        return member && member->playerName == "Mirabel";
    }));
}

TEST_F(TeamTest, IsNotToldAnythingNewByWhoeverHearsOfAMember) {
    FormTeam();
    // Lets the news from forming the team settle before counting starts, so that it is not taken
    // for an answer to the message below.
    friends.Run(1);
    int timesTold = 0;
    const Subscription told = Alliances(sven).TeammateMemberInformationChangedEvent.Subscribe(
        [&](const AllianceMemberInformation&) { ++timesTold; });
    const DrovanBackendService::Json news{{"changeStatus", 1},
                                          {"allianceType", 0},
                                          {"playerId", sven.hub->backendService->GetPlayerID()},
                                          {"totalMedals", 77}};
    // Raised on mira's own service, so only her client hears it. Her document must hold the 77 at
    // once, and sven must hear nothing, which shows that she took the news in without passing it
    // on.
    mira.hub->backendService->MessageReceived.Raise("AllianceUpdateMemberInformationMessage", DataWrapper(news));
    const AllianceMember* member =
        Alliances(mira).GetAllianceDoc(TEAM)->GetMemberWithId(sven.hub->backendService->GetPlayerID());
    EXPECT_EQ(member->totalMedals, 77);
    friends.Run(1);
    EXPECT_EQ(timesTold, 0) << "two clients would answer each other for ever";
}

TEST_F(TeamTest, LosesNobodyUnasked) {
    FormTeam();
    // A mode for one cannot hold this team of two, so the owner's press must change nothing
    // instead of leaving somebody behind.
    mira.hub->lobbyUIManager->SetDesiredMode({NetworkRoomMode::ROYALE_MODE, 1, ""});
    mira.hub->lobbyUIManager->OnPlayReadyButtonHit();
    EXPECT_EQ(mira.hub->people->teamStart->GetPlayReadyState(), PlayReadyState::NOT_READY)
        << "there is no place for two";

    // For mira the team ends without waiting for the backend. Sven learns of it later and inherits
    // the team, and as its only member he has nobody to wait for, so his button offers PLAY and
    // not NOT_READY.
    Alliances(mira).AllianceQuitWithoutConfirmation(TEAM);
    EXPECT_FALSE(Alliances(mira).IsOnTeam()) << "at once";
    ASSERT_TRUE(friends.Until([&] { return Alliances(sven).IsOwner(TEAM); })) << "somebody inherits it";
    EXPECT_EQ(sven.hub->people->teamStart->GetPlayReadyButtonState(), PlayReadyButtonState::PLAY);
}

TEST_F(TeamTest, IsFormedAlsoAfterARestartInTheMiddleOfAQuestion) {
    Alliances(mira).AllianceListAlliances(TEAM);
    // A new client takes over before the answer to the question can arrive. mira.hub has to point
    // to it, since the helpers reach everything through the hub, and its user data must be loaded
    // before a team can be formed.
    mira.hub = &StartClient(mira.scene, mira.services);
    ASSERT_TRUE(friends.Until([&] { return mira.hub->backendService->IsUserDataLoaded(); }));
    FormTeam();
}

TEST_F(TeamTest, IsNotFormedForWhoeverComesAfterTheOneWhoAsked) {
    // The twenty questions hold the creation back, so that the sign-out overtakes it. The callback
    // must still be called exactly once, and after two more seconds the player who is signed in
    // now must have no team from it. Forming one afterwards shows that nothing is left blocked.
    for (int question = 0; question < 20; ++question)  // each waits for the one before
        Alliances(mira).AllianceListAlliances(TEAM);
    int answers = 0;
    Alliances(mira).AllianceCreateTeam([&](const DataWrapper&) { ++answers; });
    mira.hub->backendService->LogOut();
    ASSERT_TRUE(friends.Until([&] { return answers == 1 && mira.hub->backendService->IsUserDataLoaded(); }));
    friends.Run(2);
    EXPECT_FALSE(Alliances(mira).IsOnTeam());
    FormTeam();
}

TEST_F(TeamTest, IsFormedAnewAsSoonAsTheOldOneIsLeft) {
    // Mira's departure is not waited for, so from the second round on FormTeam starts directly
    // behind it. Only sven's has to reach her first, seen in her count falling from 2 to 1.
    for (int time = 0; time < 5; ++time) {
        FormTeam();
        Alliances(sven).AllianceQuitWithoutConfirmation(TEAM);
        ASSERT_TRUE(friends.Until([&] { return NumMembers(mira) == 1; }));
        Alliances(mira).AllianceQuitWithoutConfirmation(TEAM);
    }
}

TEST_F(TeamTest, HearsOfEachChoiceThatAnEarlierTeamKnewAlready) {
    const ModeInformation royale{NetworkRoomMode::ROYALE_MODE, 2, ""};
    FormTeam();
    mira.hub->lobbyUIManager->SetDesiredMode(royale);
    ASSERT_TRUE(friends.Until([&] { return sven.hub->lobbyUIManager->DesiredMode() == royale; }));
    // The owner goes first, so sven inherits the team and has to leave it as well. Only then is
    // the second team really a new one.
    Alliances(mira).AllianceQuitWithoutConfirmation(TEAM);
    ASSERT_TRUE(friends.Until([&] { return Alliances(sven).IsOwner(TEAM); }));
    Alliances(sven).AllianceQuitWithoutConfirmation(TEAM);
    friends.Run(1);

    mira.hub->lobbyUIManager->SetDesiredMode({NetworkRoomMode::HOLD_THE_GOLD, 2, ""});
    FormTeam();
    ASSERT_TRUE(friends.Until([&] { return sven.hub->desiredRoomMode == NetworkRoomMode::HOLD_THE_GOLD; }));
    // This is the very mode the first team had. It must reach sven again, so a choice may not be
    // dropped for being equal to one from an earlier team.
    mira.hub->lobbyUIManager->SetDesiredMode(royale);
    EXPECT_TRUE(friends.Until([&] { return sven.hub->lobbyUIManager->DesiredMode() == royale; }));

    // During a match of his own sven must keep his mode while mira's choice is held back. It takes
    // effect in LeaveGame itself, as the check right after it shows.
    sven.hub->TrainingMatch();
    ASSERT_TRUE(friends.Until([&] { return Plays(sven); }));
    mira.hub->lobbyUIManager->SetDesiredMode({NetworkRoomMode::HOLD_THE_GOLD, 2, ""});
    friends.Run(2);
    EXPECT_NE(sven.hub->desiredRoomMode, NetworkRoomMode::HOLD_THE_GOLD) << "a match goes on as it began";
    sven.hub->LeaveGame();
    EXPECT_EQ(sven.hub->desiredRoomMode, NetworkRoomMode::HOLD_THE_GOLD);
}

TEST_F(TeamTest, IsNothingToWhoeverComesWhileItIsFetched) {
    // The requests are still queued when mira signs out, so their answers would concern a player
    // who is gone. They must not bring up any dialog for whoever is signed in next.
    for (int question = 0; question < 20; ++question)  // each waits for the one before
        Alliances(mira).AllianceGetMyData(TEAM);
    mira.hub->backendService->LogOut();
    friends.Run(2);
    EXPECT_EQ(mira.hub->dialogManager->CloseablesCount(), 0);
}

}  // namespace
}  // namespace zandrel
