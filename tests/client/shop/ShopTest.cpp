#include <gtest/gtest.h>

#include "../Friends.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/shop/FirstPurchaseBonusInfo.h"
#include "client/shop/ShopController.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"

namespace zandrel {
namespace {

TEST(ShopTest, TheGiftIsAnnouncedUntilSomethingIsBoughtForGems) {
    Friends friends;
    Friends::Friend player(friends);
    LobbyUIManager& lobby = *player.hub->lobbyUIManager;
    player.hub->backendService->CallFunction("AdminSetCurrency", {{"coins", 500}, {"gems", 500}});
    const auto isAnnounced = [&] {
        lobby.PushUI(OverlayState::SHOP);
        friends.Run(1);
        return lobby.GetUIController<ShopController>()->object.FindBelow<FirstPurchaseBonusInfo>() != nullptr;
    };
    const auto buy = [&](const char* offer) {
        Trade::Of(*player.hub).shopManager->StartPurchase(offer, false);
        friends.Run(2);
        lobby.PopAllUI();
    };
    EXPECT_TRUE(isAnnounced());
    buy("ShopItemChestCommon");  // for coins
    EXPECT_TRUE(isAnnounced());
    buy("ShopItemCoins300");
    EXPECT_FALSE(isAnnounced());
}

}  // namespace
}  // namespace zandrel
