/*
 * Advertises bundles in the lobby in two ways that share one dialog. LevelBundles registers a
 * prompt that, on arrival, picks a due offer with a level restriction and returns an eventual that
 * shows it, or a null one. BundleLobbyButton draws a card for one active bundle at a time and
 * opens the same dialog on a click. How often each offer has popped up is kept in the player prefs
 * under the offer's id, so it outlasts a run, while the match counts in LevelBundles last for one
 * run.
 */
#include "client/shop/LevelBundles.h"

#include <algorithm>
#include <string>
#include <tuple>
#include <utility>

#include "Configuration.pb.h"
#include "Shop.pb.h"

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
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
#include "core/Text.h"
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

    // To be called once the dialog is made: it fills the empty column with the offer's card and
    // keeps the id that OnClose logs.
    void Initialize(const Offer& offer) {
        constexpr Vector2 SIZE{420, 380};
        shopItemID = offer.id();
        SceneObject& place = object.Child("Offer");
        place.Add<LayoutSize>(std::nullopt, SIZE.y);
        SceneObject& card = AddRectangle(place, "Card", SIZE);
        card.Add<ShopItemBehavior>(offer, SIZE).chosen = [this] { Close(); };
    }
    void OnClose(bool isCancel) override {
        // Only a cancel counts as turning the offer down; any other way of closing logs nothing
        // here.
        if (!isCancel) return;
        gameManager.customMetricsManager->LogEvent("marketing/closed",
                                                   EventParameters().Add("shop_item_id", shopItemID));
    }

private:
    std::string shopItemID;
};

const Template BundleDialog::LOOK{"Bundle", [](SceneObject& content) {
                                      content.Add<BundleDialog>();
                                      AddDialogColumn(content, style::FORM_WIDTH);
                                  }};

/// Where the shelves name it, from 0; -1 for one that no shelf names.
int GetMetaLevelShopItemIndex(const ::Configuration::Configuration& configuration, const std::string& id) {
    for (const auto& category : configuration.shopcategorydatas4()) {
        for (const auto& picker : category.shopitempickerdatas()) {
            if (!picker.has_bundleshopitempicker()) continue;
            const auto& ids = picker.bundleshopitempicker().shopitemids();
            const auto found = std::ranges::find(ids, id);
            if (found != ids.end()) return static_cast<int>(found - ids.begin());
            // Only the first bundle picker of a category is searched; the search then goes on with
            // the next category's pickers.
            break;
        }
    }
    // In the ranking below -1 sorts before 0, so among offers shown equally often one without a
    // shelf comes first.
    return -1;
}

/// After certain matches of a run, and on the first arrival of who has been here before.
bool IsDue(GameManager& hub, const Offer& offer, bool isFirstArrival) {
    // With 3 and 6 in the list the offer is due at exactly 3 or 6 matches, not in between. A count
    // of 0 does not match, even if listed.
    const int matches = hub.playerMatchResultManager->MatchCount();
    const auto& after = offer.metalevelrestriction().aftermatchnumbers();
    if (matches > 0 && std::ranges::find(after, matches) != after.end()) return true;
    const auto& properties = hub.customMetricsManager->UserProperties();
    const auto sessions = properties.find("sessions_ever");
    // A missing or unreadable session count is taken as 0, so such a player is treated as new and
    // gets nothing on the first arrival.
    return isFirstArrival && sessions != properties.end() && ParseNumber<int>(sessions->second).value_or(0) > 1;
}

/// The one that was shown least, of those the first on its shelf, and of those the one with the smallest id.
const Offer* ChooseMetaLevelMarketingPopup(GameManager& hub, bool isFirstArrival) {
    const auto& configuration = hub.sharedGameManager->configurationManager->Configuration();
    PlayerPrefs& prefs = hub.playerPrefsManager->prefs;
    const Offer* chosen = nullptr;
    std::tuple<int, int, std::string> best;
    for (const auto& [id, offer] : configuration.shopitemdatas()) {
        const bool isOffered = offer.has_metalevelrestriction() && hub.trade->shopManager->CheckRestrictions(offer);
        const int shown = prefs.GetInt(id);
        if (!isOffered || shown > static_cast<int>(offer.maxpopupcount()) || !IsDue(hub, offer, isFirstArrival)) {
            continue;
        }
        // Tuples compare from left to right: (0, 2, "b") beats (1, 0, "a"), since fewer showings
        // weigh more than the place on the shelf. The id settles ties, because a protobuf map has
        // no fixed order and the choice would otherwise vary.
        std::tuple rank(shown, GetMetaLevelShopItemIndex(configuration, id), id);
        if (chosen && rank >= best) continue;
        chosen = &offer;
        best = std::move(rank);
    }
    return chosen;
}

// Shared by the lobby prompt, which waits for completion, and by the lobby button, which passes an
// empty handler; hence the check before the call. Source is set before the dialog exists, so that
// it already names this popup when the card is made.
void ShowShopItemMarketingPopup(GameManager& hub, const Offer& offer, const IEventual::Completed& completed) {
    hub.customMetricsManager->LogEvent("marketing/shown", EventParameters().Add("shop_item_id", offer.id()));
    hub.trade->shopManager->Source = "Marketing_" + offer.id();
    hub.dialogManager
        ->ShowFramed<BundleDialog>(Translate(hub.object, "Shop/Bundle/Title"), true,
                                   [completed](BundleDialog&) {
                                       if (completed) completed();
                                   })
        .Initialize(offer);
}

}  // namespace

