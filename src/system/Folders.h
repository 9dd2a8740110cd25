#pragma once

#include <filesystem>

namespace zandrel {

// Where the game keeps its files, by the conventions of the desktop. The first two are made when they are missing and
// belong to the player alone.

/// What must last: settings, records.
std::filesystem::path DataFolder();
/// What can be fetched again and may be emptied at any time.
std::filesystem::path CacheFolder();
/// The folder of the running program, next to which its content lies.
std::filesystem::path ProgramFolder();

}  // namespace zandrel
