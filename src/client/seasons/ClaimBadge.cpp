/*
 * Adds a small diamond with a number to the corner of a widget and hands the number's label back
 * through the reference, for the caller to fill.
 */
#include "client/seasons/ClaimBadge.h"

#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

SceneObject& AddClaimBadge(SceneObject& widget, Text*& number) {
    SceneObject& badge = AddRectangle(widget, "Claimable", {44, 44});
    badge.Rect().SetAnchors({1, 1});
    badge.Rect().SetAnchoredPosition({-6, -4});
    Image& ground = badge.Add<Image>("interface/diamond");
    ground.color = style::CLOSE;
    ground.catchesPointer = false;
    number = &AddLabel(badge, "", style::SMALL_SIZE);
    number->rect.SetAnchoredPosition({0, 2});
    // Hidden at first; the caller switches it on once there is something to count.
    badge.SetActive(false);
    return badge;
}

}  // namespace zandrel
