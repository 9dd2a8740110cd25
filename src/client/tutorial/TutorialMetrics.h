#pragma once

#include <set>
#include <string>

#include "client/app/ClientManager.h"
#include "client/tutorial/Tutorial.h"

namespace zandrel {

/// Tells the backend how far somebody new has come, and where they gave up.
class TutorialMetrics final : public ClientManager {
public:
    using ClientManager::ClientManager;

    void LogBeginOfStep(const Tutorial& tutorial, int step) const;
    void LogEndOfStep(const Tutorial& tutorial, int step) const;
    void LogSkip(const Tutorial& tutorial, int step) const;
    void LogReachedTarget(const Tutorial& tutorial, int step) const;
    /// What the player tries in the step that teaches to dash, each once.
    void WatchMovement(const Tutorial& tutorial, int step);

private:
    void LogProgress(const Tutorial& tutorial, int step, const std::string& action) const;
    void LogOnce(const Tutorial& tutorial, int step, const std::string& action);

    std::set<std::string> logged;
};

}  // namespace zandrel
