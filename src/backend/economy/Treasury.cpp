/*
 * Carries out what an account gains and pays, from single balances to whole chests. Give looks up
 * what kind of thing an item is and passes it on: to Add, AddKeys or AddPoints for amounts, to Own
 * for a new item or look, to OpenChest for a chest. A chest draws its contents and books them
 * through the same methods, so a gift can end in a chest but a chest never opens another. Changes
 * land directly in the account held by the surroundings, while Show gathers beside them the list
 * of what the screen presents. Describe belongs after the gifts and payments, since it copies the
 * balances as they stand.
 */
#include "backend/economy/Treasury.h"

#include <algorithm>

#include "Configuration.pb.h"

#include "backend/GameRules.h"
#include "backend/accounts/Accounts.h"
#include "backend/accounts/Changes.h"
#include "backend/economy/Quests.h"
#include "backend/economy/Seasons.h"
#include "backend/matches/MatchRewards.h"
#include "core/Random.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

constexpr int HIGHEST_LEVEL = 10;

bool IsLook(MetaID item) {
    return item == MetaID::NEW_EMOTE_UNLOCK || item == MetaID::NEW_MARK_UNLOCK || item == MetaID::NEW_TOMBSTONE_UNLOCK;
}

// Adds the costs of levels 2 to 10, nine in all. Each of them needs an entry in the game data,
// because the result is dereferenced directly.
int PointsToTheTop() {
    int points = 0;
    for (int level = 2; level <= HIGHEST_LEVEL; ++level)
        points += GameData::GetUpgradeCost(level)->points;
    return points;
}

}  // namespace

// --- Balances -------------------------------------------------------------------------------------------------------

void Treasury::Add(MetaID currency, int amount, const std::string& source) {
    // An amount of zero reports no change, so Pay may call this even when the free balance is
    // empty.
    if (amount == 0) return;
    around.account.SetBalance(currency, around.account.BalanceOf(currency) + amount);
    around.changes.Currency(around.account, currency, source);
}

// Takes from the free balance first and only for gems also from the bought ones. With 30 free and
// 50 bought gems, a price of 45 takes 30 free and 15 bought; a price of 90 is refused.
void Treasury::Pay(MetaID currency, int amount, const std::string& source) {
    // Bought gems go last.
    const std::int64_t free = around.account.BalanceOf(currency);
    const std::int64_t bought = currency == MetaID::GEMS ? around.account.BalanceOf(MetaID::CURRENCY_PAID_GEMS) : 0;
    // Checked before either balance is touched, so a refusal leaves both as they were. A negative
    // amount would otherwise turn the payment into a gain.
    if (amount < 0 || free + bought < amount) throw Refusal("NotEnough");
    const int paidFree = static_cast<int>(std::min<std::int64_t>(free, amount));
    Add(currency, -paidFree, source);
    // Negative on purpose: 30 - 45 takes 15 from the bought gems.
    if (amount > paidFree) Add(MetaID::CURRENCY_PAID_GEMS, paidFree - amount, source);
}

void Treasury::AddKeys(int keys) {
    if (keys == 0) return;
    const auto* season = RunningSeason(around.rules, around.now);
    // Without a season the keys are an ordinary currency; with one they are counted in the record
    // of that event instead.
    if (!season) return Add(MetaID::REGULAR_KEYS, keys, "");
    KeepEventRecords(around.account, around.rules, around.now);
    // The record has to exist by now, as EventRecordOf refuses an event without one. The reference
    // points into the account, so the sum below is stored at once.
    Json& balance = EventRecordOf(around.account, season->id())["keys"];
    balance = balance.get<int>() + keys;
    around.changes.SeasonKeys(season->id(), balance);
}

// New points wait as unspent; what has been spent on the item stays as it is.
void Treasury::AddPoints(MetaID item, int points) {
    Json& owned = around.account.ItemOf(item);
    owned["unspent"] = owned["unspent"].get<int>() + points;
    around.changes.Item(owned);
}

void Treasury::Describe(Json& reply) {
    // Comes before the copying below, or keys that have just come due would be lacking in the
    // reply.
    GrantTimedKeys(around.account, around.rules, around.now);
    const Json& document = around.account.document;
    for (const char* member : {"gems", "earnedChestKeys", "earnedVictoryKeys", "chestsAndKeys", "upgradePoints"})
        reply[member] = document.at(member);
    // Clients take a reply without any balance for a failure and leave the keys as they are.
    reply["coins"] = std::max<std::int64_t>(1, document.at("coins").get<std::int64_t>());
}

// --- Gifts ----------------------------------------------------------------------------------------------------------

