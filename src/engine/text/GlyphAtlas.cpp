#include "engine/text/GlyphAtlas.h"

#include <algorithm>
#include <bit>
#include <optional>
#include <utility>

namespace zandrel {
namespace {

constexpr int SIZE = 2048;
/// Enough for all that is seen until somebody is at home. A power of two, like other pages: for another one, drivers
/// translate the shaders once more.
constexpr int FIRST_HEIGHT = 1024;
/// Neighbours must not shine through at the edges.
constexpr int GAP = 1;

}  // namespace

std::size_t GlyphKey::Hash::operator()(const GlyphKey& key) const {
    std::size_t hash = std::hash<const Font*>()(key.font);
    for (const std::uint32_t part : {key.glyph, std::bit_cast<std::uint32_t>(key.size),
                                     std::bit_cast<std::uint32_t>(key.outline), std::uint32_t{key.shift}}) {
        hash = (hash ^ part) * 0x100000001B3U;
    }
    return hash;
}

GlyphAtlas::GlyphAtlas() : page(Texture::Make(SIZE, FIRST_HEIGHT)), packer(SIZE, FIRST_HEIGHT) {}

void GlyphAtlas::MakeRoom() {
    if (page->Height() < SIZE) Grow();
}

void GlyphAtlas::Replace(int height) {
    former.push_back(std::exchange(page, Texture::Make(SIZE, height)));
    ++pageNumber;
}

void GlyphAtlas::Grow() {
    Replace(std::min(2 * page->Height(), SIZE));
    const Texture& smaller = *former.back();
    page->Write({0, 0, smaller.Width(), smaller.Height()}, smaller.Pixels());
    packer.Grow(page->Height());
    for (auto& [key, entry] : glyphs) {
        if (!entry.glyph.pixels.Empty()) entry.glyph.part = page->PartOf(entry.box);
    }
}

void GlyphAtlas::TurnOver() {
    Replace(SIZE);
    packer = ShelfPacker(SIZE, SIZE);
    glyphs.clear();
}

Texture::Box GlyphAtlas::FindRoom(int width, int height) {
    std::optional<Texture::Box> room;
    while (!(room = packer.Place(width + GAP, height + GAP)))
        page->Height() < SIZE ? Grow() : TurnOver();
    return {room->left, room->top, width, height};
}

const GlyphAtlas::Glyph& GlyphAtlas::Find(const GlyphKey& key) {
    const auto known = glyphs.find(key);
    if (known != glyphs.end()) return known->second.glyph;
    const GlyphPen::Drawing drawing = pen.Draw(key);
    const Texture::Box& box = drawing.box;
    if (drawing.pixels.empty() || box.width + GAP > SIZE || box.height + GAP > SIZE) return glyphs[key].glyph;
    const Texture::Box place = FindRoom(box.width, box.height);
    page->Write(place, drawing.pixels);
    Entry& entry = glyphs[key];
    entry.box = place;
    entry.glyph.pixels = {static_cast<float>(box.left), static_cast<float>(-box.top - box.height),
                          static_cast<float>(box.width), static_cast<float>(box.height)};
    entry.glyph.part = page->PartOf(place);
    entry.glyph.colored = drawing.colored;
    return entry.glyph;
}

}  // namespace zandrel
