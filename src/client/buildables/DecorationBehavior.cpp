#include "client/buildables/DecorationBehavior.h"

#include "client/objects/DecorationBits.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/ZandrelObjectComponent.h"

namespace zandrel {

void DecorationBehavior::OnSpawned() {
    BuildableBehavior::OnSpawned();
    const auto& event = identity->creationEvent;
    if (event && DecorationBits(event->extraBits).flipX) graphicsHandler->SetFlipX(true);
}

}  // namespace zandrel
