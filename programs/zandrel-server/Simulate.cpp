/*
 * Reads pairs of an option and its value, plays that many matches of bots one after another, and
 * reports on them. ReadArguments turns the words into a Task, whose settings serve every match;
 * only the seed in them changes from one to the next. Each match gives one line of JSON on the
 * standard output, while progress and the final balance table go to the standard error stream, so
 * that the output can be piped into another program. Words that cannot be understood throw before
 * the first match begins.
 */
#include "Simulate.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <unistd.h>

#include "BalanceTable.h"
#include "MatchPicture.h"
#include "core/Format.h"
#include "hosting/ResourceFolder.h"
#include "hosting/SimulatedMatch.h"
#include "schema/Names.h"
#include "simulation/configuration/DefenseStage.h"
#include "simulation/rules/SharedGameManager.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

namespace {

struct Task {
    SimulatedMatchSettings settings;
    int numMatches = 1;
    std::string picture;
};

// Accepts only text that is a number as a whole: from_chars stops at the first foreign character,
// so "12x" leaves `end` short of the text's end and is refused, as are "", "+5" and a number too
// large for int. Both limits are themselves allowed.
int ParseNumber(const std::string& option, const std::string& text, int lowest, int highest) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size() || number < lowest || number > highest) {
        throw std::invalid_argument(
            Format("{0} takes a whole number from {1} to {2}, not \"{3}\"", option, lowest, highest, text));
    }
    return number;
}

// Read in both directions, by ParseMode and by ModeName, so that a mode added here can be both
// chosen and printed.
constexpr std::pair<const char*, NetworkRoomMode> MODES[]{{"ROYALE_MODE", NetworkRoomMode::ROYALE_MODE},
                                                          {"ROYALE_TRAINING", NetworkRoomMode::ROYALE_TRAINING},
                                                          {"HOLD_THE_GOLD", NetworkRoomMode::HOLD_THE_GOLD},
                                                          {"GOLD_TRAINING", NetworkRoomMode::GOLD_TRAINING},
                                                          {"DEFENSE", NetworkRoomMode::DEFENSE},
                                                          {"TUTORIAL", NetworkRoomMode::TUTORIAL},
                                                          {"RVB", NetworkRoomMode::RVB},
                                                          {"WAR", NetworkRoomMode::WAR}};

// Gathers the names that it passes while it searches, so that the error can list all modes.
NetworkRoomMode ParseMode(const std::string& name) {
    std::string known;
    for (const auto& [text, mode] : MODES) {
        if (name == text) return mode;
        known += std::string(" ") + text;
    }
    throw std::invalid_argument(Format("there is no mode \"{0}\"; the modes are{1}", name, known));
}

// Gives an empty string for a mode that is not in MODES.
std::string ModeName(NetworkRoomMode wanted) {
    for (const auto& [text, mode] : MODES) {
        if (mode == wanted) return text;
    }
    return {};
}

std::string ParseStage(const std::string& name) {
    std::string known;
    for (const DefenseStage& stage : BuiltInDefenseStages()) {
        if (name == stage.id) return name;
        known += " " + stage.id;
    }
    throw std::invalid_argument(Format("there is no stage \"{0}\"; the stages are{1}", name, known));
}

LogLevel ParseLogLevel(const std::string& name) {
    if (name == "warn") return LogLevel::WARN;
    if (name == "error") return LogLevel::ERROR;
    throw std::invalid_argument(Format("--log takes warn or error, not \"{0}\"", name));
}

