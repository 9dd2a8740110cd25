#pragma once

#include <string_view>

#include "engine/draw/Sprite.h"
#include "engine/draw/SpriteHolder.h"
#include "engine/ui/Graphic.h"

namespace zandrel {

/// Shows a picture, or without one a plain rectangle. One with a border keeps that as it is and stretches the rest.
class Image final : public Graphic, public SpriteHolder {
public:
    /// How a part of the picture is shown, by `filled`.
    enum class Fill {
        ALL,
        FROM_LEFT,
        FROM_RIGHT,
        FROM_BOTTOM,
        FROM_TOP,
        CLOCKWISE,  // about the middle, from the top
        ANTICLOCKWISE,
    };

    explicit Image(SpritePtr shown = nullptr) : sprite(std::move(shown)) {}
    /// A picture that came with the game.
    explicit Image(std::string_view spriteName);

    SpritePtr sprite;  // may be none
    Fill fill = Fill::ALL;
    /// From 0 to 1.
    float filled = 1;
    /// The picture is not stretched out of shape, but lies in the middle.
    bool keepsAspect = false;
    /// Of a picture with a border.
    bool hasMiddle = true;
    /// How many of its pixels the border has for one unit.
    float borderPixelsPerUnit = 1;

    /// Gives its rectangle the size of the picture.
    void TakeSpriteSize();

    void ShowSprite(const SpritePtr& shown) override { sprite = shown; }
    void Draw(QuadList& quads, float alpha) const override;

private:
    Rectangle PictureArea() const;
    void DrawRadial(QuadList& quads, const Rectangle& area, const Rectangle& part, Pigment paint) const;
};

}  // namespace zandrel
