#pragma once

#include "engine/draw/Color.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Sprite.h"

namespace zandrel {

/// Covers everything outside of the safe area, and draws the wavy line where the poison begins.
class PoisonZone final : public Drawable {
public:
    PoisonZone();

    Rectangle safeArea;
    /// From 0, unseen, to 1.
    float strength = 0;

    Rectangle Bounds() const override;
    void Draw(QuadList& quads) const override;

private:
    void DrawSurface(QuadList& quads) const;
    /// Bubbles that rise and burst, and skulls.
    void DrawWarnings(QuadList& quads) const;
    /// Along one side, from corner to corner; `outwards` has length 1.
    void DrawEdge(QuadList& quads, Vector2 from, Vector2 to, Vector2 outwards, float width, const Color& color) const;

    SpritePtr bubble;
    SpritePtr skull;
};

}  // namespace zandrel
