#pragma once

#include <chrono>
#include <unistd.h>

namespace zandrel {

/// Repeats the step until the condition holds or the test has waited too long; says whether it holds.
template <class Condition, class Step>
bool WaitUntil(Condition condition, Step step) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!condition() && std::chrono::steady_clock::now() < end) {
        step();
        usleep(200);
    }
    return condition();
}

}  // namespace zandrel
