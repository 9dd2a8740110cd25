#pragma once

#include <cstdint>

#include "simulation/runtime/ServerManager.h"

namespace zandrel {

/// Answers the questions of a developer's console about a running match.
class ServerDebugManager : public ServerManager {
public:
    using ServerManager::ServerManager;

    /// The ids and kinds of all objects.
    void PrintSummaryState();
    /// Reports every body that shares the object's physics component or body.
    void DebugPrintServerObjectID(std::uint16_t serverObjectID);
};

}  // namespace zandrel
