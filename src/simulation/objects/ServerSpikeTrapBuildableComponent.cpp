/*
 * Sets off the inherited Explode, whoever the victim was.
 */
#include "simulation/objects/ServerSpikeTrapBuildableComponent.h"

namespace zandrel {

void ServerSpikeTrapBuildableComponent::TrapActivated(ObjectNetworkHandler& /*victim*/) {
    Explode();
}

}  // namespace zandrel
