/*
 * Collects the quads of a frame, cuts them at masks and groups neighbours that one call can draw
 * into runs. A quad goes from `Add` through `AddMasked`, which takes the masks one by one, to
 * `Keep`, which stores it under the texture and adjustment set at that moment. So `Use`, `Adjust`
 * and the masks must come before the quads they are for, and `Begin` resets them.
 */
#include "engine/draw/QuadList.h"

#include <algorithm>

namespace zandrel {
namespace {

// The cast cuts off, so the half makes it round: from 10 to 20 at 0.25 gives 13.
std::uint8_t Mix(std::uint8_t from, std::uint8_t to, float t) {
    return static_cast<std::uint8_t>(static_cast<float>(from) +
                                     (static_cast<float>(to) - static_cast<float>(from)) * t + 0.5F);
}

Pigment Mix(Pigment from, Pigment to, float t) {
    if (from == to) return from;
    from.r = Mix(from.r, to.r, t);
    from.g = Mix(from.g, to.g, t);
    from.b = Mix(from.b, to.b, t);
    from.a = Mix(from.a, to.a, t);
    return from;
}

Vertex Mix(const Vertex& from, const Vertex& to, float t) {
    return {from.position + (to.position - from.position) * t, from.texture + (to.texture - from.texture) * t,
            Mix(from.tint, to.tint, t), Mix(from.flash, to.flash, t)};
}

/// A shape with a few corners and without dents, as cutting a quad along straight lines makes it.
struct Shape {
    static constexpr std::size_t MOST_CORNERS = 8;  // four, and one more for each cut

    Shape() = default;
    explicit Shape(const Quad& quad) : numCorners(4) { std::copy(quad.begin(), quad.end(), corners.begin()); }

    void Add(const Vertex& corner) {
        if (numCorners < MOST_CORNERS) corners[numCorners++] = corner;
    }

