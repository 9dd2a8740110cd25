/*
 * Tests what quest cards say and where they lead, how the quests screen orders, counts and scrolls
 * them, and what the badge at home shows. The simpler tests build single cards from a model, while
 * the screen tests put quest groups into the MetagameManager and then open the screen on them.
 * QuestProgressDeltas is the state that most of the screen and badge tests turn on: it holds what
 * has moved since the player last looked, and opening the screen uses it up. The last test runs a
 * whole player against a backend, so there the quests come from the account.
 */
#include <gtest/gtest.h>
#include <map>
#include <string>
#include <vector>

#include "EventData.pb.h"
#include "QuestData.pb.h"

#include "../Friends.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/NewTagsManager.h"
#include "client/quests/QuestModule.h"
#include "client/quests/QuestsController.h"
#include "client/seasons/BattlePassController.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/ui/ChoiceButtons.h"
#include "client/ui/UIManager.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

struct QuestTest : ::testing::Test {
    // Builds a new card on each call and looks only at the texts below that card, so cards from
    // earlier calls in the same test cannot answer for it.
    bool Reads(const ::QuestData::QuestData& quest, const QuestUserData& state, std::string_view words) const {
        auto& card = hub.uiManager->Layer(ScreenLayer::PANELS)
                         .Child("Quest")
                         .Add<QuestModule>(QuestModule::Model{&quest, state});
        const auto texts = card.object.FindAllBelow<Text>();
        // The whole text has to match. "Beat 15 opponents" is therefore not found in a card that
        // goes on with "with any ability".
        return std::ranges::any_of(texts, [&](const Text* text) { return text->GetText() == words; });
    }

    TestClient client;
    // Bound to what client owns, so it has to stay declared after it.
    GameManager& hub = *client.hub;
};

/// Somebody in the middle of a season.
struct QuestsScreenTest : QuestTest {
    QuestsScreenTest() {
        constexpr double TEN_DAYS = 10 * 24.0 * 3600;
        // The clock moves before the id is read, because which season is active depends on the
        // time.
        client.clock.Advance(TEN_DAYS);
        season = metagame.GetActiveBattlePassEvent()->id();
    }
    /// Each by its place in its group and how far it is; those of the season belong to everybody, or to the pass.
    void Deal(const char* group, const std::map<int, int>& active, const std::vector<int>& completed) {
        // Only the daily group goes by its bare name. Any other gets the season's id in front, so
        // "Free" with number 2 ends up as the season's id followed by "Free2". The comparison
        // makes a std::string because two char pointers would be compared by address.
        const std::string name = group == std::string("daily") ? group : season + group;
        // Both members are there as empty objects from the start, so a group without finished
        // quests still carries the member for them.
        DataWrapper::Json state{{"activeQuests", DataWrapper::Json::object()},
                                {"completedQuests", DataWrapper::Json::object()}};
        for (const auto& [number, progress] : active)
            state["activeQuests"][name + std::to_string(number)] = {{"progressValue", progress}};
        for (const int number : completed)
            state["completedQuests"][name + std::to_string(number)] = {{"progressValue", 1}};
        metagame.UpdateQuestGroupData(name, DataWrapper(state));
    }
    void SetKeys(int keys) {
        // The doubled braces around the season matter: a list of pairs becomes a JSON object,
        // while a single pair would become an array of two values. The pass counts as paid here.
        metagame.ParseUserEventDatas(
            DataWrapper(DataWrapper::Json{{"events", {{season, {{"keys", keys}, {"paid", true}}}}}}));
    }
    SceneObject& Open() {
        // The push has to come first, since the controller is looked up and dereferenced without a
        // check. Tests call this again after PopUI instead of keeping the old screen.
        hub.lobbyUIManager->PushUI(OverlayState::QUESTS);
        return hub.lobbyUIManager->GetUIController<QuestsController>()->object;
    }
    /// The last figures of their names, as they stand on the screen.
    static std::string Cards(const SceneObject& screen) {
        std::string cards;
        // One character for each card, in the order in which the search finds them. This works as
        // long as the numbers stay below ten; quest 10 would read as "0".
        for (const QuestModule* card : screen.FindAllBelow<QuestModule>())
            cards += card->QuestID().back();
        return cards;
    }

    MetagameManager& metagame = *hub.metagameManager;
    std::string season;
};

TEST_F(QuestTest, ATouchLeadsToTheModeThatItAsksFor) {
    ::QuestData::QuestData quest;
    quest.mutable_goal()->set_goaltype(::QuestData::QUEST_GOAL_TYPE_TOP_HALF_RANK);
    // The quest itself names no mode. The one to play stands in the player's state, which is why
    // every case below passes its own GameMode.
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
        // Two truths are compared: a stage is chosen for DEFENSE and for no other mode. All cases
        // share one hub, so ROYALE_MODE coming after DEFENSE also shows that the stage is cleared
        // again.
        EXPECT_EQ(hub.desiredStageId.empty(), roomMode != NetworkRoomMode::DEFENSE);
    }
    // The first requirement becomes one about teams, and the mode moves to second place.
    quest.mutable_requirements(0)->mutable_questrequirementonteam();
    quest.add_requirements()->mutable_questrequirementgamemode()->set_mode("DEFENSE");
    auto& card = hub.uiManager->Layer(ScreenLayer::PANELS).Child("Quest").Add<QuestModule>(QuestModule::Model{&quest});
    EXPECT_FALSE(card.ChooseWhatItAsksFor()) << "only the first condition leads anywhere";
}

