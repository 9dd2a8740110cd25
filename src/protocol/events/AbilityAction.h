#pragma once

#include <cstdint>

namespace zandrel {

enum class AbilityAction : std::int32_t {
    UNINITIALIZED = 0,
    USE = 1,
    CHARGE = 2,   // begins a charge or raises a block; a later USE releases it
    EQUIP = 3,    // inside the server only
    UNEQUIP = 4,  // inside the server only
    END = 5,      // a cast is complete
};

}  // namespace zandrel
