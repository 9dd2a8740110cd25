/*
 * Wins matches for an account on a real backend service and follows the rewards from the ending
 * screen to the inbox. Each match is booked by the backend first, and the reply is then added to
 * the client's account, so both sides agree on level and rank. From there the tests continue,
 * leave early, cut the connection or repeat the result, and check that each reward is offered
 * until it is taken, and not twice.
 */
#include <gtest/gtest.h>
#include <utility>

#include "client/Friends.h"
#include "client/lobby/MatchRewardsPanel.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "client/rewards/RewardDialogUI.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "protocol/Json.h"
#include "protocol/events/PlayerMatchResult.h"

namespace zandrel {
namespace {

/// Somebody with an account, in the middle of a season.
struct RoundEndRewardsTest : testing::Test {
    RoundEndRewardsTest() {
        Pass(30.0 * 24 * 3600);
        friends.Add(client);
    }
    // The backend and the client have separate clocks. Moving only one would make them disagree
    // about what is due.
    void Pass(double seconds) {
        friends.clock.Advance(seconds);
        client.clock.Advance(seconds);
    }
    void WinMatch() {
        Pass(120);
        hub.gameState = GameState::ENDING_SCREEN;
        PlayerMatchResult result;
        result.characterType = ObjectType::WIZARD;
        result.modeID = NetworkGameMode::ROYALE_MODE;
        result.numPlayers = 10;
        result.displayRank = 1;
        result.rank = 1;
        result.isOffline = true;
        bool isBooked = false;
        hub.backendService->SendPlayerMatchResultForOfflineMatch(ToJson(result), [&](const DataWrapper& reply) {
            const auto booked = reply.GetChildData("lastMatchResult");
            // The booked result replaces the one sent, since it holds what the backend has made of
            // it. Without one isBooked stays false, and the wait below fails the test.
            if (booked) result = FromJson<PlayerMatchResult>(booked->AsJSONString());
            isBooked = booked.has_value();
        });
        ASSERT_TRUE(friends.Until([&] { return isBooked; })) << friends.logger.Text();
        hub.playerMatchResultManager->AddToAccount(result);
        hub.playerMatchResultManager->rewardsPMRForLastMatch = result;
    }
    // Asks the backend rather than the client's memory, and also feeds the reply into the metagame
    // manager. CountUnclaimedRewardItems in a later test relies on that.
    std::size_t NumWaitingRewards() {
        std::size_t number = 0;
        bool isRead = false;
        hub.backendService->CallFunction("LoadUserRewardsInbox", {}, [&](const DataWrapper& reply) {
            number = reply.GetChildDataList("rewardInbox").size();
            hub.metagameManager->ParseRewardsInbox(reply);
            isRead = true;
        });
        EXPECT_TRUE(friends.Until([&] { return isRead; }));
        return number;
    }

    /// From the result to what it has brought.
    void GoOn() const {
        for (const Text* text : hub.uiManager->object.FindAllBelow<Text>(SceneObject::Finding::ACTIVE)) {
            if (text->GetText() == "Continue") text->object.FindInParents<Button>()->Click();
        }
    }

    // The order matters: the hub is taken from the client, and the constructor needs all three.
    Friends friends;
    TestClient client;
    GameManager& hub = *client.hub;
};

TEST_F(RoundEndRewardsTest, ANewLevelAndANewRankAreBothTakenWhereTheyAreTold) {
    // A failed assertion leaves only WinMatch, not the test. Without HasFailure the loop would go
    // on forever once matches are no longer booked.
    while (hub.metagameManager->GetMetaLevel() < 2 && !HasFailure())
        WinMatch();
    hub.uiManager->ChangeUIState(UIState::ENDING_SCREEN);
    friends.Run(1);
    ASSERT_GE(NumWaitingRewards(), 2U);
    GoOn();
    // Each poll loads the inbox again, so zero means that the backend itself has nothing left to
    // give.
    EXPECT_TRUE(friends.Until([&] { return NumWaitingRewards() == 0; }, 20));
}

TEST_F(RoundEndRewardsTest, WhoeverLeavesBeforeIsToldAtHome) {
    while (hub.metagameManager->GetMetaLevel() < 2 && !HasFailure())
        WinMatch();
    hub.uiManager->ChangeUIState(UIState::ENDING_SCREEN);
    friends.Run(1);
    // Continue has not been pressed, so the news of the new rank still waits and must appear in
    // the lobby.
    hub.uiManager->ChangeUIState(UIState::LOBBY);
    const auto isTold = [this] { return hub.dialogManager->object.FindBelow<RankUpDialogContent>() != nullptr; };
    EXPECT_TRUE(friends.Until(isTold, 10));
}

TEST_F(RoundEndRewardsTest, WhoeverLeavesMeanwhileGetsTheRestAtHomeAndNoKeyTwice) {
    WinMatch();
    hub.uiManager->ChangeUIState(UIState::ENDING_SCREEN);
    GoOn();
    friends.Run(3);  // experience grows, and keys come later
    ASSERT_GT(hub.metagameManager->QueuedBattlePassKeys, 0);
    hub.uiManager->ChangeUIState(UIState::LOBBY);
    // The wait is expected to run out: the queue must stay empty for its whole length, since keys
    // queued again at home would be given twice.
    EXPECT_FALSE(friends.Until([this] { return hub.metagameManager->QueuedBattlePassKeys != 0; }, 8));
}

TEST_F(RoundEndRewardsTest, WhatCouldNotBeTakenIsOfferedAgain) {
    while (NumWaitingRewards() == 0 && !HasFailure())
        WinMatch();
    const int offered = hub.metagameManager->CountUnclaimedRewardItems();
    // Nothing is expected to answer at this address, so claims fail while the client keeps
    // running. The exchange keeps the real one, which is put back below.
    const std::string functions = std::exchange(client.services.addresses.functions, "http://localhost:1");
    hub.uiManager->ChangeUIState(UIState::ENDING_SCREEN);
    GoOn();
    friends.Run(2);
    EXPECT_TRUE(client.logger.Contains("ClaimInboxItem"));
    // A failed claim must not use the rewards up. Once the address works again they are claimed
    // without another click.
    EXPECT_EQ(hub.metagameManager->CountUnclaimedRewardItems(), offered);
    client.services.addresses.functions = functions;
    EXPECT_TRUE(friends.Until([&] { return NumWaitingRewards() == 0; }, 20));
}

TEST_F(RoundEndRewardsTest, TheyAreShownOnceForEachMatch) {
    WinMatch();
    hub.uiManager->ChangeUIState(UIState::ENDING_SCREEN);
    int timesShown = 0;
    // Added before continuing, so that the first showing is counted too.
    hub.uiManager->object.FindBelow<MatchRewardsPanel>(SceneObject::Finding::ALL)->Shown.Add([&] { ++timesShown; });
    GoOn();
    EXPECT_TRUE(friends.Until([&] { return timesShown == 1; }, 30));
    // The same result arrives a second time, as a late reply might bring it. The run afterwards
    // leaves time for a second showing, which must not come.
    hub.playerMatchResultManager->PMRReceivedEvent.Raise(*hub.playerMatchResultManager->rewardsPMRForLastMatch);
    friends.Run(12);
    EXPECT_EQ(timesShown, 1);
}

}  // namespace
}  // namespace zandrel
