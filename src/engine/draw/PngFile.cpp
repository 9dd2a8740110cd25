/*
 * Turns pixels into PNG files and PNG or JPEG bytes into pixels, with SDL surfaces in between.
 * Pixels here carry colours multiplied by their opacity and surfaces carry plain ones, so both
 * ways convert row by row. A foreign picture is first judged by its head alone; a function handed
 * to the texture unpacks it.
 */
#include "engine/draw/PngFile.h"

#include <SDL_image.h>
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <string>

#include "core/Files.h"
#include "engine/draw/PictureHead.h"
#include "engine/draw/PixelMemory.h"

namespace zandrel {
namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// SDL's surfaces hold plain colours.
Pigment Divided(Pigment pixel) {
    // The first would divide by zero, the second changes nothing.
    if (pixel.a == 0 || pixel.a == 255) return pixel;
    const auto divide = [&](std::uint8_t value) {
        // A red of 64 at an opacity of 128 gives 128. A glowing pixel has more colour than
        // opacity, such as 200 at 100, and stops at 255 instead of wrapping round.
        return static_cast<std::uint8_t>(std::min((value * 255 + pixel.a / 2) / pixel.a, 255));
    };
    pixel.r = divide(pixel.r);
    pixel.g = divide(pixel.g);
    pixel.b = divide(pixel.b);
    return pixel;
}

Pigment Multiplied(Pigment pixel) {
    if (pixel.a == 255) return pixel;
    const auto multiply = [&](std::uint8_t value) { return static_cast<std::uint8_t>((value * pixel.a + 127) / 255); };
    pixel.r = multiply(pixel.r);
    pixel.g = multiply(pixel.g);
    pixel.b = multiply(pixel.b);
    return pixel;
}

// Steps in bytes, since SDL may pad the rows of a surface.
Pigment* RowOf(const Surface& surface, int row) {
    return reinterpret_cast<Pigment*>(static_cast<std::uint8_t*>(surface->pixels) +
                                      std::ptrdiff_t{row} * surface->pitch);
}

// Copies nothing: the bytes must outlive the stream.
SDL_RWops* Open(std::string_view bytes) {
    return SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
}

PicturePixels PixelsOf(Surface surface) {
    // The rows are read as `Pigment` below, which needs this byte order. A failed load skips this
    // and ends at the same check as a failed conversion.
    if (surface && surface->format->format != SDL_PIXELFORMAT_RGBA32)
        surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
    if (!surface) throw std::runtime_error(std::string("This is no picture: ") + SDL_GetError());
    const auto width = static_cast<std::size_t>(surface->w);
    PicturePixels picture{surface->w, surface->h, MakePixels(width, static_cast<std::size_t>(surface->h))};
    auto target = picture.pixels.begin();
    for (int row = 0; row < surface->h; ++row) {
        const Pigment* first = RowOf(surface, row);
        target = std::transform(first, first + surface->w, target, Multiplied);
    }
    return picture;
}

}  // namespace

void WritePng(const std::filesystem::path& file, int width, int height, std::span<const Pigment> pixels) {
    const Surface surface(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32),
                          &SDL_FreeSurface);
    if (!surface) throw std::runtime_error(SDL_GetError());
    for (int row = 0; row < height; ++row) {
        const auto source = pixels.subspan(static_cast<std::size_t>(row) * static_cast<std::size_t>(width),
                                           static_cast<std::size_t>(width));
        std::transform(source.begin(), source.end(), RowOf(surface, row), Divided);
    }
    char* bytes = nullptr;
    std::size_t size = 0;
    // The bytes and their size are final only once the stream is closed, which saving does along
    // the way. So they are taken over after that, but before the throw, so that they are freed on
    // failure too.
    std::FILE* memory = open_memstream(&bytes, &size);
    const bool isPacked = memory && IMG_SavePNG_RW(surface.get(), SDL_RWFromFP(memory, SDL_TRUE), 1) == 0;
    const std::unique_ptr<char, decltype(&std::free)> owned(bytes, &std::free);
    if (!isPacked) throw std::runtime_error(std::string("This picture cannot be packed: ") + SDL_GetError());
    WriteFile(file, {bytes, size});
}

PicturePixels ReadPicture(std::string_view bytes) {
    return PixelsOf({IMG_Load_RW(Open(bytes), 1), &SDL_FreeSurface});
}

std::shared_ptr<Texture> ReadTexture(std::string_view bytes, Texture::Options options) {
    const PicturePixels picture = ReadPicture(bytes);
    auto texture = Texture::Make(picture.width, picture.height, options);
    texture->Write({0, 0, picture.width, picture.height}, picture.pixels);
    return texture;
}

std::shared_ptr<const Texture> MakeForeignTexture(std::string_view bytes) {
    constexpr int LARGEST = 1024;
    const PictureHead head = PictureHead::Read(bytes);
    const auto fits = [](int size) { return size >= 1 && size <= LARGEST; };
    // A head that was not recognised has sizes of 0 and fails here too, before anything is
    // unpacked.
    if (!fits(head.width) || !fits(head.height)) return nullptr;
    // Holds a copy of the head, since `bytes` may be gone by the time this runs.
    return Texture::MakeStored(head.width, head.height, {.isLate = true}, [head] {
        try {
            PicturePixels read = PixelsOf({IMG_LoadTyped_RW(Open(head.bytes), 1, head.type), &SDL_FreeSurface});
            // The head has settled the size of the texture, so pixels of another size would not
            // fit it.
            if (read.width == head.width && read.height == head.height) return std::move(read.pixels);
        } catch (const std::exception&) {  // it stays empty
        }
        return MakePixels(static_cast<std::size_t>(head.width), static_cast<std::size_t>(head.height));
    });
}

}  // namespace zandrel