TEST_F(QuestTest, NamesAGuardianOnlyWhenOneIsAskedFor) {
    ::QuestData::QuestData quest;
    quest.mutable_goal()->set_goaltype(::QuestData::QUEST_GOAL_TYPE_ENEMY_COUNT);
    quest.mutable_goal()->set_targetcount(15);
    // A requirement that any guardian fulfils adds no words, so only the goal and its count of 15
    // are left.
    quest.add_requirements()->mutable_questrequirementanyguardian();
    EXPECT_TRUE(Reads(quest, {}, "Beat 15 opponents"));
    quest.mutable_requirements(0)->mutable_questrequirementanyability();
    EXPECT_TRUE(Reads(quest, {}, "Beat 15 opponents with any ability"));
    quest.mutable_requirements(0)->mutable_questrequirementguardian()->set_metaid(MetaID::OBJECT_WIZARD);
    EXPECT_TRUE(Reads(quest, {}, "Beat 15 opponents with Wizard"));
    // The first requirement still asks for the Wizard here. The random one after it takes its
    // guardian from the player's state, and the card names that Archer instead.
    quest.add_requirements()->mutable_questrequirementrandomguardian();
    EXPECT_TRUE(Reads(quest, {.GuardianMetaID = MetaID::OBJECT_ARCHER}, "Beat 15 opponents with Archer"));
    quest.mutable_requirements(0)->mutable_questrequirementonteam();
    EXPECT_TRUE(Reads(quest, {.GuardianMetaID = MetaID::OBJECT_ARCHER}, "Beat 15 opponents with Archer"));
    // Now there are three requirements: the team, the random guardian and the mode. The state is
    // empty, so no guardian is named, and the mode appears after a colon just as the quest spells
    // it.
    quest.add_requirements()->mutable_questrequirementgamemode()->set_mode("Snowballs");
    EXPECT_TRUE(Reads(quest, {}, "Beat 15 opponents: Snowballs")) << "a mode that this client does not know";
}

TEST_F(QuestsScreenTest, NewOnesComeFirstAndFinishedOnesLast) {
    hub.newTagsManager->AddLocalNewTag(season + "Free2");
    Deal("daily", {{1, 0}, {2, 0}}, {0});
    Deal("Free", {{1, 0}, {2, 0}, {3, 0}}, {4});
    // The day's three cards come first as 210, with the finished 0 at their end. The season's
    // follow as 2314: 2 leads because of its new tag, then come 3 and 1, and the finished 4 closes
    // the row.
    EXPECT_EQ(Cards(Open()), "2102314");
    // With three active quests the day's part becomes 321, so the finished 0 is the one that gives
    // way.
    Deal("daily", {{1, 0}, {2, 0}, {3, 0}}, {0});
    EXPECT_EQ(Cards(Open()), "3212314") << "no more than three a day";
}

TEST_F(QuestsScreenTest, OpensWhereThePlayerLookedLastOrWhereSomethingHasMoved) {
    Deal("Free", {{1, 5}}, {});
    Deal("Paid", {{2, 0}}, {});
    // Stands in for a touch on the second choice, which shows the quests of the pass.
    Open().FindBelow<ChoiceButtons>()->Changed.Raise(1);
    hub.lobbyUIManager->PopUI();
    EXPECT_EQ(Cards(Open()), "2");
    hub.lobbyUIManager->PopUI();
    // Progress that was not seen yet outweighs the remembered choice, so the screen opens on the
    // free quests again.
    metagame.QuestProgressDeltas.Set(season + "Free1", 5);
    EXPECT_EQ(Cards(Open()), "1");
}

