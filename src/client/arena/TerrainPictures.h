#pragma once

#include <string>
#include <string_view>

#include "client/arena/TerrainSkin.h"
#include "engine/draw/SpriteIndex.h"

namespace zandrel {

/// How folders and pictures are called that belong to a skin.
constexpr std::string_view NameOf(TerrainSkin skin) {
    constexpr std::string_view NAMES[] = {"default", "lava", "snow", "desert", "waiting-area"};
    return NAMES[static_cast<std::size_t>(skin)];
}

/// The ground's pictures lie in one folder for each skin.
inline std::string TerrainPicture(TerrainSkin skin, std::string_view name) {
    return "terrain/" + std::string(NameOf(skin)) + "/" + std::string(name);
}

/// A picture of something that grows or stands there, in the colours of the land where there are any.
inline SpritePtr FindInLand(SpriteIndex& sprites, const std::string& picture, TerrainSkin land) {
    const std::string inItsLand = picture + "-" + std::string(NameOf(land));
    return sprites.Find(sprites.Has(inItsLand) ? inItsLand : picture);
}

}  // namespace zandrel
