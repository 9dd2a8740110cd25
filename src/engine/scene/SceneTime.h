#pragma once

#include <cstdint>

namespace zandrel {

/// The time as all components see it during one frame, in seconds.
struct SceneTime {
    double now = 0;      // game time since the scene began; stands still while `scale` is 0
    double realNow = 0;  // the same without the scale
    float delta = 0;     // game time since the last frame
    float realDelta = 0;
    float scale = 1;
    std::uint64_t frame = 0;  // counts from 1
};

}  // namespace zandrel
