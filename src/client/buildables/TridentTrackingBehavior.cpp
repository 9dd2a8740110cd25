/*
 * Gives a trident a glitter of stars that only its owner sees, and floats a "+" with the trident
 * icon whenever an interaction with it completes.
 */
#include "client/buildables/TridentTrackingBehavior.h"

#include "client/app/GameManager.h"
#include "client/effects/PolishManager.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "core/LoggerBase.h"
#include "engine/draw/Particles.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void TridentTrackingBehavior::OnCreated() {
    BuildableBehavior::OnCreated();
    // The particles sit on a child of their own, so OnSpawned can switch them off without hiding
    // the trident.
    ownersParticles = &object.Child("Glitter").Add<Particles>();
    ownersParticles->sprite = scene.sprites.Find("effects/star");
    ownersParticles->shape = Particles::Shape::CIRCLE;
    ownersParticles->speed = 0.2F;
    ownersParticles->rate = 6;
    ownersParticles->SetLayer("Decorations");
}

void TridentTrackingBehavior::OnSpawned() {
    BuildableBehavior::OnSpawned();
    // A missing owner is only logged. The glitter below is decided by the ID alone and needs no
    // component.
    if (!gameManager.GetPhysicsComponentByServerID(identity->ownerID)) {
        Log().Error("TridentTrackingBehavior can't find CPC for ownerID: {0}", identity->ownerID);
    }
    ownersParticles->object.SetActive(gameManager.IsLocalPlayerID(identity->ownerID));
}

void TridentTrackingBehavior::OnInteractionComplete(int /*byServerID*/, bool /*byLocalPlayer*/) {
    PolishManager& polish = *gameManager.polishManager;
    polish.SpawnFloatingText("+", PlaceOfWords(), polish.defaultFloatingTextColor, FloatingTextIcon::TRIDENT);
}

}  // namespace zandrel
