/*
 * Turns a rise in the gold statistic into a floating text, by comparing each amount with the one
 * before.
 */
#include "client/buildables/GoldMineBehavior.h"

#include <utility>

#include "client/app/GameManager.h"
#include "client/effects/PolishManager.h"
#include "core/Format.h"

namespace zandrel {

void GoldMineBehavior::ResetState() {
    BuildableBehavior::ResetState();
    lastGoldAmount = 0;
}

void GoldMineBehavior::StatisticsChanged() {
    BuildableBehavior::StatisticsChanged();
    const float gold = Statistic(StatisticType::GOLD);
    // The new amount is stored even when nothing is shown: 10 to 15 shows +5, a fall to 0 shows
    // nothing, and a later 5 shows +5 again.
    const float gained = gold - std::exchange(lastGoldAmount, gold);
    if (gained <= 0) return;
    PolishManager& polish = *gameManager.polishManager;
    polish.SpawnFloatingText(Format("+{0}", gained), PlaceOfWords(), polish.defaultFloatingTextColor,
                             FloatingTextIcon::GOLD);
}

}  // namespace zandrel
