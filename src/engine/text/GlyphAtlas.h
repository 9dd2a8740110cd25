#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/draw/ShelfPacker.h"
#include "engine/draw/Texture.h"
#include "engine/text/GlyphKey.h"
#include "engine/text/GlyphPen.h"

namespace zandrel {

/// Keeps the glyphs that texts show on one page, each drawn once. The page grows with them.
class GlyphAtlas {
public:
    struct Glyph {
        Rectangle pixels;      // from where it stands on the baseline; empty when there is nothing to see
        Rectangle part;        // of the page
        bool colored = false;  // it is not tinted
    };

    GlyphAtlas();

    /// When the page is full, another one takes its place; what was found before is then to be found again.
    const Glyph& Find(const GlyphKey& key);
    const Texture& Page() const { return *page; }
    /// Counts how often that happened.
    unsigned PageNumber() const { return pageNumber; }
    /// The pages that were replaced in the last frame can go.
    void BeginFrame() { former.clear(); }
    /// The page becomes as large as it may, before a frame that has less time needs that.
    void MakeRoom();

private:
    struct Entry {
        Glyph glyph;
        Texture::Box box;  // on the page
    };

    Texture::Box FindRoom(int width, int height);
    void Replace(int height);
    void Grow();
    void TurnOver();

    GlyphPen pen;
    std::shared_ptr<Texture> page;
    unsigned pageNumber = 0;
    std::vector<std::shared_ptr<Texture>> former;
    ShelfPacker packer;
    std::unordered_map<GlyphKey, Entry, GlyphKey::Hash> glyphs;
};

}  // namespace zandrel
