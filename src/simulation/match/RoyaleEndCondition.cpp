#include "simulation/match/RoyaleEndCondition.h"

#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

void RoyaleEndCondition::OnAddedToScene() {
    secondPassed = Zandrel().SecondPassed.Subscribe([this] { Zandrel().CheckForRoyaleWinCondition(); });
    playerDied = Zandrel().PlayerDied.Subscribe([this] { Zandrel().CheckForRoyaleWinCondition(); });
}

void RoyaleEndCondition::OnRemovedFromScene() {
    secondPassed.End();
    playerDied.End();
}

}  // namespace zandrel
