#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "SvgFile.h"

namespace zandrel {

/// Puts the drawn pictures of a family side by side into a PNG file, all at the size in which the game shows them, so
/// that one sees which of them falls behind. A family is the beginning of their names, such as "icons/abilities".
void WriteContactSheet(const std::vector<SvgFile>& files, const std::filesystem::path& pictures,
                       const std::string& family, const std::filesystem::path& sheet);

}  // namespace zandrel
