#pragma once

#include "engine/draw/Sprite.h"

namespace zandrel {

/// A component that shows one picture at a time, which an `Animator` on its object can exchange.
class SpriteHolder {
public:
    virtual ~SpriteHolder() = default;
    virtual void ShowSprite(const SpritePtr& sprite) = 0;
};

}  // namespace zandrel
