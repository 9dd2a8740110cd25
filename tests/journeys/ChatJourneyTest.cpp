/*
 * Lets two clients chat and checks what the first of them sees. The fixture gives both an age and
 * a name and makes them friends before a test begins. Mira is then clicked and typed at like a
 * player, while Sven has no screen to look at and writes straight into his side of the channel.
 * Waiting goes through the shared friends object, so that both sides move on together. The tests
 * in a match need no sender at all: they put messages directly into Mira's client.
 */
#include "Journey.h"
#include "accounts/DrovanBackendService.h"
#include "client/Friends.h"
#include "client/account/AgeSliderUI.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/connection/LocalServerManager.h"
#include "client/hud/QuickChatUI.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/ChatIO.h"
#include "client/people/ChatManager.h"
#include "client/people/InGameChatManager.h"
#include "client/people/People.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/UIManager.h"
#include "hosting/HostedMatch.h"
#include "protocol/events/SharedPlayerDataEvent.h"

namespace zandrel {
namespace {

constexpr auto FRIENDS = AllianceType::FRIENDS_LIST;

/// Two friends with names, old enough to chat: Mira at the screen, and Sven elsewhere.
struct ChatJourney : Journey {
    // The names come before the friendship, because the invitation is addressed to Mira by name.
    ChatJourney() {
        friends.Add(client);
        Introduce(client, "Mira");
        Introduce(sven, "Sven");
        BecomeFriends();
    }
    void Introduce(TestClient& player, const char* name) {
        // The age goes into the client's own preferences as well as through the manager, whose
        // answer is awaited below.
        player.hub->playerPrefsManager->prefs.SetInt(AgeSliderUI::KeyOfAge(*player.hub), 20);
        bool isOldEnough = false;
        player.hub->firebaseManager->SetUserAge(20, [&](const auto&...) { isOldEnough = true; });
        bool hasName = false;
        player.hub->backendService->SetUserName(name, [&](const DataWrapper&) { hasName = true; });
        // The answers write into locals of this call, which is why it waits for them here.
        friends.Until([&] { return isOldEnough && hasName && player.hub->backendService->GetUserName() == name; });
    }
    void BecomeFriends() {
        // Sven invites by name and Mira accepts by his player ID. She can accept only after the
        // invitation has reached her client, and both lists have to hold exactly one friend before
        // a test may rely on the friendship.
        Alliances(sven).AllianceInvite(FRIENDS, "Mira", {});
        friends.Until([&] { return !Alliances(client).GetInvites(FRIENDS).empty(); });
        Alliances(client).AcceptFriendRequest(sven.hub->backendService->GetPlayerID(), {});
        friends.Until([&] { return NumFriends(client) == 1 && NumFriends(sven) == 1; });
    }
    static AllianceManager& Alliances(const TestClient& player) { return *player.hub->people->allianceManager; }
    static std::size_t NumFriends(const TestClient& player) {
        return Alliances(player).GetAllFriendsAndMemberIds().size();
    }
    // The channel is opened by the chat manager of the first player, so ChannelOf(sven, client) is
    // the side on which Sven writes to Mira.
    std::unique_ptr<ChatIO> ChannelOf(const TestClient& player, const TestClient& other) const {
        const std::string identifier = ChatManager::GenerateCompositeIdIdentifier(
            player.hub->backendService->GetPlayerID(), other.hub->backendService->GetPlayerID());
        return player.hub->people->chatManager->CreateChatIO(ChatCategory::Friend, identifier, false);
    }
    void TakePictures(const std::string& name) { TakeBothPictures(name, friends); }
    // Whatever takes the typing has to be open already: in a match, for example, "Write something"
    // is clicked first.
    void Say(const char* words) {
        Type(words);
        Press(Key::RETURN);
        AwaitWithFriend(words);
    }
    void AwaitWithFriend(const char* words) {
        // A failed ASSERT returns from this helper only. The test that called it goes on, though
        // it counts as failed.
        ASSERT_TRUE(friends.Until([&] { return Sees(words); }, 20)) << words;
        friends.Run(0.4);
    }

