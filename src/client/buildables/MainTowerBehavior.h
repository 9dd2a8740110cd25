#pragma once

#include "client/buildables/TurretBehavior.h"

namespace zandrel {

class Explosive;

/// What a team must keep. It shoots, and bursts like a barrel when it falls.
class MainTowerBehavior final : public TurretBehavior {
public:
    void StatisticsChanged() override;
    bool EndByItself() override;

    void OnCreated() override;

protected:
    void OnSpawned() override;
    void OnAddedToScene() override;

private:
    Explosive* explosive = nullptr;
    float healthBefore = 0;
};

}  // namespace zandrel
