#include "engine/figures/FigureImage.h"

#include "engine/draw/QuadList.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void FigureImage::OnCreated() {
    figure = &object.Add<Figure>(drawing);
    figure->SetEnabled(false);
}

void FigureImage::Draw(QuadList& quads, float alpha) const {
    constexpr float HEIGHT = 1.25F;  // of a figure in the world
    const Rectangle area = rect.Area();
    if (part == Part::HEAD) {
        const Placement middle = transform.World() * Placement::Of(area.Centre(), 0, {1, 1});
        return figure->DrawHead(quads, middle, area.Size(), alpha * color.a);
    }
    const float scale = area.height / HEIGHT;
    const Vector2 feet{area.Centre().x, area.y};
    figure->Draw(quads, transform.World() * Placement::Of(feet, 0, {scale, scale}), alpha * color.a);
}

}  // namespace zandrel
