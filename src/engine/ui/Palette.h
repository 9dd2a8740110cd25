/*
 * Turns a hue, a saturation and a brightness into a Color. The circle of hues has six sides of 60
 * degrees; along each, one channel stays at the brightness, one at the lowest value, and the third
 * moves between them.
 */
#pragma once

#include <algorithm>

#include "engine/draw/Color.h"

namespace zandrel {

/// A colour by its hue in degrees, its saturation and its brightness, each channel rounded down to one of 256 steps.
constexpr Color Hsv(double hue, double saturation, double brightness, int alpha = 255) {
    while (hue < 0)
        hue += 360;
    // Runs after the loop above, since a tiny negative hue plus 360 can round to 360 itself.
    while (hue >= 360)
        hue -= 360;
    double red = brightness;
    double green = brightness;
    double blue = brightness;
    if (brightness <= 0) {
        red = green = blue = 0;
    } else if (saturation > 0) {
        const double sixth = hue / 60;
        const int side = static_cast<int>(sixth);
        const double rest = sixth - side;
        // Hue 90 with saturation and brightness 1 is side 1, rest 0.5: red falls to 0.5, green
        // stays 1, blue is 0.
        const double low = brightness * (1 - saturation);
        const double falling = brightness * (1 - saturation * rest);
        const double rising = brightness * (1 - saturation * (1 - rest));
        switch (side) {
            case 0:
                green = rising, blue = low;
                break;
            case 1:
                red = falling, blue = low;
                break;
            case 2:
                red = low, blue = rising;
                break;
            case 3:
                red = low, green = falling;
                break;
            case 4:
                red = rising, green = low;
                break;
            default:
                green = low, blue = falling;
                break;
        }
    }
    const auto step = [](double channel) {
        return static_cast<float>(std::clamp(static_cast<int>(channel * 255), 0, 255)) / 255;
    };
    return {step(red), step(green), step(blue), static_cast<float>(alpha) / 255};
}

}  // namespace zandrel
