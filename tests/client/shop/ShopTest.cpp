/*
 * Tests what the shop shows and offers, and what a purchase does to the account, also when its
 * answer is lost or late. Tests about purchases use Friends, whose Run lets backend and players
 * exchange requests and answers. Tests about offers use a client whose rules or user state they
 * alter in place, and OffersManager takes up altered rules at Refresh. Purchases start at
 * ShopManager, and their effect is read from badges, dialogs, balances or the place to which the
 * shop has scrolled.
 */
#include <atomic>
#include <functional>
#include <gtest/gtest.h>
#include <set>
#include <string>
#include <unistd.h>
#include <utility>

#include "Configuration.pb.h"
#include "Shop.pb.h"

#include "../Friends.h"
#include "../Shown.h"
#include "Road.h"
#include "accounts/FirebaseManager.h"
#include "client/app/TimeManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/seasons/NodeBehavior.h"
#include "client/shop/FirstPurchaseBonusInfo.h"
#include "client/shop/Goods.h"
#include "client/shop/OffersManager.h"
#include "client/shop/ShopController.h"
#include "client/shop/ShopItemBehavior.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ButtonsDialogContent.h"
#include "client/ui/ChoiceButtons.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

TEST(ShopTest, TheGiftIsAnnouncedUntilSomethingIsBoughtForGems) {
    Friends friends;
    Friends::Friend player(friends);
    LobbyUIManager& lobby = *player.hub->lobbyUIManager;
    // Enough of both currencies that neither purchase fails for lack of money. The call is
    // answered while the first isAnnounced runs.
    player.hub->backendService->CallFunction("AdminSetCurrency", {{"coins", 500}, {"gems", 500}});
    const auto isAnnounced = [&] {
        lobby.PushUI(OverlayState::SHOP);
        friends.Run(1);
        return lobby.GetUIController<ShopController>()->object.FindBelow<FirstPurchaseBonusInfo>() != nullptr;
    };
    const auto buy = [&](const char* offer) {
        player.hub->trade->shopManager->StartPurchase(offer, false);
        friends.Run(2);
        // With everything closed, the next isAnnounced opens the shop anew instead of looking at
        // the old screen.
        lobby.PopAllUI();
    };
    EXPECT_TRUE(isAnnounced());
    buy("ShopItemChestCommon");  // for coins
    EXPECT_TRUE(isAnnounced());
    // This one brings coins but is paid in gems, and that ends the announcement.
    buy("ShopItemCoins300");
    EXPECT_FALSE(isAnnounced());
}

TEST(ShopTest, AFreeDealIsAnnouncedAtHomeUntilItIsTaken) {
    Friends friends;
    Friends::Friend player(friends);
    LobbyUIManager& lobby = *player.hub->lobbyUIManager;
    // Asked before the shop is opened, so the badge cannot depend on a visit.
    EXPECT_EQ(lobby.GetBadge(OverlayState::SHOP), "!") << "also to who has never been in the shop";
    lobby.PushUI(OverlayState::SHOP);
    friends.Run(1);
    player.hub->trade->shopManager->StartPurchase("ShopItemDailyDeal0", false);
    friends.Run(2);
    lobby.PopAllUI();
    EXPECT_NE(lobby.GetBadge(OverlayState::SHOP), "!");
}

