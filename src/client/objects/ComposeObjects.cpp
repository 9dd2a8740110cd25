/*
 * Puts three parts on the hub and adds FirstPassSpawnManager last, since its routine uses
 * hub.scaveno and hub.prefabManager, so both pointers stand before that routine can run.
 */
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/ClientPrefabManager.h"
#include "client/objects/FirstPassSpawnManager.h"
#include "client/objects/Scaveno.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void ComposeObjects(GameManager& hub) {
    hub.scaveno = &hub.object.Child("Scaveno").Add<Scaveno>();
    hub.prefabManager = hub.Make<ClientPrefabManager>(hub);
    hub.objectManager = hub.Make<ClientObjectManager>(hub);
    hub.object.Child("FirstPass").Add<FirstPassSpawnManager>();
}

}  // namespace zandrel
