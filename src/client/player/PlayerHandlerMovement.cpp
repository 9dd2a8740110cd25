// What the player wants turns into the way that its figure goes.

#include <cmath>

#include "client/app/GameManager.h"
#include "client/controls/AbilityButtonUIManager.h"
#include "client/controls/InputManager.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/objects/GraphicsHandler.h"
#include "client/player/AutoAim.h"
#include "client/player/BuildPlacement.h"
#include "client/player/PlayerHandler.h"
#include "client/player/PlayerNews.h"
#include "engine/scene/Scene.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

// The order matters for the local player: the input sets commandVelocity first, and Act then reads
// it to tell whether the player stands still. The steps after the branches also run for figures
// that others control.
void PlayerHandler::OnFrame() {
    if (!IsMatch(gameManager.gameState) || !FindAbilities()) return;
    const bool canAct =
        !gameManager.runningChangeGameModeAndStateCoroutine && sharedPlayerComponent->DoesStateAllowMovement();
    if (isLocalPlayer && canAct) {
        ProcessInputsAndMovePlayer();
        UpdateAbilityPickupMessages();
        gameManager.inputManager->UseMouse(*this);
        Act();
    } else if (isOfflineDummyPlayer && canAct) {
        UseDebugBehavior();
    } else if (isLocalPlayer) {
        // The direction of the last frame would otherwise remain in force while the local player
        // is not allowed to move.
        commandVelocity = {};
    }
    if (isQuickDashing) CheckQuickDash();
    if (Type() == ObjectType::DIGGER) ShowDigging();
    RefreshSpecialGraphicsIfNecessary();
}

void PlayerHandler::ProcessInputsAndMovePlayer() {
    if (IsPlayingWinAnimation()) return;
    const InputManager& input = *gameManager.inputManager;
    const bool isDashing = usingDashAbility && Statistic(StatisticType::DASH_TIME) > 0;
    // During a quick dash the stick is ignored and the direction of the dash is kept. In all other
    // cases the input is normalized, so a half-pushed stick gives the same length as a full one.
    const Vector2 move =
        isDashing && isQuickDashing ? quickDashDirection : input.GetCurrentInputDirection().Normalized();
    // A dash attack goes on in its own direction.
    if (sharedPlayerComponent->numDashPlayerCommandsRemainingThisAttack == 0) commandVelocity = move;
    // Only real movement is remembered, so a player who stands still keeps the last direction.
    // StartBuildMode hands it to the placement.
    if (commandVelocity != Vector2{}) lastMoveVector = commandVelocity;

    constexpr float DEAD_ZONE = 0.1F;
    const Vector2 aim = input.GetAimDirection(Position());
    // An aim of at most 0.1 in length counts as none, and the figure then looks where it walks.
    SetAnimationForPlayer(commandVelocity, aim.Length() > DEAD_ZONE ? aim : move, isDashing);
    if (playerMode == PlayerMode::BUILDING) buildPlacement->Follow(Position(), aim);
}

void PlayerHandler::Act() {
    const bool standsStill = commandVelocity == Vector2{};
    const bool usesAbility = gameManager.abilityButtonUIManager->currentAbilityButton != nullptr;
    // The first branch needs a player who stands still, has nothing queued and holds no ability
    // button. If one of these fails, the second branch can still run, so the reticle does not
    // depend on them.
    if (Shared().UseStopToShoot() && standsStill && abilityQueue.empty() && !usesAbility) {
        AutoAimAction(true);
    } else if (Shared().ShowAutoTargetReticle()) {
        AutoAimAction(false);
    }
    // The finger may have come back to the middle of its stick, or the server tells late that a charge has begun.
    const bool isCharging = Statistic(StatisticType::CHARGING) > 0 && !releasedChargedAttack;
    const bool isBlocking = Statistic(StatisticType::BLOCKING) > 0 && justStartedBlock;
    // A charge or block that the server reports while the attack is no longer held would have
    // nobody to end it, so it is released here towards the place ahead. The two flags above keep a
    // charge from being released twice and limit blocks to those just started.
    if ((isCharging || isBlocking) && !IsAttackHeld()) ReleaseShotIfChargingTowardsPosition(autoAim->PlaceAhead());
    CheckAbilityQueue();
    const bool dashesAtOnce =
        dashVariantAbilityType == AbilityType::QUICK_DASH || dashVariantAbilityType == AbilityType::LONG_DASH;
    // Quick and long dashes start once, on the press, but only with the prototype enabled. Every
    // other combination goes through SetIsDashing in each frame.
    if (!Shared().gameData->isDashPrototypeEnabled || !dashesAtOnce) {
        SetIsDashing();
    } else if (gameManager.inputManager->WasDashInputPressed()) {
        StartQuickOrLongDashIfPossible();
    }
}

void PlayerHandler::ShowDigging() {
    constexpr float SECONDS_UNTIL_IT_SHOWS = 0.25F;
    // The time adds up only while digging lasts and falls back to 0 at the first frame without it.
    // With frames of 0.1 seconds it reaches 0.1, 0.2 and 0.3, so the effect is raised from the
    // third frame on, and then in every frame until digging ends.
    wasDiggingFor = Statistic(StatisticType::DIGGING) > 0 ? wasDiggingFor + scene.time.delta : 0;
    if (wasDiggingFor < SECONDS_UNTIL_IT_SHOWS) return;
    gameManager.playerNews->EffectNeeded.Raise(*this, PlayerNews::Effect::DUG_GROUND);
}

// --- Those who walk by themselves -----------------------------------------------------------------------------------

void PlayerHandler::ResetDebugTarget() {
    constexpr float SECONDS_PER_WAY = 1;
    // The way starts from the last position in the object's state, not from the one drawn at
    // present.
    debugStartX = clientNetworkPositionHandler->GetLastObjectStatePosition().x;
    debugXTarget = debugStartX + 1;
    debugMoveEndTime = gameManager.smoothLocalServerTime + SECONDS_PER_WAY;
}

// To and fro, and a shot whenever there can be one.
void PlayerHandler::UseDebugBehavior() {
    constexpr float FARTHEST = 5;
    constexpr float CLOSE_ENOUGH = 0.1F;
    constexpr float HALF_WAY = 2;
    const float now = gameManager.smoothLocalServerTime;
    // Being more than 5 away from the target means that the old way no longer fits, for instance
    // after the figure was put elsewhere, so a new one starts from where it is.
    if (std::abs(Position().x - debugXTarget) > FARTHEST) ResetDebugTarget();
    // The time limit turns the figure round even if something blocks its way and it never comes
    // near the target.
    if (std::abs(Position().x - debugXTarget) <= CLOSE_ENOUGH || debugMoveEndTime < now) {
        debugMoveEndTime = now + 1;
        // The target swings around the start: from 10 the first one is 11, then come 8, 12, 8 and
        // so on.
        debugXTarget = debugStartX + (debugXTarget > debugStartX ? -HALF_WAY : HALF_WAY);
    }
    commandVelocity = {Position().x > debugXTarget ? -1.F : 1.F, 0};
    const bool canShoot =
        Abilities().CanUseAbility(GetBasicAttack()) == SharedAbilityHandler::UseAbilityReturnType::SUCCESS;
    if (canShoot && scene.time.now > nextAttackTime) {
        // The shot goes 5 units ahead in the walking direction, whether or not somebody is there.
        ShootOrUseAbilityTowardsLocation(Position() + commandVelocity * 5, false);
    }
}

}  // namespace zandrel
