/*
 * Turns a row of points into a band of textured quads. MeasureEdges places the points in the
 * world, notes how far along the line each one lies, and then spreads each into a left and a right
 * edge point. Draw joins neighbouring edges into pieces, cutting them where the gradient has a
 * colour point. The measured edges live in one member that the next call overwrites. Draw needs at
 * least one point, since it reads the last edge.
 */
#include "engine/draw/Line.h"

#include <algorithm>

#include "engine/draw/QuadList.h"
#include "engine/scene/Transform.h"

namespace zandrel {

std::vector<Line::Edge>& Line::MeasureEdges() const {
    const Placement place = inWorld ? Placement{} : transform.World();
    edges.clear();
    // At first `left` is the point itself.
    for (const Vector2 point : points) {
        const Vector2 now = place * point;
        const float length = edges.empty() ? 0 : edges.back().length + Distance(edges.back().left, now);
        edges.push_back({now, now, length});
    }
    Vector2 before;
    for (std::size_t number = 0; number < edges.size(); ++number) {
        const Vector2 point = edges[number].right;
        // The last point has no next piece and takes the direction of the one before it. `right`
        // of the next edge still holds the bare point, because this pass has not reached it yet.
        const Vector2 after = number + 1 < edges.size() ? (edges[number + 1].right - point).Normalized() : before;
        const Vector2 way = ((number == 0 ? after : before) + after).Normalized();
        // In a bend the edges lie further apart, up to twice as far in sharp ones.
        const float straightness = std::max(way.x * after.x + way.y * after.y, 0.5F);
        const float total = edges.back().length;
        // At a right-angled bend the straightness is about 0.71, so a width of 0.1 grows to about
        // 0.14 across the corner, and the pieces beside it stay 0.1 wide. A line without length
        // uses the start width throughout.
        const float width = Mix(startWidth, endWidth, total > 0 ? edges[number].length / total : 0) / straightness;
        const Vector2 aside = Vector2{-way.y, way.x} * (width / 2);
        edges[number].left = point + aside;
        edges[number].right = point - aside;
        before = after;
    }
    return edges;
}

Rectangle Line::Bounds() const {
    if (points.size() < 2) return {};
    const Placement place = inWorld ? Placement{} : transform.World();
    Vector2 low = place * points.front();
    Vector2 high = low;
    for (const Vector2 point : points) {
        const Vector2 now = place * point;
        low = {std::min(low.x, now.x), std::min(low.y, now.y)};
        high = {std::max(high.x, now.x), std::max(high.y, now.y)};
    }
    // An edge point lies half the width from its point, and at most twice that in a sharp bend, so
    // never further than the larger width.
    return Rectangle::Between(low, high).Grown(std::max(startWidth, endWidth));
}

void Line::Draw(QuadList& quads) const {
    quads.Use(sprite ? sprite->texture.get() : nullptr);
    const std::vector<Edge>& measured = MeasureEdges();
    const float total = std::max(measured.back().length, 1e-6F);
    for (std::size_t number = 1; number < measured.size(); ++number) {
        const Edge& end = measured[number];
        Edge from = measured[number - 1];
        // Where a colour of its own lies within a straight piece, that is cut in two.
        for (const auto& [t, color] : colors.Points()) {
            const float length = t * total;
            // This also passes over pieces without length, so the division below never meets zero.
            // Colour points have to come in rising order, as one that lies before the last cut is
            // skipped.
            if (length <= from.length || length >= end.length) continue;
            const float share = (length - from.length) / (end.length - from.length);
            const Edge cut{from.left + (end.left - from.left) * share, from.right + (end.right - from.right) * share,
                           length};
            AddPiece(quads, from, cut, total);
            from = cut;
        }
        AddPiece(quads, from, end, total);
    }
}

void Line::AddPiece(QuadList& quads, const Edge& from, const Edge& to, float total) const {
    const Rectangle part = sprite ? sprite->part : Rectangle{0, 0, 1, 1};
    const float top = part.y + part.height;
    const auto along = [&](const Edge& edge) {
        // With a picture length of 2 and an offset of 0.5, the place at length 3 gets 3 / 2 - 0.5
        // = 1, the right end of the part. A growing offset moves the pictures towards the end of
        // the line.
        return part.x + part.width * (edge.length / pictureLength - pictureOffset);
    };
    const Pigment first = colors.At(from.length / total);
    const Pigment second = colors.At(to.length / total);
    quads.Add({{{from.right, {along(from), part.y}, first, {}},
                {from.left, {along(from), top}, first, {}},
                {to.left, {along(to), top}, second, {}},
                {to.right, {along(to), part.y}, second, {}}}});
}

}  // namespace zandrel
