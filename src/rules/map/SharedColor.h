/*
 * Holds a colour as four channels, opaque white by default.
 */
#pragma once

namespace zandrel {

struct SharedColor {
    float r = 1;
    float g = 1;
    float b = 1;
    float a = 1;

    static const SharedColor BLACK;

    friend bool operator==(const SharedColor&, const SharedColor&) = default;
};

// Defined out here because the type is still incomplete inside its braces.
inline constexpr SharedColor SharedColor::BLACK{0, 0, 0, 1};

}  // namespace zandrel
