#pragma once

#include "client/buildables/TurretBehavior.h"

namespace zandrel {

/// Hides in the ground, where nothing hits it, until somebody comes near.
class RetractableTurretBehavior final : public TurretBehavior {
public:
    void StatisticsChanged() override;

protected:
    void OnSpawned() override;

private:
    void SetTurretVisible(bool isVisible);
};

}  // namespace zandrel
