#pragma once

#include <benchmark/benchmark.h>

#include "AllocationCounter.h"

namespace zandrel {

/// Times one frame after the other, and counts what each allocates. Before that, some give lists and buffers their
/// memory.
template <class Frame>
void MeasureFrames(benchmark::State& state, int framesToWarmUp, const Frame& frame) {
    for (int warm = 0; warm < framesToWarmUp; ++warm)
        frame();
    const AllocationCounter allocations;
    for (auto _ : state)
        frame();
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(allocations.Count()), benchmark::Counter::kAvgIterations);
}

}  // namespace zandrel
