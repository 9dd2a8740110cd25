/*
 * Turns creation events into live objects with an id, components, children and a place in the
 * scene. CreateObject checks position and pool, completes the event with an id and a team, has
 * CreateGameObjectFromData build the object, and adds it to the scene. Loot, pickups and dropped
 * items only fill in an event and then take that same path, unless the match is changing state.
 * Removal takes an object out of the scene, announces it, and has the cell cost at its position
 * refreshed.
 */
#include "simulation/runtime/ServerObjectManager.h"

#include <stdexcept>

#include "ObjectData.pb.h"

#include "core/Format.h"
#include "core/LoggerBase.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"
#include "simulation/match/DefenseModeManager.h"
#include "simulation/match/ServerSpawnManager.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/objects/ServerDroppedItemBuildableComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ComponentFactory.h"
#include "simulation/runtime/ServerObjectPoolManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

/// Something that lies there for every team.
CreateObjectEvent NobodysObject(ObjectType type, KessVec2 spot, float time) {
    // The owner keeps the event's default; callers that need one, such as CreateTridentPickup, set
    // it afterwards.
    CreateObjectEvent event;
    event.objectType = type;
    event.startSimulationTime = time;
    event.xStartPosition = spot.x;
    event.yStartPosition = spot.y;
    event.teamID = SharedGameManager::NO_TEAM_ID;
    event.metaLevel = 1;
    return event;
}

}  // namespace

// Recurses through AddChildrenFromObjectData, which calls back here with the new object as parent.
// Nothing in this pair limits the depth, so a definition must not name its own type among its
// descendants.
ZandrelObject* ServerObjectManager::CreateGameObjectFromData(std::uint16_t id, ObjectType type, std::uint16_t teamID,
                                                             KessVec2 position, float rotation,
                                                             const CreateObjectEvent& creationEvent,
                                                             ZandrelObject* parent,
                                                             const ::ObjectData::ObjectData* overrideDefinition) {
    // An override replaces only the definition. The pool is still found by type, so an overridden
    // type needs a pool as well.
    const ::ObjectData::ObjectData* definition =
        overrideDefinition ? overrideDefinition : Shared().configurationManager->FindObjectData(type);
    OPool<ZandrelObject>* pool = zandrelManager.objectPoolManager->GetPool(type);
    if (!definition || !pool) return nullptr;

    // The identity has to be complete before components and children are added, because the
    // children read team, transform and creation event from this object. The event is copied, so
    // later changes to the caller's event do not reach the object.
    ZandrelObject& object = pool->Spawn([&](ZandrelObject& spawned) {
        spawned.Setup(zandrelManager, definition->shouldupdate(), definition->shouldfixedupdate(),
                      definition->shouldhalfsecondupdate());
        spawned.serverObjectID = id;
        spawned.objectType = type;
        spawned.teamID = teamID;
        spawned.transform = {position, rotation};
        spawned.creationEvent = std::make_unique<CreateObjectEvent>(creationEvent);
    });
    if (parent) parent->AddChild(object);
    AddComponentsFromObjectData(object, *definition);
    AddChildrenFromObjectData(object, *definition);
    // The orb's network handler is looked for only now, when the components from the definition
    // are in place. The orb's creation time is the present server time, not the start time in the
    // event.
    if (type == ObjectType::ORB_DAMAGE && object.networkHandler) {
        object.networkHandler->sharedAbilityHandler->SetStatisticValue(StatisticType::CREATION_TIME,
                                                                       zandrelManager.serverTime);
    }
    return &object;
}

void ServerObjectManager::AddComponentsFromObjectData(ZandrelObject& object,
                                                      const ::ObjectData::ObjectData& definition) {
    for (const auto& data : definition.components())
        AddComponentFromComponentData(object, data);
}

IOComponent* ServerObjectManager::AddComponentFromComponentData(ZandrelObject& object,
                                                                const ::ComponentData::ComponentData& data) {
    // The case that is set in the data picks the component. When it yields none, the data is
    // skipped and the caller gets null.
    IOComponent* component = AddComponentForCase(object, data.componentData_case());
    if (component) component->UseComponentData(data);
    return component;
}

