#pragma once

#include <functional>
#include <string_view>

#include "client/app/ClientManager.h"
#include "engine/draw/Color.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class ClientAIHandler;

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
    ONE_SHOT = 12,
};

enum class AnimationDirection { NONE = 0, LEFT = 1, RIGHT = 2, UP = 3, DOWN = 4 };

/// Decides how a figure moves: what it does now, what may interrupt it, and where it looks.
class AnimationHandler final : public ClientManagerBehaviour {
public:
    /// Refused while something more important is being done.
    void ChangeAnimationState(AnimationState newState, bool useAttackFX, bool isVanished,
                              std::function<void()> onAnimComplete = {});
    /// Below 0 it walks backwards.
    void SetWalkAnimationSpeed(float newSpeed, bool forceRefresh);
    void SetFacingDirection(Vector2 direction);
    void ChangeAnimationDirection(AnimationDirection direction, bool isAttack);
    void SetHolding(bool charging);
    void SetSpecialAttackVisible(bool visible);
    void SetFalconAI(ClientAIHandler* falcon);
    void SetTeamColor(const Color& color);
    bool TryPlaySummonAnimation();
    bool HasDeathAnimation() const;
    void PlayDeathAnimation(std::function<void()> onComplete);
    bool IsPlayingWinAnimation() const;
    bool HasAnimationState(std::string_view name) const;

    AnimationState animationState = AnimationState::IDLE;
    Vector2 attackDirection;
    bool usesAttackDirection = false;
    bool useAttackAnimationForAbilities = false;
};

}  // namespace zandrel
