/*
 * Answers questions about a shop offer for those who draw or sell it: its name, whom it belongs
 * to, how much it brings and whether it costs anything. The functions keep no state; they read the
 * offer's trade items and look up the rest through the hub.
 */
#include "client/shop/Goods.h"

#include <algorithm>

#include "ConfigData.pb.h"
#include "Shop.pb.h"

#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/StringFormatManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/ui/MetaIDWidgets.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

using Offer = ::Shop::ShopItemData;

const ::ConfigData::ConfigData& EntryOf(const GameManager& hub, const ::Shop::TradeItem& item) {
    return hub.sharedGameManager->configurationManager->GetConfigData(item.metaid());
}

std::string GetItemName(const GameManager& hub, MetaID item) {
    return Translate(hub.object,
                     LocalizationManager::MakeMetaNameLocID(item, *hub.sharedGameManager->configurationManager));
}

/// More than one of a single thing.
bool SellsSeveral(const Offer& offer) {
    return offer.credittradeitems_size() == 1 && offer.credittradeitems(0).count() > 1;
}

}  // namespace

// Takes the offer's own name if it has one, else builds one from the first item. An offer of 50
// scrolls for one character, with neither name nor type, gets the value "50" and the type from
// Generic/Scrolls; a single item gets just its own name.
std::string NameOfOffer(const GameManager& hub, const Offer& offer) {
    if (!offer.namelocid().empty()) return Translate(hub.object, offer.namelocid());
    if (offer.credittradeitems().empty()) return "";
    const auto& item = offer.credittradeitems(0);
    if (!NamesItsCount(offer)) return GetItemName(hub, item.metaid());
    const std::string type = !offer.typelocid().empty()                 ? Translate(hub.object, offer.typelocid())
                             : IsAbilityOrCharacter(EntryOf(hub, item)) ? Translate(hub.object, "Generic/Scrolls")
                                                                        : GetItemName(hub, item.metaid());
    return Translate(hub.object, "Shop/CurrencyValueAndType",
                     {{"value", hub.stringFormatManager->FormatInt(CountToGet(hub, item))}, {"currencyType", type}});
}

// An own name rules the count out. A type alone is enough to bring it in, even for a count of 1.
bool NamesItsCount(const Offer& offer) {
    return offer.namelocid().empty() && (!offer.typelocid().empty() || SellsSeveral(offer));
}

// For scrolls this fills in what NameOfOffer leaves out, as that says just "scrolls" when no type
// is set. A bundle has no single owner and gives an empty text.
std::string WhomItIsFor(const GameManager& hub, const Offer& offer) {
    if (offer.credittradeitems_size() != 1) return "";
    const auto& item = offer.credittradeitems(0);
    const ::ConfigData::ConfigData& entry = EntryOf(hub, item);
    if (entry.has_characterskindata()) {
        return Translate(hub.object, "Shop/CharacterSkin",
                         {{"characterName", GetItemName(hub, entry.characterskindata().charactermetaid())}});
    }
    return IsAbilityOrCharacter(entry) && SellsSeveral(offer) ? GetItemName(hub, item.metaid()) : "";
}

int CountToGet(const GameManager& hub, const ::Shop::TradeItem& item) {
    if (item.metaid() != MetaID::UNEARNED_REGULAR_KEYS) return static_cast<int>(item.count());
    const KeyInventory& keys = hub.metagameManager->GetKeyInventory(KeyType::REGULAR);
    // With room for 10 unearned keys and 4 of them there, the refill brings 6, whatever count the
    // offer states.
    return keys.maxUnearnedKeys - keys.unearnedKeys;
}

// Looks for the first ability or character with a count above 1 and reads that count as upgrade
// points already spent. A count of 1 is the plain item, and an offer with fewer than two items is
// no bundle; both give 0.
int GetInstantUpgradeLevel(const GameManager& hub, const Offer& offer) {
    if (offer.credittradeitems_size() < 2) return 0;
    const auto& goods = offer.credittradeitems();
    const auto upgraded = std::ranges::find_if(
        goods, [&hub](const auto& item) { return item.count() > 1 && IsAbilityOrCharacter(EntryOf(hub, item)); });
    if (upgraded == goods.end()) return 0;
    return hub.sharedGameManager->gameData->GetLevelFromSpentUpgradePoints(static_cast<int>(upgraded->count()));
}

// An empty price list counts as free, as does a first price item with count 0; further price items
// are not looked at.
bool IsFree(const Offer& offer) {
    return offer.debittradeitems().empty() || offer.debittradeitems(0).count() == 0;
}

}  // namespace zandrel
