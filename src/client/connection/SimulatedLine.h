#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <vector>

#include "core/Random.h"

namespace zandrel {

/// Between a client and a match on the same machine: packets travel as if that were far away, to find out how a match
/// feels then. Usually all arrive at once.
class SimulatedLine {
public:
    using Receiver = std::function<void(std::span<const std::uint8_t>)>;

    /// One way, in seconds.
    double delay = 0;
    /// As much longer at most; packets may overtake each other.
    double jitter = 0;
    /// The share that never arrives.
    float loss = 0;

    void Send(std::span<const std::uint8_t> packet, double now, const Receiver& receiver);
    /// Hands out what has arrived by now.
    void Deliver(double now);
    void Clear() { travelling.clear(); }

private:
    struct Packet {
        double arrival;
        std::vector<std::uint8_t> bytes;
        Receiver receiver;
    };
    std::vector<Packet> travelling;
    Random chance{1};
};

}  // namespace zandrel
