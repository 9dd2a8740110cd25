/*
 * Turns the state of a walking object into what is seen and heard of it. OnCreated finds the parts
 * and hooks up the life cycle; a life starts in OnSpawned, and a subclass such as ClientAIHandler
 * calls AfterSpawn to take the speeds. HandleStatisticsChanged then compares new health with
 * lastHealth to show damage, healing and effects, while SetAnimationForPlayer sets the limbs frame
 * by frame. Both read through Statistic and FindAbilities, which give 0 and null for an object
 * without a network handler.
 */
#include "client/player/ClientMovingObjectHandler.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/SoundType.h"
#include "client/effects/PolishManager.h"
#include "client/objects/AnimationHandler.h"
#include "client/objects/AudioHandler.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "client/player/PlayerHandler.h"
#include "client/player/PlayerNews.h"
#include "core/LoggerBase.h"
#include "engine/scene/SceneObject.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/AbilityEffects.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

constexpr float FLASH_SPEED = 0.2F;
constexpr Color STUN_COLOR{208 / 255.F, 206 / 255.F, 18 / 255.F, 1};
constexpr Color SLOW_COLOR{18 / 255.F, 166 / 255.F, 227 / 255.F, 1};

/// Of status effects.
constexpr float SECONDS_PER_TICK = 0.5F;

}  // namespace

// --- Life -----------------------------------------------------------------------------------------------------------

void ClientMovingObjectHandler::OnCreated() {
    ObjectPart::OnCreated();
    clientNetworkPositionHandler = object.Find<ClientNetworkPositionHandler>();
    animationHandler = graphicsHandler ? graphicsHandler->GetAnimationHandler() : nullptr;
    audioHandler = object.Find<AudioHandler>();
    if (auto* uses = object.Find<ScavenoRecyclableObject>()) {
        // The three are virtual, so the overrides of a subclass run.
        uses->Bind(*this, object_order::BEHAVIOUR, &ClientMovingObjectHandler::OnSpawned,
                   &ClientMovingObjectHandler::OnAddedToScene, &ClientMovingObjectHandler::OnDespawned);
    }
}

void ClientMovingObjectHandler::OnSpawned() {
    // With 0, the first health that arrives is neither healing, which needs lastHealth above 0,
    // nor damage.
    lastHealth = 0;
    ResetStateForContinuedPlay(true);
}

void ClientMovingObjectHandler::ResetStateForContinuedPlay(bool /*shouldResetAbilities*/) {
    nextAttackTime = nextCollectOrRepairTime = 0;
    commandVelocity = {};
}

void ClientMovingObjectHandler::AfterSpawn() {
    const bool isPlayer = Shared().gameData->IsPlayerType(Type());
    dashVariantAbilityType =
        isPlayer ? Shared().gameData->GetDashVariantAbilityTypeForPlayer(Type()) : AbilityType::UNINITIALIZED;
    // Reads dashVariantAbilityType, so it comes after that is chosen.
    TakeSpeeds();
}

/// Those of the match's mode can come after the object.
void ClientMovingObjectHandler::TakeSpeeds() {
    regularSpeed = Statistic(StatisticType::SPEED);
    runSpeed = Statistic(StatisticType::MAX_SPEED);
    const float dashSpeed = dashVariantAbilityType == AbilityType::QUICK_DASH ? GameData::quickDashSpeed : runSpeed;
    // A regular speed of 4 and a dash speed of 6 let the legs go 1.5 times as fast. Without
    // statistics the regular speed is 0, and 1 takes the place of the division.
    dashAnimSpeed = regularSpeed > 0 ? dashSpeed / regularSpeed : 1;
}

// --- Answers --------------------------------------------------------------------------------------------------------

SharedAbilityHandler* ClientMovingObjectHandler::FindAbilities() const {
    return clientObjectNetworkHandler ? clientObjectNetworkHandler->sharedAbilityHandler.get() : nullptr;
}

float ClientMovingObjectHandler::Statistic(StatisticType type) const {
    return clientObjectNetworkHandler ? clientObjectNetworkHandler->GetStatistic(type) : 0;
}

ObjectType ClientMovingObjectHandler::Type() const {
    return identity ? identity->objectType : ObjectType::UNINITIALIZED;
}

Vector2 ClientMovingObjectHandler::Position() const {
    return transform.Position().Flat();
}

float ClientMovingObjectHandler::StartHealth() const {
    const int level = clientObjectNetworkHandler ? clientObjectNetworkHandler->GetMetaLevel() : 1;
    return Shared().gameData->GetStartHealthForObjectType(Type(), level);
}

// --- What has changed about it --------------------------------------------------------------------------------------

