#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "protocol/CastleTemplate.h"

namespace zandrel {

/// The compiled content that matches read: maps, texts and the configuration. Paths never lead out of the folder.
class ResourceFolder {
public:
    explicit ResourceFolder(std::filesystem::path folderPath) : folder(std::move(folderPath)) {}

    /// The folder that the build puts beside the programs.
    static std::filesystem::path BesideProgram();

    /// None for a file that does not exist.
    std::optional<std::string> Read(std::string_view path) const;
    std::optional<std::string> ReadConfiguration() const { return Read("GameData/Configuration.bytes"); }
    /// Throws for a file that is no map.
    std::unique_ptr<CastleTemplate> ReadMap(const std::string& name) const;

private:
    std::filesystem::path folder;
};

}  // namespace zandrel
