#include "Journey.h"
#include "client/Friends.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/CreateAllianceUI.h"
#include "client/people/People.h"
#include "client/ui/DialogManager.h"
#include "protocol/Json.h"
#include "protocol/events/PlayerMatchResult.h"

namespace zandrel {
namespace {

constexpr auto ALLIANCE = AllianceType::ALLIANCE;

/// Mira plays at the screen, Sven somewhere else.
struct AllianceJourney : Journey {
    AllianceJourney() {
        constexpr double TO_THE_MIDDLE_OF_A_DAY = 12.0 * 3600;
        Pass(TO_THE_MIDDLE_OF_A_DAY);
        friends.Add(client);
        Name(client, "Mira");
        Name(sven, "Sven");
    }

    static AllianceManager& Alliances(const TestClient& player) { return *People::Of(*player.hub).allianceManager; }

    void Name(TestClient& player, const char* name) {
        player.hub->backendService->SetUserName(name, {});
        ASSERT_TRUE(friends.Until([&] { return player.hub->backendService->GetUserName() == name; }));
    }
    void Pass(double seconds) {
        friends.clock.Advance(seconds);
        client.clock.Advance(seconds);
        sven.clock.Advance(seconds);
    }
    void Call(TestClient& player, const char* function, const DrovanBackendService::Json& data) {
        bool isDone = false;
        player.hub->backendService->CallFunction(function, data, [&](const DataWrapper& reply) {
            EXPECT_TRUE(DrovanBackendService::IsSuccess(reply)) << function << ": " << reply.AsJSONString();
            isDone = true;
        });
        ASSERT_TRUE(friends.Until([&] { return isDone; })) << function;
    }
    void WinMatch(TestClient& player) {
        PlayerMatchResult result;
        result.characterType = ObjectType::WIZARD;
        result.modeID = NetworkGameMode::ROYALE_MODE;
        result.numPlayers = 10;
        result.displayRank = 1;
        result.rank = 1;
        result.isOffline = true;
        bool isBooked = false;
        player.hub->backendService->SendPlayerMatchResultForOfflineMatch(ToJson(result),
                                                                         [&](const DataWrapper&) { isBooked = true; });
        ASSERT_TRUE(friends.Until([&] { return isBooked; }));
    }

    void TakePictures(const std::string& name) {
        TakePicture(name);
        SetScreen(844, 390);
        friends.Run(0.3);
        TakePicture(name);
        SetScreen(1280, 720);
        friends.Run(0.3);
    }
    void AwaitWords(const char* words) {
        ASSERT_TRUE(friends.Until([&] { return Sees(words); })) << words << client.logger.Text();
        friends.Run(0.6);
    }

    Friends friends;
    Friends::Friend sven{friends};
};

TEST_F(AllianceJourney, WinsOfYesterdayBringKeysToAll) {
    Call(client, "AdminSetCurrency", {{"coins", 500}});
    client.hub->dialogManager->ShowFramed<CreateAllianceUI>("Found an alliance");
    friends.Run(0.5);
    TakePictures("alliance-create");
    Click("Found");
    friends.Run(0.3);
    TakePicture("alliance-without-name");
    Write("Name", "Night Owls!");
    Write("What you are like", "We play after supper.");
    Click("Found");
    AwaitWords("NightOwls begins with you.");
    TakePicture("alliance-founded");
    Press(Key::ESCAPE);

    const std::string id = Alliances(client).GetAllianceDoc(ALLIANCE)->allianceId;
    Alliances(sven).RequestAllianceMembership(id, "NightOwls", ALLIANCE);
    ASSERT_TRUE(friends.Until([&] { return Alliances(client).GetAllianceDoc(ALLIANCE)->HasRequests(); }));
    Alliances(client).AcceptAllianceMembershipRequest(ALLIANCE, sven.hub->backendService->GetPlayerID(), "Sven");
    ASSERT_TRUE(friends.Until([&] { return Alliances(sven).IsMemberOfAlliance(ALLIANCE); }));
    friends.Run(1);
    Press(Key::ESCAPE);
    WinMatch(client);
    WinMatch(sven);
    Alliances(client).ShowAllianceCollectReward(ALLIANCE);
    friends.Run(0.5);
    TakePictures("alliance-reward-none");
    Press(Key::ESCAPE);
    Pass(24.0 * 3600);
    friends.Run(5);
    Alliances(client).AllianceGetMyData(ALLIANCE);
    friends.Run(2);
    Alliances(client).ShowAllianceCollectReward(ALLIANCE);
    friends.Run(0.5);
    TakePictures("alliance-reward");
    Click("Take 10 keys");
    AwaitWords("Your alliance brought you 10 keys.");
    TakePicture("alliance-reward-taken");
}

}  // namespace
}  // namespace zandrel
