/*
 * Follows an alliance from its founding to its reward, with two players on one backend: Mira's
 * client is shown on the screen and clicked, Sven's is driven by calls. Both must be run together,
 * so the tests wait with friends.Run and friends.Until and not with the client's own Run. Rewards
 * depend on the day, which is why the clocks are moved by hand, and all at once.
 */
#include "Journey.h"
#include "client/Friends.h"
#include "client/connection/LocalServerManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/ui/UIManager.h"

namespace zandrel {
namespace {

constexpr auto ALLIANCE = AllianceType::ALLIANCE;

/// Mira plays at the screen, Sven somewhere else.
struct AllianceJourney : Journey {
    AllianceJourney() {
        // Starting at noon keeps the match far from midnight, so that its win falls on one day.
        // The 24 hours added later lead to noon of the next.
        constexpr double TO_THE_MIDDLE_OF_A_DAY = 12.0 * 3600;
        Pass(TO_THE_MIDDLE_OF_A_DAY);
        friends.Add(client);
        Name(client, "Mira");
        Name(sven, "Sven");
    }

    static AllianceManager& Alliances(const TestClient& player) { return *player.hub->people->allianceManager; }

    void Name(TestClient& player, const char* name) {
        // The age comes before the name, and the name counts once the backend has confirmed it.
        KnowAge(player);
        player.hub->backendService->SetUserName(name, {});
        ASSERT_TRUE(friends.Until([&] { return player.hub->backendService->GetUserName() == name; }));
    }
    // Moves the clock of the backend's side and those of both players by the same amount; if one
    // stayed behind, they would disagree about the day.
    void Pass(double seconds) {
        friends.clock.Advance(seconds);
        client.clock.Advance(seconds);
        sven.clock.Advance(seconds);
    }
    // Calls a function of the backend for this player and waits for the reply. An error in the
    // reply fails the test but still ends the wait.
    void Call(TestClient& player, const char* function, const DrovanBackendService::Json& data) {
        bool isDone = false;
        player.hub->backendService->CallFunction(function, data, [&](const DataWrapper& reply) {
            EXPECT_TRUE(DrovanBackendService::IsSuccess(reply)) << function << ": " << reply.AsJSONString();
            isDone = true;
        });
        ASSERT_TRUE(friends.Until([&] { return isDone; })) << function;
    }
    void TakePictures(const std::string& name) { TakeBothPictures(name, friends); }
    void AwaitWords(const char* words) {
        ASSERT_TRUE(friends.Until([&] { return Sees(words); })) << words << client.logger.Text();
        // Gives the page time to come to rest before the next picture or click.
        friends.Run(0.6);
    }

    /// The first one, against a few bots, of whom a fall of stones takes care. The backend books it like any other.
    void WinAMatch() {
        const GameManager& hub = *client.hub;
        Click("Play");
        const auto isInFight = [&] {
            // The state alone isn't enough: the player must exist and the screen must have changed
            // to the fight as well.
            return hub.gameState == GameState::OFFLINE_PLAYING && hub.localPlayer &&
                   hub.uiManager->uiState == UIState::PLAYING;
        };
        ASSERT_TRUE(friends.Until(isInFight));
        // Who is still on the way down comes to no harm.
        for (int stone = 0; stone < 10 && isInFight(); ++stone) {
            hub.localServerManager->KillEveryoneElse();
            friends.Run(3);
        }
        ASSERT_TRUE(friends.Until([&] { return hub.gameState == GameState::ENDING_SCREEN; }));
        friends.Run(4);
        TakePicture("alliance-match-won");
        Click("Lobby");
        AwaitWords("Shop");
    }

    void OpenAlliance() {
        Click("Friends");
        friends.Run(0.5);
        Click("Alliance");
        friends.Run(0.5);
    }

