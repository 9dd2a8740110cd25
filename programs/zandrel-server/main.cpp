/*
 * Registers the simulation's options first, then hands the command line the work as a callback.
 */
#include "Simulation.h"
#include "core/CommandLine.h"

int main(int count, char** words) {
    zandrel::Simulation simulation;
    zandrel::CommandLine line("zandrel-server simulate", "Plays matches of bots and prints one line of JSON for each.");
    simulation.AddOptions(line);
    return line.Run(count, words, [&] { simulation.Run(); });
}
