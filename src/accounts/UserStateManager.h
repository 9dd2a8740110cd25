#pragma once

#include <functional>
#include <memory>
#include <string>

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

private:
    LoggerBase& logger;
    std::unique_ptr<::UserState::UserState> userState;
};

}  // namespace zandrel
