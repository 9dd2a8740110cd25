#pragma once

#include <string>

namespace zandrel {

class CommandLine;

/// Plays matches of bots and prints how they went.
class Simulation {
public:
    void AddOptions(CommandLine& line);
    void Run() const;

private:
    std::string mode = "ROYALE_MODE";
    std::string stage;
    int numPlayers = 10;
    int teamSize = 1;
    bool allCharacters = false;
    bool hasNewcomer = false;
    bool noUpdates = false;
    int numMatches = 1;
    int seed = 1;
    std::string speed = "max";
    std::string picture;
    std::string logLevel = "off";
};

}  // namespace zandrel
