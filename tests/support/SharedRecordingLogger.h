#pragma once

#include <mutex>

#include "RecordingLogger.h"

namespace zandrel {

/// For what logs from several threads. Its text is to be read once they are quiet.
class SharedRecordingLogger : public RecordingLogger {
protected:
    void Log(std::string_view message, LogLevel level) override {
        const std::lock_guard lock(mutex);
        RecordingLogger::Log(message, level);
    }

private:
    std::mutex mutex;
};

}  // namespace zandrel
