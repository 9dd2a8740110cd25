/*
 * Lays the pictures of one family out on a single sheet, 1600 pixels wide and as high as they
 * need. They are read into cells, Arrange gives each its place and returns the height of the
 * sheet, and only then can the pixels be allocated and Draw blend the cells over them. Until
 * Arrange has run, the cells all stand at 0, 0.
 */
#include "ContactSheet.h"

#include <algorithm>
#include <stdexcept>

#include "core/Files.h"
#include "engine/draw/PngFile.h"

namespace zandrel {
namespace {

constexpr int WIDTH = 1600;
constexpr int GAP = 16;
constexpr Pigment MEADOW(Color::Hex(0x7FBF4F));

struct Cell {
    PicturePixels picture;
    int x;
    int y;
};

/// In lines from left to right, each as high as its highest picture. Gives the height of all.
int Arrange(std::vector<Cell>& cells) {
    int x = GAP;
    int y = GAP;
    int height = 0;
    for (Cell& cell : cells) {
        // Of three pictures 700 wide, two stand at x 16 and 732; the third would need 1448 + 700 +
        // 16 = 2164 pixels, so it begins a new line. The first of a line never wraps, or one wider
        // than the sheet would leave an empty line above it; Draw cuts it at the right edge.
        if (x > GAP && x + cell.picture.width + GAP > WIDTH) {
            x = GAP;
            y += height + GAP;
            height = 0;
        }
        cell.x = x;
        cell.y = y;
        x += cell.picture.width + GAP;
        height = std::max(height, cell.picture.height);
    }
    return y + height + GAP;
}

// Takes colours as already multiplied by their alpha, so only the back is scaled: 100 with alpha
// 128 over 200 gives 100 + 200 * 127 / 255 = 199.
Pigment Over(const Pigment& front, const Pigment& back) {
    const auto mix = [&](std::uint8_t own, std::uint8_t behind) {
        return static_cast<std::uint8_t>(std::min(255, own + behind * (255 - front.a) / 255));
    };
    Pigment mixed;
    mixed.r = mix(front.r, back.r);
    mixed.g = mix(front.g, back.g);
    mixed.b = mix(front.b, back.b);
    mixed.a = 255;
    return mixed;
}

void Draw(const Cell& cell, std::vector<Pigment>& pixels) {
    for (int y = 0; y < cell.picture.height; ++y) {
        for (int x = 0; x < std::min(cell.picture.width, WIDTH - cell.x); ++x) {
            Pigment& pixel = pixels[static_cast<std::size_t>((cell.y + y) * WIDTH + cell.x + x)];
            pixel = Over(cell.picture.pixels[static_cast<std::size_t>(y * cell.picture.width + x)], pixel);
        }
    }
}

}  // namespace

void WriteContactSheet(const std::vector<SvgFile>& files, const std::filesystem::path& pictures,
                       const std::string& family, const std::filesystem::path& sheet) {
    std::vector<Cell> cells;
    for (const SvgFile& file : files) {
        if (!file.source.name.starts_with(family) || file.isPartOfFigure) continue;
        cells.push_back({ReadPicture(ReadFile(PictureOf(file, pictures))), 0, 0});
    }
    if (cells.empty()) throw std::runtime_error("There is no picture whose name begins with " + family);
    const int height = Arrange(cells);
    std::vector<Pigment> pixels(static_cast<std::size_t>(WIDTH) * static_cast<std::size_t>(height), MEADOW);
    for (const Cell& cell : cells)
        Draw(cell, pixels);
    WritePng(sheet, WIDTH, height, pixels);
}

}  // namespace zandrel
