/*
 * Kills a running backend a hundred times and checks that its tables still hold what it has
 * answered. A forked child opens the tables, loads the account and plays on, sending its view of
 * the account through a pipe after the load and after each answer. The parent kills it at a
 * varying moment, keeps the last view it can read and compares that with the first view of the
 * next child. One step of difference is allowed, since a change may be stored before its answer
 * gets out.
 */
#include <algorithm>
#include <csignal>
#include <gtest/gtest.h>
#include <optional>
#include <sys/wait.h>
#include <unistd.h>

#include "TemporaryFolder.h"
#include "TestOffice.h"
#include "core/Random.h"

namespace zandrel {
namespace {

constexpr std::int64_t EXPERIENCE_PER_MATCH = 50;  // of who wins without a kill

/// What a player is told: first what the account holds, then the same after each answer.
struct Told {
    // The struct crosses the pipe as raw bytes, so it must stay trivially copyable: no strings,
    // containers or pointers.
    std::int64_t matches = 0;
    std::int64_t experience = 0;
    std::int64_t keys = 0;
    std::int64_t gems = 0;
    std::int64_t coins = 0;
    std::int64_t points = 0;  // of all items

    bool operator==(const Told&) const = default;

    /// A whole account, or the reply to a purchase.
    void TakeBelongings(const Json& reply) {
        keys = reply.at("earnedChestKeys");
        gems = reply.at("gems");
        coins = reply.at("coins");
        points = 0;
        for (const Json& item : reply.at("upgradePoints"))
            points += item.at("unspent").get<std::int64_t>();
    }
};

/// What the answer that was under way may have changed: all of it, or nothing.
bool IsOneStepFrom(const Told& last, const Told& now) {
    Told match = last;
    match.matches += 1;
    match.experience += EXPERIENCE_PER_MATCH;
    // The number of keys a match gives is left open, but it may not take one away.
    match.keys = std::max(last.keys, now.keys);
    Told coins = last;
    coins.gems -= 15;
    coins.coins += 300;
    Told chest = last;  // costs 100 and holds some again
    // The clamp leaves now.coins alone inside the range and moves it otherwise, so that the
    // comparison fails. From 1000 coins, 920 to 940 pass, while 919 becomes 920 and is refused.
    chest.coins = std::clamp(now.coins, last.coins - 80, last.coins - 60);
    chest.points = std::max(last.points + 1, now.points);
    return now == last || now == match || now == coins || now == chest;
}

struct Player {
    explicit Player(const std::filesystem::path& tables, const std::string& refreshToken) : backend(tables) {
        token = backend.SignIn("refresh", {{"refreshToken", refreshToken}}).at("idToken");
    }

    Told Load() {
        const Json document = backend.Call("LoadUserData", {{"isInitial", false}}, token).at("data");
        Told told{.matches = document["usageStats"]["roundsPlayed"]["TOTAL"], .experience = document["metaXP"]};
        told.TakeBelongings(document);
        return told;
    }
    void Win(Told& told) {
        backend.clock.Advance(60);
        const Json won{{"isOffline", "true"}, {"modeID", 1}, {"rank", 1}, {"numPlayers", 10}};
        const Reply reply = backend.Post("/GameFunction/PlayerMatchResult", won, token);
        if (reply.status == 401) _exit(0);  // the hour of the token is over
        const Json result = Json::parse(reply.body).at("result").at("lastMatchResult");
        told.matches += 1;
        told.experience += result.at("metaXPAdded").get<std::int64_t>();
        told.keys = result.at("earnedChestKeys");
    }
    void Buy(const char* offer, Told& told) {
        const Json order{{"shopItemID", offer},
                         {"nowDays", 1},
                         {"configurationVersion", backend.office.rules.ConfigurationVersion()},
                         {"configurationHash", backend.office.rules.ConfigurationHash()}};
        told.TakeBelongings(backend.Call("PurchaseShopItem", order, token).at("data"));
    }

    TestOffice backend;
    std::string token;
};

/// Begins a backend on the tables, and wins and buys without end. Each answer is written to the pipe before the next
/// question.
[[noreturn]] void PlayForEver(const std::filesystem::path& tables, const std::string& refreshToken, int answers) {
    Player player(tables, refreshToken);
    // Leaving before the first write makes the parent's first read fail, which ends the test.
    // _exit skips the exit handlers and the output buffers copied from the parent.
    if (!player.backend.office.store.IsKept()) _exit(1);
    Told told = player.Load();
    for (int step = 0; write(answers, &told, sizeof told) == sizeof told; ++step) {
        // The coins bought in one step pay for the chest in the next, so they do not run out.
        if (step % 3 == 0) player.Win(told);
        if (step % 3 == 1) player.Buy("ShopItemCoins300", told);
        if (step % 3 == 2) player.Buy("ShopItemChestCommon", told);
    }
    _exit(0);
}

// The backend ends with this function, before the first child opens the same tables.
std::string BeginRich(const std::filesystem::path& tables) {
    TestOffice backend(tables);
    const Json session = backend.SignIn("signInAnonymously");
    backend.office.Do([&] {
        Account account = backend.office.accounts.Load(session.at("user").at("userID"));
        account.document["gems"] = 100'000;
        account.notes["purchases"] = 1;  // a gift comes with the first
        backend.office.accounts.Save(account);
    });
    return session.at("refreshToken");
}

TEST(KillTest, WhatWasAnsweredSurvivesAHundredKills) {
    const TemporaryFolder folder;
    const std::filesystem::path tables = folder / "tables";
    const std::string refreshToken = BeginRich(tables);
    Random random(1);
    std::optional<Told> last;
    for (int round = 0; round < 100; ++round) {
        int pipes[2];
        ASSERT_EQ(pipe(pipes), 0);
        const pid_t child = fork();
        if (child == 0) PlayForEver(tables, refreshToken, pipes[1]);
        // The parent gives up its writing end, or its last read would wait for ever instead of
        // finding the end of the pipe once the child is dead.
        close(pipes[1]);
        Told told;
        const auto hear = [&] { return read(pipes[0], &told, sizeof told) == sizeof told; };
        ASSERT_TRUE(hear()) << "the tables cannot be opened in round " << round;
        ASSERT_TRUE(!last || IsOneStepFrom(*last, told))
            << "round " << round << ": " << last->matches << " matches, " << last->gems << " gems, " << last->coins
            << " coins, " << last->points << " points became " << told.matches << ", " << told.gems << ", "
            << told.coins << ", " << told.points;
        // Hearing a varying number of answers first spreads the kills over the three kinds of
        // step.
        for (int answers = random.Int(0, 4); answers > 0; --answers)
            ASSERT_TRUE(hear());
        usleep(static_cast<useconds_t>(random.Int(0, 5000)));
        kill(child, SIGKILL);
        // Answers may still lie in the pipe after the kill. They were given too, so the last of
        // them is what the next round must find.
        do {
            last = told;
        } while (hear());
        close(pipes[0]);
        waitpid(child, nullptr, 0);
    }
    EXPECT_GT(last->matches, 20) << "most kills came before anything was written";
}

}  // namespace
}  // namespace zandrel
