#pragma once

#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// A tree or rock that players gather from until nothing is left.
class ServerResourceBuildableComponent : public ServerBuildableComponent {
public:
    void CollectResourceFromObject(float amountToCollect, std::uint16_t collectorObjectID);
};

}  // namespace zandrel
