#pragma once

namespace zandrel {

/// Who comes first within a frame. The hub brings the news of the match, the player answers with input, objects move,
/// and only then is decided what can be seen of them.
namespace frame_order {
inline constexpr int HUB = -100;
inline constexpr int INPUT = -90;
inline constexpr int PLAYERS = -80;
inline constexpr int POSITIONS = -70;
inline constexpr int OBJECTS = 0;
inline constexpr int CAMERA = 40;
inline constexpr int LIGHTING = 50;
inline constexpr int SCREENS = 60;

// In the fixed steps the hub comes last: what a step has made leaves at once.
inline constexpr int SENDING = 100;
}  // namespace frame_order

}  // namespace zandrel
