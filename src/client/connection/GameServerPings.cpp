/*
 * Measures how long servers take to answer, over the same transport that a match would use.
 * RefreshPings replaces all probes with one for each server, and Poll then drives them: each
 * connects, sends a question, times the reply and starts again until its tries are used up.
 * BestRegion and RegionPings may be asked at any time and tell what is known so far. Nothing moves
 * without regular calls of Poll.
 */
#include "client/connection/GameServerPings.h"

#include <algorithm>
#include <cstdint>
#include <span>

#include "client/connection/IConnection.h"
#include "core/Clock.h"

namespace zandrel {

namespace {

constexpr int NUM_SERVER_PINGS = 3;
constexpr double SERVER_PING_TIMEOUT = 5;  // to be reached, and once more for the answer
constexpr std::uint8_t QUESTION[] = {'p', 'i', 'n', 'g'};

}  // namespace

/// Asks one server again and again.
class GameServerPings::Probe {
public:
    Probe(GameServerData asked, const Clock& clockToUse, std::unique_ptr<IConnection> line)
        : server(std::move(asked)), clock(clockToUse), connection(std::move(line)) {
        subscriptions.push_back(connection->Connected.Subscribe([this] {
            // The clock starts anew once the line is there, so the time taken to connect is not
            // part of the ping, and the answer gets its full five seconds.
            since = clock.Seconds();
            connection->Send(QUESTION);
        }));
        subscriptions.push_back(connection->MessageReceived.Subscribe([this](std::span<const std::uint8_t>) {
            const int taken = static_cast<int>((clock.Seconds() - since) * 1000);
            // The quickest reply counts: 42 and then 38 gives 38. The -1 for "none yet" has to be
            // tested first, or it would win every comparison.
            ping = ping < 0 ? taken : std::min(ping, taken);
            isAsking = false;
        }));
        // A lost line ends the try at once instead of letting it run into the timeout.
        subscriptions.push_back(connection->Disconnected.Subscribe([this](const std::string&) { isAsking = false; }));
    }

    void Poll() {
        // An answer that is raised in here clears isAsking, so the next try can start in the same
        // call.
        connection->Poll();
        if (isAsking && clock.Seconds() - since < SERVER_PING_TIMEOUT) return;
        if (numLeft == 0) {
            if (connection->IsConnected()) connection->Disconnect();
            return;
        }
        --numLeft;
        isAsking = true;
        since = clock.Seconds();
        connection->Connect(server.address);
    }

    const GameServerData server;
    int ping = -1;

private:
    const Clock& clock;
    const std::unique_ptr<IConnection> connection;
    // Declared after connection and therefore destroyed before it, so the listeners are gone when
    // the line is torn down.
    std::vector<Subscription> subscriptions;
    int numLeft = NUM_SERVER_PINGS;
    bool isAsking = false;
    double since = 0;
};

GameServerPings::GameServerPings(const Clock& clockToUse, GameTransport transportToUse,
                                 const ServiceAddresses& backendAddresses)
    : clock(clockToUse), transport(transportToUse), backend(backendAddresses) {}
// Defined here because the unique_ptrs need the complete Probe to delete it.
GameServerPings::~GameServerPings() = default;

void GameServerPings::RefreshPings(const std::vector<GameServerData>& servers) {
    probes.clear();
    for (const GameServerData& server : servers)
        probes.push_back(std::make_unique<Probe>(server, clock, IConnection::Make(transport, backend)));
}

void GameServerPings::Poll() {
    for (const auto& probe : probes)
        probe->Poll();
}

std::string GameServerPings::BestRegion() const {
    const Probe* best = nullptr;
    for (const auto& probe : probes) {
        if (probe->ping >= 0 && (!best || probe->ping < best->ping)) best = probe.get();
    }
    return best ? best->server.region : "";
}

std::map<std::string, int> GameServerPings::RegionPings() const {
    std::map<std::string, int> pings;
    // With two servers of one region emplace keeps the first.
    for (const auto& probe : probes)
        pings.emplace(probe->server.region, probe->ping);
    return pings;
}

}  // namespace zandrel
