#pragma once

#include <string>

namespace zandrel {

struct PlayThroughOptions {
    int times = 0;
    std::string backend;  // elsewhere; empty: one that lasts as long as the run
    bool isSeen = true;   // in a window
    bool playsToTheEnd = false;
    int secondsOfWandering = 0;
};

/// Lets the game play itself as fast as this machine can, with a player's profile that is thrown away. Prints what it
/// has cost after each match. Throws when a check failed or the game has logged a warning.
void PlayThrough(const PlayThroughOptions& options);

}  // namespace zandrel
