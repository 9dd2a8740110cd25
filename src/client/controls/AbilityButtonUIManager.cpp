/*
 * Turns clicks, keys and drags on ability buttons into actions of the local player. An ability is
 * aimed as a shot, placed as a building or used at once, and the same two questions decide this
 * for clicks and for touches. A touch runs from button down through drag updates to button up, and
 * shares the held button and whether it was dragged. A change of the game state or the removal of
 * the button ends it early.
 */
#include "client/controls/AbilityButtonUIManager.h"

#include <algorithm>
#include <array>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/controls/InputManager.h"
#include "client/controls/TactraManager.h"
#include "client/hud/AbilityButtonNEW.h"
#include "client/hud/AbilityButtonPanelNEW.h"
#include "client/objects/ClientObjectManager.h"
#include "client/player/PlayerHandler.h"
#include "client/tutorial/TutorialManager.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/InventoryUpdateEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

namespace {

/// In world units. Whoever drags less than this does not aim.
constexpr float DEAD_ZONE = 0.25F;

}  // namespace

AbilityButtonUIManager::AbilityButtonUIManager(GameManager& hub)
    : ClientManager(hub),
      countChanges(hub.objectManager->OwnedObjectCountChanged.Subscribe(
          [this](ObjectType type, int change) { ownedObjectCounts[type] += change; })),
      mapChanges(hub.NetworkGameStateChangedEvent.Subscribe([this](NetworkGameState, int) {
          // Counts are sums of changes, so they have to start from nothing again here.
          ownedObjectCounts.clear();
          droppedAbility = AbilityType::UNINITIALIZED;
      })),
      stateChanges(hub.GameStateChangedEvent.Subscribe([this](GameState) { ResetCurrentAbilityButton(); })) {}

// --- Questions ------------------------------------------------------------------------------------------------------

Color AbilityButtonUIManager::GetRarityColor(RarityType rarity) {
    constexpr std::array COLORS{0xFFFFFFU, 0xFFFFFFU, 0xB2FF66U, 0x66CBFFU, 0x9866FFU, 0xFFA566U, 0xFFE066U};
    const auto level = static_cast<std::size_t>(rarity);
    // Levels beyond the table get its last colour: 9 becomes index 6.
    return Color::Hex(COLORS[std::min(level, COLORS.size() - 1)]);
}

// Looks up without the index operator, which would add an entry for each type that is asked for.
int AbilityButtonUIManager::GetOwnedObjectCount(ObjectType type) const {
    const auto known = ownedObjectCounts.find(type);
    return known == ownedObjectCounts.end() ? 0 : known->second;
}

bool AbilityButtonUIManager::IsStaticAbility(AbilityType ability) const {
    return ability == AbilityType::WALL || ability == AbilityType::UNBUILD || ability == AbilityType::MARK ||
           (ability == AbilityType::BULLET_HOOK && gameManager.hookReplacesWall) ||
           Shared().gameData->IsDashVariantAbilityType(ability);
}

bool AbilityButtonUIManager::IsAbilityDroppable(AbilityType ability) const {
    // A lesson needs what it has given.
    return Shared().CanPickUpAndDropAbilities() && !Shared().UseSingleAbility() &&
           !gameManager.tutorialManager->IsTutorialActive() &&
           !Shared().gameData->IsStartingAbilityForAnyPlayerType(ability);
}

bool AbilityButtonUIManager::UseNextShotMode(AbilityType ability) const {
    // Decided before the game data is asked: the hook is aimed as a shot just where it replaces
    // the wall.
    if (ability == AbilityType::BULLET_HOOK) return gameManager.hookReplacesWall;
    if (ability == AbilityType::RAPID_FIRE_ARROW) return true;
    const GameData& data = *Shared().gameData;
    return (data.IsBulletAbility(ability) || data.DoesAbilityRequirePreciseAim(ability)) &&
           data.IsAbilityToChoose(ability);
}

// Callers ask UseNextShotMode first, so an ability that suits both is aimed as a shot.
bool AbilityButtonUIManager::UseBuildMode(AbilityType ability) const {
    const GameData& data = *Shared().gameData;
    const ObjectType built = data.GetSpawnedObjectTypeFromAbility(ability);
    return ability == AbilityType::UNBUILD || data.IsTerrainObjectType(built) || data.IsGameGridObjectType(built);
}

bool AbilityButtonUIManager::IsChosen(AbilityType ability) const {
    const PlayerHandler* player = gameManager.localPlayer;
    return player && (player->nextShotAbility == ability || player->IsBuilding(ability));
}

// --- Clicks and keys ------------------------------------------------------------------------------------------------

void AbilityButtonUIManager::OnAbilityButtonClicked(AbilityType ability) {
    PlayerHandler* player = gameManager.localPlayer;
    // A dash lasts as long as its button or key is held, which the movement asks for by itself.
    if (!player || Shared().gameData->IsDashVariantAbilityType(ability)) return;
    gameManager.audioManager->PlayUIClickSound();
    const bool isAlive = player->sharedPlayerComponent->playerState == PlayerState::ALIVE;
    const bool aimsByItself = Shared().AutoAimShotsOnly();
    if (isAlive && UseNextShotMode(ability)) {
        if (player->StartNextShotMode(ability) && aimsByItself) player->AutoAimAction(true);
    } else if (isAlive && UseBuildMode(ability)) {
        // Has to be asked before StartBuildMode, which may change the answer. The first click
        // begins building, the second one acts without further aiming.
        const bool isSecondClick = player->IsBuilding(ability);
        if (player->StartBuildMode(ability) && (isSecondClick || aimsByItself)) player->AutoAimAction(true);
    } else {
        player->UseAbility(ability);
    }
}