void ServerObjectManager::AddChildrenFromObjectData(ZandrelObject& object, const ::ObjectData::ObjectData& definition) {
    for (const int childType : definition.childobjecttypes()) {
        // A child gets its own id but the parent's team, position and rotation. Its stored
        // creation event is a copy of the parent's: if the parent has id 40 and the child 41, the
        // child's event still says 40 and still names the parent's type.
        CreateGameObjectFromData(zandrelManager.GetNewServerObjectID(), static_cast<ObjectType>(childType),
                                 object.teamID, object.transform.position, object.transform.rotation,
                                 *object.creationEvent, &object);
    }
}

ZandrelObject* ServerObjectManager::CreateObject(CreateObjectEvent& event) {
    const ObjectType type = event.objectType;
    const KessVec2 start{event.xStartPosition, event.yStartPosition};
    // Objects from the map template are exempt: they may stand outside the boundary, and no cell
    // cost is refreshed for each of them.
    const bool isBuiltInPlay = Data().IsBuiltObjectType(type) && !event.isFromMapTemplate;
    if (isBuiltInPlay && !Shared().gridManager->IsWithinBoundary(start)) {
        Log().Warn("CreateObject, trying to create an object outside the boundary. type:{0} position: {1} ownerID: {2}",
                   NameOf(type), start.ToString(), event.ownerID);
        return nullptr;
    }
    // Checked before an id is drawn, so a type without a pool uses up no id and leaves the event
    // as it was.
    if (!zandrelManager.objectPoolManager->HasPool(type)) {
        Log().Warn("CreateObject objectType: {0} not in allPools", NameOf(type));
        return nullptr;
    }

    // Overwrites whatever id the caller had put into the event.
    event.serverObjectID = zandrelManager.GetNewServerObjectID();
    // Zero means that the caller named no team, so the owner's team is looked up. Teamless types
    // keep their zero.
    if (event.teamID == 0 && !Data().IsTeamless(type)) {
        event.teamID = zandrelManager.serverTeamManager->GetTeamID(event.ownerID);
    }
    // Has to happen before the object is built, since the object takes its team from the event and
    // keeps a copy of it. Type and start position were read earlier, so a change to those in the
    // event would no longer move or convert the object.
    Shared().AdjustOwnershipIfNecessary(event);
    ZandrelObject* object = CreateGameObjectFromData(event.serverObjectID, type, event.teamID, start, 0, event);
    if (!object) return nullptr;
    zandrelManager.worldScene.Add(*object);

    if (isBuiltInPlay) zandrelManager.defenseModeManager->RefreshCellCost(start, true);
    // When the owner is not a player in the match, the object exists but is counted for nobody.
    if (Data().IsCountedObjectType(type)) {
        if (PlayerComponent* owner = zandrelManager.GetPlayerComponent(event.ownerID)) owner->AddOwnedObject(*object);
    }
    if (Shared().configurationManager->GetObjectData(type).alwaysinformplayers()) {
        zandrelManager.networkManager->RegisterObjectAlwaysInformPlayers(event);
    }
    return object;
}

// Builds the event from the present server time and the type's start statistics. The event is
// local, so the new id can be read only from the returned object. The meta level is narrowed to
// eight bits and has to lie within 0 to 255.
ZandrelObject* ServerObjectManager::CreateObject(ObjectType type, std::uint16_t ownerID, std::uint16_t teamID,
                                                 KessVec2 position, int metaLevel) {
    CreateObjectEvent event;
    event.objectType = type;
    event.ownerID = ownerID;
    event.teamID = teamID;
    event.startSimulationTime = zandrelManager.serverTime;
    event.statistics = Data().GetAllStartStatsForObjectType(type);
    event.xStartPosition = position.x;
    event.yStartPosition = position.y;
    event.metaLevel = static_cast<std::uint8_t>(metaLevel);
    return CreateObject(event);
}

std::uint16_t ServerObjectManager::CreateServerBuildableObject(CreateObjectEvent& event) {
    const ZandrelObject* object = CreateObject(event);
    // The caller receives just an id, which cannot express a failure, so every null from
    // CreateObject becomes an exception that carries the event's text.
    if (!object) {
        throw std::runtime_error(
            Format("Error creating object based on CreateObjectEvent: {0}", UpdateEvent(event).ToString()));
    }
    return object->serverObjectID;
}

