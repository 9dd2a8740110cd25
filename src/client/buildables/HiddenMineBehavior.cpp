/*
 * Hands the mine's life on to an Explosive: spawning begins it, changed statistics tell it of the
 * countdown, and the end sets it off. Meanwhile currentlyHidden turns true when the time in the
 * open is over, and false again for the blast.
 */
#include "client/buildables/HiddenMineBehavior.h"

#include "client/app/SoundType.h"
#include "client/buildables/Explosive.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void HiddenMineBehavior::OnCreated() {
    BuildableBehavior::OnCreated();
    explosive = &object.Add<Explosive>();
}

void HiddenMineBehavior::OnSpawned() {
    BuildableBehavior::OnSpawned();
    explosive->Begin(ObjectType::HIDDEN_MINE);
    Start(HideMineAfterSpawn());
}

Routine HiddenMineBehavior::HideMineAfterSpawn() {
    // Time already lived counts, so a mine that is older than that hides at once.
    if (const float left = SECONDS_IN_THE_OPEN - identity->Age(); left > 0) co_await Seconds(left);
    currentlyHidden = true;
}

void HiddenMineBehavior::StatisticsChanged() {
    BuildableBehavior::StatisticsChanged();
    explosive->Follow(Statistic(StatisticType::COUNTING_DOWN) != 0);
}

bool HiddenMineBehavior::EndByItself() {
    currentlyHidden = false;
    return explosive->Explode(SoundType::EXPLOSION);
}

}  // namespace zandrel
