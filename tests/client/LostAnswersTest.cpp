/*
 * Puts one client at the end of a road that can drop, delay or break answers of the backend, and
 * checks that home still shows what the account holds. The tests name the functions to spoil; the
 * road asks for each function whether its answer may pass, while the shared clock runs on in small
 * steps. Afterwards a check compares the screen with a fresh reading of the account, and the
 * matches and purchases booked with those counted here. The backend's tables are also read and
 * changed directly, so the client learns of such changes only by its next reading.
 */
#include <atomic>
#include <cstdlib>
#include <gtest/gtest.h>
#include <mutex>
#include <set>
#include <sqlite3.h>

#include "Road.h"
#include "client/Friends.h"
#include "client/Shown.h"
#include "client/app/ServerRequests.h"
#include "client/connection/LocalServerManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/ui/DialogContent.h"
#include "client/ui/DialogManager.h"
#include "core/Random.h"
#include "protocol/events/PlayerMatchResult.h"

namespace zandrel {
namespace {

using Json = DataWrapper::Json;

/// Somebody rich, at the end of a road on which answers get lost or come late.
struct LostAnswersTest : testing::Test {
    // The order matters. Both clocks move on by the same 30 days before the two meet; the road is
    // set before `Add`, which takes the client's address from it; `Add` returns once an account is
    // loaded, so that `Enrich` finds a row to change. The last reading brings the new wealth to
    // the client, which knows nothing of a change made in the tables.
    LostAnswersTest() {
        constexpr double TO_THE_MIDDLE_OF_A_SEASON = 30.0 * 24 * 3600;
        friends.clock.Advance(TO_THE_MIDDLE_OF_A_SEASON);
        mira.clock.Advance(TO_THE_MIDDLE_OF_A_SEASON);
        friends.road = road.Url();
        friends.Add(mira);
        Enrich();
        friends.AccountOf(mira);
    }
    // Empties the set of late ones, so that a call still held in `Passes` gets out before the road
    // is destroyed. Otherwise it would wait there for ever.
    ~LostAnswersTest() override { Spoil({}, {}); }

    // --- The road ---------------------------------------------------------------------------------------------------

    void Spoil(std::set<std::string> lostOnes, std::set<std::string> lateOnes) {
        const std::lock_guard alone(mutex);
        lost = std::move(lostOnes);
        late = std::move(lateOnes);
    }
    // True lets the answer through. A late one is held here until `Spoil` takes its name out of
    // the set, and only then is it looked up among the lost ones, so it obeys the sets as they are
    // at that moment.
    bool Passes(const std::string& function) {
        const auto isAmong = [&](const std::set<std::string>& functions) {
            const std::lock_guard alone(mutex);
            return functions.contains(function);
        };
        // The lock is taken anew for each look and is free during the sleep. Held all the time, it
        // would keep `Spoil` from ever ending the wait.
        while (isAmong(late))
            usleep(1000);
        return !isAmong(lost) && (!isUnsteady || Wobbles());
    }
    /// Most answers arrive, some of them after others that were asked for later.
    bool Wobbles() {
        constexpr double LOST = 0.1;
        constexpr double LATE = 0.5;
        constexpr double LONGEST = 800'000;  // microseconds
        // Guards only the drawing of the number. If the lock were held while sleeping, the answers
        // would wait for one another and could not overtake.
        std::unique_lock alone(mutex);
        const double fate = random.Double();
        alone.unlock();
        // One number decides both things: below 0.1 an answer is lost after at most 80 ms, from
        // 0.1 up to 0.5 it comes 80 to 400 ms late, and above that it passes at once. With 0.3 it
        // arrives after 240 ms.
        if (fate < LATE) usleep(static_cast<useconds_t>(fate * LONGEST));
        return fate >= LOST;
    }

    // --- The player -------------------------------------------------------------------------------------------------

