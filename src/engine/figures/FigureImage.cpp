/*
 * Draws a figure inside a rectangle of the interface. The figure belongs to the object but is
 * disabled, so Draw alone puts it on the screen, faded by the alpha of the colour, too.
 */
#include "engine/figures/FigureImage.h"

#include <algorithm>

#include "engine/draw/QuadList.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

FigureImage::FigureImage(const std::string& drawing, Part shownPart)
    : part(shownPart), figure(object.Add<Figure>(drawing)) {
    figure.SetEnabled(false);
}

float FigureImage::Scale() const {
    constexpr float HEIGHT = 1.25F;    // of a figure in the world
    constexpr float NARROWEST = 0.8F;  // for its height
    // The tighter side decides: 100 high and 40 wide gives min(100, 50) / 1.25 = 40.
    return std::min(rect.Height(), rect.Width() / NARROWEST) / HEIGHT;
}

void FigureImage::Draw(QuadList& quads, float alpha) const {
    const Rectangle area = rect.Area();
    if (part == Part::HEAD) {
        const Placement middle = transform.World() * Placement::Of(area.Centre(), 0, {1, 1});
        return figure.DrawHead(quads, middle, area.Size(), alpha * color.a);
    }
    const float scale = Scale();
    // A whole figure is placed by its feet, at the middle of the lower edge.
    const Vector2 feet{area.Centre().x, area.y};
    figure.Draw(quads, transform.World() * Placement::Of(feet, 0, {scale, scale}), alpha * color.a);
}

}  // namespace zandrel
