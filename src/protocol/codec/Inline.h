#pragma once

/// For the steps of reading and writing. Only where the compiler inlines every one of them does it keep the place in
/// the packet in a register, which halves the time.
#define ALWAYS_INLINE [[gnu::always_inline]] inline
