#pragma once

#include <string>
#include <string_view>

#include "client/arena/TerrainSkin.h"

namespace zandrel {

/// The ground's pictures lie in one folder for each skin.
inline std::string TerrainPicture(TerrainSkin skin, std::string_view name) {
    constexpr std::string_view FOLDERS[] = {"default", "lava", "snow", "desert", "waiting-area"};
    return "terrain/" + std::string(FOLDERS[static_cast<std::size_t>(skin)]) + "/" + std::string(name);
}

}  // namespace zandrel
