#include "engine/draw/ShelfPacker.h"

namespace zandrel {

std::optional<Texture::Box> ShelfPacker::Place(int boxWidth, int boxHeight) {
    if (boxWidth > width) return std::nullopt;
    Shelf* best = nullptr;
    for (Shelf& shelf : shelves) {
        const bool fits = shelf.height >= boxHeight && shelf.used + boxWidth <= width;
        if (fits && (!best || shelf.height < best->height)) best = &shelf;
    }
    // A shelf that is much too high is kept for others while there is room for a new one.
    const bool hasRoom = boxHeight <= height - filled;
    if (!best || (best->height > 2 * boxHeight && hasRoom)) {
        if (!hasRoom) return std::nullopt;
        best = &shelves.emplace_back(Shelf{filled, boxHeight, 0});
        filled += boxHeight;
    }
    const Texture::Box box{best->used, best->top, boxWidth, boxHeight};
    best->used += boxWidth;
    return box;
}

}  // namespace zandrel
