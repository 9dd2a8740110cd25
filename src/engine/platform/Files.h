#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace zandrel {

/// All that a file holds, which may be nothing. Throws when it cannot be read.
std::string ReadFile(const std::filesystem::path& path);

/// The file is there as a whole or as it was before, also after a crash in the middle. Makes the folders on the way, and
/// throws when there is no room.
void WriteFile(const std::filesystem::path& path, std::string_view bytes);

}  // namespace zandrel
