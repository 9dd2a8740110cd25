/*
 * Works out which offers the shop has now and what the player's own versions of them give and
 * cost. Events from inventory, level, day and user state only mark the list as stale and raise
 * NewOffersAvailable; the next read of the list rebuilds it. A rebuild first fills personal from
 * the daily deals and special offers in the user state, then runs each category's pickers in order
 * over one list. FindOffer prefers personal to the configuration. The rest tells when a deal can
 * be bought again and which deals the player has not yet seen.
 */
#include "client/shop/OffersManager.h"

#include <algorithm>

#include "ConfigData.pb.h"
#include "Configuration.pb.h"
#include "Shop.pb.h"
#include "UserState.pb.h"

#include "accounts/DrovanBackendService.h"
#include "accounts/UserStateManager.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/TimeManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/NewTagsManager.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "core/LoggerBase.h"
#include "engine/platform/Device.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/ProtobufJson.h"

namespace zandrel {

namespace {

using Offer = ::Shop::ShopItemData;
using Picker = ::Shop::ShopCategoryData_ShopItemPickerData;

/// The backend makes it on some days only.
constexpr const char* DEAL_FOR_ADVERT = "ShopItemRewardedAd0";
constexpr const char* NO_RECORD = "Could not find UserState ShopItem: {0}";

template <class Ids>
void Append(std::vector<std::string>& items, const Ids& ids) {
    items.insert(items.end(), ids.begin(), ids.end());
}

// Gives a pointer into the container passed in, good as long as that does not change, or null if
// the id is not there.
template <class Offers>
const Offer* FindIn(const Offers& offers, const std::string& id) {
    const auto found = std::ranges::find(offers, id, [](const Offer& offer) { return offer.id(); });
    return found == offers.end() ? nullptr : &*found;
}

}  // namespace

OffersManager::OffersManager(GameManager& hub) : ClientManager(hub) {
    const auto refresh = [this] { Refresh(); };
    news.push_back(hub.metagameManager->InventoryChangedEvent.Subscribe(refresh));
    news.push_back(hub.metagameManager->MetaLevelChanged.Subscribe(refresh));
    // The tags come first, so that listeners to NewOffersAvailable, such as the shop's badge,
    // already count those of the new day.
    news.push_back(hub.timeManager->DayChanged.Subscribe([this] {
        MarkNewDeals();
        Refresh();
    }));
    news.push_back(hub.userStateManager->Changed.Subscribe([this](const std::string& path) {
        // An empty path stands for a change of the whole state, so it sets off both steps.
        if (path.empty() || path.starts_with("stamp")) MarkNewDeals();
        if (path.empty() || path.starts_with("dailyDealState") || path.starts_with("specialOfferState")) Refresh();
    }));
}

// Defined here, where the offer's type is complete: the unique pointers in personal need that to
// delete what they hold.
OffersManager::~OffersManager() = default;

void OffersManager::Refresh() {
    // The flag must be set before the event is raised, since listeners ask for the list while it
    // runs and would get the old one.
    shouldRefresh = true;
    NewOffersAvailable.Raise();
}

// Not const, because reading may rebuild. The reference leads to the member itself, so the next
// rebuild changes what the caller sees.
const std::vector<std::string>& OffersManager::GetCategorizedActiveShopItems() {
    if (shouldRefresh) RefreshShopItems();
    return categorizedActiveShopItemIDs;
}

bool OffersManager::IsActive(const std::string& shopItemID) {
    return std::ranges::count(GetCategorizedActiveShopItems(), shopItemID) > 0;
}

// Null for an id that is known nowhere. A pointer to a personal offer lasts only until the next
// rebuild or until TakeTrade replaces that offer. This does not itself rebuild a stale list.
const Offer* OffersManager::FindOffer(const std::string& shopItemID) const {
    const auto own = personal.find(shopItemID);
    return own != personal.end() ? own->second.get() : Shared().configurationManager->GetShopItemData(shopItemID);
}

void OffersManager::RefreshShopItems() {
    shouldRefresh = false;
    categorizedActiveShopItemIDs.clear();
    // Personal offers have to be filled in before the shelves, because the pickers look them up
    // there and through FindOffer.
    personal.clear();
    const auto& state = gameManager.userStateManager->State();
    for (const auto* offers : {&state.dailydealstate().shopitemdatas(), &state.specialofferstate().shopitemdatas()}) {
        for (const Offer& offer : *offers)
            TakeTrade(offer);
    }
    for (const auto& category : Shared().configurationManager->Configuration().shopcategorydatas4()) {
        List items;
        // Each picker works on what those before it left: one may list 6 offers, the next drop 2
        // that are owned, and a limit of 3 keep the first 3. Their order in the configuration
        // therefore matters.
        for (const Picker& picker : category.shopitempickerdatas())
            Pick(picker, items);
        Append(categorizedActiveShopItemIDs, items);
    }
}

// Only what is given and what it costs comes from the state; name, dates, restrictions and the
// rest stay as configured. An id that the configuration lacks is dropped.
void OffersManager::TakeTrade(const Offer& made) {
    const Offer* usual = Shared().configurationManager->GetShopItemData(made.id());
    if (!usual) return;
    auto own = std::make_unique<Offer>(*usual);
    *own->mutable_credittradeitems() = made.credittradeitems();
    *own->mutable_debittradeitems() = made.debittradeitems();
    personal[made.id()] = std::move(own);
}

void OffersManager::ReplaceDeal(const DataWrapper& deal) {
    Offer made;
    ParseJson(deal.AsJSONString(), made, UnknownMembers::IGNORED);
    // A rebuild that is still pending clears personal, so it is done before the new deal goes in.
    // Afterwards the event is raised without marking the list stale, which keeps the deal until
    // the next refresh.
    if (shouldRefresh) RefreshShopItems();  // which would forget it
    TakeTrade(made);
    NewOffersAvailable.Raise();
}

// --- How a shelf chooses ---------------------------------------------------------------------------------------------

void OffersManager::Pick(const Picker& picker, List& items) {
    // Some pickers add ids to the list, others thin out or reorder what is already there.
    const ShopManager& shop = *gameManager.trade->shopManager;
    switch (picker.picker_case()) {
        case Picker::kAllShopItemPicker:
            return Append(items, picker.allshopitempicker().shopitemids());
        case Picker::kBundleShopItemPicker:
            return Append(items, picker.bundleshopitempicker().shopitemids());
        case Picker::kLimitCountShopItemPicker:
            // The minimum matters: resize to a larger count would fill the list up with empty ids,
            // which mean the end of a group.
            items.resize(std::min<std::size_t>(items.size(), picker.limitcountshopitempicker().count()));
            return;
        case Picker::kDatedShopItemPicker: {
            const auto& ids = picker.datedshopitempicker().shopitemids();
            return PickDated({ids.begin(), ids.end()}, items);
        }
        case Picker::kModuloShopItemPicker:
            return PickWindowOfToday(picker.moduloshopitempicker().itemsperdaycount(),
                                     picker.moduloshopitempicker().itemindexoffset(), items);
        case Picker::kUnownedShopItemPicker:
            return RemoveIf(items, [this](const Offer& offer) { return IsOwnedLook(offer); });
        case Picker::kCanOwnShopItemPicker:
            return RemoveIf(items, [this](const Offer& offer) { return IsLookOfStranger(offer); });
        case Picker::kRestrictionsShopItemPicker:
            return RemoveIf(items, [&shop](const Offer& offer) { return !shop.CheckRestrictions(offer); });
        case Picker::kInAppPurchaseShopItemPicker: {
            const auto& without = picker.inapppurchaseshopitempicker().excludeplatforms();
            // On a platform that is not excluded the list stays whole; on an excluded one the
            // offers with a product id go.
            if (std::ranges::count(without, gameManager.services.device.Platform()) == 0) return;
            return RemoveIf(items, [](const Offer& offer) { return !offer.productid().empty(); });
        }
        case Picker::kDailyDealShopItemPicker:
            return PickDailyDeals(items);
        case Picker::kSpecialOfferShopItemPicker:
            if (!gameManager.userStateManager->State().has_specialofferstate()) return;
            for (const std::string& id : picker.specialoffershopitempicker().specialoffershopitemids()) {
                if (!personal.contains(id)) {
                    Log().Error(NO_RECORD, id);
                    continue;
                }
                // What was bought stays to be seen for the day. What came from elsewhere is no offer any more.
                if (!CanBeBoughtToday(id) || shop.CheckRestrictions(*FindOffer(id))) items.push_back(id);
            }
            return;
        case Picker::kEndGroupShopItemPicker:
            // An empty id marks the end of a group. A second one in a row is not added, for
            // instance when all offers of a group were removed.
            if (items.empty() || !items.back().empty()) items.emplace_back();
            return;
        case Picker::kMaxCountShopItemPicker:
            return;
        case Picker::kUnderMaxPurchaseCountShopItemPicker:
        case Picker::PICKER_NOT_SET:
            Log().Error(
                "The class: {0} does not exist but it is listed as a ShopItemPicker",
                picker.has_undermaxpurchasecountshopitempicker() ? "UnderMaxPurchaseCountShopItemPicker" : "None");
    }
}

/// The latest comes first.
void OffersManager::PickDated(const List& candidates, List& items) const {
    // Dates are compared as text, so those in the configuration must have the form that ToDateText
    // gives, and one that sorts by time. Both the first and the last date count as open, and an
    // empty end date means no end.
    const std::string now = TimeManager::ToDateText(gameManager.timeManager->UtcNow());
    std::vector<const Offer*> current;
    for (const std::string& id : candidates) {
        const Offer* offer = FindOffer(id);
        const bool isOpen = offer && offer->startdate() <= now && (offer->enddate().empty() || offer->enddate() >= now);
        if (isOpen) current.push_back(offer);
    }
    // Stable, so offers with the same start date keep the order of the configuration.
    std::ranges::stable_sort(current, std::greater(), [](const Offer* offer) { return offer->startdate(); });
    List found;
    for (const Offer* offer : current)
        found.push_back(offer->id());
    // Dated offers go in front of whatever earlier pickers put on the shelf.
    items.insert(items.begin(), found.begin(), found.end());
}

/// Each day the next ones, and after the last the first again.
void OffersManager::PickWindowOfToday(std::int64_t perDay, std::int64_t offset, List& items) const {
    const auto size = static_cast<std::int64_t>(items.size());
    if (size == 0) return;
    // The remainder is taken before the offset is added. With 5 items, 2 a day and offset 0, day 3
    // starts at 6 % 5 = 1 and shows items 1 and 2, day 4 shows 3 and 4, and day 5 starts at 0
    // again. An empty list has to return earlier, or this would divide by zero.
    const std::int64_t start = offset + gameManager.timeManager->UtcNowDays() * perDay % size;
    List window;
    // No more than the list holds, so that no item appears twice on one day.
    for (std::int64_t index = 0; index < std::min(size, perDay); ++index)
        window.push_back(items[static_cast<std::size_t>((start + index) % size)]);
    items = std::move(window);
}

void OffersManager::PickDailyDeals(List& items) {
    const auto& deals = gameManager.userStateManager->State().dailydealstate().shopitemdatas();
    std::erase_if(items, [&](const std::string& id) {
        const bool isMade = FindIn(deals, id) != nullptr;
        // Without any deals in the state nothing is logged, since then none has been made yet. The
        // deal for an advert may be missing on its own.
        if (!isMade && !deals.empty() && id != DEAL_FOR_ADVERT) Log().Error(NO_RECORD, id);
        return !isMade;
    });
}

// Ends of groups have an empty id and always stay. An id without an offer is logged and removed,
// so the condition is only asked about offers that exist.
template <class Condition>
void OffersManager::RemoveIf(List& items, Condition condition) const {
    std::erase_if(items, [&](const std::string& id) {
        const Offer* offer = id.empty() ? nullptr : FindOffer(id);
        if (!id.empty() && !offer) Log().Error("The shop has no offer {0}", id);
        return !id.empty() && (!offer || condition(*offer));
    });
}

// One owned look is enough, so a bundle with an owned and a new look counts as owned. Offers
// without looks do not.
bool OffersManager::IsOwnedLook(const Offer& offer) const {
    return std::ranges::any_of(offer.credittradeitems(), [this](const auto& credit) {
        const auto& entry = Shared().configurationManager->GetConfigData(credit.metaid());
        return entry.has_characterskindata() &&
               gameManager.metagameManager->IsSkinUnlockedForCharacter(entry.characterskindata().charactermetaid(),
                                                                       entry.characterskindata().skinid());
    });
}

/// Of a guardian that the player lacks.
bool OffersManager::IsLookOfStranger(const Offer& offer) const {
    return std::ranges::any_of(offer.credittradeitems(), [this](const auto& credit) {
        const auto& entry = Shared().configurationManager->GetConfigData(credit.metaid());
        return entry.has_characterskindata() &&
               !gameManager.metagameManager->IsOwned(entry.characterskindata().charactermetaid());
    });
}

// --- Deals of the day ------------------------------------------------------------------------------------------------

const std::vector<std::string>& OffersManager::DailyDeals() {
    // The order matters: HasFreeDeal takes the first one as the free deal.
    static const List DEALS{"ShopItemDailyDeal0", "ShopItemDailyDeal1", "ShopItemDailyDeal2",
                            "ShopItemDailyDeal3", "ShopItemDailyDeal4", "ShopItemDailyDeal5"};
    return DEALS;
}

// Limits only offers with a personal version that have been bought at least once; for others the
// answer is true.
bool OffersManager::CanBeBoughtToday(const std::string& shopItemID) const {
    const auto& states = gameManager.userStateManager->State().shopitemstates();
    const auto state = states.find(shopItemID);
    if (!personal.contains(shopItemID) || state == states.end() || state->second.purchasecount() < 1) return true;
    // Stored in seconds, while the conversion to days takes milliseconds.
    const double lastPurchase = static_cast<double>(state->second.lastpurchasetime()) * 1000;
    const int daysSince = gameManager.timeManager->UtcNowDays() - TimeManager::MillisecondsToWholeDays(lastPurchase);
    // Whole days are compared, not hours: a daily deal bought late on day 100 can be had again as
    // soon as day 101 begins. A special offer with 3 days comes back on day 103.
    return daysSince >= (IsSpecialOffer(shopItemID) ? GetSpecialOfferDays() : 1);
}

bool OffersManager::IsSpecialOffer(const std::string& shopItemID) const {
    return FindIn(gameManager.userStateManager->State().specialofferstate().shopitemdatas(), shopItemID);
}

/// Of the first shelf that has any.
double OffersManager::GetSpecialOfferDays() const {
    for (const auto& category : Shared().configurationManager->Configuration().shopcategorydatas4()) {
        for (const Picker& picker : category.shopitempickerdatas()) {
            if (picker.has_specialoffershopitempicker()) return picker.specialoffershopitempicker().specialofferdays();
        }
    }
    // Without such a picker a special offer lasts one day, like a daily deal.
    return 1;
}

bool OffersManager::HasFreeDeal() {
    const std::string& deal = DailyDeals().front();
    // IsActive comes first for another reason too: it rebuilds a stale list, so personal is up to
    // date for the calls after it.
    return IsActive(deal) ? CanBeBoughtToday(deal) : FindOffer(deal) != nullptr;
}

std::optional<std::int64_t> OffersManager::GetEndOfSpecialOffer(const std::string& shopItemID) const {
    constexpr double DAY = 24 * 3600 * 1000;
    if (!IsSpecialOffer(shopItemID)) return std::nullopt;
    // Today counts as the first day: with 3 days, 2 * 86400000 = 172800000 milliseconds are added
    // to tomorrow's start, with 1 day nothing.
    return gameManager.timeManager->UtcTommorow() + static_cast<std::int64_t>((GetSpecialOfferDays() - 1) * DAY);
}

// New means not stamped today; a stamp from an earlier day no longer counts, so each deal becomes
// new again with the day.
bool OffersManager::IsDealNew(const std::string& id) const {
    const auto& stamps = gameManager.userStateManager->State().stampstates();
    const auto stamp = stamps.find(id);
    return stamp == stamps.end() || !gameManager.timeManager->IsToday(stamp->second.time());
}

// Sets and removes tags, so it can run any number of times and always ends up matching the stamps.
void OffersManager::MarkNewDeals() const {
    for (const std::string& id : DailyDeals()) {
        if (IsDealNew(id)) {
            gameManager.newTagsManager->AddLocalNewTag(id);
        } else {
            gameManager.newTagsManager->RemoveNewTag(id);
        }
    }
}

void OffersManager::MarkDealsViewed() const {
    DataWrapper::Json stamps = DataWrapper::Json::object();
    for (const std::string& id : DailyDeals()) {
        // Only deals that were made for this player and not yet stamped today are sent, all in one
        // call. The tags are left alone here; MarkNewDeals takes them off when the stamps show up
        // in the user state.
        if (IsDealNew(id) && personal.contains(id)) stamps[id] = gameManager.timeManager->UtcNow();
    }
    if (!stamps.empty()) gameManager.backendService->CallFunction("Stamp", {{"stamps", stamps}});
}

}  // namespace zandrel
