#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>

#include "core/Arrivals.h"
#include "core/Routine.h"

namespace zandrel {

template <class T>
class Promise;

/// A result that was asked for and arrives in a later frame. It belongs to its holder: once it is released or
/// destroyed, nothing arrives any more. Routines wait for it with `co_await`.
template <class T>
class [[nodiscard]] Pending {
public:
    Pending() = default;
    Pending(Pending&& other) noexcept : state(std::move(other.state)) {}
    Pending& operator=(Pending&& other) noexcept {
        if (this != &other) {
            Release();
            state = std::move(other.state);
        }
        return *this;
    }
    ~Pending() { Release(); }

    /// Asked for and not released.
    bool Valid() const { return state != nullptr; }
    bool Done() const { return state && state->done; }
    bool Succeeded() const { return state && state->result.has_value(); }
    bool Failed() const { return Done() && !Succeeded(); }

    const T& Result() const {
        if (!Succeeded()) throw std::logic_error("Pending: there is no result");
        return *state->result;
    }
    /// Why it failed; empty otherwise.
    std::string Error() const { return state ? state->error : std::string(); }

    /// Called once when the result or the failure arrives, never inside this call. Replaces the callback of an
    /// earlier call; none removes it.
    void OnDone(std::function<void()> callback) {
        if (!state) return;
        if (state->done && callback) state->steps->Add([kept = state] { kept->CallBack(); });
        std::swap(state->callback, callback);  // the earlier one goes last: it may hold the owner of this
    }

    void Release() {
        const std::shared_ptr<State> asked = std::exchange(state, nullptr);
        if (!asked) return;
        asked->released = true;
        const std::function<void()> dropped = std::exchange(asked->callback, nullptr);  // may hold the owner of this
    }

    RoutineWait operator co_await() const {
        return Until([kept = state] { return !kept || kept->done; });
    }

private:
    friend class Promise<T>;

    struct State {
        explicit State(const Arrivals& handedOutBy) : steps(handedOutBy.Steps()) {}
        void CallBack() {
            // The callback may release its own holder.
            if (const auto called = std::exchange(callback, nullptr)) called();
        }

        const std::shared_ptr<Arrivals::Queue> steps;
        std::atomic<bool> released = false;
        bool done = false;
        std::optional<T> result;
        std::string error;
        std::function<void()> callback;
    };
    explicit Pending(std::shared_ptr<State> shared) : state(std::move(shared)) {}

    std::shared_ptr<State> state;
};

/// The side of whoever produces a result. Copies speak for the same result; the first answer counts. When the last copy
/// goes without one, as after an exception, the result has failed.
template <class T>
class Promise {
public:
    explicit Promise(const Arrivals& arrivals) : question(std::make_shared<Question>(arrivals)) {}

    /// To be called once, for whoever asked.
    Pending<T> Ask() const { return Pending<T>(question->state); }

    /// False once the result was released: work on it can stop.
    bool Wanted() const { return !question->state->released; }

    // The answer arrives with the next delivery. Any thread may give it.
    void Succeed(T result) const {
        question->Answer(
            [result = std::make_shared<T>(std::move(result))](auto& asked) { asked.result = std::move(*result); });
    }
    void Fail(std::string error) const {
        question->Answer([error = std::move(error)](auto& asked) { asked.error = error; });
    }

private:
    using State = typename Pending<T>::State;

    struct Question {
        explicit Question(const Arrivals& arrivals) : state(std::make_shared<State>(arrivals)) {}
        ~Question() {
            if (!isAnswered && !state->released) Answer([](auto& asked) { asked.error = "Nobody answered"; });
        }

        template <class Fill>
        void Answer(Fill fill) {
            isAnswered = true;
            state->steps->Add([state = state, fill = std::move(fill)] {
                if (state->released || state->done) return;
                fill(*state);
                state->done = true;
                state->CallBack();
            });
        }

        const std::shared_ptr<State> state;
        std::atomic<bool> isAnswered = false;
    };

    std::shared_ptr<Question> question;
};

}  // namespace zandrel
