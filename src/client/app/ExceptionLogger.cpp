/*
 * Listens to the program log, repeats each error there as a red info line, and passes the first
 * five on to the callback it was given.
 */
#include "client/app/ExceptionLogger.h"

#include <utility>

#include "core/Format.h"

namespace zandrel {

ExceptionLogger::ExceptionLogger(ProgramLog& programLog, Report reportError)
    : log(programLog),
      report(std::move(reportError)),
      listening(log.Listen([this](const auto& entry) { HandleLog(entry); })) {}

void ExceptionLogger::HandleLog(const ProgramLog::Entry& entry) {
    if (entry.level != LogLevel::ERROR) return;
    // INFO keeps this line from being handled as another error.
    log.Write(Format("<color=red>Error{0}{1}</color>", entry.message, entry.stack), LogLevel::INFO);
    if (exceptionsLogged.fetch_add(1) < MAX_EXCEPTIONS_TO_LOG) report(entry.message, entry.stack);
}

}  // namespace zandrel
