#include "client/buildables/HiddenTrapBehavior.h"

#include "client/app/SoundType.h"

namespace zandrel {

void HiddenTrapBehavior::OnSpawned() {
    BuildableBehavior::OnSpawned();
    ShowLook("hidden");
    Start(ShowAndThenHide());
}

Routine HiddenTrapBehavior::ShowAndThenHide() {
    co_await Seconds(1);
    currentlyHidden = true;
}

void HiddenTrapBehavior::StatisticsChanged() {
    BuildableBehavior::StatisticsChanged();
    currentlyHidden = Statistic(StatisticType::TRAP_VISIBLE) <= 0;
    SetTrapActive(Statistic(StatisticType::TRAP_ACTIVE) > 0);
}

void HiddenTrapBehavior::SetTrapActive(bool isActive) {
    ShowLook(isActive ? "" : "hidden");
    if (isActive) PlaySound(SoundType::TRAP_ACTIVATED);
}

}  // namespace zandrel
