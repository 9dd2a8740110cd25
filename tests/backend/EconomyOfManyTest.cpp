// How the economy feels over three months, by what many players have after it. Prints a table; `ECONOMY_PLAYERS=1000`
// plays more of them. When matches pay otherwise or chests hold other things, it tells what to tune.

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <gtest/gtest.h>

#include "Configuration.pb.h"

#include "SeasonContent.h"
#include "TestOffice.h"
#include "backend/Times.h"
#include "backend/accounts/Changes.h"
#include "backend/economy/Deals.h"
#include "backend/economy/Quests.h"
#include "backend/economy/Seasons.h"
#include "backend/matches/MatchRewards.h"
#include "core/Random.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"

namespace zandrel {

namespace {

struct Habit {
    const char* name;
    // Has to lie strictly between 0 and 1, since PlayMatch divides by it and takes the rest as an
    // exponent.
    double skill;  // the middle place: 0 is the last, 1 the first
    int days;
    double matchesADay;
    // The first day is played in any case; this is the chance for each later one.
    double daysPlayed;  // share
};

// Serves both to count what a player owns and what there is to own, so that the two can be
// compared in ClaimStep.
bool IsLook(const ::ConfigData::ConfigData& item) {
    return (item.has_emotedata() && !item.emotedata().isdefaultemote()) || item.has_markdata() ||
           (item.has_tombstonedata() && !item.tombstonedata().isdefaulttombstone());
}

/// Somebody who takes all there is, raises what can be raised, and buys passes and guardians with what was won.
class Player {
public:
    // The seed names the account, feeds the random numbers and shifts the start by up to 55 days,
    // so that players meet the seasons at different points and a run can be repeated. The habit is
    // only referred to and must outlive the player.
    Player(Office& office, const Habit& playerHabit, std::uint64_t seed)
        : rules(office.rules),
          habit(playerHabit),
          random(seed),
          account(office.accounts.Load("player" + std::to_string(seed))),
          now(office.clock.UtcMilliseconds() + static_cast<std::int64_t>(seed % 56) * MS_PER_DAY) {}

    void PlayAll() {
        const std::int64_t start = now;
        for (int day = 0; day < habit.days; ++day) {
            // Each day is reckoned from the start and not from the day before, so the time that
            // matches take does not add up over the weeks.
            now = start + day * MS_PER_DAY + 17 * MS_PER_HOUR;
            if (day > 0 && random.Double() >= habit.daysPlayed) continue;
            BeginDay();
            // Half to one and a half times the usual number: 4 a day means 2 to 6, and a day that
            // is played has at least one.
            const auto matches = std::max(1L, std::lround(habit.matchesADay * random.Float(0.5F, 1.5F)));
            for (long match = 0; match < matches; ++match)
                PlayMatch();
        }
    }

    int NumGuardians() const { return static_cast<int>(account.document.at("unlockedCharacters").size()); }

    int NumLooks() const {
        return static_cast<int>(std::ranges::count_if(account.document.at("upgradePoints"), [this](const Json& owned) {
            return IsLook(rules.Configuration().GetConfigData(owned.at("metaID").get<MetaID>()));
        }));
    }

    // The test reads these results after PlayAll; PlayMatch and ClaimStep count them as they go,
    // and Shop notes a pass.
    int matches = 0;
    int looksInVain = 0;  // promised by a season to somebody who has fewer than half of them, and a chest came instead
    // Of the first ten matches, those that brought the player to no further step of the running
    // season.
    int firstMatchesWithoutStep = 0;
    int tenthGuardianAfter = 0;                             // matches; 0: never
    // An entry stays 0 for somebody who plays fewer matches than that.
    std::vector<int> guardiansAfter = std::vector<int>(3);  // 10, 30 and 60 matches
    // Stays true after the first pass, so the table shows the share of players who ever bought
    // one, not the number of passes.
    bool hasPaid = false;

private:
    Treasury::Surroundings Around() { return {account, rules, changes, random, now}; }

    // The order matters: Shop looks up the record of the running season, and both TakeDeals and
    // Shop expect to find the day's deals, so records and deals are brought up to date first.
    void BeginDay() {
        changes = {};
        GrantTimedKeys(account, rules, now);
        KeepEventRecords(account, rules, now);
        Quests(Around()).Deal(false);
        Deals(Around()).Renew();
        TakeDeals();
        Shop();
    }