TEST(ShopTest, AfterAPurchaseWithoutAnswerThePlayerSeesWhatTheyHave) {
    Friends friends;
    Friends::Friend player(friends);
    player.hub->backendService->CallFunction("AdminSetCurrency", {{"coins", 500}});
    friends.Run(1);
    const auto coins = [&] { return player.hub->metagameManager->GetCurrencyBalance(MetaID::COINS); };
    ASSERT_EQ(coins(), 500);
    // Goes around the backend service, so the backend holds 400 while the client still believes in
    // 500.
    player.hub->firebaseManager->CallFunction("AdminSetCurrency", {{"coins", 400}}, {});  // as if it had been paid
    friends.Run(1);
    const ServiceAddresses backend = player.services.addresses;
    // Nobody is expected to answer at this address, so the purchase ends without the client
    // learning whether it was paid.
    player.services.addresses = ServiceAddresses::OnOneServer("http://127.0.0.1:9", "zandrel-staging");
    player.hub->trade->shopManager->StartPurchase("ShopItemChestCommon", false);
    const ButtonsDialogContent* notice = nullptr;
    ASSERT_TRUE(friends.Until([&] {
        notice = player.hub->dialogManager->object.FindBelow<ButtonsDialogContent>();
        return notice != nullptr;
    }));
    // Put back before the click, because the client then has to reach the backend to read its
    // account.
    player.services.addresses = backend;
    EXPECT_EQ(coins(), 500);
    notice->object.FindBelow<Button>()->Click();
    // 400 is the backend's own figure, so the client has read its account instead of keeping its
    // 500.
    EXPECT_TRUE(friends.Until([&] { return coins() == 400; }, 5));
}

TEST(ShopTest, WhoeverComesMeanwhileHearsNothingOfWhatWasTakenBefore) {
    Friends friends;
    // Atomic because a held call waits for it to change while the test goes on. It is declared
    // before the road, whose function refers to it.
    std::atomic<bool> isHeld = false;
    const std::set<std::string> slow{"PurchaseShopItem", "ClaimProgressionNode", "RequestOpenChest"};
    const Road road(friends.backend->Address(), [&](const std::string& function) {
        // Held calls look again each millisecond. Other functions pass at once, so logging out and
        // loading the next account are not held up.
        while (isHeld && slow.contains(function))
            usleep(1000);
        return true;
    });
    // Has to be set before the player is made, so that their calls take this road.
    friends.road = road.Url();
    Friends::Friend player(friends);
    const GameManager& hub = *player.hub;
    DrovanBackendService& backend = *hub.backendService;
    // One deed for each function named in slow, so that each starts a call which is held back.
    const std::pair<const char*, std::function<void()>> deeds[] = {
        {"a purchase", [&] { hub.trade->shopManager->StartPurchase("ShopItemDailyDeal0", false); }},
        {"a reward",
         [&] {
             hub.lobbyUIManager->PushUI(OverlayState::MEDAL_ROAD);
             hub.uiManager->object.FindBelow<NodeBehavior>()->object.FindBelow<Button>()->Click();
         }},
        {"a chest", [&] { hub.lobbyUIManager->OnChestReadyToOpenClicked(MetaID::CHEST_COMMON); }},
    };
    for (const auto& [name, take] : deeds) {
        const std::string before = backend.GetPlayerID();
        isHeld = true;
        take();
        // The call gets under way but not through, so its answer will come when the player who
        // made it has gone.
        friends.Run(1);
        backend.LogOut();
        // Logging out brings another player, known by a new ID. Their account has to be loaded
        // before it is remembered, or the loading itself would look like a change.
        EXPECT_TRUE(friends.Until([&] { return backend.GetPlayerID() != before && backend.IsUserDataLoaded(); }));
        const Shown own(hub);
        // Released after the new player's state has been kept, so that anything the late answer
        // changes would show below.
        isHeld = false;
        friends.Run(2);
        EXPECT_FALSE(hub.dialogManager->object.FindBelow<ButtonsDialogContent>()) << name;
        EXPECT_EQ(hub.dialogManager->CloseablesCount(), 0) << name;
        EXPECT_EQ(Shown(hub), own) << name;
        hub.lobbyUIManager->PopAllUI();
    }
}

