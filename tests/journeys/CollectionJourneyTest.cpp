#include <algorithm>

#include "Journey.h"
#include "accounts/DrovanBackendService.h"
#include "client/Friends.h"
#include "client/collection/AbilityListUI.h"
#include "client/collection/GuardianListUI.h"
#include "client/collection/Upgrades.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

/// Somebody new, at a backend of their own.
struct CollectionJourney : Journey {
    CollectionJourney() { friends.Add(client); }

    GameManager& Hub() const { return *client.hub; }
    MetagameManager& Metagame() const { return *Hub().metagameManager; }
    const ConfigurationManager& Catalogue() const { return *Hub().sharedGameManager->configurationManager; }

    void TakePictures(const std::string& name) {
        TakePicture(name);
        SetScreen(844, 390);
        friends.Run(0.3);
        TakePicture(name + "-phone");
        SetScreen(1280, 720);
        friends.Run(0.3);
    }

    /// What can be upgraded after so many chests; none when there is nothing.
    MetaID BuyChests(bool forGuardian) {
        constexpr int MOST = 30;
        Hub().backendService->CallFunction("AdminSetCurrency", {{"coins", 12'450}, {"gems", 9'000}});
        friends.Run(0.5);
        for (int bought = 0; bought < MOST; ++bought) {
            for (const InventoryItem& item : Metagame().GetMetagameInventory()) {
                if (Catalogue().IsCharacter(item.metaID) == forGuardian && CanUpgrade(Hub(), item.metaID)) {
                    return item.metaID;
                }
            }
            Trade::Of(Hub()).shopManager->StartPurchase("ShopItemChestLegendary", false);
            friends.Until([&] { return Hub().lobbyUIManager->IsPanelOpen(); }, 5);
            Hub().lobbyUIManager->PopAllUI();
        }
        return MetaID::UNINITIALIZED;
    }

    /// The first press asks, the second one pays.
    void Upgrade(MetaID item) {
        ASSERT_NE(item, MetaID::UNINITIALIZED);
        const int level = Metagame().GetMetaLevelForMetaID(item);
        const int coins = Metagame().GetCurrencyBalance(MetaID::COINS);
        ClickUpgrade();
        friends.Run(0.5);
        EXPECT_TRUE(Sees("Press again to upgrade."));
        EXPECT_EQ(Metagame().GetMetaLevelForMetaID(item), level);
        ClickUpgrade();
        ASSERT_TRUE(friends.Until([&] { return Metagame().GetMetaLevelForMetaID(item) == level + 1; }));
        EXPECT_LT(Metagame().GetCurrencyBalance(MetaID::COINS), coins);
    }
    void ClickUpgrade() {
        if (const SceneObject* button = client.hub->object.FindChild("UpgradeButton")) ClickAt(PlaceOf(*button));
    }

    Friends friends;
};

TEST_F(CollectionJourney, GuardiansAreUpgradedAndChosen) {
    friends.Run(1);
    TakePictures("home-of-somebody-new");
    const MetaID guardian = BuyChests(true);
    LobbyUIManager& lobby = *Hub().lobbyUIManager;
    lobby.PushUI(OverlayState::CHARACTERS);
    friends.Run(1);
    TakePictures("guardians");
    lobby.GetUIController<GuardianListUI>()->ShowDetail(guardian);
    friends.Run(0.5);
    TakePictures("guardian");
    Upgrade(guardian);
    friends.Run(0.4);
    TakePicture("guardian-upgraded");
    Click("Emotes");
    friends.Run(0.5);
    TakePictures("emotes");
    Click("Done");
    friends.Run(0.5);
    Click("Marks");
    friends.Run(0.5);
    TakePicture("marks");
    Click("Done");
    friends.Run(0.5);
    Click("Tombstones");
    friends.Run(0.5);
    TakePicture("tombstones");
    Click("Done");
    friends.Run(0.5);
    Click("Choose");
    friends.Run(0.5);
    EXPECT_FALSE(lobby.IsPanelOpen());
    EXPECT_EQ(Catalogue().GetMetaID(Hub().desiredPlayerType), guardian);
}

TEST_F(CollectionJourney, WhatIsMissingSaysHowToGetIt) {
    LobbyUIManager& lobby = *Hub().lobbyUIManager;
    lobby.PushUI(OverlayState::ABILITIES);
    friends.Run(1);
    TakePictures("abilities");
    Click("Turret");
    friends.Run(0.5);
    TakePictures("ability");
    Press(Key::ESCAPE);
    friends.Run(0.3);
    EXPECT_TRUE(lobby.IsPanelOpen());
    Click("Guardians");
    friends.Run(0.5);
    Click("Rogue");
    friends.Run(0.5);
    TakePictures("guardian-missing");
    EXPECT_FALSE(Sees("Choose"));
}

}  // namespace
}  // namespace zandrel
