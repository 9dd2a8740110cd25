#pragma once

#include <filesystem>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "engine/draw/Texture.h"

namespace zandrel {

/// Pixels row by row from the top, colours multiplied by their opacity.
void WritePng(const std::filesystem::path& file, int width, int height, std::span<const Pigment> pixels);

struct PicturePixels {
    int width = 0;
    int height = 0;
    std::vector<Pigment> pixels;
};

/// The picture in these bytes, a PNG or JPEG. Throws when they are none.
PicturePixels ReadPicture(std::string_view bytes);
/// The same as a texture.
std::shared_ptr<Texture> ReadTexture(std::string_view bytes, Texture::Options options = {});
/// One that somebody else has sent, which is read while it is shown already. None for what says of itself that it is
/// anything but a PNG or JPEG of at most 1024 × 1024; what cannot be read after all stays empty.
std::shared_ptr<const Texture> MakeForeignTexture(std::string_view bytes);

}  // namespace zandrel
