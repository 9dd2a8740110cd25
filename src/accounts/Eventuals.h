#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <vector>

namespace zandrel {

/// A step that ends later and says so. It has no result: it ends, or it does not. Start-up and the questions that a
/// player is asked on arrival in the lobby are made of such steps.
class IEventual {
public:
    using Completed = std::function<void()>;

    virtual ~IEventual() = default;
    virtual void Execute(Completed completed) = 0;
    /// True before `completed` is called, and from then on.
    virtual bool IsComplete() const = 0;
};

using EventualPointer = std::shared_ptr<IEventual>;

class Eventual final : public IEventual {
public:
    /// What the step does; it calls what it is given when it has ended.
    explicit Eventual(std::function<void(Completed)> doCallback);
    ~Eventual() override;
    Eventual(const Eventual&) = delete;
    Eventual& operator=(const Eventual&) = delete;

    void Execute(Completed completed) override;
    bool IsComplete() const override { return end && end->isReached; }

private:
    struct End {
        Completed completed;
        bool isReached = false;
    };

    std::function<void(Completed)> work;
    std::shared_ptr<End> end;
};

/// Nothing to do: complete from the start.
class NullEventual final : public IEventual {
public:
    static const EventualPointer& Instance();

    void Execute(Completed completed) override {
        if (completed) completed();
    }
    bool IsComplete() const override { return true; }
};

/// One after the other.
class SequentialEventuals final : public IEventual {
public:
    explicit SequentialEventuals(std::vector<EventualPointer> steps = {}) : eventuals(std::move(steps)) {}

    /// Also while it runs.
    void Add(EventualPointer eventual) { eventuals.push_back(std::move(eventual)); }
    /// How many have something to do.
    std::size_t NonNullCount() const;

    void Execute(Completed completed) override;
    bool IsComplete() const override { return isComplete; }

private:
    void Advance();

    std::vector<EventualPointer> eventuals;
    Completed completedCallback;
    std::size_t next = 0;
    bool isComplete = false;
};

/// All at once; it ends with the last of them.
class ParallelEventuals final : public IEventual {
public:
    explicit ParallelEventuals(std::vector<EventualPointer> steps = {}) : eventuals(std::move(steps)) {}

    void Add(EventualPointer eventual) { eventuals.push_back(std::move(eventual)); }

    void Execute(Completed completed) override;
    bool IsComplete() const override { return isComplete; }

private:
    void CompleteIfAllAre();

    std::vector<EventualPointer> eventuals;
    Completed completedCallback;
    bool isComplete = false;
};

}  // namespace zandrel
