#pragma once

#include "client/buildables/TurretBehavior.h"
#include "core/Signal.h"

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
    void ShowSide();

    Explosive* explosive = nullptr;
    float healthBefore = 0;
    Subscription watching;
};

}  // namespace zandrel
