#pragma once

#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// A tree or rock that players gather from until nothing is left.
class ServerResourceBuildableComponent : public ServerBuildableComponent {
public:
    /// Nothing when the player cannot carry more.
    void GatherFor(const PlayerComponent& collector);
};

}  // namespace zandrel
