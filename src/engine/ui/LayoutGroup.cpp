/*
 * Gives the children of a layout group their sizes and places, first along X and then along Y. For
 * each axis, measuring climbs from the innermost groups to the outermost, and placing goes back
 * down, so a group has its own size before it divides it. `MeasureAll` fills `children` for one
 * axis, with entry i belonging to `records[i]`. Placing reads both, so it has to follow the
 * measuring of that same axis.
 */
#include "engine/ui/LayoutGroup.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"

namespace zandrel {
namespace {

std::size_t Number(LayoutAxis axis) {
    return static_cast<std::size_t>(axis);
}

float Along(LayoutAxis axis, Vector2 size) {
    return axis == LayoutAxis::X ? size.x : size.y;
}

SizeWish WishOf(const SceneObject& object, LayoutAxis axis) {
    SizeWish wish;
    for (const Element* element : object.FindRect()->elements) {
        if (element->IsActive()) element->Wish(axis, wish);
    }
    // A second pass, so that what an element insists on replaces the wishes of the others,
    // wherever it stands in the list.
    for (const Element* element : object.FindRect()->elements) {
        if (element->IsActive()) element->Insist(axis, wish);
    }
    return wish;
}

}  // namespace

LayoutGroup* LayoutGroup::Of(const SceneObject& object) {
    const RectTransform* rect = object.FindRect();
    if (!rect || !object.IsActive()) return nullptr;
    for (Element* element : rect->elements) {
        auto* group = element->IsActive() ? element->AsLayoutGroup() : nullptr;
        if (group) return group;
    }
    return nullptr;
}

void LayoutGroup::Arrange(SceneObject& object) {
    Arrange(object, false);
}

// Heights often follow from widths, so the widths of a whole tree of groups come first.
void LayoutGroup::Arrange(SceneObject& object, bool isArranged) {
    LayoutGroup* group = Of(object);
    // With `isArranged` the group above has already measured and placed this one, and only the
    // search for groups further down goes on.
    if (group && !isArranged) {
        for (const LayoutAxis axis : {LayoutAxis::X, LayoutAxis::Y}) {
            group->MeasureAll(axis);
            const float wanted = group->wishes[Number(axis)].preferred.value_or(0);
            // Has to come before `PlaceAll`, which divides the room that this rectangle has.
            if (axis == LayoutAxis::X && group->fitsWidth) group->rect.SetWidth(wanted);
            if (axis == LayoutAxis::Y && group->fitsHeight) group->rect.SetHeight(wanted);
            group->PlaceAll(axis);
        }
    }
    for (const auto& child : object.Children()) {
        if (child->IsActive() && !IsFar(*child)) Arrange(*child, group != nullptr);
    }
}

void LayoutGroup::MeasureAll(LayoutAxis axis) {
    RefreshRecords();
    children.clear();
    for (Record& record : records) {
        LayoutGroup* inner = Of(*record.object);
        // Inner groups go first, because `Ask` reads the sums that they leave in `wishes`. A far
        // one that was measured before keeps its old sum.
        if (inner && !(inner->measured[Number(axis)] && IsFar(*record.object))) inner->MeasureAll(axis);
        children.push_back(Ask(record, axis));
    }
    measured[Number(axis)] = true;
    SizeWish& wish = wishes[Number(axis)];
    wish = Measure(axis, children);
    const float around = axis == LayoutAxis::X ? padding.left + padding.right : padding.bottom + padding.top;
    // In a row, children of 100 and 50 with a spacing of 10 need 160, and a padding of 8 on either
    // side makes that 176.
    wish.preferred = wish.preferred.value_or(0) + around;
    wish.least = wish.least.value_or(0) + around;
}

void LayoutGroup::PlaceAll(LayoutAxis axis) {
    Place(axis, children);
    for (const Record& record : records) {
        if (IsFar(*record.object)) continue;
        if (LayoutGroup* inner = Of(*record.object)) inner->PlaceAll(axis);
    }
}

// Before each step the records in front of `place` match the children seen so far. With records A,
// B, C and children C, A, the rotation gives C, A, B and the final cut drops B, while A and C keep
// what is known of them.
void LayoutGroup::RefreshRecords() {
    std::size_t count = 0;
    for (const auto& child : object.Children()) {
        if (!child->IsActive() || !child->FindRect()) continue;
        const auto place = records.begin() + static_cast<std::ptrdiff_t>(count++);
        const auto known =
            std::find_if(place, records.end(), [&](const Record& record) { return record.object == child.get(); });
        if (known == records.end()) {
            records.insert(place, Record{Ref<SceneObject>(child.get())});
        } else if (known != place) {
            std::rotate(place, known, known + 1);
        }
    }
    records.resize(count);
}

LayoutGroup::Child LayoutGroup::Ask(Record& record, LayoutAxis axis) const {
    const std::size_t number = Number(axis);
    const SizeWish wish = WishOf(*record.object, axis);
    const float size = Along(axis, record.object->Rect().Size());
    // A size that it was given here is not its own.
    if (!record.known[number] || record.size[number] != size) record.own[number] = size;
    // Without a wish its own size counts as least and preferred alike, so a lack of room does not
    // shrink it.
    const bool keepsSize = !wish.preferred && !wish.least && wish.growth == 0;
    const float preferred =
        keepsSize ? record.own[number] : std::max(wish.preferred.value_or(0), wish.least.value_or(0));
    return {record.object.Get(), keepsSize ? preferred : wish.least.value_or(0), preferred, wish.growth};
}

Vector2 LayoutGroup::Room() const {
    return rect.Size() - Vector2{padding.left + padding.right, padding.bottom + padding.top};
}

void LayoutGroup::Put(const Child& child, LayoutAxis axis, float start, float size) {
    const std::size_t number = Number(axis);
    // The index comes from the address, so `child` has to be the element of `children` itself and
    // not a copy.
    const auto place = static_cast<std::size_t>(&child - children.data());
    Record& record = records.at(place);
    const float edge = start + (axis == LayoutAxis::X ? padding.left : padding.top);
    if (record.known[number] && record.start[number] == edge && record.size[number] == size) return;
    record.known[number] = true;
    record.start[number] = edge;
    record.size[number] = size;
    RectTransform& placed = record.object->Rect();
    Vector2 sizes = placed.Size();
    Vector2 position = placed.AnchoredPosition();
    placed.SetAnchors({0, 1});
    if (axis == LayoutAxis::X) {
        sizes.x = size;
        position.x = edge + size * placed.Pivot().x;
    } else {
        sizes.y = size;
        // Y points up while `start` counts down: an edge of 10, a height of 40 and a pivot in the
        // middle give -30.
        position.y = -(edge + size * (1 - placed.Pivot().y));
    }
    placed.SetSize(sizes);
    placed.SetAnchoredPosition(position);
}

}  // namespace zandrel
