#pragma once

#include <chrono>
#include <cstdint>
#include <unordered_map>
#include <vector>

namespace zandrel {

/// For a UDP socket over which nobody sends much: machines in the network that flood it are shut out for some seconds.
/// The system itself throws away what they send, so that it takes no place in the buffer in which others wait.
class FloodFilter {
public:
    explicit FloodFilter(int udpSocket) : socket(udpSocket) {}

    /// Counts a datagram that was read. False when its sender has sent too many. The address is in network order.
    bool Admits(std::uint32_t address);
    /// Call it before reading.
    void Update();

private:
    using Moment = std::chrono::steady_clock::time_point;
    struct Flooder {
        std::uint32_t address;
        Moment end;
    };

    void TellSystem() const;

    const int socket;
    std::unordered_map<std::uint32_t, int> counts;  // in this second, by sender
    Moment nextSecond;
    std::vector<Flooder> flooders;
};

}  // namespace zandrel
