/*
 * Runs the same win check on each death and once a second, so a result that comes about without a
 * death is noticed too.
 */
#include "simulation/match/RoyaleEndCondition.h"

#include "simulation/match/WinConditions.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

void RoyaleEndCondition::OnAddedToScene() {
    const auto check = [this] { Zandrel().winConditions->CheckForRoyaleWinCondition(); };
    secondPassed = Zandrel().SecondPassed.Subscribe(check);
    playerDied = Zandrel().PlayerDied.Subscribe(check);
}

void RoyaleEndCondition::OnRemovedFromScene() {
    secondPassed.End();
    playerDied.End();
}

}  // namespace zandrel
