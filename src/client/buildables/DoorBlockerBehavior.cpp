/*
 * Keeps a door in step with its DOOR_IS_OPEN statistic. StatisticsChanged compares it with isOpen
 * and calls SetDoorIsOpen only when they differ, so a change of another statistic does not repeat
 * the sound.
 */
#include "client/buildables/DoorBlockerBehavior.h"

#include "client/app/GameManager.h"
#include "client/app/SoundType.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/DecorationBits.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/KessExtensions.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "client/player/PlayerHandler.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

void DoorBlockerBehavior::ResetState() {
    BuildableBehavior::ResetState();
    // Closed is the starting point, so a door that is open from the start still counts as a change
    // and gets its open look.
    isOpen = false;
}

void DoorBlockerBehavior::OnSpawned() {
    BuildableBehavior::OnSpawned();
    const auto& event = identity->creationEvent;
    // Set in both cases, so that an object used again does not keep the flip of its former door.
    graphicsHandler->SetFlipX(event && DecorationBits(event->extraBits).flipX);
}

void DoorBlockerBehavior::StatisticsChanged() {
    BuildableBehavior::StatisticsChanged();
    const bool open = Statistic(StatisticType::DOOR_IS_OPEN) == 1;
    if (open != isOpen) SetDoorIsOpen(open);
}

void DoorBlockerBehavior::SetDoorIsOpen(bool open) {
    isOpen = open;
    SetSolid(!open);
    gameManager.objectManager->SetOpaque(ToKess(Position()), !open);
    ShowLook(open ? "open" : "");
    const PlayerHandler* own = gameManager.localPlayer;
    // By now the door has changed fully; only the sound is left out while the local player still
    // chooses where to spawn. Without a local player it is played.
    if (own && own->sharedPlayerComponent->playerState == PlayerState::CHOOSING_SPAWN) return;
    PlaySound(open ? SoundType::DOOR_OPEN : SoundType::DOOR_CLOSE);
}

}  // namespace zandrel
