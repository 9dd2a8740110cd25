/*
 * Runs a function on a stack of its own, so that it can pause midway and go on later from the same
 * place. `Start` builds the context and enters it at once through `Continue`, which returns when
 * the work pauses or ends. `Stack` keeps one saved context for each side, and every switch stores
 * one and loads the other.
 */
#include "core/Fiber.h"

#include <cstdint>
#include <new>
#include <sys/mman.h>
#include <ucontext.h>
#include <utility>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/common_interface_defs.h>
#endif

namespace zandrel {

namespace {

constexpr std::size_t STACK_BYTES = 8U << 20U;  // as a program has; memory is taken only for what is used
constexpr std::size_t GUARD_BYTES = 64U << 10U;

}  // namespace

struct Fiber::Stack {
    Stack()
        : bottom(
              mmap(nullptr, STACK_BYTES, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0)) {
        if (bottom == MAP_FAILED) throw std::bad_alloc();
        // Takes the lowest 64 KiB of the 8 MiB, so that a stack growing into them faults instead
        // of overwriting other memory.
        mprotect(bottom, GUARD_BYTES, PROT_NONE);  // stacks grow down
    }
    ~Stack() { munmap(bottom, STACK_BYTES); }
    Stack(const Stack&) = delete;
    Stack& operator=(const Stack&) = delete;

    /// Address sanitizer has to be told of each change of stacks.
    void Switch(ucontext_t& from, ucontext_t& to, const void* newBottom, std::size_t newBytes, bool isLast) {
#ifdef __SANITIZE_ADDRESS__
        void* shadow = nullptr;
        // A null in place of the shadow tells the sanitizer that the stack being left will not be
        // entered again.
        __sanitizer_start_switch_fiber(isLast ? nullptr : &shadow, newBottom, newBytes);
        swapcontext(&from, &to);
        Arrive(shadow);
#else
        static_cast<void>(newBottom), static_cast<void>(newBytes), static_cast<void>(isLast);
        swapcontext(&from, &to);
#endif
    }
    void Arrive([[maybe_unused]] void* shadow) {
#ifdef __SANITIZE_ADDRESS__
        const void* oldBottom = nullptr;
        std::size_t oldBytes = 0;
        __sanitizer_finish_switch_fiber(shadow, &oldBottom, &oldBytes);
        // On the way in, the stack just left is the caller's, whose bounds the switch back needs;
        // on the way out it is the fiber's own.
        if (oldBottom != bottom) callersBottom = oldBottom, callersBytes = oldBytes;
#endif
    }
    void SwitchIn() {
        Switch(outside, inside, bottom, STACK_BYTES, false);
    }
    void SwitchOut(bool isLast) {
        Switch(inside, outside, callersBottom, callersBytes, isLast);
    }

    void* const bottom;
    ucontext_t inside{};
    ucontext_t outside{};
    const void* callersBottom = nullptr;
    std::size_t callersBytes = 0;
};

Fiber::Fiber() = default;
Fiber::~Fiber() = default;

void Fiber::Start(std::function<void()> begun) {
    if (!stack) stack = std::make_unique<Stack>();
    work = std::move(begun);
    getcontext(&stack->inside);
    stack->inside.uc_stack.ss_sp = stack->bottom;
    stack->inside.uc_stack.ss_size = STACK_BYTES;
    const auto self = reinterpret_cast<std::uintptr_t>(this);
    // What it is given are numbers of 32 bits.
    makecontext(&stack->inside, reinterpret_cast<void (*)()>(Enter), 2, static_cast<unsigned>(self >> 32U),
                static_cast<unsigned>(self));
    Continue();
}

void Fiber::Continue() {
    isInside = true;
    stack->SwitchIn();
    isInside = false;
    if (error) std::rethrow_exception(std::exchange(error, nullptr));
}

void Fiber::Pause() {
    stack->SwitchOut(false);
}

void Fiber::Enter(unsigned high, unsigned low) {
    auto* self = reinterpret_cast<Fiber*>(std::uintptr_t{high} << 32U | low);
    self->stack->Arrive(nullptr);
    self->Work();
    // The context ends with this switch; only `Start`, which builds it anew, may enter the stack
    // again.
    self->stack->SwitchOut(true);
}

void Fiber::Work() {
    try {
        work();
    } catch (...) {
        // An exception cannot unwind from this stack into the caller's, so it is kept until
        // `Continue` throws it there.
        error = std::current_exception();
    }
    work = nullptr;
}

}  // namespace zandrel
