/*
 * Decides when a trap is hidden and which look it wears. Spawning opens a short time in which
 * isNew keeps it in the open; after that the TRAP_VISIBLE statistic decides, and TRAP_ACTIVE
 * switches the look. Derived traps hook into SetTrapActive, which is called with each change of
 * statistics.
 */
#include "client/buildables/HiddenTrapBehavior.h"

#include "client/app/SoundType.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "engine/draw/SortingGroup.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void HiddenTrapBehavior::OnCreated() {
    constexpr int UNDER_EVERYBODY = -2;
    BuildableBehavior::OnCreated();
    object.Add<SortingGroup>().order = UNDER_EVERYBODY;
}

void HiddenTrapBehavior::OnSpawned() {
    BuildableBehavior::OnSpawned();
    ShowLook("hidden");
    Start(ShowAndThenHide());
}

Routine HiddenTrapBehavior::ShowAndThenHide() {
    // News may arrive during the wait, and without this flag it would hide the trap too early.
    isNew = true;
    if (const float left = SECONDS_IN_THE_OPEN - identity->Age(); left > 0) co_await Seconds(left);
    isNew = false;
    HideUnlessFound();
}

void HiddenTrapBehavior::HideUnlessFound() {
    currentlyHidden = !isNew && Statistic(StatisticType::TRAP_VISIBLE) <= 0;
}

void HiddenTrapBehavior::StatisticsChanged() {
    BuildableBehavior::StatisticsChanged();
    HideUnlessFound();
    SetTrapActive(Statistic(StatisticType::TRAP_ACTIVE) > 0);
}

void HiddenTrapBehavior::SetTrapActive(bool isActive) {
    ShowLook(isActive ? "" : "hidden");
    if (isActive) PlaySound(SoundType::TRAP_ACTIVATED);
}

}  // namespace zandrel
