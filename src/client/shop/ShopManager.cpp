/*
 * Decides whether an offer may be shown, and carries a purchase from the first tap to the
 * backend's reply. StartPurchase stops at what forbids the purchase, then goes through Confirm or
 * straight to Purchase, which sends the trade; the reply reaches OnPurchased, which ends in an
 * error or in ShowPurchased. Offers are handed on by copy once a dialog or a request is in
 * between, because the list they come from can be refreshed meanwhile. The statistics along the
 * way share Source and the balances, and the cost has to be worked out before the reply changes
 * those balances.
 */
#include "client/shop/ShopManager.h"

#include <algorithm>
#include <cstdint>

#include "ConfigData.pb.h"
#include "EventData.pb.h"
#include "Shop.pb.h"
#include "UserState.pb.h"

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "accounts/NoAnswer.h"
#include "accounts/UserStateManager.h"
#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/TimeManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/rewards/OpenChestModel.h"
#include "client/rewards/RewardChecks.h"
#include "client/rewards/Rewards.h"
#include "client/shop/Goods.h"
#include "client/shop/OffersManager.h"
#include "client/shop/PurchaseDialogs.h"
#include "client/shop/Trade.h"
#include "client/ui/Closeable.h"
#include "client/ui/DialogManager.h"
#include "core/LoggerBase.h"
#include "protocol/GameVersion.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/MetaIDType.h"

