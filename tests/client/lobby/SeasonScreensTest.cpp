/*
 * Checks the season screens of the lobby and the MetagameManager rules behind them: which step or
 * prize is due, which season counts and what the player reads. Accounts arrive as JSON through the
 * same parsing methods that take real replies, while prizes and seasons come from the
 * configuration. A screen test sets this state first, then pushes the overlay, runs some frames
 * and reads the text. The clock decides which season is running, so tests that need a season
 * advance it before they ask for one.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <memory>
#include <utility>

#include "Configuration.pb.h"
#include "EventData.pb.h"

#include "accounts/DataWrapper.h"
#include "client/hud/HudTest.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/seasons/BuyBattlePassDialogContent.h"
#include "client/seasons/RankingsUI_NEW.h"
#include "client/startup/ClientConfigManager.h"
#include "client/ui/DialogManager.h"
#include "engine/ui/Image.h"
#include "rules/configuration/ConfigurationManager.h"

namespace zandrel {
namespace {

struct SeasonScreensTest : HudTest {
    // The screens under test are overlays that are opened on top of the lobby.
    SeasonScreensTest() { hub->uiManager->ChangeUIState(UIState::LOBBY); }
    // Advance counts in seconds: 10 days are 864,000. No frame runs here; the new time shows in
    // whatever asks for it next.
    void PassDays(int days) { clock.Advance(days * 24.0 * 3600); }

    MetagameManager& metagame = *hub->metagameManager;
};

TEST_F(SeasonScreensTest, TheLastStepOfTheMedalRoadComesAgainAfterEachFurtherStretch) {
    // Without claims, 3700 medals are 100 short of the step at 3800. The second account has
    // claimed that last step twice, at 3800 and 4100, so it comes again at 4400, which is 250 more
    // than 4150. The claim's key is the step's id and the number of its track.
    const struct {
        const char* account;
        const char* goal;
    } cases[] = {
        {R"({"totalMedals": 3700, "maxTotalMedals": 3700, "events": {"medalRoad": {}}})", "100 more medals: "},
        {R"({"totalMedals": 4150, "maxTotalMedals": 4150, "events": {"medalRoad": {"claimed": {"3800,0": 2}}}})",
         "250 more medals: "},
    };
    for (const auto& [account, goal] : cases) {
        hub->metagameManager->OnAccountDetailsReceived(DataWrapper(DataWrapper::Json::parse(account)));
        hub->lobbyUIManager->PushUI(OverlayState::MEDAL_ROAD);
        Run(0.1);
        EXPECT_TRUE(SeesPart(goal)) << goal;
        // Closed again so that the next account meets a newly opened screen.
        hub->lobbyUIManager->PopUI();
    }
}

TEST_F(SeasonScreensTest, AStepOfTheMedalRoadWaitsThoughMedalsWereLostMeanwhile) {
    hub->metagameManager->OnAccountDetailsReceived(DataWrapper(
        DataWrapper::Json::parse(R"({"totalMedals": 0, "maxTotalMedals": 3700, "events": {"medalRoad": {}}})")));
    // Steps go by the highest number of medals ever held, here 3700, and none is claimed yet.
    // Counted by the present 0, hardly any would be waiting.
    EXPECT_GT(hub->metagameManager->GetClaimableCount(MetagameManager::MEDAL_ROAD), 10);
}

TEST_F(SeasonScreensTest, TheMedalRoadShowsWhereOneIsNowAndWhatOneHasReached) {
    hub->metagameManager->OnAccountDetailsReceived(DataWrapper(
        DataWrapper::Json::parse(R"({"totalMedals": 120, "maxTotalMedals": 3700, "events": {"medalRoad": {}}})")));
    hub->lobbyUIManager->PushUI(OverlayState::MEDAL_ROAD);
    Run(0.1);
    EXPECT_TRUE(Sees("120"));
    // The next step is chosen by the maximum of 3700, so it is the one at 3800, but the distance
    // is measured from the present 120: 3800 - 120 = 3680.
    EXPECT_TRUE(SeesPart("3,680 more medals: ")) << "from where one is to what is still to be reached";
}

TEST_F(SeasonScreensTest, WhoseClockIsTooEarlyForAnySeasonIsToldSo) {
    // The clock has not been advanced, and its starting day lies before the first season.
    hub->lobbyUIManager->Open(OverlayState::BATTLE_PASS);
    Run(0.1);
    EXPECT_TRUE(SeesPart("This device says that it is 1/1/2026"));
}

TEST_F(SeasonScreensTest, OfTwoSeasonsThatRunAtOnceTheFirstCounts) {
    // The configuration is handed out const; the cast lets the test add seasons to the one that
    // the client is using.
    auto& events =
        *const_cast<::Configuration::Configuration&>(hub->sharedGameManager->configurationManager->Configuration())
             .mutable_eventdatas();
    // Taken before the loop because each Add makes the list longer; asking for the size each time
    // would never end. Each copy keeps the dates of its original, so every season gets a twin that
    // runs at the same time and stands later in the list.
    const int numEvents = events.size();
    for (int index = 0; index < numEvents; ++index) {
        auto& copy = *events.Add();
        copy = events[index];
        copy.set_id("another");
    }
    PassDays(10);
    EXPECT_NE(metagame.GetActiveBattlePassEvent()->id(), "another");
}

TEST_F(SeasonScreensTest, TheLastSeasonWaitsForWhoeverTookPartInIt) {
    // Far enough for one season to be over and another to be running, since both are asked for
    // below.
    PassDays(60);
    const std::string last = metagame.GetPreviousBattlePassEvent()->id();
    const std::string now = metagame.GetActiveBattlePassEvent()->id();
    // Any trace of taking part is enough: keys, a paid pass or an unlocked tier. An entry with 0
    // keys is none.
    const struct {
        DataWrapper::Json state;
        bool waits;
    } cases[] = {
        {{{"keys", 0}}, false},  // they came later
        {{{"keys", 5}}, true},
        {{{"paid", true}}, true},
        {{{"unlockedTiers", {{"20", 1}}}}, true},
    };
    for (const auto& [state, waits] : cases) {
        SCOPED_TRACE(state.dump());
        // Replaces the state of both seasons in each case, with nothing done in the running one,
        // so the outcome depends on the last season alone.
        metagame.ParseUserEventDatas(
            DataWrapper(DataWrapper::Json{{"events", {{last, state}, {now, DataWrapper::Json::object()}}}}));
        hub->lobbyUIManager->PushUI(OverlayState::BATTLE_PASS);
        Run(0.1);
        EXPECT_EQ(Sees("Last season"), waits);
        hub->lobbyUIManager->PopUI();
    }
}

TEST_F(SeasonScreensTest, ASeasonHasABannerWhereAHostHasOne) {
    PassDays(10);
    auto banner = std::make_shared<Sprite>();
    // The banner is provided before the screen opens, under the address at which the screen will
    // look for it.
    content.Provide<Sprite>(metagame.GetActiveBattlePassEvent()->battlepassdisplay().bannerimageaddress(), banner);
    hub->lobbyUIManager->PushUI(OverlayState::BATTLE_PASS);
    Run(0.2);
    const auto images = hub->uiManager->object.FindAllBelow<Image>();
    // Compares pointers, so it counts images that show this very sprite and not one that looks
    // like it.
    EXPECT_EQ(std::ranges::count(images, banner, &Image::sprite), 1);
}

TEST_F(SeasonScreensTest, OtherQuestionsGoOnWhenASeasonIsNotAdvertised) {
    PassDays(10);
    ::EventData::EventData season = *metagame.GetActiveBattlePassEvent();
    // Works on a copy, so the season in the configuration keeps its dialog.
    season.mutable_battlepassdisplay()->clear_marketingdialogaddress();
    bool goesOn = false;
    // The continuation has to be called before the function returns, as no frame runs afterwards.
    // Without that call, whatever is queued behind the advertisement would never be asked.
    ShowBattlePassMarketingDialog(*hub, season, "", [&goesOn] { goesOn = true; });
    EXPECT_TRUE(goesOn);
    EXPECT_FALSE(hub->dialogManager->IsDialogShowing());
}

TEST_F(SeasonScreensTest, PrizesBelongToPlacesAmongAllInTheSeasonThatRuns) {
    DrovanGameConfig& config = hub->configManager->gameConfig;
    config.currentRankingPeriod = "3";
    // Each key is the last place of its tier: 1 alone, then 2 to 10, then 11 to 100. Place 2 finds
    // no entry of its own and gets the 40 gems of key 10.
    config.prizeTable = {{1, {{"gems", 60}}}, {10, {{"gems", 40}}}, {100, {{"gems", 20}}}};
    // The first place behind the table, 101, wins nothing but still counts as the top of a tier;
    // 102 does not.
    const struct {
        int rank;
        int gems;
        bool isFirstWithIt;
    } cases[] = {{1, 60, true}, {2, 40, true}, {10, 40, false}, {11, 20, true}, {101, 0, true}, {102, 0, false}};
    for (const auto& [rank, gems, isFirst] : cases) {
        SCOPED_TRACE(rank);
        const auto* prize = metagame.CalcRewardForRank(ObjectType::UNINITIALIZED, "3", rank);
        EXPECT_EQ(prize ? prize->at("gems") : 0, gems);
        EXPECT_EQ(metagame.IsRankTopInRewardTier(ObjectType::UNINITIALIZED, "3", rank), isFirst);
    }
    // The table holds for the ranking of all guardians together in the running period "3". A
    // single guardian or another period has no prize, not even for place 1.
    for (const auto& [guardian, period] : {std::pair(ObjectType::WIZARD, "3"), {ObjectType::UNINITIALIZED, "2"}}) {
        EXPECT_FALSE(metagame.CalcRewardForRank(guardian, period, 1));
        EXPECT_FALSE(metagame.IsRankTopInRewardTier(guardian, period, 1));
    }
}

TEST_F(SeasonScreensTest, PlacesWithoutAPrizeStandUnderNone) {
    // Gives the headings "1" and "2 – 3"; the places from 4 on have no prize and stand together
    // under "4+".
    hub->configManager->gameConfig.prizeTable = {{1, {{"gems", 60}}}, {3, {{"gems", 40}}}};
    hub->lobbyUIManager->PushUI(OverlayState::RANKINGS);
    Run(0.5);
    // The board's own request has to be over before data is handed in, or its failure could
    // replace them.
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
