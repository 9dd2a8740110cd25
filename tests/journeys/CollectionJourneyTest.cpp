/*
 * Takes a new player through collecting: upgrading a guardian, buying a look and wearing it in a
 * match, and looking at what is still missing. Currency and items come from admin functions of the
 * backend, which change the account there, so the client needs time or a fresh load before it
 * shows them. The helpers ask the catalogue, the inventory and the shop what can be upgraded or
 * bought, rather than naming a fixed item. They then click on the screen and compare the client's
 * state before and after.
 */
#include <algorithm>
#include <string>
#include <string_view>

#include "ConfigData.pb.h"
#include "Shop.pb.h"

#include "Journey.h"
#include "accounts/DrovanBackendService.h"
#include "client/Friends.h"
#include "client/collection/AbilityListUI.h"
#include "client/collection/GuardianListUI.h"
#include "client/collection/Upgrades.h"
#include "client/hud/CornerSheet.h"
#include "client/hud/EmoteUI.h"
#include "client/hud/MarkUI.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/player/PlayerHandler.h"
#include "client/shop/OffersManager.h"
#include "client/shop/PurchaseDialogs.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/ui/CarouselItem.h"
#include "client/ui/UIManager.h"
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

    void TakePictures(const std::string& name) { TakeBothPictures(name, friends, "-phone"); }

    /// What can be upgraded after so many chests; none when there is nothing.
    MetaID BuyChests(bool forGuardian) {
        // The inventory is searched before each purchase, so nothing is bought when something can
        // be upgraded already. The limit of 30 chests keeps a run without luck from going on
        // forever.
        constexpr int MOST = 30;
        Hub().backendService->CallFunction("AdminSetCurrency", {{"coins", 12'450}, {"gems", 9'000}});
        friends.Run(0.5);
        for (int bought = 0; bought < MOST; ++bought) {
            for (const InventoryItem& item : Metagame().GetMetagameInventory()) {
                // With forGuardian true only guardians pass, and with false only what is not a
                // guardian.
                if (Catalogue().IsCharacter(item.metaID) == forGuardian && CanUpgrade(Hub(), item.metaID)) {
                    return item.metaID;
                }
            }
            Hub().trade->shopManager->StartPurchase("ShopItemChestLegendary", false);
            // The purchase opens a panel, which is closed at once. Left open, it would make the
            // next round's wait end before the new chest has come.
            friends.Until([&] { return Hub().lobbyUIManager->IsPanelOpen(); }, 5);
            Hub().lobbyUIManager->PopAllUI();
        }
        return MetaID::UNINITIALIZED;
    }

    /// The first press asks, the second one pays.
    void Upgrade(MetaID item) {
        // BuyChests returns this value when it has found nothing, so the failure shows here rather
        // than as a missing button.
        ASSERT_NE(item, MetaID::UNINITIALIZED);
        // The level must be unchanged after the first press and higher by exactly one after the
        // second, when the coins must have become fewer.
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
    void ClickUpgrade() { ClickObject("UpgradeButton"); }
    void ClickObject(const char* name) {
        // Finds a button by the name of its object, for those without words of their own to click
        // on.
        const SceneObject* button = FindIn(client.hub->object, name);
        ASSERT_TRUE(button) << name;
        ClickAt(PlaceOf(*button));
        friends.Run(0.5);
    }
    /// The first that is active.
    static const SceneObject* FindIn(const SceneObject& parent, std::string_view name) {
        // The search goes depth first, and an inactive child is skipped with everything below it.
        // A button of the same name on a closed panel is therefore not found.
        for (const auto& child : parent.Children()) {
            if (!child->IsActive()) continue;
            if (child->name == name) return child.get();
            if (const SceneObject* found = FindIn(*child, name)) return found;
        }
        return nullptr;
    }

    /// With a finger.
    void TurnPage() {
        // Needs a carousel in the layer of dialogs, with a page after the current one.
        const auto* pages = Hub().uiManager->Layer(ScreenLayer::DIALOGS).FindBelow<CarouselItem>();
        ASSERT_TRUE(pages);
        const Vector2 middle = PlaceOf(pages->object);
        const std::size_t before = pages->CurrentPageIndex();
        // The finger draws 300 to the left, which pulls in the next page. It has to be exactly one
        // page further, not two.
        const Vector2 left = middle - Vector2{300, 0};
        TouchAndDraw(middle, left);
        LiftFinger(left);
        friends.Run(1);
        EXPECT_EQ(pages->CurrentPageIndex(), before + 1);
    }

    /// A look that the shop has today, of a guardian who is there.
    MetaID FindLookForSale() const {
        // The offer is known by the beginning of its ID, and the first item that it gives is taken
        // as the look. Without such an offer the result is UNINITIALIZED, which the test checks
        // for.
        OffersManager& offers = *Hub().trade->offersManager;
        for (const std::string& id : offers.GetCategorizedActiveShopItems()) {
            if (id.starts_with("ShopItemSkin")) return offers.FindOffer(id)->credittradeitems(0).metaid();
        }
        return MetaID::UNINITIALIZED;
    }
    /// As if chests had brought them.
    void GiveEmotes(MetaID guardian) {
        std::string items;
        // The comma goes before each ID but the first, so the IDs 11 and 12 become "11,12".
        for (const auto* emote : *Catalogue().TryGetGuardianEmotes(guardian))
            items += (items.empty() ? "" : ",") + std::to_string(emote->metaid());
        Hub().backendService->CallFunction("AdminUpdate", {{"pc", items}});
        friends.Run(1);
        // The account was changed at the backend, behind the client's back, so the client has to
        // load it again.
        Hub().backendService->LoadUserData({});
        friends.Run(1);
    }
    /// What asks before it is paid.
    const PurchaseConfirmationDialogContent* FindQuestion() const {
        return Hub().uiManager->Layer(ScreenLayer::DIALOGS).FindBelow<PurchaseConfirmationDialogContent>();
    }
    /// Through all that it brings, until the screen behind it is there again.
    void TakeWhatWasBought(std::string_view until) {
        // The number of steps is bounded, so that a screen without any of these words cannot hold
        // up the test forever.
        constexpr int MOST = 30;
        for (int step = 0; step < MOST && !Sees(until); ++step) {
            // One click a step, because it may replace what is on the screen. When several of the
            // words are seen, the one listed first wins.
            for (const char* words : {"OK", "Skip", "Open", "Next", "Done"}) {
                if (!Sees(words)) continue;
                Click(words);
                break;
            }
            friends.Run(1);
        }
    }
    template <class Panel>
    void ChooseFromSheet(const std::string& picture) {
        const auto* panel = Hub().object.FindBelow<Panel>();
        ASSERT_TRUE(panel);
        // The word template is needed because the type of panel depends on Panel; without it the
        // compiler would read the bracket as a comparison.
        const auto* sheet = panel->object.template FindBelow<CornerSheet>();
        ASSERT_TRUE(sheet);
        ClickAt(PlaceOf(sheet->object));
        friends.Run(0.3);
        TakePictures(picture);
        // Takes the first entry, so the sheet must have at least one.
        ClickAt(PlaceOf(*sheet->content->Children().front()));
        friends.Run(0.4);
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
    TakePictures("marks");
    TurnPage();
    TakePictures("marks-next");
    Click("Done");
    friends.Run(0.5);
    Click("Tombstones");
    friends.Run(0.5);
    TakePicture("tombstones");
    Click("Done");
    friends.Run(0.5);
    Click("Choose");
    friends.Run(0.5);
    // Choosing closes the lobby's panels and makes the guardian the one to play with next.
    EXPECT_FALSE(lobby.IsPanelOpen());
    EXPECT_EQ(Catalogue().GetMetaID(Hub().desiredPlayerType), guardian);
}

TEST_F(CollectionJourney, DressingUpIsSeenInTheMatch) {
    KnowAge(client);
    // With all guardians unlocked, whichever look the shop offers belongs to a guardian who can be
    // shown and played.
    Hub().backendService->CallFunction("AdminUnlockAllCharacters", DataWrapper::Json::object());
    Hub().backendService->CallFunction("AdminSetCurrency", {{"coins", 500}, {"gems", 500}});
    friends.Run(1);
    Hub().backendService->LoadUserData({});
    friends.Run(1);
    const MetaID look = FindLookForSale();
    ASSERT_NE(look, MetaID::UNINITIALIZED);
    const MetaID guardian = Catalogue().GetConfigData(look).characterskindata().charactermetaid();
    const ObjectType type = Catalogue().GetObjectType(guardian);
    GiveEmotes(guardian);

    LobbyUIManager& lobby = *Hub().lobbyUIManager;
    lobby.PushUI(OverlayState::CHARACTERS);
    friends.Run(0.5);
    lobby.GetUIController<GuardianListUI>()->ShowDetail(guardian);
    friends.Run(0.5);
    Click("Emotes");
    friends.Run(0.5);
    TakePictures("emotes-of-guardian");
    Click("Done");
    friends.Run(0.5);
    ClickObject("Price");  // on the look that has one
    // A look that is not owned yet can be viewed, but not chosen.
    EXPECT_FALSE(Sees("Choose"));
    TakePictures("look-for-sale");
    ClickObject("PurchaseButton");
    Write("Your name", "Dresser");  // whoever buys has one
    Click("Use this name");
    friends.Until([this] { return FindQuestion() != nullptr; }, 10);
    ASSERT_TRUE(FindQuestion());
    friends.Run(0.3);
    TakePictures("look-question");
    // The price in the question is itself the button that pays.
    ClickAt(PlaceOf(*FindQuestion()->price));
    // The look for sale is expected to be number 1 of its guardian, here and in the checks below.
    ASSERT_TRUE(friends.Until([&] { return Metagame().IsSkinUnlockedForCharacter(guardian, 1); }, 20));
    friends.Run(1);
    TakePicture("look-gift");
    TakeWhatWasBought("Choose");
    Click("Choose");
    friends.Run(0.5);
    EXPECT_EQ(Metagame().GetSkinSelectedForCharacter(type), 1);
    TakePictures("home-dressed");

    Click("Play");
    ASSERT_TRUE(friends.Until([this] { return Hub().localPlayer != nullptr; }));
    friends.Run(3);
    // Asks by the player's object in the match, so the look must have come along from the lobby.
    EXPECT_EQ(Metagame().GetSkinIDForPlayer(Hub().localPlayer->ServerObjectID()), 1);
    ChooseFromSheet<EmoteUI>("emotes-in-match");
    ChooseFromSheet<MarkUI>("marks-in-match");
    TakePictures("match-dressed");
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
    // Escape closes only the details of the ability, and the list behind them stays open.
    EXPECT_TRUE(lobby.IsPanelOpen());
    Click("Guardians");
    friends.Run(0.5);
    Click("Rogue");
    friends.Run(0.5);
    TakePictures("guardian-missing");
    // A guardian who is missing has a page, but no way to be chosen.
    EXPECT_FALSE(Sees("Choose"));
}

}  // namespace
}  // namespace zandrel