    std::array<Vertex, MOST_CORNERS> corners;
    std::size_t numCorners = 0;
};

/// Keeps the side of an upright or level line on which `axis` is above (or below) the limit.
Shape Cut(const Shape& shape, float Vector2::*axis, float limit, bool above) {
    const auto depth = [&](const Vertex& corner) {
        return above ? corner.position.*axis - limit : limit - corner.position.*axis;
    };
    Shape kept;
    for (std::size_t place = 0; place < shape.numCorners; ++place) {
        const Vertex& corner = shape.corners[place];
        const Vertex& next = shape.corners[(place + 1) % shape.numCorners];
        const float here = depth(corner);
        const float there = depth(next);
        // A corner right on the line is kept here and makes no crossing below, so it does not come
        // twice.
        if (here >= 0) kept.Add(corner);
        // With a depth of 3 here and -1 there, the line is crossed at 3 / 4 of the way. The signs
        // differ, so the divisor is never 0.
        if ((here > 0 && there < 0) || (here < 0 && there > 0)) kept.Add(Mix(corner, next, here / (here - there)));
    }
    return kept;
}

Rectangle BoundsOf(const Quad& quad) {
    Vector2 low = quad[0].position;
    Vector2 high = low;
    for (const Vertex& corner : quad) {
        low = {std::min(low.x, corner.position.x), std::min(low.y, corner.position.y)};
        high = {std::max(high.x, corner.position.x), std::max(high.y, corner.position.y)};
    }
    return Rectangle::Between(low, high);
}

}  // namespace

void QuadList::Clear() {
    quads.clear();
    runs.clear();
    Begin();
}

void QuadList::Begin() {
    masks.clear();
    texture = nullptr;
    adjustment = {};
}

void QuadList::Add(const Placement& placement, const Rectangle& own, const Rectangle& part, Pigment tint,
                   Pigment flash) {
    const Vector2 corner = placement * own.Min();
    const Vector2 along = placement.xAxis * own.width;
    const Vector2 up = placement.yAxis * own.height;
    const float right = part.x + part.width;
    const float top = part.y + part.height;
    // Round the quad, not across it: cutting takes each corner and the next as an edge.
    Add({{{corner, {part.x, part.y}, tint, flash},
          {corner + up, {part.x, top}, tint, flash},
          {corner + along + up, {right, top}, tint, flash},
          {corner + along, {right, part.y}, tint, flash}}});
}

void QuadList::Add(const Quad& quad) {
    AddMasked(quad, 0);
}

// The quad has passed all masks before `mask`. Its pieces go on with the one after, so the calls
// nest no deeper than there are masks.
void QuadList::AddMasked(const Quad& quad, std::size_t mask) {
    const Rectangle bounds = BoundsOf(quad);
    const auto pass = [&](const Shape& shape) {
        // Corner 0, then two further ones with the one between them; a left-over triangle repeats its last corner.
        for (std::size_t corner = 1; corner + 1 < shape.numCorners; corner += 2) {
            // Five corners give 0, 1, 2, 3 and then 0, 3, 4, 4. Fewer than three, as cutting can
            // leave them, give nothing.
            const std::size_t last = std::min(corner + 2, shape.numCorners - 1);
            AddMasked({shape.corners[0], shape.corners[corner], shape.corners[corner + 1], shape.corners[last]},
                      mask + 1);
        }
    };
    for (; mask < masks.size(); ++mask) {
        const auto& [area, inside] = masks[mask];
        const Vector2 low = area.Min();
        const Vector2 high = area.Max();
        const bool whollyInside =
            bounds.x >= low.x && bounds.y >= low.y && bounds.Max().x <= high.x && bounds.Max().y <= high.y;
        const bool whollyOutside = !bounds.Overlaps(area);
        // The bounds stand upright, so a turned quad can seem to reach across an edge when it does
        // not; the cuts below then sort it out.
        if (inside ? whollyInside : whollyOutside) continue;
        if (inside ? whollyOutside : whollyInside) return;
        const Shape whole(quad);
        const Shape middle = Cut(Cut(whole, &Vector2::x, low.x, true), &Vector2::x, high.x, false);
        if (inside) {
            pass(Cut(Cut(middle, &Vector2::y, low.y, true), &Vector2::y, high.y, false));
        } else {
            // Left and right take the full height, below and above only what lies between them, so
            // no pieces overlap and nothing see-through is drawn twice. With a hole from 4 to 6 in
            // a quad from 0 to 10, both ways, the sides span 0 to 4 and 6 to 10, and the other two
            // are 4 to 6 wide.
            pass(Cut(whole, &Vector2::x, low.x, false));
            pass(Cut(whole, &Vector2::x, high.x, true));
            pass(Cut(middle, &Vector2::y, low.y, false));
            pass(Cut(middle, &Vector2::y, high.y, true));
        }
        return;
    }
    Keep(quad, bounds);
}

void QuadList::Keep(const Quad& quad, const Rectangle& bounds) {
    const bool flashes = std::any_of(quad.begin(), quad.end(), [](const Vertex& v) { return v.flash != Pigment(); });
    const auto continues = [&](const Run& run) {
        return run.texture == texture && run.flashes == flashes && run.adjustment == adjustment;
    };
    // The first test also holds for an empty list, so `runs.back()` is only asked when there is a
    // run.
    if (quads.size() % CHUNK == 0 || !continues(runs.back())) {
        runs.push_back({texture, adjustment, flashes, quads.size(), 0, bounds});
    }
    ++runs.back().count;
    runs.back().bounds = runs.back().bounds.Union(bounds);
    quads.push_back(quad);
}

const Texture* QuadList::TextureOf(std::size_t quad) const {
    // Finds the first run that begins later, and the one before it holds the quad: with runs from
    // 0, 5 and 9, quad 7 finds 9 and steps back to 5.
    const auto after = std::upper_bound(runs.begin(), runs.end(), quad,
                                        [](std::size_t wanted, const Run& run) { return wanted < run.first; });
    return after == runs.begin() ? nullptr : (after - 1)->texture;
}

}  // namespace zandrel
