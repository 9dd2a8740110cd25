#include "client/ui/ScrollingImage.h"

#include "engine/ui/RawImage.h"
#include "engine/ui/ScrollView.h"

namespace zandrel {

/// As much of the texture as fits the view without being stretched, and so far along as the road has come.
void ScrollingImage::OnLateFrame() {
    if (!image.texture || !scrollRect.content) return;
    const SceneObject& view = scrollRect.viewport ? *scrollRect.viewport : scrollRect.object;
    const Vector2 seen = view.FindRect()->Size();
    if (seen.x <= 0 || seen.y <= 0) return;
    const float shape = static_cast<float>(image.texture->Width()) / static_cast<float>(image.texture->Height());
    image.part.width = seen.x / seen.y / shape;
    image.part.x = scrollRect.content->Rect().Width() * scrollRect.Position().x / seen.x * parallaxMultiplier;
}

}  // namespace zandrel
