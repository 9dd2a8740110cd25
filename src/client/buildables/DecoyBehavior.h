#pragma once

#include "client/objects/BuildableBehavior.h"

namespace zandrel {

/// Totters when it is hit.
class DecoyBehavior final : public BuildableBehavior {
public:
    void StatisticsChanged() override;
};

}  // namespace zandrel
