#pragma once

#include "client/buildables/HiddenTrapBehavior.h"

namespace zandrel {

/// Shows while it springs where it pushes to.
class PushTrapBehavior final : public HiddenTrapBehavior {
public:
    void OnCreated() override;

protected:
    void OnSpawned() override;
    void SetTrapActive(bool isActive) override;

private:
    SpriteRenderer* arrowSpriteRenderer = nullptr;
};

}  // namespace zandrel