TEST(ShopTest, WhoeverHasJoinedThePlayerMeanwhileIsNoSpecialOffer) {
    Friends friends;
    Friends::Friend player(friends);
    const auto isOffered = [&] {
        const DataWrapper::Json durga{{"metaID", MetaID::OBJECT_DURGA}, {"count", 1}};
        const DataWrapper::Json offer{{"id", "ShopItemSpecialOffer"}, {"creditTradeItems", {durga}}};
        // The same offer is written at each call, so the two results can differ only by what has
        // happened to the player in between.
        player.hub->userStateManager->UpdateUserState("specialOfferState",
                                                      DataWrapper::Json{{"shopItemDatas", {offer}}}.dump());
        return player.hub->trade->offersManager->IsActive("ShopItemSpecialOffer");
    };
    EXPECT_TRUE(isOffered());
    player.hub->backendService->CallFunction("AdminUnlockAllCharacters", DataWrapper::Json::object());
    friends.Run(1);
    // The characters are unlocked at the backend; the client learns of them by reading its
    // account.
    player.Account(friends);
    EXPECT_FALSE(isOffered());
}

TEST(ShopTest, EachOfferIsCalledWhatThePlayerGets) {
    TestClient client;
    // With 95 keys waiting, a refill of 100 brings 100 - 95 = 5, as the last expectation has it.
    client.hub->metagameManager->GetKeyInventory(KeyType::REGULAR).unearnedKeys = 95;
    const auto describe = [&](MetaID item, int count, const char* nameID = "", bool isBundle = false,
                              const char* typeID = "") {
        ::Shop::ShopItemData offer;
        offer.set_namelocid(nameID);
        offer.set_typelocid(typeID);
        // Remains valid when a second item is added below, since a repeated message field does not
        // move its elements.
        auto& credit = *offer.add_credittradeitems();
        credit.set_metaid(item);
        credit.set_count(count);
        if (isBundle) offer.add_credittradeitems()->set_metaid(MetaID::COINS);
        return NameOfOffer(*client.hub, offer) + " | " + WhomItIsFor(*client.hub, offer) + " | " +
               std::to_string(CountToGet(*client.hub, credit));
    };
    // Several of one character are scrolls, with the character named as the one they are for; a
    // single one is the character. In a bundle the first item's character gives the name, unless
    // the offer has a type of its own, which goes before both.
    EXPECT_EQ(describe(MetaID::COINS, 300), "300 Coins |  | 300");
    EXPECT_EQ(describe(MetaID::OBJECT_ARCHER, 15), "15 Scrolls | Archer | 15");
    EXPECT_EQ(describe(MetaID::OBJECT_ARCHER, 1), "Archer |  | 1") << "who joins the player is no scroll";
    EXPECT_EQ(describe(MetaID::OBJECT_SHAMAN, 30, "", true), "Shaman |  | 30");
    EXPECT_EQ(describe(MetaID::OBJECT_SHAMAN, 30, "", true, "Generic/Scrolls"), "30 Scrolls |  | 30");
    EXPECT_EQ(describe(MetaID::COINS, 1, "", false, "Generic/Emotes"), "1 Emotes |  | 1") << "as the offer wants it";
    EXPECT_EQ(describe(MetaID::SKIN_ICE_PRINCESS_1, 1), "Bat Princess | A look for your Ice Princess | 1");
    EXPECT_EQ(describe(MetaID::UNEARNED_REGULAR_KEYS, 100, "UnearnedRegularKeys/Name"), "Key Refill |  | 5");
}

/// With shelves that can be changed.
struct ShelvesTest : testing::Test {
    using Picker = ::Shop::ShopCategoryData_ShopItemPickerData;

    bool IsOnShelf(const std::string& id) {
        // Tests change rules and user state without telling the manager, so it has to look again
        // before it is asked.
        offers.Refresh();
        return offers.IsActive(id);
    }

    // Declared first because rules and offers refer into it. The rules are this client's own
    // configuration with const cast away, so a change reaches the offers without a copy.
    TestClient client;
    ::Configuration::Configuration& rules = const_cast<::Configuration::Configuration&>(
        client.hub->sharedGameManager->configurationManager->Configuration());
    OffersManager& offers = *client.hub->trade->offersManager;
};

