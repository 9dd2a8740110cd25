#pragma once

#include <array>
#include <vector>

#include "core/Ref.h"
#include "engine/ui/Element.h"

namespace zandrel {

/// Where something lies that does not need all of its room.
enum class LayoutAlign { START, MIDDLE, END, FILL };

/// Arranges the active children of its object, at the end of each frame. A child stays free to move until the
/// arrangement changes. Those that wish no size keep their own.
class LayoutGroup : public Element {
public:
    struct Padding {
        float left = 0;
        float bottom = 0;
        float right = 0;
        float top = 0;

        static constexpr Padding All(float each) { return {each, each, each, each}; }
    };

    Padding padding;
    // Its own rectangle takes the size that the children need, unless it lies in another group.
    bool fitsWidth = false;
    bool fitsHeight = false;

    /// Arranges an object and all below it at once, so that sizes can be read.
    static void Arrange(SceneObject& object);

    /// The active one on an object; none when there is none.
    static LayoutGroup* Of(const SceneObject& object);

    /// What it has room for.
    Vector2 Room() const;
    void Wish(LayoutAxis axis, SizeWish& wish) const final { wish = wishes[static_cast<std::size_t>(axis)]; }
    LayoutGroup* AsLayoutGroup() final { return this; }

protected:
    struct Child {
        SceneObject* object;
        // Along the axis that is being arranged.
        float least;
        float preferred;
        float growth;
    };

    /// What the children need together, without the padding.
    virtual SizeWish Measure(LayoutAxis axis, const std::vector<Child>& children) const = 0;
    /// Calls `Put` for each child.
    virtual void Place(LayoutAxis axis, const std::vector<Child>& children) = 0;

    /// `start` counts from the left or the upper end of the room.
    void Put(const Child& child, LayoutAxis axis, float start, float size);

private:
    /// What became of a child when it was last put somewhere.
    struct Record {
        Ref<SceneObject> object;
        std::array<float, 2> own{};  // the size that it had by itself
        std::array<float, 2> start{};
        std::array<float, 2> size{};
        std::array<bool, 2> known{};
    };

    static void Arrange(SceneObject& object, bool isArranged);
    void MeasureAll(LayoutAxis axis);
    void PlaceAll(LayoutAxis axis);
    void RefreshRecords();
    Child Ask(Record& record, LayoutAxis axis) const;

    std::vector<Record> records;  // of the active children, in their order
    std::vector<Child> children;  // the same along the axis that is being arranged
    std::array<SizeWish, 2> wishes;
    std::array<bool, 2> measured{};
};

}  // namespace zandrel
