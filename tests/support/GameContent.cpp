/*
 * Reads files whole from the resources folder below the build folder, and parses the game's
 * configuration from one of them.
 */
#include "GameContent.h"

#include <fstream>
#include <iterator>
#include <stdexcept>

namespace zandrel {

std::optional<std::string> ReadContent(const std::string& path) {
    std::ifstream file(BUILD_FOLDER "/data/Resources/" + path, std::ios::binary);
    if (!file) return std::nullopt;
    // Stream buffer iterators skip no whitespace, so the bytes of a serialized message arrive
    // unchanged.
    return std::string(std::istreambuf_iterator<char>(file), {});
}

::Configuration::Configuration GameConfiguration() {
    ::Configuration::Configuration configuration;
    if (!configuration.ParseFromString(ReadContent("GameData/Configuration.bytes").value_or(""))) {
        throw std::runtime_error("the content is not built");
    }
    return configuration;
}

}  // namespace zandrel
