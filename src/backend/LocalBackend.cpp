#include "backend/LocalBackend.h"

#include <chrono>
#include <httplib.h>
#include <stdexcept>

#include "backend/Request.h"
#include "core/Clock.h"
#include "core/Files.h"
#include "core/LoggerBase.h"

namespace zandrel {

namespace {

constexpr int MOST_TRIES = 50;
constexpr auto BETWEEN_TRIES = std::chrono::milliseconds(100);
constexpr auto BETWEEN_STEPS = std::chrono::milliseconds(10);
constexpr const char* RUNNING = "running.json";

/// Whether the instance that wrote its address still answers there.
bool Answers(const std::string& address, const std::string& instance) {
    httplib::Client client(address);
    client.set_connection_timeout(1);
    client.set_read_timeout(1);
    const httplib::Result reply = client.Get("/health");
    return reply && reply->status == 200 && Json::parse(reply->body).at("instance") == instance;
}

}  // namespace

LocalBackend::LocalBackend(const BackendSettings& settings, const Clock& clock, LoggerBase& logger)
    : lock(settings.folder / "lock") {
    for (int attempt = 0; attempt < MOST_TRIES; ++attempt) {
        if (Start(settings, clock, logger) || FindRunning(settings.folder)) return;
        std::this_thread::sleep_for(BETWEEN_TRIES);
    }
    throw std::runtime_error("A backend has its data in " + settings.folder.string() + " but does not answer");
}

LocalBackend::~LocalBackend() = default;

bool LocalBackend::Start(const BackendSettings& settings, const Clock& clock, LoggerBase& logger) {
    if (!lock.TryLock()) return false;
    own = std::make_unique<Backend>(settings, clock, logger);
    address = own->Address();
    const Json running{{"address", address}, {"instance", own->Instance()}, {"pid", getpid()}};
    Guard(logger, "LocalBackend", [&] { WriteFile(settings.folder / RUNNING, running.dump()); });
    return true;
}

bool LocalBackend::FindRunning(const std::filesystem::path& folder) {
    try {
        const Json running = Json::parse(ReadFile(folder / RUNNING));
        address = running.at("address");
        return Answers(address, running.at("instance"));
    } catch (const std::exception&) {  // it is just starting or ending
        return false;
    }
}

void LocalBackend::Step() {
    if (own) own->Step();
}

// --- On a thread of its own ------------------------------------------------------------------------------------------

BackendThread::BackendThread(BackendSettings settings, LoggerBase& log)
    : logger(log), thread([this, settings = std::move(settings)] {
          if (!Guard(logger, "BackendThread", [&] { Run(settings); })) state = State::FAILED;
      }) {}

BackendThread::~BackendThread() {
    isEnding = true;
    thread.join();
}

std::string BackendThread::Address() const {
    const std::lock_guard lock(mutex);
    return address;
}

void BackendThread::Run(const BackendSettings& settings) {
    const SystemClock clock;
    LocalBackend backend(settings, clock, logger);
    {
        const std::lock_guard lock(mutex);
        address = backend.Address();
    }
    isKept = backend.IsKept();
    state = State::FOUND;
    while (!isEnding && backend.IsOwn()) {
        backend.Step();
        std::this_thread::sleep_for(BETWEEN_STEPS);
    }
}

}  // namespace zandrel
