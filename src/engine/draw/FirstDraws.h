#pragma once

#include <cstddef>
#include <vector>

#include "engine/draw/View.h"

namespace zandrel {

class GlRenderer;

/// Drivers translate a shader anew for each kind of texture and of target that it meets, which can take longer than a
/// frame. Here it meets them one by one, in quads that nobody sees, before a match needs them.
class FirstDraws {
public:
    FirstDraws();
    /// One more of them, if there is any left.
    void DrawNext(GlRenderer& renderer);

private:
    std::vector<View> views;
    std::vector<std::shared_ptr<const Texture>> textures;
};

}  // namespace zandrel
