#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

#include "backend/Backend.h"
#include "system/FileLock.h"

namespace zandrel {

/// The backend that all on this machine share: the one that runs already, or one of our own. When the program ends that
/// runs it, whoever notices first goes on with its data.
class LocalBackend {
public:
    /// Looks for up to 5 seconds, and throws when there is none and none can be started.
    LocalBackend(BackendSettings settings, const Clock& clock, LoggerBase& logger);
    ~LocalBackend();

    /// False when it runs elsewhere.
    bool IsOwn() const { return own != nullptr; }
    const std::string& Address() const { return address; }
    /// False when everything will be forgotten, since nothing can be written.
    bool IsKept() const { return !own || own->IsKept(); }
    /// True when the accounts begin anew, since the old ones could not be read.
    bool WasDamaged() const { return own && own->WasDamaged(); }
    /// Proves to it that who asks may read its data.
    const std::string& OwnerKey() const { return settings.ownerKey; }
    void Step();

private:
    bool StartOrFind();
    bool Start();
    bool FindRunning();

    FileLock lock;  // makes the folder
    const BackendSettings settings;
    const Clock& clock;
    LoggerBase& logger;
    double nextLook = 0;
    std::unique_ptr<Backend> own;
    std::string address;
};

/// The same for a game, which must not wait: on a thread of its own.
class BackendThread {
public:
    BackendThread(BackendSettings settings, LoggerBase& logger);
    ~BackendThread();

    /// Empty while it is looked for, and when there is none. It changes when another program takes over.
    std::string Address() const;
    std::string OwnerKey() const;
    enum class State { LOOKING, FOUND, FAILED };
    State GetState() const { return state; }
    bool IsKept() const { return isKept; }
    bool WasDamaged() const { return wasDamaged; }

private:
    void Run(const BackendSettings& settings);
    void Publish(const LocalBackend& backend);

    LoggerBase& logger;
    mutable std::mutex mutex;  // guards both texts
    std::string address;
    std::string ownerKey;
    std::atomic<State> state = State::LOOKING;
    std::atomic<bool> isKept = true;
    std::atomic<bool> wasDamaged = false;
    std::atomic<bool> isEnding = false;
    std::thread thread;
};

}  // namespace zandrel
