/*
 * Reads a file on a thread of its own, cuts the bytes into lines and queues one step for each in
 * the Arrivals. The callback runs inside that step, not in the reading loop. The thread ends at
 * end of file, on a read error or when a stop is requested.
 */
#include "system/TypedLines.h"

#include <array>
#include <cerrno>
#include <poll.h>
#include <unistd.h>

#include "core/Arrivals.h"

namespace zandrel {

namespace {

constexpr std::size_t LONGEST_LINE = 1 << 16;

/// False when nothing will follow.
bool Read(int file, std::string& text) {
    constexpr int PATIENCE = 100;  // ms, until somebody looks whether this shall end
    pollfd waiting{file, POLLIN, 0};
    // A timeout counts as success, so the loop gets to check for a stop even when nothing arrives.
    if (poll(&waiting, 1, PATIENCE) <= 0) return true;
    std::array<char, 4096> part;
    const ssize_t length = read(file, part.data(), part.size());
    if (length > 0) text.append(part.data(), static_cast<std::size_t>(length));
    return length > 0 || (length < 0 && errno == EINTR);
}

}  // namespace

TypedLines::TypedLines(Arrivals& arrivals, std::function<void(const std::string&)> take, int file)
    : thread([steps = arrivals.Steps(), take = std::move(take), file](const std::stop_token& end) {
          std::string text;
          while (!end.stop_requested() && Read(file, text)) {
              // From "ab\ncd" this queues "ab" and keeps "cd" until its line break comes.
              for (std::size_t length; (length = text.find('\n')) != std::string::npos; text.erase(0, length + 1))
                  steps->Add([take, line = text.substr(0, length)] { take(line); });
              if (text.size() > LONGEST_LINE) text.clear();
          }
      }) {}

}  // namespace zandrel
