#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace zandrel {

struct Colour {
    std::uint8_t red = 0;
    std::uint8_t green = 0;
    std::uint8_t blue = 0;

    /// Between black (0), itself (1) and white (2).
    Colour Shade(double brightness) const;
};

/// A picture made of simple shapes. Whatever lies outside is cut off.
class Picture {
public:
    Picture(int pictureWidth, int pictureHeight, Colour background);

    void Rectangle(int left, int top, int rectangleWidth, int rectangleHeight, Colour colour);
    void Disc(double centreX, double centreY, double radius, Colour colour);
    /// A square that stands on its tip.
    void Diamond(double centreX, double centreY, double radius, Colour colour);

    /// Capitals, digits, hyphens and underscores, three by five dots each; `dot` is the size of a dot in pixels.
    void Text(int left, int top, std::string_view text, int dot, Colour colour);

    std::string ToPng() const;

private:
    /// Colours every pixel of the box around the centre that lies inside the shape.
    template <class Inside>
    void Shape(double centreX, double centreY, double radius, Colour colour, Inside inside);
    void Dot(int x, int y, Colour colour);

    int width;
    int height;
    std::vector<Colour> pixels;
};

}  // namespace zandrel
