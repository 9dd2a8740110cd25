/*
 * Draws glyphs on demand and packs them into a texture page. Find looks in the map first, then
 * lets the pen draw, finds a place and writes the pixels. A full page joins the former ones and
 * lives on until BeginFrame, since the current frame may still show it.
 */
#include "engine/text/GlyphAtlas.h"

#include <bit>
#include <utility>

namespace zandrel {
namespace {

constexpr int SIZE = 2048;
/// Neighbours must not shine through at the edges.
constexpr int GAP = 1;

}  // namespace

// The sharp flag is left out: keys that differ only there collide, and the comparison tells them
// apart.
std::size_t GlyphKey::Hash::operator()(const GlyphKey& key) const {
    std::size_t hash = std::hash<const Font*>()(key.font);
    for (const std::uint32_t part : {key.glyph, std::bit_cast<std::uint32_t>(key.size),
                                     std::bit_cast<std::uint32_t>(key.outline), std::uint32_t{key.shift}}) {
        hash = (hash ^ part) * 0x100000001B3U;
    }
    return hash;
}

GlyphAtlas::GlyphAtlas() : page(Texture::Make(SIZE, SIZE)), packer(SIZE, SIZE) {}

void GlyphAtlas::TurnOver() {
    former.push_back(std::exchange(page, Texture::Make(SIZE, SIZE)));
    ++pageNumber;
    packer = ShelfPacker(SIZE, SIZE);
    glyphs.clear();
}

const GlyphAtlas::Glyph& GlyphAtlas::Find(const GlyphKey& key) {
    const auto known = glyphs.find(key);
    if (known != glyphs.end()) return known->second;
    const GlyphPen::Drawing drawing = pen.Draw(key);
    Texture::Box box = drawing.box;
    // An empty entry is stored, so that a blank or oversized glyph is not drawn again.
    if (drawing.pixels.empty() || box.width + GAP > SIZE || box.height + GAP > SIZE) return glyphs[key];
    auto place = packer.Place(box.width + GAP, box.height + GAP);
    if (!place) {
        TurnOver();
        place = packer.Place(box.width + GAP, box.height + GAP);
    }
    place->width = box.width;
    place->height = box.height;
    page->Write(*place, drawing.pixels);
    // Made only after TurnOver, which would have emptied the map.
    Glyph& glyph = glyphs[key];
    // The box counts downwards and the rectangle upwards: a top of -30 and a height of 40 give a
    // lower edge of -10.
    glyph.pixels = {static_cast<float>(box.left), static_cast<float>(-box.top - box.height),
                    static_cast<float>(box.width), static_cast<float>(box.height)};
    glyph.part = page->PartOf(*place);
    glyph.colored = drawing.colored;
    return glyph;
}

}  // namespace zandrel
