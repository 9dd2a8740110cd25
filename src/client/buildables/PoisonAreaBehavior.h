#pragma once

#include "client/objects/BuildableBehavior.h"

namespace zandrel {

class EffectArea;

/// A cloud as large as its poison reaches.
class PoisonAreaBehavior final : public BuildableBehavior {
public:
    void OnCreated() override;

protected:
    void OnAddedToScene() override;

private:
    EffectArea* area = nullptr;
};

}  // namespace zandrel
