/*
 * Puts children one behind the other along one axis and lines them up across it. Measuring adds up
 * sizes and gaps along the line but takes the largest child across it. Placing along the line
 * measures again, to learn how much room is left over or lacking.
 */
#include "engine/ui/LineLayout.h"

#include <algorithm>

namespace zandrel {

SizeWish LineLayout::Measure(LayoutAxis axis, const std::vector<Child>& children) const {
    float least = 0;
    float preferred = 0;
    for (const Child& child : children) {
        least = axis == along ? least + child.least : std::max(least, child.least);
        preferred = axis == along ? preferred + child.preferred : std::max(preferred, child.preferred);
    }
    // The check for no children also keeps the unsigned `size() - 1` from wrapping round.
    const float gaps = axis == along && !children.empty() ? spacing * static_cast<float>(children.size() - 1) : 0;
    return {least + gaps, preferred + gaps, 0};
}

void LineLayout::Place(LayoutAxis axis, const std::vector<Child>& children) {
    if (children.empty()) return;
    axis == along ? PlaceAlong(axis, children) : PlaceAcross(axis, children);
}

void LineLayout::PlaceAlong(LayoutAxis axis, const std::vector<Child>& children) {
    const SizeWish needed = Measure(axis, children);
    const float room = axis == LayoutAxis::X ? Room().x : Room().y;
    float growth = 0;
    for (const Child& child : children)
        growth += child.growth;
    const float left = room - *needed.preferred;
    const float canShrink = *needed.preferred - *needed.least;
    // How far all go from preferred to least, between 0 and 1. Without spacing, preferred sizes of
    // 100 and 150 with least sizes of 50 and 100 in a room of 200 lack 50 of a possible 100, so
    // 0.5 gives 75 and 125.
    const float shrinking = left < 0 && canShrink > 0 ? std::min(-left / canShrink, 1.0F) : 0;
    const float growing = left > 0 && growth > 0 ? left / growth : 0;

    float start = 0;
    float gap = spacing;
    if (left > 0 && growth == 0) {
        if (spread == LayoutAlign::MIDDLE) start = left / 2;
        if (spread == LayoutAlign::END) start = left;
        if (spread == LayoutAlign::FILL && children.size() > 1) gap += left / static_cast<float>(children.size() - 1);
    }
    for (const Child& child : children) {
        const float size = child.preferred - (child.preferred - child.least) * shrinking + child.growth * growing;
        Put(child, axis, start, size);
        start += size + gap;
    }
}

void LineLayout::PlaceAcross(LayoutAxis axis, const std::vector<Child>& children) {
    const float room = axis == LayoutAxis::X ? Room().x : Room().y;
    for (const Child& child : children) {
        const bool fills = align == LayoutAlign::FILL || child.growth > 0;
        // The least size wins over the room: 80 preferred and 60 least in a room of 50 give 60,
        // which sticks out.
        const float size = fills ? room : std::max(std::min(child.preferred, room), child.least);
        float start = 0;
        if (align == LayoutAlign::MIDDLE) start = (room - size) / 2;
        if (align == LayoutAlign::END) start = room - size;
        Put(child, axis, fills ? 0 : start, size);
    }
}

}  // namespace zandrel
