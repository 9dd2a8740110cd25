#pragma once

#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// A wall that nothing breaks.
class ServerStrongWallBuildableComponent : public ServerBuildableComponent {};

}  // namespace zandrel
