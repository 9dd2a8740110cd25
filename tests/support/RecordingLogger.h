#pragma once

#include <string>

#include "core/LoggerBase.h"

namespace zandrel {

/// Keeps what was logged, a line for each message with its level in front.
class RecordingLogger : public LoggerBase {
public:
    const std::string& Text() const { return text; }
    void Clear() { text.clear(); }
    bool Contains(std::string_view part) const { return text.find(part) != std::string::npos; }

    using LoggerBase::classLogLevels;

protected:
    void Log(std::string_view message, LogLevel level) override {
        static constexpr const char* NAMES[] = {"DEBUG ", "INFO ", "WARN ", "ERROR "};
        text.append(NAMES[static_cast<int>(level)]).append(message).append("\n");
    }

private:
    std::string text;
};

}  // namespace zandrel
