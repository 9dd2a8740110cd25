#pragma once

#include <vector>

namespace zandrel {

struct View;

/// Turns the quads of a frame into pixels.
class Renderer {
public:
    virtual ~Renderer() = default;

    /// In this order; later views lie over earlier ones.
    virtual void Draw(const std::vector<View>& views) = 0;
};

}  // namespace zandrel
