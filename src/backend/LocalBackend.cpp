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
constexpr double SECONDS_BETWEEN_LOOKS = 1;  // at the one that another program runs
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

LocalBackend::LocalBackend(BackendSettings wishes, const Clock& time, LoggerBase& log)
    : settings(std::move(wishes)), clock(time), logger(log), lock(settings.folder / "lock") {
    for (int attempt = 0; attempt < MOST_TRIES; ++attempt) {
        if (StartOrFind()) return;
        std::this_thread::sleep_for(BETWEEN_TRIES);
    }
    throw std::runtime_error("A backend has its data in " + settings.folder.string() + " but does not answer");
}

LocalBackend::~LocalBackend() = default;

bool LocalBackend::StartOrFind() {
    nextLook = clock.Seconds() + SECONDS_BETWEEN_LOOKS;
    return Start() || FindRunning();
}

/// The system frees the lock when its holder ends, however that happens.
bool LocalBackend::Start() {
    if (!lock.TryLock()) return false;
    own = std::make_unique<Backend>(settings, clock, logger);
    address = own->Address();
    const Json running{
        {"address", address}, {"instance", own->Instance()}, {"contract", Backend::CONTRACT}, {"pid", getpid()}};
    Guard(logger, "LocalBackend", [&] { WriteFile(settings.folder / RUNNING, running.dump()); });
    return true;
}

bool LocalBackend::FindRunning() {
    try {
        const Json running = Json::parse(ReadFile(settings.folder / RUNNING));
        const std::string found = running.at("address");
        if (!Answers(found, running.at("instance"))) return false;
        address = found;
        return true;
    } catch (const std::exception&) {  // it is just starting or ending
        return false;
    }
}

void LocalBackend::Step() {
    if (own) {
        own->Step();
    } else if (clock.Seconds() >= nextLook) {
        StartOrFind();
    }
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

void BackendThread::Publish(const LocalBackend& backend) {
    const std::lock_guard lock(mutex);
    address = backend.Address();
    isKept = backend.IsKept();
    state = State::FOUND;
}

void BackendThread::Run(const BackendSettings& settings) {
    const SystemClock clock;
    LocalBackend backend(settings, clock, logger);
    while (!isEnding) {
        Publish(backend);
        backend.Step();
        std::this_thread::sleep_for(BETWEEN_STEPS);
    }
}

}  // namespace zandrel
