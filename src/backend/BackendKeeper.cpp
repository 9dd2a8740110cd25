/*
 * Watches over the address of this machine's backend. Update takes the address from a
 * BackendThread, asks /health there over HTTP, and counts the silences in a row. After three, or
 * when the thread has failed, it makes a new thread, which looks for a backend or starts one.
 */
#include "backend/BackendKeeper.h"

#include <utility>

#include "core/Clock.h"
#include "core/LoggerBase.h"

namespace zandrel {

namespace {

constexpr double BETWEEN_QUESTIONS = 5;  // seconds
constexpr double AFTER_SILENCE = 1;
// If an answer at second 0 is followed by refused connections, the questions at 5, 6 and 7 fail,
// and at 8 the thread is replaced.
constexpr int MOST_SILENCES = 3;

}  // namespace

BackendKeeper::BackendKeeper(BackendSettings backendSettings, HttpClient& client, const Clock& clockToUse,
                             LoggerBase& log)
    : settings(std::move(backendSettings)),
      http(client),
      clock(clockToUse),
      logger(log),
      thread(std::make_unique<BackendThread>(settings, log)) {}

const std::string& BackendKeeper::Update() {
    // Read before the address: the thread publishes the address first, so FOUND never comes with
    // an empty one.
    const BackendThread::State state = thread->GetState();
    const std::string found = thread->Address();
    if (!found.empty()) address = found;
    if (state == BackendThread::State::LOOKING || clock.Seconds() < nextQuestion) return address;
    if (state == BackendThread::State::FAILED) numSilences = MOST_SILENCES;
    if (numSilences >= MOST_SILENCES) {
        logger.Warn("the backend of this machine has gone, and is looked for");
        numSilences = 0;
        nextQuestion = clock.Seconds() + BETWEEN_QUESTIONS;
        thread = std::make_unique<BackendThread>(settings, logger);
    } else if (!health.Valid()) {
        Ask();
    }
    return address;
}

void BackendKeeper::Ask() {
    health = http.Send({.url = address + "/health", .timeLimitSeconds = AFTER_SILENCE});
    health.OnDone([this] {
        // Moved out of health, so that a later Update can ask again.
        const Pending<HttpReply> reply = std::move(health);
        const bool answers = reply.Result().Succeeded();
        numSilences = answers ? 0 : numSilences + 1;
        nextQuestion = clock.Seconds() + (answers ? BETWEEN_QUESTIONS : AFTER_SILENCE);
    });
}

}  // namespace zandrel
