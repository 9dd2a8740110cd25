/*
 * Builds a small badge that starts inactive, and the text for its number; whoever adds it fills
 * the label and activates the badge.
 */
#include "client/ui/CountBadge.h"

#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

SceneObject& AddCountBadge(SceneObject& widget, Text*& number) {
    Image& ground = AddImage(widget, "Count", "interface/diamond", {1, 1}, {-8, -6}, {44, 44});
    ground.color = style::CLOSE;
    ground.catchesPointer = false;
    number = &AddLabel(ground.object, "", style::SMALL_SIZE);
    number->rect.SetAnchoredPosition({0, 2});
    ground.object.SetActive(false);
    return ground.object;
}

std::string CountText(int count) {
    constexpr int MOST = 99;
    if (count <= 0) return {};
    // 99 still reads "99", and 100 is the first to read "99+".
    return count > MOST ? std::to_string(MOST) + "+" : std::to_string(count);
}

}  // namespace zandrel
