/*
 * Packs pictures by keeping a list of free rectangles that may overlap. Place picks the one that a
 * picture fills most tightly and puts the picture into its top left corner. Occupy then cuts the
 * picture out of every free rectangle it touches, not just the chosen one, and drops those that
 * lie within others.
 */
#include "engine/draw/PagePacker.h"

#include <algorithm>
#include <utility>

namespace zandrel {
namespace {

using Box = Texture::Box;

bool Contains(const Box& outer, const Box& inner) {
    return inner.left >= outer.left && inner.top >= outer.top && inner.left + inner.width <= outer.left + outer.width &&
           inner.top + inner.height <= outer.top + outer.height;
}

// Boxes that merely share an edge do not overlap, so a room right beside a picture stays whole.
bool Overlap(const Box& a, const Box& b) {
    return a.left < b.left + b.width && b.left < a.left + a.width && a.top < b.top + b.height &&
           b.top < a.top + a.height;
}

/// What would be left beside the picture, on the narrower side and on the other.
std::pair<int, int> Rest(const Box& room, int width, int height) {
    // A picture of 90 by 20 in a room of 100 by 50 leaves (10, 30). Pairs compare the narrower
    // rest first, and the other one decides between equals.
    return std::minmax({room.width - width, room.height - height});
}

}  // namespace

std::optional<Box> PagePacker::Place(int width, int height) {
    const Box* best = nullptr;
    for (const Box& room : rooms) {
        if (room.width < width || room.height < height) continue;
        if (!best || Rest(room, width, height) < Rest(*best, width, height)) best = &room;
    }
    if (!best) return std::nullopt;
    // Copied before Occupy runs, because `best` points into the list that it rebuilds.
    const Box taken{best->left, best->top, width, height};
    Occupy(taken);
    return taken;
}

// Of each room that the picture touches, up to four smaller ones are left.
void PagePacker::Occupy(const Box& taken) {
    std::vector<Box> left;
    const auto keep = [&left](const Box& room) {
        if (room.width > 0 && room.height > 0) left.push_back(room);
    };
    for (const Box& room : rooms) {
        if (!Overlap(room, taken)) {
            left.push_back(room);
            continue;
        }
        const int right = taken.left + taken.width;
        const int bottom = taken.top + taken.height;
        // The strips at the sides keep the full height and those above and below the full width. A
        // picture of 30 by 20 in the corner of a room of 100 by 100 leaves 70 by 100 beside it and
        // 100 by 80 below.
        keep({room.left, room.top, taken.left - room.left, room.height});
        keep({right, room.top, room.left + room.width - right, room.height});
        keep({room.left, room.top, room.width, taken.top - room.top});
        keep({room.left, bottom, room.width, room.top + room.height - bottom});
    }
    rooms.clear();
    for (std::size_t place = 0; place < left.size(); ++place) {
        const auto covers = [&](std::size_t other) {
            // Of two equal ones the first stays.
            return other != place && Contains(left[other], left[place]) &&
                   (other < place || !Contains(left[place], left[other]));
        };
        bool isCovered = false;
        for (std::size_t other = 0; other < left.size() && !isCovered; ++other)
            isCovered = covers(other);
        if (!isCovered) rooms.push_back(left[place]);
    }
}

}  // namespace zandrel