void Treasury::Show(MetaID chest, const std::vector<Content>& contents) {
    // Appends one entry per call, so three chests in one gift are shown as three, in the order of
    // opening. A gift without a chest comes with UNINITIALIZED, and an amount of 0 stands for a
    // new item or look.
    Json list = Json::array();
    for (const Content& content : contents)
        list.push_back({{"metaID", content.item}, {"spent", 0}, {"unspent", content.amount}});
    shown.push_back({{"chestType", chest}, {"tags", Json::array()}, {"chestContents", list}});
}

// Tests the items with rules of their own first, so they take their own way whatever data their
// configuration entry holds; only then does the kind of entry decide.
void Treasury::Give(MetaID item, int count, const std::string& source, Occasion occasion) {
    const auto& entry = around.rules.Configuration().GetConfigData(item);
    const bool isScroll = item == MetaID::CURRENCY_ABILITY_SCROLLS || item == MetaID::CURRENCY_CHARACTER_SCROLLS;
    if (item == MetaID::REGULAR_KEYS || item == MetaID::VICTORY_KEYS) {
        // If a victory key were worth 3, two of them would add 6 keys.
        const int worth = item == MetaID::VICTORY_KEYS ? around.rules.Numbers().at("victoryKeyIsWorth").get<int>() : 1;
        AddKeys(count * worth);
    } else if (item == MetaID::UNEARNED_REGULAR_KEYS) {
        Json& keys = around.account.document["chestsAndKeys"];
        // Fills up to the most instead of adding, so count plays no part.
        keys["unearnedChestKeys"] = around.rules.Numbers().at("timedKeys").at("Chest").at("most");
    } else if (item == MetaID::BATTLE_PASS_PREMIUM_TRACK) {
        BuySeason();
    } else if (item == MetaID::BATTLE_PASS_TIER_UNLOCK) {
        // Only a result of zero is refused; any other number of steps goes through.
        if (UnlockTiers(around.account, CurrentSeason(), count) == 0) throw Refusal("NotNow");
    } else if (entry.has_currencydata()) {
        Add(item, count, source);
        // Scrolls are shown even when bought, other currencies only when claimed.
        if (isScroll || occasion == Occasion::CLAIM) Show(MetaID::UNINITIALIZED, {{item, count}});
    } else if (entry.has_chestdata()) {
        // Each chest draws for itself, and the count of misses moves on between one and the next.
        for (int chest = 0; chest < count; ++chest)
            OpenChest(item, source);
    } else if (IsLook(item)) {
        GiveLook(item, source);
    } else {
        GiveItem(item, count, source, occasion);
    }
}

// Makes sure of the event records too, so callers can go straight on to the record of the season
// they get.
const ::EventData::EventData& Treasury::CurrentSeason() const {
    const auto* season = RunningSeason(around.rules, around.now);
    if (!season) throw Refusal("NotNow");
    KeepEventRecords(around.account, around.rules, around.now);
    return *season;
}

void Treasury::BuySeason() {
    const std::string& season = CurrentSeason().id();
    // A reference into the record: setting it marks the season as paid, and a second purchase is
    // refused before PayFinished gives any keys.
    Json& isPaid = EventRecordOf(around.account, season)["paid"];
    if (isPaid.get<bool>()) throw Refusal("NotNow");
    isPaid = true;
    AddKeys(Quests(around).PayFinished(season));
}

void Treasury::GiveItem(MetaID item, int count, const std::string& source, Occasion occasion) {
    const auto& entry = around.rules.Configuration().GetConfigData(item);
    if (!Owns(item)) {
        // A count above 1 becomes the spent points of the new item: 20 starts it with 20, while 1
        // starts it with none.
        Own(item, count > 1 ? count : 0);
        Show(MetaID::UNINITIALIZED, {{item, 0}});
    } else if (occasion == Occasion::PURCHASE) {
        AddPoints(item, count);
    } else {
        const char* kind = entry.objectdata().isplayer()   ? "guardian"
                           : entry.has_characterskindata() ? "skin"
                                                           : "other";
        // Claiming something owned gives one chest whatever the count, chosen by the kind of item.
        OpenChest(GameRules::ItemNamed(around.rules.Numbers().at("chestForOwned").at(kind)), source);
    }
}

// Skins are kept by skin ID in the list of their guardian, not as items, so without the guardian
// there is no skin either.
bool Treasury::Owns(MetaID item) const {
    const auto& entry = around.rules.Configuration().GetConfigData(item);
    if (!entry.has_characterskindata()) return around.account.Owns(item);
    const Json* guardian = around.account.FindGuardian(entry.characterskindata().charactermetaid());
    if (!guardian) return false;
    const Json& skins = guardian->at("skins");
    return std::ranges::find(skins, Json(entry.characterskindata().skinid())) != skins.end();
}

