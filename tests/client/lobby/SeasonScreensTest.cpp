#include <gtest/gtest.h>

#include "accounts/DataWrapper.h"
#include "client/hud/HudTest.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/seasons/RankingsUI_NEW.h"
#include "client/startup/ClientConfigManager.h"

namespace zandrel {
namespace {

struct SeasonScreensTest : HudTest {
    SeasonScreensTest() { hub->uiManager->ChangeUIState(UIState::LOBBY); }
};

TEST_F(SeasonScreensTest, TheLastStepOfTheMedalRoadComesAgainAfterEachFurtherStretch) {
    const struct {
        const char* account;
        const char* goal;
    } cases[] = {
        {R"({"maxTotalMedals": 3700, "events": {"medalRoad": {}}})", "100 medals to: "},
        {R"({"maxTotalMedals": 4150, "events": {"medalRoad": {"claimed": {"3800,0": 2}}}})", "250 medals to: "},
    };
    for (const auto& [account, goal] : cases) {
        hub->metagameManager->OnAccountDetailsReceived(DataWrapper(DataWrapper::Json::parse(account)));
        hub->lobbyUIManager->PushUI(OverlayState::MEDAL_ROAD);
        Run(0.1);
        EXPECT_TRUE(SeesPart(goal)) << goal;
        hub->lobbyUIManager->PopUI();
    }
}

TEST_F(SeasonScreensTest, AStepOfTheMedalRoadWaitsThoughMedalsWereLostMeanwhile) {
    hub->metagameManager->OnAccountDetailsReceived(DataWrapper(
        DataWrapper::Json::parse(R"({"totalMedals": 0, "maxTotalMedals": 3700, "events": {"medalRoad": {}}})")));
    EXPECT_GT(hub->metagameManager->GetClaimableCount(MetagameManager::MEDAL_ROAD), 10);
}

TEST_F(SeasonScreensTest, TheMedalRoadShowsWhereOneIsNowAndWhatOneHasReached) {
    hub->metagameManager->OnAccountDetailsReceived(DataWrapper(
        DataWrapper::Json::parse(R"({"totalMedals": 120, "maxTotalMedals": 3700, "events": {"medalRoad": {}}})")));
    hub->lobbyUIManager->PushUI(OverlayState::MEDAL_ROAD);
    Run(0.1);
    EXPECT_TRUE(Sees("120"));
    EXPECT_TRUE(SeesPart("100 medals to: ")) << "to what is still to be reached";
}

TEST_F(SeasonScreensTest, WhoseClockIsTooEarlyForAnySeasonIsToldSo) {
    hub->lobbyUIManager->Open(OverlayState::BATTLE_PASS);
    Run(0.1);
    EXPECT_TRUE(SeesPart("This device says that it is 1/1/2026"));
}

TEST_F(SeasonScreensTest, PlacesWithoutAPrizeStandUnderNone) {
    hub->configManager->gameConfig.prizeTable = {{1, {{"gems", 60}}}, {3, {{"gems", 40}}}};
    hub->lobbyUIManager->PushUI(OverlayState::RANKINGS);
    Run(0.5);
    EXPECT_TRUE(Sees("The rankings could not be fetched."));
    auto& board = *hub->uiManager->object.FindBelow<RankingsUI_NEW>();
    RankingData data;
    for (int rank = 1; rank <= 5; ++rank)
        data.top.push_back({.userName = rank == 1 ? "" : "Mira", .medals = 100 - rank, .rank = rank});
    data.us = RankingData::Entry{.userName = "Sven", .percentile = 100, .isUs = true};
    board.OnRankingDataArrived(data);
    Run(0.1);
    for (const char* heading : {"1", "2 – 3", "4+"})
        EXPECT_TRUE(Sees(heading)) << heading;
    EXPECT_TRUE(Sees("<anon>"));
    EXPECT_FALSE(Sees("100%")) << "who has no medals has no place";
}

}  // namespace
}  // namespace zandrel
