/*
 * Turns a glyph key into pixels with FreeType. Draw fetches the face of the font, then either
 * shrinks a ready-made colour picture or loads an outline, widens it if asked, and renders it.
 * Faces stay open in a map, while one stroker serves them all and is set anew before each use.
 */
#include "engine/text/GlyphPen.h"

#include <algorithm>
#include <array>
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
        // Rows are pitch bytes apart, which can be more than the width needs.
        const unsigned char* bytes = bitmap.buffer + static_cast<std::ptrdiff_t>(row) * bitmap.pitch;
        for (unsigned column = 0; column < bitmap.width; ++column) {
            // Sharp letters have eight pixels in a byte.
            const bool isSharp = bitmap.pixel_mode == FT_PIXEL_MODE_MONO;
            // The leftmost pixel is the highest bit: column 10 is bit 5 of byte 1. A set bit
            // becomes 255, like a wholly filled smooth pixel.
            const int filled = isSharp ? (bytes[column / 8] >> (7 - column % 8) & 1) * 255 : bytes[column];
            Pigment pixel;
            pixel.r = pixel.g = pixel.b = pixel.a = static_cast<std::uint8_t>(filled);
            pixels.push_back(pixel);
        }
    }
    return pixels;
}

/// Each pixel is the mean of all that lie in its place.
std::vector<Pigment> Shrink(const FT_Bitmap& picture, float scale, int width, int height) {
    // Samples lie at most one source pixel apart: a scale of 0.25 takes 4 each way, 16 in all.
    // Enlarging takes one.
    const int samples = std::max(static_cast<int>(std::ceil(1 / scale)), 1);  // each way
    const auto placeOf = [&](int pixel, int sample) {
        const float within = (static_cast<float>(sample) + 0.5F) / static_cast<float>(samples);
        return static_cast<unsigned>((static_cast<float>(pixel) + within) / scale);
    };
    std::vector<Pigment> pixels(static_cast<std::size_t>(width) * static_cast<std::size_t>(height));
    for (std::size_t number = 0; number < pixels.size(); ++number) {
        std::array<int, 4> sums{};  // blue, green, red, opacity
        for (int sample = 0; sample < samples * samples; ++sample) {
            const unsigned x = placeOf(static_cast<int>(number) % width, sample % samples);
            const unsigned y = placeOf(static_cast<int>(number) / width, sample / samples);
            // The size was rounded up, so the last pixels may reach past the picture. Such samples
            // count as clear, since the mean still divides by all of them.
            if (x >= picture.width || y >= picture.rows) continue;
            const unsigned char* pixel = picture.buffer + static_cast<std::ptrdiff_t>(y) * picture.pitch + x * 4;
            for (std::size_t share = 0; share < sums.size(); ++share)
                sums[share] += pixel[share];
        }
        const auto mean = [&](int sum) { return static_cast<std::uint8_t>(sum / (samples * samples)); };
        pixels[number].b = mean(sums[0]);
        pixels[number].g = mean(sums[1]);
        pixels[number].r = mean(sums[2]);
        pixels[number].a = mean(sums[3]);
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
    // Faces go before the library that made them, and while the map still holds the fonts whose
    // bytes they read.
    for (const auto& [font, face] : faces)
        FT_Done_Face(face.face);
    FT_Stroker_Done(stroker);
    FT_Done_FreeType(library);
}

GlyphPen::Face& GlyphPen::FaceOf(const Font& font) {
    Face& face = faces[&font];
    if (face.font) return face;
    // FreeType does not copy the bytes, so the font must outlive its face. Holding it also keeps
    // its address, the key of the map, from passing to another font. A face that cannot be opened
    // stays null and is not tried again.
    face.font = font.shared_from_this();
    const auto bytes = font.Bytes();
    FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(bytes.data()), static_cast<FT_Long>(bytes.size()),
                       static_cast<FT_Long>(font.Face()), &face.face);
    return face;
}

GlyphPen::Drawing GlyphPen::DrawColored(FT_Face face, const GlyphKey& key) {
    // Pictures have no outline to widen, so an outlined key gives nothing.
    if (key.outline > 0 || FT_Select_Size(face, 0) != 0 || FT_Load_Glyph(face, key.glyph, FT_LOAD_COLOR) != 0)
        return {};
    const FT_Bitmap& picture = face->glyph->bitmap;
    if (picture.pixel_mode != FT_PIXEL_MODE_BGRA || picture.width == 0) return {};
    // For 32 pixels from pictures made for 128 the scale is 0.25, and a picture 136 wide becomes
    // 34.
    const float scale = key.size / static_cast<float>(face->size->metrics.y_ppem);
    const auto scaled = [scale](auto length) { return static_cast<float>(length) * scale; };
    const int width = static_cast<int>(std::ceil(scaled(picture.width)));
    const int height = static_cast<int>(std::ceil(scaled(picture.rows)));
    const auto left = static_cast<int>(std::lround(scaled(face->glyph->bitmap_left)));
    const auto top = static_cast<int>(-std::lround(scaled(face->glyph->bitmap_top)));
    return {{left, top, width, height}, Shrink(picture, scale, width, height), true};
}

GlyphPen::Drawing GlyphPen::Draw(const GlyphKey& key) {
    Face& face = FaceOf(*key.font);
    if (!face.face || PartsOf(key.size) < 1) return {};
    if (key.font->IsColored()) return DrawColored(face.face, key);
    if (face.size != key.size) {
        // At 72 dots per inch a point is a pixel. The size is remembered, so glyphs of one size in
        // a row set it once.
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
        // The first flag picks the outer border, which when filled covers the glyph and its rim;
        // the second frees the unwidened glyph.
        FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
    }
    // A quarter is 16 of 64 parts: a shift of 3 gives 48.
    FT_Vector shift{key.shift * 16, 0};
    Drawing drawing;
    // On success the bitmap replaces the outline, which makes the cast below valid; on failure the
    // outline stays. Either way one glyph is left to free.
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
