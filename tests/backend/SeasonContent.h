/*
 * Builds a temporary resource folder from two files of the built content: the rules are copied as
 * they are, the configuration is parsed, changed and written back. Tests pass `folder` on as their
 * content.
 */
#pragma once

#include <filesystem>

#include "Configuration.pb.h"

#include "TemporaryFolder.h"
#include "core/Files.h"

namespace zandrel {

/// The game's own content with everything to win switched on, also adverts.
struct SeasonContent {
    SeasonContent() {
        const std::filesystem::path built = std::filesystem::path(BUILD_FOLDER) / "data/Resources";
        std::filesystem::create_directories(folder / "Backend");
        std::filesystem::create_directories(folder / "GameData");
        WriteFile(folder / "Backend/rules.json", ReadFile(built / "Backend/rules.json"));

        ::Configuration::Configuration configuration;
        configuration.ParseFromString(ReadFile(built / "GameData/Configuration.bytes"));
        configuration.mutable_globaldata()->mutable_rewardedadvalues()->set_rewardedadvisibility(::GlobalData::ON);
        WriteFile(folder / "GameData/Configuration.bytes", configuration.SerializeAsString());
    }

    TemporaryFolder temporary;
    // Must follow `temporary`, whose path it takes; both are ready before the constructor's body
    // writes files.
    const std::filesystem::path folder = temporary.Path();
};

}  // namespace zandrel
