#pragma once

#include <filesystem>

#include "Configuration.pb.h"

#include "TemporaryFolder.h"
#include "backend/Request.h"
#include "core/Files.h"

namespace zandrel {

/// The game's own content with everything to win switched on: seasons, the medal road, and accounts that begin small.
struct SeasonContent {
    SeasonContent() {
        const std::filesystem::path built = std::filesystem::path(BUILD_FOLDER) / "data/Resources";
        std::filesystem::create_directories(folder / "Backend");
        std::filesystem::create_directories(folder / "GameData");
        Json rules = Json::parse(ReadFile(built / "Backend/rules.json"));
        rules["newAccount"]["ownsEverything"] = false;
        WriteFile(folder / "Backend/rules.json", rules.dump());

        ::Configuration::Configuration configuration;
        configuration.ParseFromString(ReadFile(built / "GameData/Configuration.bytes"));
        for (const char* flag : {"ENABLE_BATTLE_PASS", "ENABLE_MEDAL_ROAD"})
            (*configuration.mutable_flagdatas())[flag].set_mode(::EnableMode::ALWAYS);
        WriteFile(folder / "GameData/Configuration.bytes", configuration.SerializeAsString());
    }

    TemporaryFolder temporary;
    const std::filesystem::path folder = temporary.Path();
};

}  // namespace zandrel
