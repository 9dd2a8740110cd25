#pragma once

#include <functional>

#include "client/app/ClientManager.h"
#include "engine/animation/Ease.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class BasicButton;
class ScrollView;

/// An arrow at each end of a road, there while more lies on its side. On a phone a finger draws the road itself, and
/// arrows would lie over its cards.
class PageArrows final : public ClientManagerBehaviour {
public:
    PageArrows(ScrollView& shown, Vector2 size, float secondsForWay, Ease easeOfWay = Ease::OUT_QUAD);

    /// Where the road goes, from 0, its left end, to 1: for -1, the left arrow, and 1, the right one. None: to that
    /// end.
    std::function<float(int direction)> goal;
    /// They lie beside the road.
    bool isOnPhones = false;
    void ScrollTo(float position);

    void OnLateFrame() override;

private:
    BasicButton& AddWay(int direction, Vector2 size);

    ScrollView& road;
    float seconds;
    Ease ease;
    BasicButton& left;
    BasicButton& right;
    Tween navigation;
};

}  // namespace zandrel
