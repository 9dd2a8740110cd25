#pragma once

#include <cstdint>

#include "protocol/events/PlatformType.h"

namespace zandrel {

/// The size of a client's screen, which decides how far its player sees.
struct SetClientResolutionEvent {
    std::uint16_t width = 0;  // pixels
    std::uint16_t height = 0;
    float dpi = 0;
    PlatformType platformType = PlatformType::UNINITIALIZED;

    static void Describe(auto& fields, auto& event) {
        fields("width", event.width);
        fields("height", event.height);
        fields("dpi", event.dpi);
        fields("platformType", event.platformType);
    }
};

}  // namespace zandrel
