// Dashes, what hides under the ground, and attacks that carry the player along.

#include "client/app/GameManager.h"
#include "client/controls/InputManager.h"
#include "client/objects/AnimationHandler.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/KessExtensions.h"
#include "client/player/PlayerHandler.h"
#include "client/player/PlayerNews.h"
#include "engine/platform/Device.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

namespace {

/// Less than this does not last for a step.
constexpr float LEAST_DASH_TIME = 2;

}  // namespace

void PlayerHandler::SetIsDashing() {
    if (!gameManager.inputManager->IsDashInputActive()) return SetDash(false);
    PlayerMessageType refusal = PlayerMessageType::UNINITIALIZED;
    // Only the first reason that applies is shown, so a cooldown hides that the player stands
    // still.
    if (Abilities().CanUseAbility(dashVariantAbilityType) != SharedAbilityHandler::UseAbilityReturnType::SUCCESS) {
        refusal = PlayerMessageType::COOLDOWN;
    } else if (commandVelocity == Vector2{}) {
        refusal = PlayerMessageType::MUST_BE_MOVING;
    } else if (Type() == ObjectType::DIGGER && !CanDigHere()) {
        refusal = PlayerMessageType::CANT_DIG_HERE;
    }
    if (refusal != PlayerMessageType::UNINITIALIZED) {
        ShowErrorText(refusal);
        // This also ends a dash that is running, for example when a DIGGER comes to water or the
        // player stops moving.
        SetDash(false);
    } else if (usingDashAbility || Statistic(StatisticType::DASH_TIME) > LEAST_DASH_TIME) {
        // Starting needs more than LEAST_DASH_TIME, going on does not. With 1.5 left a running
        // dash lasts, but a new one does not begin, and no refusal is shown.
        SetDash(true);
    }
}

bool PlayerHandler::CanDigHere() const {
    // Only the lowest 8 bits of a cell name its terrain. A value of 0x0203 is compared as 0x03,
    // and the upper bits are ignored.
    const auto terrain = static_cast<TerrainType>(Shared().gridManager->terrainGrid.Get(ToKess(Position())) & 0xFFU);
    return terrain != TerrainType::WATER && terrain != TerrainType::NO_BUILD_BLUE &&
           terrain != TerrainType::NO_BUILD_RED;
}

void PlayerHandler::SetDash(bool dashes) {
    // Sound, digging and vibration follow only when the state really changes, so SetIsDashing may
    // repeat the same wish as often as it likes.
    if (std::exchange(usingDashAbility, dashes) == dashes) return;
    if (dashes) PlayAbilitySound(AbilityType::DASH);
    if (Type() == ObjectType::DIGGER) dashes ? StartDigging() : StopDigging();
    Vibrate(Haptic::LIGHT);
}

void PlayerHandler::StartDigging() {
    // The statistic and the way bullets pass through belong together. StopDigging has to take back
    // both, while a cancelled shot or building does not return.
    Abilities().SetStatisticValue(StatisticType::DIGGING, 1);
    SetBulletPassThrough(true);
    CancelShotAndBuild();
    if (animationHandler) animationHandler->ChangeAnimationState(AnimationState::GONE, true, false);
    gameManager.playerNews->EffectNeeded.Raise(*this, PlayerNews::Effect::DIGGER_VANISHED);
}

void PlayerHandler::StopDigging() {
    Abilities().SetStatisticValue(StatisticType::DIGGING, 0);
    SetBulletPassThrough(false);
    gameManager.playerNews->EffectNeeded.Raise(*this, PlayerNews::Effect::DIGGER_APPEARED);
}

void PlayerHandler::EnterGhostForm() {
    // This pairs with ExitGhostForm in the same way as digging does, but it raises no effect and
    // leaves the animation alone.
    Abilities().SetStatisticValue(StatisticType::GHOST_FORM, 1);
    SetBulletPassThrough(true);
    CancelShotAndBuild();
}

void PlayerHandler::ExitGhostForm() {
    Abilities().SetStatisticValue(StatisticType::GHOST_FORM, 0);
    SetBulletPassThrough(false);
}

