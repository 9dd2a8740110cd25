/*
 * Answers a match's requests for maps, files and the configuration out of one ResourceFolder,
 * which the host holds itself.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "hosting/ResourceFolder.h"
#include "rules/match/ZandrelServerHostInterface.h"

namespace zandrel {

/// A host whose matches are played on the content of one folder.
class ContentHost : public ZandrelServerHostInterface {
public:
    explicit ContentHost(ResourceFolder content) : resources(std::move(content)) {}

private:
    // The overrides are private, so a match reaches them through the interface.
    std::unique_ptr<CastleTemplate> LoadCastleTemplate(const std::string& name) override {
        return resources.ReadMap(name);
    }
    std::optional<std::string> LoadResourceTextFile(const std::string& path) override { return resources.Read(path); }
    // Bytes take the same way as text, since a std::string can hold zeros as well.
    std::optional<std::string> LoadResourceBytesFile(const std::string& path) override { return resources.Read(path); }
    std::optional<std::string> LoadConfigurationResource() override { return resources.ReadConfiguration(); }

    const ResourceFolder resources;
};

}  // namespace zandrel
