#include "authoring/Picture.h"

#include <cmath>
#include <stdexcept>
#include <zlib.h>

namespace zandrel {
namespace {

/// Five rows of three dots, from the top, one octal digit a row.
int Glyph(char letter) {
    static constexpr int DIGITS[] = {075557, 026227, 071747, 071717, 055711, 074717, 074757, 071122, 075757, 075717};
    static constexpr int LETTERS[] = {025755, 065656, 034443, 065556, 074647, 074644, 034553, 055755, 072227,
                                      011156, 055655, 044447, 057755, 065555, 025552, 065644, 025573, 065655,
                                      034216, 072222, 055557, 055552, 055775, 055255, 055222, 071247};
    if (letter >= '0' && letter <= '9') return DIGITS[letter - '0'];
    if (letter >= 'A' && letter <= 'Z') return LETTERS[letter - 'A'];
    return letter == '_' ? 00007 : letter == '-' ? 00700 : 0;
}

std::string BigEndian(std::uint32_t number) {
    std::string bytes;
    for (int shift = 24; shift >= 0; shift -= 8)
        bytes += static_cast<char>(number >> shift);
    return bytes;
}

std::string Chunk(const std::string& name, const std::string& data) {
    const std::string body = name + data;
    const auto sum = crc32(0, reinterpret_cast<const Bytef*>(body.data()), static_cast<uInt>(body.size()));
    return BigEndian(static_cast<std::uint32_t>(data.size())) + body + BigEndian(static_cast<std::uint32_t>(sum));
}

}  // namespace

Colour Colour::Shade(double brightness) const {
    const auto shade = [&](std::uint8_t part) {
        return static_cast<std::uint8_t>(brightness <= 1 ? part * brightness : part + (255 - part) * (brightness - 1));
    };
    return {shade(red), shade(green), shade(blue)};
}

Picture::Picture(int pictureWidth, int pictureHeight, Colour background)
    : width(pictureWidth),
      height(pictureHeight),
      pixels(static_cast<std::size_t>(pictureWidth) * static_cast<std::size_t>(pictureHeight), background) {}

void Picture::Dot(int x, int y, Colour colour) {
    if (x < 0 || y < 0 || x >= width || y >= height) return;
    pixels[static_cast<std::size_t>(y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(x)] = colour;
}

void Picture::Rectangle(int left, int top, int rectangleWidth, int rectangleHeight, Colour colour) {
    for (int y = top; y < top + rectangleHeight; ++y) {
        for (int x = left; x < left + rectangleWidth; ++x)
            Dot(x, y, colour);
    }
}

template <class Inside>
void Picture::Shape(double centreX, double centreY, double radius, Colour colour, Inside inside) {
    for (int y = static_cast<int>(centreY - radius); y <= centreY + radius; ++y) {
        for (int x = static_cast<int>(centreX - radius); x <= centreX + radius; ++x) {
            if (inside(std::abs(x + 0.5 - centreX), std::abs(y + 0.5 - centreY))) Dot(x, y, colour);
        }
    }
}

void Picture::Disc(double centreX, double centreY, double radius, Colour colour) {
    Shape(centreX, centreY, radius, colour, [&](double x, double y) { return x * x + y * y <= radius * radius; });
}

void Picture::Diamond(double centreX, double centreY, double radius, Colour colour) {
    Shape(centreX, centreY, radius, colour, [&](double x, double y) { return x + y <= radius; });
}

void Picture::Text(int left, int top, std::string_view text, int dot, Colour colour) {
    for (const char letter : text) {
        const int glyph = Glyph(letter);
        for (int place = 0; place < 15; ++place) {
            if (!(glyph >> (14 - place) & 1)) continue;
            Rectangle(left + place % 3 * dot, top + place / 3 * dot, dot, dot, colour);
        }
        left += 4 * dot;
    }
}

std::string Picture::ToPng() const {
    std::string rows;
    for (int y = 0; y < height; ++y) {
        rows += '\0';  // the row is not filtered
        for (int x = 0; x < width; ++x) {
            const Colour& pixel =
                pixels[static_cast<std::size_t>(y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(x)];
            rows += {static_cast<char>(pixel.red), static_cast<char>(pixel.green), static_cast<char>(pixel.blue)};
        }
    }
    uLongf size = compressBound(static_cast<uLong>(rows.size()));
    std::string packed(size, '\0');
    if (compress(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(rows.data()),
                 static_cast<uLong>(rows.size())) != Z_OK) {
        throw std::runtime_error("the picture cannot be packed");
    }
    packed.resize(size);

    const std::string eightBitColours{8, 2, 0, 0, 0};
    return "\x89PNG\r\n\x1A\n" +
           Chunk("IHDR", BigEndian(static_cast<std::uint32_t>(width)) + BigEndian(static_cast<std::uint32_t>(height)) +
                             eightBitColours) +
           Chunk("IDAT", packed) + Chunk("IEND", "");
}

}  // namespace zandrel