LevelBundles::LevelBundles(GameManager& hub) : ClientManager(hub) {
    hub.lobbyUIManager->prompts.Offer(LobbyPrompt::META_LEVEL_BUNDLE,
                                      [this] { return StartCheckForMetaLevelBundle(); });
}

EventualPointer LevelBundles::StartCheckForMetaLevelBundle() {
    GameManager& hub = gameManager;
    const int matches = hub.playerMatchResultManager->MatchCount();
    // The count starts at -1, so only the first call of a run sees a negative value; the exchange
    // stores the present count at once, also when nothing is shown after all.
    const bool isFirstArrival = std::exchange(lastMatchCount, matches) < 0;
    // One popup for each match count: after one at 5 matches, coming back to the lobby without
    // another match shows none. If no offer was found at 5, the next arrival looks again.
    if (!isFirstArrival && matches == lastShownMatchCount) return NullEventual::Instance();
    const Offer* offer = ChooseMetaLevelMarketingPopup(hub, isFirstArrival);
    if (!offer) return NullEventual::Instance();
    lastShownMatchCount = matches;
    PlayerPrefs& prefs = hub.playerPrefsManager->prefs;
    // Counted when the eventual is made, not when the dialog opens.
    prefs.SetInt(offer->id(), prefs.GetInt(offer->id()) + 1);
    // The lambda holds a pointer into the configuration, which therefore has to stay in place
    // until the eventual has run.
    return std::make_shared<Eventual>(
        [&hub, offer](const IEventual::Completed& completed) { ShowShopItemMarketingPopup(hub, *offer, completed); });
}

// --- At home ---------------------------------------------------------------------------------------------------------

BundleLobbyButton::BundleLobbyButton() : place(object.Child("Bundle")) {
    // The card lives in a child, so hiding it or destroying its contents leaves the object that
    // carries this component alone.
    place.Rect().Stretch();
}

void BundleLobbyButton::MoveToNextBundle() {
    // The index just grows; GetShopItemData brings it back into range, as the number of bundles
    // can change in between.
    ++shopItemIndex;
}

void BundleLobbyButton::OnStarted() {
    const auto update = [this] { UpdateButton(); };
    news.push_back(gameManager.trade->offersManager->NewOffersAvailable.Subscribe(update));
    news.push_back(gameManager.backendService->UserDataLoaded.Subscribe([update](const DataWrapper&) { update(); }));
    news.push_back(gameManager.uiManager->UIStateChangedEvent.Subscribe([this](UIState, UIState now) {
        if (now != UIState::LOBBY) return;
        // Move first, then draw, or the lobby would still show the bundle from before.
        MoveToNextBundle();
        UpdateButton();
    }));
    UpdateButton();
}

// Bundles are known by "Bundle" in their id. The pointer can lead to an offer that OffersManager
// replaces at its next refresh, so callers use it at once and keep only the id.
const Offer* BundleLobbyButton::GetShopItemData() {
    if (!gameManager.backendService->IsUserDataLoaded()) return nullptr;
    OffersManager& offers = *gameManager.trade->offersManager;
    std::vector<std::string> bundles;
    std::ranges::copy_if(offers.GetCategorizedActiveShopItems(), std::back_inserter(bundles),
                         [](const std::string& id) { return id.find("Bundle") != std::string::npos; });
    if (bundles.empty()) return nullptr;
    // With 3 bundles, index 3 becomes 0 again. The check for an empty list above also keeps this
    // from dividing by zero.
    shopItemIndex %= bundles.size();
    return offers.FindOffer(bundles[shopItemIndex]);
}

void BundleLobbyButton::UpdateButton() {
    const Offer* offer = GetShopItemData();
    place.SetActive(offer != nullptr);
    // The card is rebuilt only for another id. Since shownID survives hiding, a bundle that comes
    // back finds its old card still there.
    if (!offer || offer->id() == shownID || offer->credittradeitems().empty()) return;
    shownID = offer->id();
    place.DestroyChildren();
    const ItemCard card = AddItemCard(place, offer->credittradeitems(0).metaid(), object.Rect().Area().Size());
    card.item.object.Rect().Stretch();
    card.item.object.Add<Button>().Clicked.Add([this] { OnClick(); });
    card.item.object.Add<ButtonSound>(*gameManager.audioManager);
}

void BundleLobbyButton::OnClick() {
    // Asked for anew rather than remembered from drawing, because the offers may have been
    // refreshed since.
    const Offer* offer = GetShopItemData();
    if (!offer) return;
    gameManager.customMetricsManager->LogEvent("store_monetization/bundle_lobby_button_clicked",
                                               EventParameters().Add("shop_item_id", offer->id()));
    ShowShopItemMarketingPopup(gameManager, *offer, {});
}

}  // namespace zandrel
