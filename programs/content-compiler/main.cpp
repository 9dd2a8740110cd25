/*
 * Reads the sources of the content, reports the rules they break, and then does one of three
 * things: checks them, writes the files for the game, or draws one map. Run first refuses options
 * that do not fit together, then reads everything and prints what it found to stderr before it
 * decides whether to go on. Nothing is written for the game while a rule is broken.
 */
#include <cstdio>
#include <string>

#include "authoring/ContentSources.h"
#include "authoring/MapPicture.h"
#include "checks/Problems.h"
#include "core/CommandLine.h"
#include "core/Files.h"
#include "core/Format.h"
#include "protocol/CastleTemplate.h"
#include "protocol/GameVersion.h"

namespace zandrel {
namespace {

struct Task {
    bool check = false;
    std::string output;
    std::string png;
    std::string map;
    std::string code;
    std::string content;
};

void Draw(const Task& task, const ContentSources& content) {
    const MapSource* map = content.FindMap(task.map);
    if (!map) throw std::runtime_error(Format("There is no map \"{0}\" in {1}/maps", task.map, task.content));
    WriteFile(task.png, DrawMap(map->ToTemplate()).ToPng());
}

void Run(const Task& task) {
    // Each bool counts as 0 or 1, so the sum is the number of tasks asked for. None gives 0 and
    // --check with --output gives 2, and both are refused.
    if (task.check + !task.output.empty() + !task.png.empty() != 1)
        throw Misuse("It takes one of --check, --output and --png");
    if (task.png.empty() != task.map.empty()) throw Misuse("--png and --map go together");
    if (!task.code.empty() && !task.check) throw Misuse("--code goes with --check");

    Problems problems;
    const ContentSources content = ContentSources::Read(task.content, GAME_VERSION, problems);
    // Kept apart from the problems because these are only printed. They do not make the run fail,
    // while texts reported in problems do.
    Problems unused;
    if (!task.code.empty()) content.CheckTextsOf(task.code, problems, unused);
    for (const std::string& line : unused.Lines())
        std::fprintf(stderr, "%s\n", line.c_str());
    for (const std::string& line : problems.Lines())
        std::fprintf(stderr, "%s\n", line.c_str());
    // Must stay ahead of the next line, which would throw before the map is drawn. The problems
    // have been printed by then.
    if (!task.png.empty()) return Draw(task, content);  // a map that breaks a rule is one to look at
    if (!problems.Empty()) throw std::runtime_error(Format("Rules broken: {0}", problems.Lines().size()));
    if (task.check) Print(content.Summary() + "\n");
    if (!task.output.empty()) content.Write(task.output);
}

}  // namespace
}  // namespace zandrel

int main(int count, char** words) {
    zandrel::Task task;
    zandrel::CommandLine line("content-compiler",
                              "Turns the sources of the game's content into the files that it reads.");
    line.Argument("CONTENT", task.content, "folder of the sources");
    line.Flag("--check", task.check, "counts everything, or lists the broken rules");
    line.Text("--code", "FOLDER", task.code, "checks too that the texts are those which the program there asks for");
    line.Text("--output", "FOLDER", task.output, "writes the files that the game reads");
    line.Text("--png", "FILE", task.png, "draws the map that --map names");
    line.Text("--map", "NAME", task.map, "a file of CONTENT/maps, without its ending");
    return line.Run(count, words, [&] { zandrel::Run(task); });
}