    // Sven is built from friends, so friends has to be declared first.
    Friends friends;
    Friends::Friend sven{friends};
};

TEST_F(ChatJourney, TwoFriendsWriteToEachOther) {
    const std::unique_ptr<ChatIO> svensSide = ChannelOf(sven, client);
    // The badge is text: "1" for one unread message, and empty when there is none.
    const auto unread = [this] { return client.hub->lobbyUIManager->GetBadge(OverlayState::CHAT); };
    friends.Run(1.5);
    svensSide->SendMessage("Who is in for three rounds?");
    EXPECT_TRUE(friends.Until([&] { return unread() == "1"; }, 10)) << client.logger.Text() << friends.logger.Text();
    TakePictures("chat-news");
    Click("Chat");
    friends.Run(0.5);
    TakePictures("chat-first-time");
    Click("Accept");
    friends.Run(0.5);
    TakePictures("chat-no-team");
    Click("Alliance");
    friends.Run(0.2);
    TakePictures("chat-no-alliance");
    Click("Find an alliance");
    friends.Run(0.5);
    TakePicture("chat-to-alliances");
    // The search for an alliance has led away from the chat, so it is closed and the chat opened
    // again.
    Press(Key::ESCAPE);
    friends.Run(0.3);
    Click("Chat");
    friends.Run(0.3);

    Click("Sven");
    AwaitWithFriend("Who is in for three rounds?");
    // Opening the conversation has marked the message as read, which clears the badge.
    EXPECT_EQ(unread(), "");
    Say("Me! Two minutes.");
    svensSide->SendMessage("QBVRTM");
    friends.Run(1.5);
    svensSide->SendMessage(
        "Bring <b>all</b> your bombs, since they hide behind walls, and I am tired of losing there!");
    AwaitWithFriend("Bring <b>all</b> your bombs, since they hide behind walls, and I am tired of losing there!");
    TakePictures("chat");

    // The tools are opened anew in each shape. The wide screen comes last, so it stays for the
    // rest of the test, with the tools open from which "Report" is clicked.
    for (const Vector2 screen : {Vector2{844, 390}, Vector2{1280, 720}}) {
        SetScreen(static_cast<int>(screen.x), static_cast<int>(screen.y));
        friends.Run(0.5);
        Click("Join my team");
        friends.Run(0.3);
        TakePicture("chat-tools");
    }
    Click("Report");
    friends.Run(0.5);
    TakePicture("chat-report");
    Click("Yes");
    AwaitWithFriend("OK");
    TakePicture("chat-reported");
    Click("OK");
    friends.Run(0.5);
    Click("Join my team");
    Click("Mute");
    friends.Run(0.3);
    // Muting takes away what Sven wrote and leaves Mira's own words.
    EXPECT_FALSE(Sees("Who is in for three rounds?"));
    EXPECT_TRUE(Sees("Me! Two minutes."));
}

TEST_F(ChatJourney, WhatWasReadStaysReadWhenTheGameIsKilled) {
    // As if the first-time warning had been accepted before, so that a click on "Chat" leads
    // straight to the friends.
    client.hub->playerPrefsManager->SetPrefInt(PlayerPrefKey::HAD_FIRST_TIME_CHAT_WARNING, 1);
    const std::unique_ptr<ChatIO> svensSide = ChannelOf(sven, client);
    Click("Chat");
    friends.Run(0.5);
    Click("Sven");
    // The message comes well after the opening, so that reading it has to be stored separately
    // from having opened the chat.
    friends.Run(5);
    svensSide->SendMessage("Now?");
    AwaitWithFriend("Now?");
    friends.Run(4);
    // The account is what outlasts a killed game, so the times are read from there and not from
    // the client.
    const DataWrapper account = friends.AccountOf(client);
    const auto times = account.GetChildData("chatViewTimes");
    ASSERT_TRUE(times);
    const std::int64_t now = friends.clock.GetUnixTime();
    // The chat was opened at least 5 + 0.4 + 4 = 9.4 seconds ago. A time less than 6 seconds old
    // can therefore not come from the opening, but must have been stored later, while the chat
    // stayed open.
    EXPECT_TRUE(std::ranges::any_of(times->GetKeys(), [&](const auto& path) {
        return now - times->GetNumber(path) < 6;
    })) << "as the backend keeps it";
}

TEST_F(ChatJourney, WhatIsSaidWhileTheLineIsAwayIsNotLost) {
    client.hub->playerPrefsManager->SetPrefInt(PlayerPrefKey::HAD_FIRST_TIME_CHAT_WARNING, 1);
    Click("Chat");
    friends.Run(0.5);
    Click("Sven");
    friends.Run(0.3);
    // Nothing is expected to answer at this port, which makes the line fail. The exchange hands
    // back the real address, to be restored below.
    const std::string line = std::exchange(client.services.addresses.database, "http://127.0.0.1:9/database");
    Type("Are you there?");
    Press(Key::RETURN);
    AwaitWithFriend("Not sent. Your words are still here.");
    TakePictures("chat-not-sent");
    // A failed message stays in the field to be sent again, and does not count as written: the
    // conversation still says that it is empty.
    EXPECT_TRUE(Sees("Are you there?"));
    EXPECT_TRUE(Sees("Nobody has written yet. Say hello!"));

    client.services.addresses.database = line;
    friends.Run(2);
    // Nothing is typed this time. The words that were kept are sent, and the hint of an empty
    // conversation goes away once they have arrived.
    Press(Key::RETURN);
    EXPECT_TRUE(friends.Until([&] { return !Sees("Nobody has written yet. Say hello!"); }, 10));
    friends.Run(0.5);
    EXPECT_FALSE(Sees("Not sent. Your words are still here."));
    TakePictures("chat-sent-after-all");
}

TEST_F(ChatJourney, AnAnswerInAMatchStaysAsLongAsWhatCameBefore) {
    ASSERT_TRUE(client.Play(NetworkRoomMode::ROYALE_MODE));
    friends.Run(2);
    // Raised directly on the client's event, as though the message had just come in.
    const auto hear = [this](const char* words) {
        client.hub->people->inGameChatManager->MessageReceived.Raise({.censoredMessage = words, .senderId = "Sven"});
    };
    // The second message comes 3.5 after the first and is looked for 3 later, when the first is
    // 6.5 old. By then the time of the first is over, since a message is gone after 5 at the
    // latest. The check fails if the end of the first takes the second with it.
    hear("Over here!");
    friends.Run(3.5);
    hear("Coming!");
    friends.Run(3);
    EXPECT_TRUE(Sees("Coming!"));
    friends.Run(2);
    EXPECT_FALSE(Sees("Coming!"));
}

TEST_F(ChatJourney, WhoTalksInAMatchIsSoonBackInIt) {
    client.hub->localServerManager->Match().SetLongestWait(60);
    ASSERT_TRUE(client.Play(NetworkRoomMode::ROYALE_MODE));
    friends.Run(2);
    // The messages go straight into the list that the window shows. They differ in script and
    // length to try out the layout.
    std::vector<ChatMessage>& said = client.hub->people->inGameChatManager->ChatMessagesThisGame;
    for (const auto& [name, words] : {std::pair("Sven", "Meet at the red house"), std::pair("Юлия", "Удачи!"),
                                      std::pair("xX_Doom_Xx", "I wait for you there, and I have brought three bombs")})
        said.push_back({.censoredMessage = words, .senderId = name, .senderUsername = name});
    OpenSheet<QuickChatUI>();
    Click("Write something");
    friends.Run(0.3);
    // The first click brings up a notice instead of the field. Until the notice is accepted,
    // typing must not reach the field behind it.
    Type("too early");
    EXPECT_FALSE(Sees("too early"));
    Press(Key::RETURN);  // accepts
    friends.Run(0.3);
    constexpr const char* NEWEST = "I wait for you there, and I have brought three bombs";
    Click(NEWEST);
    friends.Run(0.2);
    TakePictures("match-window-newest");
    Click("Report");
    friends.Run(0.5);
    // Declining the report leads back to the window, where the same message can be clicked again.
    Click("No");
    friends.Run(0.5);
    Click(NEWEST);
    friends.Run(0.2);
    Click("Удачи!");
    friends.Run(0.2);
    TakePictures("match-window");
    Click("Write something");
    // Sending closes the window, so older messages are no longer seen. Return on its own then
    // opens it again.
    Say("On my way");
    EXPECT_FALSE(Sees("Meet at the red house")) << "the window has closed";
    TakePicture("match-window-said");
    Press(Key::RETURN);
    AwaitWithFriend("Meet at the red house");
    Press(Key::ESCAPE);

    // Brings about the state after a defeat without a fight: the opponent's data first, then the
    // follow mode, and last the screen that is photographed.
    SharedPlayerDataEvent opponent;
    opponent.userName = opponent.userID = "Sven";
    client.hub->metagameManager->SetSharedPlayerData(2, opponent);
    client.hub->localPlayer->SetFollowMode(PlayerState::FOLLOW_PLAYER);
    client.hub->uiManager->ChangeUIState(UIState::DEATH);
    friends.Run(2);
    TakePictures("out-among-friends");
}

}  // namespace
}  // namespace zandrel
