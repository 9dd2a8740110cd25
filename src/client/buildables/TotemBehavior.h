#pragma once

#include "client/objects/BuildableBehavior.h"

namespace zandrel {

class EffectArea;

/// Does something to all around it, and shows how far it reaches.
class TotemBehavior final : public BuildableBehavior {
public:
    void OnCreated() override;

protected:
    void OnAddedToScene() override;

private:
    EffectArea* area = nullptr;
};

}  // namespace zandrel
