#include "client/shop/LevelBundles.h"

#include <algorithm>
#include <string>

#include "Configuration.pb.h"
#include "Shop.pb.h"

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/shop/OffersManager.h"
#include "client/shop/ShopItemBehavior.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/ui/DialogContent.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/DialogManager.h"
#include "client/ui/ItemCard.h"
#include "client/ui/MetaIDItem.h"
#include "client/ui/UIManager.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Looks.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

using Offer = ::Shop::ShopItemData;

/// An offer by itself.
class BundleDialog final : public DialogContent {
public:
    static const Template LOOK;

    void Initialize(const Offer& offer) {
        constexpr Vector2 SIZE{420, 380};
        SceneObject& place = object.Child("Offer");
        place.Add<LayoutSize>(std::nullopt, SIZE.y);
        SceneObject& card = AddRectangle(place, "Card", SIZE);
        card.Add<ShopItemBehavior>(offer, SIZE).chosen = [this] { Close(); };
    }
    void OnClose(bool isCancel) override {
        if (isCancel) gameManager.customMetricsManager->LogEvent("marketing/closed");
    }
};

const Template BundleDialog::LOOK{"Bundle", [](SceneObject& content) {
                                      content.Add<BundleDialog>();
                                      AddDialogColumn(content, style::FORM_WIDTH);
                                  }};

std::string CountKey(const Offer& offer) {
    return "marketing/" + offer.id();
}

/// The one that was shown least.
const Offer* ChooseMetaLevelMarketingPopup(GameManager& hub) {
    const ShopManager& shop = *Trade::Of(hub).shopManager;
    const int matches = hub.metagameManager->NumRoundsPlayed();
    PlayerPrefs& prefs = hub.playerPrefsManager->prefs;
    const Offer* chosen = nullptr;
    for (const auto& [id, offer] : hub.sharedGameManager->configurationManager->Configuration().shopitemdatas()) {
        if (!offer.has_metalevelrestriction() || !shop.CheckRestrictions(offer)) continue;
        const auto& after = offer.metalevelrestriction().aftermatchnumbers();
        const bool isDue = std::ranges::any_of(after, [matches](int number) { return matches >= number; });
        const int shown = prefs.GetInt(CountKey(offer));
        if (!isDue || shown > static_cast<int>(offer.maxpopupcount())) continue;
        if (!chosen || shown < prefs.GetInt(CountKey(*chosen))) chosen = &offer;
    }
    return chosen;
}

void ShowBundle(GameManager& hub, const Offer& offer, const IEventual::Completed& completed) {
    hub.customMetricsManager->LogEvent("marketing/shown", EventParameters().Add("shop_item_id", offer.id()));
    Trade::Of(hub).shopManager->Source = "Marketing_" + offer.id();
    hub.dialogManager
        ->ShowFramed<BundleDialog>(Translate(hub.object, "Shop/Bundle/Title"), true,
                                   [completed](BundleDialog&) {
                                       if (completed) completed();
                                   })
        .Initialize(offer);
}

}  // namespace

EventualPointer StartCheckForMetaLevelBundle(GameManager& hub) {
    const Offer* offer = ChooseMetaLevelMarketingPopup(hub);
    if (!offer) return NullEventual::Instance();
    PlayerPrefs& prefs = hub.playerPrefsManager->prefs;
    prefs.SetInt(CountKey(*offer), prefs.GetInt(CountKey(*offer)) + 1);
    return std::make_shared<Eventual>(
        [&hub, offer](const IEventual::Completed& completed) { ShowBundle(hub, *offer, completed); });
}

// --- At home ---------------------------------------------------------------------------------------------------------

BundleLobbyButton::BundleLobbyButton() : place(object.Child("Bundle")) {
    place.Rect().Stretch();
}

void BundleLobbyButton::OnStarted() {
    const auto update = [this] { UpdateButton(); };
    news.push_back(Trade::Of(gameManager).offersManager->NewOffersAvailable.Subscribe(update));
    news.push_back(gameManager.uiManager->UIStateChangedEvent.Subscribe([this](UIState, UIState now) {
        if (now != UIState::LOBBY) return;
        ++shopItemIndex;
        UpdateButton();
    }));
    UpdateButton();
}

const Offer* BundleLobbyButton::GetShopItemData() {
    if (!gameManager.backendService->IsUserDataLoaded()) return nullptr;
    OffersManager& offers = *Trade::Of(gameManager).offersManager;
    std::vector<std::string> bundles;
    std::ranges::copy_if(offers.GetCategorizedActiveShopItems(), std::back_inserter(bundles),
                         [](const std::string& id) { return id.find("Bundle") != std::string::npos; });
    if (bundles.empty()) return nullptr;
    shopItemIndex %= bundles.size();
    return offers.FindOffer(bundles[shopItemIndex]);
}

void BundleLobbyButton::UpdateButton() {
    const Offer* offer = GetShopItemData();
    place.SetActive(offer != nullptr);
    if (!offer || offer->id() == shownID || offer->credittradeitems().empty()) return;
    shownID = offer->id();
    place.DestroyChildren();
    const ItemCard card = AddItemCard(place, offer->credittradeitems(0).metaid(), object.Rect().Area().Size());
    card.item.object.Rect().Stretch();
    card.item.object.Add<Button>().Clicked.Add([this] { OnClick(); });
    card.item.object.Add<ButtonSound>(*gameManager.audioManager);
}

void BundleLobbyButton::OnClick() {
    const Offer* offer = GetShopItemData();
    if (!offer) return;
    gameManager.customMetricsManager->LogEvent("store_monetization/bundle_lobby_button_clicked",
                                               EventParameters().Add("shop_item_id", offer->id()));
    ShowBundle(gameManager, *offer, {});
}

}  // namespace zandrel
