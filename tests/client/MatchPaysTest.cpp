// What each way out of a match brings, from its first second to the account. The numbers are what a player is promised:
// write them down first, and then make them true.

#include <gtest/gtest.h>
#include <ostream>

#include "Configuration.pb.h"

#include "SharedRecordingLogger.h"
#include "TemporaryFolder.h"
#include "WaitUntil.h"
#include "accounts/DrovanBackendService.h"
#include "accounts/UserStateManager.h"
#include "backend/Backend.h"
#include "backend/Request.h"
#include "backend/Store.h"
#include "client/TestClient.h"
#include "client/account/ProgramNews.h"
#include "client/connection/LocalServerManager.h"
#include "client/connection/OfflineResults.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/developer/DeveloperMode.h"
#include "client/metagame/MetagameManager.h"
#include "client/player/PlayerHandler.h"
#include "engine/scene/Scene.h"
#include "protocol/events/ChatEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

enum class Place { WITH_OTHERS, OWN_MACHINE };
enum class Way { WON, LOST, LEFT_AT_ONCE, LEFT_LATE, DEAD_AND_LEFT, LINE_BROKEN, CAME_BACK, BACKEND_AWAY };

// Indexed by the value of a `Way`, so both lists must keep the same order.
constexpr const char* NAMES[] = {"won",           "lost",        "left at once", "left late",
                                 "dead and left", "line broken", "came back",    "backend away"};

// Both ends belong to it. A single number turns into a range of just that number, so the table
// below can say 30 as well as {50, 90}.
struct Range {
    int least;
    int most;
    Range(int value) : least(value), most(value) {}  // NOLINT(google-explicit-constructor)
    Range(int low, int high) : least(low), most(high) {}
    bool Holds(int value) const { return least <= value && value <= most; }
};
// With this a failed `EXPECT_PRED2` prints the range in words instead of its bytes.
std::ostream& operator<<(std::ostream& out, const Range& range) {
    return out << range.least << " to " << range.most;
}

// What a match adds to the account, not what the account holds afterwards. A win in Royale brings
// 40 - 10 = 30 medals, 10 + 40 = 50 experience before kills, and 5 + 10 keys plus 10 for the
// victory key, which makes 25. Fields left out of a row promise no progress.
struct Promise {
    Way way;
    Range medals;
    Range experience;  // kills bring some
    Range keys;        // for the season; a victory key is worth ten
    int wins = 0;      // of a quest that asks for them
    int upperHalf = 0;
    bool opensNextStage = false;
};

// The promises of a mode are played one after another by the same client. Defense counts keys by
// its waves instead of places: 3 + 4 + 5 and a victory key worth 10 make the 22 of a win, and
// leaving after the first wave keeps 3.
struct Mode {
    const char* name;
    NetworkRoomMode room;
    int teamSize;
    std::vector<Promise> promises;
};

