#pragma once

#include "client/objects/BuildableBehavior.h"

namespace zandrel {

/// Lies in wait: everybody sees it for a second, then only its own side and whoever comes near.
class HiddenTrapBehavior : public BuildableBehavior {
public:
    void StatisticsChanged() override;

    void OnCreated() override;

protected:
    void OnSpawned() override;
    virtual void SetTrapActive(bool isActive);

private:
    Routine ShowAndThenHide();
    void HideUnlessFound();

    bool isNew = false;
};

}  // namespace zandrel
