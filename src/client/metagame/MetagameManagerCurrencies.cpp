/*
 * Keeps the player's balances and key counts and tells analytics and listeners when they change.
 * Plain currencies live in one map, while regular, victory and bonus keys have inventories of
 * their own with grant timers. A backend reply enters through ParseCurrencyAndChestData and goes
 * on to ReadKeys and UpdateChestsAndKeyData; single changes go through SetCurrencyBalance.
 * Analytics events carry differences, so the old count must be read before the new one is stored.
 */
#include <algorithm>
#include <cmath>
#include <utility>

#include "ConfigData.pb.h"
#include "MetaID.pb.h"
#include "Shop.pb.h"

#include "accounts/CustomMetricsManager.h"
#include "accounts/DataWrapper.h"
#include "client/app/GameManager.h"
#include "client/metagame/MetagameManager.h"
#include "core/LoggerBase.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

// A currency without an entry reads as 0, and the lookup adds none.
int MetagameManager::GetRawCurrencyValue(MetaID currency) const {
    const auto balance = currencyBalances.find(currency);
    return balance == currencyBalances.end() ? 0 : balance->second;
}

int MetagameManager::GetCurrencyBalance(MetaID currency) const {
    switch (currency) {
        case MetaID::GEMS:
            // Gems are held in two entries and read as one sum: 30 in GEMS and 20 in
            // CURRENCY_PAID_GEMS give 50. SetCurrencyBalance with GEMS writes the first entry
            // alone.
            return GetRawCurrencyValue(MetaID::GEMS) + GetRawCurrencyValue(MetaID::CURRENCY_PAID_GEMS);
        case MetaID::REGULAR_KEYS:
            return regularKeys.earnedKeys;
        case MetaID::VICTORY_KEYS:
            return victoryKeys.earnedKeys;
        default:
            return GetRawCurrencyValue(currency);
    }
}

void MetagameManager::SetCurrencyBalance(MetaID currency, int value, const std::string& source) {
    // The source doubles as an event id. Regular keys whose source names an event in
    // userEventDatas go to that event's own count, and the regular inventory and analytics are
    // left alone.
    if (currency == MetaID::REGULAR_KEYS && userEventDatas.Find(source)) {
        if (SetSeasonKeys(source, value)) EventChanged.Raise(source);
        return;
    }
    const bool isKey = currency == MetaID::REGULAR_KEYS || currency == MetaID::VICTORY_KEYS;
    // Bound to the stored number itself, so that the exchange below writes through it. A currency
    // not seen before enters the map as 0, and setting it to 0 then ends at the next check without
    // an event.
    int& balance = currency == MetaID::REGULAR_KEYS   ? regularKeys.earnedKeys
                   : currency == MetaID::VICTORY_KEYS ? victoryKeys.earnedKeys
                                                      : currencyBalances[currency];
    if (balance == value) return;
    // The exchange stores the new value and hands back the old one, so going from 120 to 100
    // reports -20.
    const int change = value - std::exchange(balance, value);
    gameManager.customMetricsManager->analytics.SendVirtualCurrencyEvent(source, NameOf(currency), change);
    if (isKey) KeysChangedEvent.Raise(currency == MetaID::REGULAR_KEYS ? regularKeys : victoryKeys);
    CurrencyChangedEvent.Raise();
}

// Gives the first price the player cannot pay, or none. Just coins and gems are compared; another
// currency or a skin as the price is logged and does not count as short.
std::optional<MetaID> MetagameManager::FindShortCurrency(const ::Shop::ShopItemData& offer) const {
    for (const auto& price : offer.debittradeitems()) {
        const auto item = static_cast<MetaID>(price.metaid());
        const auto& data = Shared().configurationManager->GetConfigData(item);
        if (item == MetaID::COINS || item == MetaID::GEMS) {
            if (GetCurrencyBalance(item) < static_cast<std::int64_t>(price.count())) return item;
        } else if (data.has_currencydata() || data.has_characterskindata()) {
            Log().Error("Tried to CanAfford item: {0} which is not handled.", NameOf(price.metaid()));
        }
    }
    return std::nullopt;
}

// Acts on character skins and passes over other items in silence.
void MetagameManager::CreditTradeItems(const std::vector<MetaID>& items) {
    for (const MetaID item : items) {
        const auto& data = Shared().configurationManager->GetConfigData(item);
        if (!data.has_characterskindata()) continue;
        const auto& skin = data.characterskindata();
        UnlockSkin(static_cast<MetaID>(skin.charactermetaid()), skin.skinid());
    }
}

// Takes nothing away: a skin is logged as an error, other items are ignored.
void MetagameManager::DebitTradeItems(const std::vector<MetaID>& items) const {
    for (const MetaID item : items) {
        if (!Shared().configurationManager->GetConfigData(item).has_characterskindata()) continue;
        Log().Error("Tried to debit item: {0} which is not allowed.", NameOf(item));
    }
}

