#pragma once

#include <cstddef>
#include <cstdint>
#include <stdexcept>

namespace zandrel {

/// The generator that client and server share: equally seeded, both draw the same numbers. Every draw is one step.
class SimpleRNG {
public:
    /// A seed of 0 leaves its half as it was.
    void SetSeed(std::uint32_t u, std::uint32_t v) {
        if (u != 0) w = u;
        if (v != 0) z = v;
    }

    /// From what the host's clock shows, in milliseconds since 1970: 100-nanosecond intervals since 1601, without the
    /// lowest 16 bits, which gives a new seed every 6.5 ms.
    std::uint32_t SetSingleSeedFromSystemTime(std::int64_t utcMilliseconds) {
        constexpr std::int64_t MILLISECONDS_FROM_1601_TO_1970 = 11'644'473'600'000;
        const auto seed =
            static_cast<std::uint32_t>(((utcMilliseconds + MILLISECONDS_FROM_1601_TO_1970) * 10'000) >> 16);
        SetSeed(seed, seed);
        return seed;
    }

    /// Uniform between 0 and 1, both excluded.
    double GetUniform() { return (Step() + 1.0) * 2.328306435454494e-10; }

    int GetIntFromInclusiveRange(int minimum, int maximum) {
        const double span = static_cast<double>(maximum) - minimum + 1;
        return minimum + static_cast<int>(GetUniform() * span);
    }

    bool GetBoolean() { return GetUniform() > 0.5; }

    template <class List>
    std::size_t GetIndexForList(const List& list) {
        const int drawn = GetIntFromInclusiveRange(0, static_cast<int>(list.size()) - 1);
        return static_cast<std::size_t>(drawn);
    }

    template <class List>
    auto& GetElementFromList(List& list) {
        const std::size_t index = GetIndexForList(list);
        if (index >= list.size()) throw std::out_of_range("SimpleRNG: the list is empty");
        return list[index];
    }

private:
    std::uint32_t Step() {
        z = 36969 * (z & 0xFFFFU) + (z >> 16U);
        w = 18000 * (w & 0xFFFFU) + (w >> 16U);
        return (z << 16U) + w;
    }

    std::uint32_t w = 521288629;
    std::uint32_t z = 362436069;
};

}  // namespace zandrel
