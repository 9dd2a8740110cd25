/*
 * Numbers the platforms a client can report in SetClientResolutionEvent, 0 meaning none given.
 */
#pragma once

#include <cstdint>

namespace zandrel {

enum class PlatformType : std::int32_t {
    UNINITIALIZED = 0,
    IOS = 1,
    ANDROID = 2,
    WEBGL = 3,
    PC = 4,
};

}  // namespace zandrel
