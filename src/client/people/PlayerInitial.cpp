/*
 * Shows a name as its first UTF-8 character on a colour computed from its bytes. The letter's size
 * is taken from the object's height once, in the constructor, so the rectangle needs its size
 * before the component is added, as `AddPlayerInitial` does.
 */
#include "client/people/PlayerInitial.h"

#include <numeric>
#include <string>

#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

std::string_view FirstLetter(std::string_view text) {
    std::size_t end = 1;
    while (end < text.size() && (static_cast<unsigned char>(text[end]) & 0xC0U) == 0x80U)
        ++end;
    return text.substr(0, end);
}

double HueOf(std::string_view name) {
    const int sum = std::accumulate(name.begin(), name.end(), 0,
                                    [](int total, char byte) { return total + static_cast<unsigned char>(byte); });
    // "Al" gives 65 + 108 = 173, and 173 * 47 % 360 = 211. As 47 shares no factor with 360, sums
    // that differ by one land 47 degrees apart. The order of the letters does not count.
    return sum * 47 % 360;
}

}  // namespace

PlayerInitial::PlayerInitial()
    : ground(object.Add<Image>("interface/round")), letter(AddLabel(object, "", object.Rect().Height() * 0.46F)) {
    ground.catchesPointer = false;
    letter.outline = style::OUTLINE;
    letter.rect.Stretch(0, 2);
}

void PlayerInitial::SetName(std::string_view name) {
    ground.color = Hsv(HueOf(name), 0.55, 0.7);
    letter.SetText(FirstLetter(name));
}

PlayerInitial& AddPlayerInitial(SceneObject& parent, float size) {
    return AddRectangle(parent, "Initial", {size, size}).Add<PlayerInitial>();
}

}  // namespace zandrel
