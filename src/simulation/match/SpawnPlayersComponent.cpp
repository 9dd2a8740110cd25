/*
 * Has the manager check for spawning players at each SecondPassed signal, from entering the scene
 * until removal.
 */
#include "simulation/match/SpawnPlayersComponent.h"

#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

void SpawnPlayersComponent::OnAddedToScene() {
    secondPassed = Zandrel().SecondPassed.Subscribe([this] { Zandrel().CheckForPlayersSpawning(); });
}

void SpawnPlayersComponent::OnRemovedFromScene() {
    secondPassed.End();
}

}  // namespace zandrel
