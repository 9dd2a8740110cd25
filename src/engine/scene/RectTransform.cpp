/*
 * Derives the size and place of an interface rectangle from its anchors, pivot and size delta and
 * from the size of its parent's rectangle. The setters change these inputs and mark the object's
 * transform as changed; Measure writes the size. What needs the size goes through Size, which asks
 * for the world placement before it reads the field.
 */
#include "engine/scene/RectTransform.h"

#include "engine/scene/SceneObject.h"

namespace zandrel {

void RectTransform::Change() {
    object.transform.MarkChanged();
}

Vector2 RectTransform::Measure() const {
    const SceneObject* parent = object.Parent();
    const RectTransform* around = parent ? parent->FindRect() : nullptr;
    // Without a rectangle around it, the anchors span nothing and the size is the size delta
    // alone.
    const Vector2 space = around ? around->size : Vector2{};
    size = (anchorMax - anchorMin) * space + sizeDelta;
    const Vector2 share = anchorMin + (anchorMax - anchorMin) * pivot;
    // The place counts from the parent's pivot: with both anchors at 0 in a parent 200 wide whose
    // pivot is 0.5, it is 200 * (0 - 0.5) = -100, the left edge.
    return around ? space * (share - around->pivot) : Vector2{};
}

Vector2 RectTransform::Size() const {
    object.transform.World();
    return size;
}

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
    anchorMin = min;
    anchorMax = max;
    Change();
}

void RectTransform::Stretch(float left, float bottom, float right, float top) {
    SetAnchors({0, 0}, {1, 1});
    SetOffsetMin({left, bottom});
    SetOffsetMax({-right, -top});
}

void RectTransform::SetPivot(Vector2 share) {
    pivot = share;
    Change();
}

void RectTransform::SetAnchoredPosition(Vector2 position) {
    if (anchoredPosition == position) return;
    anchoredPosition = position;
    Change();
}

void RectTransform::SetPlace(Vector2 anchor, Vector2 position) {
    SetAnchors(anchor);
    SetAnchoredPosition(position);
}

void RectTransform::SetCorner(Vector2 corner, Vector2 position) {
    SetPivot(corner);
    SetPlace(corner, position);
}

void RectTransform::SetShift(Vector2 by) {
    if (shift == by) return;
    shift = by;
    Change();
}

void RectTransform::SetSizeDelta(Vector2 delta) {
    if (sizeDelta == delta) return;
    sizeDelta = delta;
    Change();
}

void RectTransform::SetSize(Vector2 newSize) {
    // With fixed anchors, size and size delta grow alike: a delta of -20 at size 180 becomes 0 for
    // size 200.
    SetSizeDelta(sizeDelta + newSize - Size());
}

void RectTransform::SetWidth(float width) {
    SetSize({width, Height()});
}

void RectTransform::SetHeight(float height) {
    SetSize({Width(), height});
}

void RectTransform::SetOffsetMin(Vector2 offset) {
    const Vector2 by = offset - OffsetMin();
    sizeDelta -= by;
    // Keeps the upper right corner in place: with pivot 0.5 and size 100, moving the lower edge by
    // 10 gives size 90 and position +5, so the edges go from -50 and 50 to -40 and 50.
    anchoredPosition += by * (Vector2{1, 1} - pivot);
    Change();
}

void RectTransform::SetOffsetMax(Vector2 offset) {
    const Vector2 by = offset - OffsetMax();
    sizeDelta += by;
    anchoredPosition += by * pivot;
    Change();
}

Rectangle RectTransform::Area() const {
    const Vector2 own = Size();
    return {-pivot.x * own.x, -pivot.y * own.y, own.x, own.y};
}

std::array<Vector2, 4> RectTransform::WorldCorners() const {
    const Rectangle area = Area();
    const Placement& world = object.transform.World();
    return {world * area.Min(), world * Vector2{area.x, area.y + area.height}, world * area.Max(),
            world * Vector2{area.x + area.width, area.y}};
}

bool RectTransform::Contains(Vector2 world) const {
    const Rectangle area = Area();
    // Edges count as inside, so without the first test a rectangle of no size would still contain
    // a point.
    return !area.Empty() && area.Contains(object.transform.ToLocal(world));
}

}  // namespace zandrel
