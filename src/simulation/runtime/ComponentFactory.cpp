/*
 * Turns the case number of a component definition's oneof into a component on an object. A
 * constant table pairs protobuf cases with instantiations of one small template function; the
 * lookup finds the row and calls its function on the object. The result comes back as a base
 * pointer, or null when no row matches. Nothing is configured here: the definition's values reach
 * the component only through its `UseComponentData`, which is left to the caller. The class
 * headers are included because instantiating the template needs the complete types.
 */
#include "simulation/runtime/ComponentFactory.h"

#include "ComponentData.pb.h"

#include "core/KindTable.h"
#include "simulation/combat/AbilityOverTimeComponent.h"
#include "simulation/combat/BulletComponent.h"
#include "simulation/combat/OrbComponent.h"
#include "simulation/creatures/AIComponent.h"
#include "simulation/match/DynamicTeamChooserComponent.h"
#include "simulation/match/GameModeComponent.h"
#include "simulation/match/PlayerSetEndCondition.h"
#include "simulation/match/PoisonCloudManagerComponent.h"
#include "simulation/match/RoyaleEndCondition.h"
#include "simulation/match/ServerDefenseCrystalComponent.h"
#include "simulation/match/ServerDefenseSpawnerComponent.h"
#include "simulation/match/ShutdownComponent.h"
#include "simulation/match/SpawnPlayersComponent.h"
#include "simulation/match/StaticTeamChooserComponent.h"
#include "simulation/match/TimerEndCondition.h"
#include "simulation/objects/ServerAIGeneratorBuildableComponent.h"
#include "simulation/objects/ServerDecorationBreakableComponent.h"
#include "simulation/objects/ServerDecorationBuildableComponent.h"
#include "simulation/objects/ServerDoorBlockerBuildableComponent.h"
#include "simulation/objects/ServerDoorSensorBuildableComponent.h"
#include "simulation/objects/ServerDroppedItemBuildableComponent.h"
#include "simulation/objects/ServerExplodingBarrelBuildableComponent.h"
#include "simulation/objects/ServerGoldMineBuildableComponent.h"
#include "simulation/objects/ServerHiddenMineBuildableComponent.h"
#include "simulation/objects/ServerInGameChestBuildableComponent.h"
#include "simulation/objects/ServerLootBuildableComponent.h"
#include "simulation/objects/ServerMainTowerComponent.h"
#include "simulation/objects/ServerMarkComponent.h"
#include "simulation/objects/ServerPoisonCloudBuildableComponent.h"
#include "simulation/objects/ServerPoisonTrapBuildableComponent.h"
#include "simulation/objects/ServerPortalBuildableComponent.h"
#include "simulation/objects/ServerPushTrapBuildableComponent.h"
#include "simulation/objects/ServerResourceBuildableComponent.h"
#include "simulation/objects/ServerRetractableTurretBuildableComponent.h"
#include "simulation/objects/ServerSlowTrapBuildableComponent.h"
#include "simulation/objects/ServerSpikeTrapBuildableComponent.h"
#include "simulation/objects/ServerStrongWallBuildableComponent.h"
#include "simulation/objects/ServerTerrainBuildableComponent.h"
#include "simulation/objects/ServerTotemBuildableComponent.h"
#include "simulation/objects/ServerTridentPickupComponent.h"
#include "simulation/objects/ServerTurretBuildableComponent.h"
#include "simulation/objects/ServerWallBuildableComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/SensorComponent.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

using Definition = ::ComponentData::ComponentData;
using AddToObject = IOComponent* (*)(ZandrelObject&);

// Gives component classes one common function signature, so that their addresses fit into a single
// array of plain function pointers. The class has to derive from `IOComponent`, or the returned
// pointer does not convert and the row fails to compile. Which class is meant is fixed by the
// template argument, so no type information is needed when the function is called.
template <class Component>
IOComponent* Add(ZandrelObject& object) {
    // The object hands out a reference, so the pointer made from it is not null. The component
    // stays with its object, and the caller only borrows it.
    return &object.AddComponent<Component>();
}

