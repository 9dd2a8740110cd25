#pragma once

#include <cstddef>
#include <exception>
#include <functional>
#include <memory>

namespace zandrel {

/// Work on a stack of its own, which may pause within any call and goes on later, always on the same thread. For long
/// work in code that need not know of it; whoever waits for something takes a `Routine`.
class Fiber {
public:
    Fiber();
    /// Not before the work has ended: what lies on its stack would never be destroyed.
    ~Fiber();
    Fiber(const Fiber&) = delete;
    Fiber& operator=(const Fiber&) = delete;

    /// Begins the work. Like `Continue`, it returns when the work pauses or has ended, and throws what that throws.
    void Start(std::function<void()> begun);
    void Continue();
    /// To be called by the work.
    void Pause();

    /// Whether this is asked by the work itself.
    bool IsInside() const { return isInside; }
    bool IsPaused() const { return work && !isInside; }

private:
    struct Stack;

    static void Enter(unsigned high, unsigned low);
    void Work();

    std::unique_ptr<Stack> stack;
    std::function<void()> work;  // none once it has ended
    std::exception_ptr error;
    bool isInside = false;
};

}  // namespace zandrel