    /// Of the backend's tables; the first value of the answer.
    int Ask(const char* question) const {
        // Opens a connection of its own for each question, beside the one of the running backend.
        // It serves for changes as well: an UPDATE yields no row, so the answer stays 0.
        sqlite3* tables = nullptr;
        sqlite3_open((friends.folder / "tables").c_str(), &tables);
        // The backend may be writing just now. This waits up to ten seconds for it instead of
        // failing at once with SQLITE_BUSY.
        sqlite3_busy_timeout(tables, 10'000);
        int answer = 0;
        const auto take = [](void* to, int count, char** values, char**) {
            // Called once for each row, so the last row would win; the questions here yield one at
            // most. NULL leaves the 0, as when a sum finds no purchases at all.
            if (count > 0 && values[0]) *static_cast<int*>(to) = std::atoi(values[0]);
            return 0;
        };
        EXPECT_EQ(sqlite3_exec(tables, question, take, &answer, nullptr), SQLITE_OK) << sqlite3_errmsg(tables);
        sqlite3_close(tables);
        return answer;
    }
    int CountPurchases() const {
        // Sums over all accounts, since signing out leads to another account and purchases may be
        // spread over several.
        return Ask("SELECT sum(state ->> '$.shopItemStates.ShopItemChestCommon.purchaseCount') FROM accounts");
    }
    void Enrich() const {
        constexpr const char* WEALTH = R"(UPDATE accounts SET
            document = json_set(document, '$.coins', 100000, '$.gems', 1000, '$.earnedChestKeys', 5000,
                                '$.totalMedals', 500, '$.maxTotalMedals', 500, '$.upgradePoints[0].unspent', 5000,
                                '$.chestsAndKeys.lastBonusKeyGrantTime', 0),
            notes = json_set(notes, '$.balances."272"', 500))";
        Ask(WEALTH);
    }
    void Call(const char* function, const Json& request = Json::object()) const {
        mira.hub->backendService->CallFunction(function, AddConfigurationVersion(*mira.hub, request));
    }
    MetaID FirstItem() const { return mira.hub->metagameManager->GetMetagameInventory().front().metaID; }
    void TakeStep(const char* node) const {
        Call("ClaimProgressionNode", {{"eventID", "medalRoad"}, {"nodeID", node}, {"trackID", 0}});
    }
    /// For the next levels.
    void GetGifts() {
        bool isDone = false;
        mira.hub->backendService->CallFunction("TestAddMetaXP", {{"experience", 5000}},
                                               [&](const DataWrapper&) { isDone = true; });
        // The new experience brings rewards into the inbox. Reading the account afterwards puts
        // them where `TakeGift` looks for them.
        EXPECT_TRUE(friends.Until([&] { return isDone; }, 20));
        friends.AccountOf(mira);
    }
    /// The newest, since home shows the first one already.
    void TakeGift() const {
        const auto gifts = mira.hub->backendService->accountDetailsScriptData.GetChildDataList("rewardInbox");
        ASSERT_FALSE(gifts.empty());
        mira.hub->metagameManager->ClaimRewardItem(RewardInboxItem::Read(gifts.back(), true));
    }
    void Buy() {
        // Counts the attempt, whether or not it reaches the backend. That makes the number an
        // upper bound, which is why `Check` allows fewer purchases but not more.
        ++purchases;
        mira.hub->trade->shopManager->StartPurchase("ShopItemChestCommon", false);
    }
    void Play() {
        // No match is played: a finished result of an offline match goes straight to the sender.
        // Unlike purchases, results have to arrive in the end, so `Check` wants exactly as many
        // rounds as are counted here.
        PlayerMatchResult won{.characterType = ObjectType::WIZARD, .rank = 1, .numPlayers = 10, .isOffline = true};
        won.userID = mira.hub->backendService->GetPlayerID();
        won.modeID = NetworkGameMode::ROYALE_MODE;
        mira.hub->localServerManager->results.Send(won, [](OfflineResults::Answer, const DataWrapper&) {});
        ++matches;
    }

