#pragma once

#include <benchmark/benchmark.h>
#include <cstddef>

#include "AllocationCounter.h"

namespace zandrel {

/// Times one answer after the other. What they found, on average, tells whether both sides of a comparison answer
/// alike.
template <class Ask>
void Measure(benchmark::State& state, const Ask& ask) {
    constexpr std::size_t CALLS_TO_WARM_UP = 250;  // lists and buffers get their memory
    for (std::size_t number = 0; number < CALLS_TO_WARM_UP; ++number)
        benchmark::DoNotOptimize(ask(number));
    std::size_t found = 0;
    std::size_t asked = 0;
    const AllocationCounter allocations;
    for (auto _ : state)
        found += ask(asked++);
    const auto average = [](std::size_t sum) {
        return benchmark::Counter(static_cast<double>(sum), benchmark::Counter::kAvgIterations);
    };
    state.counters["allocations"] = average(allocations.Count());
    state.counters["found"] = average(found);
}

}  // namespace zandrel