// Medals: 40 for the first place, none for the last, minus 10. Experience: 10, and up to 40 for the place. Keys: 5, and
// up to 10 for the place; a victory key for the win.
const Mode MODES[] = {
    {"Royale",
     NetworkRoomMode::ROYALE_MODE,
     1,
     {
         {Way::WON, 30, {50, 90}, 25, 1, 1},
         {Way::LOST, -10, {10, 20}, 5},
         {Way::LEFT_AT_ONCE, -10, 0, 0},
         {Way::LEFT_LATE, -10, 0, 0},
         {Way::DEAD_AND_LEFT, -10, {10, 20}, 5},  // out first
         {Way::LINE_BROKEN, -10, 0, 0},
         {Way::BACKEND_AWAY, 30, {50, 90}, 25, 1, 1},
     }},
    {"Gold",
     NetworkRoomMode::HOLD_THE_GOLD,
     1,
     {
         {Way::WON, 30, {50, 90}, 25, 1, 1},
         {Way::LOST, -10, {10, 20}, 5},
         {Way::LEFT_AT_ONCE, -10, 0, 0},
         {Way::LEFT_LATE, -10, 0, 0},
         {Way::DEAD_AND_LEFT, -10, 0, 0},  // instead of coming back to life
         {Way::LINE_BROKEN, -10, 0, 0},
         {Way::BACKEND_AWAY, 30, {50, 90}, 25, 1, 1},
     }},
    {"Sides",
     NetworkRoomMode::RVB,
     5,
     {
         {Way::WON, {7, 30}, {27, 90}, {19, 25}, 1, 1},  // the places within the side that won
         {Way::LOST, {-10, 8}, {10, 40}, {5, 10}},
         {Way::LEFT_AT_ONCE, -10, 0, 0},
         {Way::LEFT_LATE, -10, 0, 0},
         {Way::DEAD_AND_LEFT, -10, 0, 0},
         {Way::LINE_BROKEN, -10, 0, 0},
         {Way::BACKEND_AWAY, {7, 30}, {27, 90}, {19, 25}, 1, 1},
     }},
    // Its waves bring 3, 4 and 5 keys, and a victory key.
    {"Defense",
     NetworkRoomMode::DEFENSE,
     4,
     {
         {Way::WON, 0, {10, 50}, 22, 1, 1, true},
         {Way::LOST, 0, {10, 50}, 0},
         {Way::LEFT_AT_ONCE, 0, 0, 0},
         {Way::LEFT_LATE, 0, 0, 3},  // after the first wave
         {Way::DEAD_AND_LEFT, 0, 0, 0},
         {Way::LINE_BROKEN, 0, 0, 0},
         {Way::CAME_BACK, 0, {10, 50}, 22, 1, 1, true},
         {Way::BACKEND_AWAY, 0, {10, 50}, 22, 1, 1, true},
     }},
};

/// What of an account a match can change.
struct Balance {
    // The numbers are totals; the test subtracts those from before the match.
    int matches = 0;
    int medals = 0;
    int experience = 0;
    int keys = 0;
    int wins = 0;
    int upperHalf = 0;
    std::string stage;
    // Kept as text and compared with nothing. It only helps to explain a failure.
    std::string lastResult;
};

// Each case is one mode at one place. All ways out of it share one client, one backend and one
// account, so `Prepare` has to set the account back before each match and `Look` has to read it
// before and after.
struct MatchPaysTest : testing::TestWithParam<std::tuple<int, Place>> {
    MatchPaysTest() {
        constexpr double INTO_THE_FIRST_SEASON = 30 * 24 * 3600.0;
        // Both clocks make the same leap before the client first speaks to the backend, so the two
        // agree on the season.
        clock.Advance(INTO_THE_FIRST_SEASON);
        client.clock.Advance(INTO_THE_FIRST_SEASON);
        SwitchOn(0);
        // A second connection to the tables that the backend keeps in its folder. The timeout lets
        // it wait up to five seconds while the backend is writing.
        tables.emplace(logger, folder.Path() / "tables");
        tables->Run("PRAGMA busy_timeout = 5000");
        client.services.addresses = ServiceAddresses::OnOneServer(backend->Address(), "zandrel-staging");
        // Until the account is loaded there is no player id to find its row by.
        Until([this] { return hub.backendService->IsUserDataLoaded(); });
        hub.developerMode.isOn = true;  // matches are won by a word
        hub.userStateManager->UpdateUserState("matchmakingState", R"({"tier": 1, "numBotMatchesPlayed": 20})");
    }

    void SwitchOn(std::uint16_t port) {
        // Port 0 takes any free one. For a return the former port is given, since the client keeps
        // the address it has; the same folder brings back the accounts.
        backend.emplace(BackendSettings{.folder = folder.Path(),
                                        .resources = BUILD_FOLDER "/data/Resources",
                                        .port = port,
                                        .takesFreePorts = true},
                        clock, logger);
    }
    template <class Condition>
    bool Until(Condition condition, double longest = 200) {
        // Steps of fixed length, independent of our own time: the usual 200 seconds are about 4000
        // frames. The condition is asked before each step, so one that holds already lets no time
        // pass, and once more at the end.
        constexpr double FRAME = 0.05;
        for (double passed = 0; passed < longest && !condition(); passed += FRAME) {
            clock.Advance(FRAME);
            // There is none while it is away; the client goes on without it.
            if (backend) backend->Step();
            client.Frames(1, FRAME);
            usleep(100);
        }
        return condition();
    }
    void Wait(double seconds) {
        Until([] { return false; }, seconds);
    }

