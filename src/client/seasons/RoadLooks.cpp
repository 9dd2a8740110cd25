/*
 * Draws the pieces of a road inside a column: the bar that leads to the next column, and the
 * diamond on it with its number. Nothing is kept between calls; whoever adds a milestone can hold
 * on to the returned object and light it anew later.
 */
#include "client/seasons/RoadLooks.h"

#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void AddWay(SceneObject& column, const Way& way) {
    constexpr float EDGE = 4;
    constexpr float HEIGHT = 18;
    const auto add = [&](float length, float height, const Color& color) {
        SceneObject& part = AddRectangle(column, "Way", {length, height});
        // Held at its left end, so a shorter share still begins where the way does.
        part.Rect().SetPivot({0, 0.5F});
        part.Rect().SetAnchoredPosition({0, way.place});
        Image& image = part.Add<Image>();
        image.color = color;
        image.catchesPointer = false;
    };
    // Stacked from back to front. With a length of 200, a share of 0.5 and a shareNow of 0.25, the
    // frame is 26 high, the coloured bar 100 long and the thin one 50.
    add(way.length, HEIGHT + 2 * EDGE, style::EDGE);
    add(way.length, HEIGHT, style::EDGE.WithAlpha(0.5F));
    if (way.share > 0) add(way.length * way.share, HEIGHT, way.color);
    if (way.shareNow > 0) add(way.length * way.shareNow, HEIGHT * 0.4F, WHITE.WithAlpha(0.8F));
}

SceneObject& AddMilestone(SceneObject& column, float place, float size, bool isReached) {
    Image& milestone = AddImage(column, "Milestone", "interface/diamond", {0.5F, 0.5F}, {0, place}, {size, size});
    milestone.catchesPointer = false;
    LightMilestone(milestone.object, isReached);
    return milestone.object;
}

void LightMilestone(SceneObject& milestone, bool isReached) {
    milestone.Get<Image>().color = isReached ? style::MARK : Hsv(style::VIOLET, 0.25, 0.75);
}

Text& AddMilestoneNumber(SceneObject& milestone, std::string_view number) {
    // Sized from the diamond, which needs its own size first: 50 high gives 19.
    Text& text = AddTitle(milestone, number, milestone.Rect().Height() * 0.38F);
    text.rect.Stretch(0, 3, 0, 0);
    return text;
}

}  // namespace zandrel
