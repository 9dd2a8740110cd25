#pragma once

#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// Ground: floor, grass, water.
class ServerTerrainBuildableComponent : public ServerBuildableComponent {};

}  // namespace zandrel
