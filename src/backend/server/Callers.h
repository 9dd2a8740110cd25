#pragma once

#include <chrono>
#include <condition_variable>
#include <cstddef>
#include <functional>
#include <list>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace zandrel {

/// Gives each caller a thread, however many call: the next one is for the address that was given one longest ago. When
/// none is left, whoever has kept the backend waiting longest for a request is cut off.
class Callers {
    struct Address;

public:
    struct Call {
        int line;
        std::string address;
        Address& caller;
        std::chrono::steady_clock::time_point since = std::chrono::steady_clock::now();
        bool isAwaited = false;  // its thread does nothing but wait for the request
        bool isCutOff = false;
    };

    /// `answer` closes the line.
    explicit Callers(std::function<void(Call&)> answer) : answerCall(std::move(answer)) {}

    /// Hangs up when one address in the network calls too often at a time. A few more than can be answered wait: many
    /// friends may be behind it, who all come home when their match is over.
    void Add(int line, const std::string& address);
    /// Around each wait for a request.
    void SetAwaited(Call& call, bool isAwaited);
    /// Waits for all.
    void End();

private:
    struct Address {
        std::size_t numCalls = 0;      // at this time, without those that come later
        std::size_t lastAnswered = 0;  // the number of the call
        std::list<Call> later;         // when one of the others is over
    };

    void AddThread();
    void Work();
    void MakeRoom();

    const std::function<void(Call&)> answerCall;
    std::mutex mutex;  // guards the rest
    std::condition_variable changed;
    std::map<std::string, Address> addresses;
    std::list<Call> waiting;  // for a thread
    std::list<Call> answered;
    std::size_t numAnswered = 0;  // so far
    std::size_t numIdle = 0;
    std::size_t numLeaving = 0;  // whoever was cut off and still has a thread
    std::vector<std::thread> threads;
    bool isEnding = false;
};

}  // namespace zandrel
