#include "client/objects/AnimationHandler.h"

#include <cmath>
#include <utility>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/SoundType.h"
#include "client/effects/AttackEffect.h"
#include "client/effects/PolishManager.h"
#include "client/objects/AudioHandler.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "client/player/ClientAIHandler.h"
#include "engine/animation/Animator.h"
#include "engine/figures/Figure.h"
#include "engine/scene/Scene.h"

namespace zandrel {

namespace {

constexpr double SECONDS_AFTER_ATTACK = 1;

}  // namespace

void AnimationHandler::OnCreated() {
    animator = object.Find<Animator>();
    figure = object.Find<Figure>();
    audioHandler = object.FindInParents<AudioHandler>();
    if (const SceneObject* whole = object.Parent())
        attackEffect = whole->FindBelow<AttackEffect>(SceneObject::Finding::ALL);
    if (figure && attackEffect) figure->showsSlash = false;
    if (auto* uses = object.FindInParents<ScavenoRecyclableObject>()) {
        uses->Bind(*this, object_order::ANIMATION, &AnimationHandler::OnSpawned, nullptr,
                   &AnimationHandler::OnDespawned);
    }
}

void AnimationHandler::OnSpawned() {
    animationState = AnimationState::IDLE;
    direction = lastAttackDirection = AnimationDirection::NONE;
    attackDirection = {};
    timeLeft = 0;
    walkSpeed = 1;
    PlayIdle();
}

void AnimationHandler::OnDespawned() {
    chargingShot = specialAttackReady = false;
    SetFalconAI(nullptr);
    playing.Stop();
    onComplete = nullptr;
}

bool AnimationHandler::HasAnimationState(std::string_view name) const {
    return animator && animator->Has(name);
}

// --- States ----------------------------------------------------------------------------------------------------------

bool AnimationHandler::IsBusy() const {
    return animationState == AnimationState::ATTACK || animationState == AnimationState::COLLECT ||
           animationState == AnimationState::VANISH || animationState == AnimationState::APPEAR ||
           animationState == AnimationState::SPECIAL_ATTACK;
}

bool AnimationHandler::Refuses(AnimationState newState) {
    if (animationState == AnimationState::WIN && (playing.Running() || newState == AnimationState::IDLE)) return true;
    if (newState == AnimationState::DEATH || newState == AnimationState::WIN) {
        if (IsBusy()) EndTimedState();
        playing.Stop();
        Complete();
        return false;
    }
    return playing.Running() || (IsBusy() && newState != AnimationState::ATTACK_COLLECT_DONE);
}

void AnimationHandler::ChangeAnimationState(AnimationState newState, bool useAttackFX, bool isVanished,
                                            std::function<void()> onAnimComplete) {
    const bool isSame = newState == animationState && newState != AnimationState::ONE_SHOT;
    if (!animator || isSame || Refuses(newState)) {
        if (onAnimComplete) onAnimComplete();
        return;
    }
    animator->speed = 1;
    onComplete = std::move(onAnimComplete);
    Enter(newState, isVanished);
    if (useAttackFX && newState == AnimationState::ATTACK) StartAttackFX();
}

void AnimationHandler::StartAttackFX() const {
    constexpr float SHARE_OF_TEAM = 0.5F;
    if (attackEffect) attackEffect->Play(attackDirection, Mix(WHITE, teamColor, SHARE_OF_TEAM));
}

void AnimationHandler::Enter(AnimationState newState, bool isVanished) {
    const bool walksOrStands = newState == AnimationState::IDLE || newState == AnimationState::WALK;
    if (walksOrStands && isVanished) {
        animationState = AnimationState::GONE;
        animator->Play("Gone");
        return;
    }
    animationState = newState == AnimationState::ATTACK_COLLECT_DONE ? AnimationState::IDLE : newState;
    switch (newState) {
        case AnimationState::IDLE:
        case AnimationState::ATTACK_COLLECT_DONE:
            return PlayIdle();
        case AnimationState::WALK:
            return SetWalkAnimationSpeed(walkSpeed, true);
        case AnimationState::ATTACK:
            return PlayTimed("Attack");
        case AnimationState::COLLECT:
            return PlayTimed(HasAnimationState("Collect") ? "Collect" : "Build");
        case AnimationState::VANISH:
            return PlayTimed("Vanish");
        case AnimationState::APPEAR:
            return PlayTimed("Appear");
        case AnimationState::SPECIAL_ATTACK:
            return PlayTimed(HasAnimationState("Throw") ? "Throw" : "Launch");
        case AnimationState::WIN:
            if (falconAI) falconAI->SetVisible(false);
            SetFalconAI(nullptr);
            return Start(PlayAndWait("Win"), playing);
        case AnimationState::SUMMON:
            return Start(PlayAndWait("Summon"), playing);
        case AnimationState::DEATH:
            return Start(PlayAndWait("Death"), playing);
        case AnimationState::ONE_SHOT:
            return Start(PlayAndWait(oneShotName), playing);
        case AnimationState::GONE:
            break;
    }
}

void AnimationHandler::PlayTimed(std::string_view name) {
    timeLeft = animator->Play(name) ? animator->Current()->Length() : 0.01F;
}

void AnimationHandler::OnFrame() {
    if (timeLeft <= 0) return;
    timeLeft -= scene.time.delta;
    if (timeLeft <= 0) EndTimedState();
}

void AnimationHandler::EndTimedState() {
    timeLeft = 0;
    animationState = AnimationState::IDLE;
    PlayIdle();
    Complete();
}

void AnimationHandler::Complete() {
    if (const std::function<void()> callback = std::exchange(onComplete, nullptr)) callback();
}

Routine AnimationHandler::PlayAndWait(std::string name) {
    if (animator->Play(name)) {
        const float length = animator->Current()->Length();
        co_await Seconds(length);
    }
    playing = {};
    Complete();
}

bool AnimationHandler::TryPlaySummonAnimation() {
    if (!HasAnimationState("Summon")) return false;
    ChangeAnimationState(AnimationState::SUMMON, false, false, [this] {
        if (animationState == AnimationState::SUMMON) Enter(AnimationState::IDLE, false);
    });
    return true;
}

void AnimationHandler::PlayDeathAnimation(std::function<void()> onAnimComplete) {
    ChangeAnimationState(AnimationState::DEATH, false, false, std::move(onAnimComplete));
}

void AnimationHandler::PlayOneShotAnimation(std::string name, std::function<void()> onAnimComplete) {
    oneShotName = std::move(name);
    ChangeAnimationState(AnimationState::ONE_SHOT, false, false, std::move(onAnimComplete));
}

// --- Standing and walking --------------------------------------------------------------------------------------------

void AnimationHandler::PlayIdle() {
    if (!animator) return;
    animator->speed = 1;
    animator->Play("Idle");
}

void AnimationHandler::SetWalkAnimationSpeed(float newSpeed, bool forceRefresh) {
    const bool turns = std::signbit(newSpeed) != std::signbit(walkSpeed);
    walkSpeed = newSpeed;
    if (animationState != AnimationState::WALK || !animator) return;
    if (turns || forceRefresh) animator->Play(newSpeed < 0 ? "ReverseWalk" : "Walk");
    animator->speed = std::abs(newSpeed);
}

void AnimationHandler::SetHolding(bool charging) {
    if (std::exchange(chargingShot, charging) == charging) return;
    if (!audioHandler || audioHandler->chargeLoopSound == SoundType{}) return;
    if (charging) {
        audioHandler->StartLoopingSound(audioHandler->chargeLoopSound);
    } else {
        audioHandler->StopLoopingSound();
    }
}

void AnimationHandler::SetSpecialAttackVisible(bool visible) {
    if (std::exchange(specialAttackReady, visible) == visible || !visible) return;
    const Vector3 position = transform.Position();
    gameManager.polishManager->SpawnDragonReadyEffect(position);
    gameManager.audioManager->PlaySound(SoundType::DRAGON_READY, position.Flat());
}

void AnimationHandler::SetFalconAI(ClientAIHandler* falcon) {
    falconAI = falcon;
    if (figure) figure->handIsEmpty = falcon != nullptr;
}

// --- Where it looks --------------------------------------------------------------------------------------------------

void AnimationHandler::SetFacingDirection(Vector2 facing) {
    constexpr float SIDEWAYS = 0.01F;
    if (figure && facing.SquaredLength() > 0) figure->facesAway = facing.y > 2 * std::abs(facing.x);
    if (std::abs(facing.x) <= SIDEWAYS) return;
    ChangeAnimationDirection(facing.x > 0 ? AnimationDirection::RIGHT : AnimationDirection::LEFT, false);
}

void AnimationHandler::ChangeAnimationDirection(AnimationDirection newDirection, bool isAttack) {
    if (isAttack) {
        lastAttackDirection = newDirection;
        lastAttackTime = scene.time.now;
        if (figure) figure->facesAway = false;
    } else if (lastAttackDirection != AnimationDirection::NONE) {
        if (scene.time.now - lastAttackTime < SECONDS_AFTER_ATTACK) return;
        lastAttackDirection = AnimationDirection::NONE;
    }
    direction = newDirection;
    if (figure) figure->facesLeft = direction == AnimationDirection::LEFT;
}

}  // namespace zandrel
