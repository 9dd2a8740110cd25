#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace zandrel {

/// All that a file holds, which may be nothing. Throws what names the file and the reason when it cannot be read.
std::string ReadFile(const std::filesystem::path& path);

/// The file is there as a whole or as it was before, also after a crash in the middle. A file that holds these bytes
/// already stays untouched, so that nothing that is built from it is built again. Makes the folders on the way, and
/// throws what names the file and the reason when it cannot be written.
void WriteFile(const std::filesystem::path& path, std::string_view bytes);

/// All files below the folder that end so, in the order of their paths.
std::vector<std::filesystem::path> FilesBelow(const std::filesystem::path& folder, std::string_view extension);

}  // namespace zandrel
