#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/draw/ShelfPacker.h"
#include "engine/draw/Texture.h"
#include "engine/text/GlyphKey.h"
#include "engine/text/GlyphPen.h"

namespace zandrel {

/// Keeps the glyphs that texts show on one page, each drawn once.
class GlyphAtlas {
public:
    struct Glyph {
        Rectangle pixels;      // from where it stands on the baseline; empty when there is nothing to see
        Rectangle part;        // of the page
        bool colored = false;  // it is not tinted
    };

    GlyphAtlas();

    /// Turns over to an empty page when the current one is full; what was found before is then to be found again.
    const Glyph& Find(const GlyphKey& key);
    const Texture& Page() const { return *page; }
    /// Counts how often that happened.
    unsigned PageNumber() const { return pageNumber; }
    /// The pages that were turned over in the last frame can go.
    void BeginFrame() { former.clear(); }

private:
    void TurnOver();

    GlyphPen pen;
    std::shared_ptr<Texture> page;
    unsigned pageNumber = 0;
    std::vector<std::shared_ptr<Texture>> former;
    ShelfPacker packer;
    std::unordered_map<GlyphKey, Glyph, GlyphKey::Hash> glyphs;
};

}  // namespace zandrel
