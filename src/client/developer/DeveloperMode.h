#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/Signal.h"
#include "engine/platform/ProgramLog.h"

namespace zandrel {

class Scene;

/// Of a scene: whether the client has its console and overlays. `zandrel --developer` alone switches it on, before it
/// starts the client. No setting, link, account or key does, since whoever has it can change everything.
struct DeveloperMode {
    explicit DeveloperMode(Scene&) {}

    bool isOn = false;
    /// Written into the terminal that the game was started from.
    Signal<std::string> LineTyped;
    /// What the game writes into its log; none: the console shows its own answers only.
    std::function<std::shared_ptr<void>(ProgramLog::Listener)> hearLog;
    /// What was typed so far, the newest last. It outlives a restart of the client.
    std::vector<std::string> history;
};

}  // namespace zandrel
