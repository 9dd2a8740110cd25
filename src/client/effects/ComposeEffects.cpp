/*
 * Creates the three effect managers on children of the hub and enters them there, then has
 * explosions drawn as the object manager reports them. The object manager must already be set.
 */
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/effects/DecalManager.h"
#include "client/effects/PolishManager.h"
#include "client/effects/VisualEffectManager.h"
#include "client/objects/ClientObjectManager.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void ComposeEffects(GameManager& hub) {
    hub.polishManager = &hub.object.Child("Effects").Add<PolishManager>();
    hub.decalManager = &hub.object.Child("Decals").Add<DecalManager>();
    hub.visualEffectManager = &hub.object.Child("Abilities").Add<VisualEffectManager>();
    // The hub is held by reference and must outlive this subscription.
    hub.objectManager->Exploded.Add([&hub](Vector2 position, ObjectType type, float radius) {
        hub.polishManager->SpawnExplosion(position, type, radius);
    });
}

}  // namespace zandrel
