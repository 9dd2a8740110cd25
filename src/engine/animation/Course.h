/*
 * Keeps values at points along a way and mixes the two neighbours for a place between them.
 * Nothing is sorted here, so callers must give the points by rising `t`. An empty list gets one
 * default point, as At needs at least one.
 */
#pragma once

#include <algorithm>
#include <initializer_list>
#include <vector>

#include "engine/draw/Color.h"

namespace zandrel {

constexpr float Mix(float from, float to, float t) {
    return from + (to - from) * t;
}

/// A value that changes along the way from 0 to 1, in straight lines between its points. One point means that it stays.
template <class Value>
class Course {
public:
    struct Point {
        float t;
        Value value;
    };

    Course(Value everywhere) : points{{0, everywhere}} {}
    Course(std::initializer_list<Point> inOrder) : points(inOrder) {
        if (points.empty()) points.push_back({});
    }

    Value At(float t) const {
        const auto after = std::upper_bound(points.begin(), points.end(), t,
                                            [](float wanted, const Point& point) { return wanted < point.t; });
        if (after == points.begin()) return points.front().value;
        if (after == points.end()) return points.back().value;
        const Point& before = *(after - 1);
        // `after` lies strictly beyond `t`, so the divisor is above 0 even where points share a
        // place. From {0.5, 1} to {1, 0}, 0.75 gives a share of 0.5 and the value 0.5.
        return Mix(before.value, after->value, (t - before.t) / (after->t - before.t));
    }
    const std::vector<Point>& Points() const { return points; }

private:
    std::vector<Point> points;
};

using Curve = Course<float>;
using Gradient = Course<Color>;

}  // namespace zandrel