// A type that is neither VICTORY nor BONUS gets the regular keys. The reference is to the
// manager's own inventory, so changes made through it last.
KeyInventory& MetagameManager::GetKeyInventory(KeyType type) {
    return type == KeyType::VICTORY ? victoryKeys : type == KeyType::BONUS ? bonusKeys : regularKeys;
}

void MetagameManager::UpdateKeyTimerLocally(KeyInventory& keys) {
    // Now gives milliseconds and the key inventories count in seconds, hence the division.
    if (keys.GrantDueKeys(Now() / 1000)) KeysChangedEvent.Raise(keys);
}

int MetagameManager::GetClaimableBonusKeys() {
    if (bonusKeys.lastGrantTime <= 0) return 0;
    // Only whole grants count, and a clock that stands before the last grant gives 0 instead of a
    // negative number.
    const double grants = std::max(0.0, std::floor(bonusKeys.GrantsSince(Now() / 1000)));
    // The count is set afresh, not added to, so repeated calls do not pile up. With 2.7 grants of
    // 3 keys and a limit of 5, two whole grants make 6 and the limit cuts them to 5. The limit is
    // applied before the cast, while a huge product still fits a double.
    bonusKeys.earnedKeys = static_cast<int>(
        std::min<double>(grants * bonusKeys.keyGrantAmount, static_cast<double>(bonusKeys.maxUnearnedKeys)));
    return bonusKeys.earnedKeys;
}

void MetagameManager::UpdateChestsAndKeyData(const KeyNumbers& numbers) {
    regularKeys.unearnedKeys = numbers.unearnedChestKeys;
    regularKeys.lastGrantTime = numbers.lastChestKeyGrantTime;
    regularKeys.earnedKeys = numbers.earnedChestKeys;
    regularKeys.recentlyGrantedUnearnedKeys = numbers.grantedUnearnedChestKeys;
    victoryKeys.unearnedKeys = numbers.unearnedVictoryKeys;
    victoryKeys.lastGrantTime = numbers.lastVictoryKeyGrantTime;
    victoryKeys.earnedKeys = numbers.earnedVictoryKeys;
    victoryKeys.recentlyGrantedUnearnedKeys = numbers.grantedUnearnedVictoryKeys;
    // Without a bonus grant time the former one stays. The regular and victory numbers are stored
    // by now, so a listener to any of the three events sees them complete.
    if (numbers.lastBonusKeyGrantTime > 0) {
        bonusKeys.lastGrantTime = numbers.lastBonusKeyGrantTime;
        KeysChangedEvent.Raise(bonusKeys);
    }
    KeysChangedEvent.Raise(regularKeys);
    KeysChangedEvent.Raise(victoryKeys);
}

void MetagameManager::ParseCurrencyAndChestData(const DataWrapper& reply, const std::string& source) {
    ReadKeys(reply, source);
    ParseRewardsInbox(reply);
    // A reply without chest contents leaves those of the last chest in place.
    if (reply.ContainsKey("chestContents")) {
        lastChestContents = GetInventoryListFromData(reply.GetChildDataList("chestContents"));
    }
}

void MetagameManager::ReadKeys(const DataWrapper& reply, const std::string& source) {
    const auto keys = reply.GetChildData("chestsAndKeys");
    if (!keys) {
        Log().Warn("MetagameManager ConsumeKeysAndChestsData  chestsAndKeys missing");
        return;
    }
    // For counts; the grant times below are passed on without this cast to int.
    const auto number = [&](const char* name) { return static_cast<int>(keys->GetNumber(name)); };
    // The earned counts stand at the top of the reply, the other numbers inside chestsAndKeys.
    const auto earnedChestKeys = static_cast<int>(reply.GetNumber("earnedChestKeys"));
    const auto earnedVictoryKeys = static_cast<int>(reply.GetNumber("earnedVictoryKeys"));
    FirebaseAnalyticsManager& analytics = gameManager.customMetricsManager->analytics;
    // Both events must go out before UpdateChestsAndKeyData overwrites the counts they are
    // measured against. Unlike in SetCurrencyBalance, a difference of 0 is sent too.
    analytics.SendVirtualCurrencyEvent(source, "RegularKeys", earnedChestKeys - regularKeys.earnedKeys);
    analytics.SendVirtualCurrencyEvent(source, "VictoryKeys", earnedVictoryKeys - victoryKeys.earnedKeys);
    UpdateChestsAndKeyData({.earnedChestKeys = earnedChestKeys,
                            .unearnedChestKeys = number("unearnedChestKeys"),
                            .grantedUnearnedChestKeys = number("grantedUnearnedChestKeys"),
                            .earnedVictoryKeys = earnedVictoryKeys,
                            .unearnedVictoryKeys = number("unearnedVictoryKeys"),
                            .grantedUnearnedVictoryKeys = number("grantedUnearnedVictoryKeys"),
                            .lastChestKeyGrantTime = keys->GetNumber("lastChestKeyGrantTime"),
                            .lastVictoryKeyGrantTime = keys->GetNumber("lastVictoryKeyGrantTime"),
                            .lastBonusKeyGrantTime = keys->GetNumber("lastBonusKeyGrantTime")});
}

}  // namespace zandrel
