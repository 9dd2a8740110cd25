#pragma once

#include <memory>

#include "engine/draw/Texture.h"
#include "engine/ui/Graphic.h"

namespace zandrel {

/// Shows a texture, such as one that a camera draws into.
class RawImage final : public Graphic {
public:
    explicit RawImage(std::shared_ptr<const Texture> shown = nullptr) : texture(std::move(shown)) {}

    void Draw(QuadList& quads, float alpha) const override;

    std::shared_ptr<const Texture> texture;  // may be none
    /// What of the texture is shown. A texture that repeats goes on beyond 0 and 1.
    Rectangle part{0, 0, 1, 1};
};

}  // namespace zandrel
