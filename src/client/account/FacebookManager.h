#pragma once

#include <functional>

namespace zandrel {

class LoggerBase;

/// A service that counts how often the game is opened, where the machine has one (`ClientServices::social`).
class ISocialService {
public:
    virtual ~ISocialService() = default;
    virtual bool IsInitialized() const = 0;
    /// `completed` comes in any case.
    virtual void Initialize(std::function<void()> completed) = 0;
    virtual void ActivateApp() = 0;
};

/// Starts that service, and tells it of each return to the game.
class FacebookManager {
public:
    FacebookManager(ISocialService* socialService, LoggerBase& ownLogger) : service(socialService), logger(ownLogger) {}

    void Initialize();
    void ActivateFacebookApp();

private:
    ISocialService* service;  // may be none
    LoggerBase& logger;
};

}  // namespace zandrel
