#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Transform.h"

namespace zandrel {

/// An upright rectangle around its object. Drawables that name it are shown only inside, or only outside, of it.
class SpriteMask final : public Component {
public:
    explicit SpriteMask(Vector2 ownSize = {1, 1}) : size(ownSize) {}

    Rectangle Area() const { return transform.World().Bounds(Rectangle::Around({}, size)); }

    Vector2 size;
};

}  // namespace zandrel
