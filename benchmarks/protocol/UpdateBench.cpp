/*
 * Times writing and reading one full server update in the game's own format and in protobuf, and
 * reports encoded bytes and allocations per iteration beside the time. Both sides start from
 * MakeFullUpdate, whose fields MakeReference carries over into the protobuf message, so the
 * figures can be compared. Each benchmark prepares its data first and then hands Measure a step
 * that can be repeated.
 */
#include <benchmark/benchmark.h>

#include "ReferenceUpdate.pb.h"

#include "AllocationCounter.h"
#include "FullUpdate.h"
#include "ReferenceFiller.h"
#include "protocol/ByteBuffer.h"
#include "protocol/GameVersion.h"

// A full server update, and the same fields as protobuf carries them.

namespace zandrel {
namespace {

reference::ServerUpdate MakeReference() {
    reference::ServerUpdate reference;
    ReferenceFiller fields(reference, GAME_VERSION);
    const ServerUpdate update = MakeFullUpdate();
    ServerUpdate::Describe(fields, update);
    return reference;
}

void Measure(benchmark::State& state, std::size_t bytes, auto&& step) {
    step();  // lists and buffers get their memory
    // Made after the first call of step, so that the memory taken there stays out of the count.
    const AllocationCounter allocations;
    for (auto _ : state) {
        step();
        // Makes the compiler assume that all memory is read here, so writes into a buffer nobody
        // looks at are not optimised away.
        benchmark::ClobberMemory();
    }
    // kAvgIterations divides the total by the iterations: 500 allocations in 100 iterations show
    // as 5.
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(allocations.Count()), benchmark::Counter::kAvgIterations);
    state.counters["bytes"] = static_cast<double>(bytes);
}

void Write(benchmark::State& state) {
    const ServerUpdate update = MakeFullUpdate();
    ByteBuffer buffer = ByteBuffer::Allocate(4096);
    Measure(state, static_cast<std::size_t>(update.CalculateSize(GAME_VERSION)), [&] {
        buffer.Clear();
        update.WriteTo(buffer, GAME_VERSION);
    });
}
BENCHMARK(Write);

void WriteProtobuf(benchmark::State& state) {
    const reference::ServerUpdate update = MakeReference();
    std::vector<std::uint8_t> buffer(4096);
    // The array must hold the whole message, as SerializeToArray fails on one that is larger.
    Measure(state, update.ByteSizeLong(), [&] { update.SerializeToArray(buffer.data(), 4096); });
}
BENCHMARK(WriteProtobuf);

void Read(benchmark::State& state) {
    ByteBuffer written = ByteBuffer::Allocate(4096);
    MakeFullUpdate().WriteTo(written, GAME_VERSION);
    Measure(state, written.Written().size(), [&] {
        ByteBuffer received = ByteBuffer::Wrap(written.Written());
        benchmark::DoNotOptimize(ServerUpdate::ReadFrom(received, GAME_VERSION));
    });
}
BENCHMARK(Read);

void ReadProtobuf(benchmark::State& state) {
    const std::string written = MakeReference().SerializeAsString();
    Measure(state, written.size(), [&] {
        // A new message in each step, so making and destroying it is timed as well.
        reference::ServerUpdate received;
        received.ParseFromString(written);
        benchmark::DoNotOptimize(received);
    });
}
BENCHMARK(ReadProtobuf);

// Protobuf at its best: one message that keeps its memory.
void ReadProtobufAgain(benchmark::State& state) {
    const std::string written = MakeReference().SerializeAsString();
    reference::ServerUpdate received;
    // ParseFromString clears the message before it reads, so repeated fields do not add up from
    // step to step.
    Measure(state, written.size(), [&] { received.ParseFromString(written); });
}
BENCHMARK(ReadProtobufAgain);

// What a server does for each player in each step: what fits goes into the update, events under the player's numbers.
void FillAndWrite(benchmark::State& state) {
    const ServerUpdate all = MakeFullUpdate();
    ServerUpdate update;
    ByteBuffer buffer = ByteBuffer::Allocate(4096);
    Measure(state, static_cast<std::size_t>(all.CalculateSize(GAME_VERSION)), [&] {
        update.Reset();
        // The sum starts with what an update without objects and events takes.
        int size = update.CalculateSize(GAME_VERSION);
        for (const ObjectState& object : all.objectStates) {
            update.objectStates.push_back(object);
            size += ObjectState::SIZE;
        }
        for (const UpdateEvent& event : all.updateEvents) {
            size += event.CalculateSize(GAME_VERSION);
            // The event is already in the sum here, so the one that reaches the limit stays out,
            // and with it all that follow, even a smaller one that would still fit.
            if (size >= ServerUpdate::SIZE_LIMIT) break;
            update.updateEvents.push_back(event);
        }
        buffer.Clear();
        update.WriteTo(buffer, GAME_VERSION);
    });
}
BENCHMARK(FillAndWrite);

}  // namespace
}  // namespace zandrel