// --- Dashes of a fixed length ---------------------------------------------------------------------------------------

void PlayerHandler::StartQuickOrLongDashIfPossible() {
    if (usingDashAbility) return;
    const AbilityType dash = dashVariantAbilityType;
    if (Abilities().CanUseAbility(dash) != SharedAbilityHandler::UseAbilityReturnType::SUCCESS) {
        return ShowErrorText(PlayerMessageType::COOLDOWN);
    }
    if (lastMoveVector == Vector2{}) return ShowErrorText(PlayerMessageType::MUST_BE_MOVING);
    // Kept for the whole dash, apart from lastMoveVector, which may change while the dash runs.
    quickDashDirection = lastMoveVector;
    Abilities().ResetStatisticValue(StatisticType::DASH_TIME);
    // The answer is not read, because CanUseAbility agreed above. Paying only after the test for
    // movement means that a player who never moved loses nothing.
    Abilities().UseAbilityIfPossible(dash, true, false);
    PlayAbilitySound(dash);
    // Set directly and not through SetDash, so the sound, digging and vibration of a held dash do
    // not join in.
    usingDashAbility = isQuickDashing = true;
    if (Type() == ObjectType::NINJA) Abilities().SetStatisticValue(StatisticType::CLOAKED, 1);
    if (dash == AbilityType::LONG_DASH) Tell(CreateUseAbilityEvent(dash, Position(), commandVelocity));
}

// It is over when all its commands are on their way.
void PlayerHandler::CheckQuickDash() {
    if (graphicsHandler) graphicsHandler->EmitFootpuff();
    const int numCommands = dashVariantAbilityType == AbilityType::QUICK_DASH ? GameData::quickDashPlayerCommands
                                                                              : GameData::longDashPlayerCommands;
    // The length is counted in executed commands and not in time. If the count were 8, the dash
    // would end at the first check after the eighth.
    if (sharedPlayerComponent->numDashPlayerCommandsExecuted >= numCommands) EndDash();
}

void PlayerHandler::EndDash() {
    usingDashAbility = isQuickDashing = false;
    // Without this reset the next dash would start with a full count and end at its first check.
    sharedPlayerComponent->numDashPlayerCommandsExecuted = 0;
}

// --- Attacks that carry the player along ----------------------------------------------------------------------------

void PlayerHandler::StartRogueDashAttackIfPossible(const UseAbilityEvent& event, Vector2 direction) {
    // A dash attack that still has commands left is not restarted. The new one is dropped without
    // a sound or a message to the server.
    if (sharedPlayerComponent->numDashPlayerCommandsRemainingThisAttack > 0) return;
    // Reading the charge time also clears it, so it must be fetched just once for each attack.
    sharedPlayerComponent->ResetNumDashAttackPlayerCommands(event.abilityType, GetAndResetChargeTime());
    PlayAbilitySound(event.abilityType);
    Tell(event);
    // From here the movement command points along the attack, whatever direction the player was
    // walking in.
    commandVelocity = direction;
}

bool PlayerHandler::CanPhase(AbilityType ability) const {
    if (Abilities().CanUseAbility(ability) != SharedAbilityHandler::UseAbilityReturnType::SUCCESS) {
        ShowErrorText(PlayerMessageType::COOLDOWN);
        return false;
    }
    if (commandVelocity == Vector2{}) {
        ShowErrorText(PlayerMessageType::MUST_BE_MOVING);
        return false;
    }
    const KessVec2 start = ToKess(Position());
    // FindPhaseTarget fills this, and it is compared only when that succeeded. The start is
    // snapped to the grid for the comparison, as the exact position could differ from its own
    // cell. This refusal shows no text, unlike the two above.
    KessVec2 target;
    // At the edge of the map the jump would end where it began.
    return sharedPlayerComponent->FindPhaseTarget(target, start, ToKess(commandVelocity), true) &&
           target != Shared().gridManager->SnapPointToGrid(start);
}

}  // namespace zandrel
