#pragma once

#include <optional>

namespace zandrel {

enum class LayoutAxis { X, Y };

/// How large an element would like to be along one axis. What it does not say, it leaves as it is.
struct SizeWish {
    std::optional<float> least;
    std::optional<float> preferred;
    /// Its share of the room that is left over when all have what they prefer.
    float growth = 0;
};

}  // namespace zandrel
