#pragma once

#include <cstddef>

namespace zandrel {

// The longest texts that travel, in bytes of UTF-8. What is longer is cut between two characters: an event must fit
// into a packet of its own, or it would hold up all that come after it.
inline constexpr std::size_t MAX_NAME_BYTES = 128;
inline constexpr std::size_t MAX_CHAT_BYTES = 512;

}  // namespace zandrel