TEST_F(ShelvesTest, ASpecialOfferComesBackAfterItsDays) {
    // The period is set to seven days here, so the test does not depend on the number in the
    // content.
    for (auto& shelf : *rules.mutable_shopcategorydatas4()) {
        for (Picker& picker : *shelf.mutable_shopitempickerdatas()) {
            if (picker.has_specialoffershopitempicker())
                picker.mutable_specialoffershopitempicker()->set_specialofferdays(7);
        }
    }
    const char* const id = "ShopItemSpecialOffer";
    const std::int64_t now = client.hub->timeManager->UtcNow();
    const auto canBeBought = [&](int daysAfterPurchase) {
        // The clock counts milliseconds, while purchases are kept in seconds: six days ago is now
        // / 1000 - 518,400.
        const std::int64_t bought = now / 1000 - std::int64_t{daysAfterPurchase} * 24 * 3600;
        const DataWrapper::Json chest{{"metaID", MetaID::CHEST_RARE}, {"count", 1}};
        const DataWrapper::Json offer{{"id", id}, {"creditTradeItems", {chest}}};
        UserStateManager& state = *client.hub->userStateManager;
        state.UpdateUserState("specialOfferState", DataWrapper::Json{{"shopItemDatas", {offer}}}.dump());
        state.UpdateUserState(std::string("shopItemStates/") + id,
                              DataWrapper::Json{{"purchaseCount", 1}, {"lastPurchaseTime", bought}}.dump());
        // Being on a shelf is not enough: the earlier purchase must no longer stand in the way
        // either.
        return IsOnShelf(id) && offers.CanBeBoughtToday(id);
    };
    EXPECT_FALSE(canBeBought(0));
    EXPECT_FALSE(canBeBought(6));
    EXPECT_TRUE(canBeBought(7));
    // Relies on the state left by the last call, with the purchase seven days ago. A new period
    // begins today and ends six days after tomorrow begins, which makes seven days with today.
    EXPECT_EQ(offers.GetEndOfSpecialOffer(id), client.hub->timeManager->UtcTommorow() + 6 * 24 * 3600 * 1000);
}

TEST_F(ShelvesTest, WhatCostsMoneyIsMissingOnlyWhereTheRulesSaySo) {
    // The product ID set below turns this offer, otherwise paid in gems, into one that costs
    // money.
    const char* const id = "ShopItemCoins300";
    (*rules.mutable_shopitemdatas())[id].set_productid("coins");
    EXPECT_FALSE(IsOnShelf(id));
    for (auto& shelf : *rules.mutable_shopcategorydatas4()) {
        for (Picker& picker : *shelf.mutable_shopitempickerdatas()) {
            // Just the first platform in the list is overwritten, so the list must not be empty
            // and its order matters here.
            if (picker.has_inapppurchaseshopitempicker())
                *picker.mutable_inapppurchaseshopitempicker()->mutable_excludeplatforms(0) = "Amiga";
        }
    }
    EXPECT_TRUE(IsOnShelf(id)) << "Linux is the first one that the content names";
}

