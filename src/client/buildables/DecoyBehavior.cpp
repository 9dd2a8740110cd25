/*
 * Tilts the decoy to a random side when it loses health and survives: from 80 to 60 it totters,
 * from 20 to 0 it does not.
 */
#include "client/buildables/DecoyBehavior.h"

#include "engine/animation/Tweens.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void DecoyBehavior::StatisticsChanged() {
    constexpr float TILT = 15;
    constexpr float SECONDS = 0.4F;
    const float health = Statistic(StatisticType::HEALTH);
    if (health > 0 && health < lastHealth && object.IsActiveInHierarchy()) {
        const float side = scene.random.Float() < 0.5F ? -1 : 1;
        // Ends a swing still under way, or two would set the rotation at once.
        KillTweens(object);
        Punch(object, {side * TILT, 0, 0}, SECONDS, 3, 1, [this](Vector3 tilt) { transform.SetLocalRotation(tilt.x); });
    }
    // Comes last, so that the comparison above sees lastHealth as it was before this call.
    BuildableBehavior::StatisticsChanged();
}

}  // namespace zandrel
