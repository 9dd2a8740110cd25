#pragma once

#include "client/objects/BuildableBehavior.h"

namespace zandrel {

/// Looks at the nearest opponent. Whom it shoots at, the server decides.
class TurretBehavior : public BuildableBehavior {
public:
    void PlayAttackAnimation(Vector2 direction) override;

    void OnFixedStep() override;

protected:
    void OnSpawned() override;

private:
    void LookTowards(Vector2 direction);
};

}  // namespace zandrel
