#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Configuration.pb.h"

#include "RecordingLogger.h"
#include "core/Clock.h"
#include "protocol/CastleTemplate.h"

namespace zandrel {

/// What a match, or one side of it, gets from outside: the time, its files, and a place for its messages. All of it is
/// in memory and for the test to change.
class Surroundings {
public:
    explicit Surroundings(const ::Configuration::Configuration& configuration)
        : configurationBytes(configuration.SerializeAsString()) {}

    /// An open field of grass with a fence of trees; a test can put others in before the match begins.
    static CastleTemplate Field(int width = 41, int height = 41);
    /// One thing on a map.
    static SimpleObjectState MapEntry(int x, int y, ObjectType type);
    /// The maps of `SmallConfiguration` get chests, and places for these areas, which chance chooses and turns.
    void LeaveMapsToChance(const std::vector<std::string>& areas);

    mutable RecordingLogger log;
    ManualClock clock;
    std::string configurationBytes;
    std::map<std::string, CastleTemplate> maps;
    std::map<std::string, std::string> textFiles;

protected:
    ~Surroundings() = default;

    /// The open field for every name that the test has given no map.
    std::unique_ptr<CastleTemplate> MapNamed(const std::string& name) const;
    std::optional<std::string> TextFileAt(const std::string& path) const;
};

}  // namespace zandrel