void ServerObjectManager::CreateLoot(const std::vector<StatisticValue>& statistics, KessVec2 position) {
    if (zandrelManager.changingState) return;
    if (statistics.empty()) {
        Log().Warn("ZandrelManager CreateLoot() called with null or empty statistics");
        return;
    }
    const KessVec2 spot = zandrelManager.serverSpawnManager->GetRandomGridPositionAround(position, 0.25F, 1.0F);
    CreateObjectEvent event = NobodysObject(ObjectType::LOOT, spot, zandrelManager.serverTime);
    event.statistics = statistics;
    CreateObject(event);
}

void ServerObjectManager::CreateCopiesOfLoot(const std::vector<StatisticValue>& statistics, KessVec2 position,
                                             int copies) {
    // Each copy draws its own random spot, so the copies scatter. A count of zero or less creates
    // nothing.
    for (int copy = 0; copy < copies; ++copy)
        CreateLoot(statistics, position);
}

void ServerObjectManager::CreateTridentPickup(KessVec2 position, std::uint16_t ownerID) {
    if (zandrelManager.changingState) return;
    const KessVec2 spot = zandrelManager.serverSpawnManager->GetRandomGridPositionAround(position, 0, 0.75F);
    CreateObjectEvent event = NobodysObject(ObjectType::PICKUP_TRIDENT, spot, zandrelManager.serverTime);
    event.ownerID = ownerID;
    CreateObject(event);
}

void ServerObjectManager::CreateDroppedItem(MetaID item, KessVec2 position, KessVec2 positionAdjustment, int metaLevel,
                                            int usesRemaining, std::uint16_t previousOwner) {
    if (zandrelManager.changingState) return;
    if (item == MetaID::UNINITIALIZED) {
        Log().Warn("ZandrelManager CreateDroppedItem() called with UNINITIALIZED item");
        return;
    }
    // An adjustment of zero on both axes means that no spot was chosen, and a random one nearby is
    // drawn. Any other value is exact: position (5, 5) with adjustment (1, 0) drops the item at
    // (6, 5).
    const bool isAdjusted = positionAdjustment.x != 0 || positionAdjustment.y != 0;
    const KessVec2 spot = isAdjusted
                              ? position + positionAdjustment
                              : zandrelManager.serverSpawnManager->GetRandomGridPositionAround(position, 1.02F, 2.02F);
    CreateObjectEvent event = NobodysObject(ObjectType::DROPPED_ITEM, spot, zandrelManager.serverTime);
    event.statistics = Data().GetAllStartStatsForObjectType(ObjectType::DROPPED_ITEM);
    event.metaLevel = static_cast<std::uint8_t>(metaLevel);
    event.subItems = {item};
    // Zero remaining uses means that the caller has no number, and the ability's own number
    // applies. With 0 passed and an ability of 3 uses the item carries 3; if the ability has 0
    // too, the statistic is left out altogether.
    const int uses = usesRemaining != 0
                         ? usesRemaining
                         : Data().GetNumUsesForAbility(Shared().configurationManager->GetAbilityType(item));
    if (uses != 0) event.statistics.push_back({StatisticType::USES_REMAINING, static_cast<float>(uses)});

    ZandrelObject* object = CreateObject(event);
    // A previous owner of zero stands for nobody, and the component's record of the last drop is
    // then left alone.
    if (!object || previousOwner == 0) return;
    if (auto* dropped = object->GetComponent<ServerDroppedItemBuildableComponent>()) {
        dropped->lastDroppedBy = previousOwner;
        dropped->lastDroppedAt = zandrelManager.serverTime;
    }
}

void ServerObjectManager::RemoveObjectFromScene(ZandrelObject& object) {
    // Compares the object itself and not just its id, so an object whose id now leads elsewhere,
    // or nowhere, cannot take another one out of the scene.
    if (zandrelManager.GetServerObject(object.serverObjectID) != &object) {
        Log().Warn(
            "ZandrelManager RemoveObjectFromScene trying to remove object not in serverObjects: iogo.serverobjectid: "
            "{0} type: {1} transform.position: {2}",
            object.serverObjectID, NameOf(object.objectType), object.transform.position.ToString());
        return;
    }
    // A second call for an object that is already on its way out must not announce its deletion
    // again.
    if (object.markedForDeletion) return;
    zandrelManager.worldScene.Remove(object);
    const KessVec2 position = object.transform.position;
    Shared().NotifyOfObjectDeletion(object.serverObjectID, position, object.objectType);
    if (!zandrelManager.changingState) zandrelManager.defenseModeManager->RefreshCellCost(position, true);
}

}  // namespace zandrel
