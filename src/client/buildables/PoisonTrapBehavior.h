#pragma once

#include "client/buildables/HiddenTrapBehavior.h"

namespace zandrel {

/// Bubbles.
class PoisonTrapBehavior final : public HiddenTrapBehavior {
public:
    void OnCreated() override;
};

}  // namespace zandrel
