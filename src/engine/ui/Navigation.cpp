/*
 * Finds the control that gets the focus when a key moves it. Tab and the arrows both leave out
 * controls that cannot be reached, which is tested by asking what the interface shows at a
 * control's centre. Tab then steps through an ordered list, while an arrow compares the positions
 * of the centres in the world.
 */
#include "engine/ui/Navigation.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/ElementMask.h"
#include "engine/ui/Interface.h"

namespace zandrel {
namespace {

Vector2 CentreOf(const SceneObject& object) {
    return object.transform.ToWorld(object.FindRect()->Area().Centre());
}

std::vector<Control*> ReachableControls(const Interface& interface) {
    std::vector<Control*> reachable = interface.Controls();
    std::erase_if(reachable, [&](const Control* control) { return !IsReachable(interface, *control); });
    return reachable;
}

/// The way from the root of the scene, as numbers of siblings.
std::vector<std::size_t> PathOf(const SceneObject& object) {
    std::vector<std::size_t> path;
    for (const SceneObject* step = &object; step; step = step->Parent())
        path.insert(path.begin(), step->SiblingIndex());
    return path;
}

std::vector<Control*> TabOrder(const Interface& interface) {
    std::vector<Control*> order;
    // A given `tabOrder` replaces the order of the hierarchy as long as at least one control in it
    // can be reached.
    for (const Ref<Control>& control : interface.tabOrder) {
        if (control && IsReachable(interface, *control)) order.push_back(control.Get());
    }
    if (!order.empty()) return order;
    order = ReachableControls(interface);
    // Paths compare number by number from the root, so {0, 2} comes before {0, 2, 1} and that
    // before {0, 3}: a parent first, then what is below it.
    std::sort(order.begin(), order.end(),
              [](const Control* a, const Control* b) { return PathOf(a->object) < PathOf(b->object); });
    return order;
}

}  // namespace

bool IsReachable(const Interface& interface, const Control& control) {
    const Canvas* canvas = CanvasOf(control.object);
    if (!canvas || !control.IsUsable()) return false;
    const SceneObject* seen = &control.object;
    const auto clip = SurroundingsOf(control.object).clip;
    const auto* mask = control.object.FindInParents<ElementMask>();
    // A control whose centre is clipped away is judged by its mask instead, so the focus can still
    // go to what scrolling would bring into view.
    if (mask && clip && !clip->Contains(CentreOf(*seen))) seen = &mask->object;
    const SceneObject* topmost = interface.ObjectAt(canvas->WorldToScreen(CentreOf(*seen)));
    // What holds it is its ground, and covers nothing.
    return topmost && (topmost == seen || topmost->IsBelow(*seen) || seen->IsBelow(*topmost));
}

Control* NextControl(const Interface& interface, bool backwards) {
    std::vector<Control*> order = TabOrder(interface);
    if (order.empty()) return nullptr;
    if (!interface.Focus()) return order.front();
    if (backwards) std::reverse(order.begin(), order.end());
    const auto current = std::find(order.begin(), order.end(), interface.Focus());
    // The reversed list serves the way back: from A in A, B, C it reads C, B, A, where A is last,
    // so C at the front is next. A focus that is not in the list leads to the front too.
    return current == order.end() || current + 1 == order.end() ? order.front() : *(current + 1);
}

Control* NeighbourOf(const Interface& interface, Key arrow) {
    if (!interface.Focus()) return nullptr;
    const Vector2 start = CentreOf(interface.Focus()->object);
    const Vector2 direction = arrow == Key::LEFT    ? Vector2{-1, 0}
                              : arrow == Key::RIGHT ? Vector2{1, 0}
                              : arrow == Key::UP    ? Vector2{0, 1}
                                                    : Vector2{0, -1};
    Control* nearest = nullptr;
    float smallest = std::numeric_limits<float>::infinity();
    for (Control* control : ReachableControls(interface)) {
        const Vector2 way = CentreOf(control->object) - start;
        // The dot product gives the way along the arrow. The focused control itself gets 0 and so
        // drops out.
        const float ahead = way.x * direction.x + way.y * direction.y;
        const float aside = std::abs(way.x * direction.y - way.y * direction.x);
        // What lies more to the side than ahead belongs to another arrow.
        if (ahead <= 0 || aside > ahead * 2) continue;
        // The way aside counts double: 100 ahead and 30 aside make 160, which loses to 150
        // straight ahead.
        const float distance = ahead + 2 * aside;
        if (distance >= smallest) continue;
        smallest = distance;
        nearest = control;
    }
    return nearest;
}

}  // namespace zandrel
