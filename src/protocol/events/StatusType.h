/*
 * Numbers the timed statuses that a StatusEvent can name, 0 for none.
 */
#pragma once

#include <cstdint>

namespace zandrel {

enum class StatusType : std::int32_t {
    UNINITIALIZED = 0,
    POISON_TIME = 1,
    SILENCE_TIME = 2,
};

}  // namespace zandrel
