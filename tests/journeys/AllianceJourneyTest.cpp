#include "Journey.h"
#include "client/Friends.h"
#include "client/people/AllianceJoinDialogNEW.h"
#include "client/people/AllianceManager.h"
#include "client/people/AllianceViewNEW.h"
#include "client/people/People.h"
#include "client/ui/PanelPage.h"
#include "client/ui/UIManager.h"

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
    SceneObject& layer = client.hub->uiManager->Layer(ScreenLayer::PANELS).Child("Test");
    SceneObject& room = AddPanelPage(layer, "Social/AllianceType/Alliance").room;
    SceneObject& join = room.Child(AllianceJoinDialogNEW::LOOK);
    friends.Run(0.5);
    TakePictures("alliance-join-empty");
    Click("Found");
    friends.Run(0.5);
    TakePictures("alliance-create");
    Write("Name", "?");
    Press(Key::RETURN);
    friends.Run(0.3);
    TakePicture("alliance-without-name");
    Write("Name", "Night Owls!");
    Write("What you are like", "We play after supper, and nobody is left behind.");
    Press(Key::RETURN);
    AwaitWords("NightOwls begins with you.");
    TakePicture("alliance-founded");
    Press(Key::ESCAPE);

    const std::string id = Alliances(client).GetAllianceDoc(ALLIANCE)->allianceId;
    Alliances(client).AllianceListAlliances(ALLIANCE);
    friends.Run(0.5);
    TakePictures("alliance-join");
    join.SetActive(false);
    room.Child(AllianceViewNEW::LOOK);
    Alliances(sven).RequestAllianceMembership(id, "NightOwls", ALLIANCE);
    ASSERT_TRUE(friends.Until([&] { return Alliances(client).GetAllianceDoc(ALLIANCE)->HasRequests(); }));
    friends.Run(0.5);
    TakePictures("alliance-asked");
    Click("Who wants to join");
    friends.Run(0.5);
    TakePictures("alliance-requests");
    Click("Accept");
    ASSERT_TRUE(friends.Until([&] { return Alliances(sven).IsMemberOfAlliance(ALLIANCE); }));
    friends.Run(1);
    TakePictures("alliance-accepted");
    Press(Key::ESCAPE);
    friends.Run(0.5);
    Press(Key::ESCAPE);
    friends.Run(0.5);
    TakePictures("alliance");
    Alliances(client).ShowAllianceCollectReward(ALLIANCE);
    friends.Run(0.5);
    TakePictures("alliance-reward-none");
    Press(Key::ESCAPE);
    Pass(24.0 * 3600);
    friends.Run(5);
    Call(client, "AllianceCheat", {{"allianceType", 2}});
    Call(sven, "AllianceCheat", {{"allianceType", 2}});
    Alliances(client).AllianceGetMyData(ALLIANCE);
    friends.Run(2);
    TakePictures("alliance-next-day");
    Click("Take the keys");
    friends.Run(0.5);
    TakePictures("alliance-reward");
    Click("Take 10 keys");
    AwaitWords("Your alliance brought you 10 keys.");
    TakePicture("alliance-reward-taken");
}

}  // namespace
}  // namespace zandrel