    /// The free one, the points for the favourite guardian, and the keys that came in the meantime.
    void TakeDeals() {
        Treasury treasury(Around());
        const std::int64_t hours = (now - lastVisit) / MS_PER_HOUR;
        // Ten keys for every full four hours, at most 60. The 17 hours before the first visit give
        // 40, a whole day gives 60, and a longer break gives no more.
        treasury.AddKeys(static_cast<int>(std::min<std::int64_t>(60, hours / 4 * 10)));
        lastVisit = now;
        for (const char* id : {"ShopItemDailyDeal0", "ShopItemDailyDeal1"}) {
            const Json& deal = *Deals(Around()).Find(id);
            const Json& price = deal.at("debitTradeItems").at(0);
            const Json& goods = deal.at("creditTradeItems").at(0);
            const int count = price.at("count");
            // A price of 0 gems is no price, so a free deal is taken even when it is written in
            // gems.
            const bool costsGems = price.at("metaID") == MetaID::GEMS && count > 0;  // they are saved for the season
            if (costsGems || account.BalanceOf(MetaID::COINS) < count) continue;
            treasury.Pay(MetaID::COINS, count, "");
            treasury.Give(goods.at("metaID").get<MetaID>(), goods.at("count"), "", Treasury::Occasion::PURCHASE);
        }
    }

    void PlayMatch() {
        changes = {};
        now += MS_PER_HOUR / 8;
        // Bends an even random number so that its average is the skill. With 0.5 the exponent is 1
        // and nothing changes; with 0.35 it is about 1.86, which pulls most places towards 0, the
        // last.
        const double place = std::pow(random.Double(), (1 - habit.skill) / habit.skill);
        PlayerMatchResult result;
        result.characterType = PickGuardian();
        result.modeID = NetworkGameMode::ROYALE_MODE;
        result.numPlayers = 20;
        // The best places count as a win; the others spread over the ranks, so that 0 gives 20 and
        // 0.5 gives 11.
        result.rank = place > 0.95 ? 1 : static_cast<float>(std::lround(20 - 18 * place));
        result.displayRank = static_cast<int>(result.rank);
        // Six chances for a kill, each from 15 percent for the last place to 50 percent for the
        // first. In the middle that makes about two.
        for (int fight = 0; fight < 6; ++fight)
            result.numKills += random.Double() < 0.15 + 0.35 * place ? 1 : 0;
        result.damageDone = static_cast<float>(2500 * (0.5 + place) * random.Float(0.3F, 1.7F));
        result.numCratesOpened = random.Int(0, 4);
        result.numCreepKills = random.Int(0, 5);
        result.numItemsBuilt = random.Int(0, 17);

        // Has to be read before the match is paid, because the keys it pays are what leads to the
        // next step.
        const int stepsBefore = NumSteps();
        PayForMatch(Around(), result);
        ++matches;
        if (matches <= 10 && NumSteps() == stepsBefore) ++firstMatchesWithoutStep;
        TakeAll();
        constexpr int COUNTED[] = {10, 30, 60};
        // Comes after TakeAll, so that guardians won through this very match are counted.
        for (std::size_t at = 0; at < std::size(COUNTED); ++at) {
            if (matches == COUNTED[at]) guardiansAfter[at] = NumGuardians();
        }
        if (tenthGuardianAfter == 0 && NumGuardians() >= 10) tenthGuardianAfter = matches;
    }

    // Stays with the last guardian in about seven of ten matches and otherwise picks one of those
    // unlocked, which may be the same again. Before the first match there is no last one, so one
    // is always picked.
    ObjectType PickGuardian() {
        const Json& guardians = account.document.at("unlockedCharacters");
        const auto last = account.notes.at("lastGuardian").get<MetaID>();
        const bool changes_ = last == MetaID::UNINITIALIZED || random.Double() > 0.7;
        return rules.Configuration().GetObjectType(changes_ ? random.Pick(guardians).at("metaID").get<MetaID>() : last);
    }

    // Counts the steps whose required number of keys is reached, claimed or not. There must be a
    // season running at the present time.
    int NumSteps() {
        const auto* season = RunningSeason(rules, now);
        const int keys = ProgressIn(account, *season);
        return static_cast<int>(std::ranges::count_if(season->progressioneventdata().nodes(), [keys](const auto& node) {
            return node.counterminimum() <= keys;
        }));
    }

