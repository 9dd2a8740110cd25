#include <algorithm>
#include <cstdio>
#include <exception>
#include <string>
#include <vector>

#include "Simulate.h"

namespace {

constexpr const char* USAGE =
    "Usage: zandrel-server simulate [--mode ROYALE_MODE] [--players 10] [--team-size 1] [--seed 1] [--matches 1]\n"
    "                               [--stage easy] [--picture FILE.png] [--log warn|error]\n"
    "\n"
    "Plays matches of bots as fast as the machine can and ends with one line of JSON for each.\n"
    "\n"
    "Modes: ROYALE_MODE ROYALE_TRAINING HOLD_THE_GOLD GOLD_TRAINING DEFENSE TUTORIAL RVB WAR\n"
    "Stages of DEFENSE: trivial easy valley three extreme\n";

}  // namespace

int main(int argc, char** argv) {
    const std::vector<std::string> arguments(argv + 1, argv + argc);
    if (std::find(arguments.begin(), arguments.end(), "--help") != arguments.end()) {
        std::fputs(USAGE, stdout);
        return 0;
    }
    if (arguments.empty() || arguments.front() != "simulate") {
        std::fputs(USAGE, stderr);
        return 2;
    }
    try {
        return zandrel::Simulate({arguments.begin() + 1, arguments.end()});
    } catch (const std::invalid_argument& error) {
        std::fprintf(stderr, "%s\n\n%s", error.what(), USAGE);
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "zandrel-server: %s\n", error.what());
        return 1;
    }
}
