/*
 * Gives spans of time in milliseconds as 64-bit constants, for arithmetic with clock times.
 */
#pragma once

#include <cstdint>

namespace zandrel {

inline constexpr std::int64_t MS_PER_HOUR = 3'600'000;
inline constexpr std::int64_t MS_PER_DAY = 24 * MS_PER_HOUR;

}  // namespace zandrel