    void TakeAll() {
        Treasury treasury(Around());
        // The inbox is emptied as it is read, so that no reward is paid twice.
        for (const Json& reward : std::exchange(account.document["rewardInbox"], Json::array())) {
            treasury.Add(MetaID::COINS, reward.value("coins", 0), "");
            treasury.Add(MetaID::GEMS, reward.value("gems", 0), "");
            treasury.AddKeys(reward.value("regularKeys", 0));
        }
        for (const auto& event : rules.Configuration().Configuration().eventdatas()) {
            // Only the medal road and the season of the present time are claimed. The season is
            // recognised by its address, so RunningSeason must point into this same configuration.
            const bool counts = event.id() == MEDAL_ROAD || &event == RunningSeason(rules, now);
            for (int node = 0; counts && node < event.progressioneventdata().nodes_size(); ++node) {
                for (const int track : {0, 1}) {
                    // Claims until the step gives no more, which also covers steps that can be
                    // claimed repeatedly. It ends only because Claim uses up what CanClaim allows.
                    while (CanClaim(account, event, node, track))
                        ClaimStep(event, node, track);
                }
            }
        }
        // Scrolls come before upgrades because they turn into the points that Upgrade spends.
        UseScrolls(treasury);
        Upgrade(treasury);
    }

    // Claims one step and notes when a promised look turned out to be a chest. Track 0 is the free
    // one, the other belongs to the pass.
    void ClaimStep(const ::EventData::EventData& event, int node, int track) {
        const auto& step = event.progressioneventdata().nodes(node);
        const MetaID promised = track == 0 ? step.freecredit(0).metaid() : step.paidcredit(0).metaid();
        const bool isLook = promised == MetaID::NEW_EMOTE_UNLOCK || promised == MetaID::NEW_MARK_UNLOCK ||
                            promised == MetaID::NEW_TOMBSTONE_UNLOCK;
        const auto& items = rules.Configuration().Configuration().configdatas();
        // Determined before the claim, so that the look just won does not count. Of 40 looks, 19
        // are fewer than half and 20 are not.
        const bool hasFewerThanHalf = 2 * NumLooks() < std::ranges::count_if(items, IsLook);
        Treasury treasury(Around());
        Claim(treasury, account, event, node, track);
        // The treasury is new, so the first thing it shows belongs to this step. Where no look was
        // promised it is not asked at all.
        const bool isChest = isLook && treasury.Shown().at(0).at("chestType") != MetaID::UNINITIALIZED;
        if (isChest && hasFewerThanHalf) ++looksInVain;
    }

    // Character scrolls go to guardians and ability scrolls to everything else that can be raised.
    // The whole amount goes to one random item; if none fits, the scrolls are kept for later.
    void UseScrolls(Treasury& treasury) {
        for (const MetaID scrolls : {MetaID::CURRENCY_ABILITY_SCROLLS, MetaID::CURRENCY_CHARACTER_SCROLLS}) {
            const auto amount = static_cast<int>(account.BalanceOf(scrolls));
            std::vector<MetaID> items = treasury.ItemsToUpgrade();
            // Drops the items whose kind does not match the scrolls: guardians for ability
            // scrolls, all others for character scrolls.
            std::erase_if(items, [&](MetaID item) {
                return rules.Configuration().IsCharacter(item) != (scrolls == MetaID::CURRENCY_CHARACTER_SCROLLS);
            });
            if (amount == 0 || items.empty()) continue;
            treasury.Add(scrolls, -amount, "");
            treasury.AddPoints(random.Pick(items), amount);
        }
    }

    // Raises each item by one level at most, in the order of the list, so earlier items get the
    // coins first. Somebody with enough for two levels takes the second after the next match.
    void Upgrade(Treasury& treasury) {
        for (Json& item : account.document["upgradePoints"]) {
            const auto cost =
                GameData::GetUpgradeCost(GameData::GetLevelFromSpentUpgradePoints(item.at("spent").get<int>()) + 1);
            // Where no cost is given for the next level, the item stays as it is; otherwise both
            // points and coins have to suffice.
            if (!cost || item["unspent"] < cost->points || account.BalanceOf(MetaID::COINS) < cost->coins) continue;
            treasury.Pay(MetaID::COINS, cost->coins, "");
            // Points move from unspent to spent and their sum stays the same. The level follows
            // from the spent ones alone.
            item["unspent"] = item["unspent"].get<int>() - cost->points;
            item["spent"] = item["spent"].get<int>() + cost->points;
        }
    }

