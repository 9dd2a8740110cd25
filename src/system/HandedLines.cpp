#include "system/HandedLines.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

namespace zandrel {

// Open for both directions: it would otherwise end with whoever writes first.
HandedLines::File::File(const std::filesystem::path& pipe) {
    mkfifo(pipe.c_str(), S_IRUSR | S_IWUSR);  // it may be there from the last time
    number = std::filesystem::is_fifo(pipe) ? open(pipe.c_str(), O_RDWR | O_CLOEXEC) : -1;
}

HandedLines::File::~File() {
    if (number >= 0) close(number);
}

HandedLines::HandedLines(Arrivals& arrivals, std::function<void(const std::string&)> take,
                         const std::filesystem::path& pipe)
    : file(pipe), lines(arrivals, std::move(take), file.number) {}

bool HandedLines::HandOver(const std::filesystem::path& pipe, const std::string& line) {
    if (!std::filesystem::is_fifo(pipe)) return false;
    const int target = open(pipe.c_str(), O_WRONLY | O_NONBLOCK | O_CLOEXEC);  // fails without a reader
    if (target < 0) return false;
    const std::string bytes = line + '\n';
    const bool isDone = write(target, bytes.data(), bytes.size()) == static_cast<ssize_t>(bytes.size());
    close(target);
    return isDone;
}

}  // namespace zandrel
