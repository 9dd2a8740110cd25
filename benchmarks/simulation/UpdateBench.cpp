/*
 * Times how a running match tells its players of a change, beside protobuf serialising the same
 * updates. TellEverybody makes one round: ChangeHealth acknowledges what is pending and gives each
 * player a new health value, then the step is counted and the updates are sent. WriteUpdates times
 * that whole round, while WriteUpdatesByProtobuf runs it once, turns the resulting bytes into
 * protobuf messages and times only their serialising. Both work on the one shared RunningMatch,
 * which each round changes.
 */
#include "ReferenceUpdate.pb.h"

#include "Measure.h"
#include "RunningMatch.h"
#include "protocol/ByteBuffer.h"
#include "protocol/GameVersion.h"
#include "protocol/ReferenceFiller.h"
#include "protocol/ServerUpdate.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/ZandrelManager.h"

// What each step of a match costs on top for telling its fifty players. Found: the bytes of all updates together.

namespace zandrel {
namespace {

/// Everybody's health changes, which all who see it must learn of. Of the change before they have heard.
void ChangeHealth(const ZandrelManager& match) {
    for (const auto& [id, player] : match.playerComponents) {
        ServerNetworkHandler& queues = *player->serverNetworkHandler;
        if (!queues.GetUnacknowledgedServerToClientUpdateEventList().empty()) {
            // The last event's ID covers the whole list. Without this, events would pile up from
            // round to round and the updates would not stay comparable. The check for an empty
            // list must come first, since back() needs an element.
            queues.AcknowledgeServerToClientUpdateEventsUpToIndex(
                queues.GetUnacknowledgedServerToClientUpdateEventList().back().eventID);
        }
        SharedAbilityHandler& numbers = *player->objectNetworkHandler->sharedAbilityHandler;
        // Switches between two values so that each round brings a real change: 1000 becomes 800,
        // then 900, then 800 again.
        const bool isHurt = numbers.GetStatisticValue(StatisticType::HEALTH) == 800;
        numbers.SetStatisticValue(StatisticType::HEALTH, isHurt ? 900 : 800);
    }
}

void TellEverybody(ZandrelManager& match) {
    ChangeHealth(match);
    // The simulation itself does not run here, so the step is counted by hand before the updates
    // go out.
    ++match.fixedTimeSteps;
    match.networkManager->SendUpdatesToPlayers();
}

std::size_t CountBytes(const SimulatedMatch& host) {
    std::size_t bytes = 0;
    for (const auto& [id, update] : host.LastUpdates())
        bytes += update.size();
    return bytes;
}

void WriteUpdates(benchmark::State& state) {
    RunningMatch& running = RunningMatch::Get();
    Measure(state, [&](std::size_t) {
        TellEverybody(running.match);
        return CountBytes(running.host);
    });
    state.counters["updates"] = static_cast<double>(running.host.LastUpdates().size());
}

/// The same updates, decided already, as protobuf writes them.
void WriteUpdatesByProtobuf(benchmark::State& state) {
    RunningMatch& running = RunningMatch::Get();
    // One round up front, so that the last updates hold the health changes that WriteUpdates
    // measures.
    TellEverybody(running.match);
    std::vector<reference::ServerUpdate> updates;
    for (const auto& [id, bytes] : running.host.LastUpdates()) {
        ByteBuffer buffer = ByteBuffer::Wrap(bytes);
        const ServerUpdate update = ServerUpdate::ReadFrom(buffer, GAME_VERSION);
        // The filler refers to the message just added and is gone before the next emplace_back,
        // which may move the messages.
        ReferenceFiller fields(updates.emplace_back(), GAME_VERSION);
        ServerUpdate::Describe(fields, update);
    }
    // One buffer serves all updates, each overwriting the one before, so it has to hold the
    // largest and not the sum.
    std::vector<std::uint8_t> written(4096);
    Measure(state, [&](std::size_t) {
        std::size_t size = 0;
        for (const reference::ServerUpdate& update : updates) {
            size += update.ByteSizeLong();
            update.SerializeToArray(written.data(), static_cast<int>(written.size()));
        }
        return size;
    });
    state.counters["updates"] = static_cast<double>(updates.size());
}

BENCHMARK(WriteUpdates)->Unit(benchmark::kMicrosecond);
BENCHMARK(WriteUpdatesByProtobuf)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace zandrel