    void SignOut() {
        DrovanBackendService& backend = *mira.hub->backendService;
        const std::string before = backend.GetPlayerID();
        backend.LogOut();
        // Logging out leads to an account with another id. Waiting for the id to change comes
        // first, because the data of the old account may still count as loaded.
        WaitFor([&] { return backend.GetPlayerID() != before && backend.IsUserDataLoaded(); });
    }
    void SignIn(const std::string& id) {
        DrovanBackendService& backend = *mira.hub->backendService;
        // On a bad line the answer to a sign-in may bring an error, so it is tried until the id is
        // right. A failed `WaitFor` ends the loop through `HasFailure`; otherwise it would go on
        // for ever.
        while (backend.GetPlayerID() != id && !HasFailure()) {
            bool isAnswered = false;
            backend.SignInWithEmail(ADDRESS, "secret!", [&](const std::string&) { isAnswered = true; });
            WaitFor([&] { return isAnswered; });
        }
        WaitFor([&] { return backend.IsUserDataLoaded(); });
    }
    void CloseDialogs() const {
        for (DialogContent* dialog : mira.hub->dialogManager->object.FindAllBelow<DialogContent>())
            dialog->Close(true);                     // as with "OK"
        mira.hub->dialogManager->TestCloseDialog();  // those that do not offer that
    }
    /// With somebody who reads what comes up meanwhile.
    template <class Condition>
    void WaitFor(Condition condition) {
        // Dialogs are closed each time before the condition is asked, so none that comes up
        // meanwhile can hold things up. A timeout marks the test as failed but does not stop it.
        EXPECT_TRUE(friends.Until([&] {
            CloseDialogs();
            return condition();
        })) << mira.logger.Text();
    }

    /// Whatever was said meanwhile, home shows what the backend keeps.
    void Check(const std::string& after) {
        // Taken before the account is read, as that reading may itself bring home up to date.
        // Equality with the second picture shows that home was right already.
        const Shown shown(*mira.hub);
        const DataWrapper account = friends.AccountOf(mira);
        EXPECT_EQ(shown, Shown(*mira.hub)) << after;
        const auto rounds = account.GetChildData("usageStats")->GetChildData("roundsPlayed");
        EXPECT_EQ(rounds ? rounds->GetNumberOrDefault("TOTAL", 0) : 0, matches) << after;
        EXPECT_LE(CountPurchases(), purchases) << after << ": paid twice";
    }