/// A new kind of component is a class and a line here.
constexpr KindRow<Definition::ComponentDataCase, AddToObject> ROWS[] = {
    {Definition::kPhysicsComponent, Add<PhysicsComponent>},
    {Definition::kSensorComponent, Add<SensorComponent>},
    {Definition::kObjectNetworkComponent, Add<ObjectNetworkHandler>},
    {Definition::kPlayerComponent, Add<PlayerComponent>},
    {Definition::kBulletComponent, Add<BulletComponent>},
    {Definition::kAiComponent, Add<AIComponent>},
    {Definition::kOrbComponent, Add<OrbComponent>},
    {Definition::kAbilityOverTimeComponent, Add<AbilityOverTimeComponent>},
    {Definition::kAiGeneratorComponent, Add<ServerAIGeneratorBuildableComponent>},
    {Definition::kDecorationBreakableComponent, Add<ServerDecorationBreakableComponent>},
    {Definition::kDecorationComponent, Add<ServerDecorationBuildableComponent>},
    {Definition::kDoorBlockerComponent, Add<ServerDoorBlockerBuildableComponent>},
    {Definition::kDoorSensorComponent, Add<ServerDoorSensorBuildableComponent>},
    {Definition::kDroppedItemComponent, Add<ServerDroppedItemBuildableComponent>},
    {Definition::kExplodingBarrelComponent, Add<ServerExplodingBarrelBuildableComponent>},
    {Definition::kGoldMineComponent, Add<ServerGoldMineBuildableComponent>},
    {Definition::kHiddenMineComponent, Add<ServerHiddenMineBuildableComponent>},
    {Definition::kInGameChestComponent, Add<ServerInGameChestBuildableComponent>},
    {Definition::kLootComponent, Add<ServerLootBuildableComponent>},
    {Definition::kMainTowerComponent, Add<ServerMainTowerComponent>},
    {Definition::kMarkComponent, Add<ServerMarkComponent>},
    {Definition::kPoisonCloudComponent, Add<ServerPoisonCloudBuildableComponent>},
    {Definition::kPoisonTrapComponent, Add<ServerPoisonTrapBuildableComponent>},
    {Definition::kPortalComponent, Add<ServerPortalBuildableComponent>},
    {Definition::kPushTrapComponent, Add<ServerPushTrapBuildableComponent>},
    {Definition::kResourceComponent, Add<ServerResourceBuildableComponent>},
    {Definition::kRetractableTurretComponent, Add<ServerRetractableTurretBuildableComponent>},
    {Definition::kSlowTrapComponent, Add<ServerSlowTrapBuildableComponent>},
    {Definition::kSpikeTrapComponent, Add<ServerSpikeTrapBuildableComponent>},
    {Definition::kStrongWallComponent, Add<ServerStrongWallBuildableComponent>},
    {Definition::kTerrainComponent, Add<ServerTerrainBuildableComponent>},
    {Definition::kTotemComponent, Add<ServerTotemBuildableComponent>},
    {Definition::kTridentPickupComponent, Add<ServerTridentPickupComponent>},
    {Definition::kTurretComponent, Add<ServerTurretBuildableComponent>},
    {Definition::kWallComponent, Add<ServerWallBuildableComponent>},
    {Definition::kDefenseCrystalComponent, Add<ServerDefenseCrystalComponent>},
    {Definition::kDefenseSpawnerComponent, Add<ServerDefenseSpawnerComponent>},
    {Definition::kDynamicTeamChooserComponent, Add<DynamicTeamChooserComponent>},
    {Definition::kStaticTeamChooserComponent, Add<StaticTeamChooserComponent>},
    {Definition::kGameModeComponent, Add<GameModeComponent>},
    {Definition::kTimerEndConditionComponent, Add<TimerEndCondition>},
    {Definition::kPlayerSetEndConditionComponent, Add<PlayerSetEndCondition>},
    {Definition::kRoyaleEndConditionComponent, Add<RoyaleEndCondition>},
    {Definition::kSpawnPlayersComponent, Add<SpawnPlayersComponent>},
    {Definition::kShutdownComponent, Add<ShutdownComponent>},
    {Definition::kPoisonCloudManagerComponent, Add<PoisonCloudManagerComponent>},
};
// The table takes the array itself as a template argument, which works because the array is a
// constant at namespace scope. Both are constant expressions, so there is no start-up order to
// mind and nothing to change at run time. A case that vanishes from the schema breaks the build at
// its row instead of failing in a lookup.
constexpr KindTable<ROWS> COMPONENTS;

}  // namespace

// The case arrives as a plain int, which keeps the generated protobuf types out of the header. For
// example, the number of `kPhysicsComponent` finds the row with `Add<PhysicsComponent>`, and the
// object's physics component comes back. A definition with no component set has protobuf's case 0,
// for which there is no row, so the result is null.
IOComponent* AddComponentForCase(ZandrelObject& object, int componentCase) {
    // The lookup gives a pointer to the stored function pointer, not the function itself. That is
    // how a missing row can be told apart, and why it is dereferenced once before the call.
    const AddToObject* add = COMPONENTS.Find(static_cast<Definition::ComponentDataCase>(componentCase));
    // An unknown case leaves the object untouched and is not logged here, so the caller has to
    // test for null before it configures the component.
    return add ? (*add)(object) : nullptr;
}

}  // namespace zandrel
