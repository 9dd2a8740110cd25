/*
 * Keeps a number within a range and shows it through the anchors of the fill and the handle.
 * Pointer places and arrow keys are turned back into a number and handed to SetValue. Each change
 * passes through Set, which limits it, shows it and then raises Changed unless it was asked to be
 * silent.
 */
#include "engine/ui/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/input/Touch.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void Slider::Set(float newValue, bool tells) {
    if (wholeNumbers) newValue = std::round(newValue);
    // What is no number is taken for the lowest.
    newValue = newValue > least ? std::min(newValue, std::max(least, most)) : least;
    // An equal value stops here, so a listener that sets the same number again starts no loop.
    if (value == newValue) return;
    value = newValue;
    Show();
    if (tells) Changed.Raise(value);
}

void Slider::SetRange(float lowest, float highest) {
    least = lowest;
    most = highest;
    Set(value, true);
    // Set returns early when the value still fits, though its share may differ: 5 moves from 0.5
    // to 0.25 when 0..10 becomes 0..20.
    Show();
}

void Slider::Show() const {
    const float share = most > least ? (value - least) / (most - least) : 0;
    // For LEFT or DOWN a share of 0.3 fills from 0.7 to 1, with the handle at 0.7.
    const float begin = IsReversed() ? 1 - share : 0;
    const float end = IsReversed() ? 1 : share;
    const float edge = IsReversed() ? begin : end;
    if (fill) {
        IsLevel() ? fill->Rect().SetAnchors({begin, 0}, {end, 1}) : fill->Rect().SetAnchors({0, begin}, {1, end});
    }
    if (handle) {
        IsLevel() ? handle->Rect().SetAnchors({edge, 0}, {edge, 1}) : handle->Rect().SetAnchors({0, edge}, {1, edge});
    }
}

// The line that the handle runs along is the rectangle around it.
void Slider::FollowPointer(const PointerEvent& event) {
    const SceneObject* moved = handle ? handle.Get() : fill.Get();
    const SceneObject& line = moved && moved->Parent() ? *moved->Parent() : object;
    const RectTransform* room = line.FindRect();
    if (!room || room->Area().Empty() || !IsUsable()) return;
    const Vector2 place = (line.transform.ToLocal(event.world) - room->Area().Min()) / room->Size();
    const float share = std::clamp(IsLevel() ? place.x : place.y, 0.0F, 1.0F);
    SetValue(least + (most - least) * (IsReversed() ? 1 - share : share));
}

bool Slider::TakeKey(const InputEvent& event) {
    const Key more = IsLevel() ? Key::RIGHT : Key::UP;
    const Key less = IsLevel() ? Key::LEFT : Key::DOWN;
    if (event.kind != InputEvent::Kind::KEY_DOWN || (event.key != more && event.key != less)) return false;
    const float step = wholeNumbers ? 1 : (most - least) / 20;
    // Keys follow what is seen: on a LEFT slider the right key lowers the value.
    SetValue(value + ((event.key == more) != IsReversed() ? step : -step));
    return true;
}

// A finger on a slider in a list may be about to scroll, so it moves the handle only when it leaves or goes along.
void Slider::OnPointerDown(PointerEvent& event) {
    Control::OnPointerDown(event);
    if (event.button == MouseButton::LEFT && event.finger == Touch::MOUSE) FollowPointer(event);
}

void Slider::OnPointerClick(PointerEvent& event) {
    event.Take();
    if (event.button == MouseButton::LEFT) FollowPointer(event);
}

void Slider::OnDragBegin(PointerEvent& event) {
    const Vector2 way = event.position - event.start;
    // A sideways finger suits a level slider, an upright one the others. Otherwise the event stays
    // untaken.
    dragged = event.finger == Touch::MOUSE || (std::abs(way.x) > std::abs(way.y)) == IsLevel();
    if (!dragged) return;
    event.Take();
    FollowPointer(event);
}

void Slider::OnDrag(PointerEvent& event) {
    if (dragged) FollowPointer(event);
}

}  // namespace zandrel
