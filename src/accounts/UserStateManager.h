#pragma once

#include <functional>
#include <memory>
#include <string>

#include "core/OrderedMap.h"
#include "core/Signal.h"

namespace UserState {
class UserState;
}

namespace zandrel {

class LoggerBase;

/// The client's copy of what the backend keeps for the player. Only the backend changes it, part by part.
class UserStateManager {
public:
    explicit UserStateManager(LoggerBase& logger);
    ~UserStateManager();

    const ::UserState::UserState& State() const { return *userState; }

    /// Replaces what the path names; an empty path replaces everything.
    void UpdateUserState(const std::string& path, const std::string& messageJson);
    /// Whoever was signed in has gone.
    void Forget();
    /// With the path that has changed. Who listens looks at what it shows anew.
    Signal<const std::string&> Changed;

    /// Is called for every change, and more often the more of its path a change has in common with it.
    Subscription AddCallback(const std::string& path, std::function<void()> changedCallback);
    /// Tells everybody of a change at the path.
    void Invoke(const std::string& path);

private:
    /// A part of the paths on which callbacks wait. The last part of a path is no node of its own.
    struct PathNode {
        void InvokeAll() const;

        OrderedMap<std::string, std::shared_ptr<PathNode>> children;
        Signal<> changedCallbacks;
    };

    LoggerBase& logger;
    std::unique_ptr<::UserState::UserState> userState;
    PathNode root;
};

}  // namespace zandrel
