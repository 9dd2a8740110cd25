#pragma once

#include "client/objects/BuildableBehavior.h"

namespace zandrel {

/// Looks at the nearest opponent. Whom it shoots at, the server decides.
class TurretBehavior : public BuildableBehavior {
public:
    void PlayAttackAnimation(Vector2 direction) override;
    /// In degrees, anticlockwise from the right.
    float AngleToOpponent() const { return angleToOpponent; }

    void OnFixedStep() override;

protected:
    void OnSpawned() override;

private:
    void LookTowards(Vector2 direction);

    float angleToOpponent = 0;
};

}  // namespace zandrel
