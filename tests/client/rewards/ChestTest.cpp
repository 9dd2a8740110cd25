#include <gtest/gtest.h>

#include "../Friends.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/rewards/OpenChestUI_NEW.h"
#include "client/shop/PurchaseDialogs.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/ui/CurrencyChip.h"
#include "client/ui/UIManager.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

struct ChestTest : ::testing::Test {
    int Coins() const { return buyer.hub->metagameManager->GetCurrencyBalance(MetaID::COINS); }
    /// As the chest screen shows them by now.
    std::string ShownCoins() const {
        auto* screen = buyer.hub->lobbyUIManager->GetUIController<OpenChestUI_NEW>();
        return screen ? screen->object.FindBelow<CurrencyChip>()->object.FindBelow<Text>()->GetText() : "";
    }

    Friends friends;
    Friends::Friend buyer{friends};
};

TEST_F(ChestTest, ABoughtChestIsPaidAndOpensBeforeItsCoinsCount) {
    buyer.hub->backendService->CallFunction("AdminSetCurrency", {{"coins", 150}});
    ASSERT_TRUE(friends.Until([&] { return Coins() == 150; }));
    ShopManager& shop = *buyer.hub->trade->shopManager;
    shop.StartPurchase("ShopItemChestCommon");
    auto* question = buyer.hub->uiManager->Layer(ScreenLayer::DIALOGS).FindBelow<PurchaseConfirmationDialogContent>();
    ASSERT_TRUE(question);
    question->Confirm();
    ASSERT_TRUE(friends.Until([&] { return buyer.hub->lobbyUIManager->IsPanelOpen(); }));
    friends.Run(1);
    EXPECT_GT(Coins(), 50);  // what was in it is the player's already
    EXPECT_EQ(ShownCoins(), "50");
}

TEST_F(ChestTest, WithoutTheMoneyNothingIsAskedOfTheBackend) {
    const int before = Coins();
    buyer.hub->trade->shopManager->StartPurchase("ShopItemChestLegendary", false);
    friends.Run(1);
    EXPECT_FALSE(buyer.hub->lobbyUIManager->IsPanelOpen());
    EXPECT_EQ(Coins(), before);
}

}  // namespace
}  // namespace zandrel