void ClientMovingObjectHandler::HandleStatisticsChanged() {
    TakeSpeeds();
    const float health = Statistic(StatisticType::HEALTH);
    const bool isHealing = lastHealth > 0 && health > lastHealth;
    StatisticsShown.Raise();
    if (graphicsHandler) {
        if (isHealing) graphicsHandler->EnableHealingEffectIfDesired();
        if (health < lastHealth) ShowDamage(lastHealth - health);
        ShowStatusEffects();
    }
    // At a height of 0 the body is left with the one it has.
    const float height = Statistic(StatisticType::HEIGHT);
    if (height != 0 && clientPhysicsComponent) clientPhysicsComponent->SetHeight(height);
    // Stored after the comparisons above, which need the old value, and before OnDeath, so that an
    // override finds the new one.
    lastHealth = health;
    if (health > 0) return;
    // Runs at every change while health is 0 or less, not just at the first, so an override must
    // bear being called again.
    OnDeath();
}

void ClientMovingObjectHandler::ShowDamage(float loss) {
    PolishManager& polish = *gameManager.polishManager;
    const bool isOwn = playerHandler && playerHandler->isLocalPlayer;
    // Taken before NotifyOfVisibilityCausingEvent below, so a hit on someone hidden brings neither
    // number nor sound, even if that call reveals the target.
    const bool isSeen = graphicsHandler->IsCurrentlyVisibleForLocalPlayer();
    if (isSeen) polish.SpawnDamageNumber(loss, Position(), playerHandler != nullptr, isOwn ? polish.redColor : WHITE);
    const SharedAbilityHandler* abilities = FindAbilities();
    // 6 ticks left make 3 seconds. Without poison it is 0, and the effect is told that as well.
    const float poisonedFor =
        abilities ? abilities->GetMaxStatusEffectTicksLeftFor(StatusEffectType::POISON) * SECONDS_PER_TICK : 0;
    graphicsHandler->EnablePoisonEffect(poisonedFor);

    // The poison takes its share in one tick, or in two that came together.
    constexpr float TOLERANCE = 5;
    const float tick = Shared().gameData->maxPoisonDamagePerTick;
    // At 20 per tick, a loss of 38 is only 2 away from two ticks and passes for poison; 30 is 10
    // away from both and is a hit. Once the poison has run out, no loss passes.
    const bool isPoison = poisonedFor > 0 && std::min(std::abs(loss - tick), std::abs(loss - 2 * tick)) < TOLERANCE;
    graphicsHandler->Tint(isPoison ? polish.poisonColor : polish.redColor, FLASH_SPEED, !isPoison);
    // Poison causes no visibility event and no sound of a hit.
    if (isPoison) return;
    graphicsHandler->NotifyOfVisibilityCausingEvent();
    if (isSeen) gameManager.audioManager->PlaySound(isOwn ? SoundType::HURT : SoundType::HIT, Position());
}

void ClientMovingObjectHandler::ShowStatusEffects() {
    const SharedAbilityHandler* abilities = FindAbilities();
    if (!abilities) return;
    // These tints follow the one that ShowDamage may just have set. With both effects at once,
    // stun is asked for last.
    if (Statistic(StatisticType::SLOW_TIME_REMAINING) > 0) {
        graphicsHandler->Tint(SLOW_COLOR, FLASH_SPEED, false);
    }
    if (abilities->GetMaxStatusEffectTicksLeftFor(StatusEffectType::STUN) > 0) {
        graphicsHandler->Tint(STUN_COLOR, FLASH_SPEED, false);
    }
    const float berserk = abilities->GetMaxStatusEffectTicksLeftFor(StatusEffectType::BERSERK);
    if (berserk > 0) graphicsHandler->EnableBerserkEffect(berserk * SECONDS_PER_TICK);
}

// --- How it moves ---------------------------------------------------------------------------------------------------

void ClientMovingObjectHandler::PlayAttackAnimation(Vector2 bulletDirection, AbilityType ability) {
    if (!animationHandler) return;
    animationHandler->attackDirection = bulletDirection;
    animationHandler->ChangeAnimationState(AnimationState::ATTACK, ShowsBlow(ability), false);
    // Only x decides: a shot straight up or down, with x at 0, faces left.
    animationHandler->ChangeAnimationDirection(
        bulletDirection.x > 0 ? AnimationDirection::RIGHT : AnimationDirection::LEFT, true);
}

// Who shoots or throws raises the arm, too, but nothing sweeps through the air.
bool ClientMovingObjectHandler::ShowsBlow(AbilityType ability) const {
    // Uses graphicsHandler unchecked. PlayAttackAnimation may call this after testing only
    // animationHandler, because OnCreated gets that one from graphicsHandler; any other caller has
    // to be as sure.
    return graphicsHandler->IsCurrentlyVisibleForLocalPlayer() &&
           FindBlow(Shared().configurationManager->GetAbilityData(ability));
}

void ClientMovingObjectHandler::PlayCollectAnimation(ObjectType collected) {
    PlayCollectSound(collected);
    if (animationHandler) animationHandler->ChangeAnimationState(AnimationState::COLLECT, true, false);
}

