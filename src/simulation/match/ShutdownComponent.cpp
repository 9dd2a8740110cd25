/*
 * Ends the game at the first SecondPassed signal after entering the scene, unsubscribing first so
 * that it asks only once.
 */
#include "simulation/match/ShutdownComponent.h"

#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

void ShutdownComponent::OnAddedToScene() {
    secondPassed = Zandrel().SecondPassed.Subscribe([this] {
        secondPassed.End();
        Zandrel().EndGame();
    });
}

void ShutdownComponent::OnRemovedFromScene() {
    secondPassed.End();
}

}  // namespace zandrel
