#pragma once

#include <string>

namespace zandrel {

class Problems;

/// Checks the values that one game mode changes: "path = value" in each line, after ";" a comment. The file is called
/// like the mode, in lower case. Whether a path leads to a value, only the game itself knows.
void CheckModeValues(const std::string& file, const std::string& text, Problems& problems);

}  // namespace zandrel
