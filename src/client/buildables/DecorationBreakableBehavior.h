#pragma once

#include "client/buildables/DecorationBehavior.h"

namespace zandrel {

class Particles;

/// Breaks once, and lets everybody pass from then on.
class DecorationBreakableBehavior final : public DecorationBehavior {
public:
    void StatisticsChanged() override;

protected:
    void ResetState() override;

private:
    void Break();

    Particles* shards = nullptr;
    bool isBroken = false;
};

}  // namespace zandrel
