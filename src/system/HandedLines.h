#pragma once

#include <filesystem>
#include <functional>
#include <string>

#include "system/TypedLines.h"

namespace zandrel {

/// What another program of the same player hands over, such as a link to open, through a named pipe.
class HandedLines {
public:
    /// Each is delivered as typed lines are. Where no pipe can be made, none come.
    HandedLines(Arrivals& arrivals, std::function<void(const std::string&)> take, const std::filesystem::path& pipe);

    /// False when nobody listens there, or whoever does stands still.
    static bool HandOver(const std::filesystem::path& pipe, const std::string& line);

private:
    struct File {
        explicit File(const std::filesystem::path& pipe);
        ~File();
        File(const File&) = delete;
        File& operator=(const File&) = delete;

        int number;
    };

    const File file;
    TypedLines lines;
};

}  // namespace zandrel
