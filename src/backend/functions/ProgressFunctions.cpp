// What a player reaches, and what comes of it: levels of items, chests, steps of a season, rewards that wait.

#include <algorithm>

#include "Configuration.pb.h"

#include "backend/GameRules.h"
#include "backend/Office.h"
#include "backend/Times.h"
#include "backend/economy/Quests.h"
#include "backend/economy/Seasons.h"
#include "backend/functions/GameFunctions.h"
#include "core/Clock.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"

namespace zandrel {

namespace {

// The range begins at 1, so 0 is not accepted as an item.
MetaID ItemOf(const Json& request, const char* name) {
    return static_cast<MetaID>(NumberOf(request, name, 1, UINT16_MAX));
}

// --- Levels of items ------------------------------------------------------------------------------------------------

Json UpgradeObject(FunctionCall& call) {
    const MetaID item = ItemOf(call.data, "MetaID");
    Treasury treasury(call.OwnBelongings());
    // A reference into the caller's account: what is written to it below is saved with the
    // account.
    Json& owned = call.OwnAccount().ItemOf(item);
    const int spent = owned["spent"];
    // Asks for the price of the level after the present one, which follows from the points spent
    // so far. No price means that there is no further level to buy.
    const auto cost = GameData::GetUpgradeCost(GameData::GetLevelFromSpentUpgradePoints(spent) + 1);
    if (!cost) throw Refusal("NotNow");
    const int unspent = owned["unspent"];
    // The points are checked before any coins are paid, and the item is written only after Pay has
    // returned.
    if (unspent < cost->points) throw Refusal("NotEnough");
    treasury.Pay(MetaID::COINS, cost->coins, "upgrade");
    // Points move from one side to the other and their sum stays the same. With 10 unspent, 6
    // spent and a cost of 4, the item ends with 6 unspent and 10 spent.
    owned["unspent"] = unspent - cost->points;
    owned["spent"] = spent + cost->points;
    call.changes.Item(owned);
    // An upgrade also counts for quests. The keys that this brings are added through the same
    // treasury.
    treasury.AddKeys(Quests(call.OwnBelongings()).CountUpgrade());
    return {{"pointData", owned}};
}

Json AssignGenericScrolls(FunctionCall& call) {
    const MetaID scrolls = ItemOf(call.data, "sourceMetaID");
    const MetaID target = ItemOf(call.data, "targetMetaID");
    const bool isForGuardian = call.office.rules.Configuration().IsCharacter(target);
    // Scrolls have to fit the target: character scrolls for a guardian, ability scrolls for
    // anything else. The client names both, so a wrong pair is refused here.
    if (scrolls != (isForGuardian ? MetaID::CURRENCY_CHARACTER_SCROLLS : MetaID::CURRENCY_ABILITY_SCROLLS)) {
        throw Refusal("NotAllowed");
    }
    // At least 1, since an amount of 0 or less would turn the payment below into nothing or a
    // gift.
    const int amount = static_cast<int>(NumberOf(call.data, "amount", 1, INT32_MAX));
    Treasury treasury(call.OwnBelongings());
    // One scroll becomes one point: the same amount is paid and added.
    treasury.Pay(scrolls, amount, OptionalText(call.data, "source"));
    treasury.AddPoints(target, amount);
    return Json::object();
}

// --- Chests and keys ------------------------------------------------------------------------------------------------

Json RequestOpenChest(FunctionCall& call) {
    // 2 stands for the chest bought with victory keys, 1 for the one bought with regular keys.
    const bool isForVictories = NumberOf(call.data, "ChestType", 1, 2) == 2;
    const MetaID keys = isForVictories ? MetaID::VICTORY_KEYS : MetaID::REGULAR_KEYS;
    const Json& rule =
        call.office.rules.Numbers().at("chestForKeys").at(isForVictories ? "VICTORY_KEYS" : "REGULAR_KEYS");
    Treasury treasury(call.OwnBelongings());
    // The price is paid before the chest is given. The name of the chest serves as the source in
    // both places and also finds the item to give.
    treasury.Pay(keys, rule.at("keys"), rule.at("chest"));
    treasury.Give(GameRules::ItemNamed(rule.at("chest")), 1, rule.at("chest"), Treasury::Occasion::CLAIM);
    // This treasury is new and has given one chest, so the first entry shown is that chest.
    Json reply{{"chestContents", treasury.Shown().at(0).at("chestContents")}};
    treasury.Describe(reply);
    return reply;
}

Json ClaimBonusKeys(FunctionCall& call) {
    const Json& rule = call.office.rules.Numbers().at("bonusKeys");
    Json& lastGrant = call.OwnAccount().document["chestsAndKeys"]["lastBonusKeyGrantTime"];
    const std::int64_t now = call.office.clock.UtcMilliseconds();
    // Counts whole periods since the last grant. The maximum with 0 covers a last grant that lies
    // in the future, which would otherwise give a negative number.
    const std::int64_t grants =
        std::max<std::int64_t>(0, now - lastGrant.get<std::int64_t>()) / (rule.at("hours").get<int>() * MS_PER_HOUR);
    // With 8 hours, an amount of 2 and at most 5, a wait of 25 hours makes 25 / 8 = 3 grants and 6
    // keys, cut to 5. The minimum is taken in 64 bits, before the cast, so a very long wait cannot
    // overflow the int.
    const auto keys = static_cast<int>(std::min<std::int64_t>(grants * rule.at("amount").get<int>(), rule.at("most")));
    if (keys == 0) throw Refusal("NotNow");
    // Waiting starts again from now. In the example, the 25th hour and the sixth key do not carry
    // over.
    lastGrant = now;
    Treasury treasury(call.OwnBelongings());
    treasury.AddKeys(keys);
    Json reply{{"bonusKeys", keys}};
    treasury.Describe(reply);
    return reply;
}

/// One legendary chest for who has registered.
Json GetRegistrationReward(FunctionCall& call) {
    Account& account = call.OwnAccount();
    Treasury treasury(call.OwnBelongings());
    // Due once, to an account with both a name and a password. If it is not due, the call is not
    // refused; nothing is given and the reply is built all the same.
    const bool isDue = !account.document["receivedRegistrationReward"].get<bool>() && !account.Name().empty() &&
                       call.office.signIns.HasPassword(call.uid);
    if (isDue) {
        treasury.Give(MetaID::CHEST_LEGENDARY, 1, "registration", Treasury::Occasion::CLAIM);
        // Set in the same account that receives the chest, so both are saved together or not at
        // all.
        account.document["receivedRegistrationReward"] = true;
    }
    Json reply{{"chestsContents", treasury.Shown()}};
    treasury.Describe(reply);
    return reply;
}

/// For playing on a phone, which nobody does here.
Json GetMobileLoginReward(FunctionCall&) {
    return {{"chestsContents", Json::array()}};
}

// --- Seasons and the medal road -------------------------------------------------------------------------------------

Json ClaimProgressionNode(FunctionCall& call) {
    const GameRules& rules = call.office.rules;
    // Comes before the event and node are looked up by the ids that the client sent.
    rules.CheckVersion(call.data);
    const std::string eventID = TextOf(call.data, "eventID");
    const int track = static_cast<int>(NumberOf(call.data, "trackID", 0, 1));
    const auto& events = rules.Configuration().Configuration().eventdatas();
    // The last argument makes find compare the id of each event with eventID, rather than the
    // event itself.
    const auto event = std::ranges::find(events, eventID, [](const auto& other) { return other.id(); });
    if (event == events.end()) throw Refusal("NotFound");
    if (!HasBegun(*event, call.office.clock.UtcMilliseconds())) throw Refusal("NotNow");
    // A negative index means that the event has no such node. It must not reach Claim, which takes
    // the index as it is.
    const int index = FindNode(*event, TextOf(call.data, "nodeID"));
    if (index < 0) throw Refusal("NotFound");
    Treasury treasury(call.OwnBelongings());
    Claim(treasury, call.OwnAccount(), *event, index, track);
    Json reply{{"credited", true}, {"chestsContents", treasury.Shown()}};
    treasury.Describe(reply);
    return reply;
}

// --- Rewards that wait ----------------------------------------------------------------------------------------------

Json LoadUserRewardsInbox(FunctionCall& call) {
    return {{"rewardInbox", call.OwnAccount().document["rewardInbox"]}};
}

Json ClaimInboxItem(FunctionCall& call) {
    // Both spellings are accepted. If a request has both, "itemId" wins.
    const std::string id = Has(call.data, "itemId") ? TextOf(call.data, "itemId") : TextOf(call.data, "itemID");
    Json& inbox = call.OwnAccount().document["rewardInbox"];
    const auto item = std::ranges::find(inbox, Json(id), [](const Json& other) { return other.at("id"); });
    if (item == inbox.end()) throw Refusal("NotFound");
    // A copy, because erasing the entry would leave the iterator and anything it refers to
    // invalid.
    const Json reward = *item;
    // Once erased, the same id is no longer found, so a second claim ends in NotFound. Should a
    // later step throw, the account is not saved and the reward still waits.
    inbox.erase(item);
    Treasury treasury(call.OwnBelongings());
    const std::string source = reward.at("rewardID");
    // A reward need not name all three: a missing member counts as 0.
    treasury.Add(MetaID::COINS, reward.value("coins", 0), source);
    treasury.Add(MetaID::GEMS, reward.value("gems", 0), source);
    treasury.AddKeys(reward.value("regularKeys", 0));
    // Clients have added the keys to those for chests by themselves.
    for (const MetaID keys : {MetaID::REGULAR_KEYS, MetaID::VICTORY_KEYS})
        call.changes.Currency(call.OwnAccount(), keys, "");
    return Json::object();
}

// No entry names a Caller, so the default holds: callers have to be signed in, and the functions
// above can rely on a uid.
constexpr GameFunction PROGRESS_FUNCTIONS[] = {
    {"UpgradeObject", UpgradeObject},
    {"AssignGenericScrolls", AssignGenericScrolls},
    {"RequestOpenChest", RequestOpenChest},
    {"ClaimBonusKeys", ClaimBonusKeys},
    {"GetRegistrationReward", GetRegistrationReward},
    {"GetMobileLoginReward", GetMobileLoginReward},
    {"ClaimProgressionNode", ClaimProgressionNode},
    {"LoadUserRewardsInbox", LoadUserRewardsInbox},
    {"ClaimInboxItem", ClaimInboxItem},
};

}  // namespace

// The span views a table that lives as long as the program, so it may be kept.
std::span<const GameFunction> ProgressFunctions() {
    return PROGRESS_FUNCTIONS;
}

}  // namespace zandrel
