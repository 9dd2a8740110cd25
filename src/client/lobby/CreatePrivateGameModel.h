#pragma once

#include <map>
#include <optional>
#include <string>

#include "client/metagame/ModeInformation.h"
#include "schema/Types.h"

namespace zandrel {

/// What somebody has chosen for a private game that they are about to create.
struct CreatePrivateGameModel {
    /// None: what the lobby has chosen.
    std::optional<ModeInformation> modeInformation;
    /// By mode; an empty name stands for any map, and so does none.
    std::map<NetworkGameMode, std::string> mapFilenames;

    std::string GetMapFilename(NetworkGameMode mode) const {
        const auto map = mapFilenames.find(mode);
        return map == mapFilenames.end() ? std::string() : map->second;
    }
};

}  // namespace zandrel
