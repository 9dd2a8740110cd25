#pragma once

#include <string>

namespace zandrel {

class ResourceFolder;

/// Why nobody can play by this configuration, which may come from anywhere; empty for one that keeps what the game
/// needs. The maps are those in the folder.
std::string FindFaultOfRules(const std::string& bytes, const ResourceFolder& resources);

/// The fault of what is no configuration at all.
inline constexpr const char* NO_CONFIGURATION = "that is no configuration";

}  // namespace zandrel
