#pragma once

#include <cairo.h>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace zandrel {

struct Colour {
    std::uint8_t red = 0;
    std::uint8_t green = 0;
    std::uint8_t blue = 0;
    double opacity = 1;

    /// Between black (0), itself (1) and white (2).
    constexpr Colour Shade(double brightness) const {
        const auto shade = [&](std::uint8_t part) {
            return static_cast<std::uint8_t>(brightness <= 1 ? part * brightness
                                                             : part + (255 - part) * (brightness - 1));
        };
        return {shade(red), shade(green), shade(blue), opacity};
    }
    constexpr Colour Faded(double newOpacity) const { return {red, green, blue, newOpacity}; }
};

/// A picture made of simple shapes, in pixels from the upper left corner. Whatever lies outside is cut off.
class Picture {
public:
    struct Point {
        double x = 0;
        double y = 0;
    };
    enum class Align { LEFT, CENTRE, RIGHT };

    Picture(int width, int height, Colour background);

    void Rectangle(double left, double top, double width, double height, Colour colour);
    void Disc(Point centre, double radius, Colour colour);
    /// A square that stands on its tip.
    void Diamond(Point centre, double radius, Colour colour);
    /// Through all of the points, with round bends and ends.
    void Line(const std::vector<Point>& points, double width, Colour colour);
    /// The place is the left end, the centre or the right end of the text, half as high as its capitals.
    void Text(Point place, const std::string& text, double size, Colour colour, Align align = Align::LEFT);

    std::string ToPng() const;

private:
    void Fill(Colour colour);

    std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface;
    std::unique_ptr<cairo_t, decltype(&cairo_destroy)> context;
};

}  // namespace zandrel
