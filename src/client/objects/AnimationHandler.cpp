/*
 * Runs the states of a figure over the clips of its Animator and, apart from them, keeps the side
 * it looks to. A request is either refused or cuts short what was going on, and the end of a clip
 * leads busy states back to standing. One callback at most is waiting, and it is told before
 * another takes its place. The object is used again and again, so spawning and despawning reset
 * what belongs to one life.
 */
#include "client/objects/AnimationHandler.h"

#include <cmath>
#include <utility>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/SoundType.h"
#include "client/effects/AttackEffect.h"
#include "client/effects/PolishManager.h"
#include "client/objects/AudioHandler.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "client/player/ClientAIHandler.h"
#include "engine/animation/Animator.h"
#include "engine/figures/Figure.h"
#include "engine/scene/Scene.h"

namespace zandrel {

namespace {

constexpr double SECONDS_AFTER_ATTACK = 1;

/// None for who does not strike.
AttackEffect* FindAttackEffect(const SceneObject& figure) {
    return figure.Parent() ? figure.Parent()->FindBelow<AttackEffect>(SceneObject::Finding::ALL) : nullptr;
}

}  // namespace

void AnimationHandler::OnCreated() {
    animator = object.Find<Animator>();
    figure = object.Find<Figure>();
    audioHandler = object.FindInParents<AudioHandler>();
    if (animator) animator->Ended.Add([this] { OnClipEnded(); });
    if (auto* uses = object.FindInParents<ScavenoRecyclableObject>()) {
        uses->Bind(*this, object_order::ANIMATION, &AnimationHandler::OnSpawned, nullptr,
                   &AnimationHandler::OnDespawned);
    }
}

void AnimationHandler::OnSpawned() {
    animationState = AnimationState::IDLE;
    // With NONE the first side that is asked for differs from the current one, so it does reach
    // the figure.
    direction = wantedDirection = lastAttackDirection = AnimationDirection::NONE;
    attackDirection = {};
    walkSpeed = 1;
    // Entered directly, because ChangeAnimationState would refuse IDLE as the state it is in
    // already.
    if (animator) Enter(AnimationState::IDLE, false);
}

void AnimationHandler::OnDespawned() {
    specialAttackReady = false;
    SetFalconAI(nullptr);
    // Dropped without a call, so that nobody from this life hears of a movement in the next.
    onComplete = nullptr;
}

bool AnimationHandler::HasAnimationState(std::string_view name) const {
    return animator && animator->Has(name);
}

// --- States ----------------------------------------------------------------------------------------------------------

bool AnimationHandler::IsBusy() const {
    // These states fall back to IDLE when their clip ends, and ATTACK_COLLECT_DONE may break them
    // off. WIN and DEATH are not among them and stay after their clip.
    return animationState == AnimationState::ATTACK || animationState == AnimationState::COLLECT ||
           animationState == AnimationState::VANISH || animationState == AnimationState::APPEAR ||
           animationState == AnimationState::SPECIAL_ATTACK;
}

/// The clip that a state plays; `WALK` has one for each direction.
std::string_view AnimationHandler::ClipOf(AnimationState state) const {
    switch (state) {
        case AnimationState::IDLE:
        case AnimationState::ATTACK_COLLECT_DONE:
            return "Idle";
        case AnimationState::WALK:
            // The sign picks the clip and the size sets its speed: -1.5 plays "ReverseWalk" at
            // 1.5.
            return walkSpeed < 0 ? "ReverseWalk" : "Walk";
        case AnimationState::ATTACK:
            return "Attack";
        case AnimationState::COLLECT:
            return HasAnimationState("Collect") ? "Collect" : "Build";
        case AnimationState::WIN:
            return "Win";
        case AnimationState::VANISH:
            return "Vanish";
        case AnimationState::APPEAR:
            return "Appear";
        case AnimationState::GONE:
            return "Gone";
        case AnimationState::SUMMON:
            return "Summon";
        case AnimationState::DEATH:
            return "Death";
        case AnimationState::SPECIAL_ATTACK:
            return HasAnimationState("Throw") ? "Throw" : "Launch";
    }
    return {};
}

bool AnimationHandler::Refuses(AnimationState newState) const {
    if (newState == animationState) return true;
    if (newState == AnimationState::IDLE && animationState == AnimationState::WIN) return true;
    // The word that work is done gets through to a busy figure even where the animator would hold
    // on to the clip. Otherwise the animator decides.
    const bool endsWork = newState == AnimationState::ATTACK_COLLECT_DONE && IsBusy();
    return !endsWork && animator->Refuses(ClipOf(newState));
}

void AnimationHandler::ChangeAnimationState(AnimationState newState, bool useAttackFX, bool isVanished,
                                            std::function<void()> onAnimComplete) {
    // A refused request calls back at once, so its caller never waits in vain. The running
    // movement and its own callback are left alone.
    if (!animator || Refuses(newState)) {
        if (onAnimComplete) onAnimComplete();
        return;
    }
    // Has to come before the new callback is stored, which would otherwise overwrite the old one
    // unheard. The old callback still sees the old state.
    Complete();
    // It comes back to be seen with its master.
    if (ClientAIHandler* falcon = newState == AnimationState::WIN ? falconAI.Get() : nullptr) {
        falcon->SetVisible(false);
        figure->isEmptyHanded = false;
    }
    onComplete = std::move(onAnimComplete);
    // The callback must be stored by now, as Enter can report the end at once.
    Enter(newState, isVanished);
    constexpr float SHARE_OF_TEAM = 0.5F;
    AttackEffect* effect = useAttackFX && newState == AnimationState::ATTACK ? FindAttackEffect(object) : nullptr;
    if (effect) effect->Play(attackDirection, Mix(WHITE, teamColor, SHARE_OF_TEAM));
}

void AnimationHandler::Enter(AnimationState newState, bool isVanished) {
    const bool walksOrStands = newState == AnimationState::IDLE || newState == AnimationState::WALK;
    // While vanished, WALK becomes GONE, but ATTACK_COLLECT_DONE still becomes IDLE.
    animationState = walksOrStands && isVanished                       ? AnimationState::GONE
                     : newState == AnimationState::ATTACK_COLLECT_DONE ? AnimationState::IDLE
                                                                       : newState;
    animator->speed = 1;
    // When Play gives false, the clip counts as ended right away. A busy state then goes on to
    // IDLE, which is not busy, so this can't go round forever.
    if (!animator->Play(ClipOf(animationState))) OnClipEnded();
    if (animationState == AnimationState::WALK) animator->speed = std::abs(walkSpeed);
}

void AnimationHandler::OnClipEnded() {
    // It stands again before the callback runs, so the callback can ask for the next movement.
    if (IsBusy()) Enter(AnimationState::IDLE, false);
    Complete();
}

void AnimationHandler::Complete() {
    // Emptied before the call: a callback may start a movement with a new callback, which clearing
    // afterwards would lose.
    if (const std::function<void()> callback = std::exchange(onComplete, nullptr)) callback();
}

bool AnimationHandler::IsPlayingWinAnimation() const {
    return animationState == AnimationState::WIN && animator->IsHeld();
}

bool AnimationHandler::TryPlaySummonAnimation() {
    if (!HasAnimationState("Summon")) return false;
    ChangeAnimationState(AnimationState::SUMMON, false, false, [this] {
        // The callback also comes when the request is refused; the check keeps it from breaking
        // off an attack, say.
        if (animationState == AnimationState::SUMMON) Enter(AnimationState::IDLE, false);
    });
    return true;
}

void AnimationHandler::PlayDeathAnimation(std::function<void()> onAnimComplete) {
    ChangeAnimationState(AnimationState::DEATH, false, false, std::move(onAnimComplete));
}

// --- Standing and walking --------------------------------------------------------------------------------------------

void AnimationHandler::SetWalkAnimationSpeed(float newSpeed, bool forceRefresh) {
    const bool turns = std::signbit(newSpeed) != std::signbit(walkSpeed);
    walkSpeed = newSpeed;
    // When it isn't walking the speed is only remembered, and Enter applies it with the next walk.
    if (animationState != AnimationState::WALK || !animator) return;
    if (turns || forceRefresh) animator->Play(ClipOf(AnimationState::WALK));
    animator->speed = std::abs(newSpeed);
}

void AnimationHandler::SetHolding(bool charging) {
    // Nothing here stops the sound. AudioHandler ends it in the first late frame without a new
    // request, so this must be called every frame while charging.
    if (charging && audioHandler && audioHandler->chargeLoopSound != SoundType{}) {
        audioHandler->StartLoopingSound(audioHandler->chargeLoopSound);
    }
}

void AnimationHandler::SetSpecialAttackVisible(bool visible) {
    // Goes on only when the flag turns from false to true. It is stored even for a figure out of
    // sight, so coming into view later plays no effect.
    if (std::exchange(specialAttackReady, visible) == visible || !visible) return;
    const auto* graphics = object.FindInParents<GraphicsHandler>();
    if (graphics && !graphics->IsCurrentlyVisibleForLocalPlayer()) return;
    const Vector3 position = transform.Position();
    gameManager.polishManager->SpawnDragonReadyEffect(position);
    gameManager.audioManager->PlaySound(SoundType::DRAGON_READY, position.Flat());
}

void AnimationHandler::SetFalconAI(ClientAIHandler* falcon) {
    falconAI = falcon;
    if (figure) figure->isEmptyHanded = falcon != nullptr;
}

// --- Where it looks --------------------------------------------------------------------------------------------------

void AnimationHandler::SetFacingDirection(Vector2 facing) {
    constexpr float SIDEWAYS = 0.01F;
    // Only steeply upwards counts as away: (0.3, 0.9) does, as 0.9 > 0.6, while (0.5, 0.9) does
    // not.
    if (figure && facing.SquaredLength() > 0) figure->facesAway = facing.y > 2 * std::abs(facing.x);
    if (std::abs(facing.x) > SIDEWAYS) {
        wantedDirection = facing.x > 0 ? AnimationDirection::RIGHT : AnimationDirection::LEFT;
    }
    // Asked for even without a sideways part, so that the wanted side returns once the hold after
    // an attack is over.
    if (wantedDirection != AnimationDirection::NONE) ChangeAnimationDirection(wantedDirection, false);
}

void AnimationHandler::ChangeAnimationDirection(AnimationDirection newDirection, bool isAttack) {
    if (isAttack && figure) figure->facesAway = false;
    // An attack towards the side it looks to already turns nothing and so starts no hold.
    if (newDirection == direction) return;
    if (isAttack) {
        lastAttackDirection = newDirection;
        lastAttackTime = scene.time.now;
    } else if (lastAttackDirection != AnimationDirection::NONE) {
        // Turned by an attack at 10.0, it refuses to turn back at 10.6 and does so from 11.0 on.
        if (scene.time.now - lastAttackTime < SECONDS_AFTER_ATTACK) return;
        lastAttackDirection = AnimationDirection::NONE;
    }
    direction = newDirection;
    if (figure) figure->facesLeft = direction == AnimationDirection::LEFT;
}

}  // namespace zandrel
