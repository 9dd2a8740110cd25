#pragma once

#include <cstddef>
#include <list>
#include <map>
#include <mutex>
#include <semaphore>
#include <string>

namespace zandrel {

/// Lets few requests be answered at a time, however many have come: together they would take cores and memory from the
/// matches. Each machine in the network has one turn, and the next one is for the address that had its last one longest
/// ago, so that whoever asks often keeps nobody waiting.
class Turns {
    struct Address {
        std::size_t mostAnswered = 1;
        std::size_t numAnswered = 0;
        std::size_t lastTurn = 0;
    };

public:
    class Turn {
    public:
        Turn(Turns& all, Address& whose) : turns(all), address(whose) {}
        ~Turn() { turns.End(address); }
        Turn(const Turn&) = delete;
        Turn& operator=(const Turn&) = delete;

    private:
        Turns& turns;
        Address& address;
    };

    /// Waits for it. It lasts as long as what is returned.
    [[nodiscard]] Turn Take(const std::string& address) { return {*this, WaitFor(address)}; }

private:
    struct Waiter {
        Address& address;
        std::binary_semaphore isNext{0};
    };

    Address& WaitFor(const std::string& name);
    void End(Address& address);
    void CallNext();

    std::mutex mutex;  // guards the rest
    std::map<std::string, Address> addresses;
    std::list<Waiter*> waiting;  // the longest first
    std::size_t numAnswered = 0;
    std::size_t numTurns = 0;  // so far
};

}  // namespace zandrel
