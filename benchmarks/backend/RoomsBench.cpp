/*
 * Hosts several matches in one GameServer and measures what its thread has to do while guests play
 * over real UDP connections. HostRooms lets the guests join room by room, hurries a manual clock
 * until all of them play, and then keeps that clock in step with the real one for ten seconds.
 * Meanwhile a second thread polls the guests, which keeps their work out of the processor time of
 * the server's thread. What a guest gets goes to Receive, which counts it and replies through
 * Answer.
 */
#include <atomic>
#include <benchmark/benchmark.h>
#include <chrono>
#include <cmath>
#include <ctime>
#include <memory>
#include <numeric>
#include <thread>
#include <vector>

#include "Configuration.pb.h"

#include "SharedRecordingLogger.h"
#include "backend/Errands.h"
#include "backend/Office.h"
#include "backend/matches/GameServer.h"
#include "core/Clock.h"
#include "hosting/ResourceFolder.h"
#include "protocol/ByteBuffer.h"
#include "protocol/ClientUpdate.h"
#include "protocol/GameVersion.h"
#include "protocol/JoinRoomRequest.h"
#include "protocol/Json.h"
#include "protocol/ServerUpdate.h"
#include "protocol/events/PlayerCommandEvent.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "system/net/UdpClient.h"

namespace zandrel {
namespace {

constexpr const char* RESOURCES = BUILD_FOLDER "/data/Resources";

/// Somebody with a program of their own, who joins a room and walks in circles.
struct Guest {
    // Both handlers are added before Connect, so that neither the connection nor a message can
    // come too early for them. They hold a pointer to this guest, which therefore must not move;
    // HostRooms keeps each one behind a unique_ptr.
    Guest(const std::string& room, int numBots, std::uint16_t port, const ConfigurationManager& rules) {
        JoinRoomRequest join;
        join.connectionProperties.roomID = room;
        join.connectionProperties.appVersion = GAME_VERSION;
        join.connectionProperties.properties.mode = NetworkRoomMode::ROYALE_MODE;
        join.connectionProperties.properties.numBots = static_cast<std::uint16_t>(numBots);
        join.playerProperties.gameVersion = GAME_VERSION;
        join.playerProperties.desiredPlayerType = ObjectType::WIZARD;
        join.playerProperties.configurationVersion = rules.Configuration().version();
        join.playerProperties.configurationHash = rules.Configuration().hash32();
        join.playerProperties.chosenName = "Guest";
        line.Connected.Add([this, request = ToJson(join)] {
            line.SendReliably({reinterpret_cast<const std::uint8_t*>(request.data()), request.size()});
        });
        line.Received.Add([this](std::span<const std::uint8_t> bytes) { Receive(bytes); });
        line.Connect("127.0.0.1", port);
    }

    void Receive(std::span<const std::uint8_t> bytes) {
        // The exchange returns false just once, so the first message marks the guest as joined and
        // is not read as an update.
        if (!std::exchange(hasJoined, true)) return;
        ByteBuffer buffer = ByteBuffer::Wrap(bytes);
        const ServerUpdate update = ServerUpdate::ReadFrom(buffer, GAME_VERSION);
        ++numUpdates;
        const auto now = std::chrono::steady_clock::now();
        // The first gap is counted from the clock's epoch and means nothing; HostRooms resets both
        // values before it measures.
        longestGap = std::max(longestGap, now - std::exchange(lastUpdate, now));
        for (const UpdateEvent& event : update.updateEvents) {
            // Datagrams may arrive twice or out of order, so the number that is acknowledged must
            // not go back.
            lastEvent = std::max(lastEvent, event.eventID);
            const auto* change = event.As<SetGameModeAndGameStateEvent>();
            if (change) isPlaying = change->networkGameState == NetworkGameState::PLAYING;
            if (change && isPlaying) numPlayers = change->numPlayers;
        }
        Answer(update.serverTime);
    }

    // One command of 50 ms for each update: at 20 updates a second they fill the whole second, and
    // the guest never stands still. The angle grows by 1/20 each time, so a circle takes about 126
    // commands.
    void Answer(float serverTime) {
        constexpr float SPEED = 4;
        constexpr std::uint8_t MILLISECONDS_PER_STEP = 50;
        const float angle = static_cast<float>(++numCommands) / 20;
        ClientUpdate answer;
        answer.ackServerToClientEventIndex = lastEvent;
        answer.updateEvents = {PlayerCommandEvent{.durationMS = MILLISECONDS_PER_STEP,
                                                  .xDirection = SPEED * std::cos(angle),
                                                  .yDirection = SPEED * std::sin(angle),
                                                  .index = numCommands,
                                                  .simulationTime = serverTime}};
        ByteBuffer out = ByteBuffer::Allocate(1024);
        answer.WriteTo(out, GAME_VERSION);
        // Not sent reliably, unlike the request to join: if an answer is lost, the next update
        // brings forth another.
        line.Send(out.Written());
    }

