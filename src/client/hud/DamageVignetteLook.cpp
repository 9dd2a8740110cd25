/*
 * Stretches a vignette picture over the panel, fully transparent at first and letting the pointer
 * through to whatever lies beneath.
 */
#include "client/hud/DamageVignette.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"

namespace zandrel {

void DamageVignette::Build() {
    object.Rect().Stretch();
    image = &object.Add<Image>("effects/vignette");
    image->catchesPointer = false;
    image->color.a = 0;
}

}  // namespace zandrel
