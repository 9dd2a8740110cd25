/*
 * Puts two buttons on its object that scroll a road sideways, and decides on each late frame which
 * of them shows. A click asks goal where to go, or heads for the end on its side when goal is
 * empty, and ScrollTo tweens the road there.
 */
#include "client/ui/PageArrows.h"

#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ScreenLooks.h"
#include "engine/animation/Tweens.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/ScrollView.h"

namespace zandrel {

PageArrows::PageArrows(ScrollView& shown, Vector2 size, float secondsForWay, Ease easeOfWay)
    : road(shown), seconds(secondsForWay), ease(easeOfWay), left(AddWay(-1, size)), right(AddWay(1, size)) {}

BasicButton& PageArrows::AddWay(int direction, Vector2 size) {
    BasicButton& button = AddBasicButton(object, "");
    button.object.Rect().SetSize(size);
    button.object.Rect().SetCorner({direction < 0 ? 0.0F : 1.0F, 0.5F}, {0, 0});
    AddArrow(button, direction < 0);
    // goal is read at the click, so it may be set after construction.
    button.SetClickCallback([this, direction] { ScrollTo(goal ? goal(direction) : direction < 0 ? 0.0F : 1.0F); });
    return button;
}

void PageArrows::ScrollTo(float position) {
    // The earlier way is ended first, else two tweens would both write the position.
    navigation.Kill();
    navigation = Change(object, road.Position().x, position, seconds, [this](float now) {
                     road.SetHorizontalPosition(now);
                 }).SetEase(ease);
}

void PageArrows::OnLateFrame() {
    constexpr float EPSILON = 0.001F;
    // A road at most one unit wider than its view counts as short and gets no arrows.
    const bool isLong = road.content->Rect().Width() > road.object.Rect().Width() + 1;
    const bool areThere = isLong && (isOnPhones || !gameManager.screenManager->IsScreenSmall());
    left.object.SetActive(areThere && road.Position().x > EPSILON);
    right.object.SetActive(areThere && road.Position().x < 1 - EPSILON);
}

}  // namespace zandrel
