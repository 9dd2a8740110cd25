/*
 * Sets the session's unlock flags and raises the inventory signal so that its listeners look
 * again; what the player owns is not changed here.
 */
#include "client/collection/UnlockOverrides.h"

#include "client/app/GameManager.h"
#include "client/metagame/MetagameManager.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void UnlockOverrides::UnlockAllGuardians(GameManager& hub) {
    hub.unlockOverrides->guardians = true;
    hub.metagameManager->InventoryChangedEvent.Raise();
}

void UnlockOverrides::UnlockAllAbilities(GameManager& hub) {
    hub.unlockOverrides->abilities = true;
    hub.metagameManager->InventoryChangedEvent.Raise();
}

bool IsSkinUnlocked(GameManager& hub, MetaID character, int skin) {
    // The guardians flag covers looks too; with it set the inventory is not asked.
    return hub.unlockOverrides->guardians || hub.metagameManager->IsSkinUnlockedForCharacter(character, skin);
}

}  // namespace zandrel
