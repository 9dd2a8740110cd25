/*
 * Reads a caller's request and writes the answer over one socket, with a limit on each wait: poll
 * does the waiting, while recv and send are told not to block. What recv brings lies in a buffer
 * from which read hands out pieces, charging each against the bytes still allowed. Waits for the
 * request are announced to Callers, which may then cut the line to free its thread.
 */
#include "backend/server/CallerStream.h"

#include <algorithm>
#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>

namespace zandrel {

namespace {

using Moment = std::chrono::steady_clock;

constexpr auto LONGEST_REQUEST = std::chrono::seconds(5);
constexpr auto LONGEST_PAUSE = std::chrono::seconds(5);  // in which a caller takes nothing of its answer
constexpr std::size_t MOST_HEAD_BYTES = 16U << 10U;

// Leaves both results as they were when the system gives no address or one that is not IPv4.
void Describe(int (*ask)(int, sockaddr*, socklen_t*), int line, std::string& ip, int& port) {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    char text[INET_ADDRSTRLEN] = {};
    if (ask(line, reinterpret_cast<sockaddr*>(&address), &size) != 0 || address.sin_family != AF_INET) return;
    inet_ntop(AF_INET, &address.sin_addr, text, sizeof text);
    ip = text;
    port = ntohs(address.sin_port);
}

}  // namespace

std::string AddressOf(int line) {
    std::string address;
    int port = 0;
    Describe(getpeername, line, address, port);
    return address;
}

CallerStream::CallerStream(Callers& allCallers, Callers::Call& ownCall)
    : callers(allCallers),
      call(ownCall),
      line(ownCall.line),
      end(ownCall.since + LONGEST_REQUEST),
      allowed(MOST_HEAD_BYTES) {}

bool CallerStream::WaitFor(short event, Moment::time_point latest) const {
    // Rounded up, so that a last fraction of a millisecond still counts as time left. Once none is
    // left poll must not be asked, as a negative time would make it wait without end.
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(latest - Moment::now()).count();
    pollfd asked{line, event, 0};
    return left > 0 && poll(&asked, 1, static_cast<int>(left)) > 0;
}

bool CallerStream::is_readable() const {
    pollfd asked{line, POLLIN, 0};
    // What has already come is read even past the end, as when the caller had to wait long for a
    // thread.
    if (next < filled || poll(&asked, 1, 0) > 0) return true;
    callers.SetAwaited(call, true);
    const bool isThere = WaitFor(POLLIN, end);
    callers.SetAwaited(call, false);
    return isThere;
}
/// Not for callers who have hung up, though the system would take what is sent to them.
bool CallerStream::is_writable() const {
    pollfd asked{line, POLLRDHUP, 0};
    return poll(&asked, 1, 0) == 0 && WaitFor(POLLOUT, Moment::now() + LONGEST_PAUSE);
}

ssize_t CallerStream::read(char* target, std::size_t size) {
    if (next == filled) {
        const ssize_t come = is_readable() ? recv(line, buffer.data(), buffer.size(), MSG_DONTWAIT) : -1;
        if (come <= 0) return come;
        next = 0;
        filled = static_cast<std::size_t>(come);
    }
    // With 300 bytes in the buffer and 100 allowed, a read of 200 gets 100 and the next one fails.
    const std::size_t taken = std::min({size, filled - next, allowed});
    if (taken == 0) return -1;
    std::copy_n(buffer.data() + next, taken, target);
    next += taken;
    allowed -= taken;
    return static_cast<ssize_t>(taken);
}

ssize_t CallerStream::write(const char* bytes, std::size_t size) {
    return is_writable() ? send(line, bytes, size, MSG_NOSIGNAL | MSG_DONTWAIT) : -1;
}

void CallerStream::get_remote_ip_and_port(std::string& ip, int& port) const {
    Describe(getpeername, line, ip, port);
}
void CallerStream::get_local_ip_and_port(std::string& ip, int& port) const {
    Describe(getsockname, line, ip, port);
}

}  // namespace zandrel
