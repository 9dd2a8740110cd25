#pragma once

#include <memory>
#include <string>

#include "backend/LocalBackend.h"
#include "system/net/HttpClient.h"

namespace zandrel {

/// The backend of this machine, for a game that needs one all the time. Where another game kept it and has ended, the
/// next one takes over.
class BackendKeeper {
public:
    BackendKeeper(BackendSettings backendSettings, HttpClient& client, const Clock& clockToUse, LoggerBase& log);

    /// Once a frame. The address where it answered last; empty until it has been found.
    const std::string& Update();

private:
    void Ask();

    const BackendSettings settings;
    HttpClient& http;
    const Clock& clock;
    LoggerBase& logger;
    std::unique_ptr<BackendThread> thread;
    std::string address;
    Pending<HttpReply> health;
    double nextQuestion = 0;
    int numSilences = 0;
};

}  // namespace zandrel
