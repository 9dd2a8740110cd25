// What the shop sells, and who is how far.

#include <algorithm>

#include "Configuration.pb.h"

#include "backend/GameRules.h"
#include "backend/Office.h"
#include "backend/Times.h"
#include "backend/economy/Adverts.h"
#include "backend/economy/Deals.h"
#include "backend/economy/Quests.h"
#include "backend/economy/Rankings.h"
#include "backend/economy/Seasons.h"
#include "backend/functions/GameFunctions.h"
#include "backend/matches/MatchRewards.h"
#include "core/Clock.h"
#include "rules/configuration/ConfigurationManager.h"
#include "schema/DateText.h"
#include "system/Secure.h"

namespace zandrel {

namespace {

// Named in two places: IsForSale lets it go without a price, and PurchaseShopItem takes advert
// points for it.
constexpr const char* CHEST_FOR_ADVERTS = "ShopItemAdRoadFreeChest";
/// Comes along with the first purchase for gems, and cannot be bought itself.
constexpr const char* FIRST_PURCHASE_BONUS = "ShopItemFirstPurchaseBonus";

struct Trade {
    MetaID item;
    int count;
};

/// An offer as this player can have it.
struct Offer {
    // Refers into the loaded configuration, so an offer must not outlive it.
    const ::Shop::ShopItemData& data;
    std::vector<Trade> price;
    std::vector<Trade> goods;
};

std::vector<Trade> ReadTrades(const google::protobuf::RepeatedPtrField<::Shop::TradeItem>& items) {
    std::vector<Trade> trades;
    for (const auto& item : items)
        trades.push_back({item.metaid(), static_cast<int>(item.count())});
    return trades;
}

// For deals, which are kept as JSON. A missing field throws a JSON exception here, not a
// `Refusal`.
std::vector<Trade> ReadTrades(const Json& items) {
    std::vector<Trade> trades;
    for (const Json& item : items)
        trades.push_back({item.at("metaID").get<MetaID>(), item.at("count").get<int>()});
    return trades;
}

// Price and goods of an ordinary item come straight from the configuration, those of a deal from
// what was made for this player. An id the configuration lacks is NotFound; a deal the player does
// not have at present is NotNow.
Offer FindOffer(FunctionCall& call, const std::string& id) {
    const ::Shop::ShopItemData* data = call.office.rules.Configuration().GetShopItemData(id);
    if (!data) throw Refusal("NotFound");
    const Deals deals(call.OwnBelongings());
    if (deals.KindOf(id) == Deals::Kind::NONE) {
        return {*data, ReadTrades(data->debittradeitems()), ReadTrades(data->credittradeitems())};
    }
    const Json* made = deals.Find(id);
    if (!made) throw Refusal("NotNow");
    return {*data, ReadTrades(made->at("debitTradeItems")), ReadTrades(made->at("creditTradeItems"))};
}

// --- Who may buy what, and when -------------------------------------------------------------------------------------

/// Some days from when the player reached a level, and perhaps again later.
bool IsInLevelWindow(const Account& account, const ::Shop::ShopItemData_MetaLevelRestriction& rule, std::int64_t now) {
    const Json& moments = account.document.at("metaLevelTimestamps");
    const auto reached = moments.find(std::to_string(rule.metalevel()));
    if (reached == moments.end()) return false;
    std::int64_t passed = now - reached->get<std::int64_t>() - rule.showafterdays() * MS_PER_DAY;
    // With a repetition the window opens anew each period. Take showafterdays 2, maxdays 1 and
    // repeatafterdays 7: ten days after the level, 8 days have passed, 8 % 7 = 1, and that is
    // still within; half a day later it is not. Zero means no repetition, and must not reach the
    // division.
    if (rule.repeatafterdays() != 0) passed %= rule.repeatafterdays() * MS_PER_DAY;
    return passed >= 0 && passed <= rule.maxdays() * MS_PER_DAY;
}

/// Deals can be had once a day, and the special offer once.
bool WasBoughtToday(FunctionCall& call, const Json& purchases) {
    // Purchase times are in seconds and the clock in milliseconds; both become whole UTC days. A
    // purchase at 86399 s falls on day 0, so at 86400000 ms, one second later, day 1 has begun and
    // the deal can be had again.
    const std::int64_t lastDay = purchases.at("lastPurchaseTime").get<std::int64_t>() * 1000 / MS_PER_DAY;
    return lastDay >= call.office.clock.UtcMilliseconds() / MS_PER_DAY;
}

bool AreKeysFull(FunctionCall& call) {
    // Timed keys are granted up to now before the count is read, or the check would go by an old
    // count. So asking this can change the account.
    GrantTimedKeys(call.OwnAccount(), call.office.rules, call.office.clock.UtcMilliseconds());
    const Json& most = call.office.rules.Numbers().at("timedKeys").at("Chest").at("most");
    return call.OwnAccount().document.at("chestsAndKeys").at("unearnedChestKeys") >= most;
}

// A trade with a count of zero is no price, so a list with entries can still mean free.
bool HasPrice(const Offer& offer) {
    return std::ranges::any_of(offer.price, [](const Trade& trade) { return trade.count > 0; });
}

/// It was made in the morning, and the player may have brought the item to its highest level since.
bool SellsUselessPoints(FunctionCall& call, const Offer& offer) {
    // Only deals of the day that cost something are looked at: a free one may be taken even if its
    // points are of no use.
    if (!HasPrice(offer) || Deals(call.OwnBelongings()).KindOf(offer.data.id()) != Deals::Kind::DAILY) return false;
    const Treasury treasury(call.OwnBelongings());
    const std::vector<MetaID> useful = treasury.ItemsToUpgrade();
    // Useless is what the player owns but can no longer upgrade. An item not owned yet passes,
    // whether or not the list has it.
    return std::ranges::any_of(offer.goods, [&](const Trade& trade) {
        return treasury.Owns(trade.item) && std::ranges::find(useful, trade.item) == useful.end();
    });
}

void CheckGoods(FunctionCall& call, const Offer& offer) {
    if (SellsUselessPoints(call, offer)) throw Refusal("NotNow");
    const Treasury treasury(call.OwnBelongings());
    for (const Trade& trade : offer.goods) {
        if (trade.item == MetaID::UNEARNED_REGULAR_KEYS && AreKeysFull(call)) throw Refusal("NotNow");
        const auto& entry = call.office.rules.Configuration().GetConfigData(trade.item);
        const bool isLook =
            entry.has_characterskindata() || entry.has_emotedata() || entry.has_markdata() || entry.has_tombstonedata();
        // A look that is already owned refuses the whole offer. Other items may be bought again,
        // unless the offer has its unlockrestriction set.
        if ((isLook || offer.data.unlockrestriction()) && treasury.Owns(trade.item)) throw Refusal("NotNow");
        const bool hasGuardian = !entry.has_characterskindata() ||
                                 call.OwnAccount().FindGuardian(entry.characterskindata().charactermetaid());
        if (!hasGuardian) throw Refusal("NotNow");
    }
}

/// Free are the deals of the day and what adverts bring. Whatever else has no price is not for sale.
bool IsForSale(FunctionCall& call, const Offer& offer) {
    const ::Shop::ShopItemData& data = offer.data;
    const bool mayBeFree = !data.rewardedadid().empty() || data.id() == CHEST_FOR_ADVERTS ||
                           Deals(call.OwnBelongings()).KindOf(data.id()) != Deals::Kind::NONE;
    return data.productid().empty() && (HasPrice(offer) || mayBeFree);
}

// Runs before adverts, price and goods are booked. NotAllowed means the item is not sold this way
// at all; NotNow means that the time, earlier purchases or the player's belongings stand against
// it.
void CheckOffer(FunctionCall& call, const Offer& offer) {
    const ::Shop::ShopItemData& data = offer.data;
    if (!IsForSale(call, offer)) throw Refusal("NotAllowed");
    const std::int64_t now = call.office.clock.UtcMilliseconds();
    const std::string date = ToDateText(now);
    const Account& account = call.OwnAccount();
    // Dates are compared as text, and the last day counts: what ends today can still be bought
    // today.
    const bool isOver = !data.enddate().empty() && data.enddate() < date;
    const bool isInTime = data.startdate() <= date && !isOver;
    const bool isInWindow =
        !data.has_metalevelrestriction() || IsInLevelWindow(account, data.metalevelrestriction(), now);
    if (!isInTime || !isInWindow) throw Refusal("NotNow");

    const Json states = account.state.value("shopItemStates", Json::object());
    // Without an entry the item was never bought, and neither limit applies. A most of 0 is no
    // limit; with 3, a count of 3 refuses the fourth purchase.
    if (const auto purchases = states.find(data.id()); purchases != states.end()) {
        const auto most = data.maxpurchasecountrestriction();
        if (most != 0 && purchases->at("purchaseCount").get<std::int64_t>() >= most) throw Refusal("NotNow");
        const bool isDeal = Deals(call.OwnBelongings()).KindOf(data.id()) != Deals::Kind::NONE;
        if (isDeal && WasBoughtToday(call, *purchases)) throw Refusal("NotNow");
    }
    CheckGoods(call, offer);
}

/// Returns what a screen shows of it.
Json GiveFirstPurchaseBonus(FunctionCall& call) {
    Json& purchases = call.OwnAccount().notes["purchases"];
    purchases = purchases.is_null() ? 1 : purchases.get<int>() + 1;
    call.changes.Properties({{"number_purchases", std::to_string(purchases.get<int>())}});
    const auto* bonus = call.office.rules.Configuration().GetShopItemData(FIRST_PURCHASE_BONUS);
    // The count goes up with each purchase for gems, so it is 1 just once. The next one makes it 2
    // and gets an empty list.
    if (purchases != 1 || !bonus) return Json::array();
    Treasury treasury(call.OwnBelongings());
    for (const Trade& trade : ReadTrades(bonus->credittradeitems()))
        treasury.Give(trade.item, trade.count, FIRST_PURCHASE_BONUS, Treasury::Occasion::PURCHASE);
    Json chests = treasury.Shown();
    for (Json& chest : chests)
        chest["tags"] = {"firstPurchase"};
    return chests;
}

/// The player has decided about what was on the screen: not about what a new day or season calls by the same name.
void CheckIsAsSeen(const FunctionCall& call, const Offer& offer) {
    constexpr std::size_t MOST_TRADES = 20;
    // Compares what the caller sent under this name with the offer as it stands now, the order of
    // the trades included. A caller that sends no list is not held to it.
    const auto differs = [&](const char* name, const std::vector<Trade>& trades) {
        Json described = Json::array();
        for (const Trade& trade : trades)
            described.push_back({{"metaID", trade.item}, {"count", trade.count}});
        return Has(call.data, name) && ListOf(call.data, name, MOST_TRADES) != described;
    };
    const bool isForSeason = std::ranges::any_of(offer.goods, [](const Trade& trade) {
        return trade.item == MetaID::BATTLE_PASS_PREMIUM_TRACK || trade.item == MetaID::BATTLE_PASS_TIER_UNLOCK;
    });
    const auto* season = RunningSeason(call.office.rules, call.office.clock.UtcMilliseconds());
    // Matters only for goods that belong to a season, while one is running and if the caller named
    // one. A tier chosen on the screen of the last season is thus refused in the next.
    const bool isOfOtherSeason =
        isForSeason && season && Has(call.data, "season") && TextOf(call.data, "season") != season->id();
    if (differs("debitTradeItems", offer.price) || differs("creditTradeItems", offer.goods) || isOfOtherSeason)
        throw Refusal("OfferChanged");
}

// Whatever depends on the offer is settled first: the version, the offer itself, whether it is as
// seen, whether it may be bought. Only then come adverts, price, goods, bonus and the record of
// the purchase.
Json PurchaseShopItem(FunctionCall& call) {
    call.office.rules.CheckVersion(call.data);
    const Offer offer = FindOffer(call, TextOf(call.data, "shopItemID"));
    CheckIsAsSeen(call, offer);
    CheckOffer(call, offer);

    const std::string& id = offer.data.id();
    if (!offer.data.rewardedadid().empty()) Adverts(call.OwnBelongings()).Watch(offer.data.rewardedadid());
    if (id == CHEST_FOR_ADVERTS) Adverts(call.OwnBelongings()).PayPointsForChest();
    Treasury treasury(call.OwnBelongings());
    // The whole price is paid before anything is given, so if a payment throws, no goods have been
    // handed out.
    for (const Trade& trade : offer.price)
        treasury.Pay(trade.item, trade.count, id);
    for (const Trade& trade : offer.goods)
        treasury.Give(trade.item, trade.count, id, Treasury::Occasion::PURCHASE);

    Json chests = treasury.Shown();
    const bool costsGems = std::ranges::any_of(
        offer.price, [](const Trade& trade) { return trade.item == MetaID::GEMS && trade.count > 0; });
    if (costsGems) {
        for (const Json& chest : GiveFirstPurchaseBonus(call))
            chests.push_back(chest);
    }

    // Null before the first purchase. The new value is worked out from the old count before it
    // replaces it. CheckOffer reads both fields next time: the count for the limit, the time for
    // once a day.
    Json& purchases = call.OwnAccount().state["shopItemStates"][id];
    purchases = {{"purchaseCount", purchases.is_null() ? 1 : purchases.at("purchaseCount").get<int>() + 1},
                 {"lastPurchaseTime", call.office.clock.GetUnixTime()}};
    call.changes.UserState(call.OwnAccount(), "shopItemStates/" + id);
    Json reply{{"credited", true},
               {"transactionID", NewGuid()},
               {"usdAmount", 0},
               {"chestsContents", chests},
               {"events", call.OwnAccount().document["events"]}};
    treasury.Describe(reply);
    return reply;
}

// The reply is empty: new deals reach the player through the reported changes. These are made only
// if Renew answers true, and then for both states together.
Json RefreshDailyDeals(FunctionCall& call) {
    if (Deals(call.OwnBelongings()).Renew()) {
        call.changes.UserState(call.OwnAccount(), "dailyDealState");
        call.changes.UserState(call.OwnAccount(), "specialOfferState");
    }
    return Json::object();
}

/// The player has seen these deals today.
Json Stamp(FunctionCall& call) {
    const Json stamps = ObjectOf(call.data, "stamps");
    const Deals deals(call.OwnBelongings());
    for (const auto& [id, time] : stamps.items()) {
        if (deals.KindOf(id) != Deals::Kind::DAILY || !deals.Find(id)) throw Refusal("NotAllowed");
        // The time that was sent is not used, the server's clock is. It is noted in milliseconds,
        // unlike the time of a purchase.
        call.OwnAccount().state["stampStates"][id] = {{"time", call.office.clock.UtcMilliseconds()}};
        call.changes.UserState(call.OwnAccount(), "stampStates/" + id);
    }
    return Json::object();
}

Json ReadNews(FunctionCall& call) {
    Json& seen = call.OwnAccount().document["newsVersion"];
    // The number only goes up: with 7 noted, a late call with 5 leaves 7.
    seen = std::max(seen.get<std::int64_t>(), NumberOf(call.data, "newsVersion", 0, INT32_MAX));
    return Json::object();
}

// --- For an advert that was watched ---------------------------------------------------------------------------------

Json RedeemKeys(FunctionCall& call) {
    Adverts(call.OwnBelongings()).Watch("keys");
    const auto& values = call.office.rules.Configuration().Configuration().globaldata().rewardedadvalues();
    Treasury treasury(call.OwnBelongings());
    // The caller names how many keys, and the configuration gives the least and the most.
    treasury.AddKeys(static_cast<int>(
        NumberOf(call.data, "keysToGrant", values.minkeysforrewardedad(), values.maxkeysforrewardedad())));
    Json reply = Json::object();
    treasury.Describe(reply);
    return reply;
}

Json RedeemScrolls(FunctionCall& call) {
    Adverts(call.OwnBelongings()).Watch("scrolls");
    const auto& amounts = call.office.rules.Configuration().Configuration().globaldata().rewardedadvalues();
    Treasury treasury(call.OwnBelongings());
    // The other way round from RedeemKeys: the caller picks the item, and the amount comes from
    // the configuration alone.
    treasury.AddPoints(static_cast<MetaID>(NumberOf(call.data, "metaId", 1, INT32_MAX)),
                       static_cast<int>(amounts.rewardamounts().at("scrolls")));
    Json reply = Json::object();
    treasury.Describe(reply);
    return reply;
}

Json GetAnotherQuest(FunctionCall& call) {
    Adverts(call.OwnBelongings()).Watch("extraQuest");
    // The group has to be dealt first, because the reply looks up its data in the account by the
    // id answered here.
    const std::string group = Quests(call.OwnBelongings()).DealAnother();
    return {{"questGroupId", group}, {"dailyQuestGroupUserData", call.OwnAccount().document["questGroups"][group]}};
}

Json ExchangeDeal(FunctionCall& call) {
    const Adverts areAllowed(call.OwnBelongings());
    const std::string id = TextOf(call.data, "dailyDealIdToRefresh");
    const Json offer = Deals(call.OwnBelongings()).Exchange(id);
    // The purchase record under the id that was sent is reported as well as the deals, since
    // CheckOffer goes by both.
    call.changes.UserState(call.OwnAccount(), "shopItemStates/" + id);
    call.changes.UserState(call.OwnAccount(), "dailyDealState");
    return {{"newShopItemObject", offer}};
}

// --- Who is how far -------------------------------------------------------------------------------------------------

Json GetLeaderboardRanks(FunctionCall& call) {
    // The caller names a guardian by its object type, of at most 16 bits. The standings go by
    // MetaID, so it is translated first.
    const auto type = static_cast<ObjectType>(NumberOf(call.data, "characterID", 0, UINT16_MAX));
    const std::int64_t guardian = call.office.rules.Configuration().GetMetaID(type);
    return DescribeStandings(call.office, guardian, call.uid);
}

// The names clients call, each with its function. Two are easily mixed up:
// RefreshDailyDealShopItemDatas renews the deals, while RefreshDailyDeal exchanges a single one.
constexpr GameFunction SHOP_FUNCTIONS[] = {
    {"PurchaseShopItem", PurchaseShopItem},
    {"RefreshDailyDealShopItemDatas", RefreshDailyDeals},
    {"Stamp", Stamp},
    {"ReadNews", ReadNews},
    {"GetLeaderboardRanks", GetLeaderboardRanks},
    {"RefreshDailyDeal", ExchangeDeal},
    {"GetAnotherDailyQuest", GetAnotherQuest},
    {"RedeemKeyRewardedAd", RedeemKeys},
    {"RedeemScrollRewardedAd", RedeemScrolls},
};

}  // namespace

std::span<const GameFunction> ShopFunctions() {
    return SHOP_FUNCTIONS;
}

}  // namespace zandrel
