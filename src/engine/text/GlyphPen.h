#pragma once

#include <unordered_map>
#include <vector>

#include "engine/draw/Texture.h"
#include "engine/text/Font.h"
#include "engine/text/GlyphKey.h"

struct FT_FaceRec_;
struct FT_GlyphRec_;
struct FT_LibraryRec_;
struct FT_StrokerRec_;

namespace zandrel {

/// Draws single glyphs.
class GlyphPen {
public:
    struct Drawing {
        Texture::Box box;  // from where the glyph stands on the baseline
        std::vector<Pigment> pixels;
        bool colored = false;  // it is not tinted
    };

    GlyphPen();
    ~GlyphPen();
    GlyphPen(const GlyphPen&) = delete;
    GlyphPen& operator=(const GlyphPen&) = delete;

    /// Empty when there is nothing to see.
    Drawing Draw(const GlyphKey& key);

private:
    struct Face {
        FontPtr font;
        FT_FaceRec_* face;
        float size = 0;
    };

    Face& FaceOf(const Font& font);
    /// From a font of small pictures, all of one size.
    static Drawing DrawColored(FT_FaceRec_* face, const GlyphKey& key);

    FT_LibraryRec_* library = nullptr;
    FT_StrokerRec_* stroker = nullptr;
    std::unordered_map<const Font*, Face> faces;
};

}  // namespace zandrel
