/*
 * Numbers the phases of the defense mode that SetDefenseModeStateEvent announces, with 0 for none
 * set.
 */
#pragma once

#include <cstdint>

namespace zandrel {

enum class DefenseModeState : std::int32_t {
    UNINITIALIZED = 0,
    PREPARATION = 1,
    BATTLE = 2,
    RESULTS = 3,
    VICTORY = 4,
    DESTROYED = 5,
};

}  // namespace zandrel
