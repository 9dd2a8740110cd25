/*
 * Makes a picture of a whole file; what it does not set keeps its default, such as 64 pixels to a
 * unit.
 */
#include "engine/draw/Sprite.h"

#include "engine/draw/PngFile.h"

namespace zandrel {

std::shared_ptr<const Sprite> Sprite::Read(const ContentFile& file) {
    const auto texture = ReadTexture(file.Bytes());
    Sprite sprite;
    sprite.name = file.name;
    sprite.texture = texture;
    sprite.pixels = {static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
    return std::make_shared<const Sprite>(std::move(sprite));
}

}  // namespace zandrel
