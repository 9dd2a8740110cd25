#include "backend/server/Callers.h"

#include <algorithm>
#include <cstdint>
#include <pthread.h>
#include <sys/mman.h>
#include <sys/socket.h>
#include <system_error>
#include <unistd.h>

#include "system/net/OwnAddresses.h"

namespace zandrel {

namespace {

constexpr std::size_t MOST_THREADS = 600;  // each listener to events has one
constexpr std::size_t MOST_CALLS = 50;     // at a time, of one address in the network
constexpr std::size_t MOST_LATER = 150;    // beyond those
constexpr std::size_t MOST_REMEMBERED = 10'000;

/// The HTTP library reads long paths and headers letter by letter, one call within the other. Each thread would keep
/// the megabytes that this takes of its stack.
void GiveBackStack() {
    constexpr std::uintptr_t PAGE = 4096;
    constexpr std::uintptr_t IN_USE = 16 * PAGE;  // by this function and those that it calls, and by most requests
    pthread_attr_t attributes;
    if (pthread_getattr_np(pthread_self(), &attributes) != 0) return;
    void* lowest = nullptr;
    std::size_t size = 0;
    pthread_attr_getstack(&attributes, &lowest, &size);
    pthread_attr_destroy(&attributes);
    const auto here = reinterpret_cast<std::uintptr_t>(__builtin_frame_address(0));
    const auto begin = reinterpret_cast<std::uintptr_t>(lowest);
    madvise(lowest, (here - IN_USE - begin) / PAGE * PAGE, MADV_DONTNEED);
}

}  // namespace

void Callers::Add(int line, const std::string& address) {
    const std::lock_guard alone(mutex);
    if (addresses.size() >= MOST_REMEMBERED) {
        std::erase_if(addresses, [](const auto& known) { return known.second.numCalls == 0; });
    }
    Address& caller = addresses[address];
    if (!IsThisMachine(address) && caller.numCalls >= MOST_CALLS) {
        if (caller.later.size() >= MOST_LATER) {
            close(line);
        } else {
            caller.later.push_back({line, address, caller});
        }
        return;
    }
    ++caller.numCalls;
    waiting.push_back({line, address, caller});
    if (waiting.size() > numIdle && threads.size() < MOST_THREADS) AddThread();
    changed.notify_one();
    MakeRoom();
}

void Callers::SetAwaited(Call& call, bool isAwaited) {
    const std::lock_guard alone(mutex);
    call.isAwaited = isAwaited;
    MakeRoom();
}

void Callers::End() {
    {
        const std::lock_guard alone(mutex);
        isEnding = true;
    }
    changed.notify_all();
    for (std::thread& thread : threads)
        thread.join();
}

void Callers::AddThread() {
    try {
        threads.emplace_back([this] { Work(); });
    } catch (const std::system_error&) {  // the system has no more: the others do it
    }
}

void Callers::Work() {
    std::unique_lock lock(mutex);
    while (true) {
        ++numIdle;
        changed.wait(lock, [this] { return isEnding || !waiting.empty(); });
        --numIdle;
        if (waiting.empty()) return;
        const auto call =
            std::ranges::min_element(waiting, {}, [](const Call& each) { return each.caller.lastAnswered; });
        answered.splice(answered.end(), waiting, call);
        call->caller.lastAnswered = ++numAnswered;
        lock.unlock();
        answerCall(*call);
        GiveBackStack();
        lock.lock();
        Address& caller = call->caller;
        numLeaving -= call->isCutOff ? 1 : 0;
        answered.erase(call);
        if (caller.later.empty()) {
            --caller.numCalls;
        } else {
            waiting.splice(waiting.end(), caller.later, caller.later.begin());
        }
    }
}

/// Each that is cut off leaves a thread to one that waits. The longest come first.
void Callers::MakeRoom() {
    if (threads.size() < MOST_THREADS) return;
    for (Call& call : answered) {
        if (waiting.size() <= numIdle + numLeaving) return;
        if (!call.isAwaited || call.isCutOff) continue;
        shutdown(call.line, SHUT_RD);
        call.isCutOff = true;
        ++numLeaving;
    }
}

}  // namespace zandrel