TEST_F(ShelvesTest, ANewDealBringsItsPriceAndItsGoodsAndNothingElse) {
    const char* const id = "ShopItemDailyDeal1";
    // A copy, since the deal is replaced in the offer that FindOffer refers to.
    const ::Shop::ShopItemData usual = *offers.FindOffer(id);
    offers.ReplaceDeal(DataWrapper(DataWrapper::Json::parse(R"({"id": "ShopItemDailyDeal1", "nameLocID": "Other",
        "creditTradeItems": [{"metaID": 17, "count": 3}], "debitTradeItems": [{"metaID": 1, "count": 75}]})")));
    // Asked for again after the change. Item 17 is GEMS and the price is 75, both from the new
    // deal, while its name "Other" is left aside.
    const ::Shop::ShopItemData& now = *offers.FindOffer(id);
    EXPECT_EQ(now.credittradeitems(0).metaid(), MetaID::GEMS);
    EXPECT_EQ(now.debittradeitems(0).count(), 75U);
    EXPECT_EQ(now.namelocid(), usual.namelocid());
}

TEST_F(ShelvesTest, WithoutSpecialOffersTheShopOpensAtItsBeginning) {
    Friends friends;
    // The fixture's client joins the friends, who then run it, so the shop is shown with the
    // altered rules.
    friends.Add(client);
    auto& specials = *rules.mutable_shopcategorydatas4(0)->mutable_shopitempickerdatas();
    // Of four pickers this would remove 0 to 2 and keep 3.
    specials.DeleteSubrange(0, specials.size() - 1);  // but for its end
    offers.Refresh();
    client.hub->lobbyUIManager->PushUI(OverlayState::SHOP);
    friends.Run(1);
    const SceneObject& shop = client.hub->lobbyUIManager->GetUIController<ShopController>()->object;
    auto& shelves = *shop.FindBelow<ChoiceButtons>();
    ASSERT_FALSE(shelves.At(0).object.IsActive());
    EXPECT_TRUE(shelves.At(1).object.IsActive());
    // A hidden shelf keeps its index, so the first one in view is number 1, although the view
    // itself stands at 0.
    EXPECT_EQ(shelves.Chosen(), 1U);
    EXPECT_EQ(shop.FindBelow<ScrollView>()->Position().x, 0);
}

TEST(ShopTest, OpensAtTheShelfThatWasAskedFor) {
    Friends friends;
    Friends::Friend player(friends);
    LobbyUIManager& lobby = *player.hub->lobbyUIManager;
    const auto placeAfter = [&](std::shared_ptr<ShopUIModel> model) {
        lobby.PushUI(OverlayState::SHOP, std::move(model));
        friends.Run(1);
        return lobby.GetUIController<ShopController>()->object.FindBelow<ScrollView>()->Position().x;
    };
    // One model serves several openings, so the shop must not use up the wish that is in it.
    const auto resources = std::make_shared<ShopUIModel>(ShopUIModel::Category::RESOURCES);
    const float start = placeAfter(nullptr);
    lobby.PopUI();
    // The offers are rebuilt while the shop is closed, and the shelf has to be found among the new
    // ones.
    player.hub->trade->offersManager->Refresh();  // something was won meanwhile
    const float end = placeAfter(resources);
    EXPECT_GT(end, start + 0.3F);
    // A visit to another screen on top of the shop must not spoil the next request either.
    lobby.PushUI(OverlayState::QUESTS);
    lobby.PopUI();
    friends.Run(1);
    EXPECT_EQ(placeAfter(resources), end);
    lobby.PopUI();
    // Without a wish the shop opens at its beginning again and does not stay at the shelf from
    // before.
    EXPECT_EQ(placeAfter(nullptr), start);
}

TEST(ShopTest, WhoLacksCoinsIsLedToThem) {
    Friends friends;
    Friends::Friend player(friends);
    player.hub->backendService->CallFunction("AdminSetCurrency", {{"coins", 0}});
    friends.Run(1);
    // The client already knows that there are no coins, so the dialog has to be there before
    // another frame runs.
    player.hub->trade->shopManager->StartPurchase("ShopItemChestCommon");
    player.hub->dialogManager->object.FindBelow<ButtonsDialogContent>()->object.FindBelow<Button>()->Click();
    friends.Run(1);
    const auto* shop = player.hub->lobbyUIManager->GetUIController<ShopController>();
    // A shop that is null or closed ends the test here, before its scroll view is looked for.
    ASSERT_TRUE(shop && shop->IsActive());
    EXPECT_GT(shop->object.FindBelow<ScrollView>()->Position().x, 0.5F);
}

TEST(ShopTest, HasItsOffersAlsoForWhoLeftItBeforeTheyCame) {
    Friends friends;
    Friends::Friend player(friends);
    LobbyUIManager& lobby = *player.hub->lobbyUIManager;
    lobby.PushUI(OverlayState::SHOP);
    // Closed before the test has run a frame, so what the shop waits for arrives while nobody
    // looks. The second opening must still show it.
    lobby.PopAllUI();
    friends.Run(1);
    lobby.PushUI(OverlayState::SHOP);
    friends.Run(1);
    EXPECT_TRUE(lobby.GetUIController<ShopController>()->object.FindBelow<ShopItemBehavior>());
}

}  // namespace
}  // namespace zandrel
