#include "simulation/runtime/ComponentFactory.h"

#include "ComponentData.pb.h"

#include "core/KindTable.h"
#include "simulation/combat/AbilityOverTimeComponent.h"
#include "simulation/combat/BulletComponent.h"
#include "simulation/combat/OrbComponent.h"
#include "simulation/creatures/AIComponent.h"
#include "simulation/physics/PhysicsComponent.h"
#include "simulation/physics/SensorComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

using Definition = ::ComponentData::ComponentData;
using AddToObject = IOComponent* (*)(ZandrelObject&);

template <class Component>
IOComponent* Add(ZandrelObject& object) {
    return &object.AddComponent<Component>();
}

/// A new kind of component is a class and a line here.
constexpr KindTable<Definition::ComponentDataCase, AddToObject> COMPONENTS({
    {Definition::kPhysicsComponent, Add<PhysicsComponent>},
    {Definition::kSensorComponent, Add<SensorComponent>},
    {Definition::kObjectNetworkComponent, Add<ObjectNetworkHandler>},
    {Definition::kPlayerComponent, Add<PlayerComponent>},
    {Definition::kBulletComponent, Add<BulletComponent>},
    {Definition::kAiComponent, Add<AIComponent>},
    {Definition::kOrbComponent, Add<OrbComponent>},
    {Definition::kAbilityOverTimeComponent, Add<AbilityOverTimeComponent>},
});

}  // namespace

IOComponent* AddComponentForCase(ZandrelObject& object, int componentCase) {
    const AddToObject* add = COMPONENTS.Find(static_cast<Definition::ComponentDataCase>(componentCase));
    return add ? (*add)(object) : nullptr;
}

}  // namespace zandrel
