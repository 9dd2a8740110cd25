/*
 * Extends the hidden trap with a particle child that it updates each frame.
 */
#pragma once

#include "client/buildables/HiddenTrapBehavior.h"

namespace zandrel {

class Particles;

/// Bubbles.
class PoisonTrapBehavior final : public HiddenTrapBehavior {
public:
    void OnCreated() override;
    void OnFrame() override;

private:
    Particles* bubbles = nullptr;
};

}  // namespace zandrel
