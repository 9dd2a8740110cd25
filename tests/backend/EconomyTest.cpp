/*
 * Drives the backend's economy the way a client would: matches, quests, season steps, shop,
 * chests, adverts and the ranking at a season's end. The fixture signs a player in on the first
 * day of a season and sends requests with that player's token. Have changes or reads the stored
 * account behind the client's back, while Load fetches what the client would see into document,
 * which many expectations then read. Time is part of the input: the tests move the backend's clock
 * themselves, forwards and backwards, to reach other days and seasons. A few tests call the reward
 * functions directly where a request would not reach the case.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <set>

#include "Configuration.pb.h"

#include "MoveHands.h"
#include "SeasonContent.h"
#include "TestOffice.h"
#include "backend/Times.h"
#include "backend/accounts/Changes.h"
#include "backend/economy/Quests.h"
#include "backend/economy/Seasons.h"
#include "backend/matches/MatchOutcome.h"
#include "backend/matches/MatchRewards.h"
#include "core/Random.h"
#include "protocol/Json.h"
#include "protocol/events/PlayerMatchResult.h"
#include "rules/configuration/ConfigurationManager.h"

namespace zandrel {

namespace {

/// A player of the first season who has just begun.
struct EconomyTest : ::testing::Test {
    // The clock is set before the sign-in, so the account comes into being on FIRST_DAY, and Load
    // comes last because it needs the token.
    EconomyTest() {
        GoTo(FIRST_DAY);
        const Json session = backend.SignIn("signInAnonymously");
        user = session["idToken"];
        refreshToken = session["refreshToken"];
        Load();
    }

    // Advance takes seconds and the arguments here are milliseconds, hence the division. An
    // earlier time gives a negative step, which is how some tests set the clock back.
    void GoTo(std::int64_t time) {
        backend.clock.Advance(static_cast<double>(time - backend.clock.UtcMilliseconds()) / 1000);
    }
    // Call does not touch document, so a test that reads document or Keys after a Call must Load
    // first. A refused load would leave a text in document, and the next at() on it would throw.
    Json Load() { return document = Call("LoadUserData"); }
    /// The reply's data; the refusal's message as a text.
    Json Call(const std::string& function, Json data = Json::object()) {
        // The request carries the version and hash of the rules that the office itself uses, so
        // the two sides agree on the configuration in each test.
        data["configurationVersion"] = backend.office.rules.ConfigurationVersion();
        data["configurationHash"] = backend.office.rules.ConfigurationHash();
        data["isInitial"] = false;
        const Json result = backend.Call(function, data, user);
        // A success and an ordinary refusal both have a "result". A reply without one is of
        // another kind, so it throws with the backend's log attached; AdvertsPaySoOftenADay
        // expects exactly that for a senseless number of keys.
        if (!result.contains("result"))
            throw std::runtime_error(function + ": " + result.dump() + backend.logger.Text());
        // Success gives the data and a refusal gives a plain text, so tests ask is_object() for
        // the one and compare with texts such as "Backend/NotNow" for the other.
        return result.at("result") == "success" ? result.at("data") : result.at("error").at("message");
    }
    // The match has ten players, so Play(1) is a victory and Play(10) the last place.
    void Play(float rank) {
        PlayerMatchResult result;
        result.characterType = ObjectType::WIZARD;
        result.modeID = NetworkGameMode::ROYALE_MODE;
        result.numPlayers = 10;
        result.rank = rank;
        result.displayRank = static_cast<int>(rank);
        Book(result);
    }
    // A completion below 1 means that the last round was not finished; 3 and 0.9 stand for a
    // defeat shortly before the end of round three.
    void Defend(const std::string& stage, std::uint8_t endRound, float completion) {
        PlayerMatchResult result;
        result.characterType = ObjectType::WIZARD;
        result.modeID = NetworkGameMode::DEFENSE;
        result.stageID = stage;
        result.endRound = endRound;
        result.endRoundCompletion = completion;
        Book(result);
    }
    void Book(const PlayerMatchResult& result) {
        Json played = Json::parse(ToJson(result));
        played["isOffline"] = "true";
        // Ninety seconds pass before the result is posted, so whatever the match stamps carries
        // the time after this step. Tests that compare such times read the clock after Play, not
        // before.
        backend.clock.Advance(90);
        // A failed ASSERT leaves only Book and not the test, and document then keeps its state
        // from before the match. Such a macro also needs a function that returns nothing.
        ASSERT_EQ(backend.Post("/GameFunction/PlayerMatchResult", played, user).status, 200);
        Load();
    }
    void EndSeason() {
        // The office ends a season in portions and returns false when nothing is left to do, so
        // one call alone may leave the work half done.
        while (backend.office.EndSeason()) {
        }
    }
    /// Changes what the backend keeps, as if much had been played.
    template <class Change>
    void Have(Change change) {
        // Loading, changing and saving happen within one Do, and the account is saved whole.
        // Callers that only want to look take a const Account& and have it saved back as it was.
        backend.office.Do([&] {
            Account account = backend.office.accounts.Load(backend.office.signIns.Find(user)->uid);
            change(account);
            backend.office.accounts.Save(account);
        });
        // Loading does more than refresh document: it lets the backend react to the change, for
        // example by dealing quests anew or by correcting times that lie ahead.
        Load();
    }
    int Keys() const { return document.at("events").at("fire1").at("keys"); }

    // A whole number of days, so the clock starts at midnight UTC. Many matches of 90 seconds fit
    // in before the day changes.
    static constexpr std::int64_t FIRST_DAY = 20'500 * MS_PER_DAY;  // 2026-02-16

    // Must stay above backend, whose initialiser reads content.folder; members are built in the
    // order of their declaration.
    SeasonContent content;
    TestOffice backend{{}, content.folder};
    std::string user;
    std::string refreshToken;
    Json document;
};

}  // namespace

TEST_F(EconomyTest, NewPlayersHaveWhatIsCommonAndEachOfTheirFirstMatchesReachesAStep) {
    EXPECT_EQ(document.at("unlockedCharacters").size(), 3u);
    EXPECT_EQ(document.at("questGroups").at("daily").at("activeQuests").size(), 3u);
    EXPECT_EQ(document.at("questGroups").at("fire1Free").at("activeQuests").size(), 4u);
    // The first steps of the season lie ten keys apart, so last places must bring at least 10, 20
    // and 30 keys in all. More is allowed.
    for (const int step : {10, 20, 30}) {
        Play(10);
        EXPECT_GE(Keys(), step) << "also for who comes last";
    }
}

TEST_F(EconomyTest, QuestsAreMarkedAsNewUntilTheyGo) {
    for (int day = 0; day < 3; ++day) {
        SCOPED_TRACE(day);
        // Gathers the quests of every group, since the tags are kept in one list for all of them.
        // Comparing whole sets also catches a tag that has outlived its quest.
        std::set<std::string> dealt;
        for (const Json& group : document.at("questGroups")) {
            for (const auto& [id, state] : group.at("activeQuests").items())
                dealt.insert(id);
        }
        EXPECT_EQ(document.at("newTags").get<std::set<std::string>>(), dealt);
        // Without its record of rounds, the account is dealt other quests by the Load at the end
        // of Have, and the next turn of the loop checks those.
        Have([](Account& account) { account.notes["questRounds"] = Json::object(); });  // others are due
    }
}

TEST_F(EconomyTest, WhoLeavesWhileOthersFightGetsNoStepForIt) {
    Have([&](Account& account) {
        Changes changes;
        Random random{1};
        PlayerMatchResult result;
        result.characterType = ObjectType::WIZARD;
        result.modeID = NetworkGameMode::ROYALE_MODE;
        result.numPlayers = 10;
        result.rank = 10;
        result.leftMatchEarly = 1;
        // Called directly with a last place among ten, which through Play brings at least ten
        // keys. Here leftMatchEarly is set, and the fixed seed keeps the outcome the same in each
        // run.
        PayForMatch({account, backend.office.rules, changes, random, backend.clock.UtcMilliseconds()}, result);
    });
    EXPECT_EQ(Keys(), 0);
}

TEST_F(EconomyTest, AGuardianLosesNoMoreMedalsThanItHas) {
    Have([](Account& account) {
        account.document["usageStats"]["roundsPlayed"]["TOTAL"] = 20;  // newcomers lose none
        // The wizard who plays has 3 medals and the archer 30. The loss must stop at the wizard's
        // own 3, so the total falls from 33 to 30; a limit on the total alone would let the
        // archer's medals pay for the rest.
        account.GuardianOf(MetaID::OBJECT_WIZARD)["medals"] = 3;
        account.GuardianOf(MetaID::OBJECT_ARCHER)["medals"] = 30;
        account.document["totalMedals"] = 33;
    });
    Play(10);
    EXPECT_EQ(document.at("lastMatchResult").at("medalsAdded"), -3);
    EXPECT_EQ(document.at("totalMedals"), 30);
}

TEST_F(EconomyTest, KeysComeAgainAfterAClockThatWasAhead) {
    const auto times = {"lastChestKeyGrantTime", "lastVictoryKeyGrantTime", "lastBonusKeyGrantTime"};
    Have([&](Account& account) {
        // Three hundred days ahead, the next grant would be most of a year away if the stored time
        // were believed. The Load within Have has to pull each of the three times back to now.
        for (const char* time : times)
            account.document["chestsAndKeys"][time] = FIRST_DAY + 300 * MS_PER_DAY;
    });
    for (const char* time : times)
        EXPECT_EQ(document.at("chestsAndKeys").at(time), backend.clock.UtcMilliseconds()) << time;
}

TEST_F(EconomyTest, AStageThatIsWonOpensTheNextHarderOne) {
    struct Case {
        const char* stage;
        std::uint8_t endRound;
        float completion;
        const char* next;
    };
    // The cases build on each other, as one account plays them in turn. An unfinished "easy" opens
    // nothing, and neither does winning "three" before its turn; then "easy" opens "valley", and
    // "valley" opens "three".
    for (const Case& match : std::initializer_list<Case>{
             {"easy", 3, 0.9F, "easy"}, {"three", 3, 1, "easy"}, {"easy", 3, 1, "valley"}, {"valley", 3, 1, "three"}}) {
        Defend(match.stage, match.endRound, match.completion);
        EXPECT_EQ(document.at("defenseMetaData").at("nextStageId"), match.next) << "after " << match.stage;
    }
}

TEST_F(EconomyTest, WhoWaitsBeforeAStageThatIsNoLongerPlayedBeginsWithTheFirst) {
    Have([](Account& account) {
        account.document["defenseMetaData"] = {{"nextStageId", "trivial"}, {"nextStageIdx", 3}};
    });
    // The whole object is compared, so the index must go back to 0 together with the name. A first
    // stage with the old index 3 would not pass.
    EXPECT_EQ(Load().at("defenseMetaData"), Json({{"nextStageId", "easy"}, {"nextStageIdx", 0}}));
}

TEST(QuestsTest, ASideWinsWithAllOfItsPlayers) {
    PlayerMatchResult fourth;
    // The player's own rank is 4 while the side is shown as first. Between red and blue the side's
    // place decides, so this is a victory; in the other mode the same numbers are none.
    fourth.rank = 4;
    fourth.displayRank = 1;
    fourth.modeID = NetworkGameMode::RED_VS_BLUE_MODE;
    EXPECT_TRUE(IsWon(fourth));
    fourth.modeID = NetworkGameMode::HOLD_THE_GOLD;
    EXPECT_FALSE(IsWon(fourth));
}

TEST_F(EconomyTest, AStepIsTakenOnceAndOnlyWhenItIsReached) {
    const auto claim = [this](const char* node, int track) {
        return Call("ClaimProgressionNode", {{"eventID", "fire1"}, {"nodeID", node}, {"trackID", track}});
    };
    // Step "1" lies at ten keys and the player has none, whereas step "0" can be taken with no
    // keys at all, as the claim on the free track below shows.
    EXPECT_EQ(claim("1", 0), "Backend/NotNow");
    EXPECT_EQ(claim("0", 1), "Backend/NotNow") << "the second track is not paid";
    const Json reply = claim("0", 0);
    ASSERT_TRUE(reply.is_object()) << reply;
    EXPECT_EQ(reply.at("chestsContents").at(0).at("chestType"), MetaID::CHEST_COMMON);
    // document still holds the coins from before the claim, because Call does not load it anew.
    // That makes it the right value to compare with.
    EXPECT_GT(reply.at("coins"), document.at("coins"));
    EXPECT_EQ(claim("0", 0), "Backend/NotNow");
}

TEST_F(EconomyTest, APurchaseCostsWhatItSaysAndIsRefusedWhole) {
    const auto buy = [this](const char* offer) {
        return Call("PurchaseShopItem", {{"shopItemID", offer}, {"nowDays", 1}});
    };
    EXPECT_EQ(buy("ShopItemBattlePassPremiumTrack"), "Backend/NotEnough");
    // A refused purchase must leave no trace, so the stored record is loaded again instead of
    // trusting the reply.
    EXPECT_FALSE(Load().at("events").at("fire1").at("paid").get<bool>());
    Have([](Account& account) { account.document["gems"] = 200; });
    const Json reply = buy("ShopItemBattlePassPremiumTrack");
    ASSERT_TRUE(reply.is_object()) << reply;
    // Of 200 gems 50 are left, so the pass costs 150. The next attempt therefore fails on the
    // price.
    EXPECT_EQ(reply.at("gems"), 50);
    EXPECT_TRUE(reply.at("events").at("fire1").at("paid").get<bool>());
    EXPECT_EQ(buy("ShopItemBattlePassPremiumTrack"), "Backend/NotEnough");
    EXPECT_EQ(buy("ShopItemSkinDurga"), "Backend/NotNow") << "a look for a guardian whom the player lacks";
}

TEST_F(EconomyTest, WhatIsBoughtIsWhatWasSeen) {
    // Deals are kept in the account's state only after they have been dealt, so this request comes
    // before anything reads them.
    Call("RefreshDailyDealShopItemDatas");
    Json seen;
    Have([&](Account& account) {
        account.document["gems"] = account.document["coins"] = 5000;
        seen = account.state.at("dailyDealState").at("shopItemDatas").at(1);
    });
    const auto buy = [this](const Json& offer) {
        // The client sends the price and the goods that it showed along with the offer's name, and
        // the backend compares them with what it would sell now.
        return Call("PurchaseShopItem", {{"shopItemID", offer.at("id")},
                                         {"nowDays", 1},
                                         {"debitTradeItems", offer.at("debitTradeItems")},
                                         {"creditTradeItems", offer.at("creditTradeItems")}});
    };
    // One side of the trade is changed at a time and by only one, so each list must be compared
    // for itself. A price that is higher than the real one is refused as well: any difference
    // counts, not only one in the player's favour.
    for (const char* trades : {"debitTradeItems", "creditTradeItems"}) {
        Json ofYesterday = seen;
        ofYesterday[trades][0]["count"] = seen[trades][0]["count"].get<int>() + 1;
        EXPECT_EQ(buy(ofYesterday), "Backend/OfferChanged");
    }
    // Neither refusal may have taken anything, and only then is the unchanged offer bought.
    EXPECT_EQ(Load().at("coins"), 5000);
    EXPECT_TRUE(buy(seen).is_object());

    const auto buyPass = [this](const char* season) {
        return Call("PurchaseShopItem",
                    {{"shopItemID", "ShopItemBattlePassPremiumTrack"}, {"nowDays", 1}, {"season", season}});
    };
    // There are gems enough for the pass, so the name of the season alone is the reason for the
    // refusal. Otherwise somebody who looked at the old season's pass would pay for the new one.
    EXPECT_EQ(buyPass("earth0"), "Backend/OfferChanged") << "it has ended at midnight";
    EXPECT_TRUE(buyPass("fire1").is_object());
}

TEST_F(EconomyTest, WhatIsLeftOfASeasonIsGivenWhenTheNextOneHasEnded) {
    constexpr std::int64_t SEASON = 56 * MS_PER_DAY;
    const auto givenAfter = [&](int seasons) {
        std::size_t given = 0;
        Have([&](Account& account) {
            // The steps lie at 0, 10, 20 and 30 keys, so 30 keys reach four of them and none has
            // been claimed.
            account.document["events"]["fire1"]["keys"] = 30;  // four steps
            Changes changes;
            Random random{1};
            // Only this value moves on and the clock stays, so the three calls check the same
            // stored account as if 0, 1 or 2 seasons of 56 days had gone by.
            const std::int64_t later = backend.clock.UtcMilliseconds() + seasons * SEASON;
            Treasury treasury({account, backend.office.rules, changes, random, later});
            KeepEventRecords(account, backend.office.rules, later);
            PayForgottenRewards(treasury, account, backend.office.rules, later);
            // Counted on the account itself while it is open, before the Load in Have runs with
            // the clock's real time.
            given = account.document["events"]["fire1"]["claimed"].size();
        });
        return given;
    };
    EXPECT_EQ(givenAfter(0), 0U);
    EXPECT_EQ(givenAfter(1), 0U) << "the player can still take it";
    EXPECT_EQ(givenAfter(2), 4U);
}

TEST_F(EconomyTest, WhoeverBoughtAPassWithTiersIsPaidWithoutAKey) {
    constexpr std::int64_t SEASON = 56 * MS_PER_DAY;
    Have([](Account& account) {
        Json& record = account.document["events"]["fire1"];
        record["paid"] = true;
        // Ten tiers are unlocked by purchase and no keys are added, so a rule that looked at the
        // keys alone would pay next to nothing.
        for (int tier = 0; tier < 10; ++tier)
            record["unlockedTiers"][std::to_string(tier)] = 1;
    });
    // Two seasons and a day later, 113 days after the start, the forgotten rewards are due. Unlike
    // the test before, this one moves the clock and lets an ordinary load pay them.
    GoTo(FIRST_DAY + 2 * SEASON + MS_PER_DAY);
    // The refresh token gives a new token for the same account. Have and Call both find the player
    // by it, so user must be replaced before anything else is asked.
    user = backend.SignIn("refresh", {{"refreshToken", refreshToken}})["idToken"];
    EXPECT_GE(Load().at("events").at("fire1").at("claimed").size(), 10U);
}

TEST_F(EconomyTest, NothingIsPaidBeforeItsSeasonBegins) {
    // The same step on the same track can be claimed without keys in "fire1", so only the season's
    // beginning can be what stands in the way.
    const Json first{{"eventID", "water1"}, {"nodeID", "0"}, {"trackID", 0}};
    EXPECT_EQ(Call("ClaimProgressionNode", first), "Backend/NotNow");
}

TEST_F(EconomyTest, OnlyOneDealADayIsFree) {
    Call("RefreshDailyDealShopItemDatas");
    std::vector<std::string> bought;
    // The second round tries each offer again on the same day, which shows that the free deal is
    // free once and not twice.
    for (int time = 0; time < 2; ++time) {
        for (const auto& [id, offer] : backend.office.rules.Configuration().Configuration().shopitemdatas()) {
            if (!offer.rewardedadid().empty()) continue;  // free for who has watched an advert
            backend.clock.Advance(1);                     // or it would be too often
            // Emptied before each attempt, since something bought a moment ago may have brought
            // coins that would pay for the next offer.
            Have([](Account& account) { account.document["gems"] = account.document["coins"] = 0; });
            if (Call("PurchaseShopItem", {{"shopItemID", id}, {"nowDays", 1}}).is_object()) bought.push_back(id);
        }
    }
    EXPECT_EQ(bought, (std::vector<std::string>{"ShopItemDailyDeal0"}));
}

TEST_F(EconomyTest, WhatWouldBringNothingIsNotSold) {
    Call("RefreshDailyDealShopItemDatas");
    Have([](Account& account) {
        account.document["gems"] = account.document["coins"] = 1000;
        const Json& offer = account.state.at("specialOfferState").at("shopItemDatas").at(0);
        // The special offer's item now belongs to the player already, so buying it would bring
        // nothing.
        account.AddItem(offer.at("creditTradeItems").at(0).at("metaID").get<MetaID>(), false);  // out of a chest
        for (int node = 0; node < 100; ++node)
            account.document["events"]["fire1"]["unlockedTiers"][std::to_string(node)] = 1;
    });
    const Json keys{{"shopItemID", "ShopItemKeysRefillGems"}};
    EXPECT_EQ(Call("PurchaseShopItem", keys), "Backend/NotNow") << "there are as many as there can be";
    EXPECT_EQ(Call("PurchaseShopItem", {{"shopItemID", "ShopItemSpecialOffer"}}), "Backend/NotNow");
    EXPECT_EQ(Call("PurchaseShopItem", {{"shopItemID", "ShopItemBattlePassTierUnlock"}}), "Backend/NotNow");
    // Three refusals with gems enough for a purchase, and not one gem is gone.
    EXPECT_EQ(Load().at("gems"), 1000);
    // A match takes keys out of the pool, so there is room again and the same refill is now sold.
    // It fills the pool up to its limit of 100.
    Play(1);
    EXPECT_TRUE(Call("PurchaseShopItem", keys).is_object());
    EXPECT_EQ(Load().at("chestsAndKeys").at("unearnedChestKeys"), 100);
}

TEST_F(EconomyTest, TheTimeToTheNextKeysBeginsWhenThePoolIsNoLongerFull) {
    Have([this](Account& account) {
        // The pool is full, so this hour of waiting must not count. If it did, the first keys
        // taken out would come back an hour too early.
        account.document["chestsAndKeys"]["lastChestKeyGrantTime"] = backend.clock.UtcMilliseconds() - MS_PER_HOUR;
    });
    Play(1);
    EXPECT_EQ(document.at("chestsAndKeys").at("lastChestKeyGrantTime"), backend.clock.UtcMilliseconds());
}

TEST_F(EconomyTest, AGiftComesWithTheFirstPurchaseForGemsAlone) {
    const auto buy = [this](const char* offer) {
        return Call("PurchaseShopItem", {{"shopItemID", offer}, {"nowDays", 1}});
    };
    // Braces around a single text make a Json list with one entry, so this asks for exactly that
    // one tag and not for a plain text.
    const auto isGift = [](const Json& chest) { return chest.at("tags") == Json{"firstPurchase"}; };
    const auto countGifts = [&](const Json& reply) {
        // A refused purchase is a text without "chestsContents", so at() throws and a refusal
        // cannot pass for a purchase without gifts.
        return std::ranges::count_if(reply.at("chestsContents"), isGift);
    };
    Have([](Account& account) { account.document["gems"] = account.document["coins"] = 500; });
    EXPECT_EQ(buy("ShopItemFirstPurchaseBonus"), "Backend/NotAllowed") << "it is not for sale";
    // The order matters: the purchase for coins comes first and must neither bring the gift nor
    // use it up, so that the first one for gems still gets it and the second does not.
    EXPECT_EQ(countGifts(buy("ShopItemChestCommon")), 0) << "for coins";
    EXPECT_EQ(countGifts(buy("ShopItemChestRare")), 1);
    EXPECT_EQ(countGifts(buy("ShopItemChestRare")), 0);
}

TEST_F(EconomyTest, DealsComeOnceADayWhateverTheClockSays) {
    Call("RefreshDailyDealShopItemDatas");
    const auto buyFreeDeal = [this] {
        return Call("PurchaseShopItem", {{"shopItemID", "ShopItemDailyDeal0"}, {"nowDays", 1}});
    };
    Have([](const Account& account) {
        std::set<int> items;
        for (const Json& deal : account.state.at("dailyDealState").at("shopItemDatas")) {
            const int item = deal.at("creditTradeItems").at(0).at("metaID");
            // insert tells whether the item is new among these deals. A second deal for the same
            // item is accepted only while the player does not own it.
            const bool isNew = items.insert(item).second;
            EXPECT_TRUE(isNew || !account.Owns(static_cast<MetaID>(item))) << "points for it come twice";
        }
    });
    EXPECT_TRUE(buyFreeDeal().is_object());
    EXPECT_EQ(buyFreeDeal(), "Backend/NotNow");
    const auto renewsWhenLastDealt = [this](int daysFromNow) {
        // FIRST_DAY is day 20500, so 1 pretends that the last deals came on day 20501. The reply
        // has "serverResponses" only when new deals were made.
        Have([&](Account& account) { account.notes["dealDay"] = FIRST_DAY / MS_PER_DAY + daysFromNow; });
        return Call("RefreshDailyDealShopItemDatas").contains("serverResponses");
    };
    EXPECT_FALSE(renewsWhenLastDealt(0));
    EXPECT_FALSE(renewsWhenLastDealt(1)) << "the clock was set back";
    // One day ahead is taken for a clock that was set back and must wait, but thirty days ahead
    // cannot be waited for, so the deals are renewed.
    EXPECT_TRUE(renewsWhenLastDealt(30)) << "the clock had been wrong";
    EXPECT_TRUE(renewsWhenLastDealt(-1));
    EXPECT_EQ(buyFreeDeal(), "Backend/NotNow") << "new ones or not, it is the same day";
}

TEST_F(EconomyTest, WhoCannotRiseAnyMoreIsSoldNoPoints) {
    Have([](Account& account) {
        // So much has been spent on each item that none can rise further, and points for them
        // would be worthless.
        for (Json& item : account.document["upgradePoints"])
            item["spent"] = 1'000'000;
    });
    for (int day = 0; day < 10; ++day) {
        // A last deal on day -1 forces new deals though the clock stands still. Ten rounds of six
        // check sixty deals.
        Have([](Account& account) { account.notes["dealDay"] = -1; });
        Call("RefreshDailyDealShopItemDatas");
        Have([](const Account& account) {
            const Json& deals = account.state.at("dailyDealState").at("shopItemDatas");
            EXPECT_EQ(deals.size(), 6U);
            for (const Json& deal : deals) {
                const Json& item = deal.at("creditTradeItems").at(0).at("metaID");
                EXPECT_NE(item, deal.at("debitTradeItems").at(0).at("metaID")) << "coins for more coins";
                EXPECT_FALSE(account.Owns(item)) << "points without any use";
            }
        });
    }
}

TEST_F(EconomyTest, PointsThatHaveBecomeUselessAreNotSold) {
    Call("RefreshDailyDealShopItemDatas");
    std::vector<std::string> forPoints;
    Have([&](Account& account) {
        account.document["gems"] = account.document["coins"] = 5000;
        for (const Json& deal : account.state.at("dailyDealState").at("shopItemDatas")) {
            const Json& item = deal.at("creditTradeItems").at(0).at("metaID");
            // Only deals for things the player already owns are about points. What the player
            // lacks is still worth buying and stays out of the list.
            if (!account.Owns(item)) continue;
            forPoints.push_back(deal.at("id"));
            account.ItemOf(item)["spent"] = 1'000'000;  // since this morning
        }
    });
    // Without this the loop below would have nothing to check and the test would pass for no
    // reason.
    ASSERT_FALSE(forPoints.empty());
    for (const std::string& deal : forPoints) {
        // There are 5000 gems and coins, so the refusals are not about the price. The free deal is
        // the exception: it costs nothing and may still be taken.
        const bool isFree = deal == "ShopItemDailyDeal0";
        EXPECT_EQ(Call("PurchaseShopItem", {{"shopItemID", deal}}).is_object(), isFree) << deal;
    }
}

TEST_F(EconomyTest, AReplyTellsOfTheKeysThatHaveComeDue) {
    Have([this](Account& account) {
        account.document["coins"] = 1000;
        Json& keys = account.document["chestsAndKeys"];
        keys["unearnedChestKeys"] = 0;
        // An hour and a half ago; with the 1800 seconds below two hours have passed, which is
        // worth ten keys for an empty pool.
        keys["lastChestKeyGrantTime"] = backend.clock.UtcMilliseconds() - 3 * MS_PER_HOUR / 2;
    });
    backend.clock.Advance(1800);
    // The purchase has nothing to do with this pool, yet its reply must carry the new count, or
    // the client would go on showing the old one.
    const Json reply = Call("PurchaseShopItem", {{"shopItemID", "ShopItemChestCommon"}});
    EXPECT_EQ(reply.at("chestsAndKeys").at("unearnedChestKeys"), 10);
}

TEST_F(EconomyTest, AnItemRisesForPointsAndCoins) {
    const Json wizard{{"MetaID", MetaID::OBJECT_WIZARD}};
    EXPECT_EQ(Call("UpgradeObject", wizard), "Backend/NotEnough");
    // The upgrade takes 10 of these 15 points and leaves 5. The guardian at the end of the test is
    // one whom the player does not own, hence another refusal than for missing points.
    Have([](Account& account) { account.ItemOf(MetaID::OBJECT_WIZARD)["unspent"] = 15; });
    const Json points = Call("UpgradeObject", wizard).at("pointData");
    EXPECT_EQ(points.at("spent"), 10);
    EXPECT_EQ(points.at("unspent"), 5);
    EXPECT_EQ(Load().at("coins"), 190);
    EXPECT_EQ(Call("UpgradeObject", {{"MetaID", MetaID::OBJECT_DURGA}}), "Backend/NotAllowed");
}

TEST_F(EconomyTest, ChestsHoldWhatThePlayerCanUse) {
    Have([](Account& account) { account.document["earnedChestKeys"] = 500; });
    // 500 keys pay for ten chests and not for an eleventh.
    for (int chest = 0; chest < 10; ++chest) {
        const Json reply = Call("RequestOpenChest", {{"ChestType", 1}});
        ASSERT_TRUE(reply.is_object()) << reply;
        EXPECT_GE(reply.at("chestContents").size(), 3u);
    }
    EXPECT_EQ(Call("RequestOpenChest", {{"ChestType", 1}}), "Backend/NotEnough");
    // Load returns a copy, so the list is copied out of it; a reference would outlive the object
    // that it points into.
    const Json items = Load().at("upgradePoints");
    for (const Json& item : items)
        EXPECT_FALSE(backend.office.rules.IsOnMedalRoad(item.at("metaID").get<MetaID>())) << item;
}

TEST_F(EconomyTest, AFortuneGrowsNoLargerThanClientsCount) {
    // One below the largest 32-bit number, 2147483647. The coins of the chest would go beyond it,
    // and the balance must stop there instead of turning negative.
    Have([](Account& account) { account.SetBalance(MetaID::COINS, INT32_MAX - 1); });
    Call("ClaimProgressionNode", {{"eventID", "fire1"}, {"nodeID", "0"}, {"trackID", 0}});  // a chest with coins
    EXPECT_EQ(Load()["coins"], INT32_MAX);
}

TEST_F(EconomyTest, ALevelWaitsInTheInboxAndPaysOnce) {
    // Close enough to the next level that one victory reaches it.
    Have([](Account& account) { account.document["metaXP"] = 95; });
    Play(1);
    const Json inbox = document.at("rewardInbox");
    ASSERT_FALSE(inbox.empty());
    EXPECT_EQ(inbox.at(0).at("rewardID"), "reward_level");
    // Read after the match, so the difference below is the inbox item's coins and not what the
    // match itself paid.
    const std::int64_t coins = document.at("coins");
    const Json item{{"itemId", inbox.at(0).at("id")}};
    EXPECT_TRUE(Call("ClaimInboxItem", item).is_object());
    EXPECT_EQ(Load().at("coins"), coins + inbox.at(0).at("coins").get<int>());
    // Claiming removes the item, so a second claim finds nothing and cannot pay again.
    EXPECT_EQ(Call("ClaimInboxItem", item), "Backend/NotFound");
}

TEST_F(EconomyTest, TheEndOfASeasonPaysTheBestAndBringsAllCloserTogether) {
    // Works on whoever user names at the time and returns the uid, so that both players can be
    // looked up after user has changed.
    const auto enter = [this](const char* name, int medals) {
        Call("SaveUserData", {{"userName", name}});
        Have([medals](Account& account) {
            account.GuardianOf(MetaID::OBJECT_WIZARD)["medals"] = medals;
            account.document["totalMedals"] = account.document["maxTotalMedals"] = medals;
        });
        return backend.office.Do([this] { return backend.office.signIns.Find(user)->uid; });
    };
    const auto look = [this](const std::string& uid) {
        // Reads the stored account without a request by its owner, so what it shows was done by
        // the end of the season and not by a later load.
        return backend.office.Do([&] { return backend.office.accounts.Load(uid).document; });
    };
    const std::string mira = enter("Mira", 1000);
    user = backend.NewUser();
    const std::string kenji = enter("Kenji", 700);
    EndSeason();
    EXPECT_EQ(Call("GetConfigData")["rankingConfig"]["prizeTable"].size(), 1u)
        << "two players cannot win a tenth place";

    // A season has 56 days, so day 60 lies in the next one.
    GoTo(FIRST_DAY + 60 * MS_PER_DAY);
    EndSeason();
    EXPECT_TRUE(look(kenji).at("rewardInbox").empty());
    EXPECT_EQ(look(kenji).at("totalMedals"), 700);
    const Json winner = look(mira);
    ASSERT_EQ(winner.at("rewardInbox").size(), 1u);
    EXPECT_EQ(winner["rewardInbox"][0]["rank"], 1);
    EXPECT_EQ(winner["rewardInbox"][0]["gems"], 60);
    // Half of what lies above 800 is taken: 1000 becomes 800 + 200 / 2 = 900, while 700 lies below
    // and stays.
    EXPECT_EQ(winner.at("totalMedals"), 900);
    EXPECT_EQ(winner.at("maxTotalMedals"), 1000) << "the medal road never goes back";

    backend.clock.Advance(120);
    EndSeason();
    EXPECT_EQ(look(mira).at("totalMedals"), 900) << "once";
}

TEST_F(EconomyTest, ASeasonOfManyEndsBitByBitAndPaysOnce) {
    constexpr int OTHERS = 120;
    Call("SaveUserData", {{"userName", "Mira"}});
    EndSeason();
    backend.office.Do([this] {
        const Account first = backend.office.accounts.Load(backend.office.signIns.Find(user)->uid);
        for (int number = 1; number <= OTHERS; ++number) {
            // Copies of a real account with another uid, name and medals, which spares 120
            // sign-ins. No two have the same number of medals, so the ranks are clear.
            Account other = first;
            other.uid = "other" + std::to_string(number);
            other.document["userName"] = "Other" + std::to_string(number);
            other.GuardianOf(MetaID::OBJECT_WIZARD)["medals"] = 1000 + 2 * number;
            other.document["totalMedals"] = 1000 + 2 * number;
            backend.office.accounts.Save(other);
        }
    });
    GoTo(FIRST_DAY + 60 * MS_PER_DAY);
    int numPortions = 0;
    // Written out instead of calling the fixture's EndSeason, because here the number of portions
    // is what matters.
    while (backend.office.EndSeason())
        ++numPortions;
    EXPECT_GT(numPortions, 10) << "others have their turns in between";
    std::set<int> ranks;
    backend.office.Do([&] {
        for (int number = 1; number <= OTHERS; ++number) {
            const Json other = backend.office.accounts.Load("other" + std::to_string(number)).document;
            // Number 120 has 1240 medals: 800 + 440 / 2 = 1020, which is 900 + 120. An account
            // that was handled twice, once in each of two portions, would have fewer.
            EXPECT_EQ(other.at("totalMedals"), 900 + number) << "half of what lay above 800";
            for (const Json& reward : other.at("rewardInbox"))
                EXPECT_TRUE(ranks.insert(reward.at("rank").get<int>()).second);
        }
    });
    EXPECT_EQ(ranks, (std::set{1, 2, 3, 4, 5, 6, 7, 8, 9, 10}));
}

TEST_F(EconomyTest, ASeasonThatAWrongClockHasEndedGoesOn) {
    // Taken at the start, so that the later looks at the account need no token, however far the
    // clock has moved.
    const std::string uid = backend.office.Do([this] { return backend.office.signIns.Find(user)->uid; });
    Call("SaveUserData", {{"userName", "Mira"}});
    Have([](Account& account) {
        // An odd number on purpose: 800 + 201 / 2 gives 900 in whole numbers, and reckoning back
        // from 900 would give 1000. Only medals that were kept from before can come back as 1001.
        account.GuardianOf(MetaID::OBJECT_WIZARD)["medals"] = 1001;
        account.document["totalMedals"] = 1001;
    });
    const std::string other = backend.NewUser();
    backend.Call("SaveUserData", {{"userName", "Kenji"}}, other);
    backend.office.Do([&] {
        Account kenji = backend.office.accounts.Load(backend.office.signIns.Find(other)->uid);
        kenji.document["totalMedals"] = 5;
        backend.office.accounts.Save(kenji);
    });
    const auto medalsOn = [&](int day) {
        GoTo(FIRST_DAY + day * MS_PER_DAY);
        EndSeason();
        const Json kept = backend.office.Do([&] { return backend.office.accounts.Load(uid).document; });
        EXPECT_EQ(kept.at("rewardInbox").size(), day == 0 ? 0u : 1u) << "no prize is paid twice";
        return kept.at("totalMedals").get<int>();
    };
    EXPECT_EQ(medalsOn(0), 1001);
    EXPECT_EQ(medalsOn(60), 900);
    // Back on day 1 the season is still running, so the medals return, but the prize stays in the
    // inbox. When day 60 comes again, the medals fall a second time and no second prize is added.
    EXPECT_EQ(medalsOn(1), 1001);
    EXPECT_EQ(medalsOn(60), 900);
}

TEST_F(EconomyTest, AClockThatWasAheadCostsNoMoreThanADay) {
    const Json session = backend.SignIn("signInAnonymously");
    const auto buysDealOn = [&](int day) {
        GoTo(FIRST_DAY + day * MS_PER_DAY);
        user = backend.SignIn("refresh", {{"refreshToken", session["refreshToken"]}})["idToken"];
        Load();
        Call("RefreshDailyDealShopItemDatas");
        return Call("PurchaseShopItem", {{"shopItemID", "ShopItemDailyDeal0"}}).is_object();
    };
    const auto wasAheadBy = [this](int days) {
        Have([days](Account& account) {
            Json& time = account.state["shopItemStates"]["ShopItemDailyDeal0"]["lastPurchaseTime"];
            // This time is kept in seconds, so a day is MS_PER_DAY / 1000 = 86400 of them. Moving
            // it on makes the purchase look as if a fast clock had stamped it.
            time = time.get<std::int64_t>() + days * MS_PER_DAY / 1000;
        });
    };
    EXPECT_TRUE(buysDealOn(1));
    wasAheadBy(50);
    // A purchase stamped 50 days ahead still counts for today, but it must not block the deal for
    // 50 days: tomorrow it is sold again.
    EXPECT_FALSE(buysDealOn(1));
    EXPECT_TRUE(buysDealOn(2));
    wasAheadBy(1);
    // Bought on day 2 but stamped for day 3, so day 3 counts as used. That is the one day which
    // such a clock may cost.
    EXPECT_FALSE(buysDealOn(3)) << "nobody has a day twice";
    EXPECT_TRUE(buysDealOn(4));
}

TEST_F(EconomyTest, AnEmptyBatteryForgetsNothing) {
    const auto boughtAndWon = [this] {
        std::vector<std::int64_t> times;
        Have([&](const Account& account) {
            // A const Json needs the key to be there when it is read with brackets, so the
            // purchase and the victory must come before the first call.
            const Json& purchases = account.state["shopItemStates"]["ShopItemDailyDeal0"];
            times = {purchases["lastPurchaseTime"], account.notes["timeWonToday"]};
        });
        return times;
    };
    Call("RefreshDailyDealShopItemDatas");
    ASSERT_TRUE(Call("PurchaseShopItem", {{"shopItemID", "ShopItemDailyDeal0"}}).is_object());
    Play(1);
    const auto before = boughtAndWon();
    // From about day 20500 back to day 500, in 1971, much as a clock without power starts near the
    // beginning of its count. Loading with it must not overwrite the newer times as if they were
    // wrong.
    MoveHands(backend.clock, -20'000);
    Load();
    EXPECT_EQ(boughtAndWon(), before);
}

TEST_F(EconomyTest, AdvertsPaySoOftenADay) {
    const Json watch{{"shopItemID", "ShopItemAdRoad0"}};
    const int coins = document.at("coins");
    ASSERT_TRUE(Call("PurchaseShopItem", watch).is_object());
    EXPECT_EQ(Load().at("coins"), coins + 20);
    EXPECT_EQ(Call("PurchaseShopItem", watch), "Backend/NotNow");

    EXPECT_THROW(Call("RedeemKeyRewardedAd", {{"keysToGrant", 5000}}), std::runtime_error);
    // Three adverts of ten keys each make the 30 below, and a fourth is too many for one day. The
    // refused 5000 add nothing.
    for (int time = 0; time < 3; ++time)
        ASSERT_TRUE(Call("RedeemKeyRewardedAd", {{"keysToGrant", 10}}).is_object());
    EXPECT_EQ(Call("RedeemKeyRewardedAd", {{"keysToGrant", 10}}), "Backend/NotNow");
    Load();
    EXPECT_EQ(Keys(), 30);

    const Json chest{{"shopItemID", "ShopItemAdRoadFreeChest"}};
    // One point came from the advert for coins and three from those for keys; refused requests
    // bring none.
    EXPECT_EQ(Call("PurchaseShopItem", chest), "Backend/NotEnough") << "it has four points of ten";
    // Twelve points pay for one chest of ten and cannot pay for a second.
    Have([](Account& account) { account.state["rewardedAdState"]["adPoints"] = 12; });
    EXPECT_TRUE(Call("PurchaseShopItem", chest).is_object());
    EXPECT_EQ(Call("PurchaseShopItem", chest), "Backend/NotEnough");
}

TEST_F(EconomyTest, AnAdvertBringsOneMoreQuestAndExchangesADealThatWasBought) {
    const Json more = Call("GetAnotherDailyQuest");
    ASSERT_TRUE(more.is_object()) << more;
    // Three daily quests from the start and one more for the advert.
    EXPECT_EQ(more.at("dailyQuestGroupUserData").at("activeQuests").size(), 4u);
    EXPECT_EQ(Call("GetAnotherDailyQuest"), "Backend/NotNow");

    Call("RefreshDailyDealShopItemDatas");
    const Json exchange{{"dailyDealIdToRefresh", "ShopItemDailyDeal0"}};
    const Json purchase{{"shopItemID", "ShopItemDailyDeal0"}};
    EXPECT_EQ(Call("RefreshDailyDeal", exchange), "Backend/NotNow") << "it can still be bought";
    // Only a deal that has been bought can be exchanged. The new one can then be bought on the
    // same day, although the deal was refused as already taken just before.
    ASSERT_TRUE(Call("PurchaseShopItem", purchase).is_object());
    EXPECT_EQ(Call("PurchaseShopItem", purchase), "Backend/NotNow");
    ASSERT_TRUE(Call("RefreshDailyDeal", exchange).is_object());
    EXPECT_TRUE(Call("PurchaseShopItem", purchase).is_object());
    EXPECT_EQ(Call("RefreshDailyDeal", exchange), "Backend/NotNow") << "once a day";
}

}  // namespace zandrel
