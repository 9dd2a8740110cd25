/*
 * Adds an arrow to the hidden trap that points where it pushes. Spawning turns the arrow by the
 * creation event, and SetTrapActive, called by the base with changed statistics, shows or hides
 * it.
 */
#include "client/buildables/PushTrapBehavior.h"

#include "client/objects/KessExtensions.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "rules/math/RotationUtil.h"

namespace zandrel {

void PushTrapBehavior::OnCreated() {
    HiddenTrapBehavior::OnCreated();
    arrowSpriteRenderer = &object.Child("Arrow").Add<SpriteRenderer>("effects/push-arrow");
    arrowSpriteRenderer->SetLayer("Decorations");
    arrowSpriteRenderer->SetOrder(1);
}

void PushTrapBehavior::OnSpawned() {
    HiddenTrapBehavior::OnSpawned();
    // The base does not call SetTrapActive on spawning, so an arrow still on from before has to be
    // switched off here.
    arrowSpriteRenderer->SetEnabled(false);
    const auto& event = identity->creationEvent;
    const float radians = event ? RotationUtil::ConvertRotationEnumToFloat(event->rotation) : 0;
    // The event's rotation comes in radians and the transform takes degrees: half of pi becomes
    // 90.
    arrowSpriteRenderer->transform.SetRotation(radians * DEGREES_PER_RADIAN);
}

void PushTrapBehavior::SetTrapActive(bool isActive) {
    HiddenTrapBehavior::SetTrapActive(isActive);
    arrowSpriteRenderer->SetEnabled(isActive);
}

}  // namespace zandrel
