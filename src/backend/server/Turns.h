#pragma once

#include <chrono>
#include <cstddef>
#include <cstdint>
#include <list>
#include <map>
#include <mutex>
#include <semaphore>
#include <string>

namespace zandrel {

/// Lets few requests be answered at a time, however many have come: together they would take cores and memory from the
/// matches. Each machine in the network has one turn, and the next one is for the address that has used the processor
/// least of late, so that nobody is kept waiting by who asks often, nor by who asks for much. Those who have used
/// little are called as they come, one request of each at a time.
class Turns {
    struct Address {
        std::size_t mostAnswered = 1;
        std::size_t numAnswered = 0;
        double secondsUsed = 0;      // halved every now and then
        std::uint64_t lastTurn = 0;  // as arrivals are counted
    };

public:
    class Turn {
    public:
        Turn(Turns& all, Address& whose) : turns(all), address(whose) {}
        ~Turn() { turns.End(address, SecondsOfThread() - start); }
        Turn(const Turn&) = delete;
        Turn& operator=(const Turn&) = delete;

    private:
        Turns& turns;
        Address& address;
        const double start = SecondsOfThread();
    };

    /// Waits for it. It lasts as long as what is returned, which stays on its thread.
    [[nodiscard]] Turn Take(const std::string& address) { return {*this, WaitFor(address)}; }

private:
    struct Waiter {
        Address& address;
        std::uint64_t arrival;
        std::binary_semaphore isNext{0};
    };

    /// Of the processor. To wait for a lock costs nothing.
    static double SecondsOfThread();

    Address& WaitFor(const std::string& name);
    void End(Address& address, double secondsUsed);
    void CallNext();
    void ForgetSlowly();

    std::mutex mutex;  // guards the rest
    std::map<std::string, Address> addresses;
    std::list<Waiter*> waiting;  // the longest first
    std::size_t numAnswered = 0;
    std::uint64_t numArrivals = 0;
    std::chrono::steady_clock::time_point lastHalving = std::chrono::steady_clock::now();
};

}  // namespace zandrel
