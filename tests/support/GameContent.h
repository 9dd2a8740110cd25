#pragma once

#include <optional>
#include <string>

#include "Configuration.pb.h"

namespace zandrel {

/// A file of the built game, by its path below the resources.
std::optional<std::string> ReadContent(const std::string& path);
/// What the game is played with; throws when the content is not built.
::Configuration::Configuration GameConfiguration();

}  // namespace zandrel
