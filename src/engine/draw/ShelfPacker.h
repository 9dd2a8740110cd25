#pragma once

#include <optional>
#include <vector>

#include "engine/draw/Texture.h"

namespace zandrel {

/// Finds room for pictures on a page, on shelves one above the other. High ones first wastes least; one at a time works
/// as well, as for the glyphs of a text.
class ShelfPacker {
public:
    ShelfPacker(int pageWidth, int pageHeight) : width(pageWidth), height(pageHeight) {}

    /// None when the page is full.
    std::optional<Texture::Box> Place(int boxWidth, int boxHeight);

private:
    struct Shelf {
        int top;
        int height;
        int used;  // from the left
    };

    int width;
    int height;
    int filled = 0;  // from the top
    std::vector<Shelf> shelves;
};

}  // namespace zandrel
