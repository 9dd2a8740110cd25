/*
 * Derives a plain name from a source path, which serves both as key to the level table and as
 * message prefix, and prints finished messages to stderr.
 */
#include "core/LoggerBase.h"

#include <cstdio>

namespace zandrel {

namespace {

std::string_view PlainFileName(std::string_view path) {
    const std::size_t folder = path.find_last_of("/\\");
    if (folder != std::string_view::npos) path.remove_prefix(folder + 1);
    // "src/core/Files.cpp" gives "Files"; without a dot the whole name stays.
    return path.substr(0, path.find_last_of('.'));
}

}  // namespace

LogLevel LoggerBase::GetLogLevel(std::string_view path) const {
    const auto entry = classLogLevels.find(std::string(PlainFileName(path)));
    return entry == classLogLevels.end() ? LogLevel::DEBUG : entry->second;
}

std::string LoggerBase::FilePrefix(std::string_view path) {
    std::string prefix(PlainFileName(path));
    if (!prefix.empty()) prefix += ' ';
    return prefix;
}

void ConsoleLogger::Log(std::string_view message, LogLevel level) {
    static constexpr const char* NAMES[] = {"debug", "info", "warning", "error"};
    const auto place = static_cast<std::size_t>(level);
    // OFF is 4, past the four names, so such a message is dropped.
    if (place >= std::size(NAMES)) return;
    std::fprintf(stderr, "%s: %.*s\n", NAMES[place], static_cast<int>(message.size()), message.data());
}

}  // namespace zandrel