    // --- The account, as the backend keeps it -----------------------------------------------------------------------

    template <class Change>
    void ChangeAccount(Change change) {
        // Reads both documents, lets the caller change them and writes them back whole. The
        // backend is not stepped in between. The client sees nothing of it until it loads its data
        // again.
        const std::string uid = hub.backendService->GetPlayerID();
        const auto row = tables->Run("SELECT document, notes FROM accounts WHERE uid = ?1", uid);
        Json document = Json::parse(row.at(0).Text(0));
        Json notes = Json::parse(row.at(0).Text(1));
        change(document, notes);
        tables->Run("UPDATE accounts SET document = ?1, notes = ?2 WHERE uid = ?3", document.dump(), notes.dump(), uid);
    }
    std::string Season() const { return hub.metagameManager->GetActiveBattlePassEvent()->id(); }

    /// Somebody who has played for a while, with quests for wins and good places.
    void Prepare() {
        // Sets fixed values instead of adding to what is there, so each match starts from the same
        // state whatever the one before has brought. Only the keys of the season are left alone,
        // as the test looks at their difference.
        ChangeAccount([this](Json& document, Json& notes) {
            notes["isAdmin"] = true;
            document["usageStats"]["roundsPlayed"]["TOTAL"] = 20;
            for (Json& guardian : document["unlockedCharacters"]) {
                guardian["medals"] = 50;
                notes["bestRanks"][std::to_string(guardian["metaID"].get<int>())] = 9;  // else they bring keys
            }
            // Far from the next level, which would bring some, too.
            document["metaLevel"] = 50;
            document["metaXP"] = GameData::GetXPRequiredForLevel(50);
            document["totalMedals"] = document["maxTotalMedals"] = 150;
            document["chestsAndKeys"]["unearnedChestKeys"] = 100;
            document["chestsAndKeys"]["unearnedVictoryKeys"] = 10;
            // The stage before "valley", so that a win can be seen to open the next one.
            document["defenseMetaData"] = {{"nextStageId", "easy"}, {"nextStageIdx", 1}};
            document["questGroups"]["daily"]["activeQuests"] = {{"daily8", {{"progressValue", 0}}}};
            document["questGroups"][Season() + "Free"]["activeQuests"] = {{Season() + "Free6", {{"progressValue", 0}}}};
        });
        bool isRead = false;
        // Without this reading home would still hold the values from before the change, and the
        // match would start from those.
        hub.backendService->LoadUserData([&](const DataWrapper&) { isRead = true; });
        Until([&] { return isRead; });
    }
    Balance Look() {
        const auto row = tables->Run("SELECT document FROM accounts WHERE uid = ?1", hub.backendService->GetPlayerID());
        const Json document = Json::parse(row.at(0).Text(0));
        // Looks the quest up without checking. On a constant document a missing key must not be
        // asked for, so this relies on the quests that `Prepare` has put there.
        const auto progress = [&](const std::string& group, const std::string& quest) {
            return document["questGroups"][group]["activeQuests"][quest]["progressValue"].get<int>();
        };
        // `lastMatchResult` may be missing before the first match; then its text is "null".
        return {.matches = document["usageStats"]["roundsPlayed"]["TOTAL"],
                .medals = document["totalMedals"],
                .experience = document["metaXP"],
                .keys = document["events"][Season()]["keys"],
                .wins = progress(Season() + "Free", Season() + "Free6"),
                .upperHalf = progress("daily", "daily8"),
                .stage = document["defenseMetaData"]["nextStageId"],
                .lastResult = document.value("lastMatchResult", Json()).dump()};
    }

    // --- The match --------------------------------------------------------------------------------------------------