namespace zandrel {

namespace {

using Offer = ::Shop::ShopItemData;

constexpr std::int64_t DAY = 24 * 3600 * 1000;
constexpr const char* OFFER_CHANGED = "Backend/OfferChanged";

// Starts as an array and not as a null value, so that a free offer with no prices still sends an
// empty list.
DataWrapper::Json DescribeTrades(const google::protobuf::RepeatedPtrField<::Shop::TradeItem>& items) {
    auto trades = DataWrapper::Json::array();
    for (const auto& item : items)
        trades.push_back({{"metaID", static_cast<int>(item.metaid())}, {"count", item.count()}});
    return trades;
}

// Drops the counts and keeps order and duplicates: OnPurchased passes on which kinds changed, not
// by how much.
std::vector<MetaID> KindsOf(const google::protobuf::RepeatedPtrField<::Shop::TradeItem>& items) {
    std::vector<MetaID> kinds;
    for (const auto& item : items)
        kinds.push_back(static_cast<MetaID>(item.metaid()));
    return kinds;
}

// Looks at the kind alone, whatever the count.
bool HasCredit(const Offer& offer, MetaID item) {
    return std::ranges::any_of(offer.credittradeitems(),
                               [item](const auto& credit) { return static_cast<MetaID>(credit.metaid()) == item; });
}

// True as soon as one chest has the item. Each chest's rewardList is dereferenced, so it must be
// set.
bool Holds(const OpenChestModel& chests, MetaID item) {
    return std::ranges::any_of(chests.openChestDatas, [item](const OpenChestModel::OpenChestData& chest) {
        return std::ranges::count(*chest.rewardList, item, &InventoryItem::metaID) > 0;
    });
}

}  // namespace

std::string ShopManager::Text(const std::string& id) const {
    return Translate(gameManager.object, id);
}

// --- What can be bought ----------------------------------------------------------------------------------------------

bool ShopManager::CheckRestrictions(const Offer& offer) const {
    const MetagameManager& metagame = *gameManager.metagameManager;
    if (offer.gameversionrestriction() > GAME_VERSION) return false;
    const auto& states = gameManager.userStateManager->State().shopitemstates();
    const auto state = states.find(offer.id());
    // Zero means no limit. A player without a stored state for this offer has not bought it yet,
    // so the limit cannot be reached.
    const std::int64_t most = offer.maxpurchasecountrestriction();
    if (most != 0 && state != states.end() && state->second.purchasecount() >= most) return false;
    if (offer.has_metalevelrestriction()) {
        if (metagame.GetMetaLevel() < offer.metalevelrestriction().metalevel()) return false;
        // Where the level has no timestamp, the bounds are both 0, and any present time lies after
        // the end: the offer is refused.
        const TimeBounds bounds = GetTimeBoundsForMetaLevelRestriction(offer);
        const std::int64_t now = gameManager.timeManager->UtcNow();
        if (now < bounds.start || now > bounds.end) return false;
    }
    // One owned character or ability among the goods is enough to refuse the whole offer. Goods of
    // other types are not looked at, so owning them does not matter.
    return !offer.unlockrestriction() || std::ranges::none_of(offer.credittradeitems(), [&](const auto& credit) {
        const auto item = static_cast<MetaID>(credit.metaid());
        const MetaIDType type = GetMetaIDType(Shared().configurationManager->GetConfigData(item));
        return (type == MetaIDType::CHARACTER || type == MetaIDType::ABILITY) && metagame.IsOwned(item);
    });
}

ShopManager::TimeBounds ShopManager::GetTimeBoundsForMetaLevelRestriction(const Offer& offer) const {
    const auto& restriction = offer.metalevelrestriction();
    const std::int64_t reached = gameManager.metagameManager->GetMetaLevelTimestamp(restriction.metalevel());
    if (reached == 0) return {};
    const std::int64_t now = gameManager.timeManager->UtcNow();
    // The time since the offer opened, negative while it is still to come; the start then lies
    // ahead of now. Level reached on day 10 with showafterdays 2: on day 11 this is -1 day, and
    // the start is day 12.
    std::int64_t open = now - reached - restriction.showafterdays() * DAY;
    // Leaves the time since the latest opening. Reached on day 10, shown after 2 days, repeated
    // after 7, there for 3: on day 21 the 9 days since the first opening become 2, so the bounds
    // are day 19 to day 22. On day 23 they are still 19 to 22, and the offer is hidden until day
    // 26.
    if (restriction.repeatafterdays() != 0) open %= restriction.repeatafterdays() * DAY;
    return {now - open, now - open + restriction.maxdays() * DAY};
}

// --- Buying ----------------------------------------------------------------------------------------------------------

void ShopManager::StartPurchase(const std::string& shopItemID, bool showConfirmation, std::string season) {
    // Looked up by its ID at this moment, so a screen that was drawn earlier cannot bring in an
    // offer that is gone.
    const Offer* offer = gameManager.trade->offersManager->FindOffer(shopItemID);
    if (!offer) {
        Log().Error("Could not find ShopItemData for: {0}", shopItemID);
        return ShowError("");
    }
    // Logged ahead of the checks below, so views that end in a refusal are counted too.
    LogStore("item_detail_viewed", StandardParameters(*offer));
    // With a full pool, an offer that gives these keys is turned down before the price is looked
    // at.
    const bool areKeysThere = gameManager.metagameManager->GetKeyInventory(KeyType::REGULAR).IsPoolFull();
    if (areKeysThere && HasCredit(*offer, MetaID::UNEARNED_REGULAR_KEYS))
        return gameManager.dialogManager->Tell("Shop/KeysAreThere/Title", "Shop/KeysAreThere/Body");
    if (const auto missing = gameManager.metagameManager->FindShortCurrency(*offer)) return ShowCannotAfford(*missing);
    const auto* running = gameManager.metagameManager->GetActiveBattlePassEvent();
    // A season that the caller names is kept. With none named and none running it stays empty, and
    // is sent like that.
    if (season.empty() && running) season = running->id();
    showConfirmation ? Confirm(*offer, season) : Purchase(*offer, season);
}

void ShopManager::Confirm(const Offer& offer, const std::string& season) {
    // As the player sees it: a new day may have another one by that name.
    const auto confirmed = [this, wanted = offer, season] {
        // A free offer has no price entry, so reading the first one without this test would go out
        // of range. The sound follows the first price alone.
        if (!wanted.debittradeitems().empty()) {
            const auto currency = static_cast<MetaID>(wanted.debittradeitems(0).metaid());
            if (currency == MetaID::COINS) gameManager.audioManager->PlaySound(SoundType::PURCHASE_COINS);
            if (currency == MetaID::GEMS) gameManager.audioManager->PlaySound(SoundType::PURCHASE_GEMS);
        }
        Purchase(wanted, season);
        // Raised once the request has been handed over, and not for purchases that skip the
        // confirmation.
        PurchaseStarted.Raise(wanted);
    };
    // Taken now, so that the event for closing shows the same balances and cost as when the dialog
    // opened.
    const EventParameters parameters = StandardParameters(offer);
    const char* question = IsFree(offer) ? "Shop/Dialog/TakeGiftTitle" : "Shop/Dialog/ConfirmPurchaseTitle";
    gameManager.dialogManager->ShowFramed<PurchaseConfirmationDialogContent>(Text(question))
        .Initialize(offer, confirmed, [this, parameters] { LogStore("item_detail_closed", parameters); });
}

/// The last one that has it today.
std::optional<ShopUIModel::Category> ShopManager::FindShelfWith(MetaID item) const {
    OffersManager& offers = *gameManager.trade->offersManager;
    std::optional<ShopUIModel::Category> found;
    int shelf = 0;
    // An empty ID ends a shelf and moves the count on. From "a", "", "b" the offer b is on shelf
    // 1, DAILY_DEALS. The order of Category must therefore match the order of this list.
    for (const std::string& id : offers.GetCategorizedActiveShopItems()) {
        const Offer* offer = offers.FindOffer(id);
        if (id.empty()) ++shelf;
        // The loop goes on after a hit, so a later shelf replaces an earlier one.
        if (offer && HasCredit(*offer, item) && offers.CanBeBoughtToday(id))
            found = static_cast<ShopUIModel::Category>(shelf);
    }
    return found;
}

/// Leads to what sells more of it, or else to a road that gives some to everybody.
void ShopManager::ShowCannotAfford(MetaID currency) {
    struct Place {
        bool hasSome;
        OverlayState panel;
        const char* name;
        std::shared_ptr<UIModel> model;
    };
    LobbyUIManager& lobby = *gameManager.lobbyUIManager;
    const auto shelf = FindShelfWith(currency);
    // In order of preference: the first place that has something and that the lobby can open wins.
    // The last has no condition of its own, but CanOpen can still rule it out.
    const Place places[] = {
        {shelf.has_value(), OverlayState::SHOP, "Lobby/Menu/Shop",
         shelf ? std::make_shared<ShopUIModel>(*shelf) : nullptr},
        {gameManager.metagameManager->GetActiveBattlePassEvent() != nullptr, OverlayState::BATTLE_PASS, "Quests/Season",
         nullptr},
        {true, OverlayState::MEDAL_ROAD, "MedalRoad/Title", nullptr},
    };
    const Place* found =
        std::ranges::find_if(places, [&](const Place& place) { return place.hasSome && lobby.CanOpen(place.panel); });
    const bool isThere = found != std::end(places);
    const std::string name = Text(LocalizationManager::MakeMetaNameLocID(currency, *Shared().configurationManager));
    std::string message =
        Translate(gameManager.object, "Shop/Dialog/CannotAffordMessage", {{"currencyShortName", name}});
    // Of the three places, the shop alone carries a model, so this line is added for the battle
    // pass and the medal road.
    if (isThere && !found->model) message += "\n" + Text("Shop/Dialog/EarnedHere");
    std::function<void()> open;
    // The place is copied, because the array is gone by the time the button is pressed. With no
    // place found, open stays empty and the button says OK.
    if (isThere) open = [&lobby, place = *found] { lobby.PushUI(place.panel, place.model); };
    gameManager.dialogManager->ShowOneButton(Text("Shop/Dialog/CannotAffordTitle"), message,
                                             Text(isThere ? found->name : "Generic/OK"), open);
}

void ShopManager::Purchase(const Offer& offer, const std::string& season) {
    Closeable& spinner = gameManager.dialogManager->ShowLoadingSpinner();
    LogStore("purchase_start", StandardParameters(offer));
    // The day and both sides of the trade go along with the ID, as this client has them.
    gameManager.backendService->PurchaseShopItem(
        {.shopItemID = offer.id(),
         .nowDays = gameManager.timeManager->UtcNowDays(),
         .debitTradeItems = DescribeTrades(offer.debittradeitems()),
         .creditTradeItems = DescribeTrades(offer.credittradeitems()),
         .season = season},
        // A copy: what the player gets can change the offers, and so does a new day.
        [this, bought = offer, cost = AddCostToEventParameters({}, offer), spinner = Ref<Closeable>(&spinner),
         buyer = gameManager.backendService->GetPlayerID()](const DataWrapper& reply) {
            // The spinner goes away whoever is signed in by now. The rest is skipped if the player
            // has changed since the request, or one player's goods would be entered for another.
            if (spinner) spinner->Close();
            if (buyer == gameManager.backendService->GetPlayerID()) OnPurchased(reply, bought, cost);
        });
}

/// The cost is that from before: what was paid is no longer among the balances.
void ShopManager::OnPurchased(const DataWrapper& reply, const Offer& offer, const EventParameters& cost) {
    if (!DrovanBackendService::IsSuccess(reply)) {
        // After NO_ANSWER the player's data is not loaded here: ShowError leads to ShowUncertain,
        // which does so when its dialog is closed.
        const std::string reason = DrovanBackendService::GetErrorMessage(reply);
        ShowError(reason);
        if (reason == OFFER_CHANGED) gameManager.trade->offersManager->Refresh();
        // The player may have spent it in another program.
        if (reason != NO_ANSWER) gameManager.backendService->LoadUserData({});
        return PurchaseFailed.Raise(offer, reason);
    }
    // A reply without this field counts as credited; it has to be there and false to stop here.
    if (reply.ContainsKey("credited") && !reply.GetBoolean("credited")) {
        Log().Error("ShopManager purchase failed for {0} (did you forget to upload the config?): {1}", offer.id(),
                    reply.AsJSONString());
        return;
    }
    LogStore("purchase_complete", AddSourceAndBalances(cost).Add("shop_item_id", offer.id()));
    MetagameManager& metagame = *gameManager.metagameManager;
    // The offer gives just the kinds; the reply itself is handed to the parsing steps that follow.
    metagame.CreditTradeItems(KindsOf(offer.credittradeitems()));
    metagame.DebitTradeItems(KindsOf(offer.debittradeitems()));
    metagame.ParseCurrencyAndChestData(reply, offer.id());
    metagame.ParseMetaGameInventory(reply);
    metagame.TakeBoughtEvents(reply);
    ShowPurchased(reply, offer);
}

// One branch at most is taken. Scrolls come before the chest screen, even if the same reply holds
// other chests, and the plain dialog is left for replies without chests. Regular keys get no
// dialog at all.
void ShopManager::ShowPurchased(const DataWrapper& reply, const Offer& offer) {
    auto chests = std::make_shared<OpenChestModel>(reply);
    RewardChecks& checks = *gameManager.rewards->rewardChecks;
    if (Holds(*chests, MetaID::CURRENCY_ABILITY_SCROLLS)) {
        checks.StartCheckForUnassignedScrolls(MetaID::CURRENCY_ABILITY_SCROLLS, Source)->Execute({});
    } else if (Holds(*chests, MetaID::CURRENCY_CHARACTER_SCROLLS)) {
        checks.StartCheckForUnassignedScrolls(MetaID::CURRENCY_CHARACTER_SCROLLS, Source)->Execute({});
    } else if (!chests->openChestDatas.empty()) {
        gameManager.lobbyUIManager->PushUI(OverlayState::OPEN_CHEST, chests);
    } else if (!HasCredit(offer, MetaID::UNEARNED_REGULAR_KEYS)) {
        gameManager.dialogManager->ShowFramed<PurchasedDialogContent>(Text("Shop/Dialog/PurchaseSuccessTitle"))
            .Initialize(offer);
    }
    // The offer is still good after this, since it refers to the copy that the callback in
    // Purchase holds. Listeners are told after the refresh has been asked for.
    gameManager.trade->offersManager->Refresh();
    PurchaseSucceeded.Raise(offer);
}

void ShopManager::ShowError(const std::string& reason) const {
    // Silence is not a refusal, so it must not be reported as a failed purchase.
    if (reason == NO_ANSWER) return ShowUncertain();
    // The backend names a text of ours.
    const std::string why = reason.empty() ? "" : "\n" + Text(reason);
    gameManager.dialogManager->ShowOneButton(Text("Shop/Dialog/PurchaseErrorTitle"),
                                             Text("Shop/Dialog/PurchaseErrorMessage") + why, Text("Generic/OK"));
}

void ShopManager::ShowUncertain(std::function<void()> closed) const {
    // The data is asked for before the caller's step runs, but that step does not wait for it to
    // arrive.
    const auto look = [this, closed = std::move(closed)] {
        gameManager.backendService->LoadUserData({});
        if (closed) closed();
    };
    gameManager.dialogManager->Tell("Shop/Uncertain/Title", "Shop/Uncertain/Body", {}, look);
}

// --- Statistics ------------------------------------------------------------------------------------------------------

void ShopManager::LogStore(const char* event, const EventParameters& parameters) const {
    // The name is put together here: "purchase_start" is logged as
    // "store_monetization/purchase_start".
    gameManager.customMetricsManager->LogEvent(std::string("store_monetization/") + event, parameters, true);
}

void ShopManager::LogStoreOpened(const char* openedBy) const {
    LogStore("store_opened", AddSourceAndBalances({}).Add("source_of_store_opening", openedBy));
}

EventParameters ShopManager::AddSourceAndBalances(EventParameters parameters) const {
    // The stated return type hands Add a 64-bit number, whatever type the balance itself has.
    const auto balance = [this](MetaID currency) -> std::int64_t {
        return gameManager.metagameManager->GetRawCurrencyValue(currency);
    };
    return parameters.Add("source", Source)
        .Add("coin_balance", balance(MetaID::COINS))
        .Add("unpaid_gem_balance", balance(MetaID::GEMS))
        .Add("paid_gem_balance", balance(MetaID::CURRENCY_PAID_GEMS));
}

EventParameters ShopManager::StandardParameters(const Offer& offer) const {
    return AddCostToEventParameters(AddSourceAndBalances({}).Add("shop_item_id", offer.id()), offer);
}

/// Free gems go first.
EventParameters ShopManager::AddCostToEventParameters(EventParameters parameters, const Offer& offer) const {
    std::int64_t coins = 0;
    std::int64_t freeGems = 0;
    std::int64_t paidGems = 0;
    for (const auto& price : offer.debittradeitems()) {
        const std::int64_t count = price.count();
        if (static_cast<MetaID>(price.metaid()) == MetaID::COINS) coins = count;
        if (static_cast<MetaID>(price.metaid()) == MetaID::GEMS) {
            // A price of 100 gems with 30 free ones gives 30 free and 70 paid; with 250 free ones
            // it gives 100 and 0. This depends on the balance at the time of the call, which is
            // why Purchase works it out before sending.
            freeGems = std::min<std::int64_t>(count, gameManager.metagameManager->GetRawCurrencyValue(MetaID::GEMS));
            paidGems = count - freeGems;
        }
    }
    return parameters.Add("coin_cost", coins)
        .Add("unpaid_gem_cost", freeGems)
        .Add("paid_gem_cost", paidGems)
        .Add("value", std::int64_t{0});
}

}  // namespace zandrel
