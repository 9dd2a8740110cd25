#pragma once

#include "client/objects/BuildableBehavior.h"

namespace zandrel {

class Explosive;

/// Seen by everybody for a second, then only by its own side, until it blows up.
class HiddenMineBehavior final : public BuildableBehavior {
public:
    void StatisticsChanged() override;
    bool EndByItself() override;

    void OnCreated() override;

protected:
    void OnSpawned() override;

private:
    Routine HideMineAfterSpawn();

    Explosive* explosive = nullptr;
};

}  // namespace zandrel
