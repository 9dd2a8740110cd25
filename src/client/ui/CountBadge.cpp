#include "client/ui/CountBadge.h"

#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

SceneObject& AddCountBadge(SceneObject& widget, Text*& number) {
    SceneObject& badge = AddRectangle(widget, "Count", {44, 44});
    badge.Rect().SetPlace({1, 1}, {-8, -6});
    Image& ground = badge.Add<Image>("interface/diamond");
    ground.color = style::CLOSE;
    ground.catchesPointer = false;
    number = &AddLabel(badge, "", style::SMALL_SIZE);
    number->rect.SetAnchoredPosition({0, 2});
    badge.SetActive(false);
    return badge;
}

std::string CountText(int count) {
    constexpr int MOST = 99;
    if (count <= 0) return {};
    return count > MOST ? std::to_string(MOST) + "+" : std::to_string(count);
}

}  // namespace zandrel
