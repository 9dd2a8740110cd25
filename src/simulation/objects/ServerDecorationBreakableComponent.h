#pragma once

#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// A pot or crate. Broken it stays where it is, lets everything pass, and may have held something.
class ServerDecorationBreakableComponent : public ServerBuildableComponent {
public:
    float HitForDamage(int attackerID, float damage) override;

private:
    void DropSomething();
};

}  // namespace zandrel