TEST_F(QuestsScreenTest, EachFinishedQuestIsSeenAndItsKeysAreCounted) {
    SetKeys(100);  // with those of both
    Deal("daily", {{0, 4000}}, {});
    Deal("Free", {{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, 0}, {5, 0}, {6, 2}}, {});
    metagame.UpdateQuests({{"daily0", "4000"}, {season + "Free6", "2"}});
    metagame.QuestProgressDeltas.Set("daily0", 100);
    metagame.QuestProgressDeltas.Set(season + "Free6", 1);
    SceneObject& screen = Open();
    // Keys that the account has, less those still queued to be shown. Of the 100, the daily quest
    // brings 10 and Free6 brings 40, so the count starts at 50, goes to 60 and ends at 100.
    const auto counted = [&] {
        return metagame.GetCurrentProgressionValue(*metagame.GetActiveBattlePassEvent()) -
               metagame.QueuedBattlePassKeys;
    };
    EXPECT_EQ(counted(), 50);
    client.Run(5);
    EXPECT_EQ(counted(), 60);
    // The road has not moved while the daily quest had its turn. It scrolls from 0 to 1 only for
    // Free6, the finished one among seven of the season.
    EXPECT_EQ(screen.FindBelow<ScrollView>()->Position().x, 0);
    client.Run(4);
    EXPECT_EQ(counted(), 100);
    EXPECT_NEAR(screen.FindBelow<ScrollView>()->Position().x, 1, 1e-3) << "it stands beyond the edge";
}

TEST_F(QuestsScreenTest, NoCardIsCutWhenTheWindowGetsAnotherShape) {
    Deal("Free", {{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, 0}, {5, 0}, {6, 0}, {7, 0}, {8, 0}}, {});
    const SceneObject& screen = Open();
    const RectTransform& road = screen.FindBelow<ScrollView>()->object.Rect();
    for (const int width : {1280, 1560, 1800}) {
        client.scene.screen.Resize(width, 720);
        client.Run(0.2);
        // Read again for every width, since the road changes with the window.
        const float end = road.WorldCorners()[2].x;
        for (const QuestModule* card : screen.FindAllBelow<QuestModule>()) {
            const auto corners = card->object.Rect().WorldCorners();
            const float cut = corners[2].x - end;
            // A card passes if it starts beyond the end of the road, or if what sticks out is
            // below a hundredth of what is visible. With 100 units visible, less than 1 may be
            // cut; a negative cut means that it fits entirely.
            EXPECT_TRUE(corners[0].x > end || cut < 0.01F * (end - corners[0].x)) << card->QuestID() << " in " << width;
        }
    }
}

TEST_F(QuestTest, LockedCardsComeLastInTheResultsAndBeforeThemFinishedOnesFirst) {
    ::QuestData::QuestData first;
    ::QuestData::QuestData second;
    first.set_id("a");
    second.set_id("b");
    // In the first two cases the earlier card has the later id, so ordering by id alone would fail
    // them. The third shows that the id decides between equals, and the fourth that it also
    // decides between two locked cards, even if one is finished.
    const struct {
        QuestModule::Model earlier, later;
    } cases[] = {
        {{&second, {}, false}, {&first, {.isCompleted = true}, true}},
        {{&second, {.isCompleted = true}, false}, {&first, {}, false}},
        {{&first, {}, false}, {&second, {}, false}},
        {{&first, {}, true}, {&second, {.isCompleted = true}, true}},
    };
    for (const auto& [earlier, later] : cases) {
        EXPECT_TRUE(QuestModule::CompareQuestModules(earlier, later));
        // The reverse must be false as well, because sorting needs a strict order.
        EXPECT_FALSE(QuestModule::CompareQuestModules(later, earlier));
    }
}

TEST_F(QuestTest, HomeCountsWhatAMatchHasMovedUntilItWasSeen) {
    MetagameManager& metagame = *hub.metagameManager;
    metagame.QuestProgressDeltas.Set("daily0", 3);
    // The test writes the delta directly, so it also raises the event that makes the badge count
    // again.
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
    // Each quest had a delta of 3. Now daily0 is back at 0, which cannot contain a gain of 3,
    // daily1 stands at 3, which can, and daily2 is gone. Only the delta of daily1 survives.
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
    // The player has a clock apart from the one of friends, so both have to be moved.
    player.clock.Advance(TEN_DAYS);
    friends.Run(3);
    LobbyUIManager& lobby = *player.hub->lobbyUIManager;
    const auto badge = [&] { return lobby.GetBadge(OverlayState::QUESTS); };
    EXPECT_EQ(badge(), "7") << "three of the day and four of the season";
    MetagameManager& metagame = *player.hub->metagameManager;
    const auto* ofTheDay = metagame.UserQuestGroupDatas().Find("daily");
    ASSERT_TRUE(ofTheDay);
    // The three daily quests are new and have now moved too. Adding both reasons up would give 10
    // instead of 7.
    for (const auto& [questID, state] : ofTheDay->Quests)
        metagame.QuestProgressDeltas.Set(questID, 1);
    metagame.QuestsChanged.Raise();
    EXPECT_EQ(badge(), "7") << "what is new and moved counts once";

    player.hub->backendService->CallFunction("AdminSetCurrency", {{"gems", 150}});
    friends.Run(1);
    player.hub->trade->shopManager->StartPurchase(BattlePassController::PAID_TRACK_OFFER, false);
    EXPECT_TRUE(friends.Until([&] { return badge() == "11"; }, 10)) << "the purchase has opened four more";

    // Closes whatever is still open after the purchase, so that the PopUI below leaves the quests
    // screen itself.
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
