/*
 * Hands countdown and explosion to an Explosive component, which is added once, begun at each
 * spawn and told at each change of statistics whether the countdown runs.
 */
#include "client/buildables/ExplodingBarrelBehavior.h"

#include "client/app/GameManager.h"
#include "client/app/Haptics.h"
#include "client/app/SoundType.h"
#include "client/buildables/Explosive.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void ExplodingBarrelBehavior::OnCreated() {
    BuildableBehavior::OnCreated();
    explosive = &object.Add<Explosive>();
}

void ExplodingBarrelBehavior::OnSpawned() {
    BuildableBehavior::OnSpawned();
    explosive->Begin(ObjectType::EXPLODING_BARREL);
}

void ExplodingBarrelBehavior::StatisticsChanged() {
    BuildableBehavior::StatisticsChanged();
    explosive->Follow(Statistic(StatisticType::COUNTING_DOWN) != 0);
}

bool ExplodingBarrelBehavior::EndByItself() {
    // The device vibrates only if Explode reports success; otherwise the caller learns that the
    // barrel did not end by itself.
    if (!explosive->Explode(SoundType::EXPLOSION)) return false;
    Vibrate(gameManager, Haptic::MEDIUM);
    return true;
}

}  // namespace zandrel
