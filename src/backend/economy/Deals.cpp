/*
 * Fills the shop of an account with daily deals and special offers, drawn at random from the
 * configuration. Renew makes both when a new day has come and writes them into the account's
 * state, where Find and Exchange look them up, so it has to run before them. Exchange replaces a
 * daily deal that was bought today by a fresh one. MakeDailyDeals and MakeSpecialOffer store
 * nothing themselves; they go by what the player owns or can still upgrade.
 */
#include "backend/economy/Deals.h"

#include <algorithm>
#include <cmath>

#include "Configuration.pb.h"

#include "backend/GameRules.h"
#include "backend/Times.h"
#include "backend/accounts/Accounts.h"
#include "core/Random.h"
#include "rules/configuration/ConfigurationManager.h"

namespace zandrel {

namespace {

using Shelf = ::Shop::ShopCategoryData;
using DailyDeals = ::Shop::ShopCategoryData_DailyDealShopItemPicker;
using Deal = ::Shop::ShopCategoryData_DailyDealShopItemPicker_DailyDealData;
using SpecialOffers = ::Shop::ShopCategoryData_SpecialOfferShopItemPicker;

// The place is added to this, which gives ShopItemDailyDeal0 to ShopItemDailyDeal5. KindOf knows
// daily deals by this beginning, so no special offer may share it.
constexpr const char* FIRST_DAILY_DEAL = "ShopItemDailyDeal";
constexpr int NUM_DAILY_DEALS = 6;

/// The first stage of its kind on any shelf; an empty one when there is none.
template <class Stage>
const Stage& FindStage(const GameRules& rules, bool (Shelf::ShopItemPickerData::*has)() const,
                       const Stage& (Shelf::ShopItemPickerData::*get)() const) {
    for (const Shelf& shelf : rules.Configuration().Configuration().shopcategorydatas4()) {
        for (const auto& stage : shelf.shopitempickerdatas()) {
            if ((stage.*has)()) return (stage.*get)();
        }
    }
    // The default instance lives as long as the program, so the reference stays good. Its lists
    // are empty, and callers that loop over them simply find nothing.
    return Stage::default_instance();
}

const DailyDeals& DailyDealsOf(const GameRules& rules) {
    using Stage = Shelf::ShopItemPickerData;
    return FindStage<DailyDeals>(rules, &Stage::has_dailydealshopitempicker, &Stage::dailydealshopitempicker);
}

const SpecialOffers& SpecialOffersOf(const GameRules& rules) {
    using Stage = Shelf::ShopItemPickerData;
    return FindStage<SpecialOffers>(rules, &Stage::has_specialoffershopitempicker, &Stage::specialoffershopitempicker);
}

Json TradeItem(MetaID item, int count) {
    return {{"metaID", item}, {"count", count}};
}

Json MakeOffer(const std::string& id, const Json& debit, const Json& credits) {
    return {{"id", id}, {"debitTradeItems", Json::array({debit})}, {"creditTradeItems", credits}};
}

}  // namespace

bool Deals::Renew() {
    const std::int64_t today = around.now / MS_PER_DAY;
    Json& lastDay = around.account.notes["dealDay"];
    const std::int64_t last = lastDay;
    const std::int64_t latestDay = around.span.latest / MS_PER_DAY;
    // With last at 200 and today at 199 nothing is renewed, unless last lies more than a day
    // beyond span.latest: with latestDay at 150, 200 is above 151, and the deals would otherwise
    // stay old until day 201.
    if (today <= last && last <= latestDay + 1) return false;  // a clock that was set back brings no second deal
    lastDay = today;

    // The whole state is replaced, so the list of exchanged deals starts anew as well.
    around.account.state["dailyDealState"] = {{"time", around.now}, {"shopItemDatas", MakeDailyDeals()}};
    Json offers = Json::array();
    for (const std::string& id : SpecialOffersOf(around.rules).specialoffershopitemids())
        offers.push_back(MakeSpecialOffer(id));
    around.account.state["specialOfferState"] = {{"creationTime", around.now}, {"shopItemDatas", offers}};
    return true;
}

Deals::Kind Deals::KindOf(const std::string& offerID) const {
    if (offerID.starts_with(FIRST_DAILY_DEAL)) return Kind::DAILY;
    const auto& offers = SpecialOffersOf(around.rules).specialoffershopitemids();
    // An id that the configuration does not list is NONE, even if the account still holds such an
    // offer.
    return std::ranges::find(offers, offerID) == offers.end() ? Kind::NONE : Kind::SPECIAL;
}

const Json* Deals::Find(const std::string& offerID) const {
    for (const char* state : {"dailyDealState", "specialOfferState"}) {
        const auto offers = around.account.state.find(state);
        if (offers == around.account.state.end()) continue;
        for (const Json& offer : offers->at("shopItemDatas")) {
            // The pointer leads into the account's state, and is good until the offers there are
            // replaced.
            if (offer.at("id") == offerID) return &offer;
        }
    }
    return nullptr;
}

Json Deals::Exchange(const std::string& offerID) {
    // Indexing makes an empty entry for an offer without purchases, hence the test for null below.
    Json& purchases = around.account.state["shopItemStates"][offerID];
    // The time of purchase is in seconds and now in milliseconds, hence the factor 1000. Both
    // become day numbers, so a deal bought late yesterday does not count.
    const bool isBought =
        !purchases.is_null() && purchases.at("purchaseCount") > 0 &&
        purchases.at("lastPurchaseTime").get<std::int64_t>() * 1000 / MS_PER_DAY >= around.now / MS_PER_DAY;
    if (KindOf(offerID) != Kind::DAILY || !isBought) throw Refusal("NotNow");
    Json& deals = around.account.state["dailyDealState"];
    Json& exchanged = deals["refreshedDailyDealIds"];
    if (exchanged.is_null()) exchanged = Json::array();
    // Each deal can be exchanged once, until Renew clears the list.
    if (std::ranges::count(exchanged, Json(offerID)) > 0) throw Refusal("NotNow");
    exchanged.push_back(offerID);
    deals["dailyDealsRefreshResetDay"] = around.now / MS_PER_DAY + 1;
    // A whole set is drawn and one deal taken from it, so that the new one obeys the rules of its
    // place: ShopItemDailyDeal0, for instance, is free again. The rest of the set is dropped.
    for (const Json& offer : MakeDailyDeals()) {
        if (offer.at("id") != offerID) continue;
        *std::ranges::find(deals["shopItemDatas"], Json(offerID), [](const Json& old) { return old.at("id"); }) = offer;
        // Without this the new deal would count as bought already.
        purchases = {{"purchaseCount", 0}, {"lastPurchaseTime", 0}};
        return offer;
    }
    throw std::runtime_error("the shop has no deals");
}

// --- Deals of the day -----------------------------------------------------------------------------------------------

/// Another one each time, while there are others. The guardian played last has a deal of its own.
MetaID Deals::ItemForPoints(bool isForFavourite, const Json& otherDeals) {
    // Not empty when called from MakeDailyDeals, which leaves out deals for points when nothing
    // can be upgraded.
    const std::vector<MetaID> all = Treasury(around).ItemsToUpgrade();
    const auto favourite = around.account.notes.at("lastGuardian").get<MetaID>();
    // A guardian that can't be upgraded is not in the list, and its place then goes to another
    // item.
    if (isForFavourite && std::ranges::find(all, favourite) != all.end()) return favourite;
    // The favourite is kept out of the other places, and so is what this set already offers. When
    // nothing else is left, repeats are allowed.
    std::vector<MetaID> items = all;
    std::erase(items, favourite);
    for (const Json& deal : otherDeals)
        std::erase(items, deal.at("creditTradeItems").at(0).at("metaID").get<MetaID>());
    if (items.empty()) items = all;
    return around.random.Pick(items);
}

Json Deals::MakeDailyDeals() {
    // These point into the configuration, so a deal can be struck off by its address.
    std::vector<const Deal*> left;
    // Whoever has everything at its highest level has no use for points.
    const bool canUsePoints = !Treasury(around).ItemsToUpgrade().empty();
    for (const Deal& deal : DailyDealsOf(around.rules).dailydealdatas()) {
        const bool givesPoints =
            deal.creditmetaid() == MetaID::CURRENCY_SCROLLS || deal.creditmetaid() == MetaID::CURRENCY_ABILITY_SCROLLS;
        if (canUsePoints || !givesPoints) left.push_back(&deal);
    }
    // Kept aside for when the places have used up the deals that fit them.
    const std::vector<const Deal*> all = left;

    Json offers = Json::array();
    for (int place = 0; place < NUM_DAILY_DEALS; ++place) {
        const bool isFree = place == 0;
        const bool isForFavourite = place == 1 && canUsePoints;
        // Place 0 takes no deal that must be paid for; place 1 takes one for CURRENCY_SCROLLS, as
        // long as points are of use. The other places take any.
        const auto fits = [&](const Deal* deal) {
            const bool isForPoints = deal->creditmetaid() == MetaID::CURRENCY_SCROLLS;
            return (!isFree || !deal->mustpay()) && (isForPoints || !isForFavourite);
        };
        std::vector<const Deal*> fitting;
        std::ranges::copy_if(left, std::back_inserter(fitting), fits);
        // A deal comes up again only when no unused one fits. If none fits even so, the loop ends
        // with fewer than six deals.
        if (fitting.empty()) std::ranges::copy_if(all, std::back_inserter(fitting), fits);
        if (fitting.empty()) break;
        const Deal* deal = around.random.PickByWeight(fitting, [](const Deal* one) { return one->weight(); });
        std::erase(left, deal);

        int count =
            around.random.Int(static_cast<int>(deal->mincreditcount()), static_cast<int>(deal->maxcreditcount()) + 1);
        MetaID item = deal->creditmetaid();
        // CURRENCY_SCROLLS stands for points of some item, which is chosen here; other credits,
        // CURRENCY_ABILITY_SCROLLS among them, are offered as they are.
        if (item == MetaID::CURRENCY_SCROLLS) item = ItemForPoints(isForFavourite, offers);
        // Rounded, but at least 1, so that no place but the first is free: 10 at 0.03 each make
        // 0.3, which rounds to 0 and costs 1.
        const int price = isFree ? 0 : std::max(1, static_cast<int>(std::lround(count * deal->debitpercredit())));
        offers.push_back(MakeOffer(FIRST_DAILY_DEAL + std::to_string(place), TradeItem(deal->debitmetaid(), price),
                                   Json::array({TradeItem(item, count)})));
    }
    return offers;
}

// --- The special offer ----------------------------------------------------------------------------------------------

std::vector<MetaID> Deals::Missing(const std::vector<MetaID>& items) const {
    // What lies on the medal road is left out, just like what is owned.
    std::vector<MetaID> missing;
    std::ranges::copy_if(items, std::back_inserter(missing),
                         [&](MetaID item) { return !around.account.Owns(item) && !around.rules.IsOnMedalRoad(item); });
    return missing;
}

Json Deals::MakeSpecialOffer(const std::string& offerID) {
    struct Choice {
        MetaID item = MetaID::UNINITIALIZED;
        const ::Shop::ShopCategoryData_SpecialOfferShopItemPicker_SpecialOfferRarityExchange* exchange = nullptr;
    };
    std::vector<Choice> choices;
    // Used when no guardian or ability can be offered. Its item stays UNINITIALIZED, and its
    // exchange is the first of an entry of another type; where there are several such entries, the
    // last one counts.
    Choice otherwise;
    for (const auto& offer : SpecialOffersOf(around.rules).specialofferdatas()) {
        const bool isGuardian = offer.type() == SpecialOffers::CHARACTER;
        if (!isGuardian && offer.type() != SpecialOffers::ABILITY) {
            if (!offer.rarityexchanges().empty()) otherwise.exchange = &offer.rarityexchanges(0);
            continue;
        }
        const std::vector<MetaID> missing = Missing(isGuardian ? around.rules.Guardians() : around.rules.Abilities());
        if (missing.empty()) continue;
        // One item is drawn for each entry before the choices compete, so a kind gains nothing
        // from having more items missing.
        const MetaID item = around.random.Pick(missing);
        const auto rarity = around.rules.Configuration().GetConfigData(item).raritydata().raritytype();
        // An item whose rarity has no exchange here brings no choice.
        for (const auto& exchange : offer.rarityexchanges()) {
            if (exchange.rarity() == rarity) choices.push_back({item, &exchange});
        }
    }
    const Choice choice = choices.empty() ? otherwise : around.random.Pick(choices);
    if (!choice.exchange) throw std::runtime_error("the shop has no special offer for who has everything");
    const auto& price = choice.exchange->debittradeitem();
    Json credits = Json::array();
    // The item comes first, then whatever the exchange adds. Without an item, the credits of the
    // exchange are the whole offer.
    if (choice.item != MetaID::UNINITIALIZED) credits.push_back(TradeItem(choice.item, 1));
    for (const auto& credit : choice.exchange->credittradeitems())
        credits.push_back(TradeItem(credit.metaid(), static_cast<int>(credit.count())));
    return MakeOffer(offerID, TradeItem(price.metaid(), static_cast<int>(price.count())), credits);
}

}  // namespace zandrel
