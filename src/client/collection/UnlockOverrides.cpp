#include "client/collection/UnlockOverrides.h"

#include "client/app/GameManager.h"
#include "client/metagame/MetagameManager.h"
#include "engine/scene/Scene.h"

namespace zandrel {

UnlockOverrides& UnlockOverrides::Of(GameManager& hub) {
    return hub.scene.System<UnlockOverrides>();
}

void UnlockOverrides::UnlockAllGuardians(GameManager& hub) {
    Of(hub).guardians = true;
    hub.metagameManager->InventoryChangedEvent.Raise();
}

void UnlockOverrides::UnlockAllAbilities(GameManager& hub) {
    Of(hub).abilities = true;
    hub.metagameManager->InventoryChangedEvent.Raise();
}

bool IsSkinUnlocked(GameManager& hub, MetaID character, int skin) {
    return UnlockOverrides::Of(hub).guardians || hub.metagameManager->IsSkinUnlockedForCharacter(character, skin);
}

}  // namespace zandrel
