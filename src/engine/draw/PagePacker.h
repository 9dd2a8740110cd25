#pragma once

#include <optional>
#include <vector>

#include "engine/draw/Texture.h"

namespace zandrel {

/// Finds room for pictures on a page and hardly wastes any, when large ones come first. Slower than a `ShelfPacker`,
/// for pages that are made when the game is built.
class PagePacker {
public:
    PagePacker(int width, int height) : rooms{{0, 0, width, height}} {}

    /// None when no room is left that is large enough.
    std::optional<Texture::Box> Place(int width, int height);

private:
    void Occupy(const Texture::Box& taken);

    std::vector<Texture::Box> rooms;  // all largest free rectangles; they overlap
};

}  // namespace zandrel
