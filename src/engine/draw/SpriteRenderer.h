#pragma once

#include <optional>
#include <string_view>

#include "engine/draw/Color.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/QuadList.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/SpriteHolder.h"

namespace zandrel {

/// Shows a picture in the world. All of this may change at any time.
class SpriteRenderer final : public Drawable, public SpriteHolder {
public:
    explicit SpriteRenderer(SpritePtr shown = nullptr) : sprite(std::move(shown)) {}
    /// A picture that came with the game.
    explicit SpriteRenderer(std::string_view spriteName);

    void ShowSprite(const SpritePtr& shown) override { sprite = shown; }
    Rectangle Bounds() const override;
    void Draw(QuadList& quads) const override;

    /// What it covers of its object's own space.
    Rectangle Area() const;

    SpritePtr sprite;  // may be none
    Color color = WHITE;
    /// Added wherever the picture is opaque: white makes a white shape of it.
    Color flash = CLEAR;
    /// A white line around it, so wide in world units.
    float edge = 0;
    /// Adds light instead of covering.
    bool glows = false;
    bool flipX = false;
    bool flipY = false;
    /// In world units, instead of the picture's own size. A picture with a border keeps that as it is.
    std::optional<Vector2> size;
    ColorAdjustment adjustment;
};

}  // namespace zandrel
