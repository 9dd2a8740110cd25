#pragma once

#include "client/app/ClientManager.h"

namespace zandrel {

/// Shows where the poison stands and where it will go.
class ClientMapPoisonManager final : public ClientManagerBehaviour {
public:
    /// For a new map, in cells.
    void Initialize(int width, int height);
    /// The rules know of new borders.
    void UpdateFogExtents();
    void Cleanup();
};

}  // namespace zandrel
