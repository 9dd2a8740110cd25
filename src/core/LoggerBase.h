#pragma once

#include <exception>
#include <fmt/format.h>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>

namespace zandrel {

enum class LogLevel : int { DEBUG = 0, INFO = 1, WARN = 2, ERROR = 3, OFF = 4 };

/// A message text together with the source file that holds it.
template <class... Args>
struct LogText {
    template <class Text>
    consteval LogText(const Text& text, const char* file = __builtin_FILE()) : format(text), path(file) {}

    fmt::format_string<Args...> format;
    const char* path;
};

/// Where all messages go. A table of levels by source file decides what is written, and a message is built only then.
class LoggerBase {
public:
    virtual ~LoggerBase() = default;

    /// These two put the name of the source file in front.
    template <class... Args>
    void Debug(LogText<std::type_identity_t<Args>...> text, Args&&... args) {
        Write(LogLevel::DEBUG, text.path, true, text.format, std::forward<Args>(args)...);
    }
    template <class... Args>
    void Info(LogText<std::type_identity_t<Args>...> text, Args&&... args) {
        Write(LogLevel::INFO, text.path, true, text.format, std::forward<Args>(args)...);
    }

    /// Warnings and errors name their class themselves.
    template <class... Args>
    void Warn(LogText<std::type_identity_t<Args>...> text, Args&&... args) {
        Write(LogLevel::WARN, text.path, false, text.format, std::forward<Args>(args)...);
    }
    template <class... Args>
    void Error(LogText<std::type_identity_t<Args>...> text, Args&&... args) {
        Write(LogLevel::ERROR, text.path, false, text.format, std::forward<Args>(args)...);
    }

    LogLevel GetLogLevel(std::string_view path) const;
    virtual bool ShouldLog(std::string_view path, LogLevel level) const { return level >= GetLogLevel(path); }

protected:
    /// Writes one finished message.
    virtual void Log(std::string_view message, LogLevel level) = 0;

    /// Thresholds by the plain name of the source file; all others write everything.
    std::unordered_map<std::string, LogLevel> classLogLevels{{"GameManager", LogLevel::DEBUG}};

private:
    template <class... Args>
    void Write(LogLevel level, const char* path, bool namesFile, fmt::format_string<Args...> format, Args&&... args) {
        if (!ShouldLog(path, level)) return;
        std::string message;
        if (namesFile) message = FilePrefix(path);
        fmt::format_to(std::back_inserter(message), format, std::forward<Args>(args)...);
        Log(message, level);
    }
    static std::string FilePrefix(std::string_view path);
};

/// Writes to the standard error stream.
class ConsoleLogger : public LoggerBase {
public:
    explicit ConsoleLogger(LogLevel lowest = LogLevel::INFO) : threshold(lowest) {}
    bool ShouldLog(std::string_view path, LogLevel level) const override {
        return level >= threshold && LoggerBase::ShouldLog(path, level);
    }

protected:
    void Log(std::string_view message, LogLevel level) override;

private:
    LogLevel threshold;
};

/// Runs one step of a loop. A failure costs that step alone: it is logged with its place, and the caller goes on.
template <class Step>
bool Guard(LoggerBase& logger, std::string_view place, Step&& step) {
    try {
        step();
        return true;
    } catch (const std::exception& error) {
        logger.Error("{0} Exception: {1}", place, error.what());
    }
    return false;
}

}  // namespace zandrel
