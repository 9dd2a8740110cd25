#pragma once

#include <cstddef>
#include <cstdint>

namespace zandrel {

class Font;

/// What a drawn glyph is found by. Lengths are pixels.
struct GlyphKey {
    const Font* font;
    std::uint32_t glyph;
    float size;
    /// How far it stands right of a whole pixel, in quarters.
    std::uint8_t shift = 0;
    /// Above 0, only the shape of the glyph with so much around it.
    float outline = 0;
    /// Without half-filled pixels.
    bool sharp = false;

    bool operator==(const GlyphKey& other) const = default;

    struct Hash {
        std::size_t operator()(const GlyphKey& key) const;
    };
};

}  // namespace zandrel