    // Must stand before Sven, who is built from it.
    Friends friends;
    Friends::Friend sven{friends};
};

/// Somebody founds an alliance, is found by others, and all of them live on their wins.
TEST_F(AllianceJourney, WinsOfYesterdayBringKeysToAll) {
    Call(client, "AdminSetCurrency", {{"coins", 500}});
    OpenAlliance();
    TakePictures("alliance-join-empty");
    Click("Create");
    friends.Run(0.5);
    TakePictures("alliance-create");
    // Leaves no name once the signs that aren't allowed are gone, so nothing may be founded.
    Write("Name", "?");
    Press(Key::RETURN);
    friends.Run(0.3);
    TakePicture("alliance-without-name");
    // Becomes "NightOwls": the space and the exclamation mark are dropped.
    Write("Name", "Night Owls!");
    Write("What you are like", "We play after supper, and nobody is left behind.");
    Press(Key::RETURN);
    AwaitWords("NightOwls begins with you.");
    TakePicture("alliance-founded");
    Press(Key::ESCAPE);

    Alliances(sven).AllianceGetMyData(ALLIANCE);
    ASSERT_TRUE(friends.Until([&] { return !Alliances(sven).GetAvailableAlliances().empty(); }));
    // The first one is Mira's, as nobody else has founded any in this test.
    const AllianceDoc found = Alliances(sven).GetAvailableAlliances()[0];
    Alliances(sven).RequestAllianceMembership(found.allianceId, found.allianceName, ALLIANCE);
    AwaitWords("Who wants to join");
    TakePictures("alliance-asked");
    Click("Who wants to join");
    friends.Run(0.5);
    TakePictures("alliance-requests");
    Click("Accept");
    AwaitWords("Sven is one of you now.");
    TakePictures("alliance-accepted");
    Press(Key::ESCAPE);
    friends.Run(0.5);
    Press(Key::ESCAPE);
    friends.Run(0.5);
    Click("Winners");
    // Looked at before any win, when there is nothing to take yet.
    friends.Run(0.5);
    TakePictures("alliance-reward-none");
    Press(Key::ESCAPE);
    friends.Run(0.5);
    Press(Key::ESCAPE);
    friends.Run(0.5);

    WinAMatch();
    OpenAlliance();
    // Today's win is shown but brings nothing before the day is over; the keys are offered only
    // after the clocks have moved on.
    AwaitWords("won today");
    Press(Key::ESCAPE);
    Pass(24.0 * 3600);
    friends.Run(5);
    OpenAlliance();
    AwaitWords("Take the keys");
    TakePictures("alliance");
    Click("Take the keys");
    friends.Run(0.5);
    TakePictures("alliance-reward");
    Click("Take 5 keys");
    AwaitWords("Your alliance brought you 5 keys.");
    TakePicture("alliance-reward-taken");
    Press(Key::ESCAPE);
    friends.Run(0.5);
    // The same keys can't be taken twice.
    EXPECT_FALSE(Sees("Take the keys"));
}

TEST_F(AllianceJourney, WhoIsInvitedFindsItAndJoins) {
    Call(sven, "AdminSetCurrency", {{"coins", 500}});
    Alliances(sven).AllianceCreate(ALLIANCE, "Las.Valientes", "Hablamos español.");
    // An invitation needs an alliance to invite to, so the founding must have gone through first.
    ASSERT_TRUE(friends.Until([&] { return Alliances(sven).IsMemberOfAlliance(ALLIANCE); }));
    Alliances(sven).AllianceInvite(ALLIANCE, "Mira", {});
    // Waits until Mira's client knows of the invitation before the page that lists it is opened.
    ASSERT_TRUE(friends.Until([&] { return !Alliances(client).GetInvites(ALLIANCE).empty(); }));
    OpenAlliance();
    TakePictures("alliance-join");
    Click("Invitations");
    friends.Run(0.5);
    TakePictures("alliance-invitations");
    Click("Join");
    AwaitWords("You are a member now.");
    Press(Key::ESCAPE);
    friends.Run(0.5);
    TakePictures("alliance-of-another");
    // Mira is a plain member here, and requests are not for her to see, unlike in the alliance she
    // founded above.
    EXPECT_FALSE(Sees("Who wants to join"));
    Click("Leave");
    friends.Run(0.5);
    TakePictures("alliance-leave");
}

}  // namespace
}  // namespace zandrel
