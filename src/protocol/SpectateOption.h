#pragma once

#include <cstdint>

namespace zandrel {

/// Who may watch a private room.
enum class SpectateOption : std::int32_t {
    NONE = 0,
    CREATOR_ONLY = 1,
    EVERYONE = 2,
};

}  // namespace zandrel
