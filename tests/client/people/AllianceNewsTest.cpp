/*
 * Lets two clients live through founding, joining, inviting and leaving an alliance, and checks
 * which news each of them reads in a dialog. The fixture names both players, pays Mira and has her
 * found the alliance, so a test starts with her as owner and Sven outside. Calls go through each
 * player's AllianceManager, and their effects show only while the shared friends object runs. That
 * is why steps wait with Until or Run, and why dialogs are closed before new words are expected.
 */
#include <gtest/gtest.h>

#include "client/Friends.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

using AllianceType::ALLIANCE;

/// Mira leads an alliance, and Sven is at home.
struct AllianceNewsTest : testing::Test {
    AllianceNewsTest() {
        for (const auto& [player, name] : {std::pair(&mira, "Mira"), std::pair(&sven, "Sven")})
            player->hub->backendService->SetUserName(name, {});
        mira.hub->backendService->CallFunction("AdminSetCurrency", {{"coins", 5000}}, {});
        // Both calls above only start something. The coins must have reached Mira's client before
        // she founds the alliance with them.
        EXPECT_TRUE(friends.Until([&] {
            return mira.hub->metagameManager->GetCurrencyBalance(MetaID::COINS) == 5000 &&
                   !sven.hub->backendService->GetUserName().empty();
        }));
        Alliances(mira).AllianceCreate(ALLIANCE, "Owls", "");
        EXPECT_TRUE(friends.Until([&] { return Alliances(mira).IsMemberOfAlliance(ALLIANCE); }));
        friends.Run(1);
        CloseDialogs(sven);
    }
    static AllianceManager& Alliances(const TestClient& player) { return *player.hub->people->allianceManager; }
    static void CloseDialogs(const TestClient& player) {
        // Clicks what is open at this moment, so callers run for a second first to let late
        // dialogs come up. Dialogs without an active "OK" stay.
        player.hub->dialogManager->object.ForEachBelow<BasicButton>(SceneObject::Finding::ACTIVE,
                                                                    [](BasicButton& answer) {
                                                                        if (answer.label.GetText() == "OK")
                                                                            answer.button.Click();
                                                                    });
    }
    // The whole text has to match. A check that expects false waits out the full limit of 10.
    bool Reads(const TestClient& player, std::string_view words) {
        return friends.Until(
            [&] {
                bool isRead = false;
                // With |= a hit survives the texts visited after it.
                player.hub->dialogManager->object.ForEachBelow<Text>(
                    SceneObject::Finding::ACTIVE, [&](const Text& text) { isRead |= text.GetText() == words; });
                return isRead;
            },
            10);
    }
    void Admit() {
        const std::string owls = Alliances(mira).GetAllianceDoc(ALLIANCE)->allianceId;
        Alliances(sven).RequestAllianceMembership(owls, "Owls", ALLIANCE);
        ASSERT_TRUE(friends.Until([&] { return Alliances(mira).CountWaiting(ALLIANCE) == 1; }));
        friends.Run(1);
        // Takes away what the request itself brought up, so that later words stem from Mira's
        // decision.
        CloseDialogs(sven);
        Alliances(mira).AcceptAllianceMembershipRequest(ALLIANCE, sven.hub->backendService->GetPlayerID(), "Sven");
    }

    // Must stay above the two players, who are built with it and destroyed before it.
    Friends friends;
    Friends::Friend mira{friends};
    Friends::Friend sven{friends};
};

TEST_F(AllianceNewsTest, OthersDecisionsAreToldAtHome) {
    EXPECT_FALSE(Reads(mira, "Owls has let you in.")) << "it was her own doing";
    Admit();
    EXPECT_TRUE(Reads(sven, "Owls has let you in."));
    CloseDialogs(sven);
    CloseDialogs(mira);
    // Sven is the only one left now, so the decision about new members falls to him.
    Alliances(mira).AllianceQuitWithoutConfirmation(ALLIANCE);
    EXPECT_TRUE(Reads(sven, "You decide who joins Owls."));
    EXPECT_FALSE(Reads(mira, "You do not belong to Owls any more."));
}

TEST_F(AllianceNewsTest, WhoeverIsInvitedAndAsksIsAMemberAndReadsSo) {
    int answers = 0;
    Alliances(mira).AllianceInvite(ALLIANCE, "Sven", [&](const DataWrapper&) { ++answers; });
    // The invitation must be settled first; otherwise Sven's request could overtake it and merely
    // wait for an answer.
    ASSERT_TRUE(friends.Until([&] { return answers == 1; }));
    Alliances(sven).RequestAllianceMembership(Alliances(mira).GetAllianceDoc(ALLIANCE)->allianceId, "Owls", ALLIANCE);
    EXPECT_TRUE(Reads(sven, "You are a member now."));
}

TEST_F(AllianceNewsTest, WhatIsOverdueChangesNothing) {
    Admit();
    ASSERT_TRUE(friends.Until([&] { return Alliances(sven).IsMemberOfAlliance(ALLIANCE); }));
    const DrovanBackendService::Json removal{{"changeStatus", 2}, {"allianceType", 2}, {"edition", 1}};
    // Raised on Sven's client alone and checked without running anything, so only the handler's
    // own work is seen. Edition 1 has to count as older than the news of his admission.
    sven.hub->backendService->MessageReceived.Raise("AllianceUpdateMemberInformationMessage", DataWrapper(removal));
    EXPECT_TRUE(Alliances(sven).IsMemberOfAlliance(ALLIANCE)) << "what is newer was heard before";
    // Carries a document but no changeStatus, and must not replace the one he has.
    const DrovanBackendService::Json unclear{{"allianceType", 2}, {"allianceDoc", {{"allianceId", "another"}}}};
    sven.hub->backendService->MessageReceived.Raise("AllianceUpdateMemberInformationMessage", DataWrapper(unclear));
    EXPECT_NE(Alliances(sven).GetAllianceDoc(ALLIANCE)->allianceId, "another") << "nobody said what has changed";
}

}  // namespace
}  // namespace zandrel
