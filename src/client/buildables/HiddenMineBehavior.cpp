#include "client/buildables/HiddenMineBehavior.h"

#include "client/app/SoundType.h"
#include "client/buildables/Explosive.h"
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
    co_await Seconds(1);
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
