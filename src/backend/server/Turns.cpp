#include "backend/server/Turns.h"

#include <algorithm>
#include <thread>

#include "system/net/OwnAddresses.h"

namespace zandrel {

namespace {

constexpr std::size_t MOST_KNOWN = 10'000;

std::size_t MostAtATime() {
    return std::max<std::size_t>(1, std::thread::hardware_concurrency() / 2);
}

}  // namespace

Turns::Address& Turns::WaitFor(const std::string& name) {
    std::unique_lock lock(mutex);
    if (addresses.size() >= MOST_KNOWN && waiting.empty()) {
        std::erase_if(addresses, [](const auto& known) { return known.second.numAnswered == 0; });
    }
    Address& address = addresses[name];
    if (IsThisMachine(name)) address.mostAnswered = MostAtATime();
    Waiter waiter{address};
    waiting.push_back(&waiter);
    CallNext();
    lock.unlock();
    waiter.isNext.acquire();
    return address;
}

void Turns::End(Address& address) {
    const std::lock_guard alone(mutex);
    --address.numAnswered;
    --numAnswered;
    CallNext();
}

void Turns::CallNext() {
    const auto rank = [](const Waiter* waiter) {
        const Address& address = waiter->address;
        return std::pair(address.numAnswered >= address.mostAnswered, address.lastTurn);
    };
    while (numAnswered < MostAtATime()) {
        const auto next = std::ranges::min_element(waiting, {}, rank);
        if (next == waiting.end() || rank(*next).first) return;
        Waiter& waiter = **next;
        waiting.erase(next);
        ++waiter.address.numAnswered;
        waiter.address.lastTurn = ++numTurns;
        ++numAnswered;
        waiter.isNext.release();
    }
}

}  // namespace zandrel
