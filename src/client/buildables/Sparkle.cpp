/*
 * Lets small lights twinkle over an object while it is in view. A ViewWatcher calls Show on
 * entering and leaving the view, which builds the particles when first needed and switches them on
 * and off. OnFrame then opens them by shines, which the owner of the sparkle sets, and by
 * visibility.
 */
#include "client/buildables/Sparkle.h"

#include "client/app/GameManager.h"
#include "client/app/PerformanceManager.h"
#include "client/objects/GraphicsHandler.h"
#include "engine/draw/Particles.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/ViewWatcher.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void Sparkle::OnCreated() {
    graphicsHandler = object.Find<GraphicsHandler>();
    object.Add<ViewWatcher>().Changed.Add([this](bool isInView) { Show(isInView); });
}

void Sparkle::Show(bool isInView) {
    const bool isWanted = gameManager.performanceManager->IsInGameFeatureEnabled(InGameFeature::SPARKLES);
    // Built once and then kept: an object that never comes into view, or a device with sparkles
    // switched off, gets no particles at all.
    if (isInView && isWanted && !lights) {
        SceneObject& child = object.Child("Sparkle");
        child.transform.SetLocalPosition({0, 0.4F});
        lights = &child.Add<Particles>();
        lights->sprite = scene.sprites.Find("effects/spark");
        lights->color = Color::Hex(0xFFF0B8);
        lights->shape = Particles::Shape::BOX;
        lights->shapeSize = {0.9F, 0.7F};
        lights->speed = 0;
        lights->size = {0.1F, 0.2F};
        lights->lifetime = {0.5F, 0.9F};
        lights->spin = {-90, 90};
        lights->rate = 2.5F;
        // Each spark grows from nothing to full size at 40 percent of its life, then shrinks away.
        lights->sizeOverLife = Curve{{0, 0}, {0.4F, 1}, {1, 0}};
        lights->SetLayer("Projectiles");
    }
    // The setting is read when the view changes, so switching it takes effect the next time the
    // object enters or leaves.
    if (lights) lights->object.SetActive(isInView && isWanted);
}

// What lies hidden does not betray itself.
void Sparkle::OnFrame() {
    if (lights) lights->isOpen = shines && graphicsHandler && graphicsHandler->IsCurrentlyVisibleForLocalPlayer();
}

}  // namespace zandrel
