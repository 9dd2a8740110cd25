#pragma once

#include <array>
#include <chrono>
#include <cstddef>
#include <httplib.h>
#include <string>

#include "backend/server/Callers.h"

namespace zandrel {

/// In numbers; empty for a line that is gone.
std::string AddressOf(int line);

/// One caller's connection, as the HTTP library reads and writes it. The request has five seconds and a limited number
/// of bytes in all, however it is cut into pieces. An answer may take as long as the caller goes on taking it.
class CallerStream final : public httplib::Stream {
public:
    CallerStream(Callers& allCallers, Callers::Call& ownCall);

    /// From now on the body is read, which may be longer than what stands above it.
    void ExpectBody(std::size_t mostBytes) { allowed = mostBytes; }

    bool is_readable() const override;
    bool is_writable() const override;
    ssize_t read(char* target, std::size_t size) override;
    ssize_t write(const char* bytes, std::size_t size) override;
    void get_remote_ip_and_port(std::string& ip, int& port) const override;
    void get_local_ip_and_port(std::string& ip, int& port) const override;
    int socket() const override { return line; }

private:
    bool WaitFor(short event, std::chrono::steady_clock::time_point end) const;

    Callers& callers;
    Callers::Call& call;
    const int line;
    const std::chrono::steady_clock::time_point end;  // of the request
    std::size_t allowed;                              // bytes that may still be read
    std::array<char, 4096> buffer;
    std::size_t next = 0;
    std::size_t filled = 0;
};

}  // namespace zandrel
