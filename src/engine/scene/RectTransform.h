#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/scene/Rectangle.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class Canvas;
class Element;
class SceneObject;

/// The rectangle of an interface element, which decides where its `Transform` lies. Anchors are shares of the parent's
/// rectangle, from its lower left (0, 0) to its upper right corner (1, 1). Where they are apart, the element stretches
/// with its parent. Sizes and positions are valid at once after every change.
class RectTransform {
public:
    explicit RectTransform(SceneObject& owner) : object(owner) {}
    RectTransform(const RectTransform&) = delete;
    RectTransform& operator=(const RectTransform&) = delete;

    Vector2 AnchorMin() const { return anchorMin; }
    Vector2 AnchorMax() const { return anchorMax; }
    void SetAnchors(Vector2 min, Vector2 max);
    void SetAnchors(Vector2 both) { SetAnchors(both, both); }
    /// Fills the parent up to these margins.
    void Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0);

    /// The point of the element that its position means and that it turns and grows about; a share of its size.
    Vector2 Pivot() const { return pivot; }
    void SetPivot(Vector2 share);

    /// From the anchors to the pivot.
    Vector2 AnchoredPosition() const { return anchoredPosition; }
    void SetAnchoredPosition(Vector2 position);

    /// So far from that point of its parent.
    void SetPlace(Vector2 anchor, Vector2 position);
    /// In a corner or at an edge of its parent, so far from it.
    void SetCorner(Vector2 corner, Vector2 position);

    /// A passing displacement, such as that of a pressed button. Its position and layout groups know nothing of it.
    void SetShift(Vector2 by);

    /// What the element is larger than the space between its anchors.
    Vector2 SizeDelta() const { return sizeDelta; }
    void SetSizeDelta(Vector2 delta);

    Vector2 Size() const;
    float Width() const { return Size().x; }
    float Height() const { return Size().y; }
    /// The anchors stay as they are.
    void SetSize(Vector2 size);
    void SetWidth(float width);
    void SetHeight(float height);

    /// From the lower anchors to the lower left corner, and from the upper anchors to the upper right corner.
    Vector2 OffsetMin() const { return anchoredPosition - sizeDelta * pivot; }
    Vector2 OffsetMax() const { return anchoredPosition + sizeDelta * (Vector2{1, 1} - pivot); }
    void SetOffsetMin(Vector2 offset);
    void SetOffsetMax(Vector2 offset);

    /// In the element's own space, whose origin is the pivot.
    Rectangle Area() const;
    /// In the world: lower left, upper left, upper right, lower right.
    std::array<Vector2, 4> WorldCorners() const;
    bool Contains(Vector2 world) const;

    // What the interface has on this object, where it is found at once. Kept by these classes themselves.
    std::vector<Element*> elements;
    Canvas* canvas = nullptr;
    std::uint64_t farFrame = 0;  // the last one in which it lay far outside of a scroll view

private:
    friend class Transform;

    void Change();
    /// The pivot's place in the parent's space before the anchored position is added. Measures the size, too.
    Vector2 Measure() const;

    SceneObject& object;
    Vector2 anchorMin{0.5F, 0.5F};
    Vector2 anchorMax{0.5F, 0.5F};
    Vector2 pivot{0.5F, 0.5F};
    Vector2 anchoredPosition;
    Vector2 shift;
    Vector2 sizeDelta{100, 100};
    mutable Vector2 size;
};

}  // namespace zandrel
