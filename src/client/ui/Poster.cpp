/*
 * Makes a coloured card with rays in a column and stands figures on it. AddPoster returns the card
 * itself and not its masked frame, so what AddToPoster adds is not cut off by the mask and lies
 * over the rays.
 */
#include "client/ui/Poster.h"

#include <algorithm>

#include "engine/figures/FigureImage.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/ElementMask.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Looks.h"

namespace zandrel {

SceneObject& AddPoster(SceneObject& column, const Color& ground, float height) {
    constexpr float RAYS = 460;
    SceneObject& poster = column.Child("Poster");
    // No width is asked for here, only a height.
    poster.Add<LayoutSize>(std::nullopt, height);
    poster.Add<Image>("interface/tab").color = ground;
    SceneObject& frame = poster.Child("Frame");
    frame.Rect().Stretch(4, 4, 4, 4);
    // The rays are 460 square whatever the poster's size; the mask cuts them to the frame, 4 units
    // inside the edge.
    frame.Add<ElementMask>();
    auto& rays = AddRectangle(frame, "Rays", {RAYS, RAYS}).Add<Image>("treasure/rays");
    rays.color = WHITE.WithAlpha(0.35F);
    rays.catchesPointer = false;
    return poster;
}

void AddToPoster(SceneObject& poster, const char* drawing, float x, float size, bool facesLeft) {
    SceneObject& figure = AddAt(poster, "Guardian", {0.5F, 0}, {x, 14}, {size, size});
    figure.Add<FigureImage>(drawing).GetFigure().facesLeft = facesLeft;
}

}  // namespace zandrel
