#include <gtest/gtest.h>

#include "QuestData.pb.h"

#include "../Friends.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/quests/QuestModule.h"
#include "client/seasons/BattlePassController.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/ui/UIManager.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

struct QuestTest : ::testing::Test {
    TestClient client;
    GameManager& hub = *client.hub;
};

TEST_F(QuestTest, ATouchLeadsToTheModeThatItAsksFor) {
    ::QuestData::QuestData quest;
    quest.mutable_goal()->set_goaltype(::QuestData::QUEST_GOAL_TYPE_TOP_HALF_RANK);
    quest.add_requirements()->mutable_questrequirementrandomgamemode();
    const struct {
        const char* mode;
        NetworkRoomMode roomMode;
        int teamSize;
    } cases[] = {
        {"HOLD_THE_GOLD", NetworkRoomMode::HOLD_THE_GOLD, 1},
        {"RED_VS_BLUE_MODE", NetworkRoomMode::RVB, 5},
        {"DEFENSE", NetworkRoomMode::DEFENSE, ModeInformation::EVERYBODY},
        {"ROYALE_MODE", NetworkRoomMode::ROYALE_MODE, 1},
    };
    for (const auto& [mode, roomMode, teamSize] : cases) {
        SCOPED_TRACE(mode);
        auto& card = hub.uiManager->Layer(ScreenLayer::PANELS)
                         .Child("Quest")
                         .Add<QuestModule>(QuestModule::Model{&quest, {.GameMode = mode}});
        EXPECT_TRUE(card.ChooseWhatItAsksFor());
        EXPECT_EQ(hub.desiredRoomMode, roomMode);
        EXPECT_EQ(hub.teamSize, teamSize);
        EXPECT_EQ(hub.desiredStageId.empty(), roomMode != NetworkRoomMode::DEFENSE);
    }
}

TEST_F(QuestTest, NamesAGuardianOnlyWhenOneIsAskedFor) {
    ::QuestData::QuestData quest;
    quest.mutable_goal()->set_goaltype(::QuestData::QUEST_GOAL_TYPE_ENEMY_COUNT);
    quest.mutable_goal()->set_targetcount(15);
    quest.add_requirements()->mutable_questrequirementanyguardian();
    const auto reads = [&](std::string_view words) {
        auto& card =
            hub.uiManager->Layer(ScreenLayer::PANELS).Child("Quest").Add<QuestModule>(QuestModule::Model{&quest, {}});
        const auto texts = card.object.FindAllBelow<Text>();
        return std::ranges::any_of(texts, [&](const Text* text) { return text->GetText() == words; });
    };
    EXPECT_TRUE(reads("Beat 15 players"));
    quest.mutable_requirements(0)->mutable_questrequirementguardian()->set_metaid(MetaID::OBJECT_WIZARD);
    EXPECT_TRUE(reads("Beat 15 players with Wizard"));
}

TEST_F(QuestTest, HomeCountsWhatAMatchHasMovedUntilItWasSeen) {
    MetagameManager& metagame = *hub.metagameManager;
    metagame.QuestProgressDeltas.Set("daily0", 3);
    metagame.QuestsChanged.Raise();
    EXPECT_EQ(hub.lobbyUIManager->GetBadge(OverlayState::QUESTS), "1");
    hub.lobbyUIManager->PushUI(OverlayState::QUESTS);
    client.Run(5);
    hub.lobbyUIManager->PopUI();
    EXPECT_EQ(hub.lobbyUIManager->GetBadge(OverlayState::QUESTS), "");
}

TEST_F(QuestTest, WhatWasMovedInQuestsOfTheDayBeforeIsForgotten) {
    MetagameManager& metagame = *hub.metagameManager;
    for (const char* quest : {"daily0", "daily1", "daily2"})
        metagame.QuestProgressDeltas.Set(quest, 3);
    const auto newDay = DataWrapper::Json::parse(R"({"questGroups": {"daily": {"activeQuests": {
        "daily0": {"progressValue": 0}, "daily1": {"progressValue": 3}}}}})");
    metagame.ParseUserQuestDatas(DataWrapper(newDay));
    ASSERT_EQ(metagame.QuestProgressDeltas.Size(), 1u);
    EXPECT_TRUE(metagame.QuestProgressDeltas.Contains("daily1"));
}

TEST(NewQuestsTest, HomeCountsThoseThatThePlayerCanDoAndHasNotSeen) {
    constexpr double TEN_DAYS = 10 * 24.0 * 3600;
    Friends friends;
    friends.clock.Advance(TEN_DAYS);  // into the first season
    Friends::Friend player(friends);
    player.clock.Advance(TEN_DAYS);
    friends.Run(3);
    LobbyUIManager& lobby = *player.hub->lobbyUIManager;
    const auto badge = [&] { return lobby.GetBadge(OverlayState::QUESTS); };
    EXPECT_EQ(badge(), "7") << "three of the day and four of the season";

    player.hub->backendService->CallFunction("AdminSetCurrency", {{"gems", 150}});
    friends.Run(1);
    player.hub->trade->shopManager->StartPurchase(BattlePassController::PAID_TRACK_OFFER, false);
    EXPECT_TRUE(friends.Until([&] { return badge() == "11"; }, 10)) << "the purchase has opened four more";

    lobby.PopAllUI();
    lobby.PushUI(OverlayState::QUESTS);
    friends.Run(1);
    lobby.PopUI();
    EXPECT_EQ(badge(), "");
    friends.Run(1);
    player.Account(friends);
    EXPECT_EQ(badge(), "") << "the account knows that they were seen";
}

}  // namespace
}  // namespace zandrel
