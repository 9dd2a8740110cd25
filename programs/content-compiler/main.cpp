#include <cstdio>
#include <exception>
#include <optional>
#include <string>
#include <vector>

#include "authoring/ContentSources.h"
#include "authoring/MapPicture.h"
#include "authoring/Problems.h"
#include "authoring/SourceText.h"

namespace {

constexpr int SUCCESS = 0;
constexpr int BROKEN = 1;
constexpr int MISUSED = 2;

constexpr const char* USAGE =
    "Usage: content-compiler --check CONTENT                  count everything, or list the broken rules\n"
    "       content-compiler --output FOLDER CONTENT          write the files that the game reads\n"
    "       content-compiler --png FILE --map NAME CONTENT    draw a map\n";

struct Task {
    bool check = false;
    std::string output;
    std::string png;
    std::string map;
    std::string content;
};

std::optional<Task> ReadArguments(const std::vector<std::string>& arguments) {
    Task task;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string& word = arguments[i];
        std::string* value = word == "--output" ? &task.output
                             : word == "--png"  ? &task.png
                             : word == "--map"  ? &task.map
                                                : nullptr;
        if (word == "--check") {
            task.check = true;
        } else if (value) {
            if (++i == arguments.size()) return std::nullopt;
            *value = arguments[i];
        } else if (word.starts_with("-") || !task.content.empty()) {
            return std::nullopt;
        } else {
            task.content = word;
        }
    }
    const int tasks = task.check + !task.output.empty() + !task.png.empty();
    if (task.content.empty() || tasks != 1 || task.png.empty() != task.map.empty()) return std::nullopt;
    return task;
}

int Draw(const Task& task, const zandrel::ContentSources& content) {
    const zandrel::MapSource* map = content.FindMap(task.map);
    if (!map) {
        std::fprintf(stderr, "there is no map %s\n", task.map.c_str());
        return BROKEN;
    }
    zandrel::WriteFile(task.png, zandrel::DrawMap(*map).ToPng());
    return SUCCESS;
}

int Run(const Task& task) {
    zandrel::Problems problems;
    const zandrel::ContentSources content = zandrel::ContentSources::Read(task.content, GAME_VERSION, problems);
    for (const std::string& line : problems.Lines())
        std::fprintf(stderr, "%s\n", line.c_str());
    if (!task.png.empty()) return Draw(task, content);  // a map that breaks a rule is one to look at
    if (!problems.Empty()) return BROKEN;
    if (task.check) std::printf("%s\n", content.Summary().c_str());
    if (!task.output.empty()) content.Write(task.output);
    return SUCCESS;
}

}  // namespace

int main(int count, char** words) {
    const auto task = ReadArguments({words + 1, words + count});
    if (!task) {
        std::fputs(USAGE, stderr);
        return MISUSED;
    }
    try {
        return Run(*task);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return BROKEN;
    }
}
