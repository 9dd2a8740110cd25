#pragma once

#include <cstdint>

namespace zandrel {

/// The categories of a body, by which queries and filters choose.
namespace PhysicsMaskBits {

inline constexpr std::uint16_t SENSOR = 1;
inline constexpr std::uint16_t TERRAIN = 2;
inline constexpr std::uint16_t AI_OPPONENT = 4;
inline constexpr std::uint16_t AI_OBJECT = 8;
inline constexpr std::uint16_t BULLET = 16;
inline constexpr std::uint16_t BULLET_OBSTACLE = 32;
inline constexpr std::uint16_t BULLET_PASS_THROUGH = 64;
inline constexpr std::uint16_t PLAYER = 128;
inline constexpr std::uint16_t DAMAGEABLE = 256;
inline constexpr std::uint16_t MELEE_DAMAGEABLE = 512;
inline constexpr std::uint16_t REPAIRABLE = 1024;
inline constexpr std::uint16_t DROPPED_ITEM = 2048;
inline constexpr std::uint16_t RESOURCE = 4096;
inline constexpr std::uint16_t CHEST = 8192;
inline constexpr std::uint16_t MECHANICAL = 16384;
/// Players may have something to learn of it that the map has not told them.
inline constexpr std::uint16_t NEWSWORTHY = 32768;

}  // namespace PhysicsMaskBits

}  // namespace zandrel
