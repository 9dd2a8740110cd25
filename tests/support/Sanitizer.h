#pragma once

namespace zandrel {

/// Built with the sanitizer, a program keeps what it frees for a while: its memory tells nothing about leaks, which the
/// sanitizer reports itself.
#ifdef __SANITIZE_ADDRESS__
inline constexpr bool KEEPS_FREED_MEMORY = true;
#else
inline constexpr bool KEEPS_FREED_MEMORY = false;
#endif

}  // namespace zandrel
