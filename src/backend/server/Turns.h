#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <functional>
#include <mutex>
#include <semaphore>
#include <string>
#include <thread>

#include "system/net/OwnAddresses.h"

namespace zandrel {

/// Lets few requests be answered at a time, however many have come: together they would take cores and memory from the
/// matches. Each machine in the network has one turn, so that none is in the way of the others.
class Turns {
public:
    class Turn {
    public:
        Turn(Turns& all, const std::string& address) : turns(all) {
            if (!IsThisMachine(address)) own = std::unique_lock(turns.LineFor(address));
            turns.places.acquire();
        }
        ~Turn() { turns.places.release(); }
        Turn(const Turn&) = delete;
        Turn& operator=(const Turn&) = delete;

    private:
        Turns& turns;
        std::unique_lock<std::mutex> own;
    };

    /// Waits for it. It lasts as long as what is returned.
    [[nodiscard]] Turn Take(const std::string& address) { return {*this, address}; }

private:
    /// Two addresses may have to share one, which does them no harm.
    std::mutex& LineFor(const std::string& address) { return lines[std::hash<std::string>()(address) % lines.size()]; }

    std::array<std::mutex, 256> lines;
    std::counting_semaphore<> places{std::max<std::ptrdiff_t>(1, std::thread::hardware_concurrency() / 2)};
};

}  // namespace zandrel
