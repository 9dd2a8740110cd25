#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <string_view>

#include "engine/platform/ProgramLog.h"

namespace zandrel {

/// Hands the first errors of a client to whoever collects them. One that repeats in each frame is told no more often.
class ExceptionLogger {
public:
    static constexpr int MAX_EXCEPTIONS_TO_LOG = 5;

    /// Called on the thread that logs.
    using Report = std::function<void(std::string_view condition, std::string_view stackTrace)>;

    ExceptionLogger(ProgramLog& programLog, Report reportError);

private:
    void HandleLog(const ProgramLog::Entry& entry);

    ProgramLog& log;
    Report report;
    std::atomic<int> exceptionsLogged = 0;
    std::shared_ptr<void> listening;  // ends before what it uses
};

}  // namespace zandrel
