#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "core/LoggerBase.h"

namespace zandrel {

/// The log of the running program: the standard error stream, and all who listen. Any thread may write to it.
class ProgramLog final : public ConsoleLogger {
public:
    struct Entry {
        LogLevel level;
        std::string_view message;
        const std::string& stack;  // the calls that led to an error; empty for all else
    };
    using Listener = std::function<void(const Entry&)>;

    using ConsoleLogger::ConsoleLogger;

    /// Hears all that is written, on the thread that writes it, until the handle goes; from then on it is never at
    /// work. What a listener writes itself reaches no listener. The log outlives all handles.
    [[nodiscard]] std::shared_ptr<void> Listen(Listener listener);

    /// For loggers with levels of their own, which end here.
    void Write(std::string_view message, LogLevel level) { Log(message, level); }

protected:
    void Log(std::string_view message, LogLevel level) override;

private:
    using Listeners = std::vector<std::shared_ptr<Listener>>;

    std::recursive_mutex mutex;  // guards the two below, also while listeners are at work
    Listeners listeners;
    bool telling = false;
};

}  // namespace zandrel
