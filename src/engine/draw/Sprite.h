#pragma once

#include <memory>
#include <string>

#include "engine/content/ContentFile.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Rectangle.h"

namespace zandrel {

/// One picture: a part of a texture, and how large it is. Its pixels are those of the drawing, whatever the resolution
/// of the texture.
struct Sprite {
    static constexpr ContentKind KIND = ContentKind::PICTURE;
    /// A picture file of its own, one pixel for each of its pixels. Throws when it holds none.
    static std::shared_ptr<const Sprite> Read(const ContentFile& file);

    /// Distances from the edges to the middle part that stretches, in pixels.
    struct Border {
        float left = 0;
        float bottom = 0;
        float right = 0;
        float top = 0;
        bool Any() const { return left > 0 || bottom > 0 || right > 0 || top > 0; }
    };

    std::string name;
    std::shared_ptr<const Texture> texture;
    /// What of the texture shows the `visible` share of the picture.
    Rectangle part{0, 0, 1, 1};
    Vector2 pixels{1, 1};
    float pixelsPerUnit = 64;
    /// The point of the picture that lies on its object; a share of its size.
    Vector2 pivot{0.5F, 0.5F};
    /// Transparent edges are not stored; this is the share that is left.
    Rectangle visible{0, 0, 1, 1};
    Border border;

    /// In world units, transparent edges included.
    Vector2 Size() const { return pixels / pixelsPerUnit; }
};

/// Pictures are shared by all who show them; none shows nothing.
using SpritePtr = std::shared_ptr<const Sprite>;

}  // namespace zandrel
