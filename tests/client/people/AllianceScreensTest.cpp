/*
 * Feeds handmade alliance documents to the alliance screens of one client and counts the words
 * that are then visible. Member and Alliance build the JSON that AllianceDoc reads, so no real
 * alliance has to be founded. CountTexts looks through the whole scene, so an expected 0 means
 * that the words stand nowhere. Only the test about founding needs data from outside, and waits
 * for the price before it opens its dialog.
 */
#include <gtest/gtest.h>

#include "client/Friends.h"
#include "client/app/UnixTime.h"
#include "client/people/AllianceDoc.h"
#include "client/people/AllianceRewardsContent.h"
#include "client/people/AllianceViewNEW.h"
#include "client/people/CreateAllianceUI.h"
#include "client/startup/ClientConfigManager.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "engine/scene/Template.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {
namespace {

using Json = DrovanBackendService::Json;

struct AllianceScreensTest : testing::Test {
    // The name serves as the id too, so passing the player's own id makes an entry for the player.
    Json Member(const std::string& name, AllianceMemberStatus status, std::int64_t timeWonToday = 0) const {
        return {{"playerId", name}, {"playerName", name}, {"memberStatus", status}, {"timeWonToday", timeWonToday}};
    }
    AllianceDoc Alliance(const std::string& owner, const Json& members) const {
        // The count follows from the list, requests included, against three places: two entries
        // leave room, three fill the alliance.
        return AllianceDoc(DataWrapper(Json{{"owner", owner},
                                            {"allianceName", "Owls"},
                                            {"numMembers", members.size()},
                                            {"maxTeamSize", 3},
                                            {"members", members}}));
    }
    // Compares whole texts and skips inactive ones.
    int CountTexts(std::string_view words) const {
        int count = 0;
        for (const auto& root : mira.scene.Roots()) {
            root->ForEachBelow<Text>(SceneObject::Finding::ACTIVE,
                                     [&](const Text& text) { count += text.GetText() == words ? 1 : 0; });
        }
        return count;
    }

    Friends friends;
    Friends::Friend mira{friends};
    // Reads Mira's client while the fixture is built, so it has to stand below her.
    std::string own = mira.hub->backendService->GetPlayerID();
};

TEST_F(AllianceScreensTest, OnlyTheFirstTwentyWinsPay) {
    const std::int64_t yesterday = UnixTime(mira.hub->GetClock()).UnixTimestampAtStartOfDay(-1) + 100;
    // Json::array keeps a list with a single entry a list. Sleepy has won nothing, so 26 members
    // give 25 times "Yes", and the reward is shown for 20 of those.
    Json members = Json::array({Member("Sleepy", AllianceMemberStatus::OWNER)});
    for (int number = 0; number < 25; ++number)
        members.push_back(Member("Owl" + std::to_string(number), AllianceMemberStatus::MEMBER, yesterday));
    auto& dialog = mira.hub->dialogManager->ShowFramed<AllianceRewardsContent>("Wins");
    dialog.Initialize(Alliance("Sleepy", members), 0);
    EXPECT_EQ(CountTexts("Yes"), 25);
    EXPECT_EQ(CountTexts("×5"), 20);
    // Mira is not in the document. The dialog closes, and no other one opens to tell of a reward.
    dialog.CollectReward();
    EXPECT_EQ(mira.hub->dialogManager->CloseablesCount(), 0) << "there is nothing for who is no member";
}

TEST_F(AllianceScreensTest, OwnersInviteWhileThereIsRoomAndHearOfRequests) {
    AllianceViewNEW& view =
        mira.hub->uiManager->Layer(ScreenLayer::PANELS).Child(AllianceViewNEW::LOOK).Get<AllianceViewNEW>();
    const Json self = Member(own, AllianceMemberStatus::OWNER);
    // Two of three places are taken, so the owner can still add somebody. Sven has only asked, so
    // he is announced but not listed.
    const AllianceDoc asked = Alliance(own, {self, Member("Sven", AllianceMemberStatus::REQUESTED)});
    view.UpdateData(&asked);
    EXPECT_EQ(CountTexts("Add a member"), 1);
    EXPECT_EQ(CountTexts("Who wants to join"), 1);
    EXPECT_EQ(CountTexts("Sven"), 0) << "not yet";

    const Json friendOfOurs = Member("Sven", AllianceMemberStatus::MEMBER);
    // Three of three: the button to add members goes, and with nobody asking so does the hint
    // about requests.
    const AllianceDoc full = Alliance(own, {self, friendOfOurs, Member("Yara", AllianceMemberStatus::MEMBER)});
    view.UpdateData(&full);
    EXPECT_EQ(CountTexts("Sven"), 1);
    EXPECT_EQ(CountTexts("Add a member"), 0);
    EXPECT_EQ(CountTexts("Who wants to join"), 0);

    // Without an owner, and without the player among the members, not even the alliance's name may
    // remain.
    const AllianceDoc nobodys = Alliance("", Json::array({friendOfOurs}));
    view.UpdateData(&nobodys);
    EXPECT_EQ(CountTexts("Owls"), 0);
}

TEST_F(AllianceScreensTest, NothingIsFoundedWithoutCoins) {
    // The test needs a price that a player without coins cannot pay, and that is only known once
    // the configuration is there.
    ASSERT_TRUE(friends.Until([&] { return mira.hub->configManager->gameConfig.alliancePrice > 0; }));
    auto& dialog = mira.hub->dialogManager->ShowFramed<CreateAllianceUI>("Create");
    dialog.allianceName.input->SetText("Night Owls");
    dialog.OnCreateButtonClicked();
    EXPECT_EQ(CountTexts("Not enough coins"), 1);
    // One is the dialog for founding, the other tells of the missing coins.
    EXPECT_EQ(mira.hub->dialogManager->CloseablesCount(), 2) << "what was written is still there";
}

}  // namespace
}  // namespace zandrel
