#include "engine/text/GlyphPen.h"

#include <cmath>
#include <ft2build.h>
#include <stdexcept>

#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace zandrel {
namespace {

/// FreeType counts parts of a pixel.
constexpr float PIXEL = 64;

FT_Pos PartsOf(float pixels) {
    return std::lround(pixels * PIXEL);
}

std::vector<Pigment> PixelsOf(const FT_Bitmap& bitmap) {
    std::vector<Pigment> pixels;
    pixels.reserve(static_cast<std::size_t>(bitmap.width) * bitmap.rows);
    for (unsigned row = 0; row < bitmap.rows; ++row) {
        const unsigned char* bytes = bitmap.buffer + static_cast<std::ptrdiff_t>(row) * bitmap.pitch;
        for (unsigned column = 0; column < bitmap.width; ++column) {
            // Sharp letters have eight pixels in a byte.
            const bool isSharp = bitmap.pixel_mode == FT_PIXEL_MODE_MONO;
            const int filled = isSharp ? (bytes[column / 8] >> (7 - column % 8) & 1) * 255 : bytes[column];
            Pigment pixel;
            pixel.r = pixel.g = pixel.b = pixel.a = static_cast<std::uint8_t>(filled);
            pixels.push_back(pixel);
        }
    }
    return pixels;
}

}  // namespace

GlyphPen::GlyphPen() {
    if (FT_Init_FreeType(&library) != 0 || FT_Stroker_New(library, &stroker) != 0) {
        throw std::runtime_error("The library that draws letters does not start");
    }
}

GlyphPen::~GlyphPen() {
    for (const auto& [font, face] : faces)
        FT_Done_Face(face.face);
    FT_Stroker_Done(stroker);
    FT_Done_FreeType(library);
}

GlyphPen::Face& GlyphPen::FaceOf(const Font& font) {
    Face& face = faces[&font];
    if (face.font) return face;
    face.font = font.shared_from_this();
    const auto bytes = font.Bytes();
    FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(bytes.data()), static_cast<FT_Long>(bytes.size()),
                       static_cast<FT_Long>(font.Face()), &face.face);
    return face;
}

GlyphPen::Drawing GlyphPen::Draw(const GlyphKey& key) {
    Face& face = FaceOf(*key.font);
    if (!face.face || PartsOf(key.size) < 1) return {};
    if (face.size != key.size) {
        FT_Set_Char_Size(face.face, 0, PartsOf(key.size), 72, 72);
        face.size = key.size;
    }
    // Level strokes are moved to whole pixels, which keeps small letters clear; their widths stay.
    const auto mode = key.sharp ? FT_LOAD_TARGET_MONO : FT_LOAD_TARGET_LIGHT;
    FT_Glyph glyph = nullptr;
    if (FT_Load_Glyph(face.face, key.glyph, FT_LOAD_NO_BITMAP | mode) != 0) return {};
    if (face.face->glyph->format != FT_GLYPH_FORMAT_OUTLINE || FT_Get_Glyph(face.face->glyph, &glyph) != 0) return {};
    if (key.outline > 0) {
        FT_Stroker_Set(stroker, PartsOf(key.outline), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
    }
    FT_Vector shift{key.shift * 16, 0};
    Drawing drawing;
    if (FT_Glyph_To_Bitmap(&glyph, key.sharp ? FT_RENDER_MODE_MONO : FT_RENDER_MODE_NORMAL, &shift, true) == 0) {
        const auto* picture = reinterpret_cast<FT_BitmapGlyph>(glyph);
        drawing.box = {picture->left, -picture->top, static_cast<int>(picture->bitmap.width),
                       static_cast<int>(picture->bitmap.rows)};
        drawing.pixels = PixelsOf(picture->bitmap);
    }
    FT_Done_Glyph(glyph);
    return drawing;
}

}  // namespace zandrel
