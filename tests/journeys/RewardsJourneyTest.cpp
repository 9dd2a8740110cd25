/*
 * Walks through what a player gets outside of matches: chests, season rewards, quests, the shop,
 * keys and rankings. RewardsJourney feeds made-up chests straight to the lobby, while
 * SeasonJourney adds a backend through friends and puts both clocks into the middle of a season.
 * The tests set up a state on the client's managers or at the backend, open a panel or wait at
 * home, click by the words they see, and check what is left. In SeasonJourney the waits go through
 * friends rather than through Run.
 */
#include <algorithm>
#include <map>
#include <string>

#include "Journey.h"
#include "accounts/DataWrapper.h"
#include "accounts/DrovanBackendService.h"
#include "accounts/ServerResponseHandler.h"
#include "client/Friends.h"
#include "client/app/TimeManager.h"
#include "client/collection/GuardianListUI.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "client/quests/QuestsButton.h"
#include "client/rewards/OpenChestModel.h"
#include "client/seasons/NodeBehavior.h"
#include "client/seasons/RankingsUI_NEW.h"
#include "client/shop/LevelBundles.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "engine/ui/Button.h"
#include "protocol/events/PlayerMatchResult.h"

namespace zandrel {
namespace {

struct RewardsJourney : Journey {
    void OpenChests(const char* shape) {
        // Puts the shape behind the name of each picture, as in "chest-closed-phone", so that a
        // second run does not use the names of the first.
        const auto name = [shape](const char* station) { return std::string(station) + shape; };
        // Two chests: the first with four contents, the last of which has nothing unspent, the
        // second with a single one. That is why Open is clicked twice below before the summary
        // comes.
        auto model = std::make_shared<OpenChestModel>(DataWrapper(DataWrapper::Json::parse(R"({"chestsContents": [
            {"chestType": 35, "tags": [], "chestContents": [
                {"metaID": 1, "spent": 0, "unspent": 150}, {"metaID": 85, "spent": 0, "unspent": 22},
                {"metaID": 17, "spent": 0, "unspent": 8}, {"metaID": 60, "spent": 0, "unspent": 0}]},
            {"chestType": 33, "tags": [], "chestContents": [{"metaID": 1, "spent": 0, "unspent": 25}]}]})")));
        client.hub->lobbyUIManager->PushUI(OverlayState::OPEN_CHEST, model);
        Run(0.6);
        TakePicture(name("chest-closed"));
        Click("Open");
        Run(2.3);
        TakePicture(name("chest-coins"));
        Run(4);
        TakePicture(name("chest-coins-there"));
        Click("Next");
        Run(2.5);
        TakePicture(name("chest-points"));
        // Cuts short what is still being shown of the first chest, so that Next can lead on to the
        // second.
        Click("Skip");
        Run(1);
        Click("Next");
        Run(1);
        Click("Open");
        Run(5);
        Click("Next");
        Run(3);
        TakePicture(name("chest-summary"));
        Click("Done");
        Run(0.5);
        // Done has to lead all the way home, where Play is. The second call of OpenChests starts
        // from there too.
        EXPECT_TRUE(Sees("Play"));
    }
};

TEST_F(RewardsJourney, ChestsShowAllThatIsInThem) {
    Run(1);
    OpenChests("");
    SetScreen(844, 390);
    Run(0.5);
    OpenChests("-phone");
}

/// Somebody new, at a backend of their own.
struct SeasonJourney : Journey {
    SeasonJourney() {
        // Thirty days in seconds, 2,592,000.
        constexpr double TO_THE_MIDDLE_OF_A_SEASON = 30.0 * 24 * 3600;
        // Both clocks move by the same amount, so that client and backend agree on the time, and
        // they do so before the client is added, so that it joins in the middle of a season.
        friends.clock.Advance(TO_THE_MIDDLE_OF_A_SEASON);
        client.clock.Advance(TO_THE_MIDDLE_OF_A_SEASON);
        friends.Add(client);
    }

    void TakePictures(const std::string& name) { TakeBothPictures(name, friends); }
    void AwaitWords(const char* words) {
        ASSERT_TRUE(friends.Until([&] { return Sees(words); })) << words;
        // The words can be seen before their panel has come to rest; pictures and clicks follow
        // after this.
        friends.Run(0.6);
    }
    /// A busy machine may need a while for the answer.
    void Call(const char* function, const DrovanBackendService::Json& data) {
        // The callback writes to this local, so the wait for it has to stay within this function.
        bool isDone = false;
        client.hub->backendService->CallFunction(function, data, [&isDone](const DataWrapper&) { isDone = true; });
        ASSERT_TRUE(friends.Until([&isDone] { return isDone; })) << function;
    }

