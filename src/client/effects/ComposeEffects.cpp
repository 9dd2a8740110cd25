#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/effects/PolishManager.h"
#include "client/objects/ClientObjectManager.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void ComposeEffects(GameManager& hub) {
    hub.polishManager = &hub.object.Child("Effects").Add<PolishManager>();
    hub.objectManager->Exploded.Add([&hub](Vector2 position, ObjectType type, float radius) {
        hub.polishManager->SpawnExplosion(position, type, radius);
    });
}

}  // namespace zandrel
