#pragma once

#include <string>

namespace zandrel {

struct CastleTemplate;
struct SimulatedMatchResult;

/// The map with the way of each player from its first place to its last, as a PNG file.
std::string DrawMatch(const CastleTemplate& map, const SimulatedMatchResult& result);

}  // namespace zandrel
