#pragma once

#include "client/objects/BuildableBehavior.h"

namespace zandrel {

/// A chest to be broken open. One that falls from the sky takes a while to arrive.
class InGameChestBehavior final : public BuildableBehavior {
public:
    void OnCreated() override;
    void StatisticsChanged() override;
    bool IsEmpty() const { return chestIsEmpty; }

protected:
    void OnSpawned() override;

private:
    Routine Arrive(float seconds);
    Routine Shine();
    void SetEmpty(bool isEmpty);
    void BurstOpen();
    void SetChestToEmpty();
    void RegenerateChest();

    bool chestIsEmpty = false;
};

}  // namespace zandrel
