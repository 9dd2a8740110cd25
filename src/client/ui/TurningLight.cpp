/*
 * Adds rays behind a parent's present children and keeps them turning.
 */
#include "client/ui/TurningLight.h"

#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"

namespace zandrel {

void TurningLight::OnFrame() {
    constexpr float DEGREES_PER_SECOND = 36;
    // Scaled by the frame's time, so a full turn takes ten seconds at any frame rate.
    transform.SetLocalRotation(transform.LocalRotation() - DEGREES_PER_SECOND * scene.time.delta);
}

Image& AddTurningLight(SceneObject& parent, float size) {
    SceneObject& light = AddRectangle(parent, "Light", {size, size});
    // Children made first later on would end up behind the light.
    light.MakeFirstSibling();
    light.Add<TurningLight>();
    Image& rays = light.Add<Image>("treasure/rays");
    rays.catchesPointer = false;
    return rays;
}

}  // namespace zandrel
