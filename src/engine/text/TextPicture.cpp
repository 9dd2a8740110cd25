#include "engine/text/TextPicture.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/QuadList.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/TextLayout.h"

namespace zandrel {
namespace {

// Sizes of letters in pixels.

/// Larger ones look even enough on whole pixels.
constexpr float LARGEST_SHIFTED = 40;
/// Larger ones are stretched, so that a whole text always fits on a page.
constexpr float LARGEST = 200;

bool IsUpright(const Placement& place) {
    return place.xAxis.y == 0 && place.yAxis.x == 0;
}

}  // namespace

// While a text grows or shrinks, its letters are stretched. They are drawn anew when it stands still, or has become
// much larger or smaller.
void TextPicture::ChooseScale(float wanted, float largest) {
    constexpr float STILL = 0.001F;
    constexpr float MOST = 1.4F;
    const bool stands = std::abs(wanted - lastWanted) <= STILL * wanted;
    lastWanted = wanted;
    wanted = std::min(wanted, largest);
    if (stands || wanted > scale * MOST || wanted * MOST < scale) scale = wanted;
}

void TextPicture::Make(const TextLayout& layout, const TextPaint& paint, GlyphAtlas& atlas) {
    const Making wanted{atlas.PageNumber(), scale, paint.weight, paint.outline, paint.sharp};
    if (made == wanted) return;
    MakeLetters(layout, paint, atlas);
    // The page was turned over in the middle of it. Nothing can be done for a text that needs more than a whole one.
    if (atlas.PageNumber() != wanted.page) MakeLetters(layout, paint, atlas);
    made = wanted;
    made.page = atlas.PageNumber();
}

void TextPicture::MakeLetters(const TextLayout& layout, const TextPaint& paint, GlyphAtlas& atlas) {
    letters.clear();
    outlines.clear();
    for (const TextLayout::Glyph& glyph : layout.Glyphs()) {
        const float x = glyph.position.x * scale;
        const float y = std::round(glyph.position.y * scale);
        // Sizes that nobody can tell apart share their pixels.
        GlyphKey key{glyph.font, glyph.id, std::round(glyph.size * scale * 16) / 16};
        key.sharp = paint.sharp;
        const bool shifts = !paint.sharp && key.size <= LARGEST_SHIFTED;
        const float quarters = shifts ? std::round(x * 4) : std::round(x) * 4;
        const float left = std::floor(quarters / 4);
        key.shift = static_cast<std::uint8_t>(quarters - left * 4);
        const auto add = [&](std::vector<Letter>& list) {
            const GlyphAtlas::Glyph& found = atlas.Find(key);
            if (found.pixels.Empty()) return;
            const Rectangle pixels{left + found.pixels.x, y + found.pixels.y, found.pixels.width, found.pixels.height};
            const auto& own = layout.Text().marked.FormatAt(glyph.place).color;
            list.push_back({pixels, found.part, found.colored ? WHITE : own});
        };
        key.outline = paint.thinFont && glyph.font != paint.thinFont ? 0 : paint.weight * scale;
        add(letters);
        if (paint.outline <= 0) continue;
        key.outline = paint.outline * scale;
        add(outlines);
    }
}

void TextPicture::Draw(QuadList& quads, const Placement& place, const TextLayout& layout, const TextPaint& paint,
                       GlyphAtlas& atlas) {
    const float wanted = place.yAxis.Length() * quads.pixelsPerUnit;
    if (!(wanted > 0)) return;
    ChooseScale(wanted, LARGEST / layout.Size());
    Make(layout, paint, atlas);
    Placement pixels{place.xAxis / scale, place.yAxis / scale, place.origin};
    if (scale == wanted && IsUpright(place)) {
        // Letters stay clear only where their pixels are those of the screen.
        const Vector2 corner = (place.origin - quads.view.Min()) * quads.pixelsPerUnit;
        pixels.origin = quads.view.Min() + Vector2{std::round(corner.x), std::round(corner.y)} / quads.pixelsPerUnit;
    }
    quads.Use(&atlas.Page());
    const Pigment outline = paint.outlineColor.WithAlpha(paint.outlineColor.a * paint.color.a);
    for (const Letter& letter : outlines)
        quads.Add(pixels, letter.pixels, letter.part, outline);
    const Pigment usual = paint.color;
    for (const Letter& letter : letters) {
        Pigment own = usual;
        if (letter.color) own = letter.color->WithAlpha(letter.color->a * paint.color.a);
        quads.Add(pixels, letter.pixels, letter.part, own);
    }
    if (!paint.underlined) return;
    quads.Use(nullptr);
    const float thickness = std::max(1.0F, std::round(layout.Size() * scale / 16));
    for (const TextLayout::Line& line : layout.Lines()) {
        const float below = std::round((line.baseline - layout.Size() / 8) * scale);
        quads.Add(pixels, {line.left * scale, below - thickness, line.width * scale, thickness}, {0, 0, 1, 1}, usual);
    }
}

}  // namespace zandrel