// The spent points count for items only; a skin has none. The guardian is checked before anything
// is stored.
void Treasury::Own(MetaID item, int spentPoints) {
    const auto& entry = around.rules.Configuration().GetConfigData(item);
    if (entry.has_characterskindata()) {
        const auto& skin = entry.characterskindata();
        if (!around.account.FindGuardian(skin.charactermetaid())) throw Refusal("NotNow");  // it waits for its wearer
        around.account.GuardianOf(skin.charactermetaid())["skins"].push_back(skin.skinid());
    } else {
        Json& owned = around.account.AddItem(item, entry.objectdata().isplayer());
        owned["spent"] = spentPoints;
        around.changes.Item(owned);
    }
    around.changes.NewTag(around.account, NameOf(item));
}

// Prefers looks the player can use: those of no particular guardian or of one the player has. The
// rest are returned only when none of these is left.
std::vector<MetaID> Treasury::MissingLooks(MetaID kind) const {
    std::vector<MetaID> own;  // of the player's guardians
    std::vector<MetaID> others;
    for (const auto& entry : around.rules.Configuration().Configuration().configdatas()) {
        const bool fits = kind == MetaID::NEW_EMOTE_UNLOCK
                              ? entry.has_emotedata() && !entry.emotedata().isdefaultemote()
                          : kind == MetaID::NEW_MARK_UNLOCK
                              ? entry.has_markdata()
                              : entry.has_tombstonedata() && !entry.tombstonedata().isdefaulttombstone();
        const MetaID item = entry.metaid();
        if (!fits || !around.rules.Configuration().IsEnabled(item) || around.account.Owns(item)) continue;
        // One of the three is present here, because entries that don't fit were skipped above.
        const MetaID guardian = entry.has_emotedata()  ? entry.emotedata().charactermetaid()
                                : entry.has_markdata() ? entry.markdata().charactermetaid()
                                                       : entry.tombstonedata().charactermetaid();
        const bool isForPlayer = guardian == MetaID::UNINITIALIZED || around.account.FindGuardian(guardian);
        (isForPlayer ? own : others).push_back(item);
    }
    return own.empty() ? others : own;
}

// Tries the wanted kind, then all three in turn; meeting the wanted one twice does no harm, as it
// is then still empty. The look is already owned on return, so callers only have to show it.
MetaID Treasury::FindNewLook(MetaID wantedKind) {
    for (const MetaID kind :
         {wantedKind, MetaID::NEW_EMOTE_UNLOCK, MetaID::NEW_MARK_UNLOCK, MetaID::NEW_TOMBSTONE_UNLOCK}) {
        const std::vector<MetaID> looks = MissingLooks(kind);
        if (looks.empty()) continue;
        const MetaID look = around.random.Pick(looks);
        Own(look, 0);
        return look;
    }
    return MetaID::UNINITIALIZED;
}

void Treasury::GiveLook(MetaID kind, const std::string& source) {
    const MetaID look = FindNewLook(kind);
    // Can't go round in circles, because OpenChest calls FindNewLook itself and never this method.
    if (look == MetaID::UNINITIALIZED) return OpenChest(MetaID::CHEST_COMMON, source);
    Show(MetaID::UNINITIALIZED, {{look, 0}});
}

// --- Chests ---------------------------------------------------------------------------------------------------------

int Treasury::Draw(const Json& range) {
    // Both ends can be drawn: [10, 20] asks for Int(10, 21).
    return around.random.Int(range.at(0), range.at(1).get<int>() + 1);
}

// At least 1, since DrawNewItem divides by it.
int Treasury::RarityOf(MetaID item) const {
    return std::max<int>(1, around.rules.Configuration().GetConfigData(item).raritydata().raritytype());
}

void Treasury::OpenChest(MetaID chest, const std::string& source) {
    const Json& rule = around.rules.Numbers().at("chests").at(Declared(chest));
    std::vector<Content> contents;
    const auto addMoney = [&](MetaID currency, int amount) {
        if (amount == 0) return;
        Add(currency, amount, source);
        contents.push_back({currency, amount});
    };
    // Points are drawn before the new item, so an item found in this chest isn't among those that
    // could get points from it.
    addMoney(MetaID::COINS, Draw(rule.at("coins")));
    addMoney(MetaID::GEMS, rule.value("gems", 0));
    DrawPoints(rule, contents);
    Json& misses = around.account.notes["chestsWithoutNewItem"];
    // DrawNewItem reads the old count before it is replaced. Finding an item sets it to 0; any
    // other outcome, also when nothing is left to find, adds 1.
    misses = DrawNewItem(rule, contents) ? 0 : misses.get<int>() + 1;
    if (around.random.Double() < rule.at("look").get<double>()) {
        const std::vector<MetaID> kinds{MetaID::NEW_EMOTE_UNLOCK, MetaID::NEW_MARK_UNLOCK,
                                        MetaID::NEW_TOMBSTONE_UNLOCK};
        // The kind picked is only the first wish, as FindNewLook moves on to others.
        const MetaID look = FindNewLook(around.random.Pick(kinds));
        if (look != MetaID::UNINITIALIZED) contents.push_back({look, 0});
    }
    Show(chest, contents);
}

