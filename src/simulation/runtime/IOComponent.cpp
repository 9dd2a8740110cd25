/*
 * Reaches the match's shared services by walking from the component's object to its manager and on
 * to the rules; no link is checked for null, so `gameObject` must be set first.
 */
#include "simulation/runtime/IOComponent.h"

#include "rules/match/SharedGameManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

ZandrelManager& IOComponent::Zandrel() const {
    return *gameObject->zandrelManager;
}
SharedGameManager& IOComponent::Shared() const {
    return *Zandrel().sharedGameManager;
}
GameData& IOComponent::Data() const {
    return *Shared().gameData;
}
LoggerBase& IOComponent::Log() const {
    return Zandrel().Log();
}

}  // namespace zandrel