    // Buys the pass first, then the special offer if it is new to the player and can be paid.
    void Shop() {
        constexpr int PASS = 150;
        Treasury treasury(Around());
        const auto* season = RunningSeason(rules, now);
        const bool isPaid = EventRecordOf(account, season->id()).at("paid");
        if (!isPaid && account.BalanceOf(MetaID::GEMS) >= PASS) {
            treasury.Pay(MetaID::GEMS, PASS, "");
            treasury.Give(MetaID::BATTLE_PASS_PREMIUM_TRACK, 1, "", Treasury::Occasion::PURCHASE);
            hasPaid = true;
        }
        const Json offer = *Deals(Around()).Find("ShopItemSpecialOffer");
        const Json& price = offer.at("debitTradeItems").at(0);
        const auto currency = price.at("metaID").get<MetaID>();
        const auto item = offer.at("creditTradeItems").at(0).at("metaID").get<MetaID>();
        // Without a pass, gems are saved for it: somebody with 140 does not buy an offer for 100
        // gems. Offers for other currencies are not held back.
        const int kept = currency == MetaID::GEMS && !isPaid ? PASS : 0;
        if (account.BalanceOf(currency) - kept < price.at("count").get<int>() || treasury.Owns(item)) return;
        treasury.Pay(currency, price.at("count"), "");
        treasury.Give(item, 1, "", Treasury::Occasion::PURCHASE);
    }

    const GameRules& rules;
    const Habit& habit;
    Random random;
    Account account;
    Changes changes;
    std::int64_t now;
    // Starts with the shifted beginning, which works because the present time is declared, and so
    // set, before it.
    std::int64_t lastVisit = now;
};

// The middle value, which a few very lucky players do not shift. With ten players it is the sixth
// smallest, and there must be at least one player.
template <class Get>
int Middle(std::vector<Player>& players, Get get) {
    std::vector<int> values;
    std::ranges::transform(players, std::back_inserter(values), get);
    std::ranges::nth_element(values, values.begin() + static_cast<std::ptrdiff_t>(values.size() / 2));
    return values[values.size() / 2];
}

}  // namespace

TEST(EconomyOfManyTest, ThreeMonthsGiveEverybodySomethingToLookForwardTo) {
    const char* wish = std::getenv("ECONOMY_PLAYERS");
    const int numPlayers = wish ? std::atoi(wish) : 10;
    // Made before the backend, which is given its folder, and so destroyed after it.
    const SeasonContent content;
    TestOffice backend{{}, content.folder};
    // The clock takes seconds, hence the division.
    backend.clock.Advance(static_cast<double>(60 * MS_PER_DAY) / 1000);

    std::printf("%-20s %8s %22s %8s %6s %6s %6s\n", "player", "matches", "guardians after 10/30/60", "tenth at", "end",
                "passes", "looks");
    // On average "now and then" comes to some 73 matches in 90 days and "regular" to some 270,
    // while the weekend packs about 80 into four days.
    for (const Habit& habit : {Habit{"now and then, weak", 0.35, 90, 2, 0.4}, Habit{"now and then", 0.5, 90, 2, 0.4},
                               Habit{"regular, weak", 0.35, 90, 4, 0.75}, Habit{"regular", 0.5, 90, 4, 0.75},
                               Habit{"regular, good", 0.65, 90, 4, 0.75}, Habit{"one weekend", 0.5, 4, 20, 1}}) {
        SCOPED_TRACE(habit.name);
        std::vector<Player> players;
        for (int number = 0; number < numPlayers; ++number) {
            // Each habit uses the same seeds from 0 on, so a player begins on the same day in
            // every row.
            players.emplace_back(backend.office, habit, static_cast<std::uint64_t>(number));
            players.back().PlayAll();
            EXPECT_EQ(players.back().firstMatchesWithoutStep, 0) << "each first match reaches a step of the season";
            EXPECT_EQ(players.back().looksInVain, 0) << "a new look is a new look";
        }
        // The position is that in guardiansAfter: 0, 1 and 2 stand for 10, 30 and 60 matches.
        const auto after = [&](std::size_t at) {
            return Middle(players, [at](const Player& player) { return player.guardiansAfter[at]; });
        };
        const int end = Middle(players, [](const Player& player) { return player.NumGuardians(); });
        // The three numbers of guardians take 12, 4 and 4 characters, which with two blanks fill
        // the 22 of their heading. Whoever changes one has to change the other.
        std::printf("%-20s %8d %12d %4d %4d %8d %6d %5.0f%% %6d\n", habit.name,
                    Middle(players, [](const Player& player) { return player.matches; }), after(0), after(1), after(2),
                    Middle(players, [](const Player& player) { return player.tenthGuardianAfter; }), end,
                    100.0 * static_cast<double>(std::ranges::count_if(players, &Player::hasPaid)) / numPlayers,
                    Middle(players, [](const Player& player) { return player.NumLooks(); }));
        // Both limits hold for the middle player of each habit, not for everyone, so one unlucky
        // player does not fail the test.
        EXPECT_GE(after(1), 6) << "after 30 matches there is something to choose from";
        EXPECT_LE(after(2), 16) << "and after 60 there is still something to win";
    }
}

}  // namespace zandrel