std::vector<MetaID> Treasury::ItemsToUpgrade() const {
    // Worked out once, at the first call, so the game data must be loaded by then.
    static const int MOST = PointsToTheTop();
    std::vector<MetaID> items;
    for (const Json& owned : around.account.document.at("upgradePoints")) {
        const auto item = owned.at("metaID").get<MetaID>();
        const auto& entry = around.rules.Configuration().GetConfigData(item);
        if (!entry.objectdata().isplayer() && !entry.has_abilitydata()) continue;
        // Unspent points count as well: an item that only waits to be upgraded to the top gets no
        // more.
        if (owned.at("spent").get<int>() + owned.at("unspent").get<int>() < MOST) items.push_back(item);
    }
    return items;
}

// Gives each stack to a different item, the first one to the guardian in lastGuardian if that can
// still use points. With three stacks and two items left, it stops after two.
void Treasury::DrawPoints(const Json& rule, std::vector<Content>& contents) {
    const auto favourite = around.account.notes.at("lastGuardian").get<MetaID>();
    for (int stack = 0; stack < rule.at("stacks").get<int>(); ++stack) {
        std::vector<MetaID> items = ItemsToUpgrade();
        std::erase_if(items, [&](MetaID item) {
            return std::ranges::any_of(contents, [item](const Content& content) { return content.item == item; });
        });
        if (items.empty()) return;
        const bool getsFavourite = stack == 0 && std::ranges::find(items, favourite) != items.end();
        const MetaID item = getsFavourite ? favourite : around.random.Pick(items);
        const int points = Draw(rule.at("points"));
        AddPoints(item, points);
        contents.push_back({item, points});
    }
}

std::vector<MetaID> Treasury::MissingItems(const std::vector<MetaID>& items, int highestRarity) const {
    std::vector<MetaID> missing;
    for (const MetaID item : items) {
        // Items of the medal road are left out, so chests don't give them.
        const bool isHere = RarityOf(item) <= highestRarity && !around.rules.IsOnMedalRoad(item);
        if (isHere && !around.account.Owns(item)) missing.push_back(item);
    }
    return missing;
}

bool Treasury::DrawNewItem(const Json& rule, std::vector<Content>& contents) {
    const double misses = around.account.notes.at("chestsWithoutNewItem");
    const double afterMiss = around.rules.Numbers().at("chanceAfterMiss");
    // Grows with each chest that held nothing new: 0.1 with 0.5 per miss is 0.3 after four misses,
    // as 0.1 * (1 + 4 * 0.5).
    const double chance = rule.at("newItem").get<double>() * (1 + misses * afterMiss);
    if (around.random.Double() >= chance) return false;

    const int rarity = rule.at("rarity");
    const std::vector<MetaID> guardians = MissingItems(around.rules.Guardians(), rarity);
    const std::vector<MetaID> abilities = MissingItems(around.rules.Abilities(), rarity);
    // The coin is tossed only when both lists hold something and the chest isn't for guardians
    // alone. Without any guardian left, even such a chest turns to abilities.
    const bool takesGuardian =
        !guardians.empty() && (rule.value("onlyGuardians", false) || abilities.empty() || around.random.Chance(0.5F));
    const std::vector<MetaID>& items = takesGuardian ? guardians : abilities;
    if (items.empty()) {  // nothing left to find
        // Works on a copy, since the rule belongs to the configuration. The extra stack goes to an
        // item that has no points from this chest yet.
        Json once = rule;
        once["stacks"] = 1;
        DrawPoints(once, contents);
        return false;
    }
    // Rarity 1 weighs 1 and rarity 4 weighs 0.25, so the first is four times as likely.
    const auto seldomIfRare = [this](MetaID found) { return 1.0 / RarityOf(found); };
    const MetaID item = around.random.PickByWeight(items, seldomIfRare);
    Own(item, 0);
    contents.push_back({item, 0});
    return true;
}

}  // namespace zandrel
