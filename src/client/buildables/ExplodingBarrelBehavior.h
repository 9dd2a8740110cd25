/*
 * Buildable that keeps a pointer to an Explosive and overrides the hooks for creation, spawning,
 * changed statistics and its own ending.
 */
#pragma once

#include "client/objects/BuildableBehavior.h"

namespace zandrel {

class Explosive;

class ExplodingBarrelBehavior final : public BuildableBehavior {
public:
    void StatisticsChanged() override;
    bool EndByItself() override;

    void OnCreated() override;

protected:
    void OnSpawned() override;

private:
    Explosive* explosive = nullptr;
};

}  // namespace zandrel
