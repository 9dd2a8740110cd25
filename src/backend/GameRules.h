#pragma once

#include <cstdint>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "backend/Request.h"
#include "protocol/RoomProperties.h"
#include "schema/Types.h"

namespace zandrel {

class ConfigurationManager;
class ResourceFolder;

/// What the backend goes by: its own numbers, and what the game's configuration says. Never changes.
class GameRules {
public:
    /// Throws when the content is not built.
    explicit GameRules(const ResourceFolder& resources);
    ~GameRules();

    /// content/backend/rules.json
    const Json& Numbers() const { return numbers; }
    const std::string& ConfigurationBytes() const { return configurationBytes; }
    const ConfigurationManager& Configuration() const { return *configuration; }
    int ConfigurationVersion() const;
    std::uint32_t ConfigurationHash() const;
    int RequiredGameVersion() const;
    /// Refused for a client that has loaded another configuration: it may mean another price.
    void CheckVersion(const Json& request) const;

    const std::vector<MetaID>& Guardians() const { return guardians; }
    const std::vector<MetaID>& Abilities() const { return abilities; }
    const std::vector<MetaID>& Currencies() const { return currencies; }
    /// Those that can be had, besides 0, which everybody has.
    std::vector<int> SkinsOf(MetaID guardian) const;

    /// By the name that the schema declares; throws for any other.
    static MetaID ItemNamed(const std::string& name);
    /// What it gives is never found elsewhere.
    bool IsOnMedalRoad(MetaID item) const { return itemsOfMedalRoad.contains(item); }

    /// Whether the lobby offers this mode, team size and stage.
    bool IsOffered(const RoomProperties& room) const;
    int LargestTeam() const { return largestTeam; }
    bool IsMapOf(NetworkRoomMode mode, const std::string& filename) const;
    std::vector<std::string> DefenseStages() const;

private:
    Json numbers;
    std::string configurationBytes;
    std::unique_ptr<const ConfigurationManager> configuration;
    std::vector<MetaID> guardians;
    std::vector<MetaID> abilities;
    std::vector<MetaID> currencies;
    std::set<MetaID> itemsOfMedalRoad;
    int largestTeam = 1;
};

}  // namespace zandrel
