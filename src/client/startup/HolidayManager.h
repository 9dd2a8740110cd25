#pragma once

#include <optional>
#include <string_view>

#include "client/arena/TerrainSkin.h"

namespace zandrel {

/// How a feast looks. It goes on for the whole run, also when the backend no longer speaks of it.
struct HolidayManager {
    bool itsHalloween = false;
    bool itsChristmas = false;
    std::optional<TerrainSkin> terrainSkin;  // of the arenas

    /// By its name; empty for none.
    void SetHoliday(std::string_view holiday) {
        itsHalloween |= holiday == "halloween";
        itsChristmas |= holiday == "christmas";
        if (holiday == "halloween") terrainSkin = TerrainSkin::LAVA;
        if (holiday == "christmas") terrainSkin = TerrainSkin::SNOW;
    }
};

}  // namespace zandrel
