/*
 * Shares out the right to be answered among waiting threads, at half as many at a time as there
 * are cores, but at least one. WaitFor queues the caller and sleeps on its semaphore; CallNext
 * picks who goes on, both on arrival and when a turn ends. End charges the processor time to the
 * address, which decides its later rank.
 */
#include "backend/server/Turns.h"

#include <algorithm>
#include <cmath>
#include <ctime>
#include <thread>
#include <tuple>

#include "system/net/OwnAddresses.h"

namespace zandrel {

namespace {

constexpr std::size_t MOST_KNOWN = 10'000;

std::size_t MostAtATime() {
    return std::max<std::size_t>(1, std::thread::hardware_concurrency() / 2);
}

}  // namespace

double Turns::SecondsOfThread() {
    timespec used{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &used);
    return static_cast<double>(used.tv_sec) + 1e-9 * static_cast<double>(used.tv_nsec);
}

Turns::Address& Turns::WaitFor(const std::string& name) {
    std::unique_lock lock(mutex);
    // Waiters and turns hold references to these entries, so none goes while anybody waits, nor
    // one that is being answered.
    if (addresses.size() >= MOST_KNOWN && waiting.empty()) {
        std::erase_if(addresses, [](const auto& known) { return known.second.numAnswered == 0; });
    }
    Address& address = addresses[name];
    if (IsThisMachine(name)) address.mostAnswered = MostAtATime();
    Waiter waiter{address, ++numArrivals};
    waiting.push_back(&waiter);
    CallNext();
    lock.unlock();
    waiter.isNext.acquire();
    return address;
}

void Turns::End(Address& address, double secondsUsed) {
    const std::lock_guard alone(mutex);
    address.secondsUsed += secondsUsed;
    ForgetSlowly();
    --address.numAnswered;
    --numAnswered;
    CallNext();
}

void Turns::ForgetSlowly() {
    constexpr auto HALF_LIFE = std::chrono::seconds(10);
    // After 25 seconds this is 2: the time used falls to a quarter, and the 5 seconds left over
    // count towards the next halving.
    const auto times = (std::chrono::steady_clock::now() - lastHalving) / HALF_LIFE;
    if (times == 0) return;
    lastHalving += times * HALF_LIFE;
    for (auto& [name, address] : addresses)
        address.secondsUsed = std::ldexp(address.secondsUsed, -static_cast<int>(times));
}

void Turns::CallNext() {
    static constexpr double LITTLE = 0.1;  // as friends need, who should not wait until all others have had as much
    const auto rank = [](const Waiter* waiter) {
        const Address& address = waiter->address;
        // The smallest goes first. Arrival 3, whose address was last called at 7, ranks as 7,
        // behind arrival 5 of an address not called yet, if both have used little.
        return std::tuple(address.numAnswered >= address.mostAnswered, std::max(address.secondsUsed, LITTLE),
                          std::max(waiter->arrival, address.lastTurn));
    };
    while (numAnswered < MostAtATime()) {
        const auto next = std::ranges::min_element(waiting, {}, rank);
        if (next == waiting.end() || std::get<0>(rank(*next))) return;
        Waiter& waiter = **next;
        waiting.erase(next);
        ++waiter.address.numAnswered;
        waiter.address.lastTurn = numArrivals;
        ++numAnswered;
        // Last, as the waiter lies on the stack of the thread that this wakes.
        waiter.isNext.release();
    }
}

}  // namespace zandrel
