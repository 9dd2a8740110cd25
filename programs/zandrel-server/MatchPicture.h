#pragma once

#include <string>

namespace zandrel {

class ResourceFolder;
struct SimulatedMatchResult;

/// The map with the way of each player from its first place to its last, as a PNG file.
std::string DrawMatch(const ResourceFolder& resources, const SimulatedMatchResult& result);

}  // namespace zandrel