void ClientMovingObjectHandler::PlayCollectSound(ObjectType collected) const {
    AudioManager& audio = *gameManager.audioManager;
    if (collected == ObjectType::UNINITIALIZED) return audio.PlaySound(SoundType::HARVEST_GENERIC, Position());
    if (collected == ObjectType::TREE) return audio.PlaySound(SoundType::HARVEST_WOOD, Position());
    // The first match wins: these kinds are settled before the search for an ability, so a
    // mechanical object sounds like stone even if an ability belongs to it.
    if (collected == ObjectType::WALL || collected == ObjectType::ROCK ||
        Shared().gameData->IsMechanicalObjectType(collected)) {
        return audio.PlaySound(SoundType::HARVEST_STONE, Position());
    }
    // UNBUILD goes straight to its ability, the rest through the configuration. What has no
    // ability there makes no sound and leaves a warning.
    const AbilityType ability = collected == ObjectType::UNBUILD
                                    ? AbilityType::UNBUILD
                                    : Shared().configurationManager->GetAbilityTypeForObjectType(collected);
    if (ability != AbilityType::UNINITIALIZED) return audio.PlayAbilitySound(ability, Position());
    Log().Warn("ClientMovingObjectHandler PlayCollectAnimation() no sfx for object type: {0}", NameOf(collected));
}

void ClientMovingObjectHandler::SetAnimationForPlayer(Vector2 playerVelocity, Vector2 facingDirection, bool isDashing) {
    if (isDashing && playerHandler) {
        gameManager.playerNews->EffectNeeded.Raise(*playerHandler, PlayerNews::Effect::SHADOW_TRAIL);
    }
    // The default SoundType stands for having no loop sound.
    if (isDashing && audioHandler && audioHandler->runLoopSound != SoundType{}) {
        audioHandler->StartLoopingSound(audioHandler->runLoopSound);
    }
    if (graphicsHandler) {
        // What is not a player has no player state, so its bubble is switched off here.
        const PlayerState state =
            playerHandler ? playerHandler->sharedPlayerComponent->playerState : PlayerState::UNINITIALIZED;
        graphicsHandler->SetBubbleVisibility(state == PlayerState::SPAWNING || state == PlayerState::RESPAWNING, false);
        graphicsHandler->SetAuraVisibility(IsShielded());
        graphicsHandler->SetFootPuffsDirection(playerVelocity);
    }
    if (!animationHandler) return;
    const AnimationState state = animationHandler->animationState;
    // An attack plays on while its owner walks; walking or standing shows again once the animation
    // has left the attack states.
    if (state != AnimationState::ATTACK && state != AnimationState::SPECIAL_ATTACK) {
        SetWalkIdleAnimationForCharacter(playerVelocity);
    }
    // Going left at -2 while looking right at 1 gives -2, so the walk runs in reverse: at -1, or
    // at -1.5 in a dash with dashAnimSpeed 1.5. Straight up or down gives 0 and counts as
    // forwards.
    const bool walksBackwards = playerVelocity.x * facingDirection.x < 0;
    const float speed = isDashing ? dashAnimSpeed : 1;
    if (animationHandler->object.IsActiveInHierarchy()) animationHandler->SetHolding(IsHoldingAttack());
    animationHandler->SetWalkAnimationSpeed(walksBackwards ? -speed : speed, false);
    animationHandler->SetFacingDirection(facingDirection);
}

bool ClientMovingObjectHandler::IsShielded() const {
    const SharedAbilityHandler* abilities = FindAbilities();
    // A BLOCKING of 1 is enough for IsHoldingAttack but shows no aura; from 1.5 on it does both.
    return Statistic(StatisticType::BLOCKING) >= 1.5F || Statistic(StatisticType::SHIELD) > 0 ||
           (abilities && abilities->GetMaxStatusEffectTicksLeftFor(StatusEffectType::DAMAGE_REDUCTION) > 0);
}

bool ClientMovingObjectHandler::IsHoldingAttack() const {
    // A rammer holds the pose only after its minimum charge time; for others 0.01 merely tells
    // charging from not charging.
    const float shortestCharge = Type() == ObjectType::RAMMER ? Shared().gameData->minimumRamChargeTime : 0.01F;
    return Statistic(StatisticType::BLOCKING) > 0 || Statistic(StatisticType::CHARGING) >= shortestCharge;
}

void ClientMovingObjectHandler::SetWalkIdleAnimationForCharacter(Vector2 playerVelocity) {
    const bool walks = playerVelocity.SquaredLength() > 0;
    const AnimationState wanted = walks ? AnimationState::WALK : AnimationState::IDLE;
    // This is asked frame after frame, so a state that already plays is not started again. The
    // digging flag is therefore read when a walk begins, not while it goes on.
    if (animationHandler->animationState == wanted) return;
    animationHandler->ChangeAnimationState(wanted, false, walks && Statistic(StatisticType::DIGGING) > 0);
}

}  // namespace zandrel
