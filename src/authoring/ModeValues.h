#pragma once

#include <map>
#include <string>

#include "schema/Messages.h"

namespace zandrel {

class Problems;

/// Checks the values that game modes change, by reading them as a match does: "path = value" in each line, after ";" a
/// comment. Each file is called like its mode, in lower case. They are given with their paths.
void CheckModeValues(const ::Configuration::Configuration& configuration,
                     const std::map<std::string, std::string>& files, Problems& problems);

}  // namespace zandrel
