#pragma once

#include "client/objects/BuildableBehavior.h"

namespace zandrel {

/// Tells how much gold it has gained.
class GoldMineBehavior final : public BuildableBehavior {
public:
    void StatisticsChanged() override;

protected:
    void ResetState() override;

private:
    float lastGoldAmount = 0;
};

}  // namespace zandrel
