#pragma once

#include <memory>
#include <string>

#include "checks/PlaceTree.h"
#include "schema/Messages.h"

namespace zandrel {

/// The configuration that all source files make together.
struct ConfigurationSource {
    ConfigurationSource();
    ~ConfigurationSource();
    ConfigurationSource(ConfigurationSource&&) noexcept;
    ConfigurationSource& operator=(ConfigurationSource&&) noexcept;

    std::unique_ptr<::Configuration::Configuration> configuration;
    PlaceTree places;
};

/// Joins files in protobuf text form. Catalogue entries know two more words there: `template` gives an entry a name and
/// makes it a pattern instead of an item, `like` starts an entry from such a pattern. A file may say `repeat`: then its
/// events and quests come again and again.
class ConfigurationReader {
public:
    explicit ConfigurationReader(Problems& found);
    ~ConfigurationReader();

    void Read(const std::string& file, const std::string& text);

    /// To be called once, after the last file.
    ConfigurationSource Finish();

private:
    class Sources;

    std::unique_ptr<Sources> sources;
};

}  // namespace zandrel
