/*
 * Adds a child with slow, small bubbles to the hidden trap, and opens or closes it each frame by
 * who may see the trap.
 */
#include "client/buildables/PoisonTrapBehavior.h"

#include "client/app/GameManager.h"
#include "client/effects/PolishManager.h"
#include "client/objects/GraphicsHandler.h"
#include "engine/draw/Particles.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void PoisonTrapBehavior::OnCreated() {
    HiddenTrapBehavior::OnCreated();
    bubbles = &object.Child("Bubbles").Add<Particles>();
    bubbles->sprite = scene.sprites.Find("effects/puff");
    bubbles->color = gameManager.polishManager->poisonColor;
    bubbles->shape = Particles::Shape::CIRCLE;
    bubbles->shapeSize = {0.6F, 0.6F};
    bubbles->size = {0.08F, 0.16F};
    bubbles->speed = 0.05F;
    bubbles->lifetime = 0.8F;
    bubbles->rate = 3;
    bubbles->SetLayer("Decorations");
}

// They would betray it.
void PoisonTrapBehavior::OnFrame() {
    // A hidden trap still bubbles for its own side, but not for opponents. Either way the trap
    // itself must be visible to the local player.
    bubbles->isOpen = (!currentlyHidden || IsFriendly()) && graphicsHandler->IsCurrentlyVisibleForLocalPlayer();
}

}  // namespace zandrel
