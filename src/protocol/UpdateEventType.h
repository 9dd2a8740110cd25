#pragma once

#include <cstdint>

namespace zandrel {

/// The number that begins an event on the wire. Any other number may arrive too, and stays as it is.
enum class UpdateEventType : std::int32_t {
    UpdateEvent = 0,  // an event without content
#define EVENT_KIND(number, name) name = number,
#include "protocol/EventKinds.inc"
#undef EVENT_KIND
    ChooseAbilityEvent = 14,  // a name without content
};

}  // namespace zandrel
