#pragma once

#include "simulation/runtime/IOComponent.h"

namespace zandrel {

/// A mark on the ground; players are told when it goes.
class ServerMarkComponent : public IOComponent {
public:
    void OnDespawn() override;
};

}  // namespace zandrel
