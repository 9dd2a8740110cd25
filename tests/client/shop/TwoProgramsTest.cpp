/*
 * Lets two programs with one account buy the same thing at the same moment, and checks that it is
 * given as often as it is paid for. The fixture registers the account at the desk and signs the
 * laptop in to it. BuyInBoth sets the money, lets both programs read it, starts both purchases and
 * counts those that succeed. The test compares that number with what the account holds afterwards.
 */
#include <algorithm>
#include <array>
#include <gtest/gtest.h>

#include "Shop.pb.h"

#include "client/Friends.h"
#include "client/metagame/MetagameManager.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"

namespace zandrel {
namespace {

/// Somebody has the game open twice, with one account.
struct TwoProgramsTest : testing::Test {
    struct Program : Friends::Friend {
        using Friends::Friend::Friend;
        // What this program believes; the figure in the account is asked for with Account.
        int Balance(MetaID currency) const { return hub->metagameManager->GetCurrencyBalance(currency); }

        // Declared before the subscriptions that count in them. Those hold this, so a Program has
        // to stay where it was made.
        int bought = 0;
        int refused = 0;
        Subscription purchases =
            hub->trade->shopManager->PurchaseSucceeded.Subscribe([this](const auto&) { ++bought; });
        Subscription refusals =
            hub->trade->shopManager->PurchaseFailed.Subscribe([this](const auto&...) { ++refused; });
    };

    TwoProgramsTest() {
        friends.Run(1);
        constexpr double TO_A_SEASON = 30.0 * 24 * 3600;
        // The clocks have to move together, or the programs would disagree about the date.
        for (ManualClock* clock : {&friends.clock, &desk.clock, &laptop.clock})
            clock->Advance(TO_A_SEASON);
        bool isThere = false;
        // Takes whatever follows the problem, so that it serves both registering and signing in.
        // An empty text and "success" both mean that it worked.
        const auto arrived = [&isThere](const std::string& problem, const auto&...) {
            EXPECT_TRUE(problem.empty() || problem == "success") << problem;
            isThere = true;
        };
        desk.hub->backendService->RegisterPlayerWithUserNameAndPassword("a long word", "mira@example.org",
                                                                        {.userName = "Mira", .age = 30}, arrived);
        EXPECT_TRUE(friends.Until([&] { return isThere; }));
        // Used again for the laptop, so it must not still be true from the desk.
        isThere = false;
        laptop.hub->backendService->SignInWithEmail("mira@example.org", "a long word", arrived);
        EXPECT_TRUE(friends.Until([&] { return isThere && laptop.hub->backendService->IsUserDataLoaded(); }));
        EXPECT_EQ(desk.hub->backendService->GetPlayerID(), laptop.hub->backendService->GetPlayerID());
    }
    /// How many of the two purchases were made.
    int BuyInBoth(const char* offer, int coins, int gems) {
        bool isSet = false;
        desk.hub->backendService->CallFunction("AdminSetCurrency", {{"coins", coins}, {"gems", gems}},
                                               [&](const DataWrapper&) { isSet = true; });
        EXPECT_TRUE(friends.Until([&] { return isSet; }));
        for (Program* program : programs) {
            // Both read the new balance first, so that neither buys or refuses by an old one.
            program->Account(friends);
            program->bought = program->refused = 0;
        }
        // The test runs no frame between the two starts, so neither program has heard of the
        // other's purchase.
        for (Program* program : programs)
            program->hub->trade->shopManager->StartPurchase(offer, false);
        EXPECT_TRUE(friends.Until([this] {
            return std::ranges::all_of(programs, [](const Program* each) { return each->bought + each->refused == 1; });
        }));
        // Leaves time for a second answer to show up in the counters and for balances to be
        // brought up to date.
        friends.Run(2);
        return desk.bought + laptop.bought;
    }

    // The order matters: both programs are made from friends, and the array below takes their
    // addresses.
    Friends friends;
    Program desk{friends};
    Program laptop{friends};
    const std::array<Program*, 2> programs{&desk, &laptop};
};

TEST_F(TwoProgramsTest, WhatBothBuyAtOnceIsPaidAsOftenAsItIsGiven) {
    const auto keeps = [this](int coins, int gems) {
        const DataWrapper account = desk.Account(friends);
        EXPECT_EQ(account.GetNumber("coins"), coins);
        EXPECT_EQ(account.GetNumber("gems"), gems);
    };
    EXPECT_EQ(BuyInBoth("ShopItemBattlePassPremiumTrack", 0, 400), 1) << "nobody needs a second pass";
    EXPECT_EQ(BuyInBoth("ShopItemCoins300", 0, 15), 1) << "there were gems for one";
    for (const Program* program : programs)
        EXPECT_EQ(program->Balance(MetaID::GEMS), 0) << "who was refused sees why";
    keeps(300, 0);
    // One purchase costs 15 gems and brings 300 coins, so 40 - 2 * 15 = 10 gems are left and 2 *
    // 300 = 600 coins are there.
    EXPECT_EQ(BuyInBoth("ShopItemCoins300", 0, 40), 2);
    keeps(600, 10);
}

}  // namespace
}  // namespace zandrel
