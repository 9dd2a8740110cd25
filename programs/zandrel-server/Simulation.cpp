/*
 * Offers the settings of a simulation as options of a command line and then plays the matches that
 * they describe. AddOptions has to come first, since Run works from the members that those options
 * stand for. Run checks what depends on two options together, loads the content, and takes each
 * match through the same path: play, draw if wanted, add to the balance table, print as JSON. The
 * JSON goes through Print, and progress and balance go to the standard error stream.
 */
#include "Simulation.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <map>
#include <nlohmann/json.hpp>
#include <thread>
#include <unistd.h>

#include "BalanceTable.h"
#include "MatchPicture.h"
#include "core/CommandLine.h"
#include "core/Files.h"
#include "core/Format.h"
#include "core/Names.h"
#include "hosting/ResourceFolder.h"
#include "hosting/SimulatedMatch.h"
#include "protocol/NetworkRoomMode.h"
#include "rules/configuration/DefenseStage.h"
#include "rules/match/RoomModes.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"
#include "simulation/runtime/ZandrelManager.h"
#include "system/MemoryUse.h"

namespace zandrel {

namespace {

// Picks a value by its rank, rounding the index down: of 10 values, 0.5 gives 0.5 * 9 = 4.5 and so
// index 4. It changes the order of the list but not its length, so that it can be asked again with
// another share. An empty list gives 0.
template <class Number>
Number At(std::vector<Number>& values, double share) {
    if (values.empty()) return 0;
    const auto place = values.begin() + static_cast<std::ptrdiff_t>(share * static_cast<double>(values.size() - 1));
    std::nth_element(values.begin(), place, values.end());
    return *place;
}

/// Readable for people, and exact enough for every use.
double Rounded(double number) {
    // Keeps three decimals: 12.34567 becomes 12346 / 1000 = 12.346.
    return std::round(number * 1000) / 1000;
}

/// The characters from the first place to the last.
std::vector<std::string> RankingOf(const SimulatedMatchResult& result) {
    // A multimap, because players can share a rank, and a map would drop all but one of them.
    // Those of equal rank stay in the order of result.players.
    std::multimap<int, std::string> places;
    for (const auto& [id, player] : result.players)
        places.emplace(player.rank, NameOf(player.character));
    std::vector<std::string> names;
    for (const auto& [place, name] : places)
        names.push_back(name);
    return names;
}

// Takes `result` as changeable because At reorders its measurements; sizes and all other fields
// stay as they were.
nlohmann::ordered_json Summarise(const std::string& mode, std::uint64_t seed, SimulatedMatchResult& result) {
    return {{"mode", mode},
            {"map", result.mapName},
            {"seed", seed},
            {"players", result.players.size()},
            {"winner", result.winner},
            {"ranking", RankingOf(result)},
            {"endedByClock", result.endedByClock},
            {"wavesSurvived", result.wavesSurvived},
            {"aliveAtFirstShrink", Rounded(result.aliveAtFirstShrink)},
            {"matchSeconds", Rounded(result.matchSeconds)},
            {"wallSeconds", Rounded(result.wallSeconds)},
            {"fixedSteps", result.stepMicroseconds.size()},
            {"stepMicroseconds",
             {{"median", Rounded(At(result.stepMicroseconds, 0.5))},
              {"p99", Rounded(At(result.stepMicroseconds, 0.99))},
              {"largest", Rounded(At(result.stepMicroseconds, 1))}}},
            {"updates", result.updateBytes.size()},
            {"updateBytes", {{"median", At(result.updateBytes, 0.5)}, {"largest", At(result.updateBytes, 1)}}},
            {"residentKilobytes", ResidentKilobytes()},
            {"warnings", result.numWarnings},
            {"errors", result.numErrors},
            {"checksum", Format("{0:08x}", result.checksum)}};
}

}  // namespace

void Simulation::AddOptions(CommandLine& line) {
    std::vector<std::string> modes;
    for (const RoomMode& known : ROOM_MODES) {
        // Modes without a game mode cannot be played here, and so are not offered.
        if (known.gameMode != NetworkGameMode::UNINITIALIZED) modes.emplace_back(NameOf(known.mode));
    }
    std::vector<std::string> stages;
    for (const DefenseStage& known : BuiltInDefenseStages())
        stages.push_back(known.id);
    line.Choice("--mode", "MODE", mode, modes, "what is played");
    line.Choice("--stage", "STAGE", stage, stages, "what is defended in DEFENSE");
    // The lower limit is 1 only for the sake of DEFENSE; Run refuses a single player in every
    // other mode.
    line.Number("--players", numPlayers, 1, 50,
                "how many bots play; in DEFENSE always four, of whom so many count as people");
    line.Number("--team-size", teamSize, 1, 40, "how many of them are a team");
    line.Flag("--all-characters", allCharacters, "bots also play the characters that are too hard for them");
    line.Flag("--newcomer", hasNewcomer, "somebody plays for the first time, among the bots of such a match");
    line.Flag("--no-updates", noUpdates, "writes nothing for players, which is faster");
    line.Number("--matches", numMatches, 1, 100'000, "how many matches are played");
    line.Number("--seed", seed, 0, 999'999, "same number, same match; further matches count on from it");
    line.Choice("--speed", "SPEED", speed, {"max", "real"}, "as fast as the machine can, or as players would live it");
    line.Text("--picture", "FILE.png", picture,
              "draws the ways of all players on the map; of several matches, the last");
    line.Choice("--log", "LEVEL", logLevel, {"warn", "error", "off"},
                "what the match says on the standard error stream");
}

void Simulation::Run() const {
    // These two rules join several options, so they can be checked only once all of them are
    // known.
    if (!stage.empty() && mode != "DEFENSE") throw Misuse("Only --mode DEFENSE has a --stage");
    if (numPlayers < 2 && mode != "DEFENSE") throw Misuse("Nobody plays alone but in --mode DEFENSE");
    SimulatedMatchSettings settings;
    // Relies on `mode` being a name that FromName knows, as the choices made with NameOf in
    // AddOptions are.
    settings.mode = FromName<NetworkRoomMode>(mode).value();
    if (!stage.empty()) settings.stage = stage;
    settings.numPlayers = numPlayers;
    settings.teamSize = teamSize;
    settings.allCharacters = allCharacters;
    settings.hasNewcomer = hasNewcomer;
    settings.writeUpdates = !noUpdates;
    // Whatever is neither "warn" nor "error" turns the log off.
    settings.logLevel = logLevel == "warn" ? LogLevel::WARN : logLevel == "error" ? LogLevel::ERROR : LogLevel::OFF;

    const std::filesystem::path folder = ResourceFolder::BesideProgram();
    const ResourceFolder resources(folder);
    // Asked once before the first match, so that missing content ends the run with a message that
    // names the folder.
    if (!resources.ReadConfiguration())
        throw std::runtime_error(Format("The game's content is missing: the build puts it into {0}", folder.string()));
    const bool isTerminal = isatty(STDERR_FILENO) != 0;
    BalanceTable balance;
    for (int number = 0; number < numMatches; ++number) {
        // Each match can be repeated alone by its own seed: --seed 5 --matches 3 plays 5, 6 and 7.
        // The largest sum, 999999 + 99999, still fits an int.
        settings.seed = static_cast<std::uint64_t>(seed + number);
        SimulatedMatch match(resources, settings);
        // Taken after the match is set up, so that the setup does not count as playing time.
        const auto start = std::chrono::steady_clock::now();
        SimulatedMatchResult result = match.Run([&](double seconds, const ZandrelManager& running) {
            // Waits for a moment counted from the start, not for a length of time, so that the
            // time spent on computing is not added on top: at 2.5 seconds of the match it waits
            // until `start` + 2.5 seconds, and not at all if that has passed. It stands before the
            // terminal check because the pace must hold without a terminal too.
            if (speed == "real") std::this_thread::sleep_until(start + std::chrono::duration<double>(seconds));
            if (!isTerminal) return;
            std::fprintf(stderr, "\rmatch %d of %d  %5.0f s  %-20s %2d alive ", number + 1, numMatches, seconds,
                         NameOf(running.sharedGameManager->currentGameState).c_str(),
                         running.GetCountOfAliveHumanAndAIPlayers());
        });
        if (isTerminal) std::fputs("\r\033[K", stderr);
        if (!picture.empty()) {
            // The map is known by name only from the result, so it is read after the match.
            const auto map = resources.ReadMap(result.mapName);
            if (!map) throw std::runtime_error("The match never began, so that there is nothing to draw");
            WriteFile(picture, DrawMatch(*map, result));
        }
        balance.Add(result);
        // Last in the round, because Summarise reorders the measurements, and what needs them in
        // order of time has to come before it.
        Print(Summarise(mode, settings.seed, result).dump() + "\n");
    }
    if (numMatches > 1) std::fputs(balance.ToString().c_str(), stderr);
    if (!picture.empty())
        std::fprintf(stderr, "%s shows the %s.\n", picture.c_str(), numMatches > 1 ? "last match" : "match");
}

}  // namespace zandrel
