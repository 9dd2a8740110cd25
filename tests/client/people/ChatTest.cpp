/*
 * Follows chat messages from the name of their channel to the text field in which they are
 * written. Some tests drive ChatManager and its channels directly, others open the dialog of a
 * match or the panel of the lobby. ChatPanelTest builds a team and a friend for the panel and
 * keeps pointers to the panel and its field, which the tests use even after the panel was closed.
 * A recurring rule is that written words stay in the field until they are known to have arrived.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <utility>

#include "client/Friends.h"
#include "client/TestClient.h"
#include "client/account/AgeSliderUI.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/hud/ChatUI.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/ChatGroupController.h"
#include "client/people/ChatIO.h"
#include "client/people/ChatManager.h"
#include "client/people/ChatPanelController.h"
#include "client/people/InGameChatManager.h"
#include "client/people/People.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "engine/input/InputScript.h"
#include "engine/ui/Interface.h"
#include "engine/ui/TextField.h"

namespace zandrel {
namespace {

TEST(ChatTest, FriendsFindTheSameChannel) {
    const std::string mira = "miraMIRAmira123-and-more";
    const std::string sven = "Sven";
    const std::string channel = ChatManager::GenerateCompositeIdIdentifier(mira, sven);
    // Both ids are put in a fixed order, so either friend arrives at the same name. Capitals
    // precede small letters, hence Sven first, and of the longer id only the first 15 characters
    // remain.
    EXPECT_EQ(channel, "Sven_miraMIRAmira123");
    EXPECT_EQ(channel, ChatManager::GenerateCompositeIdIdentifier(sven, mira));
    EXPECT_EQ(ChatManager::GenerateChatPath(ChatCategory::Friend, channel), "chat/Friend/Sven_miraMIRAmira123");
}

TEST(ChatTest, OfflineWordsAreHeardAtOnceAndRudeOnesCount) {
    TestClient client;
    // The words to be starred out are expected in English, whatever language the machine has.
    client.scene.System<LumoLocalization>().SetCurrentLanguage("English");
    const ChatManager& chat = *client.hub->people->chatManager;
    const auto channel = chat.CreateChatIO(ChatCategory::Game, "mock-room-id", false, ChatManager::MESSAGE_LIMIT, true);
    std::vector<ChatMessage> heard;
    channel->SubscribeToMessages(false,
                                 [&](const ChatMessage& message, const std::string&) { heard.push_back(message); });
    channel->SendMessage("big ass");
    // Nothing runs between sending and this check: the message is heard within SendMessage.
    ASSERT_EQ(heard.size(), 1U);
    EXPECT_EQ(heard[0].message, "big ass");
    EXPECT_EQ(heard[0].censoredMessage, "big ***");
    // Joined, so that one comparison shows both to be empty.
    EXPECT_EQ(heard[0].key + heard[0].chatPath, "");

    channel->SendMessage("Hello!");
    // Counts from 2 because "big ass" was the first, while "Hello!" does not count. If 5 were
    // needed, this would send three more, and the next one would be the fifth.
    for (int number = 2; number < ChatManager::SWEARS_NEEDED_FOR_WARNING; ++number)
        channel->SendMessage("ass");
    EXPECT_FALSE(client.hub->dialogManager->IsDialogShowing());
    channel->SendMessage("ass");
    EXPECT_TRUE(client.hub->dialogManager->IsDialogShowing());

    channel->UnsubscribeToMessages();
    const std::size_t before = heard.size();
    channel->SendMessage("Hello?");
    EXPECT_EQ(heard.size(), before);
}

TEST(ChatTest, AMessageThatTheMatchHasInterruptedCanBeFinished) {
    TestClient client;
    ASSERT_TRUE(client.Play());
    // Shows the dialog and returns its current field. The start of the match closes the dialog, so
    // the field has to be fetched again afterwards.
    const auto open = [&]() -> TextField& {
        TextField& input = *client.hub->dialogManager->Show(ChatUI::LOOK).Get<ChatUI>().input;
        client.Run(0.1);
        return input;
    };
    open().SetText("Meet me at");
    // Starts the match while the message is half written.
    client.hub->SkipWaitingTime();
    ASSERT_TRUE(client.RunUntil([&] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }));
    EXPECT_EQ(client.hub->dialogManager->CloseablesCount(), 0);

    const TextField& input = open();
    InputScript script(client.scene.input);
    // Types through the scene's input, not into the field. The words only land behind the old ones
    // if the reopened field has the focus and its caret at the end.
    script.Type(" the bridge");
    while (!script.IsDone()) {
        script.Step();
        client.Frames(1);
    }
    EXPECT_EQ(input.GetText(), "Meet me at the bridge");
}

TEST(ChatTest, WhatWasSaidInAMatchEndsWithIt) {
    TestClient client;
    ASSERT_TRUE(client.Play());
    InGameChatManager& chat = *client.hub->people->inGameChatManager;
    chat.SendChatMessage("Meet me at the bridge");
    EXPECT_EQ(chat.ChatMessagesThisGame.size(), 1U);
    client.hub->LeaveGame();
    ASSERT_TRUE(client.Play());
    // The same manager is asked in both matches, so its list must really have been emptied by the
    // time the second one runs.
    EXPECT_TRUE(chat.ChatMessagesThisGame.empty());
}

/// Mira has a friend, Sven, and a team, whose channel is open.
struct ChatPanelTest : testing::Test {
    // Not a constructor, because ASSERT needs a function it can return from. If one fails here,
    // the test body is skipped.
    void SetUp() override {
        hub.playerPrefsManager->prefs.SetInt(AgeSliderUI::KeyOfAge(hub), 20);
        hub.firebaseManager->SetUserAge(20, {});
        hub.backendService->SetUserName("Mira", {});
        hub.people->allianceManager->AllianceCreateTeam({});
        ASSERT_TRUE(friends.Until([&] { return Team() && hub.backendService->GetUserName() == "Mira"; }));
        hub.lobbyUIManager->PushUI(OverlayState::CHAT);
        friends.Run(1);
        // The panel can be found only after the chat has been pushed and had time to open.
        panel = hub.uiManager->Layer(ScreenLayer::PANELS).FindBelow<ChatPanelController>(SceneObject::Finding::ACTIVE);
        ASSERT_TRUE(panel);
        field = panel->object.FindBelow<TextField>(SceneObject::Finding::ACTIVE);
        ASSERT_TRUE(field);
        // Sven needs no client of his own: a message raised here, as if the host had sent it, puts
        // him on the list of friends.
        const DataWrapper::Json sven{{"playerId", "sven"}, {"playerName", "Sven"}, {"memberStatus", 1}};
        const DataWrapper::Json list{{"allianceDoc", {{"owner", "sven"}, {"members", {sven}}}}};
        hub.firebaseManager->Channels().OnMessageReceived.Raise(
            {"", DataWrapper(DataWrapper::Json{{"alliances", {{"1", list}}}})});
    }
    // Null as long as there is no team, which SetUp uses to wait for it.
    const AllianceDoc* Team() const { return hub.people->allianceManager->GetAllianceDoc(AllianceType::TEAM); }
    void Open(const std::string& channel) const {
        // Clicks the entry with this name, and does nothing if there is none.
        for (ChatGroupController* entry : panel->object.FindAllBelow<ChatGroupController>()) {
            if (entry->Name() == channel) entry->OnClick();
        }
    }

    Friends friends;
    Friends::Friend mira{friends};
    // Bound once, so a test of this fixture must not start Mira's client anew.
    GameManager& hub = *mira.hub;
    ChatPanelController* panel = nullptr;
    TextField* field = nullptr;
};

TEST_F(ChatPanelTest, WhatHasArrivedLeavesTheFieldWhenTheAnswerIsLost) {
    field->SetText("Are you there?");
    // Sends the message to a place that is not expected to answer, and keeps the real address for
    // later.
    const std::string line = std::exchange(mira.services.addresses.database, "http://127.0.0.1:9/database");
    panel->OnSendButtonClicked();
    friends.Run(1);
    // Nobody has confirmed the message, so it must still be there to be sent again.
    EXPECT_EQ(field->GetText(), "Are you there?");
    Open("Sven");
    friends.Run(0.1);
    mira.services.addresses.database = line;
    // Puts the same words into the team's channel by another way, as if the first attempt had
    // arrived and only its answer had been lost. On return the panel finds them there and may
    // clear the field.
    hub.people->chatManager->CreateChatIO(ChatCategory::Team, Team()->allianceId, false)->SendMessage("Are you there?");
    Open("Team");
    EXPECT_TRUE(friends.Until([&] { return field->GetText().empty(); }, 10));
}

TEST_F(ChatPanelTest, EscapeTakesNothingBack) {
    Input& input = hub.uiManager->object.scene.input;
    // All three events wait in the queue before anything runs, so Escape follows directly upon the
    // typing.
    input.Add({.kind = InputEvent::Kind::TEXT, .text = "We are waiting"});
    input.Add({.kind = InputEvent::Kind::KEY_DOWN, .key = Key::ESCAPE});
    input.Add({.kind = InputEvent::Kind::KEY_UP, .key = Key::ESCAPE});
    friends.Run(0.1);
    EXPECT_FALSE(panel->IsActive());
    hub.lobbyUIManager->PushUI(OverlayState::CHAT);
    friends.Run(0.1);
    // The panel was hidden and not destroyed, which is why the old pointer to the field still
    // serves.
    EXPECT_EQ(field->GetText(), "We are waiting");
}

TEST_F(ChatPanelTest, WhatWasWrittenToOneIsNotThereForAnother) {
    field->SetText("We are waiting");
    // Each channel keeps its own unfinished text, and changing channels swaps them.
    Open("Sven");
    EXPECT_EQ(field->GetText(), "");
    field->SetText("Hello Sven");
    Open("Team");
    EXPECT_EQ(field->GetText(), "We are waiting");

    // Takes the focus away, so that having it after sending can only be the panel's doing.
    hub.uiManager->object.scene.System<Interface>().SetFocus(nullptr);
    panel->OnSendButtonClicked();
    EXPECT_TRUE(field->HasFocus()) << "to write on";
    // Leaves the team before the answer is there. The confirmation must clear the team's text and
    // leave the one for Sven alone.
    Open("Sven");
    EXPECT_EQ(field->GetText(), "Hello Sven");
    friends.Run(1);
    Open("Team");
    EXPECT_TRUE(friends.Until([&] { return field->GetText().empty(); }, 10)) << "that has arrived";
}

TEST(ChatTest, AHostThatSendsThousandsOfFriendsStopsNobody) {
    Friends friends;
    Friends::Friend mira(friends);
    const std::string ownId = mira.hub->backendService->GetPlayerID();
    DataWrapper::Json members = {{{"playerId", ownId}, {"playerName", "Mira"}, {"memberStatus", 3}}};
    for (int number = 0; number < 3000; ++number) {
        // Starting at a million gives all 3000 numbers seven digits, so the first seven characters
        // make a different name for each, from Friend1000000 to Friend1002999.
        const std::string id = std::to_string(1'000'000 + number) + std::string(21, 'x');
        members.push_back({{"playerId", id}, {"playerName", "Friend" + id.substr(0, 7)}, {"memberStatus", 1}});
    }
    const DataWrapper::Json list{{"allianceDoc", {{"owner", ownId}, {"members", members}}}};
    const RealtimeMessage message{"", DataWrapper(DataWrapper::Json{{"alliances", {{"1", list}}}})};
    // Measures real time, independently of the clock that the friends share.
    const SystemClock ownTime;
    double longest = 0;
    // Taken before the message is raised, so the work done in the handler counts towards the first
    // frame.
    double last = ownTime.Seconds();
    mira.hub->firebaseManager->Channels().OnMessageReceived.Raise(message);
    for (int frame = 0; frame < 200; ++frame) {
        mira.Frames(1);
        const double now = ownTime.Seconds();
        // Adds up to the time since the previous frame: exchange returns the old moment and stores
        // the new one.
        longest = std::max(longest, now - std::exchange(last, now));
    }
    const AllianceManager& groups = *mira.hub->people->allianceManager;
    // Of 3001 members sent, 200 are kept.
    EXPECT_EQ(groups.GetAllianceDoc(AllianceType::FRIENDS_LIST)->members.size(), 200U);
    RecordProperty("longest frame, ms", std::to_string(1000 * longest));
    EXPECT_LT(longest, 2) << "which a busy machine may need";
}

TEST(ChatTest, WhoGoesOnSwearingIsBannedForADay) {
    Friends friends;
    Friends::Friend mira(friends);
    bool hasName = false;
    mira.hub->backendService->SetUserName("Mira", [&](const DataWrapper&) { hasName = true; });
    ASSERT_TRUE(friends.Until([&] { return hasName; }));
    const ChatManager& chat = *mira.hub->people->chatManager;
    // The count goes on from one call to the next. The first call stops one short of the ban, the
    // second adds the missing one, and the two seconds let the result come in.
    const auto swear = [&](int times) {
        for (int time = 0; time < times; ++time)
            ChatIO::CheckForSwearsAndPunish(*mira.hub, "fuck");
        friends.Run(2);
    };
    swear(ChatManager::SWEARS_NEEDED_FOR_CHAT_BAN - 1);
    EXPECT_FALSE(chat.IsChatBanned());
    swear(1);
    EXPECT_TRUE(chat.IsChatBanned());
}

}  // namespace
}  // namespace zandrel
