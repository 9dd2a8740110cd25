#pragma once

#include <mutex>
#include <string>
#include <string_view>

#include "RecordingLogger.h"

namespace zandrel {

/// For what logs from several threads.
class SharedRecordingLogger : public RecordingLogger {
public:
    /// What has been logged so far.
    std::string Text() const {
        const std::lock_guard lock(mutex);
        return RecordingLogger::Text();
    }
    bool Contains(std::string_view part) const { return Text().find(part) != std::string::npos; }

protected:
    void Log(std::string_view message, LogLevel level) override {
        const std::lock_guard lock(mutex);
        RecordingLogger::Log(message, level);
    }

private:
    mutable std::mutex mutex;
};

}  // namespace zandrel
