/*
 * Holds pixels in one of three ways: kept here and writable, read on demand by a function, or
 * drawn into by a camera. The three makers share one constructor, which checks sizes and options.
 * `Write` gathers what was changed into a single box, which the renderer fetches with
 * `TakeChange`.
 */
#include "engine/draw/Texture.h"

#include <algorithm>
#include <bit>
#include <stdexcept>
#include <utility>

#include "engine/draw/PixelMemory.h"

namespace zandrel {

Texture::Texture(int ownWidth, int ownHeight, Options ownOptions)
    : width(ownWidth), height(ownHeight), options(ownOptions) {
    constexpr int LARGEST = 16384;
    if (width < 1 || height < 1 || width > LARGEST || height > LARGEST) {
        throw std::invalid_argument("Texture: a size from 1 to 16384 pixels is needed");
    }
    const auto isPower = [](int size) { return std::has_single_bit(static_cast<unsigned>(size)); };
    if ((options.repeats || options.mipmaps) && !(isPower(width) && isPower(height))) {
        throw std::invalid_argument("Texture: to repeat or to have mipmaps, its sizes must be powers of two");
    }
}

std::shared_ptr<Texture> Texture::Make(int width, int height, Options options) {
    std::shared_ptr<Texture> texture(new Texture(width, height, options));
    texture->pixels = MakePixels(static_cast<std::size_t>(width), static_cast<std::size_t>(height));
    // Marked as changed as a whole, so that the renderer takes over every pixel the first time.
    texture->change = Box{0, 0, width, height};
    return texture;
}

std::shared_ptr<Texture> Texture::MakeStored(int width, int height, Options options,
                                             std::function<std::vector<Pigment>()> read) {
    std::shared_ptr<Texture> texture(new Texture(width, height, options));
    texture->read = std::move(read);
    texture->change = Box{0, 0, width, height};
    return texture;
}

std::shared_ptr<Texture> Texture::MakeTarget(int width, int height) {
    std::shared_ptr<Texture> texture(new Texture(width, height, {}));
    // No change is noted, since there are no pixels here to take over.
    texture->target = true;
    return texture;
}

std::vector<Pigment> Texture::ReadStored() const {
    // Only for stored textures: an empty `std::function` throws when called. Each call reads anew,
    // and nothing is kept.
    std::vector<Pigment> stored = read();
    if (stored.size() != static_cast<std::size_t>(width) * static_cast<std::size_t>(height)) {
        throw std::runtime_error("Texture: the stored picture has another size");
    }
    return stored;
}

void Texture::Write(const Box& box, std::span<const Pigment> source) {
    // Everything is checked before the first pixel is copied, so a refused write changes nothing.
    // Stored textures and targets hold no pixels here and are refused, too. Subtracting on the
    // right side keeps a huge box from overflowing the sum.
    if (pixels.empty() || box.left < 0 || box.top < 0 || box.width < 1 || box.height < 1 ||
        box.width > width - box.left || box.height > height - box.top ||
        source.size() != static_cast<std::size_t>(box.width) * static_cast<std::size_t>(box.height)) {
        throw std::invalid_argument("Texture: these pixels do not fit");
    }
    for (int row = 0; row < box.height; ++row) {
        std::copy_n(source.begin() + static_cast<std::ptrdiff_t>(row) * box.width, box.width,
                    pixels.begin() + static_cast<std::ptrdiff_t>(box.top + row) * width + box.left);
    }
    if (!change) {
        change = box;
        return;
    }
    // The far edges are needed before left and top move. A waiting change from 2 to 5 and a new
    // one from 6 to 8 become one from 2 to 8, with the untouched column between them.
    const int right = std::max(change->left + change->width, box.left + box.width);
    const int bottom = std::max(change->top + change->height, box.top + box.height);
    change->left = std::min(change->left, box.left);
    change->top = std::min(change->top, box.top);
    change->width = right - change->left;
    change->height = bottom - change->top;
}

Rectangle Texture::PartOf(const Box& box) const {
    const auto wide = static_cast<float>(width);
    const auto high = static_cast<float>(height);
    // Boxes count from the top, texture coordinates from the bottom: in a height of 128, a box at
    // top 32 and 32 high starts at (128 - 32 - 32) / 128 = 0.5.
    return {static_cast<float>(box.left) / wide, static_cast<float>(height - box.top - box.height) / high,
            static_cast<float>(box.width) / wide, static_cast<float>(box.height) / high};
}

std::optional<Texture::Box> Texture::TakeChange() const {
    // Asking also clears it, so only one caller gets each change.
    return std::exchange(change, std::nullopt);
}

}  // namespace zandrel
