#pragma once

#include "schema/Types.h"
#include "simulation/runtime/IOComponent.h"

namespace zandrel {

/// Uses an ability again and again while its player charges.
class AbilityOverTimeComponent : public IOComponent {
public:
    void UseComponentData(const ::ComponentData::ComponentData& data) override;
    void OnAddedToScene() override { framesTilActivation = 0; }
    void FixedUpdate() override;

private:
    AbilityType abilityType = AbilityType::UNINITIALIZED;
    int framesTilActivation = 0;
};

}  // namespace zandrel