Task ReadArguments(const std::vector<std::string>& arguments) {
    Task task;
    bool hasStage = false;
    // Options and values alternate, hence the steps of two; an odd number of words leaves the last
    // option without a value. When an option is repeated, its last value counts.
    for (std::size_t place = 0; place < arguments.size(); place += 2) {
        const std::string& option = arguments[place];
        if (place + 1 == arguments.size()) throw std::invalid_argument(Format("{0} lacks its value", option));
        const std::string& value = arguments[place + 1];
        if (option == "--mode") {
            task.settings.mode = ParseMode(value);
        } else if (option == "--players") {
            task.settings.numPlayers = ParseNumber(option, value, 2, 50);
        } else if (option == "--team-size") {
            task.settings.teamSize = ParseNumber(option, value, 1, 40);
        } else if (option == "--stage") {
            task.settings.stage = ParseStage(value);
            hasStage = true;
        } else if (option == "--seed") {
            task.settings.seed = static_cast<std::uint64_t>(ParseNumber(option, value, 0, 999'999));
        } else if (option == "--matches") {
            task.numMatches = ParseNumber(option, value, 1, 100'000);
        } else if (option == "--log") {
            task.settings.logLevel = ParseLogLevel(value);
        } else if (option == "--picture") {
            task.picture = value;
        } else {
            throw std::invalid_argument(Format("there is no option \"{0}\"", option));
        }
    }
    // Checked only after the loop, because --mode may come after --stage.
    if (hasStage && task.settings.mode != NetworkRoomMode::DEFENSE) {
        throw std::invalid_argument("only --mode DEFENSE has a --stage");
    }
    return task;
}

// The value below which about the given share of the others lie, without sorting everything. The
// index is rounded down: of 100 values, 0.99 gives 0.99 * 99 = 98.01 and so index 98, and 1 gives
// index 99, the largest. Of four values, 0.5 gives index 1, the lower of the middle two. An empty
// list gives 0. nth_element reorders `values`, so their order in time is lost.
template <class Number>
Number At(std::vector<Number>& values, double share) {
    if (values.empty()) return 0;
    const auto place = values.begin() + static_cast<std::ptrdiff_t>(share * static_cast<double>(values.size() - 1));
    std::nth_element(values.begin(), place, values.end());
    return *place;
}

/// Of this process, now.
long ResidentKilobytes() {
    long total = 0;
    long resident = 0;
    std::ifstream("/proc/self/statm") >> total >> resident;  // in pages
    // With pages of 4096 bytes, 2560 pages are 10240 kilobytes. If the file cannot be read,
    // `resident` is still 0, and so is the result.
    return resident * sysconf(_SC_PAGESIZE) / 1024;
}

// Not const in `result`, because At reorders its measurements. The ordered kind of JSON keeps the
// fields in the order written here.
nlohmann::ordered_json Summarise(const SimulatedMatchSettings& settings, SimulatedMatchResult& result) {
    return {{"mode", ModeName(settings.mode)},
            {"map", result.mapName},
            {"seed", settings.seed},
            {"players", result.players.size()},
            {"winner", result.winner},
            {"endedByClock", result.endedByClock},
            {"matchSeconds", result.matchSeconds},
            {"wallSeconds", result.wallSeconds},
            {"fixedSteps", result.stepMicroseconds.size()},
            {"stepMicroseconds",
             {{"median", At(result.stepMicroseconds, 0.5)},
              {"p99", At(result.stepMicroseconds, 0.99)},
              {"largest", At(result.stepMicroseconds, 1)}}},
            {"updates", result.updateBytes.size()},
            {"updateBytes", {{"median", At(result.updateBytes, 0.5)}, {"largest", At(result.updateBytes, 1)}}},
            {"residentKilobytes", ResidentKilobytes()},
            {"warnings", result.numWarnings},
            {"errors", result.numErrors},
            {"checksum", Format("{0:08x}", result.checksum)}};
}

}  // namespace

int Simulate(const std::vector<std::string>& arguments) {
    Task task = ReadArguments(arguments);
    const ResourceFolder resources(ResourceFolder::BesideProgram());
    const bool isTerminal = isatty(STDERR_FILENO) != 0;
    BalanceTable balance;
    for (int number = 1; number <= task.numMatches; ++number) {
        SimulatedMatch match(resources, task.settings);
        SimulatedMatchResult result = match.Run([&](double seconds, const ZandrelManager& running) {
            // Progress is for somebody who watches; a redirected error stream gets none of it. The
            // \r returns to the start of the line, so that each report overwrites the last.
            if (!isTerminal) return;
            std::fprintf(stderr, "\rmatch %d of %d  %5.0f s  %-20s %2d alive ", number, task.numMatches, seconds,
                         NameOf(running.sharedGameManager->currentGameState).c_str(),
                         running.GetCountOfAliveHumanAndAIPlayers());
        });
        // Erases the progress line before anything else is printed.
        if (isTerminal) std::fputs("\r\033[K", stderr);
        if (!task.picture.empty()) {
            // Opening the file empties it, so that after several matches it shows the last one.
            std::ofstream file(task.picture, std::ios::binary);
            file << DrawMatch(resources, result);
            // Writing is buffered, and a full disk may show only at the flush, which also reports
            // failures of the line above.
            if (!file.flush()) throw std::runtime_error("cannot write " + task.picture);
        }
        balance.Add(result);
        // Comes after the picture and the balance table, since Summarise changes the order of the
        // measurements in `result`.
        std::puts(Summarise(task.settings, result).dump().c_str());
        // Raised only after the summary, which prints the seed that was played: from seed 7, three
        // matches have 7, 8 and 9.
        ++task.settings.seed;
    }
    if (task.numMatches > 1) std::fputs(balance.ToString().c_str(), stderr);
    return 0;
}

}  // namespace zandrel
