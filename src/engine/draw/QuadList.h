#pragma once

#include <cstddef>
#include <vector>

#include "engine/draw/Quad.h"
#include "engine/scene/Placement.h"
#include "engine/scene/Rectangle.h"

namespace zandrel {

class Texture;

/// Added to hue (a full turn is 1), saturation, value and opacity of what a texture shows.
struct ColorAdjustment {
    float hue = 0;
    float saturation = 0;
    float value = 0;
    float alpha = 0;

    friend bool operator==(const ColorAdjustment& a, const ColorAdjustment& b) = default;
};

/// What is drawn, from back to front. Its memory is kept for the next frame.
class QuadList {
public:
    /// As many as one call can draw.
    static constexpr std::size_t CHUNK = 16384;

    /// Neighbours that can be drawn with one call. None reaches from one chunk into the next.
    struct Run {
        const Texture* texture;  // none: plain white
        ColorAdjustment adjustment;
        bool flashes;  // some of its corners have a flash colour, or all have none
        std::size_t first;
        std::size_t count;
        Rectangle bounds;
    };

    void Clear();
    /// The next drawable begins: nothing that the last one set holds any more.
    void Begin();

    /// Quads that follow show this texture; it must live until the frame has been drawn.
    void Use(const Texture* newTexture) { texture = newTexture; }
    /// Until the next drawable begins.
    void Adjust(const ColorAdjustment& newAdjustment) { adjustment = newAdjustment; }

    void Add(const Quad& quad);
    /// A rectangle of an object's own space that shows a part of the texture.
    void Add(const Placement& placement, const Rectangle& own, const Rectangle& part, Pigment tint, Pigment flash = {});

    // Until the matching `EndMask`, only what lies inside, or outside, of the rectangle in the world is kept. Quads are
    // cut at its edges.

    void MaskInside(const Rectangle& world) { masks.push_back({world, true}); }
    void MaskOutside(const Rectangle& world) { masks.push_back({world, false}); }
    void EndMask() { masks.pop_back(); }

    /// What is shown of the world. Nothing outside has to be added.
    Rectangle view;
    /// How many pixels show one unit of the world.
    float pixelsPerUnit = 1;

    const std::vector<Quad>& Quads() const { return quads; }
    const std::vector<Run>& Runs() const { return runs; }
    /// What the quad of that number shows.
    const Texture* TextureOf(std::size_t quad) const;

private:
    struct Mask {
        Rectangle area;
        bool inside;
    };

    void AddMasked(const Quad& quad, std::size_t mask);
    void Keep(const Quad& quad, const Rectangle& bounds);

    std::vector<Quad> quads;
    std::vector<Run> runs;
    std::vector<Mask> masks;
    const Texture* texture = nullptr;
    ColorAdjustment adjustment;
};

}  // namespace zandrel
