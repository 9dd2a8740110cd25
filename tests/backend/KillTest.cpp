#include <csignal>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "TemporaryFolder.h"
#include "TestOffice.h"
#include "core/Random.h"

namespace zandrel {
namespace {

constexpr std::int64_t EXPERIENCE_PER_MATCH = 50;  // of who wins without a kill

/// What a player is told: first what the account holds, then the same after each match.
struct Told {
    std::int64_t matches = 0;
    std::int64_t experience = 0;
    std::int64_t keys = 0;
};

/// Begins a backend on the tables and plays matches without end. Each answer is written to the pipe before the next
/// match begins.
[[noreturn]] void PlayForEver(const std::filesystem::path& tables, const std::string& refreshToken, int answers) {
    TestOffice backend(tables);
    if (!backend.office.store.IsKept()) _exit(1);
    const std::string token = backend.SignIn("refresh", {{"refreshToken", refreshToken}}).at("idToken");
    const Json document = backend.Call("LoadUserData", {{"isInitial", false}}, token).at("data");
    Told told{document["usageStats"]["roundsPlayed"]["TOTAL"], document["metaXP"], document["earnedChestKeys"]};
    const Json won{{"isOffline", "true"}, {"modeID", 1}, {"rank", 1}, {"numPlayers", 10}};
    while (write(answers, &told, sizeof told) == sizeof told) {
        backend.clock.Advance(60);
        const Reply reply = backend.Post("/GameFunction/PlayerMatchResult", won, token);
        if (reply.status == 401) break;  // the hour of the token is over
        const Json result = Json::parse(reply.body).at("result").at("lastMatchResult");
        told.matches += 1;
        told.experience += result.at("metaXPAdded").get<std::int64_t>();
        told.keys = result.at("earnedChestKeys");
    }
    _exit(0);
}

TEST(KillTest, WhatWasAnsweredSurvivesAHundredKills) {
    const TemporaryFolder folder;
    const std::filesystem::path tables = folder / "tables";
    const std::string refreshToken = TestOffice(tables).SignIn("signInAnonymously").at("refreshToken");
    Random random(1);
    Told last;
    for (int round = 0; round < 100; ++round) {
        int pipes[2];
        ASSERT_EQ(pipe(pipes), 0);
        const pid_t child = fork();
        if (child == 0) PlayForEver(tables, refreshToken, pipes[1]);
        close(pipes[1]);
        Told told;
        const auto hear = [&] { return read(pipes[0], &told, sizeof told) == sizeof told; };
        ASSERT_TRUE(hear()) << "the tables cannot be opened in round " << round;
        ASSERT_GE(told.matches, last.matches) << "an answered match is gone in round " << round;
        ASSERT_LE(told.matches, last.matches + 1) << "more is there than the match whose answer was under way";
        ASSERT_GE(told.keys, last.keys);
        ASSERT_EQ(told.experience, told.matches * EXPERIENCE_PER_MATCH) << "half a match was written";
        for (int answers = random.Int(0, 3); answers > 0; --answers)
            ASSERT_TRUE(hear());
        usleep(static_cast<useconds_t>(random.Int(0, 5000)));
        kill(child, SIGKILL);
        do {
            last = told;
        } while (hear());
        close(pipes[0]);
        waitpid(child, nullptr, 0);
    }
    EXPECT_GT(last.matches, 50) << "most kills came before anything was written";
}

}  // namespace
}  // namespace zandrel
