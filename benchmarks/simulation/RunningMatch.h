#pragma once

#include "hosting/ResourceFolder.h"
#include "hosting/SimulatedMatch.h"

namespace zandrel {

/// A match of fifty on a map of 121 × 101 cells, in full swing. It stands still while something of it is measured.
class RunningMatch {
public:
    /// Made once, since the way there takes a while.
    static RunningMatch& Get();

    SimulatedMatch host;
    ZandrelManager& match;

private:
    explicit RunningMatch(const ResourceFolder& resources);
};

}  // namespace zandrel
