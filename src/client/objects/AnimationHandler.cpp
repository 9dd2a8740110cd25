#include "client/objects/AnimationHandler.h"

namespace zandrel {

void AnimationHandler::ChangeAnimationState(AnimationState newState, bool /*useAttackFX*/, bool /*isVanished*/,
                                            std::function<void()> onAnimComplete) {
    animationState = newState;
    if (onAnimComplete) onAnimComplete();
}
void AnimationHandler::SetWalkAnimationSpeed(float /*newSpeed*/, bool /*forceRefresh*/) {}
void AnimationHandler::SetFacingDirection(Vector2 /*direction*/) {}
void AnimationHandler::ChangeAnimationDirection(AnimationDirection /*direction*/, bool /*isAttack*/) {}
void AnimationHandler::SetHolding(bool /*charging*/) {}
void AnimationHandler::SetSpecialAttackVisible(bool /*visible*/) {}
void AnimationHandler::SetFalconAI(ClientAIHandler* /*falcon*/) {}
void AnimationHandler::SetTeamColor(const Color& /*color*/) {}
bool AnimationHandler::TryPlaySummonAnimation() {
    return false;
}
bool AnimationHandler::HasDeathAnimation() const {
    return false;
}
void AnimationHandler::PlayDeathAnimation(std::function<void()> onComplete) {
    ChangeAnimationState(AnimationState::DEATH, false, false, std::move(onComplete));
}
bool AnimationHandler::IsPlayingWinAnimation() const {
    return false;
}
bool AnimationHandler::HasAnimationState(std::string_view /*name*/) const {
    return false;
}

}  // namespace zandrel
