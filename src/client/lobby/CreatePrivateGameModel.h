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
    /// By mode; an empty name stands for any map.
    std::map<NetworkGameMode, std::string> mapFilenames;

    /// None where nothing was chosen, which is played on any map, too.
    std::optional<std::string> GetMapFilename(NetworkGameMode mode) const {
        const auto map = mapFilenames.find(mode);
        return map == mapFilenames.end() ? std::nullopt : std::optional(map->second);
    }
};

}  // namespace zandrel
