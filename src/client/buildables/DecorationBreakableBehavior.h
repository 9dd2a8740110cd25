#pragma once

#include "client/buildables/DecorationBehavior.h"

namespace zandrel {

class Particles;

/// Breaks once, and lets everybody pass from then on.
class DecorationBreakableBehavior final : public DecorationBehavior {
public:
    void OnCreated() override;
    void StatisticsChanged() override;

protected:
    void ResetState() override;

private:
    void Break();
    void Burst();

    Particles* shards = nullptr;
    bool isBroken = false;
};

}  // namespace zandrel