    bool Enter(const Mode& mode, Place place) {
        // All choices have to be made before `ConnectForPlay`. The stage is set for each match, so
        // that one chosen for Defense does not stay for another mode.
        hub.offlineMode = place == Place::OWN_MACHINE;
        hub.desiredRoomMode = mode.room;
        hub.teamSize = mode.teamSize;
        hub.desiredStageId = mode.room == NetworkRoomMode::DEFENSE ? "easy" : "";
        hub.ConnectForPlay();
        // Compares by order: any state from PLAYING on counts as being in the match.
        const auto isIn = [this] { return hub.localPlayer && hub.sharedGameManager->currentGameState >= PLAYING; };
        // Two waits, as there are two steps: first a player object, then the start of play. With
        // at least 10 ms of our own time per look, the first may take 40 seconds or more before it
        // gives up.
        const bool isWaiting = Until([this] {
            usleep(10'000);  // the match is made on another thread, in our own time
            return hub.localPlayer != nullptr;
        });
        // Asked only while the match is still waiting. Without a player there is nothing to skip,
        // and the second wait is left out as well.
        if (isWaiting && !isIn()) hub.SkipWaitingTime();
        return isWaiting && Until(isIn, 100);
    }
    void Say(const char* command) const {
        // Only puts the command among the events to be sent. It needs a player, and time has to
        // pass afterwards for the command to arrive, which is why a wait follows the commands.
        hub.localPlayer->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(
            ChatEvent{.serverObjectID = static_cast<std::uint16_t>(hub.localPlayer->ServerObjectID()),
                      .freeChatMessage = command});
    }
    /// Once the player stands on the ground, which takes a choice in some modes.
    void Land() {
        Say("/SkipSpawnTime");
        Wait(6);
    }
    bool IsHurt() const {
        const SharedAbilityHandler& numbers = hub.localPlayer->Abilities();
        // Below four fifths of full health: with 100 at most, 79 is hurt and 80 is not.
        return numbers.GetStatisticValue(StatisticType::HEALTH) < 0.8F * numbers.maxHealth;
    }
    void End(const char* command) {
        Say(command);
        // Winners and losers may end on different screens, so either will do. If neither comes
        // within 60 seconds, the test goes on and the numbers it compares later tell.
        Until([this] { return hub.gameState == GameState::ENDING_SCREEN || hub.gameState == GameState::DEATH; }, 60);
        Wait(8);  // whoever is out waits for the result
    }
    /// Whoever is silent on a WebSocket is given up after half a minute. In so few steps the match hardly goes on, and
    /// nobody beats a player who stands still.
    void FallSilent() {
        // Passes 50 seconds for the backend alone, more than the half minute it allows. The client
        // gets no frames and so says nothing in that time.
        for (int step = 0; step < 5; ++step) {
            clock.Advance(10);
            backend->Step();
        }
    }
    void Play(const Mode& mode, Place place, Way way) {
        // Set before entering, because the connection is made there. `FallSilent` counts on the
        // patience of a WebSocket.
        hub.programNews.transport = way == Way::LINE_BROKEN ? GameTransport::WEB_SOCKET : GameTransport::UDP;
        // Leaves only `Play`, not the test, which therefore asks for fatal failures after the
        // call.
        ASSERT_TRUE(Enter(mode, place)) << client.logger.Text() << logger.Text();
        if (way != Way::LEFT_AT_ONCE) Land();
        switch (way) {
            case Way::WON:
                return End("/WinGame");
            case Way::LOST:
                return End("/LoseGame");
            case Way::LEFT_AT_ONCE:
                return Wait(1);
            case Way::LEFT_LATE:
                // Moves on to the first wave, whose keys a late leaver keeps.
                if (mode.room == NetworkRoomMode::DEFENSE) Say("/SkipGameTime");
                // Leaving while hurt but alive is what counts here. If nobody strikes within 20
                // seconds, the player leaves unhurt.
                Until([this] { return IsHurt(); }, 20);  // whoever is out is no leaver
                return;
            case Way::DEAD_AND_LEFT:
                hub.localServerManager->KillSelf();
                return Wait(2);
            case Way::LINE_BROKEN:
                return FallSilent();
            case Way::CAME_BACK:
                // Leaves and enters with the same choices. The test still expects just one more
                // match in the account, so coming back must not be booked as a second.
                hub.LeaveGame();
                Wait(2);
                ASSERT_TRUE(Enter(mode, place));
                Land();
                return End("/WinGame");
            case Way::BACKEND_AWAY: {
                const std::string address = backend->Address();
                backend.reset();
                End("/WinGame");
                hub.LeaveGame();
                Wait(5);
                return SwitchOn(static_cast<std::uint16_t>(std::stoi(address.substr(address.rfind(':') + 1))));
            }
        }
    }

    static bool Happens(Way way, Place place) {
        // Dying by `KillSelf` goes through the local server, and a match can do without the
        // backend only on the player's own machine. Coming back and a broken line need a match
        // elsewhere; the other ways are played at both places.
        if (way == Way::DEAD_AND_LEFT || way == Way::BACKEND_AWAY) return place == Place::OWN_MACHINE;
        const bool needsOthers = way == Way::CAME_BACK || way == Way::LINE_BROKEN;
        return !needsOthers || place == Place::WITH_OTHERS;
    }

    static constexpr NetworkGameState PLAYING = NetworkGameState::PLAYING;

    // The folder comes first and so is removed last, after the backend and the tables that use it.
    TemporaryFolder folder;
    ManualClock clock;
    SharedRecordingLogger logger;
    std::optional<Backend> backend;
    std::optional<Store> tables;
    TestClient client;
    // Points into `client` and must stay below it.
    GameManager& hub = *client.hub;
};

TEST_P(MatchPaysTest, WhatIsPromised) {
    const auto& [number, place] = GetParam();
    const Mode& mode = MODES[number];
    for (const Promise& promise : mode.promises) {
        // A way that cannot happen at this place is passed over without a failure.
        if (!Happens(promise.way, place)) continue;
        SCOPED_TRACE(NAMES[static_cast<int>(promise.way)]);
        Prepare();
        const Balance before = Look();
        Play(mode, place, promise.way);
        if (HasFatalFailure()) return;
        // For those who left at once or late this is the leaving itself; for the others it is the
        // way home after the end.
        hub.LeaveGame();
        EXPECT_TRUE(Until([&] { return Look().matches > before.matches; }, 60)) << "it was not booked";
        const auto isShown = [this] {
            MetagameManager& shown = *hub.metagameManager;
            // Read anew each time, so that home is measured against what the account holds at that
            // moment and not against an earlier state.
            const Balance now = Look();
            return shown.GetTotalMedals() == now.medals && shown.GetMetaXP() == now.experience &&
                   shown.GetCurrentProgressionValue(*shown.GetActiveBattlePassEvent()) == now.keys;
        };
        EXPECT_TRUE(Until(isShown)) << "home shows something else";
        const Balance after = Look();
        SCOPED_TRACE(after.lastResult);
        // The wait above is content with any rise; this one finds a match that was booked twice.
        EXPECT_EQ(after.matches, before.matches + 1);
        // Handed over as a predicate, so that a failure prints both the change and the range it
        // should lie in.
        const auto lies = [](int change, const Range& range) { return range.Holds(change); };
        EXPECT_PRED2(lies, after.medals - before.medals, promise.medals);
        EXPECT_PRED2(lies, after.experience - before.experience, promise.experience);
        EXPECT_PRED2(lies, after.keys - before.keys, promise.keys);
        EXPECT_EQ(after.wins - before.wins, promise.wins);
        EXPECT_EQ(after.upperHalf - before.upperHalf, promise.upperHalf);
        EXPECT_EQ(after.stage, promise.opensNextStage ? "valley" : "easy");
    }
}

// Gives names such as RoyaleOnOwnMachine or DefenseWithOthers. They must differ from one another
// and hold only letters, digits and underscores, so a new mode needs a name of that kind.
std::string NameOfCase(const testing::TestParamInfo<std::tuple<int, Place>>& info) {
    const auto& [mode, place] = info.param;
    return std::string(MODES[mode].name) + (place == Place::OWN_MACHINE ? "OnOwnMachine" : "WithOthers");
}

// The end of the range is left out, so the numbers are 0 to 3, one for each entry of `MODES`;
// another mode needs a higher end. With two places this makes eight cases.
INSTANTIATE_TEST_SUITE_P(Modes, MatchPaysTest,
                         testing::Combine(testing::Range(0, 4),
                                          testing::Values(Place::WITH_OTHERS, Place::OWN_MACHINE)),
                         NameOfCase);

}  // namespace
}  // namespace zandrel
