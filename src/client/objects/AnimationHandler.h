#pragma once

#include <functional>
#include <string_view>

#include "client/app/ClientManager.h"
#include "core/Ref.h"
#include "engine/draw/Color.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class Animator;
class AudioHandler;
class ClientAIHandler;
class Figure;

enum class AnimationState {
    IDLE = 0,
    WALK = 1,
    ATTACK = 2,
    ATTACK_COLLECT_DONE = 3,
    COLLECT = 4,
    WIN = 5,
    VANISH = 6,
    APPEAR = 7,
    GONE = 8,
    SUMMON = 9,
    DEATH = 10,
    SPECIAL_ATTACK = 11,
};

enum class AnimationDirection { NONE = 0, LEFT = 1, RIGHT = 2, UP = 3, DOWN = 4 };

/// Decides how a figure moves: what it does now, what may interrupt it, and where it looks. Sits beside its `Animator`.
class AnimationHandler final : public ClientManagerBehaviour {
public:
    /// Refused while something more important is being done. The callback comes when a movement that is played to its
    /// end has ended, or was cut short by another one.
    void ChangeAnimationState(AnimationState newState, bool useAttackFX, bool isVanished,
                              std::function<void()> onAnimComplete = {});
    /// Below 0 it walks backwards.
    void SetWalkAnimationSpeed(float newSpeed, bool forceRefresh);
    void SetFacingDirection(Vector2 direction);
    /// Whom an attack has turned goes on looking there for a second.
    void ChangeAnimationDirection(AnimationDirection direction, bool isAttack);
    void SetHolding(bool charging);
    void SetSpecialAttackVisible(bool visible);
    /// While it flies it does not sit on the hand.
    void SetFalconAI(ClientAIHandler* falcon);
    void SetTeamColor(const Color& color) { teamColor = color; }
    bool TryPlaySummonAnimation();
    bool HasDeathAnimation() const { return HasAnimationState("Death"); }
    void PlayDeathAnimation(std::function<void()> onComplete);
    bool IsPlayingWinAnimation() const;
    bool HasAnimationState(std::string_view name) const;

    AnimationState animationState = AnimationState::IDLE;
    Vector2 attackDirection;
    bool usesAttackDirection = true;
    bool useAttackAnimationForAbilities = true;

    void OnCreated() override;

private:
    void OnSpawned();
    void OnDespawned();

    bool IsBusy() const;
    std::string_view ClipOf(AnimationState state) const;
    bool Refuses(AnimationState newState) const;
    void Enter(AnimationState newState, bool isVanished);
    void OnClipEnded();
    /// Whoever waits for the end of a movement hears of it, whatever ended it.
    void Complete();

    Animator* animator = nullptr;
    Figure* figure = nullptr;
    AudioHandler* audioHandler = nullptr;
    AnimationDirection direction = AnimationDirection::NONE;
    AnimationDirection wantedDirection = AnimationDirection::NONE;  // but for attacks
    AnimationDirection lastAttackDirection = AnimationDirection::NONE;
    double lastAttackTime = 0;
    float walkSpeed = 1;
    bool specialAttackReady = false;
    Color teamColor = WHITE;
    Ref<ClientAIHandler> falconAI;
    std::function<void()> onComplete;
};

}  // namespace zandrel
