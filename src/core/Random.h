#pragma once

#include <cstddef>
#include <cstdint>
#include <stdexcept>
#include <utility>

namespace zandrel {

/// Chance that no other machine has to repeat. The same seed gives the same draws on every machine and compiler.
class Random {
public:
    explicit Random(std::uint64_t seed) : state(seed) {}

    std::uint64_t Bits() {  // SplitMix64
        state += 0x9E3779B97F4A7C15U;
        std::uint64_t bits = state;
        bits = (bits ^ (bits >> 30U)) * 0xBF58476D1CE4E5B9U;
        bits = (bits ^ (bits >> 27U)) * 0x94D049BB133111EBU;
        return bits ^ (bits >> 31U);
    }

    /// Uniform in [0, 1).
    float Float() { return static_cast<float>(Bits() >> 40U) * 0x1p-24F; }
    double Double() { return static_cast<double>(Bits() >> 11U) * 0x1p-53; }
    float Float(float from, float below) { return from + (below - from) * Float(); }

    /// Uniform in [from, below); `from` when the range is empty.
    int Int(int from, int below) {
        if (below <= from) return from;
        const auto span = static_cast<std::uint64_t>(static_cast<std::int64_t>(below) - from);
        return static_cast<int>(from + static_cast<std::int64_t>(Bits() % span));
    }

    bool Chance(float probability) { return Float() < probability; }

    template <class List>
    auto& Pick(List& list) {
        if (list.empty()) throw std::out_of_range("Random: nothing to pick from");
        return list[static_cast<std::size_t>(Bits() % list.size())];
    }

    /// What weighs twice as much comes twice as often.
    template <class List, class WeightOf>
    auto& PickByWeight(List& list, const WeightOf& weightOf) {
        if (list.empty()) throw std::out_of_range("Random: nothing to pick from");
        double left = 0;
        for (const auto& item : list)
            left += weightOf(item);
        left *= Double();
        for (auto& item : list) {
            left -= weightOf(item);
            if (left < 0) return item;
        }
        return list.back();
    }

    template <class List>
    void Shuffle(List& list) {
        for (std::size_t left = list.size(); left > 1; --left) {
            const auto chosen = static_cast<std::size_t>(Bits() % left);
            using std::swap;
            swap(list[left - 1], list[chosen]);
        }
    }

private:
    std::uint64_t state;
};

}  // namespace zandrel
