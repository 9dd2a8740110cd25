/*
 * Lets the programs of one machine share a backend through a folder. A file lock decides who runs
 * it; the holder writes its address and instance to running.json, and the others read that and ask
 * there. LocalBackend repeats this in Step, so it can take over later. BackendThread runs a
 * LocalBackend on a thread of its own and publishes the findings under a mutex and in atomics.
 */
#include "backend/LocalBackend.h"

#include <chrono>
#include <fcntl.h>
#include <httplib.h>
#include <stdexcept>
#include <unistd.h>

#include "backend/Request.h"
#include "core/Clock.h"
#include "core/Files.h"
#include "core/LoggerBase.h"
#include "system/Secure.h"

namespace zandrel {

namespace {

// The pauses of 100 ms add up to 5 seconds; the time that tries spend waiting for a reply comes on
// top.
constexpr int MOST_TRIES = 50;
constexpr auto BETWEEN_TRIES = std::chrono::milliseconds(100);
constexpr auto BETWEEN_STEPS = std::chrono::milliseconds(10);
constexpr double SECONDS_BETWEEN_LOOKS = 1;  // at the one that another program runs
constexpr const char* RUNNING = "running.json";

/// The secret that lies beside the tables; empty where none can be kept. Every program that may read it has the same.
std::string ReadOwnerKey(const std::filesystem::path& file) {
    // O_EXCL makes this fail where the file exists, so a key once written stays, and whoever did
    // not make the file just reads it.
    const int made = open(file.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (made >= 0) {
        const std::string key = NewToken();
        if (write(made, key.data(), key.size()) < 0) unlink(file.c_str());
        close(made);
    }
    try {
        return ReadFile(file);
    } catch (const std::exception&) {
        return "";
    }
}

BackendSettings WithOwnerKey(BackendSettings settings) {
    settings.ownerKey = ReadOwnerKey(settings.folder / "owner");
    return settings;
}

/// Whether the instance that wrote its address still answers there.
bool Answers(const std::string& address, const std::string& instance) {
    httplib::Client client(address);
    client.set_connection_timeout(1);
    client.set_read_timeout(1);
    const httplib::Result reply = client.Get("/health");
    // Another program may have got the port by now, so a reply alone is not enough: the instance
    // must be the same.
    return reply && reply->status == 200 && Json::parse(reply->body).at("instance") == instance;
}

}  // namespace

// The lock comes first: it makes the folder that the owner key is written to, and it reads the
// wishes before they are moved away.
LocalBackend::LocalBackend(BackendSettings wishes, const Clock& time, LoggerBase& log)
    : lock(wishes.folder / "lock"), settings(WithOwnerKey(std::move(wishes))), clock(time), logger(log) {
    for (int attempt = 0; attempt < MOST_TRIES; ++attempt) {
        if (StartOrFind()) return;
        std::this_thread::sleep_for(BETWEEN_TRIES);
    }
    throw std::runtime_error("A backend has its data in " + settings.folder.string() + " but does not answer");
}

// own is declared below lock, so our backend has ended before another program can get the lock.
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
    // A failure here does not stop our backend; other programs just cannot find it.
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
          // An error ends the thread for good. Nothing looks again until somebody makes a new
          // BackendThread.
          if (!Guard(logger, "BackendThread", [&] { Run(settings); })) state = State::FAILED;
      }) {}

BackendThread::~BackendThread() {
    // Looked at between steps only, so a search still going on in the constructor of LocalBackend
    // is waited for.
    isEnding = true;
    thread.join();
}

std::string BackendThread::Address() const {
    const std::lock_guard lock(mutex);
    return address;
}

std::string BackendThread::OwnerKey() const {
    const std::lock_guard lock(mutex);
    return ownerKey;
}

void BackendThread::Publish(const LocalBackend& backend) {
    const std::lock_guard lock(mutex);
    address = backend.Address();
    ownerKey = backend.OwnerKey();
    isKept = backend.IsKept();
    wasDamaged = backend.WasDamaged();
    // Set last, so that whoever sees FOUND also gets an address.
    state = State::FOUND;
}

void BackendThread::Run(const BackendSettings& settings) {
    const SystemClock clock;
    LocalBackend backend(settings, clock, logger);
    while (!isEnding) {
        // Repeated each round, since a step may have taken over or found another address.
        Publish(backend);
        backend.Step();
        std::this_thread::sleep_for(BETWEEN_STEPS);
    }
}

}  // namespace zandrel
