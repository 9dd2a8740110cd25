#include "system/HandedLines.h"

#include <array>
#include <chrono>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/ioctl.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>
#include <utility>

namespace zandrel {

namespace {

bool IsTakenSoon(int pipe) {
    constexpr int PATIENCE = 200;  // times 10 ms
    int numBytesLeft = 1;
    for (int attempt = 0; attempt < PATIENCE && numBytesLeft > 0; ++attempt) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        if (ioctl(pipe, FIONREAD, &numBytesLeft) != 0) return false;
    }
    return numBytesLeft == 0;
}

/// False when it was taken after all.
bool TakeBack(const std::filesystem::path& pipe) {
    const int source = open(pipe.c_str(), O_RDONLY | O_NONBLOCK | O_CLOEXEC);
    std::array<char, 4096> part;
    bool isBack = false;
    while (source >= 0 && read(source, part.data(), part.size()) > 0)
        isBack = true;
    if (source >= 0) close(source);
    return isBack;
}

}  // namespace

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
    flock(target, LOCK_EX);  // ends with the file: nobody takes back the line of somebody else
    const std::string bytes = line + '\n';
    const bool isWritten = write(target, bytes.data(), bytes.size()) == static_cast<ssize_t>(bytes.size());
    // A program that stands still would take it whenever it wakes.
    const bool isTaken = isWritten && (IsTakenSoon(target) || !TakeBack(pipe));
    close(target);
    return isTaken;
}

}  // namespace zandrel