    Friends friends;
};

TEST_F(SeasonJourney, TheFirstRewardsOfSeasonAndMedalRoadCanBeTaken) {
    client.hub->lobbyUIManager->PushUI(OverlayState::BATTLE_PASS);
    friends.Run(1);
    TakePictures("season");
    Click("Get the pass");
    friends.Run(0.5);
    TakePictures("season-advertised");
    // Leaves the advertised pass unbought, so what is taken next is a reward that comes without
    // it.
    Press(Key::ESCAPE);
    friends.Run(0.5);
    Click("Take");
    AwaitWords("Open");
    Click("Open");
    friends.Run(2);
    Click("Skip");
    friends.Run(1);
    Click("Next");
    friends.Run(1);
    Click("Done");
    friends.Run(1);
    TakePicture("season-after-claim");
    // The one reward within reach is taken, so no other Take may be left. The medal road below is
    // checked in the same way.
    EXPECT_FALSE(Sees("Take"));

    client.hub->lobbyUIManager->PopUI();
    client.hub->lobbyUIManager->PushUI(OverlayState::MEDAL_ROAD);
    friends.Run(1);
    TakePictures("medal-road");
    // Read before the click, as the check below is about the 50 coins that this reward adds,
    // whatever the balance was.
    const int coins = client.hub->metagameManager->GetCurrencyBalance(MetaID::COINS);
    Click("Take");
    friends.Run(2);
    TakePicture("medal-road-coins-fly");
    EXPECT_EQ(client.hub->metagameManager->GetCurrencyBalance(MetaID::COINS), coins + 50);
    EXPECT_FALSE(Sees("Take"));
    client.hub->lobbyUIManager->PopUI();
    // Just long enough for the panel to go, while coins could still be on their way. Their parent
    // has to be gone with it.
    friends.Run(0.1);
    EXPECT_FALSE(client.hub->uiManager->object.FindChild("Doobers")) << "coins fly over home";
}

TEST_F(SeasonJourney, QuestsSayWhatToDoAndLeadThere) {
    client.hub->lobbyUIManager->PushUI(OverlayState::QUESTS);
    friends.Run(1.5);
    TakePictures("quests");
    Click("Season pass");
    friends.Run(0.5);
    TakePictures("quests-of-the-pass");
}

TEST_F(SeasonJourney, WhoLooksAtOtherQuestsMeanwhileDisturbsNothing) {
    MetagameManager& metagame = *client.hub->metagameManager;
    // Gives each quest of each group a step of progress that is still to be shown, those on the
    // page that is opened first as well as those on the other.
    for (const auto& [groupID, group] : metagame.UserQuestGroupDatas()) {
        for (const auto& [questID, state] : group.Quests)
            metagame.QuestProgressDeltas.Set(questID, 1);
    }
    client.hub->lobbyUIManager->PushUI(OverlayState::QUESTS);
    // Turns to the other page early. After 6 more, no progress may be left waiting, not even that
    // of the page that was turned away from.
    friends.Run(0.8);
    Click("Season pass");
    friends.Run(6);
    EXPECT_EQ(metagame.QuestProgressDeltas.Size(), 0U);
}

/// On a phone, which has the least room for it.
TEST_F(SeasonJourney, WhatAMatchHasBroughtIsSeenToArrive) {
    GameManager& hub = *client.hub;
    MetagameManager& metagame = *hub.metagameManager;
    SetScreen(667, 375);
    friends.Run(1);
    // The backend gets the same 320 as the client does below, so that the two do not contradict
    // each other.
    hub.backendService->CallFunction("TestAddMetaXP", {{"experience", 320}});
    friends.Run(0.5);
    metagame.SetPlayerMetaInformation(320, 3, 12, 12);
    metagame.AddMedalsForCharacterObjectType(ObjectType::WIZARD, 12);
    // Moves the quests of the first group alone. There has to be at least one group.
    std::map<std::string, std::string> progress;
    for (const auto& [questID, quest] : metagame.UserQuestGroupDatas().begin()->second.Quests)
        progress[questID] = "2";
    metagame.UpdateQuests(progress);
    // Tells what part of the totals above is new: of the 320 experience 40 come from this match,
    // so the bar has 280 to start from and ends at "320/600".
    PlayerMatchResult result;
    result.characterType = ObjectType::WIZARD;
    result.metaXPAdded = 40;
    result.medalsAdded = 12;
    result.numChestKeysGranted = 15;
    // Has to be in place before the ending screen is asked for, which is where the gains are shown
    // from.
    hub.playerMatchResultManager->rewardsPMRForLastMatch = result;
    hub.uiManager->ChangeUIState(UIState::ENDING_SCREEN);
    friends.Run(2);
    Click("Continue");
    friends.Run(0.6);
    TakePicture("gains-growing", 0);  // with labels that grow, too
    friends.Run(12);
    TakePictureByTouch("gains");
    EXPECT_TRUE(Sees("320/600"));
    SetScreen(1280, 720);
    friends.Run(0.5);
    TakePicture("gains");
}

TEST_F(SeasonJourney, TheShopHasSomethingOnEachShelf) {
    client.hub->lobbyUIManager->PushUI(OverlayState::SHOP);
    AwaitWords("Free");
    TakePictures("shop");
    // A fixed place in pixels, which has to move along when the layout of the shop does.
    ClickAt({1140, 677});  // on the gems
    friends.Run(0.3);
    EXPECT_TRUE(Sees("Gems buy looks, chests, coins and the season pass."));
    TakePictures("shop-gems-tip");
    Click("Free");
    AwaitWords("A gift for you");
    TakePictures("shop-gift");
    // The first Free, on the shelf, opened the offer; this one, within it, takes the gift.
    Click("Free");
    AwaitWords("It is yours");
    Click("OK");
    friends.Run(0.5);
    EXPECT_TRUE(Sees("Taken"));
    TakePictures("shop-gift-taken");
    Click("Chests");
    friends.Run(0.5);
    TakePictures("shop-chests");
    const Trade& trade = *client.hub->trade;
    // Starts the purchase by the name of the item, without looking for it on a shelf. It is
    // cancelled below, so nothing is spent before the next one.
    trade.shopManager->StartPurchase("ShopItemDailyDeal1");
    AwaitWords("Buy this?");
    TakePictures("shop-scrolls");
    Click("Cancel");
    friends.Run(0.5);
    trade.shopManager->StartPurchase("ShopItemKeysRefillGems");
    // The refill is refused with a reason, because a new player's keys have not been used up yet.
    AwaitWords("Your matches are full of keys. Play first, then refill them.");
    TakePictures("shop-keys-are-there");
}

TEST_F(SeasonJourney, KeysThatCameMeanwhileAreTakenAtHome) {
    constexpr double NINE_HOURS = 9 * 3600;
    LobbyUIManager& lobby = *client.hub->lobbyUIManager;
    MetagameManager& metagame = *client.hub->metagameManager;
    // Nine hours on both clocks, for keys to gather while nobody plays. As in the constructor,
    // they must not drift apart.
    friends.clock.Advance(NINE_HOURS);
    client.clock.Advance(NINE_HOURS);
    metagame.SetCurrencyBalance(MetaID::CURRENCY_KEY_DOUBLERS, 30, "");
    // The clocks and the balance were changed behind the lobby's back, so it is told by hand.
    lobby.ChoiceChanged.Raise();
    friends.Run(0.5);
    TakePictures("bonus-keys");
    Click("Take 20 keys");
    friends.Run(1.2);
    TakePicture("bonus-keys-fly");
    friends.Run(4);
    // Again a fixed place in pixels, bound to the layout of home.
    ClickAt({1210, 122});  // on the sign of the doublers
    friends.Run(0.3);
    TakePictures("key-doublers");
    EXPECT_FALSE(Sees("Take 20 keys"));
    // The 20 keys count once although 30 doublers are there: doubled, they would make 40.
    EXPECT_EQ(metagame.GetCurrentProgressionValue(*metagame.GetActiveBattlePassEvent()), 20);
}

TEST_F(SeasonJourney, KeyDoublersSayWhatTheyAreGoodFor) {
    GameManager& hub = *client.hub;
    // Call returns once the backend has answered, so the gems are there when the purchase starts.
    Call("AdminSetCurrency", {{"coins", 500}, {"gems", 500}});
    hub.trade->shopManager->StartPurchase("ShopItemBundleBattlePassAndTierUnlocks", false);
    // The balance falling below the 500 granted above is the sign that the purchase has gone
    // through.
    ASSERT_TRUE(friends.Until([&] { return hub.metagameManager->GetCurrencyBalance(MetaID::GEMS) < 500; }));
    friends.Run(1);
    // Clears away whatever the purchase has opened, panels first and then the dialog, so that the
    // season opens from home.
    hub.lobbyUIManager->PopAllUI();
    hub.dialogManager->TestCloseDialog();
    friends.Run(0.5);
    hub.lobbyUIManager->PushUI(OverlayState::BATTLE_PASS);
    friends.Run(1);
    const std::vector<NodeBehavior*> nodes = hub.uiManager->object.FindAllBelow<NodeBehavior>();
    // Compares what GetMetaID returns for each node and stops at the first that gives doublers.
    // The ASSERT has to come before the iterator is used.
    const auto node = std::ranges::find(nodes, MetaID::CURRENCY_KEY_DOUBLERS, &NodeBehavior::GetMetaID);
    ASSERT_NE(node, nodes.end());
    (*node)->object.FindBelow<Button>()->Click();
    AwaitWords("Your next 30 keys count twice.");
    TakePictures("key-doublers-come");
}

TEST_F(SeasonJourney, AQuestIsFoundWhereItIsToBeDone) {
    friends.Run(1);
    // Replaces today's quests by known ones: two for the guardian 8, whose page is opened below,
    // and one for an ability.
    client.hub->metagameManager->UpdateQuestGroupData("daily",
                                                      DataWrapper(DataWrapper::Json::parse(R"({"activeQuests": {
            "daily4": {"progressValue": 0, "guardianMetaId": 8}, "daily5": {"progressValue": 0, "guardianMetaId": 8},
            "daily6": {"progressValue": 0, "abilityMetaId": 197}}})")));
    friends.Run(0.5);
    TakePictures("home-with-quests");
    client.hub->lobbyUIManager->PushUI(OverlayState::CHARACTERS);
    client.hub->lobbyUIManager->GetUIController<GuardianListUI>()->ShowDetail(static_cast<MetaID>(8));
    friends.Run(0.5);
    TakePictures("guardian-with-quests");
    ClickAt(PlaceOf(FindPart<QuestsButton>()->object));
    friends.Run(0.5);
    EXPECT_TRUE(Sees("Today"));
    // A single step back has to do, though the guardians were opened first and the quests were
    // reached from there.
    client.hub->lobbyUIManager->PopUI();
    EXPECT_FALSE(client.hub->lobbyUIManager->IsPanelOpen()) << "the way back leads home";
}

TEST_F(SeasonJourney, HomeLeadsToSeasonsRankingsAndNews) {
    KeyInventory& keys = client.hub->metagameManager->GetKeyInventory(KeyType::REGULAR);
    keys.unearnedKeys = 40;
    // Counts from now on, so that no time gone by can add to the 40 keys that "40/100" is awaited
    // for.
    keys.lastGrantTime = client.hub->timeManager->UtcNow();
    AwaitWords("40/100");
    TakePictures("home-with-season");
    Click("40/100");
    friends.Run(0.3);
    TakePictures("keys-in-matches");
    Click("News");
    friends.Run(0.5);
    TakePictures("news");
    Press(Key::ESCAPE);
    bool areThere = false;
    client.hub->backendService->CallFunction("AddTestLeaderboardData", {}, [&](const auto&) { areThere = true; });
    // The rankings are opened after the backend has its test players, so that the first answer can
    // already hold "Tester20".
    ASSERT_TRUE(friends.Until([&] { return areThere; }));
    client.hub->lobbyUIManager->PushUI(OverlayState::RANKINGS);  // which guests may only see with a name
    AwaitWords("Tester20");
    friends.Run(0.5);
    TakePictures("rankings");
    // Hands a single row straight to the page: a long name and a six-digit number of medals, to
    // see whether both find room.
    client.hub->lobbyUIManager->GetUIController<RankingsUI_NEW>()->OnRankingDataArrived(
        {.top = {{.userName = "Somebody who plays each day", .medals = 123'456, .rank = 1}}});
    friends.Run(0.3);
    TakePictures("rankings-after-years");
}

TEST_F(SeasonJourney, ChestsFromBeforeTheSeasonCanStillBeOpened) {
    // 230 keys are four times 50 and 30 over, and the 30 over is what "30/50" tells below.
    client.hub->metagameManager->GetKeyInventory(KeyType::REGULAR).earnedKeys = 230;
    friends.Run(1);
    TakePictures("home-with-earlier-chests");
    Click("Chests");
    friends.Run(0.5);
    TakePictures("earlier-chests");
    Click("30/50");
    // Checked right after the click, which must not lead home. The words of the earlier chests get
    // 0.5 to go away.
    EXPECT_TRUE(client.hub->lobbyUIManager->IsPanelOpen());
    friends.Run(0.5);
    EXPECT_FALSE(Sees("Your chests"));
}

TEST_F(SeasonJourney, ABundleOfANewLevelWaitsAtHome) {
    MetagameManager& metagame = *client.hub->metagameManager;
    // Raised by hand with a time shortly before now, as if level 4 had just been reached, so no
    // match has to be played for the offer.
    client.hub->serverResponseHandler->MetaLevelReached.Raise(4, client.hub->timeManager->UtcNow() - 1000);
    // Keeps the experience as it is and changes the level to the same 4.
    metagame.SetPlayerMetaInformation(metagame.GetMetaXP(), 4, 0, 0);
    friends.Run(1);
    TakePictures("home-with-bundle");
    ClickAt(PlaceOf(FindPart<BundleLobbyButton>()->object));
    AwaitWords("A new offer");
    TakePicture("bundle");
}

}  // namespace
}  // namespace zandrel