    UdpClient line;
    bool hasJoined = false;
    bool isPlaying = false;
    int numPlayers = 0;
    int numUpdates = 0;
    std::chrono::steady_clock::time_point lastUpdate;
    std::chrono::steady_clock::duration longestGap{0};
    std::uint32_t lastEvent = 0;
    // Raised before use, so the first command has the index 1.
    std::uint32_t numCommands = 0;
};

/// Matches of 50, in each of which some play over real connections, on one thread and in real time: `cores` tells how
/// much of one core that takes, `longest_ms` the longest delay of all matches, and `gap_ms` how long somebody waited
/// for an update, of which 20 come in a second.
void HostRooms(benchmark::State& state) {
    const auto numRooms = static_cast<int>(state.range(0));
    const auto guestsPerRoom = static_cast<int>(state.range(1));
    constexpr double SECONDS_TO_MEASURE = 10;
    SharedRecordingLogger logger;
    ManualClock clock;
    const ResourceFolder resources(RESOURCES);
    const ConfigurationManager rules(*resources.ReadConfiguration());
    Office office("", resources, clock, logger);
    office.isForDevelopers = true;
    Errands errands(logger);
    GameServer server(office, errands, resources, Reach::THIS_MACHINE, PlayerLines::Ports::FREE);
    std::vector<std::unique_ptr<Guest>> guests;
    const auto pollAll = [&] {
        for (const auto& guest : guests)
            guest->line.Poll();
    };
    // Limits both waiting loops, so that a guest who never gets in leads to an error and not to an
    // endless run.
    constexpr int MOST_STEPS = 20000;
    // Bots fill each match up to 50: with 6 guests a room asks for 44 of them, with 50 guests for
    // none.
    for (int room = 0; room < numRooms; ++room) {
        for (int guest = 0; guest < guestsPerRoom; ++guest)
            guests.push_back(
                std::make_unique<Guest>("room-" + std::to_string(room), 50 - guestsPerRoom, server.Port(), rules));
        // The server forgets whoever knocks with too many others.
        const auto isKnocking = [](const auto& guest) { return !guest->line.IsConnected(); };
        for (int step = 0; step < MOST_STEPS && std::ranges::any_of(guests, isKnocking); ++step) {
            server.Step();
            pollAll();
        }
    }
    // The waiting time passes more quickly.
    const auto isWaiting = [&] {
        return std::ranges::any_of(guests, [](const auto& guest) { return !guest->isPlaying; });
    };
    // No step sleeps, so up to 20000 * 0.02 = 400 seconds of the game pass as fast as the server
    // can work.
    for (int step = 0; step < MOST_STEPS && isWaiting(); ++step) {
        clock.Advance(0.02);
        server.Step();
        pollAll();
    }
    // After this the loop over the state has no iterations, and nothing is measured.
    if (isWaiting()) state.SkipWithError("not everybody has come into a match");

    for (auto _ : state) {
        for (const auto& guest : guests) {
            guest->numUpdates = 0;
            guest->longestGap = {};
            guest->lastUpdate = std::chrono::steady_clock::now();
        }
        std::atomic<bool> ends = false;
        // Until the join below the guests belong to this thread; the server's thread must not
        // touch them, as their counters are plain numbers without a lock.
        std::thread others([&] {
            while (!ends) {
                pollAll();
                std::this_thread::sleep_for(std::chrono::milliseconds(2));
            }
        });
        const auto cpuTime = [] {
            timespec time{};
            clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
            return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
        };
        const SystemClock real;
        const double start = real.Seconds();
        const double workBefore = cpuTime();
        double last = start;
        double longest = 0;
        while (last - start < SECONDS_TO_MEASURE) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            const double now = real.Seconds();
            // Passes on all real time since the last round, the sleep and the step before
            // included, so the game neither lags nor runs ahead.
            clock.Advance(now - std::exchange(last, now));
            server.Step();
            // Counted from after the sleep, in real time, so it is the step alone.
            longest = std::max(longest, real.Seconds() - now);
        }
        ends = true;
        others.join();
        // Read after the join, when nobody changes the counters any more.
        const double updates = std::accumulate(guests.begin(), guests.end(), 0.0,
                                               [](double sum, const auto& guest) { return sum + guest->numUpdates; });
        // 2.5 seconds of processor time within 10 seconds give 0.25; sleeping adds nothing to it.
        state.counters["cores"] = (cpuTime() - workBefore) / (last - start);
        state.counters["longest_ms"] = longest * 1000;
        // For one guest: 12,000 updates for 60 guests in 10 seconds give 20.
        state.counters["updates_per_second"] = updates / static_cast<double>(guests.size()) / (last - start);
        // Needs at least one guest, which all the arguments below provide.
        const auto longestGap =
            (*std::ranges::max_element(guests, {}, [](const auto& guest) { return guest->longestGap; }))->longestGap;
        state.counters["gap_ms"] = std::chrono::duration<double, std::milli>(longestGap).count();
        state.counters["players"] = guests.front()->numPlayers;
    }
}
// The arguments are rooms and guests per room, so {10, 6} means 60 connections and {8, 50} means
// 400. One iteration is enough, as it measures for ten seconds by itself.
BENCHMARK(HostRooms)
    ->Args({10, 6})
    ->Args({4, 50})
    ->Args({7, 50})
    ->Args({8, 50})
    ->Iterations(1)
    ->Unit(benchmark::kSecond)
    ->UseRealTime();

}  // namespace
}  // namespace zandrel