void AbilityButtonUIManager::TryToPressButtonIndex(int index) {
    const AbilityButtonNEW* button = abilityButtonPanel ? abilityButtonPanel->FindButton(index) : nullptr;
    if (button && !button->IsEmpty()) OnAbilityButtonClicked(button->abilityType);
}

// True means that the request is queued, not that the server has agreed.
bool AbilityButtonUIManager::TryDropAbility(AbilityType ability) {
    const PlayerHandler* player = gameManager.localPlayer;
    if (!player || !IsAbilityDroppable(ability)) return false;
    // The server is told what remains, not what goes.
    InventoryUpdateEvent kept{player->Abilities().currentAbilities};
    std::erase_if(kept.inventoryAbilities, [ability](const auto& held) { return held.abilityType == ability; });
    player->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(std::move(kept));
    gameManager.audioManager->PlaySound(SoundType::ABILITY_DROPPED);
    droppedAbility = ability;
    return true;
}

// --- A finger on a button -------------------------------------------------------------------------------------------

AbilityButtonNEW* AbilityButtonUIManager::GetAbilityButtonAtPoint(Vector2 screen) const {
    return abilityButtonPanel ? abilityButtonPanel->FindButtonAt(screen) : nullptr;
}

void AbilityButtonUIManager::OnAbilityButtonDown(AbilityButtonNEW& button) {
    // The button is borrowed, so its owner has to report its removal through
    // OnAbilityButtonRemoved while it still exists.
    currentAbilityButton = &button;
    isAbilityButtonDragged = false;
    button.Hold();
}

// To be called while a button is held. Once the drag has begun, further calls do nothing, so a
// mode is started once for each press.
void AbilityButtonUIManager::UpdateAbilityButtonAsAimstick(float dragDistanceWorld) {
    PlayerHandler* player = gameManager.localPlayer;
    if (isAbilityButtonDragged || !player || dragDistanceWorld <= DEAD_ZONE) return;
    const AbilityType ability = currentAbilityButton->abilityType;
    // For a player in any other state no mode begins, but the press still counts as a drag.
    if (player->sharedPlayerComponent->IsAliveOrSpawnOrRespawn()) {
        // While the mode cannot begin, the next frame tries again.
        if (UseNextShotMode(ability) && !player->StartNextShotMode(ability)) return;
        if (UseBuildMode(ability) && !player->StartBuildMode(ability)) return;
    }
    isAbilityButtonDragged = true;
}

void AbilityButtonUIManager::OnAbilityButtonUp(bool isTap) {
    if (!currentAbilityButton) return;
    PlayerHandler* player = gameManager.localPlayer;
    if (player && player->sharedPlayerComponent->IsAliveOrSpawnOrRespawn()) {
        // Comes before the reset, which would clear the mark of the drag that Release reads.
        Release(*player, currentAbilityButton->abilityType, isTap);
    }
    ResetCurrentAbilityButton();
}

void AbilityButtonUIManager::Release(PlayerHandler& player, AbilityType ability, bool isTap) {
    const TactraManager& touches = gameManager.inputManager->Touches();
    // Dropping goes first, or letting go over the drop area would also shoot or build. An ability
    // that cannot be dropped goes on as with any other release.
    if (isAbilityButtonDragged && abilityButtonPanel->IsOverDropArea() && TryDropAbility(ability)) {
        return player.CancelShotAndBuild();
    }
    // A drag is no tap, except where shots aim only by themselves: there every release counts as
    // one.
    isTap = (isTap && !isAbilityButtonDragged) || Shared().AutoAimShotsOnly();
    if (UseNextShotMode(ability)) {
        // A drag has begun this mode already, so letting go shoots where the stick points.
        // Otherwise a tap begins it and aims by itself.
        if (gameManager.isNextShotModeActive) return player.UseAbilityTowardsDirection(touches.aimstickDirection);
        if (isTap && player.StartNextShotMode(ability)) player.AutoAimAction(true);
    } else if (UseBuildMode(ability)) {
        // A stick within 0.25 of its centre counts as not aimed.
        if (player.IsBuilding(ability)) return player.EndBuildMode(touches.aimstickDirection.Length() <= DEAD_ZONE);
        if (!isTap || !player.StartBuildMode(ability)) return;
        // OnAbilityButtonUp also lets through who is spawning or respawning, so being alive is
        // asked separately.
        if (player.sharedPlayerComponent->playerState == PlayerState::ALIVE) {
            player.AutoAimAction(true);
        } else {
            player.EndBuildMode(false);  // who cannot build yet would shoot
        }
    } else if (!Shared().gameData->IsDashVariantAbilityType(ability)) {
        gameManager.audioManager->PlayUIClickSound();
        // Nothing is aimed here, so a drag that ends outside the drop area uses the ability just
        // like a tap.
        player.UseAbility(ability);
    }
}

void AbilityButtonUIManager::OnAbilityButtonRemoved(const AbilityButtonNEW& button) {
    // Other buttons may go without disturbing the one that is held.
    if (currentAbilityButton != &button) return;
    if (gameManager.localPlayer) gameManager.localPlayer->CancelShotAndBuild();
    ResetCurrentAbilityButton();
    // The finger may still be down, and its aim belonged to the button that is gone.
    gameManager.inputManager->Touches().CancelAim();
}

// May be called when no button is held, as on each change of the game state. The button must still
// exist, since it is told to let go.
void AbilityButtonUIManager::ResetCurrentAbilityButton() {
    if (!currentAbilityButton) return;
    currentAbilityButton->LetGo();
    currentAbilityButton = nullptr;
    isAbilityButtonDragged = false;
}

}  // namespace zandrel
