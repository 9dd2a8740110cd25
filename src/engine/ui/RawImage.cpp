/*
 * Draws one quad with its texture over its area; without a texture, nothing.
 */
#include "engine/ui/RawImage.h"

#include "engine/draw/QuadList.h"

namespace zandrel {

void RawImage::Draw(QuadList& quads, float alpha) const {
    if (!texture) return;
    quads.Use(texture.get());
    quads.Add(transform.World(), rect.Area(), part, Paint(alpha));
}

}  // namespace zandrel
