/*
 * Writes debugging facts about a running match to the log: a list of the objects in the world
 * scene, and a cross-check of one object against the bodies in the physics world. It changes
 * nothing in the match.
 */
#include "simulation/runtime/ServerDebugManager.h"

#include "core/LoggerBase.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "schema/Names.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

void ServerDebugManager::PrintSummaryState() {
    for (const ZandrelObject* object : zandrelManager.worldScene.GetObjects())
        Log().Debug("{0} type: {1}", object->serverObjectID, NameOf(object->objectType));
}

void ServerDebugManager::DebugPrintServerObjectID(std::uint16_t serverObjectID) {
    const ZandrelObject* object = zandrelManager.GetServerObject(serverObjectID);
    if (!object || !object->physics) return;
    // The link is tested from both ends, the body's owner and the component's body pointer. When
    // they agree, one body gives both messages; a message on its own shows a body that only one
    // side still knows. Bodies without an owner are skipped, since the messages ask the owner for
    // its id.
    for (const KessBody* body : Shared().kessamarManager->world->Bodies()) {
        const IKessamarPhysicsComponent* owner = body->userData;
        if (!owner) continue;
        if (owner == object->physics) {
            Log().Warn(
                "KessamarManager ZandrelManager DebugPrintServerObjectID found body with same physicscomponent with "
                "id: {0} and objecttype: {1}",
                owner->GetServerID(), NameOf(owner->GetObjectType()));
        }
        if (body == object->physics->body) {
            Log().Warn(
                "KessamarManager ZandrelManager DebugPrintServerObjectID found object with same kessbody with id: {0} "
                "and objecttype: {1}",
                owner->GetServerID(), NameOf(owner->GetObjectType()));
        }
    }
}

}  // namespace zandrel
