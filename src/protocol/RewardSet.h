#pragma once

#include <cstdint>

namespace zandrel {

/// What a wave of the defense mode pays each player.
struct RewardSet {
    std::uint16_t coins = 0;
    std::uint16_t gems = 0;
    std::uint16_t victoryKeys = 0;
    std::uint16_t regularKeys = 0;

    static void Describe(auto& fields, auto& record) {
        fields("coins", record.coins);
        fields("gems", record.gems);
        fields("victoryKeys", record.victoryKeys);
        fields("regularKeys", record.regularKeys);
    }
};

}  // namespace zandrel