    static constexpr const char* ADDRESS = "mira@example.org";
    // Atomic because the road's callback reads it without the mutex.
    std::atomic<bool> isUnsteady = false;
    std::mutex mutex;  // guards the next three
    Random random{7};
    std::set<std::string> lost;
    std::set<std::string> late;
    // The order of these members counts. The road needs the backend's address and so comes after
    // `friends`; it also goes before the mutex, the random numbers and the sets that its callback
    // uses.
    Friends friends;
    Road road{friends.backend->Address(), [this](const std::string& function) { return Passes(function); }};
    TestClient mira;
    int matches = 0;
    int purchases = 0;
};

TEST_F(LostAnswersTest, WhatOneSeesIsWhatOneHas) {
    // The name must be that of the backend function the deed calls, since `Spoil` finds the answer
    // by it. `time` is 0, 1 or 2 for the three troubles; the progression step uses it to claim
    // another node each time.
    const struct {
        const char* function;
        std::function<void(int time)> doIt;
    } deeds[] = {
        {"UpgradeObject",
         [&](int) {
             Call("UpgradeObject", {{"MetaID", FirstItem()}});
         }},
        {"AssignGenericScrolls",
         [&](int) {
             Call("AssignGenericScrolls", {{"sourceMetaID", 272}, {"targetMetaID", FirstItem()}, {"amount", 5}});
         }},
        {"RequestOpenChest",
         [&](int) {
             Call("RequestOpenChest", {{"ChestType", 1}});
         }},
        {"ClaimInboxItem", [&](int) { TakeGift(); }},
        {"ClaimProgressionNode",
         [&](int time) {
             TakeStep(std::array{"0", "55", "160"}.at(time));
         }},
        {"PurchaseShopItem", [&](int) { Buy(); }},
        {"PlayerMatchResult", [&](int) { Play(); }},
    };
    for (const auto& deed : deeds) {
        SCOPED_TRACE(deed.function);
        GetGifts();
        // Taken after the gifts have been read, so that a difference later on comes from the deed
        // and not from the gifts.
        const Shown before(*mira.hub);
        Spoil({deed.function}, {});
        deed.doIt(0);
        friends.Run(1);
        Spoil({}, {});
        friends.Run(deed.function == std::string("PlayerMatchResult") ? 4 : 1);  // which is sent again
        EXPECT_NE(Shown(*mira.hub), before);
        Check("its answer is lost");

        GetGifts();
        // The line is down before the deed begins and for three seconds after it, fewer than the
        // ten after which a client gives up a silent backend.
        road.isBroken = true;
        deed.doIt(1);
        friends.Run(3);
        road.isBroken = false;
        friends.Run(5);
        Check("the line breaks");

        GetGifts();
        Spoil({}, {deed.function});
        deed.doIt(2);
        friends.Run(4);
        // While the deed's answer is held back, a purchase and a fresh reading are asked for.
        // `Spoil` then lets the old answer in last, and it must not put home back to an earlier
        // state.
        Buy();
        Call("LoadUserData");
        friends.Run(1);
        Spoil({}, {});
        friends.Run(1);
        Check("its answer comes after that to a later one");
    }
}

TEST_F(LostAnswersTest, HomeReadsTheAccountAgainWhenAReadingIsLost) {
    const Shown before(*mira.hub);
    Ask("UPDATE accounts SET document = json_set(document, '$.totalMedals', 600)");
    // Cleared so that the wait below sees the error of this reading and not an older one.
    mira.logger.Clear();
    Spoil({"LoadUserData"}, {});
    mira.hub->playerMatchResultManager->ReadAccountAtHome();
    WaitFor([&] { return mira.logger.Contains("LoadUserData got error"); });
    EXPECT_EQ(Shown(*mira.hub), before);
    Spoil({}, {});
    // Nobody asks for the account again here; within these four seconds home has to do so by
    // itself.
    friends.Run(4);
    EXPECT_NE(Shown(*mira.hub), before);
}

// EVENINGS makes more of them.
TEST_F(LostAnswersTest, EveningsOnABadLineLeaveNothingWrong) {
    const char* wish = std::getenv("EVENINGS");
    const int evenings = wish ? std::atoi(wish) : 2;
    // `SignIn` needs an address and a password to come back to this account after a sign-out, so
    // the player registers while the line is still good.
    bool isRegistered = false;
    mira.hub->backendService->RegisterPlayerWithUserNameAndPassword("secret!", ADDRESS, {.userName = "Mira", .age = 30},
                                                                    [&](const auto&...) { isRegistered = true; });
    WaitFor([&] { return isRegistered && mira.hub->backendService->GetUserName() == "Mira"; });
    const std::string id = mira.hub->backendService->GetPlayerID();
    const std::function<void()> deeds[] = {
        [&] { Play(); },
        [&] { Buy(); },
        [&] {
            Call("RequestOpenChest", {{"ChestType", 1}});
        },
        [&] {
            Call("UpgradeObject", {{"MetaID", FirstItem()}});
        },
        [&] { mira.hub->backendService->LoadUserData({}); },
        [&] { road.isBroken = !road.isBroken; },
        [&] {
            // Mended first, since both steps wait for answers that could not come over a broken
            // line. Answers may still be lost or late.
            road.isBroken = false;
            SignOut();
            SignIn(id);
        },
    };
    // A fixed seed draws the same deeds and pauses in each run, though the timing of the answers
    // may differ.
    Random chance(11);
    for (int evening = 0; evening < evenings && !HasFailure(); ++evening) {
        isUnsteady = true;
        for (int deed = 0; deed < 20; ++deed) {
            deeds[chance.Int(0, std::size(deeds))]();
            friends.Run(chance.Int(0, 3));
            CloseDialogs();
        }
        // The line is good from here on, and 15 seconds leave time for what got lost to be sent or
        // read again before the comparison.
        isUnsteady = road.isBroken = false;
        friends.Run(15);
        Check("evening " + std::to_string(evening));
    }
}

}  // namespace
}  // namespace zandrel
